#pragma once

#include "game/sect/boss/model_guild_boss.h"
#include "game/stage/base_view.h"

// The campaign's chapters, with what is left of their bosses. Today's leads to them.
class GuildFight : public BaseView {
public:
    static constexpr const char* moduleName = "game.views.guild.guildFight";
    explicit GuildFight(Value config = {});

private:
    void refresh();
    static void show(Cell& cell, const BossChapter& chapter);
};

// Where the leader chooses tomorrow's chapter. It is settled when he closes the window.
class GuildSetFightObj : public BaseView {
public:
    static constexpr const char* moduleName = "game.views.guild.guildSetFightObj";
    explicit GuildSetFightObj(Value config = {});

private:
    void refresh();
    void show(Cell& cell, const BossChapter& chapter);
    void choose(int chapter, bool isTicked);
    void settle();

    // 0 is none.
    int chosen;
};

class GuildFightRule : public BaseView {
public:
    static constexpr const char* moduleName = "game.views.guild.guildFightRule";
    explicit GuildFightRule(Value config = {});
};
