/*
 * Reads from the end of an arena battle how the challenge went, and shows what it brought. The
 * opponent and the ranks come from the "asker" record that ModelCompetitionRoom sends along with
 * the request. getMessage() covers the outcomes without a rise, showDuelNews() the rise and the
 * best rank.
 */
#include "game/arena/duel.h"

#include "game/arena/model_competition_room.h"
#include "game/arena/rank_news.h"
#include "game/battle/fights.h"
#include "game/data/table_meta_helper.h"
#include "game/rankings/rank_mark.h"
#include "game/text/texts.h"

std::optional<Duel> Duel::read(const Value& end) {
    const Value asker = end["asker"];
    if (!(end["fightCause"] == FIGHT_REASON_JINJICHANG) || end["isReplay"].isYes() || asker.isNothing())
        return {};
    const int result = end["endType"].integer(NeverFought);
    // Numbers outside 0 to 2, and a missing one, become NeverFought: 1 is Won, 7 is NeverFought.
    return Duel{.result = result < Draw || result > Lost ? NeverFought : static_cast<Result>(result),
                .opponent = asker["opponent"].text(),
                .before = asker["before"].integer(),
                .now = asker["now"].integer()};
}

std::string Duel::getMessage() const {
    if (result == NeverFought || hasRisen()) return "";
    const char* tip = result == Draw  ? "Arena_Tie_OnFight"
                      : result == Won ? "Arena_SuccButNoUpLocation_OnFight"
                      : hasFallen()   ? "Arena_FailDownLocation_OnFight"
                                      : "Arena_FailButNoUpLocation_OnFight";
    // Who has taken the rank meanwhile isn't known; it wasn't the opponent.
    return formatWithParamsEx(TableMetaHelper::getClientByKey(tip), result == Won ? opponent : "有人",
                              rankText(now));
}

bool showDuelNews(const Value& end, const std::function<void()>& closed) {
    const auto duel = Duel::read(end);
    if (!duel) return false;
    auto& arena = model<ModelCompetitionRoom>();
    const bool isWon = duel->result == Duel::Won, isBest = isWon && !arena.dataHistoryBreach.isNothing();
    auto seen = [&arena] { arena.events.trigger(ModelCompetitionRoom::NEWS_SEEN); };
    // NEWS_SEEN is due even when there is nothing to show, because the main view stays locked
    // until it comes. `closed` isn't called then; the result false says so.
    if (!duel->hasRisen() && !isBest) {
        seen();
        return false;
    }
    // The views follow one another through callbacks: new rank, best rank, NEWS_SEEN, `closed`.
    // They run after this function has returned, so they capture by value.
    auto showBest = [=] {
        auto done = [=] {
            seen();
            closed();
        };
        isBest ? CompetitionRoomHistoryReward::show(done) : done();
    };
    duel->hasRisen() ? CompetitionRoomRankingUpgradeView::show(*duel, showBest) : showBest();
    return true;
}
