/*
 * Turns the answers to the "23" requests into plain structs and raises an event when what is held
 * differs from before. The role's "agencyKey" says whether he has a sect, while the optional sect
 * here says what is known about it, so the first can be set while the second is still empty. An
 * answer about the sect goes through describe, and the member list then corrects offices and
 * numbers in readOffices. Every way in passes through enter and every way out through forget,
 * which wipes the old state before listeners hear of it.
 */
#include "game/sect/model_guild.h"

#include "game/account/main_controller.h"
#include "game/account/model_user.h"
#include "game/data/table_meta_helper.h"
#include "game/session/def_modules.h"

#include <algorithm>
#include <cmath>

// What the role's "agencyKey" is after joining. The server names the sect at the next login; until then it
// only matters that there is one.
static constexpr int SOME_SECT = 100;
// What the server answers to somebody who belongs to none.
static constexpr int NO_SECT = 123005;

// A sect that has just been founded is told as level 0.
static int levelOf(const Value& record, int known = 1) {
    return std::max(1, record["level"].integer(known));
}

static int memberCap(int level) {
    return TableMetaHelper::getRow(DIC_GUILDGROW, level)["members"].integer();
}

int Sect::getMemberCap() const {
    return memberCap(level);
}

Sect::Progress Sect::getProgress() const {
    // The table holds the total experience at which a level ends, and exps is a total too, so both
    // are measured from the end of the level before. If level 2 ends at 500 and level 3 at 1200, a
    // sect of level 3 with 700 has done 200 of 700. The lower bounds keep the part done from being
    // negative and the part needed from being zero.
    auto endOf = [](int level) { return TableMetaHelper::getRow(DIC_GUILDGROW, level)["exps"].number(); };
    const double begin = endOf(level - 1);
    return {std::max(0.0, exps - begin), std::max(1.0, endOf(level) - begin)};
}

std::string SectEntry::getMembers() const {
    return std::to_string(members) + "/" + std::to_string(memberCap(level));
}

// --- The records as the server sends them

static Office readOffice(const Value& told, Office known = Office::Unknown) {
    // The number is checked before the cast, so one outside the enum never becomes an Office: 2 is
    // a deputy, 0 and 4 become Unknown. A missing field keeps the known office.
    const int office = told["officeKey"].integer(static_cast<int>(known));
    const bool isThere =
        office >= static_cast<int>(Office::Leader) && office <= static_cast<int>(Office::Member);
    return isThere ? static_cast<Office>(office) : Office::Unknown;
}

// What it doesn't say is as it was.
static Sect readSect(const Value& told, const Sect& known) {
    // A field that is there but empty replaces the old text, so a notice can be cleared; only a
    // missing field keeps it.
    auto text = [&](const char* field, const std::string& before) {
        return told.has(field) ? told[field].text() : before;
    };
    return {.key = told["agencyKey"].id(known.key),
            .name = text("agencyName", known.name),
            .leader = text("ceoName", known.leader),
            .notice = text("notice", known.notice),
            .internals = text("internals", known.internals),
            .level = levelOf(told, known.level),
            .exps = told["exps"].number(known.exps),
            .members = told["members"].integer(known.members),
            .enterLimit = told["enterLimit"].integer(known.enterLimit),
            .needsReview = told.has("verify") ? told["verify"].isYes() : known.needsReview,
            .office = readOffice(told, known.office),
            .exploit = told["exploit"].number(known.exploit)};
}

static SectEntry readEntry(const Value& told) {
    // Unlike readSect there is nothing earlier to fall back on, so each answer has to carry the
    // whole entry.
    return {.key = told["agencyKey"].id(),
            .name = told["agencyName"].text(),
            .leader = told["ceoName"].text(),
            .notice = told["notice"].text(),
            .level = levelOf(told),
            .members = told["members"].integer(),
            .enterLimit = told["enterLimit"].integer(),
            .exps = told["exps"].number(),
            .hasApplied = told["applyCount"].number() > 0};
}

static Person readPerson(const Value& told) {
    return {.avatar = told["avatar"], .name = told["name"].text(), .level = told["level"].integer()};
}

static SectMember readMember(const Value& told) {
    const auto& user = model<ModelUser>();
    SectMember member{.key = told["roleKey"].id(),
                      .person = readPerson(told),
                      .combat = told["combat"].number(),
                      .dedication = told["dedication"].number(),
                      .office = readOffice(told),
                      .formations = told["formations"]};
    // The span comes in milliseconds and is kept as the moment he left: 90500 gives 90 seconds
    // before the server's present time. The player himself is never shown as away.
    const double left = told["offlineTime"].number();
    if (left > 0 && member.key != user.getId())
        member.person.away = user.getServerTime() - std::floor(left / 1000);
    return member;
}

// --- The player's sect

void ModelGuild::reqGuildData() {
    // A refusal changes nothing here; only catchUp draws conclusions from the code for having no
    // sect.
    send("23.0", {}, [this](const Value& answer) {
        if (succeeded(answer)) describe(answer);
    });
}

// Takes an answer about the sect as the new truth. An explicit key of 0 means he is out. The call
// of enter has to come before readSect, because it forgets the sect and would wipe what had just
// been read.
void ModelGuild::describe(const Value& told) {
    // An answer that names no sect says nothing new about whether he has one.
    if (!told["agencyKey"].id(home.get<ModelUser>().getSect())) return onDeletGuild();
    // He has been let in while nobody could tell him.
    if (!home.get<ModelUser>().getSect()) enter();
    const Sect now = readSect(told, sect.value_or(Sect()));
    // An empty optional differs from any sect, so the first description always raises the event.
    const bool isNew = sect != now;
    sect = now;
    // Asked on every description, even an unchanged one, since applicants come and go without the
    // sect itself changing.
    if (sect->isOfficer()) reqApplyListData();
    if (isNew) raise(GUILD_DATA_BACK);
}

// Fields that the change leaves out stay as they were. GREW goes out besides the general event
// because ModelSacrifice reads its progress anew on it; setExploit leaves it out, as the player's
// own contribution doesn't make the sect grow.
void ModelGuild::updateGuildExp(const Value& change) {
    if (!sect) return;
    sect->level = levelOf(change, sect->level);
    sect->exps = change["exps"].number(sect->exps);
    raise(Event::GUILD_EXPS_CHANGE);
    raise(GREW);
}

void ModelGuild::setExploit(const Value& push) {
    if (!sect) return;
    sect->exploit = push["totalValue"].number(sect->exploit);
    raise(Event::GUILD_EXPS_CHANGE);
}

// Whoever left, or wanted to get in, hears here whether he has a sect. He may have been taken into one while
// he read of others.
void ModelGuild::catchUp() {
    // The description comes first, because the lines after it go by whether there is a sect now.
    // The flag is only taken back when there is one, so somebody still without a sect keeps it for
    // the next time. At the end he gets the list that fits: the members of his own sect, or the
    // sects he could join.
    quietly([this] {
        send("23.0", {}, [this](const Value& answer) {
            if (succeeded(answer)) describe(answer);
            if (answer["message"] == NO_SECT) onDeletGuild();
            if (sect && std::exchange(isOnHisWay, false)) raise(JOINED);
            sect ? reqGuildMemberData() : reqGuildListData();
        });
    });
}

// --- Getting in and out

void ModelGuild::enter() {
    // Has to come first: forget sets "agencyKey" to 0 and would undo the line below. Listeners
    // therefore hear GONE on the way in as well.
    forget();
    home.get<ModelUser>().setRoleValue("agencyKey", SOME_SECT);
    home.get<MainController>().askForModules(List{MODULE_GUILD});
}

void ModelGuild::getIn() {
    // Taken back before JOINED is raised, so that catchUp doesn't raise it a second time.
    isOnHisWay = false;
    enter();
    raise(JOINED);
}

// Everything is cleared before GONE, so listeners already find no sect, no members and no role
// key. The lists of other sects stay, since they don't depend on his own.
void ModelGuild::forget() {
    home.get<ModelUser>().setRoleValue("agencyKey", 0);
    sect.reset();
    members.clear();
    applicants.clear();
    news = List();
    raise(GONE);
}

void ModelGuild::reqCreateData(const std::string& name, const std::string& notice, Done done) {
    // Set before the request goes out, so that catchUp can still raise JOINED if he turns out to
    // be in a sect before getIn has run.
    isOnHisWay = true;
    ask(
        "23.1", Record{{"agencyName", name}, {"agencyNotice", notice}}, [this](const Value&) { getIn(); },
        std::move(done));
}

void ModelGuild::reqGuildListData(const std::string& name) {
    // The name is copied into the callback, because it decides on arrival which list is filled: an
    // empty one means all sects, any other a search.
    send("23.2", Record{{"agencyName", name}}, [this, name](const Value& answer) {
        if (!succeeded(answer)) return;
        auto& list = name.empty() ? sects : found;
        list.clear();
        for (const Value& one : answer["organizes"].items()) list.push_back(readEntry(one));
        // Results of a search are only turned round. The full list is then sorted by experience,
        // and being stable the sort keeps the turned order among equals: A 50, B 80, C 50 becomes
        // B, C, A.
        std::ranges::reverse(list);
        if (name.empty())
            std::ranges::stable_sort(list, std::greater(), [](const SectEntry& one) { return one.exps; });
        raise(GUILD_REFERSH_GUILDLIST, Record{{"isSearch", !name.empty()}});
    });
}

void ModelGuild::reqApplyGuildData(int64_t sectKey, Done done) {
    isOnHisWay = true;
    ask(
        "23.3", Record{{"organizeKey", sectKey}},
        [this, sectKey](const Value& answer) {
            // 1 means that he is in at once. Otherwise an officer has to decide, and onAgreeGuild
            // brings him in later.
            if (answer["enter"] == 1) return getIn();
            isOnHisWay = false;
            // The same sect may stand in both lists, so both are marked without asking for them
            // again.
            for (auto* list : {&sects, &found})
                for (SectEntry& one : *list)
                    if (one.key == sectKey) one.hasApplied = true;
            raise(GUILD_APPLY_BACK);
        },
        std::move(done));
}

void ModelGuild::reqExitGuildData(Done done) {
    ask(
        "23.10", {},
        [this](const Value&) {
            // GONE comes before LEFT, so whoever hears LEFT finds the role without a sect.
            forget();
            raise(LEFT);
        },
        std::move(done));
}

void ModelGuild::onAgreeGuild() {
    isOnHisWay = false;
    // Somebody who already has a sect is left alone, since enter would throw away all that is
    // known of it. No JOINED is raised on this way.
    if (!home.get<ModelUser>().getSect()) enter();
}

// Also reached from describe and catchUp when an answer shows that he has no sect.
void ModelGuild::onDeletGuild() {
    forget();
    raise(Event::GUILD_EXIT_GUILD);
}

// --- Who is there

void ModelGuild::reqGuildMemberData() {
    send("23.20", {}, [this](const Value& answer) {
        if (!succeeded(answer)) return;
        std::vector<SectMember> now;
        for (const Value& one : answer["memberList"].items()) now.push_back(readMember(one));
        // The order of the enum puts the leader before deputies and members; within an office the
        // greater dedication comes first. The key settles ties, so the same members give the same
        // order in every answer and the comparison below finds no false change.
        std::ranges::sort(
            now, {}, [](const SectMember& one) { return std::tuple(one.office, -one.dedication, one.key); });
        // The new list is in place before the event goes out, and what exchange returns is the old
        // one to compare with.
        if (std::exchange(members, now) != now) raise(GUILD_UPDATE_MEMBER);
        // Done even when the list is unchanged, because the sect may have been described anew
        // since. An empty list is not taken as a count of 0.
        if (sect && !members.empty()) readOffices();
    });
}

// Offices change hands while others look.
void ModelGuild::readOffices() {
    // The sect is changed piece by piece below, and this copy shows at the end whether anything
    // really differs.
    const Sect before = *sect;
    sect->members = static_cast<int>(members.size());
    auto leader = std::ranges::find(members, Office::Leader, &SectMember::office);
    if (leader != members.end()) sect->leader = leader->person.name;
    auto own = std::ranges::find(members, home.get<ModelUser>().getId(), &SectMember::key);
    if (own != members.end() && own->office != Office::Unknown) sect->office = own->office;
    // Only for somebody who has just become an officer; describe asks for those who already are.
    if (sect->isOfficer() && !before.isOfficer()) reqApplyListData();
    if (*sect != before) raise(GUILD_DATA_BACK);
}

// Changes the list in place without sorting it; the order is put right when the next member list
// arrives.
void ModelGuild::setOffice(int64_t key, Office office) {
    for (SectMember& one : members)
        if (one.key == key) one.office = office;
    raise(GUILD_UPDATE_MEMBER);
}

void ModelGuild::reqChangeJobData(const SectMember& member, JobChange change, Done done) {
    // Worked out from the office he has now: promoting a member makes a deputy, promoting a deputy
    // makes a leader, and demoting gives a member. The callback keeps the key and this result, not
    // the reference, because the list may be replaced before the answer comes.
    const Office next = change == JobChange::Demote       ? Office::Member
                        : member.office == Office::Deputy ? Office::Leader
                                                          : Office::Deputy;
    // At once, so that a second promotion is never taken for the first: that would make him the leader.
    askFor("23.8", Record{{"memberKey", member.key}, {"doType", static_cast<int>(change)}},
           [this, key = member.key, next, done = std::move(done)](const Value& answer) {
               if (succeeded(answer)) setOffice(key, next);
               // Whoever makes somebody else the leader isn't it any more.
               reqGuildMemberData();
               if (done) done(succeeded(answer));
           });
}

void ModelGuild::reqClearOutGuildData(const SectMember& member, Done done) {
    // The member isn't taken out here; he disappears with the list that is asked for afterwards.
    ask(
        "23.9", Record{{"memberKey", member.key}}, [this](const Value&) { reqGuildMemberData(); },
        std::move(done));
}

void ModelGuild::reqApplyListData() {
    send("23.5", {}, [this](const Value& answer) {
        if (!succeeded(answer)) return;
        std::vector<Applicant> now;
        for (const Value& one : answer["applies"].items())
            now.push_back({one["applyKey"].id(), readPerson(one), one["combat"].number()});
        // The server's order is turned round before comparing, so that both sides of the
        // comparison are in the reader's order.
        std::ranges::reverse(now);
        if (std::exchange(applicants, now) != now) raise(GUILD_APPLYLIST_BACK);
    });
}

// Used for sending and for looking up a request under way, so both build the very same record.
static Value decision(int64_t applyKey, bool accept) {
    return Record{{"applyKey", applyKey}, {"accept", int{accept}}};
}

bool ModelGuild::isDeciding(int64_t applyKey) const {
    // The caller doesn't know which decision was made, so both are looked for.
    return isUnderWay("23.4", decision(applyKey, true)) || isUnderWay("23.4", decision(applyKey, false));
}

void ModelGuild::reqHandleApplyData(int64_t applyKey, bool accept) {
    // Only an acceptance changes who is in the sect, so a rejection doesn't ask for the members.
    auto accepted = [=, this](const Value&) {
        if (accept) reqGuildMemberData();
    };
    // The last callback ignores its result: the applicant leaves the list after a failure too, for
    // instance when he has joined elsewhere.
    ask("23.4", decision(applyKey, accept), accepted, [this, applyKey](bool) {
        std::erase_if(applicants, [=](const Applicant& one) { return one.applyKey == applyKey; });
        raise(GUILD_APPLYLIST_BACK);
    });
}

// --- What officers say and set

void ModelGuild::reqChangeNoticeData(SectText which, const std::string& content, Done done) {
    ask(
        "23.7", Record{{"modifyType", static_cast<int>(which)}, {"content", content}},
        [=, this](const Value&) {
            // He may have lost the sect while the request was on its way. Otherwise the
            // conditional picks the string itself, and the text that was sent is written into it.
            if (!sect) return;
            (which == SectText::Notice      ? sect->notice
             : which == SectText::Internals ? sect->internals
                                            : sect->name) = content;
            raise(GUILD_DATA_BACK);
        },
        std::move(done));
}

void ModelGuild::reqSetChangeData(bool needsReview, int enterLimit) {
    ask("23.6", Record{{"verify", needsReview ? 1 : 0}, {"lv", enterLimit}}, [=, this](const Value&) {
        if (!sect) return;
        sect->needsReview = needsReview;
        sect->enterLimit = enterLimit;
    });
}

// --- News

void ModelGuild::reqGuildDymicData() {
    // The request needs the sect's key, which is only known once the sect has been described.
    if (!sect) return;
    send("23.19", Record{{"organizeKey", sect->key}}, [this](const Value& answer) {
        if (!succeeded(answer)) return;
        // The order is turned in a copy, so the answer itself stays as it came.
        Value now = answer["organizeNews"].copy();
        std::ranges::reverse(now.list());
        if (std::exchange(news, now) != now) raise(GUILD_DYMICINFO);
    });
}
