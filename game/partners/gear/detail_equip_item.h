#pragma once

#include "game/partners/gear/character_equip_item.h"
#include "game/stage/base_view.h"

// A slot of the gear tab. It says in words how it stands with its elixir, and a tap tells more and fills it.
class CharacterDetailEquipItem : public BaseView {
public:
    static constexpr const char* moduleName = "game.views.characters.CharacterDetailEquipItem";
    CharacterDetailEquipItem();

    void show(const Partner& whose, const Gear& shown);
    // What the tutorial tells the slots by.
    Value guideField(std::string_view path) const override;

private:
    void open();

    CharacterEquipItem* icon;
    const Partner* partner = nullptr;
    Gear gear;
    ActionHandle glimmer;
};
