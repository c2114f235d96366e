#pragma once

#include "game/sect/model_guild.h"
#include "game/stage/base_view.h"

// Another member: everybody may talk with him, and the leader decides about his office.
class GuildMemberView : public BaseView {
public:
    static constexpr const char* moduleName = "game.views.guild.guildMemberView";
    explicit GuildMemberView(double key);
    static void show(const SectMember& member);

private:
    // As the list has him now; nothing when he has left.
    const SectMember* find() const;
    void refresh();
    void promote();
    void demote();
    void expel();
    void changeOffice(ModelGuild::JobChange change);

    const double key;
};

// The badge of an officer; members have none.
void showOffice(const LayoutOwner& row, Office office);
