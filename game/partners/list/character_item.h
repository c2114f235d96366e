#pragma once

#include "game/partners/partner_list.h"
#include "game/stage/base_view.h"

class CharacterEquipItem;
class HeadItem;

// A partner in the list of all partners. One whom the player has shows how far he has come, and opens his
// window; one who is missing shows his shards, and is made of them when there are enough.
class CharacterItem : public BaseView {
public:
    static constexpr const char* moduleName = "game.views.characters.CharacterItem";
    explicit CharacterItem(const PartnerEntry& entry);

    // What the tutorial tells the cells by.
    Value guideField(std::string_view path) const override;

private:
    void listenToTaps(std::function<void()> tapped);
    void showName(int quality);
    void showOwned();
    void showMissing();
    void open();
    void compound();

    const PartnerEntry entry;
    HeadItem* head;
    std::vector<CharacterEquipItem*> slots;
};
