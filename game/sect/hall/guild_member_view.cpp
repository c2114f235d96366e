/*
 * Shows one sect member and carries out what a leader decides about him. The window keeps its own
 * copy of the member, which refresh renews by key from ModelGuild's list whenever members or sect
 * data change; once the key is missing there, the window closes. Promoting, demoting and expelling
 * each put a question first, and the request goes out only from the confirmed answer.
 */
#include "game/sect/hall/guild_member_view.h"

#include "game/chat/chat_view.h"
#include "game/friends/model_friend.h"
#include "game/lineup/competition_room_battle_pre_view.h"
#include "game/sect/questions.h"
#include "game/stage/alert_view.h"

#include <algorithm>

void showOffice(const LayoutOwner& row, Office office) {
    // An unknown office hides the badge. For the others the picture's name is made from the enum's
    // number, so that a value of 2 gives office2.png.
    row.setVisible("office", office != Office::Unknown);
    if (office != Office::Unknown)
        row.setPicture("office", "#guild/office" + std::to_string(static_cast<int>(office)) + ".png");
}

void GuildMemberView::show(const SectMember& member, std::function<void()> leave) {
    openOverMask(std::make_shared<GuildMemberView>(member, std::move(leave)), {.popup = true});
}

GuildMemberView::GuildMemberView(SectMember shown, std::function<void()> leave)
    : BaseView(moduleName), member(std::move(shown)), leave(std::move(leave)) {
    loadSheet("guild0");
    loadLayout("guildMember");
    setHandle("btnClose", [this] { close(); });
    setHandle("btnFriend", [this] { model<ModelFriend>().applyFriend(0, member.person.name); });
    restWhile({"btnFriend"}, model<ModelFriend>(),
              [this] { return model<ModelFriend>().isApplying(0, member.person.name); });
    setHandle("btnLineUp", [this] {
        CompetitionRoomBattlePreView::show(Record{{"formations", member.formations}});
    });
    setHandle("btnTalk", [this] {
        // The constructor's parameter has the same name and has been moved from, so the field is
        // reached through this.
        this->leave();
        close();
        ChatView::talkTo(member.key, member.person.name);
    });
    setHandle("btnPromote", [this] { promote(); });
    setHandle("btnDemote", [this] { demote(); });
    setHandle("btnExpel", [this] { expel(); });
    listen(model<ModelGuild>(), {ModelGuild::GUILD_UPDATE_MEMBER, ModelGuild::GUILD_DATA_BACK},
           [this] { refresh(); });
    refresh();
}

void GuildMemberView::refresh() {
    const auto& members = model<ModelGuild>().getMembers();
    auto found = std::ranges::find(members, member.key, &SectMember::key);
    if (found == members.end()) return closeWithWindows();
    // The handlers read this field when they are pressed, so the new copy gives them his present
    // office and line-up too.
    member = *found;
    showPerson(*this, member.person);
    setText("labelCombat", member.combat);
    showOffice(*this, member.office);
    const Sect* sect = model<ModelGuild>().getSect();
    // The leader's buttons also stay away while the office is unknown, because promote and demote
    // both go by it.
    setVisible("forLeader", sect && sect->office == Office::Leader && member.office != Office::Unknown);
}

// --- What the leader decides. The office that he was asked about is the one that changes.

void GuildMemberView::changeOffice(ModelGuild::JobChange change, Office asked) {
    // If he was a member when the question opened and is a deputy at the yes, nothing is sent.
    // Otherwise one yes could raise him by two steps.
    if (member.office != asked) return;
    const bool isRaised = change == ModelGuild::JobChange::Promote;
    auto answered = untilAnswered(isRaised ? "btnPromote" : "btnDemote");
    model<ModelGuild>().reqChangeJobData(member, change, [answered](bool hasSucceeded) {
        // The button's own callback has to hear of a refusal too, so it comes before the check.
        answered(hasSucceeded);
        if (hasSucceeded) AlertView::showMessage("职位变更成功");
    });
}

void GuildMemberView::promote() {
    // The office is copied when the question opens, since refresh may replace member before the
    // answer.
    askToPromote(member.person.name, member.office == Office::Deputy,
                 lifetime().guard([this, office = member.office] {
                     changeOffice(ModelGuild::JobChange::Promote, office);
                 }));
}

void GuildMemberView::demote() {
    if (member.office == Office::Member) return AlertView::showMessage("成员不能再降，已是最低职位");
    // Deputy is fixed as the office asked about, so changeOffice sends nothing if he holds another
    // one by then.
    askToDemote(member.person.name,
                lifetime().guard([this] { changeOffice(ModelGuild::JobChange::Demote, Office::Deputy); }));
}

void GuildMemberView::expel() {
    askToExpel(member.person.name, lifetime().guard([this] {
        model<ModelGuild>().reqClearOutGuildData(member, untilAnswered("btnExpel", [this](bool hasSucceeded) {
                                                     if (hasSucceeded) close();
                                                 }));
    }));
}
