#pragma once

#include "game/partners/details/partner_window.h"

// The bonds of a partner: with whom he has to stand in the line-up, and what that gives him.
class CharacterTabComView : public PartnerTab {
public:
    static constexpr const char* moduleName = "game.views.characters.tabs.CharacterTabComView";
    explicit CharacterTabComView(PartnerWindow& window) : PartnerTab(moduleName, window, "partnerBonds") {}
    void refresh() override;

private:
    // Whose bonds they are.
    int shown = 0;
};
