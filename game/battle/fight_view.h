#pragma once

#include "engine/widgets/layout.h"
#include "game/battle/fight_embattle_role.h"
#include "game/battle/model_fight.h"
#include "game/battle/script.h"
#include "game/stage/base_view.h"

#include <map>

class Bar;
class Battlefield;
class FightBuffItem;
class FightProgressBar;
class Text;
struct MovingNumber;

// The screen of a battle: the field, and around it the bars, the formations, buffs, speed and skip. It is as
// wide as the screen and 720 high, and its lower left corner is the screen's.
class FightView : public BaseView {
public:
    static constexpr const char* moduleName = "game.views.fight.FightView";
    explicit FightView(Value config = {});

    // --- What the driver of the battle uses

    // Opens the door to the battle, and calls back when the first blow may fall.
    void initFightInfo(std::function<void()> ready);
    // Plays one action on the field. It ends once, whatever happens in it.
    Script play(const FightAction& action);
    // It is over: speed and skip do nothing any more, also under a finger that lies on them already.
    void end() { isOver = true; }
    // The same before its end: stops everything that moves, and nothing starts anew.
    void onFightEndWithoutResultShow();
    // The player has skipped the rest.
    std::function<void()> onSkip;

    // --- What the field uses

    // Books one hit: in the fighter's record, in every bar, and in the number that rises over the target's
    // figure. Without a figure there is no number. In a group that is hit at once it stands lower, beside the
    // numbers that `group` gathers.
    void calculateSingleHP(const Hit& hit, Node* figure, std::vector<MovingNumber>* group = nullptr);
    // Shows whose blow it is: the bottom bars count the hit points of these fighters from now on.
    void setOnStage(std::vector<const Fighter*> fighters);
    // Shows a fighter's rage in the bar of his side, and in his formation. Its end is marked when there is
    // more than the least.
    void showEnergy(const Fighter& fighter, double least = 0);
    // Takes over the rage that the acting fighter has after this action, and shows it.
    void updateFighterMP();
    // A group leaves no room for the bar of its side.
    void setEnergyVisible(Camp camp, bool on);
    // Shows his buffs at the edge of that side: at his entrance (step 1), or when a blow falls (step 2).
    void refreshBuffs(const Fighter& fighter, Camp camp, int step);
    // Plays the healing of a fighter in his formation, with that amount.
    void showHealing(const Fighter& fighter, double amount);
    // A pursuit has the screen for itself.
    void setInterfaceVisible(bool on);
    // It grows dark with the field.
    void setInterfaceDark(bool on, double seconds);
    // Slows the battle down by that factor, on top of the speed that the player has chosen.
    void setSlowMotion(float factor = 1);

protected:
    void onEnter() override;
    void onCleanup() override;

private:
    // What stands twice around the field.
    struct Side {
        FightProgressBar* total;
        Widget* formation;
        // Of those on stage.
        Bar *hp, *mp;
        Text* hpLabel;
        Widget* mpFlag;
        std::vector<FightBuffItem*> buffs;
    };
    Side makeSide(Camp camp);
    static void showHead(Widget& frame, const std::string& icon, bool looksRight);
    void initEmbattle();
    void updateEmbattle(const FightAction& action);
    void updateRoundInfo();
    void updateDailyChallengeInfo();
    void refreshStage();

    void initSkip();
    void skip();
    void changeSpeed();

    ModelFight& fight = model<ModelFight>();
    Battlefield* field;
    Node* layerAnim;
    ByCamp<Side> sides;
    std::map<const Fighter*, FightEmbattleRole*> rolesInEmbattle;
    std::map<const Fighter*, Weak<Node>> lastNumbers;
    std::vector<const Fighter*> onStage;
    ActionHandle darkening;
    bool isTicketSkip = false, isOver = false;
    std::string fightMusicName, musicBefore;
};
