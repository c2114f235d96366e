/*
 * Handles the whole life of a role's equipment: made from scraps, raised by gold (stage) and by
 * stones (level), worn, and taken apart for a share of its cost. The pieces lie in the role's
 * "7.2" record, and pieceOf returns one that shares this record, so setting a field changes the
 * role. Attributes and strength are derived from kind, stage and level. After either of these two
 * is set, changed must run to work them out again and to tell the partner who wears the piece.
 * Handlers check and take payment before they alter a piece.
 */
#include "game/data/tables.h"
#include "game/session/def_resource.h"
#include "game/text/texts.h"
#include "localserver/growth.h"
#include "localserver/local_server.h"
#include "localserver/worn.h"

#include <algorithm>
#include <cmath>

static Value pieceOf(Role& role, const Value& key) {
    constexpr int IS_GONE = 107006;
    const Value piece = role.own("7.2")["panoplys"].find("panoplyKey", key);
    if (piece.isNothing()) throw Refusal{IS_GONE};
    return piece;
}

static Value kindOf(const Value& piece) {
    return LocalServer::row(DIC_EQUIPMENT_BASE, piece["fatherKey"]);
}

// --- Growth

// What an attribute list gives at a level, when it is gained once for each after the first.
static std::string grown(const Value& list, double level) {
    // Each entry begins with "#" so that the text can be appended to the base attributes. "3:12"
    // at level 4 becomes "#3:36", and at level 1 the gain is 0.
    std::string text;
    for (const Value& entry : splitText(list, '#').items()) {
        const Value fields = splitText(entry, ':');
        text += "#" + fields[0].text() + ":" + numberToString(fields[1].number() * (level - 1));
    }
    return text;
}

// Works out what a piece gives and is worth, for who wears it as well, and answers with it.
static Value changed(Role& role, Value piece) {
    const Value kind = kindOf(piece);
    // Worked out from the kind's own values each time and not from the former result, so repeated
    // calls don't add up.
    const std::string attributes = kind["attributes"].text() +
                                   grown(kind["stageString"], piece["stage"].number()) +
                                   grown(kind["levelString"], piece["level"].number());
    piece.set("attributes", attributes);
    piece.set("combat", strengthOf(attributes));
    if (!role.partner(piece["ownerKey"]).isNothing()) role.partnerChanged(piece["ownerKey"]);
    // A copy, so the answer doesn't share the stored piece.
    return piece.copy();
}

static Value enhancing(double stage, const Value& quality) {
    return LocalServer::row(DIC_EQUIPMENT_QIANG_HUA_CONFIG, stage, "stageKey", quality, "qualityKey");
}

static Value refining(double level, const Value& quality) {
    return LocalServer::row(DIC_EQUIPMENT_JING_LIAN_CONFIG, level, "levelKey", quality, "qualityKey");
}

static double amountOf(const Value& award) {
    return splitText(award, ':')[2].number();
}

static std::string gold(double amount) {
    return "1:" + std::to_string(RESOURCE_YOU_XI_BI) + ":" + numberToString(amount);
}

// Why a piece can't grow on, in the words of table 100.
constexpr int TEAM_TOO_LOW = 107001, IS_PERFECT = 107002;
static bool isOpen(Role& role, const Value& step) {
    return !step.isNothing() && step["teamlevel"].number() <= role["level"].number();
}
static Refusal closedBefore(const Value& step) {
    return {step.isNothing() ? IS_PERFECT : TEAM_TOO_LOW};
}

// As often as was asked for, as far as gold and team level reach.
static Value enhance(Role& role, const Value& fields) {
    Value piece = pieceOf(role, fields["panoplyKey"]);
    const Value quality = kindOf(piece)["quality"];
    const double before = piece["stage"].number(), wanted = countOf(fields["count"]);
    double stage = before, cost = 0;
    // The row of the stage to be reached tells the team level it needs, while the row of the stage
    // being left holds the price of the step.
    for (; stage < before + wanted && isOpen(role, enhancing(stage + 1, quality)); stage++) {
        const double price = amountOf(enhancing(stage, quality)["something"]);
        // The first step isn't checked here, so that a role too poor for it is left to the payment
        // below. With 250 gold and steps of 100, 120 and 140, the loop stops after two and 220 is
        // paid.
        if (stage > before && !role.canPay(gold(cost + price))) break;
        cost += price;
    }
    // Nothing was gained, so the row of the next stage tells the reason: there is none, or the
    // team's level is too low.
    if (stage == before) throw closedBefore(enhancing(stage + 1, quality));
    role.pay(gold(cost));
    piece.set("stage", stage);
    return changed(role, piece);
}

// 0 for what is no refining stone.
static double experienceOf(const Value& stone) {
    const Value gain = splitText(LocalServer::itemRow(stone)["converts"], ':');
    // The second field of "converts" says what the item turns into. Other items give 0, which
    // refine refuses.
    return gain[1] == RESOURCE_EQUIPMENT_JL_POINT ? gain[2].number() : 0;
}

// A piece that is full learns nothing more before the next level opens, nor does one at the last.
static Value refine(Role& role, const Value& fields) {
    Value piece = pieceOf(role, fields["panoplyKey"]);
    const Value quality = kindOf(piece)["quality"], stone = fields["baseOutfitKey"];
    const double count = countOf(fields["count"]), experience = experienceOf(stone) * count;
    double level = piece["level"].number(), vitality = piece["vitality"].number();
    // Vitality is a running total that isn't set back at a new level. Both variables are captured
    // by reference, so the answer follows the loop below. If level 1 fills at 100 and level 2 at
    // 250, a total of 290 leads to level 3, provided both are open.
    auto isFull = [&] { return vitality >= refining(level, quality)["vitality"].number(); };
    if (experience == 0) throw Refusal{WRONG};
    if (const Value next = refining(level + 1, quality);
        next.isNothing() || (isFull() && !isOpen(role, next)))
        throw closedBefore(next);
    role.pay("2:" + stone.text() + ":" + numberToString(count));
    // All the stones count, even if the level stops early. What is over stays in vitality and
    // helps at the next refining.
    vitality += experience;
    while (isFull() && isOpen(role, refining(level + 1, quality))) level++;
    piece.set("vitality", vitality);
    piece.set("level", level);
    return changed(role, piece);
}

// --- Made, worn and taken apart

static Value scrapOf(const Value& kind) {
    // Looks the scrap up by the kind of equipment it makes. remainsOf needs the same row, so a
    // kind without scraps can be neither composed nor taken apart.
    const Value scrap = LocalServer::row(DIC_PROP_EQUIPMENT_PIECE, kind, "fatherKey");
    if (scrap.isNothing()) throw Refusal{WRONG};
    return scrap;
}

static Value compose(Role& role, const Value& fields) {
    const Value scrap = scrapOf(fields["fatherKey"]);
    role.pay("2:" + scrap["id"].text() + ":" + scrap["scrapCount"].text());
    role.show(role.give("5:" + fields["fatherKey"].text() + ":1"));
    return Record();
}

static void giveTo(Role& role, Value piece, const Value& owner) {
    // Kept before it is overwritten, since the former wearer has to be worked out anew as well as
    // the new one. An owner of 0 means that nobody wears the piece.
    const Value before = piece["ownerKey"];
    piece.set("ownerKey", owner);
    for (const Value& partner : {before, owner})
        if (!role.partner(partner).isNothing()) role.partnerChanged(partner);
}

static Value wear(Role& role, const Value& fields) {
    const Value piece = pieceOf(role, fields["panoplyKey"]), owner = fields["ownerKey"];
    if (role.partner(owner).isNothing()) throw Refusal{WRONG};
    const Value place = kindOf(piece)["position"];
    // Frees the place first, so that a partner wears one piece in each. Setting the owner directly
    // is enough, because giveTo tells the same partner right after.
    for (Value worn : role.own("7.2")["panoplys"].items())
        if (worn["ownerKey"] == owner && kindOf(worn)["position"] == place) worn.set("ownerKey", 0);
    giveTo(role, piece, owner);
    return Record();
}

static Value takeOff(Role& role, const Value& fields) {
    const Value piece = pieceOf(role, fields["panoplyKey"]);
    constexpr int ISNT_HIS = 107007;
    if (!(piece["ownerKey"] == fields["ownerKey"])) throw Refusal{ISNT_HIS};
    giveTo(role, piece, 0);
    return Record();
}

// Gold and refining stones for most of what the piece has cost.
static std::string remainsOf(const Value& piece) {
    const Value kind = kindOf(piece), scrap = scrapOf(kind["id"]), stone = kind["outfitKey"];
    const double share = kind["restoreScale"].number() / 100;
    double cost = amountOf(scrap["priceString"]) * scrap["scrapCount"].number();
    // Adds the prices of stages 1 up to the one before the present, which are the steps that led
    // here. A piece at stage 1 adds nothing.
    for (double stage = 1; stage < piece["stage"].number(); stage++)
        cost += amountOf(enhancing(stage, kind["quality"])["something"]);
    // At least one stone comes back. With a vitality of 300, a share of 0.8 and 100 per stone, 240
    // / 100 is rounded down to 2 and makes 3.
    const double stones = 1 + std::floor(piece["vitality"].number() * share / experienceOf(stone));
    return gold(std::floor(cost * share)) + "#2:" + stone.text() + ":" + numberToString(stones);
}

static Value takeApart(Role& role, const Value& fields) {
    constexpr int PLACES = 6, IS_WORN = 107008;
    Value broken = List();
    std::map<std::string, double> remains;
    for (int place = 1; place <= PLACES; place++) {
        const Value key = fields["panoplyKey" + std::to_string(place)];
        if (!key.isYes()) continue;
        // Every piece is looked up and checked in this loop before any is removed, so a refusal
        // leaves them all in place.
        const Value piece = pieceOf(role, key);
        if (piece["ownerKey"].isYes()) throw Refusal{IS_WORN};
        broken.add(key);
        for (const Value& one : splitText(remainsOf(piece), '#').items()) {
            // Splits at the last colon, so that type and id together form the key and counts of
            // the same thing add up: "2:7:3" and "2:7:2" become "2:7:5".
            const std::string text = one.text();
            const size_t end = text.rfind(':');
            remains[text.substr(0, end)] += Value(text.substr(end + 1)).number();
        }
    }
    if (broken.empty()) throw Refusal{WRONG};
    Value pieces = role.own("7.2")["panoplys"];
    std::erase_if(pieces.list(), [&](const Value& piece) {
        return std::ranges::count(broken.items(), piece["panoplyKey"]) > 0;
    });
    std::string awards;
    for (auto& [thing, count] : remains)
        awards += (awards.empty() ? "" : "#") + thing + ":" + numberToString(count);
    role.show(role.give(awards));
    return Record{{"breaks", broken}};
}

void dressUp(Role& role) {
    constexpr int WHOLE_SET = 5, PART_OF_ONE = 8, STAGE = 30, LEVEL = 10, FIRST = 1, SECOND = 2;
    for (Value piece : role.own("7.2")["panoplys"].items()) {
        const Value kind = kindOf(piece);
        const bool isWhole = kind["categoryKey"] == WHOLE_SET;
        // A whole set goes to the first partner. Of the other category just the places below 3 go
        // to the second, and everything else stays as it is.
        if (!isWhole && !(kind["categoryKey"] == PART_OF_ONE && kind["position"].number() < 3)) continue;
        // The vitality is what fills level 9, the least total with which refine would have reached
        // level 10, so later refining goes on from a matching state.
        piece.merge(Record{{"stage", STAGE},
                           {"level", LEVEL},
                           {"vitality", refining(LEVEL - 1, kind["quality"])["vitality"]},
                           {"ownerKey", isWhole ? FIRST : SECOND}});
        // Has to follow the merge, because attributes are worked out from the new stage and level,
        // and the new owner is the one to be told.
        changed(role, piece);
    }
}

// Divine equipment is made of pieces, grows, is worn, and becomes gold and stones again.
void serveEquipment(LocalServer& server) {
    server.on("7.3", refine);
    server.on("7.4", enhance);
    server.on("7.5", takeApart);
    server.on("7.6", wear);
    server.on("7.7", takeOff);
    server.on("7.8", compose);
}
