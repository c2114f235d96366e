// The sect's campaign: bosses whom all members fight together, and what they leave behind.
#include "game/battle/fights.h"
#include "game/data/tables.h"
#include "game/session/def_resource.h"
#include "game/text/texts.h"
#include "game/text/time_util.h"
#include "localserver/battle.h"
#include "localserver/chance.h"
#include "localserver/friends.h"
#include "localserver/local_server.h"
#include "localserver/sect.h"

#include <algorithm>
#include <cmath>

// Runs one shared fight for a whole sect. beginCampaignDay picks the chapter and empties
// yesterday's records, and openCampaign opens the day and lets the members without an account
// bring down the first boss. After that fight() wears down the hit points stored with the sect, so
// each member goes on where the last one stopped. The blow that reaches zero stamps the time,
// hands out the extra award and calls goOn, which moves the sect to another chapter once all
// bosses of this one are down. openChest then lets members draw from a fallen boss until the next
// day begins.
static constexpr int DOWN_ALREADY = 500016, OVER_ALREADY = 500023, FOUGHT_ENOUGH = 123006,
                     CAME_LATER = 123009, HAS_CLAIMED = 123010, NOT_DOWN = 123019, NOT_NOW = 123020;
// The daily fights among the rights of a VIP level.
static constexpr int FIGHTS = 6;
// The hours between which bosses are challenged. What they leave is claimed until midnight.
static constexpr int OPENS = 10, CLOSES = 22;
// A fight is short: nobody brings one down alone.
static constexpr int ROUNDS = 5;

// "victorys" is a list of chapter keys such as "3:4". It is split before comparing, because a
// plain text search would find chapter 1 inside "11".
static bool wasClearedToday(const Value& sect, const Value& chapter) {
    return std::ranges::count(splitText(sect["victorys"], ':').items(), chapter) > 0;
}

// A boss as he is today: "left" of his hit points, who "claimed" which chest, and what was found in them.
static Value bossOf(const Value& sect, const Value& key) {
    const Value row = LocalServer::row(DIC_GUILDBOSS, key), chapter = row["sectionKey"];
    // A cleared chapter stays reachable for the rest of the day, because goOn moves "firstKey" on
    // as soon as its last boss falls, while the chests of those bosses are still to be opened.
    if (!(chapter == sect["firstKey"]) && !wasClearedToday(sect, chapter)) throw Refusal{OVER_ALREADY};
    Value bosses = sect["bosses"];
    if (!bosses.has(key.text())) {
        // The record is made when a boss is first asked for, with full hit points, so a new day
        // need only empty "bosses". The first fighter of the team stands for the boss, as it does
        // in fight().
        const double hp = npcTeam(row["npcTeamKey"].integer()).fighters[0].hp;
        bosses.set(key.text(),
                   Record{{"left", hp}, {"claimed", Record()}, {"receives", List()}, {"downAt", 0}});
    }
    return bosses[key.text()];
}

// The chapter behind another, or that one again as long as the sect isn't ready for the next.
static double chapterAfter(const Value& sect, double chapter) {
    // With chapter 3 given and chapter 4 asking for level 5, a sect of level 4 gets 3 again. The
    // same happens when there is no row behind the last chapter.
    const Value next = LocalServer::row(DIC_GUILDBOSS_SECTION, chapter + 1);
    return next.isNothing() || sect["level"].number() < next["agencyLv"].number() ? chapter : chapter + 1;
}

// Tomorrow's: what the leader has chosen, or where the sect is now.
static Value tomorrowOf(const Value& sect) {
    const Value today = sect["firstKey"];
    if (sect["secondKey"].isYes()) return sect["secondKey"];
    // Usually goOn has moved on already, and the uncleared chapter is simply kept. If the sect was
    // too low for the next one, "firstKey" is still the chapter in "victorys", and asking again
    // here counts a level reached since then.
    return wasClearedToday(sect, today) ? Value(chapterAfter(sect, today.number())) : today;
}

// What lies in one of a boss's chests.
static std::string drawAward(const Value& boss) {
    const Value pool = splitText(boss["boxSomethingtemp"], '$');
    // The fourth part of an entry is its weight and the first three are the award: "1:5:100:30" is
    // drawn with weight 30 and yields "1:5:100".
    const Value picked = splitText(pickByWeight({pool.items().begin(), pool.items().end()},
                                                [](const Value& one) { return splitText(one, ':')[3]; }),
                                   ':');
    return picked[0].text() + ":" + picked[1].text() + ":" + picked[2].text();
}

// The bosses are whole again and everybody may fight.
void beginCampaignDay(Value sect) {
    // This must be worked out before the merge below, which wipes the "secondKey" and "victorys"
    // that tomorrowOf reads. A sect without "firstKey" has had no campaign day yet and starts from
    // what it has cleared.
    const Value chapter =
        sect.has("firstKey") ? tomorrowOf(sect) : Value(chapterAfter(sect, sect["cleared"].number()));
    sect.merge(Record{{"firstKey", chapter}, {"secondKey", 0}, {"victorys", ""}, {"bosses", Record()}});
    sect.set("isCampaignOpen", 0);
    for (Value member : sect["members"].items()) member.merge(Record{{"fights", 0}, {"harm", 0}});
}

// Those who aren't played fight as soon as they may: the first one is down.
void openCampaign(Value sect, double now) {
    const double opening = TimeUtil::getSecTime(OPENS, now / 1000);
    if (sect["isCampaignOpen"].isYes() || now < opening) return;
    // Set before looking for early fighters, so that a sect without any opens too. It also keeps
    // later calls on the same day from bringing the boss down again.
    sect.set("isCampaignOpen", 1);
    std::vector<Value> early;
    for (Value member : sect["members"].items())
        if (member["account"].text().empty()) early.push_back(member);
    if (early.empty()) return;
    const Value row = LocalServer::row(DIC_GUILDBOSS, sect["firstKey"], "sectionKey");
    Value boss = bossOf(sect, row["id"]);
    // The boss's hit points are shared out evenly and rounded up, then a falling bonus keeps the
    // members apart in the list. Three members and 9000 hit points give a share of 3000 and harms
    // of 3300, 3200 and 3100.
    const double share = std::ceil(boss["left"].number() / static_cast<double>(early.size()));
    // The fall is dated to the opening hour and not to this call, because cameLater compares it
    // with the day a member joined. Somebody who joined after the opening gets no chest, however
    // late this runs.
    boss.merge(Record{{"left", 0}, {"downAt", opening}});
    for (size_t i = 0; i < early.size(); i++) {
        early[i].set("harm", share + 100.0 * static_cast<double>(early.size() - i));
        // They take the chests 2, 5, 8 and so on, which leaves gaps between them for the others to
        // choose from.
        boss["receives"].add(Record{{"index", 3 * i + 2}, {"soemthing", drawAward(row)}});
    }
}

// Gives "1:2:3" for 3 and an empty text for 0.
static std::string upTo(int chapter) {
    std::string text;
    for (int i = 1; i <= chapter; i++) text += (i > 1 ? ":" : "") + std::to_string(i);
    return text;
}

static Value damages(LocalServer& server, const Value& sect) {
    Value details = List();
    for (const Value& member : sect["members"].items()) {
        // Members who have done no harm today are left out of the list. The harm is a sum over the
        // whole day, across bosses and chapters.
        if (!member["harm"].isYes()) continue;
        const Value person = personOf(server, member["roleKey"]);
        details.add(Record{{"roleKey", member["roleKey"]},
                           {"name", person["name"]},
                           {"avatar", person["avatar"]},
                           {"level", person["level"]},
                           {"combat", person["combat"]},
                           {"harmValue", member["harm"]}});
    }
    return details;
}

// Who joined when that boss was down already.
static bool cameLater(const Value& sect, const Value& boss, const Value& role) {
    // "downAt" is 0 as long as the boss stands, which would make anybody with a joining time look
    // late. Callers therefore have to know first that he is down, as chestOf and openChest do.
    return Sects::memberOf(sect, role)["since"].number() > boss["downAt"].number();
}

// The chest that he has opened: 0 while one waits for him. None does for who came later.
static double chestOf(const Value& sect, const Value& boss, const Value& role) {
    constexpr int NONE = -1;
    const bool isDown = boss["left"].number() <= 0;
    // The number of the opened chest if there is one, otherwise 0, which is also the answer while
    // the boss still stands.
    return isDown && cameLater(sect, boss, role) ? NONE : boss["claimed"][role.text()].number();
}

static Value campaign(LocalServer& server, Role& role) {
    const Value sect = Sects::of(server, role);
    Value monsters = List();
    // Lists the bosses that have a record, which includes those of chapters cleared earlier today,
    // so that their chests can still be shown.
    for (const Value::Entry& boss : sect["bosses"].fields())
        monsters.add(Record{{"monsterKey", boss.key},
                            {"lastValue", boss.value["left"]},
                            {"bossBox", chestOf(sect, boss.value, role["id"])},
                            {"receives", boss.value["receives"]}});
    return Record{{"firstKey", sect["firstKey"]},
                  {"secondKey", tomorrowOf(sect)},
                  {"fithtCount", Sects::memberOf(sect, role["id"])["fights"].number()},
                  {"sections", upTo(sect["cleared"].integer())},
                  {"victorys", sect["victorys"]},
                  {"harmdetails", damages(server, sect)},
                  {"monsters", monsters}};
}

// All of today's are down: the next chapter opens, if the sect is ready for it.
static void goOn(Value sect) {
    // Kept aside because "firstKey" is overwritten at the end. It must not change before the loop
    // is through, since bossOf refuses bosses of other chapters. A boss nobody has touched gets
    // his full hit points there and so counts as standing.
    const Value today = sect["firstKey"];
    for (const Value::Entry& row : LocalServer::table(DIC_GUILDBOSS).fields())
        if (row.value["sectionKey"] == today && bossOf(sect, row.key)["left"].number() > 0) return;
    const std::string before = sect["victorys"].text();
    sect.set("victorys", before + (before.empty() ? "" : ":") + today.text());
    // The leader may choose an old chapter, and winning it again must not take progress away: with
    // 5 cleared and 2 won, "cleared" stays 5 while the sect goes on to 3.
    sect.set("cleared", std::max(sect["cleared"].number(), today.number()));
    sect.set("firstKey", chapterAfter(sect, today.number()));
}

static Value fight(LocalServer& server, Role& role, const Value& fields) {
    Value sect = Sects::of(server, role), member = Sects::memberOf(sect, role["id"]),
          boss = bossOf(sect, fields["monsterKey"]);
    // Somebody else may have struck the last blow in the meantime. That is answered with a message
    // instead of a refusal, and it costs none of the day's fights.
    if (boss["left"].number() <= 0) return Record{{"message", DOWN_ALREADY}, {"lastValue", 0}};
    const double now = server.now(), closing = TimeUtil::getSecTime(CLOSES, now / 1000);
    // The opening hour is checked through the flag that openCampaign sets, the closing hour by the
    // clock.
    if (!sect["isCampaignOpen"].isYes() || now >= closing) throw Refusal{NOT_NOW};
    if (member["fights"].number() >= role.vipNum(FIGHTS)) throw Refusal{FOUGHT_ENOUGH};
    // Counted after the last refusal and before the fight, so each fight that takes place uses one
    // up, whatever its outcome.
    member.set("fights", member["fights"].number() + 1);

    const Value row = LocalServer::row(DIC_GUILDBOSS, fields["monsterKey"]);
    LineUp right = npcTeam(row["npcTeamKey"].integer());
    // Carries over what earlier fights have done. The hit points left at the end are stored again
    // below, for whoever comes next.
    right.fighters[0].startHp = boss["left"].number();
    const FightOutcome outcome = fightOut(
        {.cause = FIGHT_REASON_GUILDBOSS,
         .left = partnersInLineUp(role.own("2.4")["partners"], role["name"].text(), role["avatar"].integer()),
         .right = right,
         .rounds = ROUNDS,
         .fury = 0});
    const double harm = outcome.damage(), left = outcome.right[0].hp;
    member.set("harm", member["harm"].number() + harm);
    boss.set("left", left);

    // Everybody earns something, and the last blow earns more.
    constexpr double AT_LEAST = 50, DAMAGE_A_POINT = 1000;
    // A harm of 12700 earns 50 + 12 = 62, and a fight without any harm still earns 50.
    const double earned = AT_LEAST + std::floor(harm / DAMAGE_A_POINT);
    Sects::contribute(role, member, earned);
    if (left <= 0) {
        boss.set("downAt", server.now());
        // Experience for the sect goes to the sect, and everything else to the one who struck the
        // last blow. goOn comes after this loop, so that the sect's level is compared with the
        // next chapter's demand after the gain.
        for (const Value& award : awardSplit(row["extraSomething"]).items())
            if (award[1] == RESOURCE_GUILDEXP)
                Sects::gain(server, sect, award[2].number());
            else
                role.give(award[0].text() + ":" + award[1].text() + ":" + award[2].text(), 1, AFTER_FIGHT);
        goOn(sect);
    }
    Value report = outcome.report;
    report.set("harmTotals", List{0, harm});
    report.set("something", "1:" + std::to_string(RESOURCE_GUILD) + ":" + numberToString(earned));
    role.push("9.100", report);
    return Record{{"lastValue", left}};
}

static Value openChest(LocalServer& server, Role& role, const Value& fields) {
    const Value sect = Sects::of(server, role), index = fields["index"], id = role["id"];
    Value boss = bossOf(sect, fields["monsterKey"]);
    if (boss["claimed"].has(id.text())) throw Refusal{HAS_CLAIMED};
    // There are as many chests as the sect may have members, numbered from 1.
    if (index.number() < 1 || index.number() > Sects::memberCap(sect)) throw Refusal{WRONG};
    if (boss["left"].number() > 0) throw Refusal{NOT_DOWN};
    // Two records guard the chests: "claimed" stops a member from opening a second one, and
    // "receives" stops two members from opening the same one. Both must be written together below.
    if (!boss["receives"].find("index", index).isNothing()) throw Refusal{Sects::OPEN_ALREADY};
    if (cameLater(sect, boss, id)) throw Refusal{CAME_LATER};
    const std::string award = drawAward(LocalServer::row(DIC_GUILDBOSS, fields["monsterKey"]));
    boss["claimed"].set(id.text(), index);
    boss["receives"].add(Record{{"index", index}, {"soemthing", award}});
    role.show(role.give(award));
    return Record{{"receives", boss["receives"]}};
}

// The leader says where the sect fights tomorrow.
static Value choose(LocalServer& server, Role& role, const Value& fields) {
    Value sect = Sects::of(server, role);
    const Value chapter = LocalServer::row(DIC_GUILDBOSS_SECTION, fields["sectionKey"]);
    if (!(Sects::memberOf(sect, role["id"])["officeKey"] == Sects::LEADER)) throw Refusal{Sects::NOT_ALLOWED};
    // Any chapter up to the one behind the furthest cleared may be chosen: with 4 cleared, that is
    // 1 to 5.
    if (chapter.isNothing() || chapter["id"].number() > sect["cleared"].number() + 1) throw Refusal{WRONG};
    if (sect["level"].number() < chapter["agencyLv"].number()) throw Refusal{Sects::SECT_TOO_LOW};
    // Changes nothing today. beginCampaignDay takes it over through tomorrowOf and sets it back to
    // 0, so a choice holds for one day.
    sect.set("secondKey", chapter["id"]);
    return Record();
}

void serveSectBosses(LocalServer& server) {
    server.on("23.12", [&server](Role& role, const Value&) { return campaign(server, role); });
    server.on("23.13", [&server](Role& role, const Value& fields) { return choose(server, role, fields); });
    server.on("23.14", [&server](Role& role, const Value& fields) { return fight(server, role, fields); });
    server.on("23.15",
              [&server](Role& role, const Value& fields) { return openChest(server, role, fields); });
    server.on("23.18", [&server](Role& role, const Value&) {
        return Record{{"harmdetails", damages(server, Sects::of(server, role))}};
    });
}
