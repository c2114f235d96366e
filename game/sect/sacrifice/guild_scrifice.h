#pragma once

#include "game/sect/sacrifice/model_sacrifice.h"
#include "game/stage/base_view.h"

// What the members offer today, and the chests that it opens.
class GuildScrifice : public BaseView {
public:
    static constexpr const char* moduleName = "game.views.guild.guildScrifice";
    explicit GuildScrifice(Value config = {});

private:
    void addBoxes();
    void refresh();
    void offer(const Rite& rite);
};

// What a rite costs and brings, before it is done.
class GuildScrificeTips : public BaseView {
public:
    static constexpr const char* moduleName = "game.views.guild.guildScrificeTips";
    explicit GuildScrificeTips(const Rite& rite);
};
