#pragma once

#include "game/sect/model_guild.h"
#include "game/stage/base_view.h"

// Another member: everybody may talk with him, and the leader decides about his office.
class GuildMemberView : public BaseView {
public:
    static constexpr const char* moduleName = "game.views.guild.guildMemberView";
    // `leave` closes the hall, when the player goes on to talk with him.
    GuildMemberView(SectMember member, std::function<void()> leave);
    static void show(const SectMember& member, std::function<void()> leave);

private:
    void refresh();
    void promote();
    void demote();
    void expel();
    void changeOffice(ModelGuild::JobChange change, Office asked);

    // As the list had him last.
    SectMember member;
    const std::function<void()> leave;
};

// The badge with his office, as long as that is known.
void showOffice(const LayoutOwner& row, Office office);
