/*
 * Puts the victory emblem into the middle of a place, mirrors two of its parts, and keeps its
 * light turning once in 3.6 seconds.
 */
#include "game/battle/result/victory.h"

#include "engine/widgets/layout.h"

void showVictory(Widget& place) {
    auto* emblem = place.add<Layout>("victory");
    emblem->setPosition(place.getSize().width / 2, place.getSize().height / 2);
    for (const char* name : {"wingRight", "knifeLeft"}) emblem->find<Widget>(name)->setFlipped(true);
    emblem->find("light")->run(forever(rotateBy(3.6, 360)));
    emblem->play("open");
}
