/*
 * Runs the sect's hall with three tabs: the sect itself, its members and its applicants. PAGES
 * ties each tab to a panel and to the ModelGuild request that feeds it, and look sends the request
 * of the chosen one. Answers arrive as news, upon which updateView, updateMember or updateApply
 * draws its part from the model, whichever tab is in front. The constructor calls all three once,
 * so that what the model holds already is seen before any answer.
 */
#include "game/sect/hall/guild_view.h"

#include "engine/widgets/bar.h"
#include "engine/widgets/list_view.h"
#include "game/account/model_user.h"
#include "game/common/keep_looking.h"
#include "game/common/written.h"
#include "game/sect/hall/guild_dynamic_view.h"
#include "game/sect/hall/guild_member_view.h"
#include "game/sect/hall/guild_rank.h"
#include "game/sect/hall/guild_set.h"
#include "game/sect/questions.h"
#include "game/text/texts.h"

// Tabs count from 1 and PAGES from 0: tab 3, the applicants, is PAGES[2].
static constexpr int INFO = 1, APPLIES = 3;
// Each tab's page, and what asks for what it shows: when it is chosen, and again and again.
static constexpr struct {
    const char* panel;
    // A pointer to a member function, so that look can call the page's request on the model
    // without a switch over the tabs.
    void (ModelGuild::*ask)();
} PAGES[] = {{"guildInfoPanel", &ModelGuild::reqGuildData},
             {"guildMemberPanel", &ModelGuild::reqGuildMemberData},
             {"guildApplyPanel", &ModelGuild::reqApplyListData}};
static constexpr int LONGEST_NOTICE = 40;
// How far a finger that taps a member may move: then the list has moved by 20.
static constexpr float TAP_MOVES = 32;

GuildView::GuildView(Value given) : BaseView(moduleName, std::move(given)) {
    loadSheet("guild0");
    loadLayout("guild");
    setHandle("btnClose", [this] { close(); });
    setHandle("btnSet", [] { popup<GuildSet>(); });
    setHandle("btnRank", [] { popup<GuildRank>(); });
    setHandle("btnDynamic", [] { popup<GuildDynamicView>(); });
    setHandle("btnExit", [this] {
        // The request goes out only after the yes, which may come late, so the callback is bound
        // to the window's lifetime.
        askToLeaveSect(
            lifetime().guard([this] { model<ModelGuild>().reqExitGuildData(untilAnswered("btnExit")); }));
    });
    amend("btnAmendOut", "LabelNoticeOut", SectText::Notice);
    amend("btnAmendIn", "LabelNoticeIn", SectText::Internals);

    listen(model<ModelGuild>(), ModelGuild::GUILD_DATA_BACK, [this] { updateView(); });
    listen(Event::GUILD_EXPS_CHANGE, [this] { updateView(); });
    listen(model<ModelGuild>(), ModelGuild::GUILD_UPDATE_MEMBER, [this] { updateMember(); });
    listen(model<ModelGuild>(), ModelGuild::GUILD_APPLYLIST_BACK, [this] { updateApply(); });
    // It is gone before the grounds are.
    listen(model<ModelGuild>(), ModelGuild::LEFT, [this] { after(0.5, [this] { close(); }); });

    getWidget<ListView>("meberScrollView").setTapDistance(TAP_MOVES);
    // This has to come before the updates below: updateView reads the chosen tab, and updateApply
    // puts a red point on one.
    tabs.set(*this, {"btnInfo", "btnMembers", "btnApplies"}, [this](int tab) { show(tab); });
    updateView();
    updateMember();
    updateApply();
    keepLooking(*this, [this] { look(); });
}

void GuildView::show(int tab) {
    // The addresses are compared, so exactly one panel is shown: for tab 2 that is &PAGES[1], the
    // members' panel.
    for (const auto& page : PAGES) setVisible(page.panel, &page == &PAGES[tab - 1]);
    // A tab that is set before the window runs only switches the panels; keepLooking takes care of
    // the asking then.
    if (isRunning()) look();
}

void GuildView::look() {
    (model<ModelGuild>().*PAGES[tabs.getChosen() - 1].ask)();
}

// --- The sect

void GuildView::updateView() {
    const Sect* sect = model<ModelGuild>().getSect();
    // Without a sect he counts as no officer, so the buttons below are hidden in that case too.
    const bool isOfficer = sect && sect->isOfficer();
    for (const char* forOfficers : {"btnSet", "btnApplies", "btnAmendOut", "btnAmendIn"})
        setVisible(forOfficers, isOfficer);
    // His office may have changed while he looked.
    if (!isOfficer && tabs.getChosen() == APPLIES) tabs.choose(INFO);
    // The officers' buttons are settled by now. Without a sect the labels keep what they had.
    if (!sect) return;
    const auto [done, needed] = sect->getProgress();
    setText("guildNameLabel", sect->name);
    setText("guildLvLabel", "Lv." + std::to_string(sect->level));
    setText("guildMasterNameLabel", sect->leader);
    setText("guildMemberNumLabel",
            std::to_string(sect->members) + "/" + std::to_string(sect->getMemberCap()));
    setText("exploitLabel", sect->exploit);
    setText("progressBarLabel", numberToString(done) + "/" + numberToString(needed));
    // Multiplying first keeps the share: 30 of 40 is 3000 / 40 = 75, while 30 / 40 in whole
    // numbers would be 0.
    getWidget<Bar>("ProgressBar").setPercent(static_cast<float>(done * 100 / needed));
    setText("LabelNoticeOut", sect->notice);
    // Without internals the label keeps the words it had.
    if (!sect->internals.empty()) setText("LabelNoticeIn", sect->internals);
}

// A notice goes out when he confirms it. One that is refused comes back to where he wrote it.
void GuildView::amend(const char* name, const char* label, SectText which) {
    // The widgets called btnAmendOut and btnAmendIn are the input fields themselves, whatever
    // their names say.
    auto& input = getWidget<Input>(name);
    input.setReturnHandler([this, &input, label, which] {
        tidyText(input, LONGEST_NOTICE);
        // Read back only after tidyText has worked on the field, so that the tidied words are the
        // ones shown and sent.
        const std::string text = input.getText();
        // Nothing but spaces empties the field and goes no further, so a notice can't be blanked
        // this way.
        if (trimmed(text).empty()) return input.setText("");
        input.setText("");
        // The label shows the words at once, before any answer, so the callback has work only
        // after a refusal.
        setText(label, text);
        model<ModelGuild>().reqChangeNoticeData(which, text,
                                                lifetime().guard([this, &input, text](bool hasSucceeded) {
                                                    if (hasSucceeded) return;
                                                    // The labels are drawn from the model again. The
                                                    // refused words return only to an empty field, so
                                                    // that whatever he has begun to write since then
                                                    // isn't lost.
                                                    updateView();
                                                    if (input.getText().empty()) input.setText(text);
                                                }));
    });
}

// --- Who is there

void GuildView::updateMember() {
    fillList(
        "meberScrollView", model<ModelGuild>().getMembers(),
        [this](Cell& cell, const SectMember& member) {
            showPerson(cell, member.person);
            showOffice(cell, member.office);
            cell.setText("labelCombat", member.combat);
            cell.setText("labelDedication", member.dedication);
            // The player's own row gets no handler, so he can't open the window for himself.
            if (member.key != model<ModelUser>().getId())
                cell.setHandle(
                    [this, member] { GuildMemberView::show(member, lifetime().guard([this] { close(); })); });
        },
        &SectMember::key);
}

void GuildView::updateApply() {
    const auto& applicants = model<ModelGuild>().getApplicants();
    tabs.setRedVisible(APPLIES, model<ModelGuild>().checkGuildRed());
    setVisible("labelNobody", applicants.empty());
    fillList(
        "applyScrollView", applicants,
        [](Cell& cell, const Applicant& applicant) {
            showPerson(cell, applicant.person);
            // Emptied after showPerson, so it stays blank for applicants whatever that call put
            // there.
            cell.setText("labelOnline", "");
            cell.setText("labelCombat", numStringFormat(applicant.combat, SEVEN_DIGITS));
            auto& guild = model<ModelGuild>();
            // The handlers take the key and not the applicant, because the reference leads into
            // the model's list, which may have changed by the time a button is pressed.
            const int64_t key = applicant.applyKey;
            cell.setHandle("btnRefuse", [&guild, key] { guild.reqHandleApplyData(key, false); });
            cell.setHandle("btnAccept", [&guild, key] { guild.reqHandleApplyData(key, true); });
            // Both buttons go by the same key, so a refusal under way also rests the other one.
            cell.restWhile({"btnRefuse", "btnAccept"}, guild,
                           [&guild, key] { return guild.isDeciding(key); });
        },
        &Applicant::applyKey);
}
