#pragma once

#include "engine/base/value.h"
#include "game/data/tables.h"

#include <string>
#include <string_view>
#include <vector>

class Files;

// The one door to the game's data tables. A table is a record of rows by key (the row's id as text). It is
// read from its file when somebody first asks for it, and kept while the client runs. A row handed out is the
// caller's own copy, except where an operation says that it is shared: then everybody sees what is written
// into it. A table is named by its constant or its number.
namespace TableMetaHelper {

// Where the table files are found. Asked for at the start, before the first table.
void readFrom(const Files& files);
// A session ends: drops what the features wrote of the player's progress and purchases into shared rows.
void forgetPlayer();

// The whole table, shared. Fails with an Error that names the file, and the row where one is damaged; nothing
// is kept then, and every other table goes on working.
Value getData(const Value& table);
// The row with that id, or the first row with these values in the named columns; nothing when there is none.
Value getRow(const Value& table, const Value& id, std::string_view idName = "id", const Value& id1 = {},
             std::string_view id1Name = {});
// Every row with that value in the column, in no particular order.
Value filterRows(const Value& table, const Value& value, std::string_view key = "id");
// Every row whose number in the column is at most the value.
Value filterCanFightBoss(const Value& table, const Value& value, std::string_view key = "id");
// All rows, in no particular order.
Value getDataInArray(const Value& table);
// All rows by the values of one to three columns, joined by "_": stage 3 of quality 2 stands under "3_2".
Value getDataInMap(const Value& table, std::string_view keyName1 = "id", std::string_view keyName2 = {},
                   std::string_view keyName3 = {});
// The attribute with that value in the column (an id, or its "varName"), or nothing.
Value getProperty(const Value& value, std::string_view key = "id");

// A system parameter, a number or a text as the table has it, or nothing.
Value getSystemByKey(std::string_view key);
// The text of a tip that the client shows by itself, or nothing when there is none to show.
Value getClientByKey(std::string_view key);
// What a server answer's operation code says, and the code's shared row (empty for an unknown code).
struct OperateMsg {
    std::string text;
    Value row;
};
OperateMsg getSystemOperateMsg(const Value& message);
// How high a daily count is at a VIP level.
int getVipNum(int type, int vipLevel);
// The total experience at which each team level ends, ascending.
std::vector<double> getTeamValues();

// The row of what an award names: type "1" resource, "2" item, "3" partner, "4" arts, "5" divine equipment.
// `key` only says in the log what the id was.
Value getPropData(const Value& id, std::string_view key = "id", const Value& type = "2");
// Which kind of item an id names, by its range: 1 equipment, 2 harem gift, 3 partner shard, 4 consumable,
// 5 arts piece, 6 divine equipment piece; 0 for an id outside all ranges.
int getModelPropTypeIndex(const Value& id);

// What she says at a step of the question game and of the card game: one of its lines, or nothing.
Value getDaTiDuiBai(int step);
Value getFanPaiDuiBai(int step);
// The dialogues of a speaker: a list of dialogues, each a list of its lines in order. The lines are shared.
Value getHaremDuiBai(int haremId, int intimacyLevel);
Value getHaremDuiBaiType(int haremId, int intimacyLevel, int situation);
Value getHaremDuiBaiByType(int haremId, int situation);
Value getExploreDuiBai(int speaker);
// The events of an exploration area, shared.
Value getExploreEvent(int area);
// A hint for the loading screen.
std::string getLoadingContent();
// The lines that would have changed somebody's intimacy in the rest of a chapter that the player skips after
// that line, shared: at every choice one of the first two answers counts, picked at random.
Value getStoryIntymacy(int group, int lineId);
// The partner cards of an activity's draw, for which only other screens ask.
Value filterPops(const Value& activityType);
// The goods of a shop, shared: those that anybody may buy, or those with a condition.
Value getShopData(int shopType, bool unconditional);

} // namespace TableMetaHelper
