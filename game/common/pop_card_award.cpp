/*
 * Fills a card from one table row, then whirls it on request. The constructor sets up the item
 * cell and the name; doRotate() schedules two independent delayed actions on the view, and the
 * first drives turn() with a growing angle until the card rests.
 */
#include "game/common/pop_card_award.h"

#include "game/items/item_quality.h"
#include "game/items/prop_item.h"
#include "game/stage/effect_mgr.h"

#include <cmath>

static constexpr float CELL_SCALE = 1.1f;
// Things have a card of their own at a tap; partners and what lies beyond the items don't.
static constexpr double FIRST_ITEM = 1000, LAST_ITEM = 9000;
// Whole turns, 1800 degrees in all, so that the card comes to rest with its face to the front.
static constexpr float TURNS = 5 * 360;
static constexpr double TURNING = 0.4, BURST_AFTER = 0.2;
// Quick at first, so that the last turn can be followed.
static constexpr float SLOWING = 2.5f;

PopCardAward::PopCardAward(Value row, int cardLv) : BaseView(moduleName, std::move(row)) {
    loadLayout("PopCardsAward");
    setAnchor(0.5f, 0.5f);
    getWidget("Panel_12").setAnchor(0.5f, 0.5f);
    cell = getWidget("cell").add<PropItem>(config);
    cell->setScale(CELL_SCALE);
    cell->loadEffect(cardLv);
    if (config["stars"].isYes()) cell->setStarNum(config["stars"].integer());
    // Both bounds are exclusive: 1000 and 9000 themselves get no tips.
    cell->setTipsEnabled(config["id"].number() > FIRST_ITEM && config["id"].number() < LAST_ITEM);

    ItemQuality::showName(getWidget("nameLabel"), config);
}

void PopCardAward::setNumString(const Value& count) {
    cell->setNumString("x" + count.text());
}

void PopCardAward::turn(float degrees) {
    getWidget("Panel_12").setOrbit(degrees);
    // The cosine is negative between 90 and 270 degrees of each turn, when the back faces the
    // player.
    setVisible("reverse", std::cos(degreesToRadians(degrees)) < 0);
}

void PopCardAward::doRotate(double delay) {
    after(delay, [this] {
        run(eased(ease::out(SLOWING), tween(TURNING, {}, [this](Node&, float done) { turn(TURNS * done); })));
    });
    // Counted from the call: doRotate(0.5) spins from 0.5 to 0.9 seconds and bursts at 0.7.
    after(delay + BURST_AFTER, [this] { EffectMgr::playOnce(*this, "effect_tianming_jihuo"); });
}
