/*
 * Fills the cell of one boss from his table row: the picture for the kind of challenge, the thing
 * to win with its range of counts, his name and his moving figure. A reward is a text of three
 * parts split at the colon: type, key and count. The figure starts out moving, and the owner of
 * the cell pauses or resumes it.
 */
#include "game/trials/daily/dailychallenger_item.h"

#include "game/data/table_meta_helper.h"
#include "game/items/model_award_type.h"
#include "game/items/prop_item.h"
#include "game/text/texts.h"

#include <algorithm>

static constexpr float FIGURE = 0.62f, THING = 0.6f;

// What kind of challenge it is, by what it brings.
static std::string wordFor(const Value& reward) {
    constexpr int RESOURCE = 1, ITEM = 2;
    static constexpr struct {
        int type, first, last;
        const char* word;
    } WORDS[] = {{RESOURCE, 2, 2, "jinbi"},
                 {ITEM, 7000, 7003, "jingyandan"},
                 {ITEM, 7102, 7102, "jinjiedan"},
                 {RESOURCE, 14, 14, "zhenqi"}};
    // Type and key must both fit, bounds included: 2:7002:5 finds jingyandan, while 2:7004:5 finds
    // nothing, and then the layout's own picture stays.
    for (auto& [type, first, last, word] : WORDS)
        if (reward[0] == type && reward[1].number() >= first && reward[1].number() <= last)
            return std::string("#daily_challenger/richang_zi_") + word + "tiaozhan.png";
    return "";
}

DailychallengerItem::DailychallengerItem(const Value& boss)
    : Cell("daily_challengerItem", {}), id(boss["id"].integer()) {
    setSize(getLayout().getSize());
    const Value reward = splitText(boss["something"], ':');
    if (const std::string word = wordFor(reward); !word.empty()) setPicture("typeImg", word);

    auto thing = std::make_shared<PropItem>(ModelAwardType::getAward(reward[0], reward[1]));
    thing->setScale(THING);
    getWidget("layer").addChild(std::move(thing));
    double most = 0;
    // The upper end adds the largest extra of the boss's prize bands: a base of 1000 with bands of
    // 200 and 500 shows 1000-1500. Without bands both ends are equal.
    for (const Value& band : TableMetaHelper::filterRows(DIC_DAILY_CHANGE_PRIZE, id, "bossKey").items())
        most = std::max(most, splitText(band["something"], ':')[2].number());
    setText("Lable_num",
            numberToString(reward[2].number()) + "-" + numberToString(reward[2].number() + most));

    // The name and figure aren't in the boss's row: it names a team, and the first part of the
    // team's leader is the key of the NPC.
    const Value team = TableMetaHelper::getRow(DIC_INSTANCE_NPC, boss["npcTeamKey"]),
                leader = TableMetaHelper::getRow(DIC_BASE_NPC, splitText(team["leader"], ':')[0]);
    setText("labelName", leader["name"]);
    Widget& place = getWidget("bossNode");
    figure = place.add<SkeletonAnimation>(leader, true);
    figure->setScale(FIGURE);
    figure->setPosition(place.getSize().width / 2, place.getSize().height);
    figure->setAnimation();
}

void DailychallengerItem::showFace() {
    figure->animation->resume();
}

void DailychallengerItem::hideFace() {
    figure->animation->pause();
}
