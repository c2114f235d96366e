// Card draws: what they cost, what they bring, and what every tenth is sure to bring.
#include "game/data/tables.h"
#include "game/text/texts.h"
#include "localserver/chance.h"
#include "localserver/local_server.h"

#include <algorithm>
#include <cmath>

static constexpr int SUPREME = 1, NORMAL = 2;
// RARE limits both ways: a tenth draw brings cards of at least this level, while other normal
// draws after the first bring none above it.
static constexpr int PARTNER_CARD = 1, RARE = 3;
// A new player's first normal draw: pills for the partner whom the first supreme one brings.
static constexpr int FIRST_PILLS = 5104;

namespace {
// What a kind of draw goes by.
struct Rules {
    explicit Rules(int kind)
        : isSupreme(kind == SUPREME),
          fields(splitText(
              LocalServer::setting(isSupreme ? "CARD_SELECT_SUPER_CONFIGS" : "CARD_SELECT_NORMAL_CONFIGS"),
              '#')) {}

    // Ten draws cost the single price times field 2, rounded to the nearest whole number. A price
    // of 25 with a factor of 9.5 makes 237.5, which becomes 238.
    std::string price(int draws) const {
        const double tenths = draws == 1 ? 1 : fields[2].number();
        return (isSupreme ? "1:1:" : "1:2:") + numberToString(std::floor(fields[0].number() * tenths + 0.5));
    }
    Value firstCard() const { return isSupreme ? fields[3] : Value(FIRST_PILLS); }

    // Must stay declared before fields, because members are initialized in this order and the
    // initializer of fields reads it.
    const bool isSupreme;
    // Field 0 is the price of one draw and field 2 the factor for ten. Field 1 differs by kind:
    // the seconds until the next free draw for supreme ones, the ticket's item id for normal ones.
    // Field 3 is read for supreme draws alone, as their first card.
    const Value fields;
};
} // namespace

// --- Cards

static Value pick(const std::vector<Value>& cards) {
    return pickByWeight(cards, [](const Value& card) { return card["probability"]; });
}

// One of the cards that the table promises for the end of these ten.
static Value pickSure(const Rules& rules, int made) {
    constexpr int LAST = 8;
    int ten = made / 10 + 1;
    // Rows 1 to 8 are used once each, then 7 and 8 take turns: the ninth ten gives 8 - 1 = 7, the
    // tenth 8 - 0 = 8.
    if (ten > LAST) ten = LAST - ten % 2;
    const Value row = LocalServer::row(DIC_POPCARDSPEOPLE, ten);
    // Cards in the row that are below RARE are left out, so they can't spoil the promise.
    std::vector<Value> cards;
    for (const Value& id : splitText(row[rules.isSupreme ? "superCrads" : "generalCrads"], ':').items())
        if (const Value card = LocalServer::row(DIC_POPCARDS, id); card["cardLv"].number() >= RARE)
            cards.push_back(card);
    return pick(cards);
}

static Value pickCard(const Rules& rules, int made) {
    // made is the number of earlier draws of this kind. The first has a fixed card, and 9, 19, 29
    // and so on mark every tenth. As the count is kept between calls, ten single draws earn the
    // sure card just as one draw of ten does.
    if (made == 0) return LocalServer::row(DIC_POPCARDS, rules.firstCard());
    if (made % 10 == 9) return pickSure(rules, made);
    std::vector<Value> cards;
    for (const Value::Entry& card : LocalServer::table(DIC_POPCARDS).fields())
        if (card.value["activityType"].isNothing() &&
            (rules.isSupreme || card.value["cardLv"].number() <= RARE))
            cards.push_back(card.value);
    return pick(cards);
}

// --- Services

static Value stateOf(LocalServer& server, Role& role) {
    // Copied, so that coolTime and tickets, which are worked out anew each time, don't get into
    // the stored record.
    Value state = role.own("15.0").copy();
    const double left = role.own("draws")["freeAt"].number() - server.now();
    // Rounded up, so that the client isn't told 0 while the draw still costs something: 1500 ms
    // left are told as 2 seconds. A time that has passed counts as 0.
    state.set("coolTime", std::max(0., std::ceil(left / 1000)));
    state.set("tickets", role.itemCount(Rules(NORMAL).fields[1].integer()));
    return state;
}

static void payFor(LocalServer& server, Role& role, const Rules& rules, int draws) {
    Value kept = role.own("draws");
    // Used for normal draws only, since field 1 of the supreme rules is a time and not an item.
    const std::string ticket = "2:" + rules.fields[1].text() + ":1";
    // The free draw and the ticket each serve a single draw. Ten at once are paid in full and
    // leave the waiting time as it is.
    if (rules.isSupreme && draws == 1 && kept["freeAt"].number() <= server.now())
        kept.set("freeAt", server.now() + rules.fields[1].number() * 1000);
    else if (!rules.isSupreme && draws == 1 && role.canPay(ticket))
        role.pay(ticket);
    else
        role.pay(rules.price(draws));
}

static Value draw(LocalServer& server, Role& role, const Value& fields) {
    const int kind = fields["selectType"].integer(), draws = fields["selectCount"].integer();
    if ((kind != SUPREME && kind != NORMAL) || (draws != 1 && draws != 10)) throw Refusal{WRONG};
    const Rules rules(kind);
    payFor(server, role, rules, draws);

    const char* counter = rules.isSupreme ? "supers" : "generals";
    Value cards = List(), converts = List();
    for (int i = 0; i < draws; i++) {
        // Read anew in each pass because the counter rises below. Ten draws in a row thus meet
        // exactly one tenth, wherever they begin: from 4 they run to 13 and pass 9.
        const int made = role.own("15.0")[counter].integer();
        const Value card = pickCard(rules, made);
        role.own("15.0").set(counter, made + 1);
        const bool isPartner = card["cardType"] == PARTNER_CARD;
        // Has to be asked before the card is given, or a new partner could be taken for one the
        // role already had. What is noted is the card's position in this answer.
        if (isPartner && !role.partner(card["selectKey"]).isNothing()) converts.add(i);
        role.give(isPartner ? "3:" + card["selectKey"].text() + ":1"
                            : "2:" + card["selectKey"].text() + ":" + card["selectCount"].text());
        cards.add(card["id"]);
    }
    role.count(DRAWS, rules.isSupreme ? 1 : 0, draws);
    // Taken after the loop, so that the answer carries the raised counters and the new waiting
    // time.
    Value answer = stateOf(server, role);
    answer.set("selectCards", cards);
    answer.set("converts", converts);
    return answer;
}

void serveDraws(LocalServer& server) {
    server.on("15.0", [&server](Role& role, const Value&) { return stateOf(server, role); });
    server.on("15.1", [&server](Role& role, const Value& fields) { return draw(server, role, fields); });
}
