/*
 * Lets the player choose how long an explorer stays away, and sends him. The constructor wires the
 * buttons, but show has to follow, as it brings the explorer and the first choice. Options and the
 * rule view both lead to select, which keeps the choice in selected and redraws the marks, price
 * and finds from it. start asks its questions and then sends the request.
 */
#include "game/raid/exploring/sekkoku_attack_patrol_pattern_view.h"

#include "engine/widgets/check_box.h"
#include "engine/widgets/list_view.h"
#include "game/items/prop_item.h"
#include "game/partners/model_role.h"
#include "game/raid/exploring/sekkoku_attack_patrol_rule_view.h"
#include "game/raid/line_up/sekkoku_attack_garrison_card.h"
#include "game/raid/model_sekkoku_attack.h"
#include "game/raid/page_buttons.h"
#include "game/raid/questions.h"
#include "game/text/texts.h"

SekkokuAttackPatrolPatternView::SekkokuAttackPatrolPatternView(const Stronghold& stronghold,
                                                               std::function<void()> chooseAnother)
    : BaseView(moduleName), stronghold(stronghold) {
    loadLayout("SekkokuAttackPatrolPattern");
    Widget& place = getWidget("card");
    card = place.add<SekkokuAttackGarrisonCard>();
    card->setPosition(place.getSize().width / 2, 0);
    setHandle("card", std::move(chooseAnother));
    for (const Patrol& patrol : RaidTables::getCapturePatrolTypeDisList()) {
        const std::string number = std::to_string(patrol.id);
        setText("labelHours" + number, "探索" + std::to_string(patrol.getHours()) + "小时");
        PatrolRule::show(*this, "labelVip" + number, patrol);
        // The handler holds a reference to the table's entry, so that list has to outlive the
        // view.
        setHandle("option" + number, [this, &patrol] {
            // A tap on the option already chosen does nothing; selecting it again would fill the
            // list anew and scroll it back.
            if (PatrolRule::isOpen(patrol) && patrol.id != selected.id) select(patrol);
        });
    }
    setHandle("btnSelect", [this] {
        SekkokuAttackPatrolRuleView::show(lifetime().guard([this](const Patrol& patrol) { select(patrol); }));
    });
    setHandle("btnStart", [this] { start(); });
}

void SekkokuAttackPatrolPatternView::show(int64_t explorer) {
    // Set before select, because showFinds looks the explorer up by it.
    heroKey = explorer;
    card->show(heroKey);
    select(RaidTables::getCapturePatrolTypeDisList().front());
}

void SekkokuAttackPatrolPatternView::select(const Patrol& patrol) {
    selected = patrol;
    // Goes through all the boxes, so the one chosen before loses its mark.
    for (const Patrol& other : RaidTables::getCapturePatrolTypeDisList())
        getWidget<CheckBox>("checkBox_" + std::to_string(other.id)).setChecked(other.id == patrol.id);
    setText("imgShow", patrol.name);
    const Price price = stronghold.hourly * patrol.getHours();
    setPicture("iconPrice", price.getIcon());
    setText("labelPrice", price.amount);
    showFinds();
}

// His own shards come first. There are more of them the longer he is away.
void SekkokuAttackPatrolPatternView::showFinds() {
    static constexpr std::array SHARDS{"x1", "x(1~2)", "x(2~3)"};
    static constexpr int FIRST_SHARD = 5000;
    // Patrol ids start at 1 and the lists at 0: patrol 2 takes the second finds and "x(1~2)". An
    // id beyond the lists would make at() throw.
    const auto kind = static_cast<size_t>(selected.id - 1);
    std::vector<Value> finds = sumAwards(stronghold.finds.at(kind)).items();
    // A fourth word says how many of them he may find.
    if (const Partner* explorer = model<ModelRole>().getCharacter(heroKey))
        finds.insert(finds.begin(), List{"2", FIRST_SHARD + explorer->fatherid, 1, SHARDS.at(kind)});
    fillList("scroll", finds, [](const Value& find) {
        auto thing = PropItem::ofAward(find);
        if (find.size() > 3) {
            thing->setNumString(find[3].text());
            thing->loadEffect(thing->config["quality"].integer());
        }
        return thing;
    }).scrollTo(0);
    showPageButtons(*this, "scroll");
}

void SekkokuAttackPatrolPatternView::start() {
    // Hours and explorer are copied when the button is pressed, so the request fits what was asked
    // even if the choice changes while a question is open.
    auto go = lifetime().guard([this, hours = selected.getHours(), explorer = heroKey] {
        model<ModelSekkokuAttack>().explore_REQ(stronghold.id, hours, explorer, untilAnswered("btnStart"));
    });
    // The questions are nested: go is passed on to the second one, so it can't run before that has
    // been put.
    askToLeaveOpen(model<ModelSekkokuAttack>().getLostByExploring(heroKey),
                   lifetime().guard([this, go, patrol = selected] {
                       askToExplore(patrol.name, patrol.getHours(), stronghold.hourly, go);
                   }));
}
