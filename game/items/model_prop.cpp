/*
 * Holds the player's stacks as the server lists them, and derives from them the totals per thing
 * and the tabs. `items` is the source; sortPropList builds `counts` and `tabs` anew from it, so
 * the methods that change `items` call it before they tell anyone. A full answer replaces the
 * list, while changed stacks are merged into it by `seq`. Selling and using go through `part`,
 * which keeps the thing in `leaving` from the request until its end.
 */
#include "game/items/model_prop.h"

#include "game/account/belongings.h"
#include "game/items/model_award_type.h"
#include "game/session/def_modules.h"
#include "game/session/red_point.h"
#include "game/stage/alert_view.h"
#include "game/text/texts.h"

#include <algorithm>
#include <limits>

static constexpr int BATTLE_SKIP_TICKET = 7124;
// The bag knows consumables up to here.
static constexpr int LAST_IN_BAG = 10000;

// "7:4001:0:12" gives seq 7, baseId 4001, instanceId 0 and num 12. strtoll keeps the digits of
// large 64-bit numbers, which a double would round.
static BagItem readItem(const Value& text) {
    const Value fields = splitText(text, ':');
    auto whole = [&](int i) { return std::strtoll(fields[i].text().c_str(), nullptr, 10); };
    return {whole(0), static_cast<int>(whole(1)), whole(2), whole(3)};
}

static Value toRecords(const std::vector<BagItem>& items) {
    Value records = List();
    for (const BagItem& item : items)
        records.add(Record{
            {"seq", item.seq}, {"baseId", item.baseId}, {"instanceId", item.instanceId}, {"num", item.num}});
    return records;
}

// --- What there is

int ModelProp::getPropNum(const Value& baseId) const {
    auto found = counts.find(baseId.integer());
    // The sum is held in 64 bits and capped before it is narrowed: 3000000000 comes out as
    // 2147483647 instead of wrapping round.
    constexpr int64_t MOST = std::numeric_limits<int>::max();
    return found == counts.end() ? 0 : static_cast<int>(std::min(found->second, MOST));
}

const BagItem* ModelProp::getPropByBaseId(int baseId) const {
    auto found = std::ranges::find(items, baseId, &BagItem::baseId);
    return found == items.end() ? nullptr : &*found;
}

const BagItem* ModelProp::getPropBySeq(int64_t seq) const {
    auto found = std::ranges::find(items, seq, &BagItem::seq);
    return found == items.end() ? nullptr : &*found;
}

void ModelProp::removePropBySeq(int64_t seq) {
    // Totals and tabs are built anew only if a stack was there. No news is raised.
    if (std::erase_if(items, [seq](const BagItem& item) { return item.seq == seq; })) sortPropList();
}

std::vector<BagItem> ModelProp::itemsBetween(int first, int last) const {
    // Both ends count as inside. The result holds copies, so it outlasts a change of the bag.
    std::vector<BagItem> found;
    std::ranges::copy_if(items, std::back_inserter(found),
                         [&](const BagItem& item) { return item.baseId >= first && item.baseId <= last; });
    return found;
}

std::vector<BagItem> ModelProp::getPropXinfaPiece() const {
    return itemsBetween(6000, 6999);
}

std::vector<BagItem> ModelProp::getPropEquipmentPiece() const {
    return itemsBetween(4000, 4999);
}

// --- The tabs

const ModelProp::Thing& ModelProp::thingOf(int baseId) {
    // The row is looked up at the first question only. An id above LAST_IN_BAG gets an entry too,
    // but an empty one without traits: sortPropList counts such a thing and puts it in no tab.
    auto [known, isNew] = things.try_emplace(baseId);
    Thing& thing = known->second;
    if (!isNew || baseId > LAST_IN_BAG) return thing;
    thing.row = ModelAwardType::getAward("2", baseId);
    thing.quality = thing.row["quality"].integer();
    thing.traits = itemTraitsOf(thing.row);
    return thing;
}

void ModelProp::sortPropList() {
    counts.clear();
    for (auto& tab : tabs) tab.clear();
    struct Placed {
        const BagItem* item;
        const Thing* thing;
    };
    // These pointers hold throughout: `items` isn't changed here, and an unordered_map leaves its
    // elements in place when thingOf adds more.
    std::vector<Placed> placed;
    for (const BagItem& item : items) {
        counts[item.baseId] += item.num;
        if (const Thing& thing = thingOf(item.baseId); thing.traits) placed.push_back({&item, &thing});
    }
    auto put = [this](BagTab tab, const Placed& one) {
        // The tabs hold copies of the stacks, so a change in `items` reaches them only through the
        // next sort.
        tabs[static_cast<size_t>(tab)].push_back({*one.item, one.thing->row});
    };
    // This order, best quality first, fills the separate tabs, so it must come before the sort by
    // place.
    std::ranges::stable_sort(placed, std::greater(), [](const Placed& one) { return one.thing->quality; });
    for (const Placed& one : placed) put(one.thing->traits->tab, one);
    // Being stable, this sort keeps the quality order within one place. Place 2 with quality 5,
    // place 1 with 3 and place 1 with 4 end up as 1/4, 1/3, 2/5.
    std::ranges::stable_sort(placed, {}, [](const Placed& one) { return one.thing->traits->place; });
    for (const Placed& one : placed) put(BagTab::All, one);
}

void ModelProp::updateBagTips() {
    showRedPoint(MODULE_BAG, !getTab(BagTab::TreasureBoxes).empty());
}

// --- What the server says

void ModelProp::reqRolePropData() {
    send("11.0", {}, [this](const Value& answer) {
        if (succeeded(answer)) {
            isListed = true;
            roleBagSizeMax = answer["size"].integer(roleBagSizeMax);
            // Cleared only once the answer has succeeded; a refused request leaves the old list
            // standing.
            items.clear();
            for (const Value& text : answer["objects"].items()) items.push_back(readItem(text));
            sortPropList();
            belongingsChanged();
            raise(Event::NOTIFY_PROP_UPDATE, Record{{"changes", List()}});
        }
        updateBagTips();
    });
}

ModelProp::Changes ModelProp::updateRolePropData(const Value& texts) {
    Changes changes;
    for (const Value& text : texts.items()) {
        const BagItem item = readItem(text);
        auto held = std::ranges::find(items, item.seq, &BagItem::seq);
        // The text carries the stack's new total, not a difference. With 5 held, "8" puts 3 into
        // `added`; "2" adds nothing there, but the stack still goes into `changed` with 2.
        const int64_t before = held == items.end() ? 0 : held->num;
        if (item.num > before) {
            changes.added.push_back(item);
            changes.added.back().num -= before;
        }
        // insert may move the whole list, so its result replaces `held`, which is used again
        // below.
        if (held == items.end())
            held = items.insert(held, item);
        else
            *held = item;
        // A total of 0 ends the stack. It is still reported in `changed`, with num 0, so that
        // listeners learn it is gone.
        if (item.num <= 0) items.erase(held);
        changes.changed.push_back(item);
    }
    // Must come before the news below, since whoever hears it may ask getPropNum or getTab at
    // once.
    sortPropList();

    // Who hears of things also asks what can be done with them.
    belongingsChanged();
    for (const BagItem& item : changes.changed) {
        const Thing& thing = thingOf(item.baseId);
        if (thing.traits && thing.traits->kind == ItemKind::Shard && thing.row.has("peopleId"))
            raise(Event::NOTIFY_CHARACTER_NUM_PIECE_UPDATE,
                  Record{{"baseId", thing.row["peopleId"]},
                         {"haveCome", std::ranges::count(changes.added, item.seq, &BagItem::seq) > 0}});
    }
    const Value records = toRecords(changes.changed);
    // An empty message raises no UPDATE_PROP_INFO, but NOTIFY_PROP_UPDATE still goes out with an
    // empty list.
    if (!records.empty()) raise(UPDATE_PROP_INFO, records);
    updateBagTips();
    raise(Event::NOTIFY_PROP_UPDATE, Record{{"changes", records}});
    return changes;
}

// --- What the player does

void ModelProp::lookProp_REQ(int baseId, std::function<void(double)> priced) {
    send(
        "11.1", Record{{"baseOutfitId", baseId}},
        [priced](const Value& answer) { priced(succeeded(answer) ? answer["coins"].number() : 0); },
        [priced] { priced(0); });
}

void ModelProp::compoundProp_REQ(int baseId, Done done) {
    ask("11.2", Record{{"baseOutfitId", baseId}}, {}, std::move(done));
}

void ModelProp::part(const char* service, int baseId, int count, Answered succeeds, Done done) {
    // Marked before the news, so that a listener who asks isLeaving already gets true.
    leaving.insert(baseId);
    raise(LEAVING_CHANGED);
    ask(service, Record{{"baseOutfitId", baseId}, {"count", count}}, std::move(succeeds),
        [this, baseId, done = std::move(done)](bool hasSucceeded) {
            // The mark is taken off whether or not the request succeeded, and before `done`, which
            // may ask isLeaving itself.
            leaving.erase(baseId);
            raise(LEAVING_CHANGED);
            if (done) done(hasSucceeded);
        });
}

void ModelProp::saleProp(int baseId, int count, Done done) {
    part(
        "11.3", baseId, count,
        [=, this](const Value&) {
            raise(Event::BAG_SALE_PROP, Record{{"id", baseId}, {"num", count}});
        },
        std::move(done));
}

void ModelProp::use(const char* service, int baseId, int count, const std::string& says, Done done) {
    // A count of 0 or less uses one. The request and the event both carry the corrected number.
    count = std::max(1, count);
    part(
        service, baseId, count,
        [=, this](const Value&) {
            if (!says.empty()) AlertView::showMessage(says);
            raise(Event::BAG_USE_PROP, Record{{"id", baseId}, {"num", count}});
        },
        std::move(done));
}

void ModelProp::useSomething_REQ(int baseId, int count, Done done) {
    // This ticket is announced by its name and " -1", other things by the general message. Its id
    // lies below LAST_IN_BAG, so thingOf has filled in the row that the name comes from.
    const bool skips = baseId == BATTLE_SKIP_TICKET;
    use("11.4", baseId, count, skips ? thingOf(baseId).row["name"].text() + " -1" : "使用成功",
        std::move(done));
}

void ModelProp::useSomething2_REQ(int baseId, int count, Done done) {
    use("11.5", baseId, count, "", std::move(done));
}
