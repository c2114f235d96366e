#pragma once

#include "game/common/person.h"
#include "game/link/model.h"

#include <set>
#include <string>
#include <vector>

// A stretch of the sect's campaign, with five bosses.
struct BossChapter {
    int id = 0;
    // "第2关 落霞渡", and the picture of its title.
    std::string name, title;
    // What it takes: the sect's level, and the chapter before it, 0 for none.
    int sectLevel = 0, before = 0;
};

// Somebody whom all members fight together, one after the other.
struct GuildBoss {
    int id = 0, chapter = 0;
    // His row of the campaign, and that of the NPC who leads his team.
    Value row, npc;
    // The hit points of his whole team, and what is left of them.
    double maxHp = 0, hp = 0;
    // Chests stand open once he is down, as many as the sect can have members; each member takes one. Nothing
    // stands for one that is still closed, an award text for what somebody has found.
    std::vector<Value> boxes;
    // The player has taken his, which nobody knows before the server has told.
    bool isClaimTold = false, hasClaimed = false;

    bool operator==(const GuildBoss&) const = default;
    bool isDown() const { return hp <= 0; }
    bool hasChest() const { return isDown() && isClaimTold && !hasClaimed; }
};

// What a member has done to today's bosses.
struct BossDamage {
    int64_t key = 0;
    Person person;
    double harm = 0;

    bool operator==(const BossDamage&) const = default;
};

// The sect's campaign: a chapter a day, whose bosses all members wear down together.
class ModelGuildBoss : public Model {
public:
    ModelGuildBoss();
    // Raised when the campaign has changed, when the player has struck a boss or opened a chest, and when it
    // has been told who did most.
    static constexpr News GUILD_BOSSDATA_BACK{"GUILD_BOSSDATA_BACK"},
        GUILD_BOSSBOX_BACK{"GUILD_BOSSBOX_BACK"}, GUILD_UPDATE_EXPORTRANK{"GUILD_UPDATE_EXPORTRANK"};
    // The first two: what a window shows may be another.
    static constexpr std::initializer_list<News> CHANGES = {GUILD_BOSSDATA_BACK, GUILD_BOSSBOX_BACK};

    const std::vector<BossChapter>& getChapters() const { return chapters; }
    // Nothing when there is none.
    const BossChapter* getChapter(int id) const;
    // Its first boss, whose face stands for it, as a row of DIC_BASE_NPC.
    static Value getFace(int chapter);

    // --- How far the sect is

    // Asks for it, and when something is new GUILD_BOSSDATA_BACK follows. Whom the server doesn't name is as
    // he was, until the next day.
    void reqGuildFightData();
    bool isKnown() const { return today > 0; }
    int getToday() const { return today; }
    // What the leader has chosen for tomorrow.
    int getTomorrow() const { return tomorrow; }
    bool checkBossIsOver(int chapter) const { return chapter == 0 || cleared.contains(chapter); }
    bool checkBossIsFightTaday(int chapter) const { return clearedToday.contains(chapter); }
    // Whether its bosses can be fought today, or have been.
    bool isOpen(int chapter) const { return chapter == today || checkBossIsFightTaday(chapter); }
    // The last chapter that was ever cleared; 0 for none.
    int getHighest() const { return cleared.empty() ? 0 : *cleared.rbegin(); }
    void reqSetBossData(int chapter);

    // --- The bosses of the chapters up to today's

    std::vector<const GuildBoss*> getBosses(int chapter) const;
    const GuildBoss* getBoss(int id) const;
    // How much of a chapter's bosses is left, in percent.
    double getPercent(int chapter) const;
    int getFightsLeft() const;

    // The battle follows. `done` hears whether the server has agreed.
    void reqFightBossData(int boss, Done done);
    // GUILD_BOSSBOX_BACK follows. Chests are counted from 1.
    void reqGetBossBoxData(int boss, int box, Done done = {});

    // Who has done most, from the top: GUILD_UPDATE_EXPORTRANK follows.
    void reqExportData();
    const std::vector<BossDamage>& getRanking() const { return ranking; }

    // A boss is down whose chest waits where the player can get to it, or he can still fight today.
    bool checkGuildFightBoxRed() const;
    bool checkGuildFightBossRed() const { return isKnown() && getFightsLeft() > 0; }

private:
    void catchUp() override { reqGuildFightData(); }
    void forget();
    void beginDay();
    void take(const Value& answer);
    void addBosses(int chapter);
    GuildBoss* find(int id);
    void openBoxes(GuildBoss& boss, const Value& receives) const;

    const std::vector<BossChapter> chapters;
    int today = 0, tomorrow = 0, fights = 0;
    // On which of the role's days the campaign was last told.
    int toldOn = 0;
    std::set<int> cleared, clearedToday;
    std::vector<GuildBoss> bosses;
    std::vector<BossDamage> ranking;
};
