#pragma once

#include "game/equipment/equipment.h"
#include "game/stage/base_view.h"

class PropItem;

// A piece of equipment in a list: what it is, who wears it, and what it gives. The buttons of all lists stand
// in its layout, out of sight until whoever derives from this shows his.
class EquipmentCell : public BaseView {
protected:
    explicit EquipmentCell(std::string moduleName);

    void show(const Equipment& equipment);
    // The same for a thing that becomes such equipment: its pieces.
    void showThing(const Value& row);

private:
    PropItem* cell;
};

// The line "沈青禾使用中"; nothing for one that nobody wears.
std::string whoWears(const Equipment& equipment);
// Properties in two rows, column after column.
void showProperties(Widget& place, const std::vector<Property>& properties);
