/*
 * Shows what a stronghold may yield, with shards in one list and the rest in another, and hands a
 * tap on the camp to the caller's chooseExplorer. All is set up once, in the constructor.
 */
#include "game/raid/exploring/sekkoku_attack_add_patrol_view.h"

#include "game/items/prop_item.h"
#include "game/raid/stronghold.h"
#include "game/text/texts.h"

#include <algorithm>

static bool isShard(const Value& find) {
    // Both bounds are excluded: 5001 to 5999.
    return find[0] == "2" && find[1].number() > 5000 && find[1].number() < 6000;
}

SekkokuAttackAddPatrolView::SekkokuAttackAddPatrolView(const Stronghold& stronghold,
                                                       std::function<void()> chooseExplorer)
    : BaseView(moduleName) {
    loadLayout("SekkokuAttackAddPatrol");
    setText("labelPlace", stronghold.name + "特产");
    // Measured after the text is set, since the name decides where the chance label can begin.
    const Rect place = getWidget("labelPlace").boundingBox();
    Widget& chance = getWidget("labelChance");
    chance.setPosition(place.x + place.width + 8, chance.getPosition().y);
    setHandle("camp", std::move(chooseExplorer));
    getWidget("plus").run(forever(sequence(scaleTo(1, 1.25f), scaleTo(1, 1))));

    std::vector<Value> finds = sumAwards(stronghold.finds.front()).items();
    // Shards move to the front, and the rest comes back as others. Both keep their order.
    const auto others = std::ranges::stable_partition(finds, isShard);
    auto thing = [](const Value& find) { return PropItem::ofAward(find); };
    fillList("partners", std::ranges::subrange(finds.begin(), others.begin()), thing);
    fillList("scroll", others, thing);
}
