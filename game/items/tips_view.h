#pragma once

#include "game/stage/base_view.h"

// The card of a thing, shown beside the finger: what it is called, what it needs, what it sells for and what
// it is good for. The next touch anywhere closes it. Its config is the thing's table row.
class TipsView : public BaseView {
public:
    static constexpr const char* moduleName = "game.views.TipsView";
    explicit TipsView(Value row);

protected:
    // No step of the guide points at a card.
    void onEnter() override {}

private:
    void showPrice();
    void showBody();
    void showAdditions(const Value& text);
    void closeUp();
    void showStars(const Value& count);
    void say(std::string_view widget, const std::string& text);
};
