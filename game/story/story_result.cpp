/*
 * Shows what a chapter brought. The constructor adds up the awards and splits them into coins, the
 * partners' experience and things, then fills the team, the partners and the things. The last two
 * appear one by one through showInTurn, which moves the shared turn on, so the order of the calls
 * is the order on the screen.
 */
#include "game/story/story_result.h"

#include "engine/widgets/bar.h"
#include "game/account/team_progress.h"
#include "game/common/head_item.h"
#include "game/items/claims.h"
#include "game/partners/model_role.h"
#include "game/session/def_resource.h"
#include "game/story/model_story.h"
#include "game/text/texts.h"

#include <algorithm>

static constexpr double CLOSES_AFTER = 1.5, APPEARING = 0.3;
static constexpr size_t PARTNERS = 5;
static constexpr int RESOURCE = 1, THINGS = 1000;
static constexpr float STEP = 138;

StoryResult::StoryResult(const std::string& awards, std::function<void()> closed) : BaseView(moduleName) {
    loadLayout("storyResult");
    getLayout().play("open");
    setVisible("gains", !awards.empty());
    if (!awards.empty()) {
        std::string experience;
        Value things = List();
        for (const Value& award : sumAwards(awards).items()) {
            // An award is its kind, its id and its amount. Coins go to their label and among the
            // things as well; anything else counts as a thing only from the id THINGS on.
            const bool isResource = award[0] == RESOURCE,
                       isCoins = isResource && award[1] == RESOURCE_YOU_XI_BI;
            if (isCoins) setText("moneyLabel", award[2]);
            if (isResource && award[1] == RESOURCE_PARTNER_EXP) experience = award[2].text();
            if (isCoins || award[1].number() >= THINGS) things.add(award);
        }
        showTeam();
        showPartners(experience);
        Widget& place = getWidget("Panel_img");
        showNamedAwards(place, things, STEP);
        for (const auto& thing : place.getChildren()) showInTurn(*thing);
    }
    // The handler is set only after the wait, so an early tap cannot close the window unread. It
    // always calls closed, which therefore must not be empty.
    after(CLOSES_AFTER, [this, closed = std::move(closed)] {
        setHandle("Panel_up", [this, closed] {
            model<ModelStory>().events.trigger(ModelStory::STORYRESULT_CLOSE);
            raise(Event::SHOW_LEVEL_UP);
            close();
            closed();
        });
    });
}

// As it stood before the gain: a new level is celebrated behind this window.
void StoryResult::showTeam() {
    const auto& progress = model<ModelStory>();
    const TeamProgress before = teamProgress(progress.levelBefore, progress.expsBefore);
    setText("lvLabel", progress.levelBefore);
    setText("expLabel", before.getText());
    getWidget<Bar>("progressBar").setPercent(before.getPercent());
}

void StoryResult::showPartners(const std::string& experience) {
    auto partners = model<ModelRole>().getCharacterInEmbattle();
    // The smaller of both, so that a short team is not filled up with empty partners.
    partners.resize(std::min(partners.size(), PARTNERS));
    Widget& panel = getWidget("rolePanel");
    // Centres the row: three partners in a panel 690 wide stand at (690 - 2 * 138) / 2 = 207, 345
    // and 483.
    float x = (panel.getSize().width - STEP * (static_cast<float>(partners.size()) - 1)) / 2;
    for (const auto& partner : partners) {
        auto slot = std::make_shared<Cell>("storyResultPartner", Size{STEP, 0});
        auto head = std::make_shared<HeadItem>(partner.base->row);
        head->setQuality(partner.quality);
        head->setLevel("Lv" + std::to_string(partner.level));
        head->setStarNum(partner.base->stars);
        head->setScale(0.7f);
        slot->getWidget("head").addChild(std::move(head));
        // In percent: 30 of 120 gives 25. The 1 keeps a level without a total from dividing by
        // zero.
        slot->getWidget<Bar>("bar").setPercent(static_cast<float>(partner.expCurrOfLevel) * 100 /
                                               static_cast<float>(std::max(1, partner.expTotalOfLevel)));
        slot->setText("text", experience.empty() ? "" : "+" + experience);
        // Has to come before showInTurn, which moves turn on: the number rises 0.2 seconds after
        // its own slot begins to appear.
        slot->getWidget("text").run(
            sequence(delay(turn + 0.2), moveBy(0.3, {0, 40}), delay(0.3), fadeOut(0.3)));
        slot->setAnchor(0.5f, 0);
        slot->setPosition(x, 0);
        x += STEP;
        showInTurn(*slot);
        panel.addChild(std::move(slot));
    }
}

void StoryResult::showInTurn(Node& thing) {
    // The first starts at 0.7 and each later one 0.3 after it. Behind three partners, the first
    // thing starts at 1.6.
    thing.setOpacity(0);
    thing.run(sequence(delay(turn), fadeIn(APPEARING)));
    turn += APPEARING;
}
