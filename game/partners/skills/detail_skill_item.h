#pragma once

#include "game/partners/partner.h"
#include "game/stage/base_view.h"

class XinfaEquipItem;

// Sells skill points for diamonds, when the player agrees to the price: the exchanges offer it.
struct SkillPointSale {
    std::function<void()> ask;
};

// One skill: what it does at its level, what the next one costs, and the step; and the art that serves it.
// Pressed, it tells everything.
class CharacterDetailSkillItem : public BaseView {
public:
    static constexpr const char* moduleName = "game.views.characters.CharacterDetailSkillItem";
    CharacterDetailSkillItem();

    void show(const Partner& whose, const PartnerSkill& shown);
    // Asks whether he wants skill points for diamonds.
    static void buyPoints();

private:
    void raise();
    void showToolTip();
    void hideToolTip();
    void onCleanup() override;

    XinfaEquipItem* art;
    const Partner* partner = nullptr;
    PartnerSkill skill;
    std::string title, details;
    Weak<Node> toolTip;
};
