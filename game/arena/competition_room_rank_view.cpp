/*
 * Shows the rows of the ladder and the player's own rank with its awards. ask() draws the own part
 * at once from the model and the rows when the answer comes. It runs again and again, also when
 * the rank changes, so `shown` keeps the last rank and rows, and an unchanged list is left alone.
 */
#include "game/arena/competition_room_rank_view.h"

#include "engine/widgets/list_view.h"
#include "game/arena/arena_rules.h"
#include "game/arena/model_competition_room.h"
#include "game/common/head_item.h"
#include "game/common/keep_looking.h"
#include "game/items/claims.h"
#include "game/lineup/competition_room_battle_pre_view.h"
#include "game/rankings/rank_mark.h"

// How far a finger on a row's button may move, and how many awards a rank shows.
static constexpr float ROW_HEIGHT = 106;
static constexpr int AWARDS = 2;

static void showRow(Cell& cell, const Value& row) {
    const int rank = row["location"].integer();
    showRankMark(cell, rank);
    // 0 stands for no rank, so without the first test a row without a rank would count as the
    // player's own.
    cell.setVisible("own", rank > 0 && rank == model<ModelCompetitionRoom>().mySelfRank);
    Widget& place = cell.getWidget("head");
    auto* head = place.add<HeadItem>(faceOf(row["avatar"]));
    // Fits the head to the place's height: a place of 60 and a SIDE of 120 would give a scale of
    // 0.5.
    head->setScale(place.getSize().height / HeadItem::SIDE);
    head->setLevel("Lv" + row["level"].text());
    cell.setText("labName", row["name"]);
    cell.setText("labCombat", combatText(row["combat"]));
    showAwards(cell.getWidget("awards"), ArenaRules::getRankAwards(rank, AWARDS));
    cell.setHandle("btnLineUp", [row] { CompetitionRoomBattlePreView::show(row); });
}

CompetitionRoomRankView::CompetitionRoomRankView(Value given) : BaseView(moduleName, std::move(given)) {
    loadLayout("CompetitionRoomRank");
    setHandle("btnClose", [this] { close(); });
    getWidget<ListView>("layer").setTapDistance(ROW_HEIGHT);
    listen(model<ModelCompetitionRoom>(), ModelCompetitionRoom::UPDATE_ARENA_LOCATION, [this] { ask(); });
    // Just the own part comes from the model here, so this news needs no further request for the
    // rows.
    listen(model<ModelCompetitionRoom>(), ModelCompetitionRoom::ENTER_COMPETITIONROOM, [this] { showOwn(); });
    keepLooking(*this, [this] { ask(); });
}

void CompetitionRoomRankView::showOwn() {
    const int own = model<ModelCompetitionRoom>().mySelfRank;
    setText("labMyRank", "我的排名：" + rankText(own));
    const Value awards = ArenaRules::getRankAwards(own, AWARDS);
    showAwards(getWidget("bcRightLayer"), awards);
    setVisible("labNoAwards", awards.empty());
}

void CompetitionRoomRankView::ask() {
    showOwn();
    model<ModelCompetitionRoom>().getListRankDetails_REQ(lifetime().guard([this](const Value& rows) {
        if (rows.empty()) return;
        const int own = model<ModelCompetitionRoom>().mySelfRank;
        // The rank is compared along with the rows because the "own" mark depends on it: the same
        // rows with another rank must be drawn again.
        const Value before = std::exchange(shown, List{own, rows});
        if (shown == before) return;
        ListView& list = fillList("layer", rows, showRow);
        // Whoever reads on isn't led back to himself.
        if (!before.isNothing()) return;
        // Items count from 0: with the ranks 1, 2 and 3 and the player at 3, item 2 is brought
        // into view. If he isn't among the rows, nothing scrolls.
        for (int i = 0; const Value& row : rows.items()) {
            if (row["location"] == own) list.showItem(i);
            i++;
        }
    }));
}
