/*
 * Holds the rows of a list with weak references to their cells and leads a claimed row to its end.
 * A page calls take, which notes the key and redraws; the next PROSHOWCLOSE makes the cell blink,
 * and then settle runs or the row moves behind the others.
 */
#include "game/activities/reward_list.h"

#include "engine/scene/color_layer.h"
#include "engine/widgets/list_view.h"

#include <algorithm>

void blinkOver(Node& cell, std::function<void()> ended) {
    constexpr Color GOLD{115, 85, 0, 155};
    constexpr double HALF = 0.3;
    constexpr float DIM = 50, BRIGHT = 255;
    auto* shade = cell.add<ColorLayer>(GOLD, cell.getSize());
    shade->setBlend(Blend::Multiply);
    shade->setOrder(1);
    shade->run(sequence(fadeTo(HALF, DIM), fadeTo(HALF, BRIGHT), call(std::move(ended)), removeSelf()));
}

RewardList::RewardList(BaseView& view, std::string list) : view(view), list(std::move(list)) {
    view.listen(Event::PROSHOWCLOSE, [this] { blink(); });
}

void RewardList::setRows(std::vector<Row> newRows) {
    rows = std::move(newRows);
    fill();
}

void RewardList::showTop() {
    view.getWidget<ListView>(list).scrollTo(0);
}

void RewardList::fill() {
    cells.clear();
    view.fillList(
        list, rows,
        [this](Cell& cell, const Row& row) {
            cells[row.key] = &cell;
            cell.setName(row.key);
            row.show(cell);
        },
        &Row::key);
}

void RewardList::refresh() {
    // A row whose cell is gone or was never made is passed over.
    for (const Row& row : rows)
        if (Cell* cell = cells[row.key].get()) row.show(*cell);
}

void RewardList::take(const std::string& key, std::function<void()> newSettle) {
    taken = key;
    settle = std::move(newSettle);
    refresh();
}

void RewardList::blink() {
    if (!taken) return;
    Cell* cell = cells[*taken].get();
    // Key and settle are copied, because another take may replace both while the cell still
    // blinks.
    auto moveOn = [this, key = *taken, settle = settle] { settle ? settle() : moveToEnd(key); };
    // Without a cell there is nothing to blink, and the row moves on at once.
    cell ? blinkOver(*cell, view.lifetime().guard(moveOn)) : moveOn();
}

void RewardList::moveToEnd(const std::string& key) {
    auto row = std::ranges::find(rows, key, &Row::key);
    if (row == rows.end()) return;
    // The others keep their order: A, B, C, D with B taken becomes A, C, D, B.
    std::rotate(row, row + 1, rows.end());
    fill();
}
