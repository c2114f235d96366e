#pragma once

#include "game/partners/details/partner_window.h"

// The window of a partner whom the player has, where he makes something of him.
class CharacterView : public PartnerWindow {
public:
    static constexpr const char* moduleName = "game.views.characters.CharacterView";
    static void show(const PartnerEntry& partner);
    static void show(const Partner& partner) { show(PartnerList::entryOf(partner)); }

    explicit CharacterView(const PartnerEntry& partner);

private:
    void refresh() override;
    void celebrate(const Value& news);
    void showNewRealm();

    // What has risen since it was shown last, by the property's name.
    Value gains = Record();
    ActionHandle floating;
};
