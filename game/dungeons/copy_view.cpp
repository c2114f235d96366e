/*
 * Shows one chapter map at a time behind a curtain of clouds and changes between the kinds of
 * dungeon. A tap on a kind goes through choose, which writes the kind into ModelCopy and closes
 * the clouds; switchTo then swaps the maps, and openWhenReady parts the clouds and gives the
 * buttons back. The kind on show lives in the model, not here, so the frame and the title are
 * drawn anew from it when an event tells of a change.
 */
#include "game/dungeons/copy_view.h"

#include "engine/engine.h"
#include "engine/scene/color_layer.h"
#include "game/account/doors.h"
#include "game/account/model_user.h"
#include "game/data/table_meta_helper.h"
#include "game/dungeons/clouds.h"
#include "game/dungeons/copy_box.h"
#include "game/dungeons/model_copy.h"
#include "game/session/def_modules.h"
#include "game/stage/alert_view.h"
#include "game/stage/display.h"
#include "game/stage/shader_util.h"
#include "game/text/texts.h"

const CopyView::Kind CopyView::KINDS[3] = {
    {DungeonKind::Normal, "btnNormal", "btnNormalEnabled", MODULE_COPY},
    {DungeonKind::Elite, "btnElite", "btnEliteEnabled", MODULE_COPY_ELITE},
    {DungeonKind::Hero, "btnHero", "btnHeroEnabled", MODULE_COPY_HERO}};

// The layout has to be loaded before the widgets are asked for, and effClound has to be set before
// switchTo, which goes on to open the clouds.
CopyView::CopyView(Value given) : BaseView(moduleName, std::move(given)) {
    loadSheet("dungeon0");
    loadSheet("copyUi0");
    loadLayout("copy");
    setHandle("back", [this] { close(); });
    setHandle("box", [] { createWithMask<CopyBox>({}, {.opacity = 200, .popup = true}); });
    for (const Kind& kind : KINDS)
        for (const char* button : {kind.chosen, kind.other})
            setHandle(button, [this, &kind] { choose(kind); });
    for (const char* atLeft : {"back", "box"}) display::fitTargetScreen(getWidget(atLeft), *this, -1);
    display::fitTargetScreen(getWidget("kinds"), *this, 1);

    listen(Event::ENABLED_MAIN_BUTTON, [this] { setTouchable(false); });
    listen(Event::RESUME_MAIN_BUTTON, [this] { setTouchable(true); });
    listen(Event::NOTIFY_MODULE_OPEN, [this] { showFrame(); });
    listen({Event::COPY_DATA_BACK, Event::SHOW_RED_CIRCLE}, [this] { showChapter(); });
    listen(model<ModelCopy>(), ModelCopy::COPYBOXGETAWARDBACK, [this] { showChapter(); });
    listen(model<ModelCopy>(), ModelCopy::COPY_UPDATE_TOTALCOUNT, [this] { showEliteFights(); });
    listen(Event::VIP_LEVEL_UP, [this] { showEliteFights(); });
    listen(model<ModelCopy>(), ModelCopy::GOTO_THE_MAP, [this](const Value& goal) {
        mapOf(model<ModelCopy>().copysType).gotoTheMap(goal["chapter"].integer());
    });

    Widget& layer = getWidget("layer");
    auto* sky = layer.add<ColorLayer>(SKY, engine().stage.getSize());
    sky->setAnchor(0.5f, 0.5f);
    sky->setPosition(layer.getSize().width / 2, layer.getSize().height / 2);
    // The maps fill a high screen, too.
    layer.setScale(engine().stage.getSize().height / ChapterStrip::HEIGHT);
    auto curtain = std::make_shared<CloudCurtain>(engine().stage.getSize(), true);
    effClound = curtain.get();
    // Takes back the view's own offset, so that the clouds start at its parent's origin and not
    // where the view stands.
    curtain->setPosition(Vec2{} - getPosition());
    addChild(std::move(curtain), 2);
    showFrame();
    switchTo(DungeonKind::Normal);
}

// The model outlives the view. The constructor starts with the Normal map while showFrame asks the
// model, so without this reset the next view could show one kind's buttons over another's map.
void CopyView::onCleanup() {
    BaseView::onCleanup();
    model<ModelCopy>().copysType = DungeonKind::Normal;
}

// Made when it is first shown, and kept.
ChapterMap& CopyView::mapOf(DungeonKind kind) {
    ChapterMap*& map = copyList[kind];
    if (!map) {
        // The layer is scaled to fill the height, so the width is divided by that scale: at 1.5 a
        // stage 1200 wide needs a map 800 wide.
        Widget& layer = getWidget("layer");
        map = layer.add<ChapterMap>(
            kind, Size{engine().stage.getSize().width / layer.getScaleX(), ChapterStrip::HEIGHT});
        map->setPosition(layer.getSize().width / 2, layer.getSize().height / 2);
        map->onChapter = [this] { showChapter(); };
    }
    return *map;
}

// --- From one kind to another

void CopyView::choose(const Kind& to) {
    if (to.kind != DungeonKind::Normal && !model<ModelUser>().isModuleOpen(to.module))
        return AlertView::showMessage(whenOpen(to.module, "{0}级以后开放"));
    // exchange stores the new kind and gives back the old one, so a tap on the kind that is
    // already on show ends here.
    if (std::exchange(model<ModelCopy>().copysType, to.kind) == to.kind) return;
    showFrame();
    // The buttons stay off while the maps are swapped; openWhenReady turns them on again.
    setTouchable(false);
    effClound->close([this, kind = to.kind] { switchTo(kind); });
}

void CopyView::switchTo(DungeonKind kind) {
    ChapterMap& shown = mapOf(kind);
    for (auto& [other, map] : copyList) map->setVisible(other == kind);
    showChapter();
    openWhenReady(shown);
}

// The clouds part as soon as there is something behind them, or when it takes too long.
void CopyView::openWhenReady(ChapterMap& shown) {
    constexpr double LONGEST = 3;
    auto open = [this, &shown] {
        // Where the map was ready in time, the timer must not open the clouds once more.
        waiting.stop();
        effClound->open();
        shown.setScale(1.5f);
        shown.run(eased(ease::sineOut(), scaleTo(0.5, 1)));
        after(0.5, [this] { setTouchable(true); });
    };
    // Set before whenReady, so that even a map that answers at once finds the timer to stop.
    waiting = after(LONGEST, open);
    shown.whenReady(open);
}

// --- The frame

void CopyView::setTouchable(bool on) {
    for (const char* button : {"back", "box"}) getWidget(button).setTouchEnabled(on);
    for (const Kind& kind : KINDS)
        for (const char* button : {kind.chosen, kind.other}) getWidget(button).setTouchEnabled(on);
}

void CopyView::showFrame() {
    const DungeonKind shown = model<ModelCopy>().copysType;
    for (const Kind& kind : KINDS) {
        setVisible(kind.chosen, kind.kind == shown);
        setVisible(kind.other, kind.kind != shown);
        // Gray marks a closed kind. As choose lets nobody onto one, only the picture for the
        // unchosen state needs it.
        Widget& button = getWidget(kind.other);
        if (kind.kind == DungeonKind::Normal || model<ModelUser>().isModuleOpen(kind.module))
            ShaderUtil::undoGrays(button);
        else
            ShaderUtil::doGrays(button);
    }
    setVisible("box", shown != DungeonKind::Hero);
    setVisible("canChanllengeImg", shown == DungeonKind::Elite);
    showEliteFights();
    showChapter();
}

void CopyView::showEliteFights() {
    setText("lastNum", model<ModelCopy>().getEliteFightsLeft());
}

void CopyView::showChapter() {
    const Dungeon& dungeon = model<ModelCopy>().shown();
    const auto shown = copyList.find(dungeon.kind);
    // On the first visit to a kind its map isn't made until the clouds have closed. Until then the
    // id is 0, no chapter is found and the title stays hidden.
    const int id = shown == copyList.end() ? 0 : shown->second->getChapter();
    const CopyChapter* chapter = dungeon.findChapter(id);
    const Value row = TableMetaHelper::getRow(DIC_COPY_SECTION, id);
    // Without stars beside it the name has the whole title.
    constexpr float BESIDE_STARS = 160;
    const bool hasStars = dungeon.kind != DungeonKind::Hero;
    Widget& name = getWidget("labelChapter");
    name.setPosition(hasStars ? BESIDE_STARS : getWidget("title").getSize().width / 2, name.getPosition().y);
    setVisible("title", chapter);
    setVisible("stars", hasStars);
    setVisible("boxRed", dungeon.hasWaitingBox());
    if (!chapter) return;
    // The number counts within the kind: Elite chapter 502 gives 502 - 500 + 1, the third. trimmed
    // drops the two spaces where the name is empty.
    setText("labelChapter",
            trimmed("第" + std::to_string(dungeon.ordinal(id)) + "章  " + row["name"].text()));
    setText("labelStars", std::to_string(chapter->stars) + "/" + row["maxStart"].text());
}
