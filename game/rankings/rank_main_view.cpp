/*
 * Shows the server's boards in tabs and lets the player look at the others on them. Choosing a tab
 * asks ModelRank for its board, and the model's news brings showBoard(), which draws the first
 * three, the whole list and the player's own line from the model's rows. The same path serves
 * newer boards that arrive while one is on show; `isNew` tells the two cases apart, so that only a
 * fresh tab scrolls. lookAt() asks for a line-up and drops answers that nobody waits for any
 * longer.
 */
#include "game/rankings/rank_main_view.h"

#include "engine/widgets/list_view.h"
#include "game/account/model_user.h"
#include "game/common/head_item.h"
#include "game/common/keep_looking.h"
#include "game/data/table_meta_helper.h"
#include "game/lineup/competition_room_battle_pre_view.h"
#include "game/rankings/rank_mark.h"
#include "game/stage/alert_view.h"
#include "game/stage/display.h"
#include "game/stage/texture_loader.h"
#include "game/stage/views_manager.h"

#include <ranges>

static constexpr const char* BACKDROP = "res/scene/paihangbang_beijing.jpg";
// How far a finger that looks at somebody may move.
static constexpr float TAP_MOVES = 35.7f;
// When somebody else can be looked at, if the answer never comes.
static constexpr double LOOKS_AGAIN = 3;

// What a board calls its values: over their column, before the player's own, and beside the first three.
struct Words {
    const char *column, *own, *caption;
};
// In the order of ModelRank::Board, which begins with 1, so a board's words are at board - 1. An
// empty `own` leaves out the player's value below the list.
static constexpr Words WORDS[] = {{"队伍等级", "等级：", "等级"},
                                  {"战斗力", "战斗力：", "战力"},
                                  {"队伍等级", "", "等级"},
                                  {"关卡", "关卡：", "关卡"},
                                  {"星数", "星数：", "星数"}};

// How far somebody is with the hidden families is the family, a 0 and the round: 305.
static std::string familyText(double value) {
    // The first 0 divides the number: 305 gives 3 and 5, 3012 gives 3 and 12. A value of 0 has a 0
    // as well but nothing around it, so it gets a text of its own.
    const std::string digits = numberToString(value);
    const size_t zero = digits.find('0');
    if (value <= 0 || zero == std::string::npos) return "0关-0轮";
    return digits.substr(0, zero) + "关-" + digits.substr(zero + 1) + "轮";
}

static std::string valueText(int board, double value) {
    return board == ModelRank::Level || board == ModelRank::Arena ? "Lv." + numberToString(value)
           : board == ModelRank::Family                           ? familyText(value)
                                                                  : numberToString(value);
}

// The player's own name and everybody else's.
static constexpr Color OWN{255, 214, 92}, OTHERS{26, 224, 50};

static Color colorFor(const RankRow& player) {
    return player.roleKey == model<ModelUser>().getId() ? OWN : OTHERS;
}

// Face, name, value and how he has moved: the same for the first three and in the list.
static void showPlayer(const LayoutOwner& place, const RankRow& player, const std::string& value) {
    constexpr Color UP{26, 224, 50}, DOWN{237, 18, 18};
    Widget& face = place.getWidget("head");
    // The same place is filled again when another board comes, and the old face would stay under
    // the new one.
    face.removeChildren();
    face.addChild(HeadItem::ofPlayer(player.avatar))->setScale(face.getSize().height / HeadItem::SIDE);
    place.setText("labName", player.roleName);
    place.setText("labValue", value);
    place.setPicture("arrow", player.future > 0   ? "#RankUI/paihangbang_jiantoushang.png"
                              : player.future < 0 ? "#RankUI/paihangbang_jiantouxia.png"
                                                  : "#RankUI/paihangbang_jiantouping.png");
    place.setVisible("labTrend", player.future != 0);
    // The arrow and the color tell the direction, so the number goes without its sign: -3 is a red
    // 3 beside the arrow down. At 0 the number is hidden.
    place.setText("labTrend", std::abs(player.future));
    place.getWidget("labTrend").setColor(player.future > 0 ? UP : DOWN);
}

void RankMainView::show() {
    session().get<TextureLoader>().loadArmature({preloadImage(BACKDROP), preloadSheet("ui/Rank0")}, [] {
        // This is decided only after loading. A window that is there by then is returned to, and
        // no second one is made.
        if (!viewsManager().returnTo(moduleName)) createWithMask<RankMainView>({}, {.opacity = 220});
    });
}

RankMainView::RankMainView(Value given) : BaseView(moduleName, std::move(given)) {
    loadSheet("Rank0");
    auto* scene = add<Sprite>(BACKDROP);
    loadLayout("RankMain");
    display::cover(*scene, *this);
    setHandle("btnClose", [this] { close(); });
    getWidget<ListView>("scrollView").setTapDistance(TAP_MOVES);
    // Listening begins before the tabs are set. For a known board serachRanks_REQ() raises its
    // news before it returns, and a board chosen earlier would go unseen.
    listen(model<ModelRank>(), ModelRank::ENTER_COMPREHENSIVE_RANK, [this](const Value& board) {
        // Of a tab that was left meanwhile nothing is shown.
        if (board == tabs.getChosen()) showBoard();
    });
    tabs.set(*this, {"lay_tab_1", "lay_tab_2", "lay_tab_3", "lay_tab_4", "lay_tab_5"}, [this](int board) {
        setText("tab_title_3", WORDS[board - 1].column);
        // An answer about somebody on the tab that was left no longer matches and opens nothing.
        lookedAt = 0;
        isNew = true;
        model<ModelRank>().serachRanks_REQ(board);
    });
    keepLooking(*this, [this] { model<ModelRank>().lookAgain_REQ(tabs.getChosen()); });
}

void RankMainView::showBoard() {
    const int board = tabs.getChosen();
    static const std::vector<RankRow> NOBODY;
    // Null means that the board hasn't come, an empty one that nobody is on it. Both show no rows,
    // but the text in their place differs.
    const auto* known = model<ModelRank>().getDataByIndex(board);
    const auto& rows = known ? *known : NOBODY;
    const std::string caption = WORDS[board - 1].caption;

    setVisible("champion", !rows.empty());
    setVisible("labNone", rows.empty());
    // It comes by itself when the answer is only late.
    setText("labNone", known ? "暂无排名" : "榜单还没有送到，稍后再来看看");
    if (!rows.empty()) showPlayer(*this, rows[0], caption + " " + valueText(board, rows[0].current));
    // These are the second and third rows, or fewer on a short board. The crown goes by the rank
    // and not by the place: with the ranks 1, 1, 3 the second row has none.
    fillList("highCells", rows | std::views::drop(1) | std::views::take(2),
             [=](Cell& cell, const RankRow& player) {
                 showPlayer(cell, player, caption + " " + valueText(board, player.current));
                 const bool hasCrown = player.rankIndex == 2 || player.rankIndex == 3;
                 cell.setVisible("crown", hasCrown);
                 if (hasCrown)
                     cell.setPicture("crown", "#RankUI/paihangbang_" + std::to_string(player.rankIndex) +
                                                  "huangguan.png");
                 cell.getWidget("labName").setColor(colorFor(player));
             });
    ListView& list = fillList("scrollView", rows, [this, board](Cell& cell, const RankRow& player) {
        showRankMark(cell, player.rankIndex);
        showPlayer(cell, player, valueText(board, player.current));
        const bool isOwn = player.roleKey == model<ModelUser>().getId();
        cell.getWidget("labName").setColor(colorFor(player));
        cell.setVisible("own", isOwn);
        // The handle keeps a copy of the row, because the model may replace its rows while the
        // cell is on show. The player's own row gets no handle.
        if (!isOwn) cell.setHandle([this, player] { lookAt(player); });
    });
    showOwn();
    // Whoever reads on a newer board reads on.
    if (!std::exchange(isNew, rows.empty())) return;
    list.scrollTo(0);
    // `own` points into the same vector as `rows`, so the difference is its index: the third row
    // gives 2.
    if (const RankRow* own = model<ModelRank>().getMySelfRank(board))
        list.showItem(static_cast<int>(own - rows.data()));
}

void RankMainView::showOwn() {
    const int board = tabs.getChosen();
    const RankRow* own = model<ModelRank>().getMySelfRank(board);
    const std::string prefix = WORDS[board - 1].own;
    // Without an own row the rank is 0, for which rankText() has its words.
    setText("labMyRank", "我的排名：" + rankText(own ? own->rankIndex : 0));
    setText("labRankValue", own && !prefix.empty() ? prefix + valueText(board, own->current) : "");
}

void RankMainView::lookAt(const RankRow& player) {
    // Further taps are ignored until the answer is there or LOOKS_AGAIN has passed.
    if (std::exchange(isLooking, true)) return;
    after(LOOKS_AGAIN, [this] { isLooking = false; });
    lookedAt = player.roleKey;
    model<ModelUser>().serchRoleBattle(player.roleKey, lifetime().guard([=, this](const Value& answer) {
        // He may look at somebody else by now, or have seen him already: on a slow line he taps again.
        if (lookedAt != player.roleKey) return;
        // Two questions about the same player may both be answered. After the first answer this no
        // longer matches his key, so the second opens no other window.
        lookedAt = 0;
        isLooking = false;
        constexpr int SAID_ALREADY = 2;
        if (succeeded(answer)) return CompetitionRoomBattlePreView::show(answer);
        // A failure stays silent if its message is SAID_ALREADY or if the table has no text for
        // it.
        if (const Value tip = TableMetaHelper::getClientByKey("Rank_LookRole_Fail");
            !(answer["message"] == SAID_ALREADY) && !tip.isNothing())
            AlertView::showMessage(tip.text());
    }));
}
