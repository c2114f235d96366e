#pragma once

#include "game/stage/base_view.h"

// All sects, the strongest first, and where the player's own stands.
class GuildRank : public BaseView {
public:
    static constexpr const char* moduleName = "game.views.guild.guildRank";
    explicit GuildRank(Value config = {});

private:
    void refresh();
};
