#pragma once

#include "game/sect/boss/model_guild_boss.h"
#include "game/stage/base_view.h"

#include <optional>

// The campaign's chapters, with what is left of their bosses. Today's leads to them.
class GuildFight : public BaseView {
public:
    static constexpr const char* moduleName = "game.views.guild.guildFight";
    explicit GuildFight(Value config = {});

private:
    void refresh();
    static void show(Cell& cell, const BossChapter& chapter);

    // The chapter that the list has moved to.
    int today = 0;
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

    // What he has ticked: 0 is none, and nothing that he hasn't touched them.
    std::optional<int> chosen;
};

class GuildFightRule : public BaseView {
public:
    static constexpr const char* moduleName = "game.views.guild.guildFightRule";
    explicit GuildFightRule(Value config = {});
};
