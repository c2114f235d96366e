#pragma once

#include "game/partners/details/partner_window.h"

class CharacterDetailEquipItem;

// The six slots of a partner's present quality, and the step to the next one when all are filled. An overview
// shows what each quality asks for.
class CharacterTabEquipView : public PartnerTab {
public:
    static constexpr const char* moduleName = "game.views.characters.tabs.CharacterTabEquipView";
    explicit CharacterTabEquipView(PartnerWindow& window);
    void refresh() override;
    // Whether there is something to take.
    Value guideField(std::string_view path) const override;

private:
    void onEnter() override;
    void wearAll();
    void showOverview(bool shown);

    std::vector<CharacterDetailEquipItem*> slots;
    ActionHandle pulsing;
    bool pulses = false;
    // Whose slots they are.
    int64_t shown = 0;
};
