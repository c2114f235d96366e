/*
 * Keeps the state of the sect's campaign: which chapters are cleared, how hurt each boss is, which
 * chests are open and who did how much damage. Bosses are built from the tables at full strength,
 * and the server's answers are then laid over them in take(), so whatever an answer leaves out
 * stays as it was until the day changes. Requests for a fight or a chest update the boss concerned
 * at once and raise news, and a fight that was answered also asks for the whole campaign again.
 * Windows read the state through the getters when the news arrives.
 */
#include "game/sect/boss/model_guild_boss.h"

#include "game/account/model_user.h"
#include "game/battle/fights.h"
#include "game/data/table_meta_helper.h"
#include "game/sect/model_guild.h"
#include "game/text/texts.h"

#include <algorithm>
#include <tuple>

// The daily fights among the rights of a VIP level.
static constexpr int FIGHTS = 6;
// Answers to a challenge that counts although there is no fight: the boss is down, the chapter is over.
static constexpr int DOWN_ALREADY = 500016, OVER_ALREADY = 500023;
static constexpr const char* MAP = "fight_xiemogucha.jpg";

// --- The tables

static std::vector<BossChapter> readChapters() {
    std::vector<BossChapter> all;
    for (const Value& row : TableMetaHelper::getDataInArray(DIC_GUILDBOSS_SECTION).items())
        all.push_back({row["id"].integer(), row["name"].text(), row["titleImg"].text(),
                       row["agencyLv"].integer(), row["beforeKey"].integer()});
    // The order is by id whatever the table's order is. The list is const once the model exists,
    // so pointers from getChapter() hold as long as the model does.
    std::ranges::sort(all, {}, &BossChapter::id);
    return all;
}

const BossChapter* ModelGuildBoss::getChapter(int id) const {
    auto found = std::ranges::find(chapters, id, &BossChapter::id);
    return found == chapters.end() ? nullptr : &*found;
}

// "2042:4:28:8" begins with the row of an NPC.
static Value npcOf(const Value& entry) {
    return TableMetaHelper::getRow(DIC_BASE_NPC, splitText(entry, ':')[0]);
}

// That of its first boss.
Value ModelGuildBoss::getFace(int chapter) {
    const Value rows = TableMetaHelper::filterRows(DIC_GUILDBOSS, chapter, "sectionKey");
    const auto first =
        std::ranges::min_element(rows.items(), {}, [](const Value& row) { return row["id"].number(); });
    if (first == rows.items().end()) return {};
    return npcOf(TableMetaHelper::getRow(DIC_INSTANCE_NPC, (*first)["npcTeamKey"])["leader"]);
}

// Attributes are pairs joined by '#': in "2:30#1:500" the second pair has the key 1, so the result
// is 500. Without such a pair it is 0.
static double hitPoints(const Value& npc) {
    constexpr int HP = 1;
    for (const Value& attribute : splitText(npc["attributes"], '#').items())
        if (const Value pair = splitText(attribute, ':'); pair[0] == HP) return pair[1].number();
    return 0;
}

// Unhurt, and with every chest closed.
static GuildBoss readBoss(const Value& row) {
    const Value team = TableMetaHelper::getRow(DIC_INSTANCE_NPC, row["npcTeamKey"]);
    GuildBoss boss{.id = row["id"].integer(),
                   .chapter = row["sectionKey"].integer(),
                   .row = row,
                   .npc = npcOf(team["leader"])};
    // The boss's points are the leader's plus those of each entry in baseNpcs: a leader with 1000
    // and two others with 300 each make 1600. Both maxHp and hp start from that sum.
    boss.maxHp = hitPoints(boss.npc);
    for (const Value& entry : splitText(team["baseNpcs"], '#').items()) boss.maxHp += hitPoints(npcOf(entry));
    boss.hp = boss.maxHp;
    return boss;
}

// --- How far the sect is

ModelGuildBoss::ModelGuildBoss() : chapters(readChapters()) {
    listen(home.get<ModelGuild>(), ModelGuild::GONE, [this] { forget(); });
    // The answer runs openBoxes() on each boss, which fits the number of chests to the sect's
    // present member cap.
    listen(home.get<ModelGuild>(), ModelGuild::GREW, [this] { reqGuildFightData(); });
}

void ModelGuildBoss::forget() {
    // With today at 0, isKnown() is false until the server has told of a campaign again.
    today = tomorrow = 0;
    cleared.clear();
    beginDay();
}

// Clears only what belongs to a single day; today, tomorrow and the chapters ever cleared remain.
// Since the bosses go too, take() builds them anew, whole and with closed chests.
void ModelGuildBoss::beginDay() {
    fights = 0;
    clearedToday.clear();
    bosses.clear();
    ranking.clear();
}

static std::set<int> readNumbers(const Value& text) {
    std::set<int> numbers;
    for (const Value& number : splitText(text, ':').items())
        if (number.integer() > 0) numbers.insert(number.integer());
    return numbers;
}

// What the server says is left of him: below 0 he is whole, and without a word he is as he was.
static void hurt(GuildBoss& boss, const Value& left) {
    // For a boss with 1000 points of which 600 are left: -1 gives 1000, 250 gives 250, 1200 is cut
    // to 1000, and no value leaves 600. A 0 stays 0, which means down.
    const double points = left.number(boss.hp);
    boss.hp = points < 0 ? boss.maxHp : std::min(points, boss.maxHp);
}

static std::vector<BossDamage> readRanking(const Value& details) {
    std::vector<BossDamage> ranking;
    for (const Value& one : details.items())
        ranking.push_back({one["roleKey"].id(),
                           {one["avatar"], one["name"].text(), one["level"].integer()},
                           one["harmValue"].number()});
    // The negated damage puts the highest first, and equal damage is ordered by key. That makes
    // the order independent of the server's, so the same ranking sent in another order doesn't
    // count as a change in reqGuildFightData().
    std::ranges::sort(ranking, {}, [](const BossDamage& one) { return std::pair(-one.harm, one.key); });
    return ranking;
}

void ModelGuildBoss::reqGuildFightData() {
    send("23.12", {}, [this](const Value& answer) {
        if (!succeeded(answer)) return;
        auto everything = [this] {
            // std::tuple built this way holds copies. With references, the snapshot would change
            // along with the members and the comparison below would find no difference.
            return std::tuple(today, tomorrow, fights, cleared, clearedToday, ranking, bosses);
        };
        const auto before = everything();
        take(answer);
        if (everything() != before) raise(GUILD_BOSSDATA_BACK);
    });
}

void ModelGuildBoss::take(const Value& answer) {
    const int day = home.get<ModelUser>().getDay();
    // exchange stores the new day and yields the old one. The reset has to come before the fields
    // are read, because those that are missing fall back on the current values, and yesterday's
    // count of fights would otherwise carry over.
    if (std::exchange(toldOn, day) != day) beginDay();
    today = answer["firstKey"].integer(today);
    tomorrow = answer["secondKey"].integer(tomorrow);
    fights = answer["fithtCount"].integer(fights);
    if (answer.has("sections")) cleared = readNumbers(answer["sections"]);
    if (answer.has("victorys")) clearedToday = readNumbers(answer["victorys"]);
    ranking = readRanking(answer["harmdetails"]);

    // Keeps the bosses of chapters up to today's: later ones go, missing ones are added, and those
    // already there keep their damage. If today goes from 3 to 2, chapter 3's bosses are dropped.
    // Pointers from getBosses() or getBoss() must not be held across this.
    std::erase_if(bosses, [this](const GuildBoss& boss) { return boss.chapter > today; });
    for (const BossChapter& chapter : chapters)
        if (chapter.id <= today && getBosses(chapter.id).empty()) addBosses(chapter.id);
    for (GuildBoss& boss : bosses) {
        // A chapter is cleared when all of its bosses are down.
        if (clearedToday.contains(boss.chapter)) boss.hp = 0;
        // Nothing as the list leaves the contents of the chests alone and only fits their number.
        openBoxes(boss, {});
    }
    for (const Value& state : answer["monsters"].items())
        if (GuildBoss* boss = find(state["monsterKey"].integer())) {
            hurt(*boss, state["lastValue"]);
            if (state.has("bossBox")) {
                // Until bossBox has been sent, isClaimTold stays false and hasChest() doesn't
                // announce a chest that the player may already have taken.
                boss->isClaimTold = true;
                boss->hasClaimed = state["bossBox"].isYes();
            }
            openBoxes(*boss, state["receives"]);
        }
}

void ModelGuildBoss::addBosses(int chapter) {
    const Value rows = TableMetaHelper::filterRows(DIC_GUILDBOSS, chapter, "sectionKey");
    for (const Value& row : rows.items()) bosses.push_back(readBoss(row));
    // GuildFightObj steps through a chapter's bosses by index, so this order decides who comes
    // first.
    std::ranges::sort(bosses, {}, &GuildBoss::id);
}

// Where the server lists those that stand open, all others are closed.
void ModelGuildBoss::openBoxes(GuildBoss& boss, const Value& receives) const {
    if (!receives.isNothing()) boss.boxes.clear();
    // After a clear, resize fills the list with Nothing, which stands for closed chests. Without a
    // sect there is no cap, and the size stays as it is.
    if (const Sect* sect = home.get<ModelGuild>().getSect())
        boss.boxes.resize(static_cast<size_t>(sect->getMemberCap()));
    for (const Value& found : receives.items())
        if (const auto at = static_cast<size_t>(found["index"].integer() - 1); at < boss.boxes.size())
            boss.boxes[at] = found["soemthing"];
}

void ModelGuildBoss::reqSetBossData(int chapter) {
    // The choice is stored when the answer comes, so until then getTomorrow() gives the earlier
    // one.
    ask("23.13", Record{{"sectionKey", chapter}}, [=, this](const Value&) { tomorrow = chapter; });
}

// --- The bosses

std::vector<const GuildBoss*> ModelGuildBoss::getBosses(int chapter) const {
    std::vector<const GuildBoss*> some;
    for (const GuildBoss& boss : bosses)
        if (boss.chapter == chapter) some.push_back(&boss);
    return some;
}

const GuildBoss* ModelGuildBoss::getBoss(int id) const {
    auto found = std::ranges::find(bosses, id, &GuildBoss::id);
    return found == bosses.end() ? nullptr : &*found;
}

GuildBoss* ModelGuildBoss::find(int id) {
    // The cast only takes off the const that getBoss() put on; the bosses themselves are not const
    // in this method.
    return const_cast<GuildBoss*>(getBoss(id));
}

// Weighs bosses by their points: with one of 1000 down and one of 3000 whole, 75 percent is left,
// not 50. A chapter without bosses gives 0 and no division by zero.
double ModelGuildBoss::getPercent(int chapter) const {
    double left = 0, whole = 0;
    for (const GuildBoss* boss : getBosses(chapter)) {
        left += boss->hp;
        whole += boss->maxHp;
    }
    return whole > 0 ? left * 100 / whole : 0;
}

int ModelGuildBoss::getFightsLeft() const {
    return TableMetaHelper::getVipNum(FIGHTS, home.get<ModelUser>().getVipLevel()) - fights;
}

void ModelGuildBoss::reqFightBossData(int boss, Done done) {
    requestFight({.service = "23.14",
                  .fields = Record{{"monsterKey", boss}},
                  .cause = FIGHT_REASON_GUILDBOSS,
                  .asker = Record{{"boss", boss}},
                  .map = MAP,
                  .answered = lifetime().guard([=, this](const Value& answer) {
                      const Value code = answer["message"];
                      // Both codes are treated as a spent fight although succeeded() may be false,
                      // and lastValue is applied for them too. The boss is searched by id because
                      // the list may have been rebuilt while the request was under way.
                      if (succeeded(answer) || code == DOWN_ALREADY || code == OVER_ALREADY) {
                          if (GuildBoss* found = find(boss)) hurt(*found, answer["lastValue"]);
                          fights++;
                      }
                      // Raised after the count and the points have changed, so that listeners read
                      // the new state. It is raised after a refusal as well.
                      raise(GUILD_BOSSBOX_BACK);
                      // Others strike, too, and the last blow opens the next chapter.
                      if (!answer.isNothing()) reqGuildFightData();
                      done(succeeded(answer));
                  }),
                  .lookAgain = [this] { catchUp(); }});
}

void ModelGuildBoss::reqGetBossBoxData(int id, int box, Done done) {
    ask(
        "23.15", Record{{"monsterKey", id}, {"index", box}},
        [this, id](const Value& answer) {
            GuildBoss* boss = find(id);
            if (!boss) return;
            // Both flags are set together: the claim is now known and made, so hasChest() turns
            // false and the red mark goes before listeners refresh.
            boss->isClaimTold = boss->hasClaimed = true;
            openBoxes(*boss, answer["receives"]);
            raise(GUILD_BOSSBOX_BACK);
        },
        std::move(done));
}

bool ModelGuildBoss::checkGuildFightBoxRed() const {
    // A waiting chest counts only in a chapter that is today's or was cleared today, since the
    // boss window closes for others.
    return std::ranges::any_of(
        bosses, [this](const GuildBoss& boss) { return boss.hasChest() && isOpen(boss.chapter); });
}

void ModelGuildBoss::reqExportData() {
    send("23.18", {}, [this](const Value& answer) {
        if (!succeeded(answer)) return;
        ranking = readRanking(answer["harmdetails"]);
        // Raised for each successful answer, even when the ranking is the same, unlike the news in
        // reqGuildFightData().
        raise(GUILD_UPDATE_EXPORTRANK);
    });
}
