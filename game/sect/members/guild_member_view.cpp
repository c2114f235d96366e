/*
 * Shows one member and lets the leader change his office or expel him. The window keeps only his
 * key, and find looks him up in ModelGuild's list whenever his present state matters. Each
 * decision puts a question first, and he is looked up again after the yes, as he may have gone
 * meanwhile. The window closes when refresh no longer finds him, or on ModelGuild::GONE.
 */
#include "game/sect/members/guild_member_view.h"

#include "game/chat/chat_view.h"
#include "game/friends/model_friend.h"
#include "game/lineup/competition_room_battle_pre_view.h"
#include "game/sect/questions.h"
#include "game/stage/alert_view.h"

#include <algorithm>

void showOffice(const LayoutOwner& row, Office office) {
    // Plain members have no badge. For the others the picture's name ends in the enum's number, so
    // a value of 2 gives office2.png.
    row.setVisible("office", office != Office::Member);
    if (office != Office::Member)
        row.setPicture("office", "#guild/office" + std::to_string(static_cast<int>(office)) + ".png");
}

void GuildMemberView::show(const SectMember& member) {
    openOverMask(std::make_shared<GuildMemberView>(member.key), {.popup = true});
}

GuildMemberView::GuildMemberView(double key) : BaseView(moduleName), key(key) {
    loadSheet("guild0");
    loadLayout("guildMember");
    setHandle("btnClose", [this] { close(); });
    // A copy, so the three handlers that capture it keep his name, key and line-up as they were
    // when the window opened, whatever becomes of the list.
    const SectMember member = *find();
    setHandle("btnFriend", [member] { model<ModelFriend>().applyFriend(0, member.person.name); });
    setHandle("btnLineUp", [member] {
        CompetitionRoomBattlePreView::show(Record{{"formations", member.formations}});
    });
    setHandle("btnTalk", [this, member] {
        // This window has no reference to the hall, so it sends word through ModelGuild's events.
        // The chat opens after that and after its own closing.
        model<ModelGuild>().events.trigger(ModelGuild::HALL_CLOSES);
        close();
        ChatView::talkTo(member.key, member.person.name);
    });
    setHandle("btnPromote", [this] { promote(); });
    setHandle("btnDemote", [this] { demote(); });
    setHandle("btnExpel", [this] { expel(); });
    listen(model<ModelGuild>(), ModelGuild::GONE, [this] { close(); });
    listen(model<ModelGuild>(), {ModelGuild::MEMBERS_CHANGED, ModelGuild::SECT_CHANGED},
           [this] { refresh(); });
    refresh();
}

// The pointer leads into the model's own list and is null when the key isn't there. Don't keep it
// for later: a change of the list can leave it dangling, which is why the callbacks call find
// again.
const SectMember* GuildMemberView::find() const {
    const auto& members = model<ModelGuild>().getMembers();
    auto found = std::ranges::find(members, key, &SectMember::key);
    return found == members.end() ? nullptr : &*found;
}

void GuildMemberView::refresh() {
    const SectMember* member = find();
    if (!member) return close();
    showPerson(*this, member->person);
    setText("labelCombat", member->combat);
    showOffice(*this, member->office);
    const Sect* sect = model<ModelGuild>().getSect();
    setVisible("forLeader", sect && sect->office == Office::Leader);
}

// --- What the leader decides. The office that he was asked about is the one that changes.

void GuildMemberView::changeOffice(ModelGuild::JobChange change) {
    // Called after the yes, so he is looked up anew; if he has left by then, nothing is sent.
    const SectMember* member = find();
    if (!member) return;
    // The callback captures nothing of the window, so it may run after the window has closed.
    model<ModelGuild>().reqChangeJobData(*member, change, [](bool hasSucceeded) {
        if (hasSucceeded) AlertView::showMessage("职位变更成功");
    });
}

void GuildMemberView::promote() {
    const SectMember& member = *find();
    // The office is copied while the question opens. If he rises from member to deputy before the
    // yes, the two differ and nothing is sent, so one yes can't raise him by two steps.
    askToPromote(member.person.name, member.office == Office::Deputy,
                 lifetime().guard([this, office = member.office] {
                     if (const SectMember* now = find(); now && now->office == office)
                         changeOffice(ModelGuild::JobChange::Promote);
                 }));
}

void GuildMemberView::demote() {
    const SectMember& member = *find();
    if (member.office == Office::Member) return AlertView::showMessage("成员不能再降，已是最低职位");
    askToDemote(member.person.name,
                lifetime().guard([this] { changeOffice(ModelGuild::JobChange::Demote); }));
}

void GuildMemberView::expel() {
    askToExpel(find()->person.name, lifetime().guard([this] {
        // The guard outside covers the wait for the yes, and the one inside the wait for the
        // answer to the request, since the window may close during either.
        if (const SectMember* member = find())
            model<ModelGuild>().reqClearOutGuildData(*member, lifetime().guard([this](bool hasSucceeded) {
                if (hasSucceeded) close();
            }));
    }));
}
