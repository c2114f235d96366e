#pragma once

#include "game/sect/boss/model_guild_boss.h"
#include "game/stage/base_view.h"

// The chests of a boss who is down. Each member opens one, and all see what was in it.
class GuildBox : public BaseView {
public:
    static constexpr const char* moduleName = "game.views.guild.guildBox";
    explicit GuildBox(int boss);
    static void show(int boss);

private:
    void refresh();

    const int boss;
};
