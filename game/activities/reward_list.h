#pragma once

#include "game/stage/base_view.h"

#include <map>
#include <optional>
#include <string>
#include <vector>

// The rows of a window whose awards are taken one after the other, in an order of their own. A row whose
// awards have come blinks when the player has seen them, and moves behind the others.
//
//     rewards.setRows(rowsOf(gifts));
//     listen(Event::ACTIVITY_REWARD_SUCCESS,
//            [this](const Value& claim) { rewards.take(claim["id"].key()); });
class RewardList {
public:
    struct Row {
        // Tells it from the others.
        std::string key;
        // Shows how it stands, also again when that has changed.
        std::function<void(Cell&)> show;
    };
    // The list of that name in the layout of a view.
    explicit RewardList(BaseView& view, std::string list = "list");

    // From the top. The list stays where the player is, unless it has begun anew.
    void setRows(std::vector<Row> rows);
    void showTop();
    // Shows all rows as they stand now, without moving one.
    void refresh();
    // The awards of that row have come. `settle` follows the blinking in place of its way to the end.
    void take(const std::string& key, std::function<void()> settle = {});

private:
    void fill();
    void blink();
    void moveToEnd(const std::string& key);

    BaseView& view;
    const std::string list;
    std::vector<Row> rows;
    std::map<std::string, Weak<Cell>> cells;
    // Whose awards came last.
    std::optional<std::string> taken;
    std::function<void()> settle;
};

// A golden shade that runs once over a cell; `ended` follows.
void blinkOver(Node& cell, std::function<void()> ended);
