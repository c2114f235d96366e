#pragma once

#include "game/data/properties.h"
#include "game/stage/base_view.h"

#include <optional>
#include <vector>

// After a cleared family the player chooses one of two bonuses, drawn at random, that his partners keep until
// the end of the run. Its config is the family's last host. It closes when the server has heard of the
// choice.
class HiddenFamilyAddition : public BaseView {
public:
    static constexpr const char* moduleName = "game.views.hiddenfamily.HiddenFamilyAddition";
    explicit HiddenFamilyAddition(Value host);

private:
    void showOffers();
    void choose();
    void goOn();

    std::vector<Property> offers;
    // Its attribute; 0 for none.
    int chosen = 0;
};

// The bonuses that the partners have already: a list of the layout, with "familyBonus" as its cell.
void showBonuses(const LayoutOwner& view, std::string_view list, const std::vector<Property>& bonuses);
