#include "game/sect/model_guild.h"

#include "game/account/main_controller.h"
#include "game/account/model_user.h"
#include "game/data/table_meta_helper.h"
#include "game/sect/red_points.h"
#include "game/session/def_modules.h"

#include <algorithm>
#include <cmath>

// What the role's "agencyKey" is after joining. The server names the sect at the next login; until then it
// only matters that there is one.
static constexpr int JOINED = 100;

// A sect that has just been founded is told as level 0.
static int levelOf(const Value& record) {
    return std::max(1, record["level"].integer());
}

static int memberCap(int level) {
    return TableMetaHelper::getRow(DIC_GUILDGROW, level)["members"].integer();
}

int Sect::getMemberCap() const {
    return memberCap(level);
}

Sect::Progress Sect::getProgress() const {
    auto endOf = [](int level) { return TableMetaHelper::getRow(DIC_GUILDGROW, level)["exps"].number(); };
    const double begin = endOf(level - 1);
    return {std::max(0.0, exps - begin), std::max(1.0, endOf(level) - begin)};
}

std::string SectEntry::getMembers() const {
    return std::to_string(members) + "/" + std::to_string(memberCap(level));
}

// --- The records as the server sends them

static Sect readSect(const Value& told) {
    return {.key = told["agencyKey"].number(),
            .name = told["agencyName"].text(),
            .leader = told["ceoName"].text(),
            .notice = told["notice"].text(),
            .internals = told["internals"].text(),
            .level = levelOf(told),
            .exps = told["exps"].number(),
            .members = told["members"].integer(),
            .enterLimit = told["enterLimit"].integer(),
            .needsReview = told["verify"].isYes(),
            .office = static_cast<Office>(told["officeKey"].integer()),
            .exploit = told["exploit"].number()};
}

static SectEntry readEntry(const Value& told) {
    return {.key = told["agencyKey"].number(),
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
    SectMember member{.key = told["roleKey"].number(),
                      .person = readPerson(told),
                      .combat = told["combat"].number(),
                      .dedication = told["dedication"].number(),
                      .office = static_cast<Office>(told["officeKey"].integer()),
                      .formations = told["formations"]};
    const double left = told["offlineTime"].number();
    if (left > 0 && member.key != user.getId())
        member.person.away = user.getServerTime() - std::floor(left / 1000);
    return member;
}

// --- The player's sect

void ModelGuild::reqGuildData() {
    send("23.0", {}, [this](const Value& answer) {
        if (succeeded(answer)) describe(answer);
    });
}

void ModelGuild::describe(const Value& told) {
    // He has been let in while nobody could tell him.
    if (!home.get<ModelUser>().getSect()) enter();
    sect = readSect(told);
    if (sect->isOfficer()) reqApplyListData();
    raise(SECT_CHANGED);
}

void ModelGuild::updateGuildExp(const Value& change) {
    if (!sect) return;
    sect->level = levelOf(change);
    sect->exps = change["exps"].number();
    raise(Event::GUILD_EXPS_CHANGE);
}

void ModelGuild::setExploit(const Value& push) {
    if (!sect) return;
    sect->exploit = push["totalValue"].number();
    raise(Event::GUILD_EXPS_CHANGE);
}

// Whoever left, or wanted to get in, hears here whether he has a sect.
void ModelGuild::catchUp() {
    send("23.0", {}, [this](const Value& answer) {
        if (succeeded(answer)) {
            describe(answer);
            return reqGuildMemberData();
        }
        forget();
        raise(HALL_CLOSES);
        raise(Event::GUILD_EXIT_GUILD);
        reqGuildListData();
    });
}

// --- Getting in and out

void ModelGuild::enter() {
    forget();
    home.get<ModelUser>().setRoleValue("agencyKey", JOINED);
    home.get<MainController>().askFor(List{MODULE_GUILD});
}

void ModelGuild::forget() {
    home.get<ModelUser>().setRoleValue("agencyKey", 0);
    sect.reset();
    members.clear();
    applicants.clear();
    news = List();
    raise(GONE);
    refreshSectRed();
}

void ModelGuild::reqCreateData(const std::string& name, const std::string& notice, Done done) {
    ask(
        "23.1", Record{{"agencyName", name}, {"agencyNotice", notice}}, [this](const Value&) { enter(); },
        std::move(done));
}

void ModelGuild::reqGuildListData(const std::string& name) {
    send("23.2", Record{{"agencyName", name}}, [this, name](const Value& answer) {
        if (!succeeded(answer)) return;
        auto& list = name.empty() ? sects : found;
        list.clear();
        for (const Value& one : answer["organizes"].items()) list.push_back(readEntry(one));
        std::ranges::reverse(list);
        if (name.empty())
            std::ranges::stable_sort(list, std::greater(), [](const SectEntry& one) { return one.exps; });
        raise(SECTS_LISTED, Record{{"isSearch", !name.empty()}});
    });
}

void ModelGuild::reqApplyGuildData(double sectKey, std::function<void()> joined) {
    ask("23.3", Record{{"organizeKey", sectKey}},
        [this, sectKey, joined = std::move(joined)](const Value& answer) {
            if (answer["enter"] == 1) {
                enter();
                return joined();
            }
            for (auto* list : {&sects, &found})
                for (SectEntry& one : *list)
                    if (one.key == sectKey) one.hasApplied = true;
            raise(APPLIED);
        });
}

void ModelGuild::reqExitGuildData(Done done) {
    ask(
        "23.10", {}, [this](const Value&) { forget(); }, std::move(done));
}

void ModelGuild::onAgreeGuild() {
    if (!home.get<ModelUser>().getSect()) enter();
}

void ModelGuild::onDeletGuild() {
    forget();
}

// --- Who is there

void ModelGuild::reqGuildMemberData() {
    send("23.20", {}, [this](const Value& answer) {
        if (!succeeded(answer)) return;
        members.clear();
        for (const Value& one : answer["memberList"].items()) members.push_back(readMember(one));
        std::ranges::sort(members, {}, [](const SectMember& one) {
            return std::tuple(one.office, -one.dedication, one.key);
        });
        if (sect) sect->members = static_cast<int>(members.size());
        raise(MEMBERS_CHANGED);
    });
}

void ModelGuild::reqChangeJobData(const SectMember& member, JobChange change, Done done) {
    ask(
        "23.8", Record{{"memberKey", member.key}, {"doType", static_cast<int>(change)}},
        [this, key = member.key, change](const Value&) {
            // At once, so that a second promotion is never taken for the first.
            for (SectMember& one : members)
                if (one.key == key)
                    one.office = change == JobChange::Demote    ? Office::Member
                                 : one.office == Office::Deputy ? Office::Leader
                                                                : Office::Deputy;
            // Whoever makes somebody else the leader isn't it any more.
            reqGuildData();
            reqGuildMemberData();
        },
        std::move(done));
}

void ModelGuild::reqClearOutGuildData(const SectMember& member, Done done) {
    ask(
        "23.9", Record{{"memberKey", member.key}}, [this](const Value&) { reqGuildMemberData(); },
        std::move(done));
}

void ModelGuild::reqApplyListData() {
    send("23.5", {}, [this](const Value& answer) {
        if (!succeeded(answer)) return;
        applicants.clear();
        for (const Value& one : answer["applies"].items())
            applicants.push_back({one["applyKey"].number(), readPerson(one), one["combat"].number()});
        std::ranges::reverse(applicants);
        raise(APPLICANTS_CHANGED);
        refreshSectRed();
    });
}

void ModelGuild::reqHandleApplyData(double applyKey, bool accept) {
    ask("23.4", Record{{"applyKey", applyKey}, {"accept", accept ? 1 : 0}}, {}, [this, applyKey](bool) {
        std::erase_if(applicants, [=](const Applicant& one) { return one.applyKey == applyKey; });
        raise(APPLICANTS_CHANGED);
        refreshSectRed();
    });
}

// --- What officers say and set

void ModelGuild::reqChangeNoticeData(SectText which, const std::string& content, Done done) {
    ask(
        "23.7", Record{{"modifyType", static_cast<int>(which)}, {"content", content}},
        [=, this](const Value&) {
            if (!sect) return;
            (which == SectText::Notice      ? sect->notice
             : which == SectText::Internals ? sect->internals
                                            : sect->name) = content;
            raise(SECT_CHANGED);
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
    if (!sect) return;
    send("23.19", Record{{"organizeKey", sect->key}}, [this](const Value& answer) {
        if (!succeeded(answer)) return;
        news = answer["organizeNews"].copy();
        std::ranges::reverse(news.list());
        raise(NEWS_TOLD);
    });
}
