#pragma once

#include "game/stage/base_view.h"

// Which members have hurt today's bosses most.
class GuildExportRank : public BaseView {
public:
    static constexpr const char* moduleName = "game.views.guild.guildExportRank";
    explicit GuildExportRank(Value config = {});

private:
    void refresh();
};
