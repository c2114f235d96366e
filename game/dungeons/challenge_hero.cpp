/*
 * Lets the player choose one of three difficulties of a hero point and start its fight. choose()
 * stores the choice and unit() turns it into a table row, from which come the awards, the enemy's
 * figure and the team behind btnSeach. The point's row is copied once, whereas the fights left and
 * the difficulties won are looked up anew by showProgress().
 */
#include "game/dungeons/challenge_hero.h"

#include "engine/scene/clip_node.h"
#include "game/common/skeleton_animation.h"
#include "game/data/table_meta_helper.h"
#include "game/dungeons/challenge.h"
#include "game/dungeons/drops.h"
#include "game/dungeons/model_copy.h"
#include "game/items/prop_item.h"
#include "game/lineup/competition_room_battle_pre_view.h"
#include "game/stage/display.h"
#include "game/text/texts.h"

#include <algorithm>

static constexpr int DIFFICULTIES = 3;

void ChallengeHero::show(int point) {
    if (const CopyPoint* found = model<ModelCopy>().getCopyPointDataByCopyPointId(point))
        openOverMask(std::make_shared<ChallengeHero>(*found), {.opacity = 200, .popup = true});
}

ChallengeHero::ChallengeHero(const CopyPoint& shown)
    : BaseView(moduleName, Record{{"id", shown.id}}), point(shown.id), row(shown.row) {
    loadSheet("dungeon0");
    loadLayout("challengeHero");
    setText("npcName", shown.name);
    setText("expendPower", row["power"]);
    for (int i = 1; i <= DIFFICULTIES; i++)
        setHandle("btnDifficult" + std::to_string(i), [this, i] { choose(i); });
    showProgress();
    // Begins at the first difficulty not yet won: 0 won gives 1, 1 gives 2, and 3 would give 4 but
    // is held at 3. This call must run before anything uses unit().
    choose(std::clamp(shown.difficult + 1, 1, DIFFICULTIES));
    listen(Event::COPY_DATA_BACK, [this] { showProgress(); });

    setHandle("back", [this] { close(); });
    setHandle("btnSeach", [this] { CompetitionRoomBattlePreView::showTeam(unit()["npcTeamKey"]); });
    setHandle("btnChallenge", [this] {
        const CopyPoint* now = model<ModelCopy>().getCopyPointDataByCopyPointId(point);
        if (!now || !Challenge::isOpenedByStory(*now)) return;
        model<ModelCopy>().reqChanllgeHeroData(point, chosen, lifetime().guard([this](bool isAccepted) {
            if (isAccepted) close();
        }));
    });
    Challenge::dressButton(*this);
}

// What is left of the day's fights, and which difficulties are open.
void ChallengeHero::showProgress() {
    const CopyPoint* now = model<ModelCopy>().getCopyPointDataByCopyPointId(point);
    if (!now) return;
    setVisible("attempts", now->limits > 0);
    setText("canChanllengeNum", std::to_string(std::max(0, now->fights)) + "/" + std::to_string(now->limits));
    for (int i = 1; i <= DIFFICULTIES; i++) {
        const std::string number = std::to_string(i);
        // With 1 won, the first two are open and the third is locked.
        const bool isOpen = i <= now->difficult + 1;
        setVisible("lock" + number, !isOpen);
        setVisible("won" + number, i <= now->difficult);
        display::setBtnEnabled(getWidget("btnDifficult" + number), isOpen);
    }
}

Value ChallengeHero::unit() const {
    constexpr const char* UNITS[] = {"firstKey", "secondKey", "thirdKey"};
    // chosen must be 1 to 3 here, since 0 would index before the array.
    return TableMetaHelper::getRow(DIC_COPY_HERO_UINT, row[UNITS[chosen - 1]]);
}

void ChallengeHero::choose(int difficulty) {
    // The choice is stored before unit() reads it. A repeated tap changes nothing, and the initial
    // 0 lets the constructor's call go through.
    if (std::exchange(chosen, difficulty) == difficulty) return;
    for (int i = 1; i <= DIFFICULTIES; i++) setVisible("chosen" + std::to_string(i), i == difficulty);
    const Value unit = this->unit();
    fillList("awards", Drops::of(awardSplit(unit["outputs"])).things,
             [](const Value& award) { return PropItem::ofAward(award); });

    const Value team = TableMetaHelper::getRow(DIC_INSTANCE_NPC, unit["npcTeamKey"]);
    // What stands before the first colon is the leader's key: "12:3" would give "12".
    const Value leader = TableMetaHelper::getRow(DIC_BASE_NPC, splitText(team["leader"], ':')[0]);
    setText("leaderName", leader["name"]);
    Widget& place = getWidget("figure");
    // Otherwise the figure of the difficulty chosen before would remain beside the new one.
    place.removeChildren();
    // His head and shoulders fill the frame.
    constexpr float ABOVE = 24;
    const Size room = place.getSize();
    auto* figure = place.add<ClipNode>(room)->add<SkeletonAnimation>(leader);
    figure->setPosition(room.width / 2, room.height - ABOVE);
    figure->setAnimation();
}
