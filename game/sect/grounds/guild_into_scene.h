#pragma once

#include "game/stage/base_view.h"

// Darkness that covers the way into the sect and out of it, while the screens below change.
class GuildIntoScene : public BaseView {
public:
    static constexpr const char* moduleName = "game.views.guild.guildIntoScene";
    // Into the sect, from a window that closes on the way; and out of it.
    static void enter(BaseView& from);
    static void leave();
    // `change` happens at that moment, when all is dark.
    GuildIntoScene(const std::string& words, double moment, std::function<void()> change);

protected:
    // Nobody is guided through the dark.
    void onEnter() override {}
};
