#pragma once

#include "game/stage/base_view.h"

// What has happened in the sect, the latest first.
class GuildDynamicView : public BaseView {
public:
    static constexpr const char* moduleName = "game.views.guild.guildDynamicView";
    explicit GuildDynamicView(Value config = {});
};
