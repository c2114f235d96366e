#pragma once

#include "game/sect/boss/model_guild_boss.h"
#include "game/stage/base_view.h"

// One chapter's bosses, one at a time: the player fights the one in sight, or opens one of his chests.
class GuildFightObj : public BaseView {
public:
    static constexpr const char* moduleName = "game.views.guild.guildFightObj";
    explicit GuildFightObj(int chapter);
    static void show(int chapter);

private:
    const GuildBoss* getBoss() const;
    void turn(int by);
    void showFigure(int by);
    void refresh();
    void act();

    const int chapter;
    // Which of them is in sight, from 0.
    int shown = 0;
};
