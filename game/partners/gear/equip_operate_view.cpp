/*
 * Two windows for filling slots. EquipOperateView handles a single elixir: refresh() draws it from
 * the partner's current gear whenever the gear or the props change, and openCompounding() slides a
 * CompoundPanel out beside it. EquipAllView lists all that is ready, adds up the prices the server
 * names for what must be made first, and sends one request for the lot.
 */
#include "game/partners/gear/equip_operate_view.h"

#include "engine/widgets/list_view.h"
#include "game/data/properties.h"
#include "game/data/table_meta_helper.h"
#include "game/items/item_quality.h"
#include "game/items/model_prop.h"
#include "game/items/prop_item.h"
#include "game/partners/gear/compound_panel.h"
#include "game/partners/model_role.h"
#include "game/stage/display.h"

#include <algorithm>

static constexpr double SLIDING = 0.2;
static constexpr float GAP = 6;

// The row of a piece as its cell shows it: with a sign where it can be made now.
static Value rowOf(const Gear& gear) {
    Value row = TableMetaHelper::getPropData(gear.id);
    row.set("state", std::to_string(gear.state));
    return row;
}

// --- One slot

void EquipOperateView::open(const Partner& partner, const Gear& gear) {
    openOverMask(std::make_shared<EquipOperateView>(partner, gear), {.popup = true});
}

// The partner is held by reference and must outlive the window, while the gear is a copy that
// refresh() renews.
EquipOperateView::EquipOperateView(const Partner& partner, const Gear& gear)
    : BaseView(moduleName), partner(partner), gear(gear) {
    loadLayout("equipOperateUI");
    const Value row = rowOf(gear);
    piece = getWidget("cell").add<PropItem>();
    piece->setClickEffectEnabled(true);
    ItemQuality::showName(getWidget("labelPropName"), row);
    fillList("listAdditions", readProperties(row["additions"]), [](Cell& cell, const Property& addition) {
        cell.setText("labelProperty", addition.name + ":");
        cell.setText("labelValue", addition.getText());
    });
    setText("labelLimited", "需求伙伴等级:" + row["level"].text());

    // The members need this-> here: the bare names would mean the constructor's parameters, which
    // the lambda doesn't capture.
    setHandle("btnEquip", [this] {
        model<ModelRole>().equipOne_REQ(this->partner.id, this->gear.id);
        close();
    });
    setHandle("btnToGet", [this] { openCompounding(); });
    // A touch beside the panels closes all, unless something is being made.
    listenToTouches({.began = [](const Touch&) { return true; },
                     .ended =
                         [this](const Touch&) {
                             if (!compounding || !compounding->isCompounding()) close();
                         }});
    listen(Event::ROLE_EQUIP_CHANGE, [this] { refresh(); });
    listen(Event::NOTIFY_PROP_UPDATE, [this] { refresh(); });
    refresh();
}

void EquipOperateView::refresh() {
    // The slot is found by the id of its elixir. When the partner no longer has one with that id,
    // the last known gear stays on show.
    auto slot = std::ranges::find(partner.equips, gear.id, &Gear::id);
    if (slot != partner.equips.end()) gear = *slot;
    piece->setConfig(rowOf(gear));
    const bool isTooHigh = gear.state == Gear::InBagTooHigh || gear.state == Gear::MissingTooHigh ||
                           gear.state == Gear::CanBeCompoundedTooHigh;
    setText("labelCurrentNum", "拥有" + std::to_string(model<ModelProp>().getPropNum(gear.id)) + "个");
    setVisible("labelLimited", isTooHigh);
    // Just one of the two buttons is visible. An elixir that is in the bag but asks for a higher
    // level gets btnToGet too.
    setVisible("btnEquip", gear.state == Gear::InBag);
    setVisible("btnToGet", gear.state != Gear::InBag);
}

// What can be made at once opens the panel without a tap, but only after the window has come in.
void EquipOperateView::onEnterEffectEnd() {
    if (gear.state == Gear::CanBeCompounded) openCompounding();
}

// The two panels stand side by side in the middle.
void EquipOperateView::openCompounding() {
    // Both the button and the end of the entrance lead here. A second panel would be placed from a
    // slot that has already moved.
    if (compounding) return;
    Widget& slot = getWidget("layerEquip");
    auto panel = std::make_shared<CompoundPanel>(gear.id, [this] { close(); });
    const Size own = slot.getSize(), other = panel->getSize();
    const Vec2 middle = slot.getPosition();
    // Left edge of the pair when it is centred on the slot's old place. With widths 300 and 400
    // around 480 it is 480 - 706 / 2 = 127, which puts the centres at 277 and 633.
    const float left = middle.x - (own.width + GAP + other.width) / 2;
    panel->setAnchor(0.5f, 0.5f);
    panel->setPosition(middle);
    // Taken before the move, which empties the shared pointer. The panel then lives as a child of
    // this window.
    compounding = panel.get();
    addChild(std::move(panel));
    getLayout().setOrder(1);
    slot.run(moveTo(SLIDING, {left + own.width / 2, middle.y}));
    compounding->run(moveTo(SLIDING, {left + own.width + GAP + other.width / 2, middle.y}));
}

// The window's own widgets come first; the panel is only asked for names that aren't found there.
Node* EquipOperateView::guideTarget(std::string_view name) {
    Node* found = BaseView::guideTarget(name);
    return found || !compounding ? found : compounding->guideTarget(name);
}

// --- All that is ready

namespace {
class EquipAllView : public BaseView {
public:
    // To the tutorial it is the same window.
    static constexpr const char* moduleName = EquipOperateView::moduleName;
    explicit EquipAllView(const Partner& partner);

private:
    double coins = 0;
    // How many prices are still to come. The sum is shown and the button enabled only when it
    // drops to zero.
    int awaited = 0;
};
} // namespace

void EquipOperateView::openAll(const Partner& partner) {
    openOverMask(std::make_shared<EquipAllView>(partner), {.popup = true, .outsideCloses = true});
}

EquipAllView::EquipAllView(const Partner& partner) : BaseView(moduleName) {
    loadLayout("equipAll");
    std::vector<Gear> ready;
    std::ranges::copy_if(partner.equips, std::back_inserter(ready), &Gear::isReady);
    // Highest state number first; pieces of the same state keep the order of their slots.
    std::ranges::stable_sort(ready, std::greater(), &Gear::state);
    Widget& pieces = getWidget("pieces");
    // Each piece gets an equal share of the width and stands in its middle: four on 600 are at 75,
    // 225, 375 and 525.
    const float step = pieces.getSize().width / static_cast<float>(ready.size());
    float x = step / 2;
    for (const Gear& gear : ready) {
        auto* cell = pieces.add<PropItem>(rowOf(gear));
        cell->setTipsEnabled(true);
        cell->setAnchor(0.5f, 0);
        cell->setPosition(x, 0);
        x += step;
        // Pieces that are in the bag already cost nothing, so no price is asked for them.
        if (gear.state != Gear::CanBeCompounded) continue;
        awaited++;
        model<ModelProp>().lookProp_REQ(gear.id, lifetime().guard([this](double price) {
            coins += price;
            // With prices of 100, 200 and 50 the first two answers only add up, and the third
            // shows 350.
            if (--awaited > 0) return;
            setText("labelCost", coins);
            display::setBtnEnabled(getWidget("btnConfirm"), true);
        }));
    }
    // Nobody pays before he has read the price.
    display::setBtnEnabled(getWidget("btnConfirm"), awaited == 0);
    setHandle("btnCancel", [this] { close(); });
    // The id is copied, because this window keeps no reference to the partner.
    setHandle("btnConfirm", [this, id = partner.id] {
        model<ModelRole>().equipAuto_REQ(id);
        close();
    });
}
