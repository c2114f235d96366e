#include "game/dungeons/chapter_strip.h"

#include "engine/draw/textures.h"
#include "engine/engine.h"
#include "game/data/table_meta_helper.h"
#include "game/dungeons/clouds.h"

#include <algorithm>
#include <cmath>

ChapterStrip::ChapterStrip(const Dungeon& dungeon, int chapter, std::function<void(int)> tapped)
    : chapter(chapter), dungeon(dungeon), tapped(std::move(tapped)) {
    setSize({widthOf(chapter), HEIGHT});
    auto* ground = add<Sprite>();
    ground->setAnchor(0, 0);
    road = add<Node>();
    mist = add<Node>();
    mist->setOpacity(0);
    if (chapter > dungeon.firstChapter) addMist();
    figures = add<Node>();
    const std::string file = country();
    engine().pictures.load(file, lifetime().guard([this, ground, file](const TexturePtr&) {
        ground->setPicture(file);
        // As it is, or just large enough that no gap shows above it or between two chapters.
        const Size size = ground->getSize();
        ground->setScale(std::max({1.f, (getSize().width + 1) / size.width, HEIGHT / size.height}));
    }));
    refresh();
}

// Between two countries clouds lie one above the other, in a little mist. They leave the last chest in sight.
void ChapterStrip::addMist() {
    constexpr int CLOUDS = 11;
    auto* veil = mist->add<Sprite>("#dungeon/mist.png");
    veil->setSize({260, 4 * HEIGHT});
    veil->setPosition(0, HEIGHT / 2);
    for (int i = 0; i < CLOUDS; i++) {
        Node* cloud = mist->addChild(makeCloud(i, 0.5f));
        cloud->setPosition(i % 2 ? 0.f : 50.f, HEIGHT - static_cast<float>(i) * HEIGHT / (CLOUDS - 1));
        const double time = 3 + i % 3;
        cloud->run(forever(sequence(eased(ease::sineInOut(), moveBy(time, {16, 0})),
                                    eased(ease::sineInOut(), moveBy(time, {-16, 0})))));
    }
}

// Where only their edges would reach into the screen there are none.
void ChapterStrip::showBorder(bool isInSight) {
    if (std::exchange(isBordered, isInSight) == isInSight) return;
    fading.stop();
    fading = mist->run(fadeTo(0.3, isInSight ? 255 : 0));
}

std::string ChapterStrip::country() const {
    return "res/img/map/" + TableMetaHelper::getRow(DIC_COPY_SECTION, chapter)["map"].text() + ".jpg";
}

std::vector<std::string> ChapterStrip::pictures() const {
    std::vector<std::string> files{country()};
    for (const CopyPoint& point : dungeon.points)
        if (const std::string face = CopyItem::portraitOf(point);
            point.chapter == chapter && isReached(point) && !face.empty())
            files.push_back(face);
    return files;
}

float ChapterStrip::widthOf(int chapter) {
    return static_cast<float>(TableMetaHelper::getRow(DIC_COPY_SECTION, chapter)["mapWidth"].number());
}

// All up to the newest, and the next chest ahead.
bool ChapterStrip::isReached(const CopyPoint& point) const {
    return point.id <= dungeon.lastPoint + 1 || &point == dungeon.findNextBoxData();
}

CopyItem* ChapterStrip::find(int point) const {
    auto found = items.find(point);
    return found == items.end() ? nullptr : found->second;
}

void ChapterStrip::refresh() {
    for (auto& [id, item] : items) item->refresh();
    missing.clear();
    for (const CopyPoint& point : dungeon.points)
        if (point.chapter == chapter && isReached(point) && !find(point.id)) missing.push_back(point.id);
    if (!missing.empty() && !adding.isRunning()) adding = eachFrame([this](double) { addNextPoint(); });
    if (drawnTo != dungeon.lastPoint) drawRoad();
}

// The newest first: that is what the player looks for.
void ChapterStrip::addNextPoint() {
    if (missing.empty()) return adding.stop();
    const int id = missing.back();
    missing.pop_back();
    const CopyPoint* point = dungeon.find(id);
    if (!point) return;
    auto* item = figures->add<CopyItem>(*point, [this, id] { tapped(id); });
    item->setPosition(point->at);
    // Whoever stands further down is nearer.
    item->setOrder(static_cast<int>(HEIGHT - point->at.y));
    items[id] = item;
    if (dungeon.isNewest(id)) item->growUp();
}

// --- The road

void ChapterStrip::drawRoad() {
    drawnTo = dungeon.lastPoint;
    road->removeChildren();
    for (size_t i = 0; i + 1 < dungeon.points.size(); i++) {
        const CopyPoint &from = dungeon.points[i], &to = dungeon.points[i + 1];
        if (from.chapter == chapter || to.chapter == chapter) addSteps(from, to);
    }
}

// Stones from one point to the next, dull where nobody has gone yet. The way to the next chapter leads out of
// the picture.
void ChapterStrip::addSteps(const CopyPoint& from, const CopyPoint& to) {
    constexpr float STEP = 34, CLEAR = 46;
    auto place = [&](const CopyPoint& point) {
        const float aside = point.chapter < chapter   ? -widthOf(point.chapter)
                            : point.chapter > chapter ? getSize().width
                                                      : 0;
        return point.at + Vec2{aside, 0};
    };
    const Vec2 begin = place(from), way = place(to) - begin;
    const float length = way.length();
    const char* picture = to.id <= dungeon.lastPoint + 1 ? "#dungeon/step.png" : "#dungeon/stepAhead.png";
    for (float at = CLEAR; at < length - CLEAR + STEP / 2; at += STEP) {
        const float bow = std::sin(at / length * 3.14f) * (to.id % 2 ? 16.f : -16.f);
        const Vec2 stone = begin + way * (at / length) + Vec2{0, bow};
        if (stone.x < 0 || stone.x >= getSize().width) continue;
        road->add<Sprite>(picture)->setPosition(stone);
    }
}
