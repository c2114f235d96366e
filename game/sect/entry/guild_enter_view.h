#pragma once

#include "game/common/tabs.h"
#include "game/sect/model_guild.h"
#include "game/stage/base_view.h"

#include <optional>
#include <vector>

// For those without a sect: they join one from the list, found their own, or look for one by its name.
class GuildEnterView : public BaseView {
public:
    static constexpr const char* moduleName = "game.views.guild.guildEnterView";
    explicit GuildEnterView(Value config = {});

private:
    void showSects();
    void showFound();
    static void showSect(Cell& cell, const SectEntry& sect);
    void create();

    Tabs tabs;
    // What the list says. It is asked for again and again, and a finger may be on its way.
    std::optional<std::vector<SectEntry>> shown;
    bool hasSearched = false;
};
