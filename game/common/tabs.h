#pragma once

#include "game/stage/layout_owner.h"

#include <functional>
#include <string>
#include <vector>

// The tabs in a window's layout: buttons of which one is chosen. That one shows its child "chosen", which the
// style "tab" brings along, stands above the others and takes no touches.
//
//     {"column": 8, "right": -100, "top": 90, "children": [
//        {"style": "tab", "name": "btnUnread", "text": "未读"},
//        {"style": "tab", "name": "btnRead", "text": "已读"}]}
//
//     tabs.set(*this, {"btnUnread", "btnRead"}, [this](int tab) { showMails(tab); });
class Tabs {
public:
    // Takes the buttons of that name and chooses one, counted from 1. `onTab` hears of every choice, also of
    // this.
    void set(LayoutOwner& view, const std::vector<std::string>& names, std::function<void(int)> onTab,
             int first = 1);
    void choose(int tab);
    int getChosen() const { return chosen; }
    // The red point of a tab, whether it's chosen or not.
    void setRedVisible(int tab, bool visible);

private:
    std::vector<Widget*> buttons;
    std::function<void(int)> onTab;
    int chosen = 0;
};
