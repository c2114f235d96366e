#pragma once

#include "game/partners/partner.h"
#include "game/stage/base_view.h"

class CompoundPanel;
class PropItem;

// One slot of a partner's elixirs: what this one brings him, and either the button that takes it, or the way
// to come by it, which slides out beside it.
class EquipOperateView : public BaseView {
public:
    static constexpr const char* moduleName = "game.views.equip.EquipOperateView";
    static void open(const Partner& partner, const Gear& gear);
    // Gives him all that is ready, when some of it has to be made first: asks for the gold that this costs.
    static void openAll(const Partner& partner);

    EquipOperateView(const Partner& partner, const Gear& gear);
    void onEnterEffectEnd() override;
    Node* guideTarget(std::string_view name) override;

private:
    void refresh();
    void openCompounding();

    const Partner& partner;
    Gear gear;
    PropItem* piece;
    CompoundPanel* compounding = nullptr;
};
