/*
 * Makes a button for each choice of a line and reports the group of the one that is taken. A tap
 * and the countdown of automatic play both end in take(), which calls back and leaves the removal
 * to the owner.
 */
#include "game/story/story_goto.h"

#include "engine/widgets/button.h"
#include "game/common/choice.h"
#include "game/stage/effect_mgr.h"
#include "game/story/model_story.h"

#include <algorithm>

// The first chapters show how it is done.
static constexpr int LEARNED = 3;
static constexpr int CHOOSES_AFTER = 5;
static constexpr float MARGIN = 60;

StoryGoto::StoryGoto(const StoryLine& line, Size room, std::function<void(int)> chosen)
    : Cell("storyGoto", room), chosen(std::move(chosen)) {
    // A choice has a text, a group and a number; one with a picture has its name as well.
    for (size_t i = 0; i < line.choices.size(); i++) {
        const auto& choice = line.choices[i];
        const bool hasPicture = choice.size() > 3;
        auto* button = getWidget(hasPicture ? "pictures" : "texts")
                           .add<Button>(hasPicture ? "#story/juqingduibai_kuang.png"
                                                   : "#story/juqingduibai_anniu_xuanze.png",
                                        choice[0]);
        button->setAnchor(0.5f, 0.5f);
        button->setGrows(true);
        const float n = static_cast<float>(i), count = static_cast<float>(line.choices.size());
        constexpr float MOST_APART = 400, MOST_BELOW = 120, HEIGHT = 380, RIM = 24;
        button->getTitle().setSize({button->getSize().width - 2 * RIM, 0});
        button->getTitle().setOneLine(true);
        if (hasPicture) {
            // Spread evenly around the middle: three pictures in a room 900 wide stand at -300, 0
            // and 300, and they are never more than 400 apart.
            button->setPosition((n - (count - 1) / 2) * std::min(MOST_APART, room.width / count), 0);
            button->getTitle().setPosition(button->getSize().width / 2, button->getSize().height + 28);
            auto* picture = button->add<Sprite>("res/img/storyicon/" + choice[3] + ".png");
            picture->setPosition(button->getSize().width / 2, button->getSize().height / 2);
        } else {
            // Three texts are 120 apart, five only 95, so that the last is at most 380 below the
            // first. The max keeps a single choice from dividing by zero.
            button->setPosition(0, -n * std::min(MOST_BELOW, HEIGHT / std::max(1.f, count - 1)));
        }
        if (i == 0) firstButton = button;
        // The handler keeps its own copy of the choice, since it runs long after the reference to
        // the line has ended.
        button->setTouchHandlers({.ended = [this, choice] { take(choice); }});
        offerChoice(*button);
    }
    const auto& progress = model<ModelStory>();
    const bool isNew = progress.story < LEARNED;
    setVisible("hint", isNew);
    if (isNew) {
        auto hand = EffectMgr::getEffect("effect_juqingwenzi", true);
        // Beside the words, from the first one down to the next and back.
        hand->setPosition(firstButton->getPosition() + Vec2{firstButton->getSize().width / 2 - MARGIN, 0});
        hand->run(forever(sequence(moveBy(0.5, {0, -100}), moveBy(0.5, {0, 100}))));
        firstButton->getParent()->addChild(std::move(hand));
    }
    // The line needs at least one choice, here and for the hand above.
    if (progress.autoPlay) countDown(line.choices[0], CHOOSES_AFTER);
}

void StoryGoto::take(const std::vector<std::string>& choice) {
    chosen(Value(choice[1]).integer());
}

// Calls itself each second with one less, from 5 down to 0, and then takes the first choice once
// its button has swelled for a tenth of a second.
void StoryGoto::countDown(const std::vector<std::string>& first, int seconds) {
    setText("labelTime", std::to_string(seconds) + (seconds == CHOOSES_AFTER ? " " : "") + "秒后自动选择");
    // The way that is taken shows it.
    if (seconds == 0)
        firstButton->run(sequence(scaleTo(0.1, 1.1f), call([this, first] { take(first); })));
    else
        after(1, [this, first, seconds] { countDown(first, seconds - 1); });
}
