/*
 * Reads the awards of a rank and the text of the rules from the tables, at each call anew.
 */
#include "game/arena/arena_rules.h"

#include "game/data/table_meta_helper.h"
#include "game/text/texts.h"

#include <algorithm>
#include <limits>

Value ArenaRules::getRankAwards(int rank, size_t most) {
    // Each row stands for the ranks down to its own, from the one before.
    Value bracket;
    // Looks for the smallest id not below the rank, in whatever order the rows come: with rows 1,
    // 3 and 10, rank 5 gets row 10 and rank 11 gets none.
    int last = std::numeric_limits<int>::max();
    const Value rows = TableMetaHelper::getData(DIC_ARENA_RANK);
    for (const Value::Entry& row : rows.fields())
        if (const int id = row.value["id"].integer(); id >= rank && id < last) {
            bracket = row.value;
            last = id;
        }
    // A rank of 0 would have matched the row with the smallest id, so it is turned away here.
    Value awards = rank > 0 && bracket.has("rankSomething") ? sumAwards(bracket["rankSomething"]) : List();
    if (awards.size() > most) awards.list().resize(most);
    return awards;
}

std::string ArenaRules::getCompetitionHelp(int vipLevel) {
    constexpr int RULES = 3001, FREE_CHALLENGES = 2, COOLING = 4;
    std::string pause =
        splitText(TableMetaHelper::getSystemByKey("CONTEST_CONFIG_STRING"), '#')[COOLING].text();
    pause += "秒";
    std::string text = formatWithParamsEx(TableMetaHelper::getRow(DIC_ARENA_DATA, RULES)["content"],
                                          TableMetaHelper::getVipNum(FREE_CHALLENGES, vipLevel), pause);
    // Lines end where the table says so, not where its text was broken.
    std::erase_if(text, [](char letter) { return letter == '\n' || letter == '\r'; });
    constexpr std::string_view BREAK = "<BR>";
    // The first letter of each mark becomes the line break and the other three are erased; the
    // search goes on behind it.
    for (size_t at = 0; (at = text.find(BREAK, at)) != std::string::npos; at++) {
        text[at] = '\n';
        text.erase(at + 1, BREAK.size() - 1);
    }
    return text;
}
