#pragma once

#include "game/partners/details/partner_window.h"

class EquipSlotItem;

// What a partner is good at, the divine equipment around him, and what its sets give him.
class CharacterTabPropertyView : public PartnerTab {
public:
    static constexpr const char* moduleName = "game.views.characters.tabs.CharacterTabPropertyView";
    explicit CharacterTabPropertyView(PartnerWindow& window);
    void refresh() override;

protected:
    void onEnter() override;
    void onExit() override;

private:
    void showSets();

    // They stand beside the partner's figure, as long as this tab does.
    Layout* around;
    std::vector<EquipSlotItem*> slots;
};
