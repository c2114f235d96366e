// The shops: what they offer, for what, and how often. Two of them change their goods by themselves.
#include "game/data/tables.h"
#include "game/items/item_kind.h"
#include "game/shops/condition.h"
#include "game/text/texts.h"
#include "localserver/chance.h"
#include "localserver/local_server.h"
#include "localserver/sect.h"

#include <algorithm>

// Serves both kinds of shop through one class, built anew for each request from the shop's table
// row and the state kept with the role. A plain shop offers all its rows, while a changing one
// offers a window drawn by weight and stored in "offered". The constructor draws the first window,
// so describe, sell and refresh can rely on there being one. What was bought is counted by row,
// which limits further sales, and a new window starts the count again. The handler for a new day
// works on the stored states directly.
static constexpr int NO_MORE = 116001, GONE = 116002, NOT_EARNED = 116003;

namespace {
// One of them as it stands for this role.
class Shop {
public:
    Shop(LocalServer& server, Role& role, const Value& type)
        : server(server),
          role(role),
          type(type),
          rules(LocalServer::row(DIC_SHOP_CONFIG, type)),
          state(stateOf(role, type)) {
        if (rules.isNothing()) throw Refusal{WRONG};
        // Happens on the role's first visit. Later windows come from refresh().
        if (isChanging() && !state.has("offered")) changeGoods();
    }

    Value describe() {
        Value offered = List();
        for (const Value& row : getGoods()) {
            const double left = leftOf(row);
            offered.add(Record{{"baseMallKey", row["id"]},
                               {"fatherKey", row["fatherKey"]},
                               {"limitCount", left},
                               {"priceString", row["priceString"]},
                               {"stime", 0},
                               {"etime", 0},
                               {"haveCount", boughtOf(row)}});
        }
        const Value token = splitText(rules["something"], ':');
        // "changesAt" is in milliseconds and the client gets seconds: 90000 ahead becomes 90. An
        // overdue change gives 0 and not a negative time, and so does a plain shop, which has no
        // "changesAt". In "depleteCount" the token's price is replaced by how many of them the
        // role holds.
        return Record{{"mallOutfits", offered},
                      {"lastTime", std::max(0., (state["changesAt"].number() - server.now()) / 1000)},
                      {"moenyCount", state["paid"].number()},
                      {"depleteCount", isChanging() ? token[0].text() + ":" + token[1].text() + ":" +
                                                          numberToString(role.itemCount(token[1].integer()))
                                                    : ""}};
    }

    void sell(const Value& row, double count) {
        // The client names the row, and its window may be out of date or the row may belong to no
        // window at all, so it is looked for among the goods as they are now.
        if (!std::ranges::any_of(getGoods(), [&](const Value& one) { return one["id"] == row["id"]; }))
            throw Refusal{GONE};
        if (!isEarned(row)) throw Refusal{NOT_EARNED};
        // The limit has to be tested first: leftOf answers -1 for goods without one, and any count
        // would be greater than that.
        if (row["limitString"].number() > 0 && count > leftOf(row)) throw Refusal{NO_MORE};
        role.pay("1:" + row["priceString"].text(), count);
        // Counts purchases, not pieces. How many pieces one purchase brings is in "onceCount",
        // which goes into the award alone.
        state["bought"].set(row["id"].text(), boughtOf(row) + count);
        role.show(role.give("2:" + row["fatherKey"].text() + ":" + row["onceCount"].text(), count));
    }

    // Free when it's due, then for a token, then for diamonds.
    void refresh() {
        if (!isChanging()) throw Refusal{WRONG};
        // When the time has come, this whole block is skipped and the change is free.
        if (state["changesAt"].number() > server.now()) {
            if (role.canPay(rules["something"])) {
                role.pay(rules["something"]);
            } else {
                role.pay(nextPrice());
                // Only changes paid by price are counted, not those for a token, and the count
                // decides what the next one costs. It is raised after paying, since nextPrice
                // works with the old count.
                state.set("paid", state["paid"].number() + 1);
            }
        }
        // This also restarts the waiting time, however the change was paid for.
        changeGoods();
    }

private:
    static Value stateOf(Role& role, const Value& type) {
        Value shops = role.own("shops");
        if (!shops.has(type.text())) shops.set(type.text(), Record{{"bought", Record()}, {"paid", 0}});
        return shops[type.text()];
    }

    // "counts" is the size of the window, and a shop without one shows everything.
    bool isChanging() const { return rules["counts"].number() > 0; }

    std::vector<Value> getAll() const {
        std::vector<Value> rows;
        for (const Value::Entry& row : LocalServer::table(DIC_MALL_OUTFIT_CONFIG).fields())
            if (row.value["mallType"] == type) rows.push_back(row.value);
        return rows;
    }
    std::vector<Value> getGoods() const {
        if (!isChanging()) return getAll();
        std::vector<Value> rows;
        for (const Value& id : state["offered"].items())
            rows.push_back(LocalServer::row(DIC_MALL_OUTFIT_CONFIG, id));
        return rows;
    }

    double boughtOf(const Value& row) const { return state["bought"][row["id"].text()].number(); }
    double leftOf(const Value& row) const {
        const double limit = row["limitString"].number(), bought = boughtOf(row);
        // With a limit of 5 and 2 bought, 3 are left. The maximum keeps a limit that is smaller
        // than what was already bought from giving a negative number, which would read as
        // unlimited.
        if (limit > 0) return std::max(0., limit - bought);
        // What a shop has sold that changes its goods is gone from its window; the store goes on selling it.
        return isChanging() && bought > 0 ? 0 : -1;
    }

    // Some goods are for teams of a level, for ranks in the arena, or for sects that have grown.
    bool isEarned(const Value& row) {
        const Value terms = splitText(row["conditions"], ':');
        const double rank = role.own("12.0")["location"].number();
        switch (terms[0].integer()) {
        case Condition::TeamLevel:
            return role["level"].number() >= terms[1].number();
        case Condition::ArenaRank:
            // A rank of 0 means none, and without the first test it would pass as better than the
            // best. With 100 as the third term, rank 40 may buy and rank 0 may not.
            return rank > 0 && rank <= terms[2].number();
        case Condition::SectLevel:
            return Sects::of(server, role)["level"].number() >= terms[1].number();
        default:
            // Goods whose condition is none of these kinds are open to everyone.
            return true;
        }
    }

    void changeGoods() {
        std::vector<Value> rows = getAll();
        Value offered = List();
        auto draw = [&](const std::vector<Value>& from) {
            const Value drawn = pickByWeight(from, [](const Value& row) { return row["probability"]; });
            offered.add(drawn["id"]);
            // Removed from the full list even if it was drawn from a part of it, so that a row
            // can't appear twice in one window.
            std::erase_if(rows, [&](const Value& row) { return row["id"] == drawn["id"]; });
        };
        // The client sorts them by kind, and no shelf is to be empty.
        for (ItemKind kind : {ItemKind::Shard, ItemKind::Equipment}) {
            std::vector<Value> some = rows;
            std::erase_if(some, [&](const Value& row) {
                return itemKindOf(LocalServer::itemRow(row["fatherKey"])) != kind;
            });
            // A kind of which the shop has nothing is passed over. The draws made here count
            // towards the window: of 6 places, two are filled by kind and four from all that
            // remains.
            if (!some.empty()) draw(some);
        }
        while (offered.size() < static_cast<size_t>(rules["counts"].integer())) draw(rows);
        constexpr double HOUR = 3600 * 1000;
        // "paid" is left alone, so the price keeps rising through the day. The next change is
        // counted from now and not from when this one was due: an interval of 8 gives 28800000
        // milliseconds.
        state.merge(Record{{"offered", offered},
                           {"bought", Record()},
                           {"changesAt", server.now() + rules["intervals"].number() * HOUR}});
    }

    Value nextPrice() const {
        Value step;
        // Looks for the highest step that the coming change has reached. With steps at 1, 3 and 5
        // and three changes paid, the fourth is due and costs what step 3 says. The order of the
        // rows doesn't matter.
        for (const Value::Entry& row : LocalServer::table(DIC_SHOP_REFRESH_CONFIG).fields())
            if (row.value["mallType"] == type && row.value["counts"].number() <= state["paid"].number() + 1 &&
                row.value["counts"].number() > step["counts"].number())
                step = row.value;
        return step["something"];
    }

    LocalServer& server;
    Role& role;
    const Value type, rules;
    Value state;
};
} // namespace

void serveShops(LocalServer& server) {
    server.on("16.0", [&server](Role& role, const Value& fields) {
        return Shop(server, role, fields["mallType"]).describe();
    });
    server.on("16.1", [&server](Role& role, const Value& fields) {
        const Value row = LocalServer::row(DIC_MALL_OUTFIT_CONFIG, fields["baseMallKey"]);
        if (row.isNothing()) throw Refusal{WRONG};
        // The shop follows from the row and isn't asked of the client, so a row can't be bought
        // through another shop's rules.
        Shop(server, role, row["mallType"]).sell(row, countOf(fields["buyNnum"]));
        return Record();
    });
    server.on("16.2", [&server](Role& role, const Value& fields) {
        Shop shop(server, role, fields["mallType"]);
        shop.refresh();
        return shop.describe();
    });
    // What a day allows is allowed again. A shop that changes its goods keeps those it has sold.
    server.onNewDay([](Role& role) {
        for (const Value::Entry& shop : role.own("shops").fields()) {
            Value state = shop.value;
            state.set("paid", 0);
            // "offered" marks a changing shop here, as no table row is at hand. Its purchases are
            // cleared by changeGoods, together with the window they belong to.
            if (!state.has("offered")) state.set("bought", Record());
        }
    });
}
