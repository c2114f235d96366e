/*
 * Lays the chapters of one dungeon side by side as strips in a horizontal scroll view and keeps
 * those near the screen alive. Data and results of fights arrive as events; onViewBack() and
 * fightEnd() then set the width, refresh the strips and place the clouds, while scrolling runs
 * loadNear(), which adds and removes strips. Taps come back from the strips through
 * itemCallBack(). When isPaged(), the map rests on one whole chapter at a time; otherwise it
 * scrolls freely, up to clouds around the newest point.
 */
#include "game/dungeons/chapter_map.h"

#include "engine/engine.h"
#include "game/data/table_meta_helper.h"
#include "game/dungeons/challenge.h"
#include "game/dungeons/challenge_hero.h"
#include "game/dungeons/clouds.h"
#include "game/dungeons/model_copy.h"
#include "game/items/prop_show_view.h"
#include "game/stage/texture_loader.h"

#include <algorithm>

// A finger that has gone further, and moved the map by 40, didn't mean the point below it.
static constexpr float TAP = 52;
static constexpr double GLIDE = 0.3;

ChapterMap::ChapterMap(DungeonKind kind, Size screen)
    : ScrollView(Direction::Horizontal), dungeon(model<ModelCopy>().get(kind)) {
    land = getContent().add<Node>();
    clouds = getContent().add<CloudBank>();
    clouds->setVisible(false);
    setTapDistance(TAP);
    setSize(screen);
    setBounce(false);

    auto& hub = session().get<MessagerCenter>();
    auto isMine = [kind](const Value& point) { return ModelCopy::kindOfPoint(point.integer()) == kind; };
    hub.listen(Event::COPY_DATA_BACK, lifetime(), [this, kind](const Value& told) {
        if (told["kind"] == static_cast<int>(kind)) onViewBack();
    });
    hub.listen(Event::COPY_CHANLLGE_BACK, lifetime(), [this, isMine](const Value& box) {
        if (isMine(box["point"])) boxBack(box["point"].integer());
    });
    events.listenTo(model<ModelCopy>().events, ModelCopy::POINT_FOUGHT, [this, isMine](const Value& fight) {
        if (isMine(fight["point"]))
            fightEnd(fight["point"].integer(), fight["isWon"].isYes(), fight["isFirst"].isYes());
    });
    // Shows at once what the model already knows; if that is nothing, the call returns early and
    // COPY_DATA_BACK does the work later.
    onViewBack();
}

void ChapterMap::onEnter() {
    ScrollView::onEnter();
    checkBoxGuide();
}

// --- Where things lie

float ChapterMap::leftOf(int chapter) const {
    // With widths of 1000 and 800 the third chapter begins at 1800, and chapterAt(1200) finds the
    // second once it is reached.
    float left = 0;
    for (int before = dungeon.firstChapter; before < chapter; before++) left += ChapterStrip::widthOf(before);
    return left;
}

int ChapterMap::chapterAt(float x) const {
    int at = dungeon.firstChapter;
    while (at < dungeon.newChapter && x >= leftOf(at + 1)) at++;
    return at;
}

float ChapterMap::reach() const {
    const float end = leftOf(dungeon.newChapter + 1);
    if (isPaged()) return end;
    // The last chapter can be seen to its end, its chest too, with clouds beside it.
    constexpr float BESIDE = 170;
    const CopyPoint* newest = dungeon.newest();
    if (!newest) return end + BESIDE;
    // Half a screen beyond the newest point leaves room for it to lie in the middle. On a screen
    // of 1000 a point at 1500 gives 2000; if the last chapter ends at 1700, that is cut to 1870.
    const float around = leftOf(newest->chapter) + newest->at.x + getSize().width / 2;
    const bool isLast = ChapterStrip::widthOf(dungeon.newChapter + 1) <= 0;
    return isLast ? std::min(around, end + BESIDE) : around;
}

float ChapterMap::restOf(int chapter) const {
    // Brings the chapter's middle to the screen's: for a screen of 1000 and a chapter 600 wide at
    // 1800, the content goes to -1600.
    return getSize().width / 2 - leftOf(chapter) - ChapterStrip::widthOf(chapter) / 2;
}

void ChapterMap::turnTo(int chapter, double seconds) {
    page = std::clamp(chapter, dungeon.firstChapter, dungeon.newChapter);
    moveContent({restOf(page), 0}, seconds);
}

// A page turns as soon as the finger lets it go, one at a time; what was hardly moved goes back.
void ChapterMap::touchEnded(const Touch& touch) {
    constexpr float TURNS = 160;
    ScrollView::touchEnded(touch);
    if (!isPaged() || !dungeon.isKnown) return;
    const float way = touch.point.x - touch.start.x;
    turnTo(way < -TURNS ? page + 1 : way > TURNS ? page - 1 : page, GLIDE);
}

bool ChapterMap::wheelTurned(Vec2 notches) {
    if (!isPaged()) return ScrollView::wheelTurned(notches);
    // Notches during a glide are swallowed, so one spin of the wheel doesn't run through several
    // pages.
    if (!isGliding()) turnTo(notches.x > 0 || notches.y < 0 ? page + 1 : page - 1, GLIDE);
    return true;
}

void ChapterMap::showNewest(double seconds) {
    if (isPaged())
        turnTo(dungeon.newChapter, seconds);
    else
        moveContent({-reach(), 0}, seconds);
}

// --- What is shown

void ChapterMap::onViewBack() {
    if (!dungeon.isKnown) return;
    setContentSize({reach(), ChapterStrip::HEIGHT});
    for (auto& [id, strip] : strips) strip->refresh();
    placeClouds(0);
    // Who looks around somewhere else stays there.
    if (std::exchange(shownTo, dungeon.lastPoint) != dungeon.lastPoint) showNewest();
    // The strips must exist before loadPictures() gathers their files.
    loadNear();
    if (ready) loadPictures();
    checkBoxGuide();
}

void ChapterMap::onScroll() {
    // Beside the first chapter is nothing to be seen; at the other end are clouds.
    if (!isPaged()) setBounce(-getContent().getPosition().x > getSize().width / 2);
    if (dungeon.isKnown) loadNear();
}

// Only what is in sight and a little beyond it is there at all.
void ChapterMap::loadNear() {
    // A strip is made within 500 of the screen and removed beyond 1600. The gap keeps small moves
    // back and forth from building the same strip again and again.
    constexpr float BEYOND = 500, FAR = 1600;
    const float left = -getContent().getPosition().x, right = left + getSize().width;
    float at = 0;
    // Goes one past the newest chapter, as a free map can reach into the next; a chapter without
    // width ends the row.
    for (int id = dungeon.firstChapter; id <= dungeon.newChapter + 1; id++) {
        const float width = ChapterStrip::widthOf(id);
        if (width <= 0) break;
        auto known = strips.find(id);
        if (known == strips.end() && at < right + BEYOND && at + width > left - BEYOND) {
            auto* strip = land->add<ChapterStrip>(dungeon, id, [this](int point) { itemCallBack(point); });
            strip->setPosition(at, 0);
            strip->setOrder(id);
            strips[id] = strip;
        } else if (known != strips.end() && (at > right + FAR || at + width < left - FAR)) {
            known->second->remove();
            strips.erase(known);
        }
        if (strips.contains(id)) strips[id]->showBorder(at > left && at < right);
        at += width;
    }
    const int now = chapterAt((left + right) / 2);
    if (std::exchange(chapter, now) != now && onChapter) onChapter();
}

void ChapterMap::whenReady(std::function<void()> callback) {
    // A callback given while another waits takes its place. If the data is unknown, the request
    // leads through onViewBack() to the pictures.
    ready = std::move(callback);
    if (dungeon.isKnown)
        loadPictures();
    else
        model<ModelCopy>().reqCopyData(dungeon.kind);
}

void ChapterMap::loadPictures() {
    std::vector<PreloadEntry> files;
    for (auto& [id, strip] : strips)
        for (const std::string& file : strip->pictures()) files.push_back(preloadImage(file));
    session().get<TextureLoader>().loadArmature(files, lifetime().guard([this] {
        // Emptied before the call, so the callback runs once and may itself call whenReady()
        // again.
        if (const auto callback = std::exchange(ready, {})) callback();
    }));
}

// They draw back before the player, as far as he has come. Of a map that rests on whole chapters they would
// only cover the last one's edge.
void ChapterMap::placeClouds(double seconds) {
    if (isPaged()) return;
    const Vec2 to{std::max(reach(), getSize().width) - CloudBank::WIDTH, 0};
    clouds->setVisible(true);
    const Value next = TableMetaHelper::getRow(DIC_COPY_SECTION, dungeon.newChapter + 1);
    const std::string name = next["name"].text();
    // A missing row announces an empty name, a row without a name gives the chapter's number, and
    // otherwise the name itself is used.
    clouds->announce(next.isNothing() || !name.empty()
                         ? name
                         : "第" + std::to_string(dungeon.ordinal(dungeon.newChapter + 1)) + "章");
    if (seconds > 0)
        clouds->run(eased(ease::sineInOut(), moveTo(seconds, to)));
    else
        clouds->setPosition(to);
}

// --- What happens

void ChapterMap::itemCallBack(int id) {
    const CopyPoint* point = dungeon.find(id);
    if (!point) return;
    // Must come before the test for a chest, which would ask to open it a second time.
    if (point->isOpened()) return PropShowView::showClaimed(point->row["outputs"]);
    if (point->isBox) return model<ModelCopy>().openBox(id, find(id)->untilAnswered("figure"));
    if (dungeon.kind == DungeonKind::Hero)
        ChallengeHero::show(id);
    else
        Challenge::show(id);
}

CopyItem* ChapterMap::find(int point) const {
    // Null is an ordinary answer for chapters far from the screen, which have no strip.
    for (auto& [id, strip] : strips)
        if (CopyItem* item = strip->find(point)) return item;
    return nullptr;
}

void ChapterMap::boxBack(int point) {
    if (CopyItem* item = find(point)) item->refresh();
}

void ChapterMap::fightEnd(int point, bool isWon, bool isFirst) {
    if (!isFirst) {
        boxBack(point);
        if (!isWon && dungeon.isNewest(point)) showNewest();
        return;
    }
    // Kept and set again below, so that the glide to the newest point starts from where the player
    // was looking.
    const float before = getContent().getPosition().x;
    // Marks the new point as shown; otherwise the next onViewBack() would jump to it and cut the
    // glide short.
    shownTo = dungeon.lastPoint;
    setContentSize({reach(), ChapterStrip::HEIGHT});
    moveContent({before, 0});
    for (auto& [id, strip] : strips) strip->refresh();
    placeClouds(1.2);
    showNewest(isPaged() ? GLIDE : 0.8);
    loadNear();
    checkBoxGuide();
}

void ChapterMap::gotoTheMap(int to) {
    if (to < dungeon.firstChapter || to > dungeon.newChapter) return;
    const CopyPoint* goal = dungeon.findNotCompleteStarCopyPoint(to);
    if (isPaged()) {
        turnTo(to, GLIDE);
    } else {
        // The goal comes to lie a little left of the middle.
        constexpr float ASIDE = 50;
        const bool isFirst = to == dungeon.firstChapter;
        // With a goal at 700 in its chapter and a screen of 1000 the offset is 250, which puts the
        // goal at 450, 50 left of the middle. The first chapter is shown from its start and gets
        // no finger.
        const float offset = goal && !isFirst ? goal->at.x - getSize().width / 2 + ASIDE : 0;
        moveContent({-leftOf(to) - offset, 0}, GLIDE);
        if (isFirst) goal = nullptr;
    }
    if (!goal || goal->id > dungeon.lastPoint + 1) return;
    // Its points come while the map glides.
    after(GLIDE * 2, [this, point = goal->id] {
        if (CopyItem* item = find(point)) item->showFinger();
    });
}

// A chest that waits near the player has a guide of its own.
void ChapterMap::checkBoxGuide() {
    if (dungeon.kind == DungeonKind::Normal && dungeon.nearBox()) raise(Event::GUIDE_BRANCH_CHECK_COPY_BOX);
}
