#pragma once

#include "engine/base/value.h"

#include <algorithm>
#include <vector>

// The questions of one game and how they were answered.
struct Quiz {
    enum Result { WRONG = 0, RIGHT = 1, BRIBED = 2 };

    // Rows of DIC_HAREMQUESTION. The last one is asked first.
    std::vector<Value> questions{};
    std::vector<Result> results{};

    bool isOver() const { return results.size() == questions.size(); }
    const Value& next() const { return questions[questions.size() - 1 - results.size()]; }
    int count(Result result) const { return static_cast<int>(std::ranges::count(results, result)); }
    int countRight() const { return count(RIGHT) + count(BRIBED); }
    bool isFaultless() const { return isOver() && count(WRONG) == 0; }
};
