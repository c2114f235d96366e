#pragma once

#include "game/stage/base_view.h"

// How the sect admits players, and the way to another name.
class GuildSet : public BaseView {
public:
    static constexpr const char* moduleName = "game.views.guild.guildSet";
    explicit GuildSet(Value config = {});

private:
    void refresh();

    // As he sets them, and as they were told last.
    struct Terms {
        bool needsReview = false;
        int enterLimit = 1;
    } terms, told;
};

// Another name for the sect, which costs something.
class GuildChange : public BaseView {
public:
    static constexpr const char* moduleName = "game.views.guild.guildChange";
    explicit GuildChange(Value config = {});

private:
    void rename();
};
