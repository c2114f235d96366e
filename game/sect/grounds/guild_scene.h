#pragma once

#include "game/stage/base_view.h"

// The sect's valley. Each of its four buildings leads to something that the members do together, and has a
// mark while something waits there.
class GuildScene : public BaseView {
public:
    static constexpr const char* moduleName = "game.views.guild.guildScene";
    explicit GuildScene(Value config = {});

private:
    void showValley();
    void showMarks();
};
