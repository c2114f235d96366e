#pragma once

#include "game/partners/details/partner_window.h"

class PropItem;
struct Cost;
struct Realm;

// What the next realm brings a partner, what it costs, and the step itself. A tap on what it costs tells
// where to get that.
class CharacterTabJJView : public PartnerTab {
public:
    static constexpr const char* moduleName = "game.views.characters.tabs.CharacterTabJJView";
    explicit CharacterTabJJView(PartnerWindow& window);
    void refresh() override;

private:
    void showGrowth();
    void showCosts(const Realm& next);
    void showCost(int place, const Value& row, int needed);
    void raise();
    void setAsked(int64_t id);

    PropItem* things[2];
    // For whom the server hasn't answered yet, or the window with the new realm is still there.
    int64_t asked = 0;
};

// All talents that a partner's realms bring, those that he has in light.
class CharacterJJDetails : public BaseView {
public:
    static constexpr const char* moduleName = "game.views.characters.CharacterJJDetails";
    explicit CharacterJJDetails(const Partner& partner);
};
