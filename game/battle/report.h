#pragma once

#include "engine/base/value.h"

#include <optional>
#include <string>
#include <vector>

// A battle as the server has fought it, as plain structs. The client decides nothing: it plays what stands
// here. How this folder is cut:
//
// clang-format off
//   fights.h             what other rooms take: how a battle is asked for, and what a room shows at its end
//   report.h             the report, read once from the push
//   model_fight.h        the state while it is played: whose blow it is, buffs, sums of hit points
//   fight_controller.h   a battle's way from the push through loading and playing to the result and back
//   fight_view.h         the screen around the field: bars, formations, numbers, buffs, speed and skip
//   motion/              the field: figures, blows, combos, pursuits, maps. Battlefield::play() shows one action
//   script.h             in what the field's actions are written: steps from top to bottom
//   tuning.h             every time, distance and speed
// clang-format on

// The player's side is the left one.
enum class Camp { Left, Right };
constexpr Camp opposite(Camp camp) {
    return camp == Camp::Left ? Camp::Right : Camp::Left;
}
// One thing for each side.
template <class T>
struct ByCamp {
    T left{}, right{};
    T& operator[](Camp camp) { return camp == Camp::Left ? left : right; }
    const T& operator[](Camp camp) const { return camp == Camp::Left ? left : right; }
};

// What a buff does, as the server numbers it: stuns, tears clothes, freezes, petrifies, burns.
enum class BuffType { None = 0, Xuanyun = 201, Baoyi = 203, Bingdong = 204, Shihua = 205, Zhuoshao = 206 };

struct Fighter {
    // By which the report names him.
    int64_t number = 0;
    Camp camp = Camp::Left;
    // 1 to 9; 1 to 3 are the front column.
    int position = 0;
    int baseMemberId = 0;
    std::string name;
    // Hit points and rage of the moment; they change while the battle is played.
    double maxHp = 0, initHp = 0, power = 0;
    // What a combo has last done to him; torn clothes stay torn.
    BuffType effectType = BuffType::None;
    // His row among the partners or the NPCs, and what of it the battle shows.
    Value character;
    std::string anim, icon;
    // The element, 1 to 5: metal, wood, water, fire, earth. 0 is none.
    int category = 0;

    bool isDead() const { return initHp <= 0; }
    // The effect that is the sign of his element; "" for none.
    std::string getSign() const;
};

// How a skill is staged, from its row.
struct Skill {
    int id = 0;
    // An ultimate fills the screen with a close-up, or begins with a flash.
    enum class Style { Plain, CloseUp, Flash } style = Style::Plain;
    // A group is hit in several waves; a single target by a combo, into which the report is turned.
    bool inWaves = false;
    bool heals = false;
    // The names of its effects and sounds; "" for none.
    std::string hitEff, hitEffSound, explosionEff, textImg;
    // What a combo's extra hits look like: an orb and its burst, or one finishing movement.
    std::string comboEx, comboExEffect, comboExEffectSound;
    bool comboFinishes = false;
};
Skill readSkill(int id);

// What one blow does to one fighter.
struct Hit {
    Fighter* target = nullptr;
    // Below 0 is damage.
    double effectValue = 0;
    enum class Kind { Common, Dodge, Crit } effectType = Kind::Common;
    // A further value that follows a combo's last hit; 0 for none.
    double extraValue = 0;
    // What each element adds, from metal to earth.
    std::vector<double> fiveValue;

    // The hit with what the elements add.
    double total() const;
};

// Cuts a hit into so many whose values add up to it. The elements count once, with the first; a dodge stays
// whole.
std::vector<Hit> split(const Hit& hit, int parts);
// So many whole numbers, each around its share, that add up to the total.
std::vector<double> randomFromTotal(int count, double total);

// Something that lies on a fighter for a while.
struct Buff {
    Fighter* target = nullptr;
    int effectId = 0;
    BuffType effectTypeId = BuffType::None;
    // 1 shows from his entrance on, 2 from the hit on.
    int sequence = 0;
    // The number in its description.
    Value effectValue;
};

// One turn of one fighter.
struct FightAction {
    // A pursuit goes on where the last action stopped: its target is still on stage.
    enum class Type { Normal = 0, Combo = 2, Pursuit = 3, PursuitCombo = 4 } actionType = Type::Normal;
    // Always somebody of the report, as are all targets: what names nobody is left out.
    Fighter* executor = nullptr;
    Skill skill;
    // One for each target, or, in a combo, for each hit.
    std::vector<Hit> skillReports;
    // The blow of his element, which comes first.
    std::optional<Hit> elementHit;
    std::vector<Buff> newlyEffects, clearEffects;
    // The executor's rage afterwards, if the report says.
    std::optional<double> power;
    // How many hits the combo counter shows already when this begins.
    int comboMaxLast = 0;

    bool isPursuit() const { return actionType == Type::Pursuit || actionType == Type::PursuitCombo; }
    bool isCombo() const { return actionType == Type::Combo || actionType == Type::PursuitCombo; }
    bool showsNothing() const { return skillReports.empty() && !elementHit; }
};

struct Bout {
    int boutIndex = 0;
    std::vector<FightAction> actions;
};

// Who leads a side: the name and the portrait in the top bar, "" for none.
struct Officer {
    std::string name, icon;
};

struct FightReport {
    FightReport() = default;
    // Takes the record of the push. Reading it draws anew how a single energy blow becomes a combo.
    explicit FightReport(const Value& push);
    // Actions point at the fighters.
    FightReport(const FightReport&) = delete;
    FightReport(FightReport&&) = default;
    FightReport& operator=(FightReport&&) = default;

    // FIGHT_REASON_…, or -1.
    int fightCause = -1;
    // 1 is won; what 0 and 2 mean depends on the cause.
    int endType = 0;
    int start = 0;
    // An award text.
    Value something;
    // All damage that was done, for the result of those who count it.
    Value harmTotals;
    std::string reportId;
    // What the room gave by which it knows its battle again; nothing when nobody asked for it.
    Value asker;
    ByCamp<Officer> officers;
    // By position.
    std::vector<Fighter> fighters;
    std::vector<Bout> boutReports;

    bool isWon() const { return endType == 1; }
    Fighter* getFighterByNumber(int64_t number);
};
