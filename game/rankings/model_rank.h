#pragma once

#include "game/link/model.h"

#include <map>
#include <optional>
#include <set>
#include <string>
#include <vector>

// Somebody on a board.
struct RankRow {
    explicit RankRow(const Value& record);

    int rankIndex = 0;
    int64_t roleKey = 0;
    std::string roleName;
    Value avatar;
    // What he is ranked by; on the arena's board his level.
    double current = 0;
    // By how many ranks he has risen, below 0 fallen.
    int future = 0;
};

// The boards on which the server ranks its players. Each is asked for once, until the server makes them anew.
class ModelRank : public Model {
public:
    // Raised with a board's number when it is there, or when the server has refused it.
    static constexpr News ENTER_COMPREHENSIVE_RANK{"ENTER_COMPREHENSIVE_RANK"};
    // As the server numbers them.
    enum Board { Level = 1, Combat, Arena, Family, Stars };

    void serachRanks_REQ(int board);
    // The same for a board that is on show already: only when there is a newer one, and once for each, or
    // when the last question got no answer.
    void lookAgain_REQ(int board);
    // In the order of their ranks; nothing while it isn't known.
    const std::vector<RankRow>* getDataByIndex(int board) const;
    // The player's own row, if he stands on it.
    const RankRow* getMySelfRank(int board) const;

private:
    bool isOutdated() const;

    std::map<int, std::vector<RankRow>> boards;
    // When the server makes all of them anew, by its clock; nothing when it hasn't said.
    std::optional<double> freshUntil;
    // Newer ones have been asked for.
    bool isAskedAnew = false;
    std::set<int> unanswered;
};
