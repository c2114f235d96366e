#pragma once

#include "game/battle/report.h"
#include "game/stage/base_view.h"

// What a fight with one of the sect's bosses has come to: the damage, the contribution that it brought, and
// what the last blow did.
class GuildFightResult : public BaseView {
public:
    static constexpr const char* moduleName = "game.views.guild.guildFightResult";
    explicit GuildFightResult(const FightReport& report);
    static void show(const FightReport& report);

private:
    void showKill(int boss);
};
