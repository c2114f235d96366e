#include "game/dungeons/copy_item.h"

#include "engine/draw/textures.h"
#include "engine/engine.h"
#include "engine/scene/mask_node.h"
#include "engine/scene/polygon.h"
#include "engine/scene/snapshot.h"
#include "game/dungeons/model_copy.h"
#include "game/stage/effect_mgr.h"
#include "game/stage/guide_manager.h"

#include <algorithm>
#include <cmath>
#include <numbers>

// Whoever is named differently is another kind of view for the tutorial.
static const char* moduleOf(int point) {
    static constexpr const char* MODULES[] = {CopyItem::moduleName, "game.views.copy.CopyEliteItem",
                                              "game.views.copy.CopyHeroItem"};
    return MODULES[static_cast<int>(ModelCopy::kindOfPoint(point)) - 1];
}

CopyItem::CopyItem(const CopyPoint& shown, std::function<void()> tapped)
    : BaseView(moduleOf(shown.id), Record{{"id", shown.id}, {"copyType", shown.isBox ? 2 : 1}}),
      point(shown.id) {
    loadLayout("copyItem");
    setName("point" + std::to_string(point));
    figure = &getWidget("figure");
    // It stands with its feet where the point is.
    setAnchor(0.5f, 34.f / getSize().height);
    // Elite points show half-length figures, which stand out of their rim. However tall they are, the stars
    // leave their faces in sight.
    if (ModelCopy::kindOfPoint(point) == DungeonKind::Elite) {
        rise = 24;
        getWidget("starPanel").setPosition(68, 47);
    }
    if (!shown.isBox) showFlag(shown);
    setVisible("flagbg", !shown.name.empty());
    setText("npcName", shown.name);
    constexpr float MARGIN = 36, LEAST = 96;
    Widget& plate = getWidget("flagbg");
    plate.setSize({std::max(LEAST, getWidget("npcName").getSize().width + MARGIN), plate.getSize().height});
    getWidget("npcName").setPosition(plate.getSize().width / 2, plate.getSize().height / 2);
    listenToTaps(std::move(tapped));
    listen(model<ModelCopy>(), ModelCopy::SHOW_COPY_ITME_FIGER, [this] {
        constexpr int FIRST = 12, LAST = 35;
        if (arrow && point >= FIRST && point <= LAST) showFinger();
    });
    refresh();
}

void CopyItem::listenToTaps(std::function<void()> tapped) {
    auto release = [this] {
        pressing.stop();
        figure->setScale(1);
    };
    figure->setTouchHandlers({.ended =
                                  [this, release, tapped = std::move(tapped)] {
                                      release();
                                      if (finger) finger->remove();
                                      tapped();
                                  },
                              .began = [this] { pressing = figure->run(scaleTo(0.1, 1.1f)); },
                              .cancelled = release});
}

// --- Who waits there

// Elite points show who it is, the others where their flag is a rim for a face. Hero points only have a name.
std::string CopyItem::portraitOf(const CopyPoint& point) {
    const DungeonKind kind = ModelCopy::kindOfPoint(point.id);
    const Value flag = point.row["flag"];
    const bool isRim = flag == "flag3.png" || flag == "flag4.png";
    const bool isShown = kind == DungeonKind::Elite || (kind == DungeonKind::Normal && isRim);
    const std::string img = point.row["img"].text();
    return isShown && !img.empty() ? "res/head/" + img : "";
}

void CopyItem::showFlag(const CopyPoint& shown) {
    if (!portraitOf(shown).empty()) {
        setPicture("flag", "#copy/flagBg.jpg");
        showPortrait(shown);
    } else if (ModelCopy::kindOfPoint(shown.id) == DungeonKind::Normal) {
        setPicture("flag", "#copy/" + shown.row["flag"].text());
    }
}

// A face lies in the lower left corner, moved from there as its row says, and shows where the mask does.
// Gives where the middle of its rim is.
static Vec2 cutFace(MaskNode& cut, const std::string& file, const Value& row) {
    constexpr Size AREA{194, 188};
    constexpr Vec2 MIDDLE{AREA.width / 2, AREA.height / 2};
    cut.setSize(AREA);
    auto mask = std::make_shared<Sprite>("res/img/map/flagMask1.png");
    mask->setPosition(MIDDLE);
    cut.setMask(std::move(mask));
    auto* face = cut.add<Sprite>(file);
    face->setAnchor(0, 0);
    face->setPosition(static_cast<float>(row["offsetX"].number()),
                      static_cast<float>(row["offsetY"].number()));
    return MIDDLE;
}

// Half a figure is shown half as large. It stands behind the lower part of its rim, and rises above the upper
// one; who is taller than that shows his head.
static Vec2 cutHalfLength(MaskNode& cut, const std::string& file, const Value& row) {
    constexpr int CORNERS = 16;
    constexpr float RADIUS = 50, ABOVE = 130, SCALE = 0.5f;
    constexpr Vec2 MIDDLE{RADIUS, RADIUS};
    cut.setSize({RADIUS * 2, RADIUS + ABOVE});
    std::vector<Vec2> corners{MIDDLE + Vec2{RADIUS, ABOVE}, MIDDLE + Vec2{-RADIUS, ABOVE}};
    for (int i = 0; i <= CORNERS; i++) {
        const float angle = std::numbers::pi_v<float> * (1 + static_cast<float>(i) / CORNERS);
        corners.push_back(MIDDLE + Vec2{std::cos(angle), std::sin(angle)} * RADIUS);
    }
    auto window = std::make_shared<Polygon>();
    window->fill(corners);
    cut.setMask(std::move(window));
    auto* figure = cut.add<Sprite>(file);
    figure->setAnchor(0.5f, 0);
    figure->setScale(SCALE);
    figure->setPosition(MIDDLE + Vec2{static_cast<float>(row["offsetX"].number()),
                                      std::min(-RADIUS, ABOVE - figure->getSize().height * SCALE)});
    return MIDDLE;
}

// Cut out once, so that a map full of faces is drawn like any pictures.
void CopyItem::showPortrait(const CopyPoint& shown) {
    const std::string file = portraitOf(shown);
    const bool standsOut = rise > 0;
    const std::string rim = standsOut ? "#copy/flag4.png" : "#copy/" + shown.row["flag"].text();
    engine().pictures.load(file, lifetime().guard([=, this, row = shown.row](const TexturePtr&) {
        MaskNode cut;
        const Vec2 middle = standsOut ? cutHalfLength(cut, file, row) : cutFace(cut, file, row);
        Widget& place = getWidget("face");
        auto portrait = std::make_shared<Snapshot>(cut);
        portrait->setAnchor(middle.x / cut.getSize().width, middle.y / cut.getSize().height);
        auto frame = std::make_shared<Sprite>(rim);
        // The head is in front of the rim, or behind it.
        place.addChild(frame, standsOut ? 0 : 2);
        place.addChild(portrait, 1);
    }));
}

// --- How the point stands

void CopyItem::refresh() {
    const CopyPoint* now = model<ModelCopy>().getCopyPointDataByCopyPointId(point);
    if (!now) return;
    config.set("hasfights", now->hasfights);
    if (now->isBox) setBox(*now);
    setStar(now->starNum);
    if (!model<ModelCopy>().get(ModelCopy::kindOfPoint(point)).isNewest(point)) setArrow(false);
}

// Closed as long as the road doesn't lead there, then glowing, and empty.
void CopyItem::setBox(const CopyPoint& shown) {
    const Dungeon& dungeon = model<ModelCopy>().get(ModelCopy::kindOfPoint(point));
    const bool isOpen = shown.isOpened(), canOpen = !isOpen && point <= dungeon.lastPoint + 1;
    setPicture("flag", isOpen ? "#copy/flag1_1.png" : canOpen ? "#copy/flag1_0.png" : "#copy/flag1.png");
    Widget& halo = getWidget("halo");
    if (halo.isVisible() == canOpen) return;
    halo.setVisible(canOpen);
    halo.stopActions();
    getWidget("flag").stopActions();
    getWidget("flag").setRotation(0);
    if (!canOpen) return;
    halo.run(forever(sequence(scaleTo(0.7, 1.15f), scaleTo(0.7, 0.85f))));
    getWidget("flag").run(forever(
        sequence(delay(1.2), rotateTo(0.08, 7), rotateTo(0.12, -7), rotateTo(0.12, 5), rotateTo(0.08, 0))));
}

void CopyItem::setStar(int count) {
    if (count == stars) return;
    stars = count;
    Widget& panel = getWidget("starPanel");
    panel.removeChildren();
    constexpr float STEP = 30, SIDE = 32;
    for (int i = 0; i < count; i++) {
        auto* star = panel.add<Sprite>("#common/common_icon_xiaoxingxing2.png");
        star->setSize({SIDE, SIDE});
        const float fromMiddle = static_cast<float>(i) - static_cast<float>(count - 1) / 2;
        star->setPosition(fromMiddle * STEP, -std::abs(fromMiddle) * 5);
    }
}

void CopyItem::setArrow(bool on) {
    if (on == (arrow != nullptr)) return;
    if (!on) {
        arrow->remove();
        arrow = nullptr;
        return;
    }
    constexpr float ABOVE = 152;
    arrow = figure->add<Sprite>("#dungeon/arrow.png");
    arrow->setRotation(90);
    arrow->setPosition(figure->getSize().width / 2, ABOVE + rise);
    arrow->run(forever(sequence(eased(ease::sineOut(), moveBy(0.4, {0, 14})),
                                eased(ease::sineIn(), moveBy(0.4, {0, -14})))));
}

void CopyItem::growUp() {
    const DungeonKind kind = ModelCopy::kindOfPoint(point);
    if (kind != DungeonKind::Normal) return setArrow(kind == DungeonKind::Elite);
    figure->setScale(0.1f, 0.1f);
    figure->setPosition(figure->getPosition() - Vec2{0, 80});
    figure->run(sequence(
        together(eased(ease::backOut(), moveBy(0.3, {0, 80})), eased(ease::backOut(), scaleTo(0.3, 1))),
        call([this] {
            setArrow(true);
            if (wantsFinger()) showFinger();
        })));
}

// --- The finger

// In the first chapters, unless a chest or flowers come first.
bool CopyItem::wantsFinger() const {
    constexpr int FIRST = 13, LAST = 35;
    const CopyPoint* before = model<ModelCopy>().getCopyPointDataByCopyPointId(point - 1);
    return point >= FIRST && point <= LAST && before && !before->isBox && !before->hasFlowers();
}

void CopyItem::showFinger() {
    if (finger) finger->remove();
    auto hint = EffectMgr::getEffect("effect_juqingwenzi", true);
    hint->setPosition(figure->getSize().width / 2, 70);
    hint->run(sequence(delay(2), removeSelf()));
    hint->setName("finger");
    // The tutorial has a hand of its own, and lets nothing else be tapped.
    hint->eachFrame(
        [hint = hint.get()](double) { hint->setVisible(!session().get<GuideManager>().currentGuideView); });
    finger = hint.get();
    figure->addChild(std::move(hint), 3);
}
