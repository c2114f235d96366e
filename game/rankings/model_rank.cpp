/*
 * Keeps the boards that have arrived and asks the server only for what is unknown or outdated.
 * Every way through serachRanks_REQ() ends in the same news, at once for a known board, and later
 * after an answer, a refusal or silence. One time, `freshUntil`, counts for all boards together.
 */
#include "game/rankings/model_rank.h"

#include "game/account/model_user.h"

#include <algorithm>

RankRow::RankRow(const Value& record)
    : rankIndex(record["rankIndex"].integer()),
      roleKey(record["roleKey"].id()),
      roleName(record["roleName"].text()),
      avatar(record["avatar"]),
      current(record["current"].number()),
      future(record["future"].integer()) {}

bool ModelRank::isOutdated() const {
    return freshUntil && model<ModelUser>().getServerTime() >= *freshUntil;
}

void ModelRank::lookAgain_REQ(int board) {
    // `isAskedAnew` keeps repeated calls from asking again while the boards are outdated.
    if ((isOutdated() && !isAskedAnew) || unanswered.contains(board)) serachRanks_REQ(board);
}

void ModelRank::serachRanks_REQ(int board) {
    unanswered.erase(board);
    if (boards.contains(board) && !isOutdated()) return raise(ENTER_COMPREHENSIVE_RANK, board);
    isAskedAnew = isOutdated();
    send(
        "19.1", Record{{"rankType", board}},
        [this, board](const Value& answer) {
            if (succeeded(answer)) {
                // The others are made anew at the same time.
                if (isOutdated()) {
                    // Pointers from getDataByIndex() and getMySelfRank() end here, and for a
                    // single board when its rows are replaced.
                    boards.clear();
                    freshUntil.reset();
                }
                const Value ranks = answer["ranks"];
                std::vector<RankRow> rows(ranks.items().begin(), ranks.items().end());
                std::ranges::stable_sort(rows, {}, &RankRow::rankIndex);
                boards[board] = std::move(rows);
                const double seconds = answer["lastTime"].number();
                // If no time is known, 0 seconds don't set one: the boards would be outdated the
                // moment they arrive. With 600 seconds at 1000 they last until 1600.
                if (answer.has("lastTime") && (freshUntil || seconds > 0))
                    freshUntil = model<ModelUser>().getServerTime() + seconds;
                if (seconds > 0) isAskedAnew = false;
            }
            raise(ENTER_COMPREHENSIVE_RANK, board);
        },
        [this, board] {
            // A refusal isn't noted here, so lookAgain_REQ() repeats only unanswered questions.
            unanswered.insert(board);
            raise(ENTER_COMPREHENSIVE_RANK, board);
        });
}

const std::vector<RankRow>* ModelRank::getDataByIndex(int board) const {
    const auto found = boards.find(board);
    return found == boards.end() ? nullptr : &found->second;
}

const RankRow* ModelRank::getMySelfRank(int board) const {
    const auto* rows = getDataByIndex(board);
    if (!rows) return nullptr;
    const auto own = std::ranges::find(*rows, model<ModelUser>().getId(), &RankRow::roleKey);
    return own == rows->end() ? nullptr : &*own;
}
