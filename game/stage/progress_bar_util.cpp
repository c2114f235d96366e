/*
 * Animates gained experience on a bar and two optional labels. show works out the starting level
 * and hands a Filling to a timer on the system layer, which calls step until the total is passed.
 * The one static handle is shared by show and stop, which is why a second bar can't start while
 * one runs.
 */
#include "game/stage/progress_bar_util.h"

#include "game/stage/views_manager.h"

#include <algorithm>
#include <cmath>

// So much experience comes in each step, and so many seconds lie between two.
static constexpr double STEP = 0.1, INTERVAL = 0.03;

namespace {

// A bar on its way.
struct Filling {
    // Weak, because the timer outlives views; each write first checks that its target is still
    // there.
    Weak<Bar> bar;
    Weak<Text> expLabel, lvLabel;
    std::vector<double> values;
    double total, now;
    // Counted from 0.
    size_t level;

    // With values {100, 250}, level 1 starts at 100 and has a size of 150.
    double levelStart() const { return level ? values[level - 1] : 0; }
    double levelSize() const { return values[level] - levelStart(); }

    void writeExp(double exp) const {
        if (expLabel) expLabel->setText(shortNumber(exp) + "/" + shortNumber(levelSize()));
    }
    void writeLevel() const {
        if (lvLabel) lvLabel->setText(std::to_string(level + 1));
    }
    void setPercent(double percent) const {
        if (bar) bar->setPercent(static_cast<float>(percent));
    }

    // False when the total is reached.
    bool step() {
        now += STEP;
        // Asking for the total too keeps the level in range, because show turns away totals at or
        // above the last value.
        if (total >= values[level] && now >= values[level]) {
            level++;
            writeLevel();
            setPercent(0);
        }
        bool arrived = now > total;
        double exp = (arrived ? total : now) - levelStart();
        // Whole numbers on the way, the exact figure on arrival: a total of 120 ends as 20 of 150.
        writeExp(arrived ? exp : std::floor(exp));
        if (!arrived) setPercent(exp * 100 / levelSize());
        return !arrived;
    }
};

} // namespace

static ActionHandle scheduler;

void ProgressBarUtil::show(Bar& target, double totalValue, double changeValue, std::span<const double> values,
                           Text* expLabel, Text* lvLabel) {
    if (values.empty() || totalValue >= values.back()) return;
    double start = totalValue - changeValue;
    // A start exactly on a threshold belongs to the next level: 100 in {100, 250} gives 1, written
    // as 2.
    auto level = std::upper_bound(values.begin(), values.end(), start) - values.begin();
    Filling filling{&target,
                    expLabel,
                    lvLabel,
                    {values.begin(), values.end()},
                    totalValue,
                    start,
                    static_cast<size_t>(level)};
    filling.writeLevel();
    if (scheduler.isRunning()) return;
    scheduler = viewsManager().getSystemLayer().every(INTERVAL, [filling]() mutable {
        if (!filling.step()) scheduler.stop();
    });
}

void ProgressBarUtil::stop() {
    scheduler.stop();
}
