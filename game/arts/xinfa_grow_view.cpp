/*
 * Runs the window where one art grows, with a page each for level and stage. The window keeps the
 * art's number and looks the art up whenever it is needed, as a pointer doesn't outlive news of
 * new arts. Control goes around: showArt() refreshes the page on show, and the page calls back
 * showEffects() with the words for the window to display. The remembered slot lets the window
 * follow when another art takes the place of this one, and close when the slot is emptied.
 */
#include "game/arts/xinfa_grow_view.h"

#include "game/arts/level_grow_panel.h"
#include "game/arts/model_xinfa.h"
#include "game/arts/step_grow_panel.h"
#include "game/common/pages.h"
#include "game/items/item_quality.h"
#include "game/items/prop_item.h"
#include "game/stage/effect_mgr.h"

void XinfaGrowView::open(int64_t wakeKey, Tab tab) {
    openOverMask(std::make_shared<XinfaGrowView>(wakeKey, tab), {.opacity = 204, .keepShown = true});
}

XinfaGrowView::XinfaGrowView(int64_t wakeKey, Tab tab) : BaseView(moduleName), wakeKey(wakeKey) {
    loadSheet("xinfa0");
    loadLayout("xinfaGrow");
    cell = getWidget("cell").add<PropItem>();
    // The makers stand in the order of Tab and of the buttons below: a page moved here would
    // answer to the wrong tab.
    pages = getWidget("pages").add<Pages>(
        Pages::Makers{[this] { return std::make_shared<XinfaLevelGrowPanel>(*this); },
                      [this] { return std::make_shared<XinfaStepGrowPanel>(*this); }});
    setHandle("btnClose", [this] { close(); });
    // Only a success in this art's own slot counts: a refused request has changed nothing.
    auto isHere = [this](const Value& news) {
        return news["success"].isYes() && slot == ArtSlot{news["ownerKey"].integer(), news["pos"].integer()};
    };
    // Another art has come into the slot of this one.
    listen(model<ModelXinfa>(), ModelXinfa::XIN_FA_EQUIP_NOTIFY, [this, isHere](const Value& news) {
        if (!isHere(news)) return;
        // The constructor's parameter hides the member of the same name, hence `this->`.
        this->wakeKey = news["wakeKey"].id();
        showArt();
    });
    listen(model<ModelXinfa>(), ModelXinfa::XIN_FA_UNEQUIP_NOTIFY, [this, isHere](const Value& news) {
        if (isHere(news)) closeWithWindows();
    });
    // The art may have changed or gone, so it is looked up again. showArt() closes the window when
    // there is none.
    listen(model<ModelXinfa>(), ModelXinfa::XIN_FA_ADDED_NOTIFY, [this] { showArt(); });
    // The pages have to exist by now, since the handler shows one of them.
    tabs.set(
        *this, {"btnLevel", "btnStep"}, [this](int chosen) { pages->show(chosen); }, tab);
    showArt();
}

const Art* XinfaGrowView::getArt() const {
    return model<ModelXinfa>().getXinfaInstance(wakeKey);
}

void XinfaGrowView::showArt() {
    const Art* art = getArt();
    if (!art) return closeWithWindows();
    slot = art->isUsed() ? ArtSlot{art->ownerKey, art->position} : ArtSlot();
    // Only the page on show is refreshed. The other one catches up in onEnter().
    if (auto* panel = dynamic_cast<XinfaGrowPanel*>(pages->getPage(pages->getShown()))) panel->refresh();
}

// There must be an art, for it is used here without a check. XinfaStepGrowPanel::refresh() makes
// sure of it before it calls.
void XinfaGrowView::showEffects(const std::string& level, const Effect& now,
                                const std::optional<Effect>& next) {
    // Whoever grows may become another art.
    const BaseArt& base = *getArt()->base;
    cell->setConfig(base.row);
    setText("labelName", base.name);
    getWidget("labelName").setColor(ItemQuality::getQualityColor(base.quality));
    setText("labelLevel", level);
    showEffect("Now", now);
    if (next) showEffect("Next", *next);
    setVisible("boxNext", next.has_value());
    setVisible("iconNext", next.has_value());
    // Alone it stands in the middle, otherwise as far above it as the next one below.
    const float middle = getWidget("iconNext").getPosition().y, below = getWidget("boxNext").getPosition().y;
    // With iconNext at 200 and boxNext at 120, boxNow goes to 2 * 200 - 120 = 280, or to 200 when
    // there is no further step.
    getWidget("boxNow").setPosition(getWidget("boxNow").getPosition().x, next ? 2 * middle - below : middle);
}

// The name completes those of the widgets: "Now" fills labelNow and labelEffectNow.
void XinfaGrowView::showEffect(const std::string& name, const Effect& effect) {
    setText("label" + name, effect.title);
    getWidget("label" + name).setColor(effect.isHeldBack ? Color{255, 0, 0} : Color{241, 233, 129});
    setText("labelEffect" + name, effect.details);
}

void XinfaGrowView::celebrate(const std::string& effect) {
    EffectMgr::playOnce(getWidget("cell"), effect);
    for (const char* risen : {"labelLevel", "labelEffectNow"}) {
        Widget& text = getWidget(risen);
        // A second rise can come during the leap. Without the stop and the reset, two leaps would
        // pull at the same label, or the new one would start from a size in between.
        text.stopActions();
        text.setScale(1);
        text.run(sequence(scaleTo(0.12, 1.35f), eased(ease::backOut(), scaleTo(0.35, 1))));
    }
}

// --- Its pages

XinfaGrowPanel::XinfaGrowPanel(const char* moduleName, XinfaGrowView& window, const std::string& layout)
    : BaseView(moduleName), window(window) {
    loadLayout(layout);
}

// The first refresh waits until here, because refresh() belongs to the derived page, which isn't
// built yet while this constructor runs. The base goes first, as a page may refuse to refresh
// before it is running.
void XinfaGrowPanel::onEnter() {
    BaseView::onEnter();
    refresh();
}
