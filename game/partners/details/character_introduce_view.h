#pragma once

#include "game/partners/details/partner_window.h"

// The window of a partner whom the player still lacks: where to find him, and who he is.
class CharacterIntroduceView : public PartnerWindow {
public:
    static constexpr const char* moduleName = "game.views.characters.CharacterIntroduceView";
    static void show(const PartnerEntry& partner);

    explicit CharacterIntroduceView(const PartnerEntry& partner);
};

class CharacterTabIntroduceView : public PartnerTab {
public:
    explicit CharacterTabIntroduceView(PartnerWindow& window);
    void refresh() override;
};
