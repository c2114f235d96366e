#pragma once

#include "game/stage/base_view.h"

class PropItem;

// A card that turns up what the player has drawn or found: the thing, its name, and how many there are. It
// stands by its middle.
//
//     auto* card = add<PopCardAward>(ModelAwardType::getAward("2", 7001));
//     card->setNumString(3);
//     card->doRotate(0.5);
class PopCardAward : public BaseView {
public:
    static constexpr const char* moduleName = "game.views.popCards.render.PopCardAward";
    // The row of the thing, and the light around it: see PropItem::loadEffect.
    explicit PopCardAward(Value row, int cardLv = 0);

    void setNumString(const Value& count);
    // After that many seconds the card whirls around and shows its face, in a burst of light.
    void doRotate(double delay);

protected:
    // No step of the guide points at a card.
    void onEnter() override {}

private:
    void turn(float degrees);

    PropItem* cell;
};
