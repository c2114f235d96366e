/*
 * Plays the scene in which a heroine comes nearer. The constructor cuts the change that the
 * Intimacy model holds into one segment for each level it touches, and sets off the girl's
 * entrance, the caption and the bar by timers. showExp() fills the bar for one segment, then hands
 * over to showLevelChange(), which returns to showExp() with the next, or to exit() after the
 * last. At the end the owner is called back and SHOW_LEVEL_UP is raised.
 */
#include "game/story/show_intimates.h"

#include "engine/engine.h"
#include "engine/sound/audio.h"
#include "engine/widgets/bar.h"
#include "game/common/typewriter.h"
#include "game/data/table_meta_helper.h"
#include "game/stage/effect_mgr.h"
#include "game/stage/skeleton_manager.h"
#include "game/story/intimacy.h"

#include <algorithm>

static constexpr int SPECIAL_GIRL = 3;
// Where the top of her head is.
static constexpr float HEAD = 640;
// Points a second by which the bar grows.
static constexpr float GROWTH = 20;

// --- The way through the levels

std::vector<IntimacySegment> intimacySegments(int level, int intimate, int change) {
    // The table has one row for each level, so its size is the highest level.
    const int highest = static_cast<int>(TableMetaHelper::getData(DIC_INTIMACY).size());
    level = std::clamp(level, 1, highest);
    // Level and value are those after the change, so the start is reckoned backwards.
    const auto from = static_cast<float>(intimate - change), to = static_cast<float>(intimate);
    std::vector<IntimacySegment> segments;
    float begins = 0;
    for (int i = 1; i <= level; i++) {
        const auto ends = static_cast<float>(TableMetaHelper::getRow(DIC_INTIMACY, i)["intimate"].number());
        const float range = ends - begins;
        // A row holds the value at which its level ends. With ends at 100 and 300, level 2, value
        // 120 and change 40, the way is from 80 to 120: level 1 gives 80 to 100 of 100, level 2
        // gives 0 to 20 of 200. Levels left behind before the change are skipped. The current one
        // is always taken, since callers read the first and the last segment unasked.
        if (from < ends || i == level)
            segments.push_back(
                {i, std::clamp(from - begins, 0.f, range), std::clamp(to - begins, 0.f, range), range});
        begins = ends;
    }
    return segments;
}

// --- The entrance

ShowIntimates::ShowIntimates(const StoryLine::Intimacy& won, Size room, std::function<void()> gone)
    : Cell("storyIntimate", room),
      gone(std::move(gone)),
      segments(
          intimacySegments(model<Intimacy>().level, model<Intimacy>().intimate, model<Intimacy>().change)) {
    auto flashing = EffectMgr::getEffect("choukazhuanchang_1");
    flashing->setPosition(room.width / 2, room.height / 2);
    flashing->run(sequence(delay(0.8), fadeOut(0.3), removeSelf()));
    addChild(std::move(flashing), 2);

    auto sparkling = EffectMgr::getEffect("qinmidubianhua_2", true);
    // The bar takes the effect over below, so the pointer is kept first. The spark stays unseen
    // until the bar moves.
    spark = sparkling.get();
    spark->setOpacity(0);
    getWidget("ProgressBar").addChild(std::move(sparkling), 1);
    // The text tells the final state at once, while the bar begins with the first segment: in the
    // example above "20/200" stands over a bar at 80 percent.
    label(segments.back());
    getWidget<Bar>("ProgressBar").setPercent(segments[0].start * 100 / segments[0].range);
    setText("change", "+" + std::to_string(won.change));

    showGirl(won.character);
    // showGirl() has to come first, as it sets `isSpecial`.
    if (!isSpecial) showBubbles();
    getLayout().play("open");
    setVisible("note", !won.caption.empty());
    after(1.5, [this, caption = won.caption] {
        if (!caption.empty()) model<Typewriter>().showContentController(getWidget<Text>("caption"), caption);
    });
    // By then the girl has arrived, which takes 0.8 seconds.
    after(2, [this] { showExp(0); });
}

void ShowIntimates::showGirl(int character) {
    const Value name = TableMetaHelper::getRow(DIC_DUIBAINPC, character)["animition"];
    // Compares the figures of two tables, not numbers: whichever character uses that figure counts
    // as special.
    isSpecial = name == TableMetaHelper::getRow(DIC_HAREM, SPECIAL_GIRL)["animition"];
    auto figure = SkeletonManager::getSkeletonByName(name.text());
    girl = figure.get();
    getWidget("rolePanel").addChild(std::move(figure));
    const float scale = isSpecial ? 1.6f : 1.9f;
    girl->setScale(scale);
    girl->setSkin("skin_weixiao");
    girl->setTimeScale(0.5f);
    girl->play("anim_3", true);
    // The head ends at the same height at either scale. With the bone at 300 the feet come to 640
    // - 480 = 160 at 1.6, and to 640 - 570 = 70 at 1.9.
    const float head = HEAD - girl->getBonePosition("zhxd").y * scale;
    // She waits 1500 below her place and greets only when she has risen to it.
    girl->setPosition(0, head - 1500);
    girl->run(sequence(delay(0.5), eased(ease::out(3), moveTo(0.3, {0, head})), call([this] { greet(); })));
}

void ShowIntimates::greet() {
    girl->setTimeScale(isSpecial ? 0.3f : 1);
    girl->play("weixiao_feiwen_2", false);
    girl->onComplete = [this](const std::string&) {
        girl->onComplete = {};
        girl->setTimeScale(0.5f);
        girl->play("anim_1", true);
    };
    engine().audio->playSound(isSpecial ? "res/sound/story/wen.mp3"
                                        : "res/sound/normalSound/qinmiduzengjia.mp3");
    if (!isSpecial) return;
    Widget& lips = getWidget("lips");
    // The lips show 0.8 seconds into the greeting, stay for half a second and fade.
    lips.run(sequence(delay(0.8), show(), delay(0.5), fadeOut(1)));
}

void ShowIntimates::showBubbles() {
    static constexpr Vec2 PLACES[] = {{-260, 130}, {-330, 0},  {-150, -100},
                                      {50, -160},  {300, 100}, {250, -100}};
    const Vec2 middle{getSize().width / 2, getSize().height / 2};
    double at = 1;
    for (Vec2 place : PLACES) {
        // Raised before its use, so the hearts come from 1.2 to 2.2 seconds, one every 0.2. Each
        // is gone 1.9 seconds after it came.
        at += 0.2;
        after(at, [this, to = middle + place] {
            EffectMgr::playOnce(*this, "aixin_ruchang_b")->setPosition(to);
            auto* heart = add<Sprite>("#story/qinmidubianhua_xin.png");
            heart->setPosition(to);
            heart->setScale(0.1f);
            heart->run(sequence(scaleTo(0.5, 1), delay(0.8), together(moveBy(0.6, {0, 80}), fadeOut(0.6))));
        });
    }
}

// --- The bar

// Where they are now, from the start on.
void ShowIntimates::label(const IntimacySegment& segment) {
    const auto nameOf = [](int level) { return TableMetaHelper::getRow(DIC_INTIMACY, level)["name"].text(); };
    setText("intyLeft", nameOf(segment.level));
    setText("intyRight", nameOf(segment.level + 1));
    setText("intyNumLabel", shortNumber(segment.stop) + "/" + shortNumber(segment.range));
}

void ShowIntimates::showExp(size_t number) {
    const IntimacySegment segment = segments[number];
    auto& bar = getWidget<Bar>("ProgressBar");
    spark->setOpacity(255);
    // `value` lives in the callback and counts within the level. A segment that starts at its stop
    // ends on the first frame.
    growing = eachFrame([this, number, segment, &bar, value = segment.start](double seconds) mutable {
        // A slow frame can't carry the bar beyond the stop. At 20 points a second, 80 to 100 takes
        // one second.
        value = std::min(segment.stop, value + static_cast<float>(seconds) * GROWTH);
        bar.setPercent(value * 100 / segment.range);
        spark->setPosition(bar.getSize().width * value / segment.range, bar.getSize().height / 2);
        if (value < segment.stop) return;
        growing.stop();
        if (number + 1 < segments.size())
            showLevelChange(number + 1);
        else
            exit();
    });
}

void ShowIntimates::showLevelChange(size_t number) {
    const auto pictureOf = [](int level) {
        return "res/img/relationship/" + TableMetaHelper::getRow(DIC_INTIMACY, level)["img"].text() + ".png";
    };
    spark->setOpacity(0);
    // `number` is the segment about to begin. It is at least 1, as showExp() passes its own number
    // plus one, so there is one before it.
    setPicture("beforImg", pictureOf(segments[number - 1].level));
    setPicture("laterImg", pictureOf(segments[number].level));
    getWidget("uiPanel").run(fadeOut(0.3));
    getWidget("changePanel").run(sequence(fadeIn(0), delay(1), fadeOut(0.3), call([this, number] {
                                              // Emptied while the panel can't be seen. Zero fits,
                                              // because a segment after the first starts at the
                                              // lower end of its level.
                                              getWidget<Bar>("ProgressBar").setPercent(0);
                                              getWidget("uiPanel").run(fadeIn(0.2));
                                              showExp(number);
                                          })));
}

void ShowIntimates::exit() {
    // Leaves the full bar in sight for a moment; the owner hears of the end only after the fade.
    run(sequence(delay(0.6), fadeOut(0.5), call([this] {
                     gone();
                     raise(Event::SHOW_LEVEL_UP);
                 })));
}
