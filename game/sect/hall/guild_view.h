#pragma once

#include "game/common/tabs.h"
#include "game/sect/model_guild.h"
#include "game/stage/base_view.h"

// The sect's hall: what it is, who belongs to it, and, for its officers, who wants to.
class GuildView : public BaseView {
public:
    static constexpr const char* moduleName = "game.views.guild.guildView";
    explicit GuildView(Value config = {});

private:
    void show(int tab);
    void look();
    void updateView();
    void updateMember();
    void updateApply();
    void amend(const char* input, const char* label, SectText which);

    Tabs tabs;
};
