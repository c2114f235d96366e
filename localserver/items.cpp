/*
 * Answers requests about things in the bag, which arrive with an item's number and mostly a count.
 * Each handler first finds the item's row, which refuses unknown numbers, and then takes the cost
 * before it gives anything. Costs and gains are texts of entries "kind:key:count" joined by "#",
 * the form that pay and give share.
 */
#include "game/text/texts.h"
#include "localserver/local_server.h"
#include "localserver/story.h"

// What lies in a treasure box, the last three not always.
static constexpr const char* TREASURE = "1:2:5000#2:7001:2#2:7103:1:5000#2:7106:2:3000#2:1301:1:2000";

static constexpr int STORY_SKIP_TICKET = 7123;

static Value rowOf(const Value& fields) {
    const Value row = LocalServer::itemRow(fields["baseOutfitId"]);
    if (row.isNothing()) throw Refusal{WRONG};
    return row;
}

// The cost of as many as were asked for.
static std::string itself(const Value& fields) {
    // Three of item 7001 read "2:7001:3".
    return "2:" + fields["baseOutfitId"].text() + ":" + numberToString(countOf(fields["count"]));
}

static Value use(Role& role, const Value& fields) {
    const Value row = rowOf(fields);
    role.pay(itself(fields));
    if (row["id"] == STORY_SKIP_TICKET) skipChapter(role, itself(fields));
    // A usable thing that names nothing to turn into is a treasure box.
    const Value gives =
        row["useType"].isYes() && row["converts"].isNothing() ? Value(TREASURE) : row["converts"];
    role.show(role.give(gives, countOf(fields["count"])));
    return Record();
}

// Things of the bag are sold, used, and made of others.
void serveItems(LocalServer& server) {
    server.on("11.1", [](Role&, const Value& fields) {
        return Record{{"coins", rowOf(fields)["fuses"].number()}};
    });
    server.on("11.2", [](Role& role, const Value& fields) {
        const Value row = rowOf(fields);
        if (row["materials"].isNothing()) throw Refusal{WRONG};
        // Coins first, then the materials: 100 coins and "7001:2#7103:1" make
        // "1:2:100#2:7001:2#2:7103:1". One piece is made per request.
        std::string cost = "1:2:" + numberToString(row["fuses"].number());
        for (const Value& material : splitText(row["materials"], '#').items())
            cost += "#2:" + material.text();
        role.pay(cost);
        role.changeItem(row["id"].integer(), 1);
        return Record();
    });
    server.on("11.3", [](Role& role, const Value& fields) {
        const Value price = rowOf(fields)["priceString"];
        // A thing without a price can't be sold.
        if (price.isNothing()) throw Refusal{WRONG};
        role.pay(itself(fields));
        role.give(price, countOf(fields["count"]));
        return Record();
    });
    server.on("11.4", use);
    server.on("11.5", use);
}
