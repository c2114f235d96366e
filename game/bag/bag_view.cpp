/*
 * Keeps the bag window in step with ModelProp. The stacks of the chosen tab are copied into
 * entries, and place is the index of the one shown in full. showItems has to run before
 * showDetails, since it fetches entries and brings place into range. A tap changes place and
 * renews only the details, while news of the items renews both. showWays then settles which
 * buttons the chosen stack gets.
 */
#include "game/bag/bag_view.h"

#include "engine/engine.h"
#include "engine/sound/audio.h"
#include "engine/widgets/list_view.h"
#include "game/bag/bag_windows.h"
#include "game/common/price.h"
#include "game/data/properties.h"
#include "game/items/fastget_view.h"
#include "game/items/item_quality.h"
#include "game/items/prop_item.h"
#include "game/items/source.h"
#include "game/partners/partner_tables.h"
#include "game/stage/display.h"

#include <algorithm>

static constexpr const char* SOUND = "res/sound/normalSound/dakaibeibao.mp3";
static constexpr double FRAME = 1. / 30;

BagView::BagView(Value config) : BaseView(moduleName, std::move(config)) {
    manners.opensSilently = true;
    ownSound(SOUND);
    loadLayout("bag");
    shown = getWidget("cell").add<PropItem>();
    setHandle("btnBack", [this] { close(); });
    display::fitTargetScreen(getWidget("btnBack"), *this, -1);
    tabs.set(*this, {"tab1", "tab2", "tab3", "tab4", "tab5", "tab6"}, [this](int) { openTab(); });
    listen(Event::NOTIFY_PROP_UPDATE, [this] { refresh(); });
    // Nothing in the list depends on this, only whether the two buttons rest, so the details are
    // enough.
    listen(model<ModelProp>(), ModelProp::LEAVING_CHANGED, [this] { showDetails(); });
    // Asked for last, when the listeners above already stand.
    if (!model<ModelProp>().isKnown()) model<ModelProp>().reqRolePropData();
}

// The window, the things in it and the words about the first of them have a frame each: none takes long, even
// when all of it is seen for the first time.
void BagView::onEnter() {
    BaseView::onEnter();
    engine().audio->playSound(SOUND);
    // Entering again plays the sound but doesn't fill the window a second time. Later changes come
    // through the listeners.
    if (std::exchange(isFilled, true)) return;
    after(2 * FRAME, [this] { showItems(); });
    after(3 * FRAME, [this] { showDetails(); });
}

void BagView::openTab() {
    // Before the first entering there is nothing to renew: the delayed showItems reads whichever
    // tab is chosen by then.
    if (!isFilled) return;
    // With entries empty, showItems doesn't look for the stack chosen in the old tab, and the new
    // one starts at its first.
    entries.clear();
    place = 0;
    getWidget<ListView>("listItems").clear();
    refresh();
}

void BagView::refresh() {
    showItems();
    showDetails();
}

static int64_t seqOf(const ModelProp::Entry& entry) {
    return entry.item.seq;
}

// A stack stays chosen wherever it goes. When it leaves, its place does: the next one closes up to it.
void BagView::showItems() {
    const auto& props = model<ModelProp>();
    // Tabs count from 1, BagTab from 0.
    const auto before = std::exchange(entries, props.getTab(static_cast<BagTab>(tabs.getChosen() - 1)));
    if (!before.empty()) {
        // place is a valid index here: it was clamped to this same list or set by a tap on one of
        // its cells.
        auto chosen = std::ranges::find(entries, before[static_cast<size_t>(place)].item.seq, seqOf);
        if (chosen != entries.end()) place = static_cast<int>(chosen - entries.begin());
    }
    // With three stacks and the last chosen, place is 2. When that one leaves, two remain and
    // place becomes 1. An empty tab gives 0, which showDetails doesn't use as an index.
    place = std::clamp(place, 0, std::max(0, static_cast<int>(entries.size()) - 1));
    fillList(
        "listItems", entries,
        [this](Cell& cell, const ModelProp::Entry& entry, int i) {
            auto* thing = cell.getWidget("thing").add<PropItem>(entry.row);
            thing->setNumString("x" + std::to_string(entry.item.num));
            const auto tapped = [this, i, &cell](const Touch&) { choose(i, cell); };
            // How far a finger that chooses may move, also while it scrolls.
            cell.addNodeTouchEventListener(cell.getLayout(), tapped)->slip = PropItem::SIDE;
            if (i == place) mark(cell);
        },
        seqOf);
    // Looks at the treasure boxes themselves, whichever tab is open.
    tabs.setRedVisible(6, !props.getTab(BagTab::TreasureBoxes).empty());
}

void BagView::choose(int chosen, Node& cell) {
    place = chosen;
    mark(cell);
    showDetails();
}

void BagView::mark(Node& cell) {
    // Only one cell wears the frame. The reference is weak, so a frame that went with its cell
    // needs no removing.
    if (frame) frame->remove();
    auto* sprite = cell.add<Sprite>("#common/slot_chosen.png");
    sprite->setPosition(cell.getSize().width / 2, cell.getSize().height / 2);
    frame = sprite;
}

// --- The chosen stack

static std::string describe(const Value& row) {
    // Gifts and shards get their words from numbers in the row, others from its details. A shard
    // with a needCount of 30 reads "收集30个星墨石" and so on.
    if (itemKindOf(row) == ItemKind::Gift)
        return "可用于赠送给后宫，可增加" + row["intimate"].text() + "亲密度，可能影响心情";
    if (itemKindOf(row) != ItemKind::Shard) return row["details"].text();
    const std::string name = PartnerTables::getCharacterData(row["peopleId"].integer()).name;
    return "收集" + row["needCount"].text() + "个星墨石，可召唤" + name + "。同时也是" + name +
           "进阶所需材料。";
}

void BagView::showDetails() {
    setVisible("details", !entries.empty());
    setVisible("labelEmpty", entries.empty());
    if (entries.empty()) return;
    const ModelProp::Entry& chosen = entries[static_cast<size_t>(place)];
    const Value& row = chosen.row;
    shown->setConfig(row);
    shown->setNumString("x" + std::to_string(chosen.item.num));
    ItemQuality::showName(getWidget("labelName"), row);
    setText("labelDetails", describe(row));
    // Other kinds pass an empty Value, so that the list doesn't keep the properties of equipment
    // chosen before.
    const Value additions = itemKindOf(row) == ItemKind::Equipment ? row["additions"] : Value();
    fillList("listAdditions", readProperties(additions), [](Cell& cell, const Property& addition) {
        cell.setText("labelProperty", addition.name + ":");
        cell.setText("labelValue", addition.getText());
    });
    showWays(chosen);
}

// What can only be sold says so.
void BagView::showWays(const ModelProp::Entry& chosen) {
    const Value& row = chosen.row;
    const ItemTraits& traits = *itemTraitsOf(row);
    const bool isUsed = row["useType"].isYes() || traits.kind == ItemKind::TreasureBox;
    // A voucher that can be used isn't offered for sale. One that can't be used is, if its traits
    // allow it and its row has a price.
    const bool isSold =
        traits.isSold && row.has("priceString") && !(isUsed && traits.kind == ItemKind::Voucher);

    std::string word;
    std::function<void()> way;
    // The first match wins: a shard whose row says it can be used gets "使用", not "获取". If nothing
    // matches, way stays empty and the button is hidden.
    if (isUsed) {
        word = "使用";
        // Captures a copy of the entry, because the next showItems replaces the entries that
        // chosen refers to.
        way = [chosen] { BagUseView::open(chosen); };
    } else if (traits.kind == ItemKind::Shard) {
        word = "获取";
        way = [this, row] { FastgetView::show(row, this); };
    } else if (traits.kind == ItemKind::Equipment) {
        word = "详情";
        way = [row] { BagDetail::open(row); };
    } else if (traits.module) {
        word = "使用";
        way = [module = traits.module] { Source{.module = module}.go([] {}); };
    }
    setText("btnUse", word);
    setHandle("btnUse", way);
    setHandle("btnSell", [chosen] { BagSale::open(chosen); });
    // Side by side, or one in the middle.
    const bool areBoth = isSold && way;
    // In a room 400 wide, two buttons stand at 100 and 300, a single one at 200.
    const Size room = getWidget("ways").getSize();
    setVisible("btnSell", isSold);
    getWidget("btnSell").setPosition(room.width * (areBoth ? 0.25f : 0.5f), room.height / 2);
    setVisible("btnUse", way != nullptr);
    // They rest while some of it is on its way to the server.
    for (const char* button : {"btnUse", "btnSell"})
        display::setBtnEnabled(getWidget(button), !model<ModelProp>().isLeaving(row["id"].integer()));
    getWidget("btnUse").setPosition(room.width * (areBoth ? 0.75f : 0.5f), room.height / 2);

    setVisible("price", isSold && traits.showsPrice);
    setText("labelPrice", Price::of(row["priceString"]).amount);
}
