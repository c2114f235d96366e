#pragma once

#include "game/sect/model_guild.h"
#include "game/stage/base_view.h"

// Another member: everybody may talk with him, and the leader decides about his office.
class GuildMemberView : public BaseView {
public:
    static constexpr const char* moduleName = "game.views.guild.guildMemberView";
    explicit GuildMemberView(SectMember member);
    static void show(const SectMember& member);

private:
    void refresh();
    void promote();
    void demote();
    void expel();
    void changeOffice(ModelGuild::JobChange change, Office asked);

    // As the list had him last.
    SectMember member;
};

// The badge with his office, as long as that is known.
void showOffice(const LayoutOwner& row, Office office);
