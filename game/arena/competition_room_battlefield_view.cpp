/*
 * Shows the player's own values and the records of arena fights, each with a button for its
 * playback. The own values are drawn at once and again when resources or combat change. The
 * records are asked for through keepLooking, and `shown` holds the last ones received, so the list
 * is filled only when an answer brings something different.
 */
#include "game/arena/competition_room_battlefield_view.h"

#include "engine/widgets/list_view.h"
#include "game/account/model_user.h"
#include "game/arena/model_competition_room.h"
#include "game/common/keep_looking.h"
#include "game/data/table_meta_helper.h"
#include "game/stage/interaction.h"
#include "game/text/texts.h"

// What a text of the arena says of a fight ("isSucc").
static constexpr const char* BADGES[] = {"#CompetitionRoomUI/jingjichang-zi-jingjishibai.png",
                                         "#CompetitionRoomUI/jingjichang-zi-jingjichenggong.png",
                                         "#CompetitionRoomUI/jingjichang-zi-fangyushibai.png",
                                         "#CompetitionRoomUI/jingjichang-zi-fangyuchenggong.png"};

static void showRecord(const Cell& cell, const Value& record) {
    constexpr int ROSE = 2031, FELL = 2032;
    const Value row = TableMetaHelper::getRow(DIC_ARENA_DATA, record["type"]);
    // Only these two types hand the record's location to the text; the others get an empty value
    // in its place.
    const bool namesRank = record["type"] == ROSE || record["type"] == FELL;
    cell.setText("labContent", formatWithParamsEx(row["content"], record["name"],
                                                  namesRank ? record["location"] : Value()));
    // Falls back to -1, which like any number outside 0 to 3 hides the badge instead of reading
    // past the array.
    const int badge = row["isSucc"].integer(-1);
    const bool hasBadge = badge >= 0 && badge < static_cast<int>(std::size(BADGES));
    cell.setVisible("badge", hasBadge);
    if (hasBadge) cell.setPicture("badge", BADGES[badge]);
}

CompetitionRoomBattlefieldView::CompetitionRoomBattlefieldView(Value given)
    : BaseView(moduleName, std::move(given)) {
    loadSheet("CompetitionRoomUI0");
    loadLayout("CompetitionRoomBattlefield");
    setHandle("btnClose", [this] { close(); });
    // How far a finger on a row's button may move.
    getWidget<ListView>("scrollViewCell").setTapDistance(106);
    listen({Event::NOTIFY_RESOURCE_UPDATE, Event::NOTIFY_ROLE_COMBAT_UPDATE}, [this] { showOwn(); });
    showOwn();
    keepLooking(*this, [this] { ask(); });
}

void CompetitionRoomBattlefieldView::showOwn() {
    const auto& user = model<ModelUser>();
    setText("labName", user.getName());
    setText("labLV", "Lv" + std::to_string(user.getLevel()));
    setText("labZhanli", combatText(user.getCombat()));
    setText("labRongyao", user.getRoleResource(RESOURCE_RONG_YU));
}

void CompetitionRoomBattlefieldView::ask() {
    // The answer comes later than the call and uses `this`, so the guard ties it to the view's
    // lifetime.
    model<ModelCompetitionRoom>().getFightRecords_REQ(lifetime().guard([this](const Value& records) {
        // An empty answer leaves the list as it is; the note appears only if no records have been
        // shown before.
        if (records.empty()) return setVisible("labNone", shown.empty());
        // Stores the new records and compares them with the former ones in one step. An equal
        // answer ends here, so repeated asking doesn't rebuild the list while the player reads it.
        if (std::exchange(shown, records) == records) return;
        setVisible("labNone", false);
        fillList("scrollViewCell", records, [](Cell& cell, const Value& record) {
            showRecord(cell, record);
            cell.setHandle("btnPlayBack", [record, button = &cell.getWidget("btnPlayBack")] {
                constexpr double BATTLE_COMES = 2;
                // The cooldown starts before the request, so that quick taps don't ask for the
                // same fight twice.
                interaction::cooldown(button, BATTLE_COMES);
                model<ModelCompetitionRoom>().fightPlayBack_REQ(record["reportId"]);
            });
        });
    }));
}
