/*
 * Shows the state of a claimable row and lays out its awards. Both layouts measure the place and
 * shrink their contents to fit, but `showAwards` scales each thing and clears the place first,
 * while `showNamedAwards` scales the place itself and expects it empty.
 */
#include "game/items/claims.h"

#include "game/items/prop_item.h"
#include "game/text/texts.h"

#include <algorithm>

void showClaim(const LayoutOwner& row, ClaimState state) {
    row.setVisible("btnGo", state == ClaimState::Waiting);
    row.setVisible("btnGet", state == ClaimState::Claimable);
    row.setVisible("stamp", state == ClaimState::Taken);
}

void showAwards(Widget& place, const Value& awards, double shortenedFrom) {
    constexpr float BETWEEN = 10;
    place.removeChildren();
    const auto count = static_cast<float>(awards.items().size());
    const Size room = place.getSize();
    // Four things in a place of 320 by 100 get (320 + 10) / 4 - 10 = 72.5 each; two would get 155
    // and are held to the height of 100. The lower bound of 1 keeps an empty list from dividing by
    // zero.
    const float side = std::min(room.height, (room.width + BETWEEN) / std::max(count, 1.0f) - BETWEEN);
    float x = 0;
    for (const Value& award : awards.items()) {
        auto thing = PropItem::ofAward(award);
        place.addChild(thing);
        if (shortenedFrom > 0) thing->setNumString("x" + numStringFormat(award[2], shortenedFrom));
        thing->setScale(side / PropItem::SIDE);
        thing->setPosition(x, (room.height - side) / 2);
        x += side + BETWEEN;
    }
}

void showNamedAwards(Widget& place, const Value& awards, float step, double shortenedFrom) {
    const float width = place.getSize().width, count = static_cast<float>(awards.size());
    place.setScale(std::min(1.0f, width / (step * std::max(count, 1.0f))));
    // The centre of the first thing: two at a step of 120 in a width of 300 stand at 90 and 210.
    float x = (width - step * (count - 1)) / 2;
    for (const Value& award : awards.items()) {
        auto thing = PropItem::ofAward(award, PropItem::Named::Yes);
        if (shortenedFrom > 0) thing->setNumString("x" + numStringFormat(award[2], shortenedFrom));
        thing->setAnchor(0.5f, 0);
        thing->setPosition(x, 0);
        place.addChild(std::move(thing));
        x += step;
    }
}
