// The snow valley: what a role holds there, who defends it and who explores from there, and what happens
// meanwhile, also when nobody plays. An enemy who meets no defender takes a stronghold back.
#include "localserver/raid.h"

#include "game/battle/fights.h"
#include "game/data/tables.h"
#include "game/raid/capture.h"
#include "game/raid/raid_partners.h"
#include "game/text/texts.h"
#include "localserver/battle.h"
#include "localserver/chance.h"

#include <algorithm>

// What is answered when it had been done before: then the record says how things stand.
static constexpr int ALREADY = 2;
// Each of these is thrown as a Refusal, which ends the request at that point, so the checks stand
// before any step that pays or changes the record.
static constexpr int NOBODY_ATTACKS = 122001, WAY_LOST = 122002, EXPLORES_ELSEWHERE = 122004,
                     STILL_OUT = 122005, CLAIMED = 122006, VIP_TOO_LOW = 120007, TEAM_TOO_WEAK = 123008;
// The same number as EXPLORED. The two can't be confused in the record, because only the answer to
// a lost attack carries LOST and that capture is never stored.
static constexpr int LOST = 3;
static constexpr int STORIES_OF_A_KIND = 30;
// Moments in the record are in milliseconds, while role.later is given seconds. That is why the
// same minutes are multiplied by MINUTE in one place and by 60 in another.
static constexpr double MINUTE = 60000, HOUR = 60 * MINUTE;
// The defence's income grows for so long.
static constexpr double CYCLE = 12 * HOUR;

// This is the list within the role's record and no copy of it: adding to it or erasing from it, as
// attack and attacked do, changes what the role holds.
static Value capturesOf(Role& role) {
    return role.own("22.0")["captures"];
}

// A capture has two keys: fatherKey is the stronghold's id in the table, captureKey is drawn anew
// for each conquest. This one searches by the first, the timers search by the second.
Value held(Role& role, const Value& stronghold) {
    return capturesOf(role).find("fatherKey", stronghold);
}

// An unknown stronghold ends in a Refusal here, so callers can read the row's fields without
// checking it.
static Value rowOf(const Value& stronghold) {
    const Value row = LocalServer::row(DIC_SEKKOKUATTACK_STRONGHOLD, stronghold);
    if (row.isNothing()) throw Refusal{WRONG};
    return row;
}

// The enemy can't get to a stronghold when the role holds all behind it.
static bool isSafe(Role& role, const Value& stronghold) {
    // Without this flag a stronghold with nothing behind it would count as safe, since the loop
    // finds no gap there. If two strongholds name this one as their beforeKey, both must be held;
    // with one of them it can still be attacked.
    bool hasNext = false;
    for (const Value::Entry& row : LocalServer::table(DIC_SEKKOKUATTACK_STRONGHOLD).fields())
        if (row.value["beforeKey"] == stronghold) {
            hasNext = true;
            if (held(role, row.key).isNothing()) return false;
        }
    return hasNext;
}

// --- Who stands where

static RaidPartners teamOf(Role& role) {
    // What this returns is parsed from the record and apart from it. Changes to the team last only
    // when keep writes them back, and whoever calls it again before that gets the old state.
    return RaidPartners::read(role.own("22.0")["peoples"]);
}

static void keep(Role& role, const RaidPartners& team) {
    role.own("22.0").set("peoples", team.write());
}

// Whoever holds nothing attacks with his line-up.
static void gather(Role& role) {
    // Runs at each request for the valley. As long as the role has no captures, the places are
    // taken afresh from the positions in the line-up; afterwards the attack place that a partner
    // already has is passed on again, so that a later change of the line-up doesn't overwrite it.
    RaidPartners team = teamOf(role);
    const bool isNew = capturesOf(role).empty();
    for (const Value& partner : role.own("2.4")["partners"].items()) {
        const double id = partner["id"].number();
        team.place(id, isNew ? partner["position"].integer() : team.get(id).attackPlace, RaidTeam::Attack, 0);
    }
    keep(role, team);
}

// The request doesn't say whether the partner shall attack or defend. That follows from the
// stronghold: at one the role holds he defends, at any other he attacks.
static Value move(Role& role, const Value& fields) {
    RaidPartners team = teamOf(role);
    const Value partner = role.partner(fields["peopleKey"]), stronghold = rowOf(fields["baseKey"])["id"];
    if (partner.isNothing()) throw Refusal{WRONG};
    // An explorer stays bound until the timer calls back, which puts him among the defenders.
    // Moving him earlier would leave a capture whose heroKey names somebody standing elsewhere.
    if (team.get(partner["id"].number()).isExploring()) throw Refusal{EXPLORES_ELSEWHERE};
    team.place(partner["id"].number(), fields["position"].integer(),
               held(role, stronghold).isNothing() ? RaidTeam::Attack : RaidTeam::Defense,
               stronghold.integer());
    keep(role, team);
    return Record();
}

// --- What happens there

// What the client hears of a stronghold: how long it is until the next income.
static Value told(LocalServer& server, Role& role, const Value& capture) {
    // The answer gets waiting times and another captureKey, which must not reach the record: the
    // timers look for the key that is stored there.
    Value answer = capture.copy();
    // The record holds moments, the client gets the milliseconds left. A moment that has passed,
    // or the 0 that awaitFind leaves when nothing more will be found, gives 0.
    auto wait = [&](const char* moment) { return std::max(0., capture[moment].number() - server.now()); };
    // The client gets a key that also tells the owner: role 7 and stronghold 3 give 703. help
    // takes it apart again.
    answer.set("captureKey", strongholdNumber(role["id"], capture["fatherKey"]));
    answer.set("lastExploreTime", wait("findsAt"));
    // The timer of a safe stronghold runs on, but the client hears 0, as no enemy will get there.
    answer.set("lastAttackTime", isSafe(role, capture["fatherKey"]) ? 0 : wait("attackedAt"));
    return answer;
}

Value strongholdsOf(LocalServer& server, Role& role) {
    const RaidPartners team = teamOf(role);
    Value captures = List();
    for (const Value& capture : capturesOf(role).items()) {
        Value defenders = List(), answer = told(server, role, capture);
        for (const RaidPartner& defender : team.getCaptureDefendersByBaseid(capture["fatherKey"].integer())) {
            const Value partner = role.partner(defender.heroKey);
            defenders.add(Record{{"baseKey", partner["fatherid"]}, {"quality", partner["quality"]}});
        }
        // The trouble is set to 0 in the answer alone. The record keeps it, so it shows again as
        // soon as somebody explores or defends there.
        const Value explorer = role.partner(capture["heroKey"]);
        // Where nobody is, nobody is in trouble.
        if (capture["negative"] == ROBBED ? explorer.isNothing() : defenders.empty())
            answer.set("negative", 0);
        answer.merge(Record{{"formations", defenders},
                            {"exploreKey", explorer["fatherid"].integer()},
                            {"exploreQuality", explorer["quality"].integer()}});
        captures.add(answer);
    }
    return captures;
}

// The income is stored as eventType, by which incomeOf and forget later tell the two kinds apart.
// The award remains a text until claim or savedFrom adds it up.
Value valleyNote(LocalServer& server, int income, const std::string& award) {
    return Record{{"eventType", income},
                  {"eventKey", randomWhole(1, STORIES_OF_A_KIND)},
                  {"noteTime", server.now()},
                  {"something", award},
                  {"extras", ""}};
}

// Now and then somebody spoils what the partners do there. It costs nothing, and friends are glad to help.
static void disturb(Value capture, int trouble) {
    // A trouble that is there already stays, whichever kind it is, so a stronghold has one at a
    // time. Otherwise the chance is one in four at each call.
    constexpr int ONE_OF = 4;
    if (!capture["negative"].isYes() && randomWhole(1, ONE_OF) == 1) capture.set("negative", trouble);
}

// Sets the moment that the client is told and the timer that acts on it; both must come from the
// same attackCycle. With 90 minutes the moment lies 5400000 ms ahead and the timer gets 5400
// seconds. attacked calls this again, so one call keeps the enemy coming until the stronghold is
// lost.
static void awaitEnemy(LocalServer& server, Role& role, Value capture) {
    const double minutes = rowOf(capture["fatherKey"])["attackCycle"].number();
    capture.set("attackedAt", server.now() + minutes * MINUTE);
    // The timer carries the key of this conquest and not the stronghold's. If the stronghold is
    // lost and taken again, an old timer finds no capture and ends, instead of running beside the
    // new one.
    role.later(minutes * 60, "valleyAttacked", capture["captureKey"]);
}

// Counts from occupyTime, which is the conquest at first and later the last time the defence's
// income was claimed.
static bool isCycleOver(const LocalServer& server, const Value& capture) {
    return server.now() > capture["occupyTime"].number() + CYCLE;
}

// What one of the two incomes has gathered there and nobody has fetched yet, as an award text.
static std::string incomeOf(const Value& capture, int income) {
    // Awards are joined by "#", so "2:7125:20" and "1:2:10000" become "2:7125:20#1:2:10000".
    // Without notes of that kind the text is empty, which claim takes as nothing to fetch.
    std::string all;
    for (const Value& note : capture["captureNotes"].items())
        if (note["eventType"] == income) all += (all.empty() ? "" : "#") + note["something"].text();
    return all;
}

// The partners bring along what was gathered there, and the price of the hours that nobody explores any more.
static std::string savedFrom(const LocalServer& server, const Value& capture) {
    std::string all = incomeOf(capture, BY_EXPLORING) + "#" + incomeOf(capture, BY_DEFENCE);
    // Goes back from the planned end hour by hour and returns the price of each hour that hasn't
    // begun. With 8 hours from 10:00 and the loss at 12:30, end takes 18, 17, 16, 15 and 14
    // o'clock, then 13:00 lies before 13:30 and stops it: five hours are paid back.
    if (capture["heroKey"].isYes())
        for (double end = capture["beginTime"].number() + capture["totalTime"].number() * HOUR;
             end >= server.now() + HOUR; end -= HOUR)
            all += "#" + rowOf(capture["fatherKey"])["depletes"].text();
    return summed(all);
}

// Called when the time set by awaitEnemy is up. A safe stronghold only gets its next date, a
// defended one also income and perhaps trouble, and one without defenders is lost.
static void attacked(LocalServer& server, Role& role, const Value& key) {
    Value capture = capturesOf(role).find("captureKey", key);
    if (capture.isNothing()) return;
    const Value stronghold = capture["fatherKey"];
    RaidPartners team = teamOf(role);
    if (!isSafe(role, stronghold)) {
        if (team.getCaptureDefendersByBaseid(stronghold.integer()).empty()) {
            const std::string saved = savedFrom(server, capture);
            // The capture leaves the list and the team gets its fall, both before the return. That
            // return skips awaitEnemy, so no further attack is planned for a stronghold that is
            // gone.
            std::erase_if(capturesOf(role).list(),
                          [&](const Value& one) { return one["captureKey"] == key; });
            team.fall(stronghold.integer());
            keep(role, team);
            role.sendLetter("据点失守",
                            rowOf(stronghold)["name"].text() +
                                "无人驻守，被敌人夺回去了。从相邻的据点可以再次进攻；留下伙伴"
                                "驻守，据点就不会白白丢掉。" +
                                (saved.empty() ? "" : "那里的收获都带回来了。"),
                            saved);
            return role.push("22.100", Record{{"fatherKey", stronghold}});
        }
        // After twelve hours without a claim the defence brings nothing more, yet enemies still
        // come, trouble can still arise, and an undefended stronghold can still be lost.
        if (!isCycleOver(server, capture))
            capture["captureNotes"].add(
                valleyNote(server, BY_DEFENCE, pickAward(rowOf(stronghold)["defenseouts"])));
        disturb(capture, DISHEARTENED);
    }
    // Also reached by a safe stronghold. Its timer must go on, because it can be attacked again
    // once one of those behind it is lost.
    awaitEnemy(server, role, capture);
}

// --- Taking a stronghold

static Value captureBy(LocalServer& server, Role& role, const Value& stronghold) {
    // Only builds the entry. The caller adds it to the captures, and attack does so after a
    // victory alone.
    Value capture = Record{{"captureKey", role.newKey()}, {"roleKey", role["id"]},
                           {"fatherKey", stronghold},     {"fettle", HELD},
                           {"occupyTime", server.now()},  {"captureNotes", List()}};
    // These start at 0 so that they can be read before the first exploration; a heroKey of 0 means
    // that nobody is out.
    for (const char* nothing :
         {"heroKey", "beginTime", "velocity", "totalTime", "exploreTime", "defendTime", "negative"})
        capture.set(nothing, 0);
    return capture;
}

// This is an answer and no Refusal, so a client that asks twice gets the present state of the
// stronghold along with the message.
static Value already(LocalServer& server, Role& role, const Value& capture) {
    Value answer = told(server, role, capture);
    answer.set("message", ALREADY);
    return answer;
}

// The checks go from the stronghold to the team: held already, level, way, attackers. Nothing is
// given or stored until the fight has been won, so a refused or lost attack leaves captures and
// team as they were.
static Value attack(LocalServer& server, Role& role, const Value& fields) {
    const Value row = rowOf(fields["baseKey"]);
    if (const Value mine = held(role, row["id"]); !mine.isNothing()) return already(server, role, mine);
    // The level is the second part of the text: of "1:20" it takes 20.
    if (role["level"].number() < splitText(row["lvLimit"], ':')[1].number()) throw Refusal{TEAM_TOO_WEAK};
    if (row["beforeKey"].isYes() && held(role, row["beforeKey"]).isNothing()) throw Refusal{WAY_LOST};

    RaidPartners team = teamOf(role);
    Value attackers = List();
    for (const Value& partner : role.own("2.4")["partners"].items()) {
        // The fighters are copies, because the place in the valley replaces the position only for
        // this fight. Set on the partner himself, it would change his usual line-up.
        Value fighter = partner.copy();
        fighter.set("position", team.get(partner["id"].number()).attackPlace);
        attackers.add(fighter);
    }
    const LineUp left = partnersInLineUp(attackers, role["name"].text(), role["avatar"].integer());
    if (left.fighters.empty()) throw Refusal{NOBODY_ATTACKS};
    const FightOutcome outcome = fightOut({.cause = FIGHT_REASON_XUEGUGONGFA,
                                           .left = left,
                                           .right = npcTeam(row["npcTeamKey"].integer()),
                                           .award = row["occupyouts"].text()});
    // Made after a defeat too, since the answer has to describe the stronghold. It then carries
    // LOST and is dropped when the request ends.
    Value capture = captureBy(server, role, row["id"]);
    if (!outcome.isWon) capture.set("fettle", LOST);
    if (outcome.isWon) {
        role.give(row["occupyouts"], 1, AFTER_FIGHT);
        capturesOf(role).add(capture);
        // The capture is stored before the team is told of the victory and written back, and
        // awaitEnemy comes last because it starts the timer for an entry that must be found in the
        // list.
        team.win(row["id"].integer());
        keep(role, team);
        awaitEnemy(server, role, capture);
    }
    role.push("9.100", outcome.report);
    return told(server, role, capture);
}

// --- Exploring

static void awaitFind(LocalServer& server, Role& role, Value capture) {
    // Plans one find at a time; found calls this again. With a velocity of 30 and 4 hours there
    // are at most eight, and a find exactly at the end still counts. Since each is counted from
    // the present moment, a late one delays those after it.
    const double next = server.now() + capture["velocity"].number() * MINUTE,
                 end = capture["beginTime"].number() + capture["totalTime"].number() * HOUR;
    capture.set("findsAt", next <= end ? next : 0);
    // A stronghold keeps its captureKey through several explorations. The beginTime tells them
    // apart, so found can drop a timer that belongs to an earlier one.
    if (next <= end)
        role.later(capture["velocity"].number() * 60, "valleyFound",
                   Record{{"captureKey", capture["captureKey"]}, {"beginTime", capture["beginTime"]}});
}

static void found(LocalServer& server, Role& role, const Value& about) {
    const Value capture = capturesOf(role).find("captureKey", about["captureKey"]);
    if (capture.isNothing() || !(capture["beginTime"] == about["beginTime"])) return;
    capture["captureNotes"].add(
        valleyNote(server, BY_EXPLORING, pickAward(rowOf(capture["fatherKey"])["exploratouts"])));
    // The trouble comes with a find, so an explorer who finds often is disturbed more often. The
    // find itself is already noted and isn't lost by it.
    disturb(capture, ROBBED);
    awaitFind(server, role, capture);
}

// He brings shards of his own along: up to one for each kind of patrol.
static void back(LocalServer& server, Role& role, const Value& key) {
    constexpr int FIRST_SHARD = 5000, EACH = 4;
    Value capture = capturesOf(role).find("captureKey", key);
    if (capture.isNothing()) return;
    // The shard's number is 5000 plus the partner's fatherid, and the hours set how many: 4 hours
    // give exactly 1, 8 hours 1 or 2, 12 hours 2 or 3. Partner 12 after 8 hours may thus bring
    // "2:5012:2".
    const int shard = FIRST_SHARD + role.partner(capture["heroKey"])["fatherid"].integer(),
              most = capture["totalTime"].integer() / EACH;
    capture["captureNotes"].add(valleyNote(server, BY_EXPLORING,
                                           "2:" + std::to_string(shard) + ":" +
                                               std::to_string(randomWhole(std::max(1, most - 1), most))));
    RaidPartners team = teamOf(role);
    // He stays at the stronghold he explored from, now on the defenders' side. heroKey is still
    // needed here and is cleared only afterwards.
    team.place(capture["heroKey"].number(), 0, RaidTeam::Defense, capture["fatherKey"].integer());
    keep(role, team);
    // With heroKey at 0 claim hands out the finds. fettle stays EXPLORED until then, so no new
    // exploration can start while the chest is waiting.
    capture.set("heroKey", 0);
}

// Removes the notes of one income and leaves the other's, as the two are claimed apart.
static void forget(Value capture, int income) {
    std::erase_if(capture["captureNotes"].list(),
                  [=](const Value& note) { return note["eventType"] == income; });
}

static Value explore(LocalServer& server, Role& role, const Value& fields) {
    Value capture = held(role, fields["baseKey"]);
    // The rows of patrols are numbered by steps of four hours: 8 hours ask for row 2. Hours
    // without a row are refused below, before anything is paid.
    const Value partner = role.partner(fields["peopleKey"]),
                patrol = LocalServer::row(DIC_SEKKOKUATTACK_PATROLTYPE, fields["hours"].integer() / 4);
    RaidPartners team = teamOf(role);
    if (capture.isNothing()) throw Refusal{LOST_BY_NOW};
    // This also holds when the partner is back but his finds haven't been claimed.
    if (capture["fettle"] == EXPLORED) return already(server, role, capture);
    if (partner.isNothing() || patrol.isNothing() ||
        role.own("1.1")["vipLv"].number() < splitText(patrol["conditions"], ':')[1].number())
        throw Refusal{VIP_TOO_LOW};
    if (team.get(partner["id"].number()).isExploring()) throw Refusal{EXPLORES_ELSEWHERE};
    // The price is per hour and is taken after all checks, so a refusal costs nothing. savedFrom
    // pays back by the same depletes if the stronghold is lost meanwhile.
    role.pay(rowOf(fields["baseKey"])["depletes"], fields["hours"].number());
    capture.merge(Record{{"fettle", EXPLORED},
                         {"heroKey", partner["id"]},
                         {"beginTime", server.now()},
                         {"velocity", patrol["cycle"]},
                         {"totalTime", fields["hours"]}});
    // The new exploration begins with no notes of its kind; those of the defence stay.
    forget(capture, BY_EXPLORING);
    team.explore(partner["id"].number(), capture["fatherKey"].integer());
    keep(role, team);
    // Must follow the merge, for it reads beginTime, velocity and totalTime from the capture.
    awaitFind(server, role, capture);
    role.later(fields["hours"].number() * 3600, "valleyExplored", capture["captureKey"]);
    return told(server, role, capture);
}

// --- Income

static Value claim(LocalServer& server, Role& role, const Value& fields) {
    Value capture = held(role, fields["baseKey"]);
    if (capture.isNothing()) throw Refusal{LOST_BY_NOW};
    const int income = fields["etype"].integer();
    // Collected before forget removes the notes it is made of.
    const std::string awards = incomeOf(capture, income);
    // Finds are held back while the explorer is out. The defence can be claimed at any time if
    // there is income, and without any once its cycle is over.
    const bool isOut = income == BY_EXPLORING && capture["heroKey"].isYes(),
               isOver = income == BY_DEFENCE && isCycleOver(server, capture);
    // Where no enemy came, a new cycle begins all the same.
    if (isOut) throw Refusal{STILL_OUT};
    if (awards.empty() && !isOver) throw Refusal{CLAIMED};

    forget(capture, income);
    // HELD lets explore start again. For the defence a new twelve hours begin now, even if the old
    // ones weren't used up.
    if (income == BY_EXPLORING)
        capture.merge(Record{{"fettle", HELD}, {"velocity", 0}});
    else
        capture.set("occupyTime", server.now());
    if (!awards.empty()) role.show(role.give(summed(awards)));
    return Record();
}

// He holds half of the valley: somebody explores, a chest waits, and one defence can gather no more.
void settleValley(LocalServer& server, Role& role) {
    // Needs a role with at least nine partners: two defend each of the four strongholds and the
    // next one explores. As explore runs with all its checks, the role must also have the VIP
    // level and the price of 8 hours.
    gather(role);
    RaidPartners team = teamOf(role);
    const Value partners = role.own("2.4")["partners"];
    int next = 0;
    for (int stronghold : {1, 2, 3, 6}) {
        Value capture = captureBy(server, role, stronghold);
        // The occupation lies 2.5, 5, 7.5 and 15 hours back for strongholds 1, 2, 3 and 6. Only
        // the last is beyond the twelve hours, so its defence is the one that gathers no more.
        capture.set("occupyTime", server.now() - stronghold * 2.5 * HOUR);
        // Gives 2, 4, 6 and 12 notes of defence, each an hour older than the one before. The first
        // stronghold gets finds as well.
        for (int hours = 0; hours < stronghold * 2; hours++)
            for (auto& [income, pool] :
                 {std::pair{BY_DEFENCE, "defenseouts"}, {BY_EXPLORING, "exploratouts"}})
                if (income == BY_DEFENCE || stronghold == 1) {
                    Value note = valleyNote(server, income, pickAward(rowOf(stronghold)[pool]));
                    note.set("noteTime", server.now() - hours * HOUR);
                    capture["captureNotes"].add(note);
                }
        // EXPLORED with a heroKey of 0 is the state after an explorer's return: the chest can be
        // claimed at once.
        if (stronghold == 1) capture.set("fettle", EXPLORED);
        capturesOf(role).add(capture);
        for (int place : {2, 5})
            team.place(partners[next++]["id"].number(), place, RaidTeam::Defense, stronghold);
        keep(role, team);
        awaitEnemy(server, role, capture);
    }
    // Comes after the last keep, because explore reads the team from the record. Stronghold 2 is
    // free for it, as it was left in the state HELD.
    explore(server, role, Record{{"baseKey", 2}, {"hours", 8}, {"peopleKey", partners[next]["id"]}});
}

void serveRaid(LocalServer& server) {
    // gather runs first so that the team in the answer is up to date. The captures are then
    // replaced in a copy, since the client's version has fields that the record doesn't.
    server.on("22.0", [&server](Role& role, const Value&) {
        gather(role);
        Value answer = role.own("22.0").copy();
        answer.set("captures", strongholdsOf(server, role));
        return answer;
    });
    server.on("22.1", move);
    server.on("22.2", [&server](Role& role, const Value& fields) { return attack(server, role, fields); });
    server.on("22.3", [&server](Role& role, const Value& fields) { return explore(server, role, fields); });
    server.on("22.5", [&server](Role& role, const Value& fields) { return claim(server, role, fields); });
    server.on("22.6", [&server](Role& role, const Value& fields) {
        const Value capture = held(role, fields["baseKey"]);
        if (capture.isNothing()) throw Refusal{LOST_BY_NOW};
        return told(server, role, capture);
    });
    // The names must match those given to role.later, and the last argument is what was handed
    // over there: a capture's key, or for a find the key with its beginTime.
    server.onTime("valleyAttacked", [&server](Role& role, const Value& key) { attacked(server, role, key); });
    server.onTime("valleyFound", [&server](Role& role, const Value& about) { found(server, role, about); });
    server.onTime("valleyExplored", [&server](Role& role, const Value& key) { back(server, role, key); });
    serveRaidFriends(server);
}
