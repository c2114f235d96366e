/*
 * Draws ranks as picture digits and builds two popups around them, one setting the ranks before
 * and after a duel side by side, the other showing a new best rank. Both static show functions lay
 * the view over a mask, and the caller's callback runs right after close(). The second popup takes
 * its data out of ModelCompetitionRoom while it is constructed, so dataHistoryBreach has to be
 * filled before it opens.
 */
#include "game/arena/rank_news.h"

#include "game/arena/arena_rules.h"
#include "game/arena/model_competition_room.h"
#include "game/items/claims.h"
#include "game/items/prop_item.h"
#include "game/stage/digit_pictures.h"
#include "game/text/texts.h"

#include <algorithm>

static constexpr const char *FIRST_TEN = "res/ui/common/number/kaifuhuodong_shuzi.png",
                            *OTHERS = "res/ui/common/number/vip_tu_shuzi.png",
                            *RISEN = "res/ui/common/number/common-shuzi-9.png";

// Clears the panel first, so it can be called again on the same place. Without given digits, rank
// 10 still gets the first set and 11 the other; a rank of 0 or less becomes a picture with words.
void showRank(Widget& place, int rank, const char* digits) {
    constexpr int TEN = 10;
    if (!digits) digits = rank > TEN ? OTHERS : FIRST_TEN;
    place.removeChildren();
    Node* shown = rank > 0 ? place.addChild(getFontNum(digits, rank, -2))
                           : place.add<Sprite>("#CompetitionRoomUI/jingjichang-zi-weishangbang.png");
    const Size room = place.getSize(), size = shown->getSize();
    // The smaller ratio keeps the whole picture inside: 200x50 in a room of 100x40 gives min(0.5,
    // 0.8) = 0.5, so it is drawn 100x25.
    const float scale = std::min(room.width / size.width, room.height / size.height);
    shown->setScale(scale);
    // With the anchor in the corner, half of the room left over centres the picture: 0 and 7.5 in
    // that example.
    shown->setAnchor(0, 0);
    shown->setPosition((room.width - size.width * scale) / 2, (room.height - size.height * scale) / 2);
}

// --- A higher rank

void CompetitionRoomRankingUpgradeView::show(const Duel& duel, std::function<void()> closed) {
    openOverMask(std::make_shared<CompetitionRoomRankingUpgradeView>(duel, std::move(closed)),
                 {.opacity = 216, .popup = true});
}

CompetitionRoomRankingUpgradeView::CompetitionRoomRankingUpgradeView(const Duel& duel,
                                                                     std::function<void()> closed)
    : BaseView(moduleName) {
    loadSheet("CompetitionRoomUI0");
    loadLayout("CompetitionRoomRankingUpgrade");
    showRank(getWidget("layOldLocation"), duel.before, RISEN);
    showRank(getWidget("layNewLocation"), duel.now, RISEN);
    for (auto [list, rank] : {std::pair{"leftOldScrollView", duel.before}, {"rightNewScrollView", duel.now}})
        fillList(list, ArenaRules::getRankAwards(rank),
                 [](const Value& award) { return PropItem::ofAward(award); });
    setVisible("labNoAwards", ArenaRules::getRankAwards(duel.before).empty());
    setHandle("screen", [this, closed = std::move(closed)] {
        close();
        closed();
    });
}

// --- The highest ever

void CompetitionRoomHistoryReward::show(std::function<void()> confirmed) {
    openOverMask(std::make_shared<CompetitionRoomHistoryReward>(std::move(confirmed)),
                 {.opacity = 220, .popup = true});
}

CompetitionRoomHistoryReward::CompetitionRoomHistoryReward(std::function<void()> confirmed)
    : BaseView(moduleName) {
    // Who had no rank comes from behind the last.
    constexpr int BEHIND_ALL = 15000;
    // Taking the record out leaves an empty one behind, so the same success isn't told again.
    const Value best = std::exchange(model<ModelCompetitionRoom>().dataHistoryBreach, {});
    const int before = best["before"].integer();
    loadSheet("CompetitionRoomUI0");
    loadLayout("CompetitionRoomHistoryReward");
    showRank(getWidget("layBefore"), before > 0 ? before : BEHIND_ALL, FIRST_TEN);
    showRank(getWidget("layCurrent"), best["current"].integer(), FIRST_TEN);
    showAwards(getWidget("awards"), sumAwards(best["something"]));
    setHandle("btnConfirm", [this, confirmed = std::move(confirmed)] {
        close();
        confirmed();
    });
}
