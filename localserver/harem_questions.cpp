// The companions' question game, and the cards that multiply its reward.
#include "engine/base/random.h"
#include "game/data/tables.h"
#include "game/session/def_resource.h"
#include "game/text/texts.h"
#include "localserver/chance.h"
#include "localserver/harem_parts.h"

#include <algorithm>
#include <vector>

namespace {

constexpr int TICKET = 7101, SWEETS = 7104, QUESTIONS = 5;
constexpr int NO_MORE_TODAY = 110009;

double rewardOfOne() {
    return splitText(LocalServer::setting("BEAUTY_CONFIG_STRING"), '|')[2].number();
}

// Half of all questions rest after their turn, so that nobody meets one again soon.
Value newQuestions(Value state) {
    if (!state.has("resting")) state.set("resting", List());
    Value resting = state["resting"], topics = List();
    const auto rows = LocalServer::table(DIC_HAREMQUESTION).fields();
    std::vector<Value> fresh;
    for (const Value::Entry& row : rows)
        if (std::ranges::count(resting.items(), row.value["id"]) == 0) fresh.push_back(row.value["id"]);
    for (int i = 0; i < QUESTIONS; i++) {
        const auto chosen = fresh.begin() + randomWhole(0, static_cast<int>(fresh.size()) - 1);
        topics.add(*chosen);
        resting.add(*chosen);
        fresh.erase(chosen);
    }
    while (resting.size() > rows.size() / 2) resting.removeItem(0);
    return topics;
}

// Questions that were paid for and never answered come again: the line broke, or the program was closed.
// Where only the cards wait, none are left.
Value askQuestions(Role& role) {
    Value state = role.own("harem");
    auto asked = [&] {
        return Record{{"topics", state["hasCards"].isYes() ? List() : state["topics"]},
                      {"bribes", role.itemCount(SWEETS)}};
    };
    if (isGameWaiting(role)) return asked();
    if (role.itemCount(TICKET) > 0) {
        role.changeItem(TICKET, -1);
    } else {
        const Value offer = LocalServer::row(DIC_MALL_OUTFIT_CONFIG, TICKET, "fatherKey", 0, "mallType");
        if (state["boughtToday"].number() >= offer["limitString"].number()) throw Refusal{NO_MORE_TODAY};
        role.pay("1:" + offer["priceString"].text());
        state.set("boughtToday", state["boughtToday"].number() + 1);
    }
    state.merge(Record{{"isAsked", 1}, {"topics", newQuestions(state)}});
    return asked();
}

// Without a fault the reward waits for the cards. A game ends once, however often that is told.
Value endQuestions(Role& role, const Value& fields) {
    Value state = role.own("harem");
    const double supers = fields["supers"].number(), right = fields["rights"].number() + supers;
    if (right > QUESTIONS) throw Refusal{WRONG};
    if (!state["isAsked"].isYes()) return Record();
    if (supers > 0) role.pay("2:7104:" + numberToString(supers));
    state.set("isAsked", 0);
    state.set("hasCards", right == QUESTIONS ? 1 : 0);
    if (right < QUESTIONS && right > 0) role.change(RESOURCE_CHONG_ZHI_BI, right * rewardOfOne());
    return Record();
}

// Whoever asks again sees the same ones.
Value drawCards(Role& role) {
    Value state = role.own("harem"), doubles = List();
    if (!state["hasCards"].isYes() && state.has("cards")) return state["cards"].copy();
    if (!state["hasCards"].isYes()) throw Refusal{WRONG};
    state.set("hasCards", 0);
    // "2:20#3:50": a multiplier and how likely it is.
    const auto chances = splitText(LocalServer::setting("BEAUTY_DOUBLE_STRING"), '#').items();
    auto draw = [&] {
        const Value drawn = pickByWeight(chances, [](const Value& text) { return splitText(text, ':')[1]; });
        return splitText(drawn, ':')[0];
    };
    const Value selected = draw();
    for (int i = 0; i < 2; i++) doubles.add(draw());
    auto& cards = doubles.list();
    cards.insert(cards.begin() + randomWhole(0, 2), selected);
    role.change(RESOURCE_CHONG_ZHI_BI, selected.number() * QUESTIONS * rewardOfOne());
    state.set("cards", Record{{"doubles", doubles}, {"selected", selected}});
    return state["cards"].copy();
}

} // namespace

bool isGameWaiting(Role& role) {
    const Value state = role.own("harem");
    return state["isAsked"].isYes() || state["hasCards"].isYes();
}

void serveQuestions(LocalServer& server) {
    server.on("10.2", [](Role& role, const Value&) { return askQuestions(role); });
    server.on("10.3", [](Role& role, const Value& fields) { return endQuestions(role, fields); });
    server.on("10.5", [](Role& role, const Value&) { return drawCards(role); });
}
