// How fights come out: blow for blow, as the client plays them.
#include "localserver/battle.h"

#include "engine/base/random.h"
#include "game/battle/report.h"
#include "game/data/tables.h"
#include "game/text/texts.h"
#include "localserver/fight_archive.h"
#include "localserver/local_server.h"

#include <algorithm>
#include <cmath>
#include <numeric>

namespace {

// Metal cuts wood, wood breaks earth, earth dams water, water quenches fire, fire melts metal.
bool overcomes(int element, int other) {
    // The index is the element that strikes: 1 metal, 2 wood, 3 water, 4 fire, 5 earth. Entry 0 is
    // padding, and the range check keeps an element outside 1 to 5 from reading past the table.
    static constexpr int BEATEN[] = {0, 2, 5, 4, 1, 3};
    return element >= 1 && element <= 5 && BEATEN[element] == other;
}
// Counts in tenths of a per cent: 25 succeeds on rolls of 1 to 250 out of 1000. At 0 or below it
// fails, from 100 on it succeeds, so callers may add and subtract bonuses without clamping.
// Anything under 0.1 fails as well.
bool chance(double percent) {
    return randomWhole(1, 1000) <= percent * 10;
}

struct Skill {
    explicit Skill(int id) : id(id), row(LocalServer::row(DIC_FIGHT_SKILL, id)) {}
    int id;
    Value row;

    bool heals() const { return row["harmType"] == 2; }
    bool hitsAll() const { return row["isAOE"].isYes(); }
    bool hitsFront() const { return !hitsAll() && row["attEff"] == "2_1"; }
    // It fills the screen, and has room for one target only.
    bool isCloseUp() const { return row["attEff"] == "1_1"; }
    bool hasExtraHits() const { return row.has("comboEx"); }
    // How much of the attack it is worth. The great blows of opponents are given in points, for the highest
    // levels.
    double share(int level, int moreHits) const {
        // A base of 100 with a growth of 5 gives 150 at level 10, which is 1.5 times the attack. A
        // combo of 3 hits with 1 more makes that 6, which combo() divides among its hits again.
        // Above 10000 the value is cut to a thousandth and the hits are left out: 30000 gives 0.3.
        const double value = row["baseValue"].number() + level * row["growthValue"].number();
        // That of a combo is told of each of its extra hits.
        const double hits = isCombo() ? row["comboNum"].number() + moreHits : 1;
        return (value > 10000 ? value / 1000 : value * hits) / 100;
    }
    bool isCombo() const { return row["comboNum"].isYes(); }
};

// A buff of table 24 on somebody, for so many of his turns, with what it takes from him or saves him.
struct Worn {
    Value row;
    // Turns are counted down in act() when the wearer's own turn comes, not by rounds.
    int turns = 1;
    double value = 0;
    int type() const { return row["effectType"].integer(); }
};
// Those that the client shows by their icon only.
constexpr BuffType CALMED = BuffType(101), FED = BuffType(103), ASHAMED = BuffType(104),
                   SHIELDED = BuffType(105);

struct Fighter : Combatant {
    // The number is camp times ten plus position, and reports name a fighter by it. Rage runs from
    // 0 to 100, and damage is what he has done to others so far.
    int number = 0, camp = 0, element = 0;
    double maxHp = 0, rage = 50, damage = 0;
    // Set by strikeWithElement for the rest of the fight; from then on blow() adds a tenth to his
    // blows against the element he overcomes.
    bool hasUsedElement = false;
    std::vector<Worn> buffs;

    bool isDead() const { return hp <= 0; }
    // What the buffs of a type are worth together.
    double worn(BuffType type) const {
        double sum = 0;
        for (const Worn& buff : buffs)
            if (buff.type() == static_cast<int>(type)) sum += buff.value;
        return sum;
    }
    // A buff worth 0 does not count as worn, so one that should keep somebody from acting needs a
    // value above 0 in its row.
    bool wears(BuffType type) const { return worn(type) > 0; }
    bool canAct() const {
        return !wears(BuffType::Xuanyun) && !wears(BuffType::Bingdong) && !wears(BuffType::Shihua);
    }
};

// Nobody sits through more than two minutes: after one everybody strikes ever harder, and behind so many
// seconds nobody strikes any more.
constexpr double LONGEST = 95;

class Course {
public:
    explicit Course(const Fight& fight) : fight(fight) {
        // After these two calls and the sort the vector neither grows nor is reordered. The
        // pointers that standing() hands out depend on that.
        take(fight.left, 1);
        take(fight.right, 2);
        // Who stands in front acts first, and the sides take turns.
        std::ranges::stable_sort(fighters, {},
                                 [](const Fighter& one) { return one.position * 2 + one.camp; });
    }

    FightOutcome run() {
        // The starting values are written down before the first round, because blows change hp and
        // rage in the same fighters.
        Value first = List();
        for (const Fighter& fighter : fighters)
            first.add(Record{{"number", fighter.number},
                             {"camp", fighter.camp},
                             {"baseMemberId", fighter.baseId},
                             {"name", characterRow(fighter.baseId)["name"]},
                             {"maxHp", fighter.maxHp},
                             {"initHp", fighter.hp},
                             {"level", fighter.level},
                             {"position", fighter.position},
                             {"quality", 1},
                             {"power", fighter.rage}});
        Value bouts = List();
        // The end is looked for before each fighter as well as before each round, so a fight can
        // stop in the middle of a round. That round still counts and is reported with the actions
        // it had.
        while (round < fight.rounds && goesOn()) {
            round++;
            actions = List();
            for (Fighter& fighter : fighters)
                if (goesOn()) act(fighter);
            bouts.add(Record{{"boutIndex", round}, {"actions", actions}});
        }
        return outcome(first, bouts);
    }

private:
    void take(const LineUp& team, int camp) {
        // The whole team is gathered first, since the bonds of one member depend on who else is
        // there.
        std::vector<int> members;
        for (const Combatant& one : team.fighters) members.push_back(one.baseId);
        for (const Combatant& one : team.fighters) {
            Fighter fighter{one};
            fighter.camp = camp;
            fighter.number = camp * 10 + one.position;
            fighter.element = characterRow(one.baseId)["category"].integer();
            fighter.rage = std::min(100., 50 + one.power);
            const Bonds bonds = bondsOf(one.baseId, members);
            // Team bonus and bonds are added up before they multiply: 10 and 5 per cent make 1.15,
            // not 1.1 * 1.05.
            fighter.maxHp = std::round(one.hp * (1 + (team.bonus + bonds.life) / 100));
            fighter.attack = one.attack * (1 + (team.bonus + bonds.attack) / 100);
            fighter.defense = one.defense * (1 + (team.bonus + bonds.defense) / 100);
            // A startHp of 0 is somebody who has already fallen: he is listed among the fighters
            // but does not act and is not aimed at. A value above the new maximum is cut down to
            // it.
            fighter.hp = one.startHp < 0 ? fighter.maxHp : std::min(one.startHp, fighter.maxHp);
            fighters.push_back(fighter);
        }
    }

    // The order is that of the sorted fighters, so the lowest position comes first. targetsOf and
    // pursue both build on that.
    std::vector<Fighter*> standing(int camp) {
        std::vector<Fighter*> side;
        for (Fighter& fighter : fighters)
            if (fighter.camp == camp && !fighter.isDead()) side.push_back(&fighter);
        return side;
    }
    bool stands(int camp) { return !standing(camp).empty(); }
    bool goesOn() { return watched < LONGEST && stands(1) && stands(2); }

    // Whom a skill reaches: everybody, the front column that still stands, or whoever is nearest.
    std::vector<Fighter*> targetsOf(const Fighter& fighter, const Skill& skill) {
        // The other camp is 3 minus one's own, so 1 and 2 swap. A healing skill reaches the whole
        // own side, the healer included.
        auto side = standing(skill.heals() ? fighter.camp : 3 - fighter.camp);
        if (side.empty() || skill.heals() || skill.hitsAll()) return side;
        // Positions 1 to 3 are column 0, 4 to 6 column 1, 7 to 9 column 2. The first one standing
        // has the lowest position, so his column is the front; if 1 to 3 have fallen, it is the
        // next one with somebody in it.
        auto column = [](const Fighter* one) { return (one->position - 1) / 3; };
        const int front = column(side[0]);
        std::erase_if(side, [&](const Fighter* one) { return column(one) != front; });
        if (!skill.hitsFront())
            side = {side[static_cast<size_t>(randomWhole(0, static_cast<int>(side.size()) - 1))]};
        return side;
    }

    // Who can heal waits until somebody needs it.
    bool isGreatOfUse(const Fighter& fighter) {
        // Until an ally is below 80 per cent of his life, the healer uses his common skill and
        // keeps his full rage for a later turn.
        constexpr double HURT = 0.8;
        return !Skill(fighter.powerSkill).heals() ||
               std::ranges::any_of(standing(fighter.camp),
                                   [](const Fighter* one) { return one->hp < HURT * one->maxHp; });
    }

    void act(Fighter& fighter) {
        if (fighter.isDead()) return;
        // Ending comes before counting down. A buff of one turn is still worn in the wearer's next
        // turn, drops to 0 there, and is cleared when the turn after that begins. The other way
        // round, a buff that holds somebody for one turn would be gone before it had cost him any.
        Value cleared = endBuffs(fighter);
        const bool isAble = fighter.canAct();
        for (Worn& buff : fighter.buffs) buff.turns--;
        const bool isGreat = fighter.rage >= 100 && fighter.powerSkill > 0 && isGreatOfUse(fighter);
        const Skill skill(isGreat ? fighter.powerSkill : fighter.commonSkill);
        const auto targets = targetsOf(fighter, skill);
        if (!isAble || targets.empty()) {
            // What is over is told all the same.
            if (!cleared.empty())
                actions.add(Record{{"executorId", fighter.number},
                                   {"baseSkillId", skill.id},
                                   {"actionType", 0},
                                   {"clearEffects", cleared}});
            // Who is held back neither gains nor spends rage, and the entry for his cleared buffs
            // takes no watching time.
            return;
        }
        const double share =
            skill.share(isGreat ? fighter.powerLevel : fighter.commonLevel, fighter.moreHits);
        // Rage changes before the blows, so the reports show the new value. Beginning with 50, a
        // fighter makes one common blow, then his great one, and after that two common blows
        // before each further great one, unless he is held back or saves a heal.
        fighter.rage = isGreat ? 0 : std::min(100., fighter.rage + 50);

        Value action =
            Record{{"executorId", fighter.number}, {"baseSkillId", skill.id}, {"actionType", 0},
                   {"skillReports", List()},       {"befallEffects", List()}, {"newlyEffects", List()},
                   {"clearEffects", cleared}};
        // This may already fell the target, so whether he is alive is asked again before a combo
        // is chosen. A dead target then gets no blow and no buff.
        if (!skill.heals() && targets.size() == 1) strikeWithElement(fighter, *targets[0], action);
        const bool isSingle = !skill.heals() && targets.size() == 1 && !targets[0]->isDead();
        const bool isCombo = isSingle && !skill.isCloseUp() && chance(isGreat ? 60 : 25);
        if (isCombo)
            combo(fighter, *targets[0], share, skill, action);
        else
            for (Fighter* target : targets)
                if (!target->isDead()) blow(fighter, *target, share, skill, action);
        // New buffs come after the blows and so do not change the action that brings them. show()
        // has to follow once the action is complete, because it counts the reports, and a pursuit
        // is a separate action behind this one.
        addBuffs(fighter, skill, targets, action);
        show(action, skill);
        if (isCombo && !targets[0]->isDead() && chance(45)) pursue(fighter, *targets[0]);
    }

    // Adds an action, and how long it takes to watch. Only a combo shows its hits one by one.
    void show(const Value& action, const Skill& skill) {
        constexpr double AN_ACTION = 2, A_HIT = 0.5, A_CLOSE_UP = 4, AN_ELEMENT = 2.5;
        actions.add(action);
        // A combo of 4 hits with a strike of the element lasts 2 + 2.5 + 4 * 0.5 = 6.5 seconds.
        // The sum ends the fight at LONGEST and makes blows harder in damageOf, so these lengths
        // affect who wins.
        watched += AN_ACTION + AN_ELEMENT * static_cast<double>(action["befallEffects"].size());
        if (action["actionType"].isYes())
            watched += A_HIT * static_cast<double>(action["skillReports"].size());
        if (skill.isCloseUp()) watched += A_CLOSE_UP;
    }

    // An ally goes on where a combo has ended.
    void pursue(const Fighter& before, Fighter& target) {
        // The first ally in acting order who is able to act goes on, and nobody after him. It
        // costs him no turn, brings him no rage and leaves no buffs, and no further pursuit
        // follows from it.
        for (Fighter* ally : standing(before.camp)) {
            if (ally == &before || !ally->canAct()) continue;
            const Skill skill(ally->commonSkill);
            const bool isCombo = chance(50);
            Value action = Record{{"executorId", ally->number},
                                  {"baseSkillId", skill.id},
                                  {"actionType", isCombo ? 4 : 3},
                                  {"skillReports", List()}};
            if (isCombo)
                combo(*ally, target, 0.6, skill, action);
            else
                blow(*ally, target, 0.6, skill, action);
            show(action, skill);
            return;
        }
    }

    // The first time somebody meets an element that his own overcomes.
    void strikeWithElement(Fighter& fighter, Fighter& target, Value& action) {
        if (fighter.hasUsedElement || !overcomes(fighter.element, target.element)) return;
        fighter.hasUsedElement = true;
        // Four tenths of the plain attack, whatever the target's defence, guard or buffs and
        // however long the fight has lasted.
        const double damage = std::round(fighter.attack * 0.4);
        action["befallEffects"].add(Record{{"targeterId", target.number},
                                           {"effectId", fighter.element},
                                           {"effectTypeId", 1101},
                                           {"effectValue", -damage}});
        suffer(fighter, target, damage);
    }

    void suffer(Fighter& from, Fighter& target, double damage) {
        // The credit has to be taken before the life is: a blow of 100 on somebody with 30 left
        // counts as 30. Further hits on a fallen target therefore add nothing.
        from.damage += std::min(damage, target.hp);
        target.hp = std::max(0., target.hp - damage);
    }

    double damageOf(const Fighter& from, const Fighter& target, double share) const {
        double attack = from.attack * share, defense = target.defense;
        // A fury of 0 switches off both kinds of growth, by rounds and by time. With 15, the third
        // round gives 1.3 times the attack; after 66 watched seconds there is a further factor of
        // 2^((66 - 50) / 8) = 4.
        if (fight.fury > 0) {
            constexpr double CALM = 50, DOUBLED_AFTER = 8;
            attack *= 1 + fight.fury / 100 * (round - 1);
            attack *= std::exp2(std::max(0., watched - CALM) / DOUBLED_AFTER);
        }
        attack *= 1 + (from.worn(FED) - from.worn(ASHAMED)) / 100;
        defense *= 1 + target.worn(SHIELDED) / 100;
        if (overcomes(from.element, target.element)) attack *= 1.1;
        attack *= randomWhole(95, 105) / 100.;
        // Much is spared at most, and never everything.
        constexpr double MOST_SPARED = 75;
        // A guard above 75 counts as 75, so a quarter of the damage gets through at least.
        const double torn = 1 + target.worn(BuffType::Baoyi) / 100,
                     more = (1 + from.harm / 100) * (1 - std::min(MOST_SPARED, target.guard) / 100);
        // An attack equal to the defence does half its value: 100 against 100 gives 50. Attack
        // counts more than in proportion, since 150 against 100 gives 90. Whatever is spared, 1
        // point remains.
        return std::max(1., std::round(attack * attack / (attack + defense) * torn * more));
    }

    void report(Value& action, int hit, const Fighter& by, const Fighter& target, double value, int type,
                double extra = 0, const Value& elements = {}) {
        Value reports = action["skillReports"];
        // The sequence starts at 1 within the action. The hit is 0 for a single blow and counts
        // from 1 in a combo. Callers pass damage as a negative value and healing as a positive
        // one.
        reports.add(Record{{"sequence", reports.size() + 1},
                           {"continued", hit},
                           {"targeterId", target.number},
                           {"effectValue", value},
                           {"power", by.rage},
                           {"extraValue", extra},
                           {"effectType", type},
                           {"fiveValue", elements}});
    }

    void blow(Fighter& from, Fighter& target, double share, const Skill& skill, Value& action) {
        constexpr int COMMON = 0, DODGE = 1, CRIT = 2;
        if (skill.heals()) {
            // Healing goes by the healer's attack alone, without defence, fury or the spread of
            // luck that blows have. Life stops at the maximum, but the report tells the full
            // amount: 200 healed at 950 of 1000 is told as 200.
            const double luck = chance(from.toHealWell) ? 1.5 : 1,
                         healing = std::round(from.attack * share * luck * (1 + from.healing / 100));
            target.hp = std::min(target.maxHp, target.hp + healing);
            return report(action, 0, from, target, healing, COMMON);
        }
        const double aim = from.accuracy + 1, luck = from.crit + 1;
        if (chance(30 * target.hedge / (target.hedge + aim) + target.toDodge - from.toHit))
            return report(action, 0, from, target, 0, DODGE);
        // A crit of 99 against no tenacity gives 50 * 100 / 200 = 25 per cent, before toCrit and
        // toResist.
        const bool isCrit =
            chance(50 * luck / (luck + target.tenacity + 100) + from.toCrit - target.toResist);
        // A critical hit raises the share and not the finished damage, so with defence in play it
        // brings more than half again as much: 90 instead of 50 for an attack and a defence of
        // 100.
        const double damage = calmed(target, damageOf(from, target, share * (isCrit ? 1.5 : 1)));
        const bool isStrong = from.hasUsedElement && overcomes(from.element, target.element);
        const Added added = addedTo(target, from.element, isStrong ? std::round(damage * 0.1) : 0);
        // Life loses both parts, while the report tells them apart: the blow in effectValue, the
        // rest in the elements. Neither value includes the other.
        suffer(from, target, damage + added.sum);
        report(action, 0, from, target, -damage, isCrit ? CRIT : COMMON, 0, added.elements);
    }

    // Who hears music takes a blow more lightly.
    static double calmed(const Fighter& target, double damage) {
        return std::max(1., damage - target.worn(CALMED));
    }

    // What comes on top of a blow stands by itself, by its element: that of who strikes, and a fire that
    // burns already.
    struct Added {
        double sum = 0;
        Value elements;
    };
    static Added addedTo(const Fighter& target, int element, double damage) {
        constexpr int FIRE = 4;
        const double burn = target.worn(BuffType::Zhuoshao);
        // With nothing to add, the elements stay unset instead of becoming a list of zeros.
        if (damage + burn == 0) return {};
        Added added{damage + burn, List()};
        // Five places in the order of the elements, as losses. A striker of element 2 with 30 on
        // top, and a fire of 50, give 0, -30, 0, -50, 0; for a striker of fire both land in the
        // fourth place.
        for (int i = 1; i <= 5; i++)
            added.elements.add(0 - (i == element ? damage : 0) - (i == FIRE ? burn : 0));
        return added;
    }

    void combo(Fighter& from, Fighter& target, double share, const Skill& skill, Value& action) {
        // Unlike blow(), a combo is neither dodged nor critical. Its hits are rolled here,
        // whatever number the skill's own row gives.
        const int usual = randomWhole(2, 5), hits = usual + from.moreHits;
        // Further hits come on top, unless the skill has counted them already.
        const double each = share * 1.2 / (skill.isCombo() ? hits : usual);
        if (action["actionType"] == 0) action.set("actionType", 2);
        double left = target.hp;
        // Also whom the first one fells is struck twice.
        for (int i = 1; i <= hits && (i <= 2 || !target.isDead()); i++) {
            double damage = damageOf(from, target, each);
            Added added;
            if (i == 1) {
                // Calming and burning count once in a combo, at its first hit; otherwise they
                // would weigh more the more hits there are. Element 0 matches no place in the
                // list, so just the fire is told.
                damage = calmed(target, damage);
                added = addedTo(target, 0, 0);
            }
            // An extra hit that bursts later needs somebody who is still there.
            const double extra = std::round(std::round(damage * 0.22) * (1 + from.leftBehind / 100));
            left -= damage + added.sum;
            const bool hasExtra = skill.hasExtraHits() && i == hits && left > extra;
            suffer(from, target, damage + added.sum + (hasExtra ? extra : 0));
            report(action, i, from, target, -damage, 0, hasExtra ? -extra : 0, added.elements);
        }
    }

    // What a buff is worth: turns, per cent, or points of life, which go by the attack.
    static double valueOf(const Value& buff, const Fighter& from) {
        const Value value = buff["initValue"], type = buff["effectType"];
        const bool isPoints =
            type == static_cast<int>(CALMED) || type == static_cast<int>(BuffType::Zhuoshao);
        // A buff of 30 from somebody with an attack of 500 is worth 150 points. The amount is
        // fixed when the buff is put on and goes by who gave it, not by who wears it.
        return isPoints ? std::round(from.attack * value.number() / 100) : value.number();
    }

    void addBuffs(const Fighter& from, const Skill& skill, const std::vector<Fighter*>& targets,
                  Value& action) {
        for (const Value::Entry& entry : LocalServer::table(DIC_FIGHT_SKILL_BUFF).fields()) {
            const Value& row = entry.value;
            // That of no skill comes by a talent.
            const bool isTalent = row["skillId"] == 0 && !skill.heals();
            if (!isTalent && !(row["skillId"] == skill.id)) continue;
            // Both chances are in ten-thousandths, so 2500 divided by 100 is 25 per cent. Each
            // target rolls for himself.
            const double probability = isTalent ? from.toBreakArmour : row["probability"].number();
            for (Fighter* target : targets) {
                if (target->isDead() || !chance(probability / 100)) continue;
                constexpr int AT_THE_HIT = 2;
                const double value = valueOf(row, from);
                // The same buff is renewed with fresh turns and value, not stacked. Buffs with
                // different ids but one type stay side by side, and worn() adds them up.
                std::erase_if(target->buffs, [&](const Worn& known) { return known.row["id"] == row["id"]; });
                target->buffs.push_back({row, row["count"].integer(), value});
                action["newlyEffects"].add(Record{{"targeterId", target->number},
                                                  {"effectId", row["id"]},
                                                  {"effectTypeId", row["effectType"]},
                                                  {"sequence", AT_THE_HIT},
                                                  {"effectValue", value}});
            }
        }
    }

    // What is over for somebody as his turn comes.
    Value endBuffs(Fighter& fighter) {
        Value cleared = List();
        // erase_if asks once about each buff, so each one that ends is told once.
        std::erase_if(fighter.buffs, [&](const Worn& buff) {
            if (buff.turns > 0) return false;
            cleared.add(Record{{"targeterId", fighter.number},
                               {"effectId", buff.row["id"]},
                               {"effectTypeId", buff.row["effectType"]}});
            return true;
        });
        return cleared;
    }

    FightOutcome outcome(const Value& first, const Value& bouts) {
        FightOutcome outcome;
        // Victory means that nobody on the right stands. If the rounds or the time run out first,
        // the left side has lost, however little the others have left.
        outcome.isWon = !stands(2);
        outcome.rounds = round;
        for (const Fighter& fighter : fighters)
            (fighter.camp == 1 ? outcome.left : outcome.right)
                .push_back({fighter.baseId, fighter.position, fighter.hp, fighter.maxHp, fighter.damage});
        const auto fallen =
            std::ranges::count_if(outcome.left, [](const Survivor& one) { return one.hp <= 0; });
        // One fallen gives 2 stars, two or more give 1, and a defeat keeps the 0. The survivors
        // have to be listed before this and before damage(), which both read that list.
        if (outcome.isWon) outcome.stars = std::max(1, 3 - static_cast<int>(fallen));
        auto officer = [](const LineUp& team) {
            return Record{{"npc", team.isNpc ? 1 : 0}, {"avatar", team.avatar}, {"name", team.name}};
        };
        outcome.report = Record{{"message", 1},
                                {"endType", outcome.isWon ? 1 : 0},
                                {"fighters", first},
                                {"boutReports", bouts},
                                {"harmTotals", outcome.damage()},
                                {"fightCause", fight.cause},
                                {"something", outcome.isWon ? fight.award : ""},
                                {"start", outcome.stars},
                                {"officers", List{officer(fight.left), officer(fight.right)}}};
        return outcome;
    }

    // A reference, so the fight has to outlive the course; fightOut runs the course and drops it
    // while its caller still holds the fight.
    const Fight& fight;
    std::vector<Fighter> fighters;
    int round = 0;
    // About so many seconds of it have been seen.
    double watched = 0;
    // Of this round.
    Value actions;
};

} // namespace

// The left side's damage alone, with that of its fallen included.
double FightOutcome::damage() const {
    return std::accumulate(left.begin(), left.end(), 0.,
                           [](double sum, const Survivor& one) { return sum + one.damage; });
}

FightOutcome fightOut(const Fight& fight) {
    FightOutcome outcome = Course(fight).run();
    // A fight that is not kept leaves the id empty, though its report is there to be played.
    if (fight.isKept) outcome.reportId = keepReport(outcome.report);
    return outcome;
}
