// Sects: how they are founded, who belongs to one, and who wants to get in.
#include "localserver/sect.h"

#include "engine/base/files.h"
#include "engine/base/json.h"
#include "game/data/tables.h"
#include "game/session/def_guild.h"
#include "game/session/def_resource.h"
#include "game/text/texts.h"
#include "game/text/time_util.h"
#include "localserver/friends.h"
#include "localserver/local_server.h"

#include <algorithm>
#include <cmath>

using namespace Sects;

namespace {

// Founds sects, fills and empties them, and answers the requests that any role or plain member may
// make. The sects lie in one list that all roles share; all() makes it at the first call and
// brings each sect up to the present day, so the rest goes through all() or of(). Values are
// handles, so what is set in a sect or member found there is kept without storing it back. Members
// are roles or persons of the cast, told apart by "account", which is empty for the cast. Ways in
// and out run through join() and leave(), except that founders and roles arriving with a sect are
// added directly.
constexpr int HAS_SECT = 123001, FULL = 123002, NO_SECT = 123005, TOO_LOW = 123008, TOO_SOON = 123011,
              NO_MORE = 123012;
// So long who has left a sect stays without one, in milliseconds.
constexpr double BETWEEN_SECTS = 12 * 3600 * 1000;
// How long a sect of the first ones has taken for each of its levels, in milliseconds.
constexpr double A_LEVEL = 9.0 * 24 * 3600 * 1000;
// How much the others have offered when the day begins, and how much more for each level of the sect: for
// whoever does his part the third chest shines, and the last ones when the sect has grown.
constexpr double OFFERED_EARLY = 96, OFFERED_A_LEVEL = 9;
// So long an officer who isn't played takes to read an application.
constexpr double READING = 20;

// --- Members: a role, or one of the cast

// What nobody does twice a day by changing sects.
constexpr const char* DONE_TODAY[] = {"fights", "prayKey", "prayTime", "prayString"};

// An empty account marks a member whom nobody plays. The other functions test it before they call
// server.role(), which would take an empty account for the player's.
Value newMember(LocalServer& server, const Value& roleKey, int office, const Value& account = {}) {
    return Record{{"roleKey", roleKey},
                  {"officeKey", office},
                  {"account", account.text()},
                  {"dedication", 0},
                  {"since", server.now()}};
}

// Gives a member back what he did earlier today in a sect that he has left. leave() put it into
// the role's own "sect" together with leftAt; if a day has turned since then, it is out of date
// and the new member starts fresh.
void resumeDay(LocalServer& server, Value member) {
    const std::string account = member["account"].text();
    if (account.empty()) return;
    const Value before = server.role(account).own("sect");
    if (TimeUtil::getDaysPassed(before["leftAt"].number(), server.now()) > 0) return;
    for (const char* done : DONE_TODAY) member.set(done, before[done]);
}

// --- Sects

Value newSect(const Value& key, const std::string& name) {
    return Record{{"agencyKey", key},  {"agencyName", name}, {"notice", ""},    {"internals", ""},
                  {"level", 1},        {"exps", 0},          {"enterLimit", 1}, {"verify", 1},
                  {"members", List()}, {"applies", List()},  {"news", List()},  {"cleared", 0}};
}

// Builds the list from sects.json when there is none yet. The file names members and applicants by
// their keys alone, in order of rank: the first becomes leader, the second deputy, the others
// plain members.
Value firstSects(LocalServer& server) {
    Value sects = List();
    for (const Value& told :
         readJson(Files().require(SOURCE_FOLDER "localserver/sects.json"), "sects.json").items()) {
        Value sect = newSect(told["agencyKey"], told["agencyName"].text()), members = List(),
              applies = List();
        // This also brings in the bare keys under "members" and "applies"; the records built below
        // replace them.
        sect.merge(told);
        for (const Value& key : told["members"].items())
            members.add(newMember(server, key, std::min<int>(MEMBER, static_cast<int>(members.size()) + 1)));
        // They have done their part of what it has become, those of long standing more.
        for (size_t i = 0; i < members.size(); i++)
            members[static_cast<int>(i)].set(
                "dedication", std::floor(sect["exps"].number() / static_cast<double>(2 * i + 3)));
        for (const Value& key : told["applies"].items())
            applies.add(Record{{"applyKey", key}, {"roleKey", key}, {"account", ""}});
        sect.set("members", members);
        sect.set("applies", applies);
        // nameOf() needs the first member, so a sect in the file must have at least one. The
        // leader appears as founder and therefore gets no line for joining.
        log(server, sect, ORGANIZE_LOG_CREATE, nameOf(server, members[0]));
        for (const Value& member : members.items())
            if (!(member["officeKey"] == LEADER))
                log(server, sect, ORGANIZE_LOG_JOIN, nameOf(server, member));
        const Value news = sect["news"];
        const double age = A_LEVEL * sect["level"].number(), count = static_cast<double>(news.size());
        double left = count;
        // log() has stamped all lines with the present, so they are spread evenly over the age of
        // the sect, oldest first. At level 2 the age is 18 days, and three lines then lie 18, 12
        // and 6 days back.
        for (Value one : news.items()) one.set("createTime", server.now() - age * left-- / count);
        sects.add(sect);
    }
    return sects;
}

// Starts the day of a sect: at level 1 the others have already offered 96 + 9 = 105, at level 4 it
// is 132. The prayers of all members are cleared, so whatever should survive from earlier today
// has to be put in after this.
void beginDay(LocalServer& server, Value sect) {
    const double offered = OFFERED_EARLY + OFFERED_A_LEVEL * sect["level"].number();
    sect.merge(Record{{"day", server.now()}, {"scaleValue", offered}});
    for (Value member : sect["members"].items()) member.merge(Record{{"prayKey", 0}, {"prayString", ""}});
    beginCampaignDay(sect);
}

// --- Requests of those without a sect

void requireNoSect(LocalServer& server, Role& role) {
    if (role["agencyKey"].isYes()) throw Refusal{HAS_SECT};
    // The wait counts from quitAt, which is set on a request to quit, while leave() itself sets
    // only leftAt. Who quits at eight in the evening may go elsewhere from eight in the morning.
    if (server.now() < role.own("sect")["quitAt"].number() + BETWEEN_SECTS) throw Refusal{TOO_SOON};
}

// Founds a sect with the role as its leader. The refusals for name, level and an existing sect all
// come before pay(), so they cost nothing.
Value found(LocalServer& server, Role& role, const Value& fields) {
    const std::string name = fields["agencyName"].text();
    Value sects = all(server);
    requireNoSect(server, role);
    if (name.empty()) throw Refusal{WRONG};
    if (!sects.find("agencyName", name).isNothing()) throw Refusal{NAME_TAKEN};
    if (role["level"].number() < configured(0).number()) throw Refusal{TOO_LOW};
    role.pay(configured(1));
    // One more than the key of the last sect in the list: after 12 comes 13. It relies on new
    // sects being added at the end.
    Value sect = newSect(sects[static_cast<int>(sects.size()) - 1]["agencyKey"].number() + 1, name);
    sect.set("notice", fields["agencyNotice"]);
    sect["members"].add(newMember(server, role["id"], LEADER, role.account));
    // Those who had been waiting for a new one.
    for (const Value& person : LocalServer::cast().items())
        if (person["sect"].text().empty())
            sect["applies"].add(
                Record{{"applyKey", person["key"]}, {"roleKey", person["key"]}, {"account", ""}});
    // This comes before resumeDay(), because it clears the prayers that resumeDay() may bring
    // back. It also sets "day", so that the next all() doesn't begin the same day again and clear
    // them after all.
    beginDay(server, sect);
    resumeDay(server, sect["members"][0]);
    log(server, sect, ORGANIZE_LOG_CREATE, role["name"].text());
    sects.add(sect);
    withdrawApplications(server, role["id"]);
    role.set("agencyKey", sect["agencyKey"]);
    return Record();
}

Value list(LocalServer& server, Role& role, const Value& fields) {
    Value sects = List();
    for (const Value& sect : all(server).items()) {
        // Part of a name is enough, and an empty text is found in every name, so without one the
        // whole list is shown.
        if (sect["agencyName"].text().find(fields["agencyName"].text()) == std::string::npos) continue;
        const Value leader = leaderOf(sect);
        sects.add(Record{{"agencyKey", sect["agencyKey"]},
                         {"agencyName", sect["agencyName"]},
                         {"ceoKey", leader["roleKey"]},
                         {"ceoName", nameOf(server, leader)},
                         {"notice", sect["notice"]},
                         {"level", sect["level"]},
                         {"exps", sect["exps"]},
                         {"members", sect["members"].size()},
                         {"enterLimit", sect["enterLimit"]},
                         {"applyCount", sect["applies"].find("roleKey", role["id"]).isNothing() ? 0 : 1}});
    }
    return Record{{"organizes", sects}};
}

bool isLedByPlayer(const Value& sect) {
    return !leaderOf(sect)["account"].text().empty();
}

// A leader who isn't played agrees after a while.
void readApplications(LocalServer& server, const Value& sect) {
    // A played leader decides for himself. For the others an event is put on each applicant who is
    // a role; applicants from the cast have no account and just stay on the list. Calling this
    // again adds further events for the same application, which the handler of "sectAgrees" drops
    // once the first has let him in.
    if (isLedByPlayer(sect)) return;
    for (const Value& one : sect["applies"].items())
        if (const std::string account = one["account"].text(); !account.empty())
            server.role(account).later(READING, "sectAgrees", sect["agencyKey"]);
}

// Lets the role in at once where the sect doesn't verify, and otherwise puts him on the list.
// Whether there is still room is tested in join(), so an application to a full sect is accepted
// here. Applying twice leaves a single entry.
Value apply(LocalServer& server, Role& role, const Value& fields) {
    requireNoSect(server, role);
    Value sect = all(server).find("agencyKey", fields["organizeKey"]);
    if (sect.isNothing()) throw Refusal{NO_MORE};
    if (role["level"].number() < sect["enterLimit"].number()) throw Refusal{TOO_LOW};
    const Value application =
        Record{{"applyKey", role["id"]}, {"roleKey", role["id"]}, {"account", role.account}};
    if (!sect["verify"].isYes()) {
        join(server, sect, application);
        return Record{{"enter", 1}};
    }
    if (sect["applies"].find("roleKey", role["id"]).isNothing()) sect["applies"].add(application);
    readApplications(server, sect);
    return Record{{"enter", 0}};
}

// --- Requests of every member

// Without a sect it tells just that.
Value information(LocalServer& server, Role& role) {
    // Tested before of(), which would refuse a role without a sect, while this request has to get
    // an answer.
    if (!role["agencyKey"].isYes()) return Record{{"agencyKey", 0}};
    const Value sect = of(server, role), leader = leaderOf(sect);
    Value answer = Record{{"ceoKey", leader["roleKey"]},
                          {"ceoName", nameOf(server, leader)},
                          {"members", sect["members"].size()},
                          {"officeKey", memberOf(sect, role["id"])["officeKey"]},
                          {"exploit", role.amount(RESOURCE_GUILD)}};
    for (const char* own : {"agencyKey", "agencyName", "notice", "internals", "level", "exps", "enterLimit",
                            "verify", "scaleValue"})
        answer.set(own, sect[own]);
    return answer;
}

Value members(LocalServer& server, Role& role) {
    Value list = List();
    for (const Value& member : of(server, role)["members"].items()) list.add(describe(server, member));
    return Record{{"memberList", list}};
}

} // namespace

// --- What the other files need

Value Sects::all(LocalServer& server) {
    // The list is made once and then lives in the shared record. Each call also looks whether a
    // new day has begun for a sect and lets openCampaign() see the time, so reading the shared
    // list directly could show yesterday's state.
    Value shared = server.shared("sects");
    if (!shared.has("list")) shared.set("list", firstSects(server));
    for (Value sect : shared["list"].items()) {
        if (!sect.has("day") || TimeUtil::getDaysPassed(sect["day"].number(), server.now()) > 0)
            beginDay(server, sect);
        openCampaign(sect, server.now());
    }
    return shared["list"];
}

// The sect of the role as a handle. A role can carry the key of a sect without being among its
// members; he is then added on the spot, so even a request that only reads may change the sect.
Value Sects::of(LocalServer& server, Role& role) {
    Value sect = all(server).find("agencyKey", role["agencyKey"]);
    if (sect.isNothing()) throw Refusal{NO_SECT};
    if (!memberOf(sect, role["id"]).isNothing()) return sect;
    // Somebody who has played for long leads the sect that he comes with.
    leaderOf(sect).set("officeKey", DEPUTY);
    // The old leader has been made deputy just before, so only one member holds the office that
    // leaderOf() looks for. His dedication is taken from the resource he already owns instead of
    // starting at 0.
    Value member = newMember(server, role["id"], LEADER, role.account);
    member.merge(Record{{"since", 0}, {"dedication", role.amount(RESOURCE_GUILD)}});
    sect["members"].add(member);
    // He has come and risen since the last of its news.
    const Value news = sect["news"];
    log(server, sect, ORGANIZE_LOG_JOIN, role["name"].text());
    log(server, sect, ORGANIZE_LOG_CFIRST, "", role["name"].text());
    // Counted after both lines are in, because log() may have dropped old ones from the front. The
    // two new lines are moved into the time since the line before them: if that one is nine hours
    // old, they get six and three hours. There has to be such an earlier line.
    const int last = static_cast<int>(news.size()) - 1;
    const double before = news[last - 2]["createTime"].number(), since = server.now() - before;
    Value(news[last - 1]).set("createTime", before + since / 3);
    Value(news[last]).set("createTime", before + since * 2 / 3);
    return sect;
}

Value Sects::memberOf(const Value& sect, const Value& roleKey) {
    return sect["members"].find("roleKey", roleKey);
}

int Sects::memberCap(const Value& sect) {
    return LocalServer::row(DIC_GUILDGROW, sect["level"])["members"].integer();
}

Value Sects::configured(int field) {
    return splitText(LocalServer::setting("ORGANIZE_CONFIG"), '|')[field];
}

Value Sects::leaderOf(const Value& sect) {
    return sect["members"].find("officeKey", LEADER);
}

// Serves roles and cast alike: a role's partners come from his own record, the others' from
// LocalServer::other(). Each partner in the formation becomes one text of position, fatherid,
// level and quality, such as "2:1010:35:6"; those without a position are left out.
Value Sects::describe(LocalServer& server, const Value& member) {
    const Value key = member["roleKey"], person = personOf(server, key);
    Role* played = server.roleWith(key);
    const Value partners = played ? played->own("2.4")["partners"] : LocalServer::other(key)["partners"];
    Value formations = List();
    for (const Value& partner : partners.items())
        if (partner["position"].isYes())
            formations.add(partner["position"].text() + ":" + partner["fatherid"].text() + ":" +
                           partner["level"].text() + ":" + partner["quality"].text());
    return Record{{"roleKey", key},
                  {"name", person["name"]},
                  {"avatar", person["avatar"]},
                  {"level", person["level"]},
                  {"combat", person["combat"]},
                  {"offlineTime", person["offlineTime"]},
                  {"dedication", member["dedication"]},
                  {"officeKey", member["officeKey"]},
                  {"formations", formations}};
}

std::string Sects::nameOf(LocalServer& server, const Value& member) {
    return describe(server, member)["name"].text();
}

void Sects::log(LocalServer& server, Value sect, int kind, const std::string& operater,
                const std::string& targeter, const Value& extra) {
    constexpr size_t MOST = 50;
    // The newest line is always the last, and the 51st pushes out the first. firstSects() and of()
    // count on this order when they change the times.
    sect["news"].add(Record{{"operater", operater},
                            {"targeter", targeter},
                            {"doType", kind},
                            {"createTime", server.now()},
                            {"extraString", extra.text()}});
    if (sect["news"].size() > MOST) sect["news"].removeItem(0);
}

void Sects::withdrawApplications(LocalServer& server, const Value& roleKey) {
    for (Value sect : all(server).items())
        std::erase_if(sect["applies"].list(), [&](const Value& one) { return one["roleKey"] == roleKey; });
}

// Refuses a full sect before anything has changed, so the application then stays where it was. The
// applicant must be a Value of the caller's own and not a reference into the list "applies",
// because withdrawApplications() erases that entry and his account is read afterwards.
void Sects::join(LocalServer& server, Value sect, const Value& applicant) {
    if (sect["members"].size() >= static_cast<size_t>(memberCap(sect))) throw Refusal{FULL};
    const Value member = newMember(server, applicant["roleKey"], MEMBER, applicant["account"]);
    resumeDay(server, member);
    sect["members"].add(member);
    log(server, sect, ORGANIZE_LOG_JOIN, nameOf(server, member));
    withdrawApplications(server, applicant["roleKey"]);
    if (const std::string account = applicant["account"].text(); !account.empty())
        server.role(account).set("agencyKey", sect["agencyKey"]);
}

// Takes a member out and, if he was the leader, finds another. A role also gets today's deeds put
// aside for resumeDay(), which is why they are copied from the member before he is gone. The
// member has to be the caller's own Value, since the list it came from is changed here.
void Sects::leave(LocalServer& server, Value sect, const Value& member) {
    if (const std::string account = member["account"].text(); !account.empty()) {
        Role& role = server.role(account);
        role.set("agencyKey", 0);
        role.own("sect").set("leftAt", server.now());
        forgetSectTalk(role);
        for (const char* done : DONE_TODAY) role.own("sect").set(done, member[done]);
    }
    std::vector<Value>& members = sect["members"].list();
    std::erase_if(members, [&](const Value& one) { return one["roleKey"] == member["roleKey"]; });
    // An empty sect stays in the list; the request to quit removes it afterwards.
    if (members.empty() || !leaderOf(sect).isNothing()) return;
    // The lowest number is the highest office, so a deputy goes before a plain member. Among
    // equals the first in the list wins, the one who was added earliest.
    Value heir =
        *std::ranges::min_element(members, {}, [](const Value& one) { return one["officeKey"].number(); });
    heir.set("officeKey", LEADER);
    log(server, sect, ORGANIZE_LOG_CFIRST, "", nameOf(server, heir));
    // The new leader may be one who isn't played, and then applications that the old one had left
    // lying must be taken up.
    readApplications(server, sect);
}

// The experience is a total and isn't used up by a level, and one gain can bring several. If the
// rows of levels 1 and 2 say 100 and 300, a total of 350 leads from level 1 to 3, provided that
// row 3 asks for more. The last row of the table ends the climb, and the experience goes on
// growing. Only members who are roles are told.
void Sects::gain(LocalServer& server, Value sect, double exps) {
    const double all = sect["exps"].number() + exps;
    const int before = sect["level"].integer();
    int level = before;
    while (all >= LocalServer::row(DIC_GUILDGROW, level)["exps"].number() &&
           !LocalServer::row(DIC_GUILDGROW, level + 1).isNothing())
        level++;
    sect.merge(Record{{"exps", all}, {"level", level}});
    for (const Value& member : sect["members"].items())
        if (const std::string account = member["account"].text(); !account.empty())
            server.role(account).push("23.100", Record{{"level", level},
                                                       {"exps", all},
                                                       {"change", exps},
                                                       {"levelup", level > before ? 1 : 0},
                                                       {"changeType", AT_ONCE}});
}

// Counts twice on purpose: "dedication" belongs to this membership and starts at 0 when he joins,
// while the resource belongs to the role and goes with him to another sect.
void Sects::contribute(Role& role, Value member, double amount) {
    member.set("dedication", member["dedication"].number() + amount);
    role.give("1:" + std::to_string(RESOURCE_GUILD) + ":" + numberToString(amount));
}

void serveSect(LocalServer& server) {
    auto on = [&server](const char* service, Value (*answer)(LocalServer&, Role&, const Value&)) {
        // The function pointer is captured by value because it is a parameter that ends with this
        // call, while the handler stays with the server.
        server.on(service, [&server, answer](Role& role, const Value& fields) {
            return answer(server, role, fields);
        });
    };
    on("23.1", found);
    on("23.2", list);
    on("23.3", apply);
    server.on("23.0", [&server](Role& role, const Value&) { return information(server, role); });
    server.on("23.20", [&server](Role& role, const Value&) { return members(server, role); });
    server.on("23.10", [&server](Role& role, const Value&) {
        Value sect = of(server, role);
        // Written while he is still a member, so that his leaving stands in the news before the
        // line about a new leader that leave() may add.
        log(server, sect, ORGANIZE_LOG_QUIT, role["name"].text());
        leave(server, sect, memberOf(sect, role["id"]));
        role.own("sect").set("quitAt", server.now());
        // Whoever was the last to go leaves a sect without members, and that one is taken off the
        // list here.
        std::erase_if(all(server).list(), [](const Value& one) { return one["members"].empty(); });
        return Record();
    });
    server.on("23.19", [&server](Role& role, const Value&) {
        return Record{{"organizeNews", of(server, role)["news"]}};
    });
    server.onTime("sectAgrees", [&server](Role& role, const Value& key) {
        Value sect = all(server).find("agencyKey", key);
        const Value application = sect["applies"].find("roleKey", role["id"]);
        // Time has passed since he applied: he may have withdrawn, got in elsewhere, or a player
        // may lead the sect by now, who then decides himself. If join() refuses because the sect
        // is full, he isn't told that he is in.
        if (application.isNothing() || role["agencyKey"].isYes() || isLedByPlayer(sect)) return;
        join(server, sect, application);
        role.push("23.101", Record{{"message", DONE}});
    });
    serveSectOfficers(server);
    serveSacrifice(server);
    serveSectBosses(server);
}
