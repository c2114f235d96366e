#pragma once

#include "game/stage/base_view.h"

// Darkness that covers the way into the sect and out of it, while the screens below change.
class GuildIntoScene : public BaseView {
public:
    static constexpr const char* moduleName = "game.views.guild.guildIntoScene";
    enum class Way { In, Out };
    explicit GuildIntoScene(Way way);
    static void show(Way way);

protected:
    // Nobody is guided through the dark.
    void onEnter() override {}
};
