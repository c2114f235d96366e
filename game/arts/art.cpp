/*
 * Looks up arts in the configuration tables. Base data comes from a map that the session holds,
 * while pieces, levels and stages are read from their tables at the time of the call. Levels and
 * stages are found by their number together with the quality of the art, and a row that doesn't
 * exist gives an empty optional.
 */
#include "game/arts/art.h"

#include "game/data/table_meta_helper.h"
#include "game/session/session.h"
#include "game/text/texts.h"

#include <map>

namespace {
// Read anew with each session: an update may have brought others.
struct Arts {
    Arts() {
        for (const Value& row : TableMetaHelper::getDataInArray(DIC_XIN_FA_BASE).items())
            byId[row["id"].integer()] = {.id = row["id"].integer(),
                                         .name = row["name"].text(),
                                         .type = row["type"].integer(),
                                         .quality = row["quality"].integer(),
                                         .five = row["five"].integer(),
                                         .row = row};
    }
    std::map<int, BaseArt> byId;
};
} // namespace

// The pointer leads into the session's map and is good as long as that map lives. Art::base keeps
// such pointers.
const BaseArt* ArtTables::getXinfaBaseData(int id) {
    const auto& arts = session().get<Arts>().byId;
    auto found = arts.find(id);
    return found != arts.end() ? &found->second : nullptr;
}

Value ArtTables::getXinfaPieceBaseData(int id) {
    return TableMetaHelper::getRow(DIC_PROP_XIN_FA_PIECE, id, "fatherKey");
}

static Value levelRow(int level, int quality) {
    return TableMetaHelper::getRow(DIC_XIN_FA_LEVEL_CONFIG, level, "levelKey", quality, "qualityKey");
}

std::optional<ArtTables::Level> ArtTables::getXinfaLevelBaseData(int level, int quality) {
    const Value row = levelRow(level, quality);
    if (row.isNothing()) return {};
    // The table holds running totals, so the share of one level is the difference to the row
    // before. With 100 at level 1 and 250 at level 2, level 2 has 100 behind it and needs 150.
    const double behind = levelRow(level - 1, quality)["vitality"].number();
    // The amount is the third part of the award text: "a:b:500" gives 500.
    return Level{.behind = behind,
                 .need = row["vitality"].number() - behind,
                 .gold = splitText(row["something"], ':')[2].number(),
                 .teamLevel = row["teamlevel"].integer()};
}

static Value stageRow(int stage, int quality) {
    return TableMetaHelper::getRow(DIC_XIN_FA_STEP_CONFIG, stage, "stageKey", quality, "qualityKey");
}

std::optional<ArtTables::Stage> ArtTables::getXinfaStepBaseData(int stage, int quality) {
    const Value row = stageRow(stage, quality);
    if (row.isNothing()) return {};
    return Stage{.scrapCount = row["scrapCount"].integer(), .something = row["something"].text()};
}

std::string ArtTables::getXinfaStepDetails(const BaseArt& art, int stage) {
    const Value row = stageRow(stage, art.quality);
    if (row.isNothing())
        return "心法升阶信息不存在, 心法基础id=" + std::to_string(art.id) +
               ",心法等阶:" + std::to_string(stage);
    // The sentence belongs to the art, the number in it to the stage.
    return formatWithParamsEx(art.row["stepDetails"], row["percentage"]);
}
