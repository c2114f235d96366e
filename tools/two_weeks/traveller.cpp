/*
 * Plays somebody's visits to the game by sending numbered requests to the local server. visit()
 * sets the order: gifts, improvements, story and fights, then a search with the stamina that is
 * left. Most requests go through ask(), which takes time off secondsLeft and refuses once none is
 * left, so in a short visit what comes first gets done. growStronger() notes in wanted which items
 * are missing, and search() picks its place by them. lacks(), news() and longestFight() tell what
 * has gathered since they were last asked.
 */
#include "tools/two_weeks/traveller.h"

#include "game/data/tables.h"
#include "game/session/def_modules.h"
#include "game/session/def_resource.h"
#include "game/text/texts.h"
#include "localserver/dungeon_progress.h"

#include <algorithm>

// Seconds that a tap takes with what comes after it, and a blow of a fight.
static constexpr double A_TAP = 1, A_BLOW = 0.3, LAST_MINUTE = 60;

static Value row(int table, const Value& id) {
    return LocalServer::row(table, id);
}
static std::string nameOf(int table, const Value& id) {
    return row(table, id)["name"].text();
}

void Traveller::visit(double seconds) {
    secondsLeft = seconds;
    isBusy = seconds < ALL_DAY;
    takeGifts();
    // Three rounds, because a chapter or a point that he fails at now may be within reach after he
    // has grown stronger.
    for (int round = 0; round < 3; round++) {
        growStronger();
        readStory();
        goOn();
    }
    // Who has little time sees first that no stamina is left.
    if (isBusy) challengeMasters(), search();
    lookAround();
    growStronger();
    // One who follows the lights keeps his stamina unless the story waits for a higher level.
    if (!followsLights || storyWantsLevel()) search();
    growStronger();
    // Nobody leaves what he has just earned.
    secondsLeft = std::max(secondsLeft, LAST_MINUTE);
    // Goes again for what this visit has earned. A request that succeeds costs one second, so even
    // with no time left before, the last minute is enough for 60 gifts.
    takeGifts();
}

// --- What he asks for, and what he has

int Traveller::nextElite() {
    // One past the number stored in his deeds, or the first elite while that number is still below
    // it.
    return std::max(FIRST_ELITE, deeds(role())["elite"].integer() + 1);
}
int Traveller::nextHero() {
    return std::max(FIRST_HERO, deeds(role())["hero"].integer() + 1);
}

// True only if the server says that it is done. A fight's result stands in hasWon instead, since a
// lost fight can be a request that was done.
bool Traveller::ask(const std::string& service, const Value& fields) {
    if (secondsLeft <= 0) return false;
    const Value answer = line.ask(service, fields), report = line.heard("9.100");
    hasWon = report["endType"] == 1;
    // The same report may still be at hand at a later request. Its number is compared so that a
    // fight costs time once.
    if (std::exchange(lastReport, report["reportId"]) != report["reportId"]) {
        size_t blows = 0;
        // An action counts as 3 blows and one more for each skill report. Two actions with 1 and 2
        // reports make 4 + 5 = 9 blows, which take 2.7 seconds.
        for (const Value& bout : report["boutReports"].items())
            for (const Value& action : bout["actions"].items()) blows += 3 + action["skillReports"].size();
        secondsLeft -= A_BLOW * static_cast<double>(blows);
        if (blows > mostBlows) longest = report.copy();
        mostBlows = std::max(mostBlows, blows);
    }
    const bool isDone = answer["message"] == DONE;
    // A refused request costs no tap, so the code may ask for things without knowing whether they
    // are due. Loops must therefore end on a refusal and can't count on the time running out.
    if (isDone) secondsLeft -= A_TAP;
    return isDone;
}

// A cost is a list such as "1:2:500#2:301:20": kind, number and amount. False means either that he
// can't pay, which is noted in lacked, or that the server refused, which is not.
bool Traveller::buy(const Value& cost, const std::string& service, const Value& fields) {
    if (role().canPay(cost)) return ask(service, fields);
    // Looks at each part by itself, so only the parts that he is short of are counted.
    for (const Value& one : awardSplit(cost).items())
        if (!role().canPay(one[0].text() + ":" + one[1].text() + ":" + one[2].text()))
            lacked[one[0] == 1 ? nameOf(DIC_AWARD, one[1]) : LocalServer::itemRow(one[1])["name"].text()]++;
    return false;
}

void Traveller::exchange(int resource, double upTo) {
    if (isBusy || followsLights) return;
    // Ends when he has enough or the server sells no more. The last purchase may take him above
    // the amount.
    while (role().amount(resource) < upTo &&
           ask("16.3", Record{{"someType", 1}, {"someKey", resource}, {"buyCount", 1}})) {
    }
}

bool Traveller::isOpen(int module) {
    return std::ranges::count(role()["openSystems"].items(), module) > 0;
}

double Traveller::stamina() {
    return role().amount(RESOURCE_TI_LI);
}

std::vector<Value> Traveller::partners() {
    const auto all = role().own("2.4")["partners"].items();
    return {all.begin(), all.end()};
}

std::vector<Value> Traveller::team() {
    // partners() gives a vector of its own, so rows can be erased or sorted here without touching
    // the server's list.
    std::vector<Value> placed = partners();
    std::erase_if(placed, [](const Value& partner) { return !partner["position"].isYes(); });
    return placed;
}

// --- What is given

void Traveller::takeGifts() {
    // Asks for gifts without looking whether they are due, as a refusal costs no time.
    for (const char* gift : {"2.13", "20.6", "20.1"}) ask(gift);
    for (int day = 1; day <= 7; day++) ask("2.14", Record{{"sevenIndex", day}});
    for (const Value::Entry& reward : LocalServer::table(DIC_FUND).fields())
        ask("20.2", Record{{"welfareIndex", reward.key.number()}});
    // The copy stays as it is while the requests in the loop may change the server's list, as with
    // the letters below.
    for (const Value& gift : role().own("19.3")["gifts"].copy().items())
        ask("19.4", Record{{"giftKey", gift["giftKey"]}});
    for (const Value& letter : role().own("3.4")["inboxs"].copy().items())
        if (!letter["receive"].isYes()) ask("3.7", Record{{"emailKey", letter["id"]}});
    // Goes on from the section reached until the server refuses: with section 2 it asks for 3,
    // then 4.
    for (const Value& task : line.ask("17.4")["systems"].items())
        for (int section = task["section"].integer() + 1;
             isOpen(MODULE_TASK) && ask("17.5", Record{{"baseKey", task["baseKey"]}, {"section", section}});
             section++) {
        }
    for (const Value& activity : line.ask("20.3")["completes"].items())
        for (int step = 1; activity["complete"].isYes() && step <= 6; step++)
            ask("20.5", Record{{"baseKey", activity["baseKey"]}, {"rIndrx", step}});
    for (const Value::Entry& chapter : LocalServer::table(DIC_COPY_SECTION).fields())
        ask("8.5", Record{{"duplicateId", chapter.key.number()}});
    // The whole count goes in one request, which costs a single tap.
    for (int bag : {7107, 7108, 7110})
        if (const double count = role().itemCount(bag); count > 0)
            ask("11.4", Record{{"baseOutfitId", bag}, {"count", count}});
}

// --- What makes him stronger

void Traveller::growStronger() {
    constexpr int SUPREME = 1, NORMAL = 2, DRAW_TICKET = 7103;
    for (const Value::Entry& partner : LocalServer::table(DIC_BASE_PARTNER).fields())
        if (role().partner(partner.key).isNothing()) ask("2.7", Record{{"fatherKey", partner.key.number()}});
    while (role().itemCount(DRAW_TICKET) > 0) ask("15.1", Record{{"selectType", NORMAL}, {"selectCount", 1}});
    // Asked once in each call without looking whether he can pay, so the server decides.
    ask("15.1", Record{{"selectType", SUPREME}, {"selectCount", 1}});
    // Coins that nothing else needs.
    while (role().amount(RESOURCE_YOU_XI_BI) > 250000 &&
           ask("15.1", Record{{"selectType", NORMAL}, {"selectCount", 10}})) {
    }
    exchange(RESOURCE_YOU_XI_BI, 30000);
    placeTeam();
    // Begun anew each time, so that search() goes only for what was missing in the latest round.
    wanted.clear();
    for (const Value& partner : team()) {
        // Feeding comes first, because elixirs, realms and skills are all held back by the
        // partner's level.
        feed(partner);
        giveElixirs(partner);
        raiseRealm(partner);
    }
    // A loop of its own, so that skills get only what is left after the elixirs and realms of the
    // whole team.
    for (const Value& partner : team()) train(partner);
    while (ask("2.18")) {
    }
    // As many as there are rooms for practise.
    for (const Value& room : role().own("14.0")["details"].copy().items())
        for (const Value& partner : partners())
            if (!room["partnerId"].isYes() &&
                ask("14.1", Record{{"partnerId", partner["id"]}, {"siteId", room["siteId"]}}))
                break;
}

void Traveller::placeTeam() {
    constexpr double A_STAR = 1500;
    std::vector<Value> best = partners();
    // A star weighs as much as 1500 of combat: 3 stars with 2000 come to 6500 and stand before 4
    // stars with 400, which make 6400. The stable sort leaves equals in their order.
    std::ranges::stable_sort(best, std::greater(), [](const Value& one) {
        return one["combat"].number() + A_STAR * row(DIC_BASE_PARTNER, one["fatherid"])["stars"].number();
    });
    size_t places = 0;
    // Steps are "level:places", and the last one that his level reaches counts. With "1:2#10:3"
    // level 12 gives 3 places.
    for (const Value& step : splitText(LocalServer::setting("FORMATION_LVNUM_LIMITS"), '#').items())
        if (const Value fields = splitText(step, ':'); level() >= fields[0].number())
            places = static_cast<size_t>(fields[1].integer());
    // Whoever ranks behind the last place gets position 0, which takes him out of the team. Only
    // changed positions are sent, to save taps.
    for (size_t i = 0; i < best.size(); i++)
        if (const double place = i < places ? static_cast<double>(i) + 1 : 0; best[i]["position"] != place)
            ask("2.11", Record{{"partnerId", best[i]["id"]}, {"position", place}});
}

// Until he has so many, if he has what they are made of.
bool Traveller::make(int item, double count) {
    // Works from the bottom up: each material is made by the same method before one piece is
    // fused, until there are enough. A missing item that has no materials goes into wanted, and
    // everything that was to be built from it is given up. Materials made until then are kept.
    const Value thing = LocalServer::itemRow(item);
    while (role().itemCount(item) < count) {
        if (thing["materials"].isNothing()) return wanted.insert(item), false;
        for (const Value& material : splitText(thing["materials"], '#').items())
            if (const Value fields = splitText(material, ':'); !make(fields[0].integer(), fields[1].number()))
                return false;
        // The fee goes through buy(), so when only that is missing it is counted in lacked and not
        // in wanted.
        if (!buy("1:2:" + thing["fuses"].text(), "11.2", Record{{"baseOutfitId", item}})) return false;
    }
    return true;
}

void Traveller::giveElixirs(const Value& partner) {
    constexpr int TAKEN = 1;
    for (bool isComplete = true; isComplete;) {
        // Slots are "elixir:state". One that can't be filled doesn't stop the others, so all
        // missing elixirs reach wanted in one pass.
        for (const Value& slot : partner["equips"].copy().items()) {
            const Value fields = splitText(slot, ':');
            const int elixir = fields[0].integer();
            if (fields[1] == TAKEN) continue;
            isComplete &= LocalServer::itemRow(elixir)["level"].number() <= partner["level"].number() &&
                          make(elixir, 1) &&
                          ask("7.0", Record{{"partnerId", partner["id"]}, {"baseEquipId", elixir}});
        }
        // The operator &= doesn't cut short, so this is asked even if a slot stayed empty. Another
        // pass over the slots follows only when all were filled and the server agreed.
        isComplete &= ask("2.10", Record{{"partnerId", partner["id"]}});
    }
}

void Traveller::raiseRealm(const Value& partner) {
    const Value stars = row(DIC_BASE_PARTNER, partner["fatherid"])["stars"],
                shard = LocalServer::row(DIC_PROP_PARTNER, partner["fatherid"], "peopleId")["id"];
    for (bool isRaised = true; isRaised;) {
        // Realms are found by their key together with the partner's stars. Both rows are looked up
        // again in each pass, since a success moves the partner on.
        const Value realm = LocalServer::row(DIC_PARTNER_LEVEL, partner["realm"], "fKey", stars, "sKey"),
                    next = LocalServer::row(DIC_PARTNER_LEVEL, realm["nextKey"], "fKey", stars, "sKey");
        if (next.isNothing() || partner["level"].number() < next["level"].number()) return;
        // Joins the shards to the other costs: "1:2:500" with 20 scraps of shard 301 becomes
        // "1:2:500#2:301:20".
        isRaised = buy(next["needString"].text() + "#2:" + shard.text() + ":" + next["needScraps"].text(),
                       "2.6", Record{{"mercenaryId", partner["id"]}});
    }
}

void Traveller::train(const Value& partner) {
    const Value stars = row(DIC_BASE_PARTNER, partner["fatherid"])["stars"];
    for (const Value& skill : partner["skills"].items()) {
        const Value type = row(DIC_FIGHT_SKILL, skill["fatherKey"])["skillType"];
        // Looks for the step one above the skill's present level, for its type and the partner's
        // stars. The first step that can't be bought ends the training of this partner, his other
        // skills included.
        for (const Value::Entry& step : LocalServer::table(DIC_SKILL_UP_LEVEL).fields())
            if (const Value& next = step.value;
                next["skillType"] == type && next["starKey"] == stars &&
                next["level"] == skill["level"].number() + 1 &&
                next["heroLevel"].number() <= partner["level"].number() &&
                !buy(next["needSomething"].text() + "#1:8:1", "6.1",
                     Record{{"cId", partner["id"]}, {"skillKey", skill["id"]}}))
                return;
    }
}

void Traveller::feed(const Value& partner) {
    for (int pill = 7000; pill <= 7003; pill++)
        for (double before = -1; role().itemCount(pill) > 0 && partner["exps"] != before;) {
            before = partner["exps"].number();
            ask("14.6", Record{{"targetKey", partner["id"]}, {"baseOutfitId", pill}, {"count", 1}});
        }
    // A partner still below the player's own level counts as a lack of pills, once in each call.
    if (partner["level"].number() < level()) lacked["经验丹"]++;
}

// --- Where he goes

bool Traveller::storyWantsLevel() {
    return level() < row(DIC_SECTION_DETAIL, role()["storyIndex"])["power"].number();
}

void Traveller::readStory() {
    constexpr int BEGUN = 1, ALL_DONE = 3;
    while (role()["storyStatus"] != ALL_DONE) {
        const Value chapter = row(DIC_SECTION_DETAIL, role()["storyIndex"]);
        if (storyWantsLevel()) return;
        if (stamina() < chapter["power"].number()) return void(lacked["读剧情的体力"]++);
        // A chapter with a monster isn't read on before its fight is won. After a loss it waits
        // for the next call.
        if (chapter.has("monster") && role()["storyStatus"] == BEGUN && !wins("2.12")) return;
        if (!ask("2.9")) return;
    }
}

// From point to point, until he loses twice.
void Traveller::goOn() {
    // A win in between doesn't set the losses back. A refusal ends the walk at once.
    for (int losses = 0; losses < 2;) {
        int next = role()["duplicateIndex"].integer() + 1;
        // A box is opened and passed without a fight: if 1005 is one, it is asked for here and
        // 1006 is fought below.
        if (row(DIC_COPY_POINT, next)["copyType"] == BOX) ask("8.3", Record{{"baseItemId", next++}});
        if (!ask("8.3", Record{{"baseItemId", next}})) return;
        if (!hasWon) losses++;
    }
}

// The elite's chapters and the heroes', as far as he can win, and once more whom he has beaten if he has the
// time.
void Traveller::challengeMasters() {
    // nextElite() is read anew for each fight, so a win leads on to the next one, and the first
    // fight not won ends the row.
    while (isOpen(MODULE_COPY_ELITE) && wins("8.3", Record{{"baseItemId", nextElite()}})) {
    }
    // Goes back from the last one beaten to the first. A refusal doesn't end this loop, so the
    // earlier ones are still tried.
    for (int point = nextElite() - 1;
         !isBusy && !followsLights && isOpen(MODULE_COPY_ELITE) && point >= FIRST_ELITE; point--)
        ask("8.3", Record{{"baseItemId", point}});
    while (isOpen(MODULE_COPY_HERO) && wins("8.9", Record{{"baseKey", nextHero()}, {"difficult", 1}})) {
    }
}

void Traveller::lookAround() {
    challengeMasters();
    if (isOpen(MODULE_DAILY))
        for (int boss : {1, 2, 3}) ask("17.2", Record{{"bossKey", boss}});
    for (int fights = 0; isOpen(MODULE_ARENA) && fights < 5; fights++) {
        // The list is fetched again before each fight, and its third entry is taken. Fetching goes
        // past ask() and so costs none of his time.
        ask("12.2", Record{{"location", line.ask("12.0")["matchs"][2]["location"]}});
        server.pass(11);
    }
    for (int trial = 1; isOpen(MODULE_HERO_TRIAL) && trial <= 3; trial++) {
        for (const Value& partner : line.ask("18.1", Record{{"baseKey", trial}})["allows"].items())
            ask("18.2", Record{{"baseKey", trial},
                               {"heroKey", partner["heroKey"]},
                               {"position", role().partner(partner["heroKey"])["position"]}});
        // From the hardest level down: he stays at one as long as he wins there, then tries the
        // easier one.
        for (int difficulty : {3, 2, 1})
            while (wins("18.3", Record{{"baseKey", trial}, {"level", difficulty}})) {
            }
    }
    if (isOpen(MODULE_HIDDENFAMILY)) {
        ask("13.3");
        for (bool goesOn = true; goesOn;) {
            // The team is placed anew before each fight, and the round repeats until one isn't
            // won.
            for (const Value& partner : team())
                ask("13.1", Record{{"sequence", partner["id"]}, {"position", partner["position"]}});
            goesOn = wins("13.2");
            ask("13.4", Record{{"addCode", 2}});
        }
    }
    if (isOpen(MODULE_GUILD)) {
        ask("23.3", Record{{"organizeKey", line.ask("23.2")["organizes"][0]["agencyKey"]}});
        ask("23.11", Record{{"prayKey", 1}});
        for (int chest = 1; chest <= 5; chest++) ask("23.16", Record{{"baseKey", chest}});
        for (const Value& boss : line.ask("23.12")["monsters"].items())
            while (ask("23.14", Record{{"monsterKey", boss["monsterKey"]}})) {
            }
    }
    for (const Value& girl : role().own("10.0")["beautys"].copy().items())
        for (const char* visit : {"10.6", "10.1"}) ask(visit, Record{{"beautyKey", girl["beautyKey"]}});
    if (isOpen(MODULE_EXPLORE))
        for (const Value::Entry& area : LocalServer::table(DIC_EXPLORE).fields())
            while (ask("25.1", Record{{"baseKey", area.key.number()}}) &&
                   ask("25.2", Record{{"eventKey", 1}})) {
            }
}

// The stamina that is left goes where most of what he wants can be found.
void Traveller::search() {
    constexpr int LEAST = 6;
    const int last = role()["duplicateIndex"].integer();
    // The last point enters with 0, so the map is never empty, and he goes there when nothing
    // wanted can be found at a point he has reached.
    std::map<int, int> worth = {{last, 0}};
    for (int item : wanted)
        for (const Value& way : splitText(LocalServer::itemRow(item)["source"], '#').items())
            if (way.text().starts_with("1:"))
                for (const Value& place : splitText(way.text().substr(2), ',').items())
                    if (const int point = splitText(place, '-')[1].integer(); point <= last) worth[point]++;
    // Among points of equal worth the lowest wins, as the map is in order and the first highest is
    // taken.
    int best = std::ranges::max_element(worth, {}, [](auto& one) { return one.second; })->first;
    exchange(RESOURCE_TI_LI, 60);
    // When the server refuses both requests at a point, he tries the one before it, down to 1, as
    // long as stamina is left.
    for (; best > 0; best--)
        while (stamina() >= LEAST && (ask("8.4", Record{{"baseItemId", best}, {"count", 1}}) ||
                                      ask("8.3", Record{{"baseItemId", best}}))) {
        }
}

// --- What he tells

std::string Traveller::news() {
    std::string news;
    // The set known outlasts the call, so a thing is told only on the first evening that it turns
    // up.
    auto tell = [&](const std::string& what) {
        if (known.insert(what).second) news += " " + what;
    };
    for (const Value& module : role()["openSystems"].items()) tell(nameOf(DIC_MODULES, module));
    for (const Value& partner : partners()) tell(nameOf(DIC_BASE_PARTNER, partner["fatherid"]));
    const Value story = row(DIC_SECTION_DETAIL, role()["storyIndex"]);
    if (level() >= story["power"].number()) tell("《" + story["storyName"].text() + "》");
    // These are the points he would fight next, so a chapter is told when it lies before him, not
    // when it is done.
    const std::pair<int, int> next[] = {{MODULE_COPY, role()["duplicateIndex"].integer() + 1},
                                        {MODULE_COPY_ELITE, nextElite()},
                                        {MODULE_COPY_HERO, nextHero()}};
    for (auto [module, point] : next)
        if (const Value chapter = row(tableOf(point), point)["duplicate"];
            isOpen(module) && !chapter.isNothing())
            tell("副本" + nameOf(DIC_COPY_SECTION, chapter));
    for (const Value::Entry& hold : LocalServer::table(DIC_SEKKOKUATTACK_STRONGHOLD).fields())
        if (isOpen(MODULE_SEKKOKU) && level() >= splitText(hold.value["lvLimit"], ':')[1].number())
            tell("据点" + hold.value["name"].text());
    if (isOpen(MODULE_HIDDENFAMILY)) tell(nameOf(DIC_HIDDEN_FAMILY, role().own("13.0")["practiceId"]));
    for (const Value& area : role().own("25.0")["completes"].items()) tell(nameOf(DIC_EXPLORE, area));
    for (const Value& trial : role().own("18.0")["details"].items())
        if (isOpen(MODULE_HERO_TRIAL) && trial["level"].number() > 1)
            tell(nameOf(DIC_HERO_TRIAL, trial["baseKey"]) + trial["level"].text());
    return news;
}

std::string Traveller::lacks() {
    constexpr size_t TOLD = 3;
    std::vector<std::pair<int, std::string>> most;
    // Takes the counts out and leaves lacked empty for the next day. The number stands first in
    // the pair, so sorting puts the most frequent in front: A 2, B 5, C 2 and D 1 give " B C A".
    for (auto& [what, times] : std::exchange(lacked, {})) most.emplace_back(times, what);
    std::ranges::sort(most, std::greater());
    std::string text;
    for (size_t i = 0; i < std::min(TOLD, most.size()); i++) text += " " + most[i].second;
    return text;
}

Value Traveller::longestFight() {
    // The count goes back together with the report, or a shorter fight of the next day could never
    // become its longest. Without a fight since the last call the result is nothing.
    mostBlows = 0;
    return std::exchange(longest, {});
}
