// What a sect's officers decide: who gets in, what it says of itself, and who has which office.
#include "game/session/def_guild.h"
#include "localserver/local_server.h"
#include "localserver/sect.h"

#include <algorithm>

using namespace Sects;

namespace {

// Answers the requests with which officers run their sect. Each handler starts with requireOffice,
// which finds the sect of the asking role and refuses if his office is too low. Deputies may
// handle applications, texts, the name and the entry rules, while offices and expulsions are the
// leader's. The handlers that act on another member also pass through requireOther, which keeps
// the leader himself out of reach. Changes are made in the sect's own records, and players
// concerned by an acceptance or expulsion are told by a push.
constexpr int ANSWERED_ALREADY = 123013, NOT_HERE = 123014, LOWEST_ALREADY = 123018;

// The role's sect, if his office is at least that high.
Value requireOffice(LocalServer& server, Role& role, int office) {
    const Value sect = of(server, role);
    // A smaller number is a higher office, so asking for DEPUTY lets the leader through as well.
    if (memberOf(sect, role["id"])["officeKey"].number() > office) throw Refusal{NOT_ALLOWED};
    return sect;
}

Value applications(LocalServer& server, Role& role) {
    Value applies = List();
    for (const Value& one : requireOffice(server, role, DEPUTY)["applies"].items()) {
        // Name, level and the rest are looked up now instead of being taken from the application,
        // which supplies just the two keys.
        const Value person = describe(server, one);
        applies.add(Record{{"applyKey", one["applyKey"]},
                           {"roleKey", one["roleKey"]},
                           {"name", person["name"]},
                           {"avatar", person["avatar"]},
                           {"level", person["level"]},
                           {"combat", person["combat"]}});
    }
    return Record{{"applies", applies}};
}

Value answerApplication(LocalServer& server, Role& role, const Value& fields) {
    Value sect = requireOffice(server, role, DEPUTY);
    const Value application = sect["applies"].find("applyKey", fields["applyKey"]);
    // Two officers may have the same list open. Whoever answers second no longer finds the
    // application and is told so.
    if (application.isNothing()) throw Refusal{ANSWERED_ALREADY};
    if (fields["accept"].isYes()) {
        join(server, sect, application);
        // An empty account means that nobody plays this member, so there is no one to notify.
        if (const std::string account = application["account"].text(); !account.empty())
            server.role(account).push("23.101", Record{{"message", DONE}});
    }
    // Accepted or declined, the application goes. It is removed after join, so that it stays on
    // the list if joining throws.
    std::erase_if(sect["applies"].list(),
                  [&](const Value& one) { return one["applyKey"] == fields["applyKey"]; });
    return Record();
}

Value write(LocalServer& server, Role& role, const Value& fields) {
    constexpr int NOTICE = 1, INTERNALS = 2, NAME = 3;
    Value sect = requireOffice(server, role, DEPUTY);
    const Value content = fields["content"];
    switch (fields["modifyType"].integer()) {
    case NOTICE:
        sect.set("notice", content);
        break;
    case INTERNALS:
        sect.set("internals", content);
        break;
    case NAME:
        if (content.text().empty()) throw Refusal{WRONG};
        if (!all(server).find("agencyName", content).isNothing()) throw Refusal{NAME_TAKEN};
        // Payment stands between the checks and the change: an empty or taken name costs nothing,
        // and if paying throws, the old name stays.
        role.pay(configured(2));
        sect.set("agencyName", content);
        break;
    default:
        throw Refusal{WRONG};
    }
    return Record();
}

// Somebody who still belongs to it, and doesn't lead it.
Value requireOther(const Value& sect, const Value& key) {
    Value member = memberOf(sect, key);
    if (member.isNothing()) throw Refusal{NOT_HERE};
    // Because of this a leader can neither expel himself nor change his own office. He gives up
    // the lead by raising a deputy.
    if (member["officeKey"] == LEADER) throw Refusal{WRONG};
    return member;
}

Value changeOffice(LocalServer& server, Role& role, const Value& fields) {
    constexpr int RAISE = 1;
    Value sect = requireOffice(server, role, LEADER), member = requireOther(sect, fields["memberKey"]);
    const int office = member["officeKey"].integer();
    const std::string name = nameOf(server, member), leader = role["name"].text();
    if (!(fields["doType"] == RAISE)) {
        // A value of "doType" other than RAISE lowers. Only a deputy has an office to lose, as the
        // leader was sorted out by requireOther.
        if (office != DEPUTY) throw Refusal{LOWEST_ALREADY};
        member.set("officeKey", MEMBER);
        log(server, sect, ORGANIZE_LOG_ROFFICE, leader, name);
    } else if (office == DEPUTY) {
        // Raising goes one step at a time, from member to deputy and from deputy to leader. The
        // second step is a handover: the old leader becomes a deputy in the same request, so that
        // the sect doesn't end up with two leaders.
        memberOf(sect, role["id"]).set("officeKey", DEPUTY);
        member.set("officeKey", LEADER);
        log(server, sect, ORGANIZE_LOG_CFIRST, leader, name);
    } else {
        member.set("officeKey", DEPUTY);
        log(server, sect, ORGANIZE_LOG_UOFFICE, leader, name);
    }
    return Record();
}

Value expel(LocalServer& server, Role& role, const Value& fields) {
    Value sect = requireOffice(server, role, LEADER);
    const Value member = requireOther(sect, fields["memberKey"]);
    // Logged before leave, while the member still belongs to the sect.
    log(server, sect, ORGANIZE_LOG_REMOVE, role["name"].text(), nameOf(server, member));
    leave(server, sect, member);
    if (const std::string account = member["account"].text(); !account.empty())
        server.role(account).push("23.103", Record{{"message", DONE}});
    return Record();
}

Value settle(LocalServer& server, Role& role, const Value& fields) {
    // Both settings are replaced in each call. The client's "lv" is kept as "enterLimit".
    requireOffice(server, role, DEPUTY)
        .merge(Record{{"verify", fields["verify"]}, {"enterLimit", fields["lv"]}});
    return Record();
}

} // namespace

void serveSectOfficers(LocalServer& server) {
    // Spares each handler its own lambda. The function pointer is captured by value, because the
    // parameter is gone when the handler runs, whereas the server is captured by reference and has
    // to outlive its handlers.
    auto on = [&server](const char* service, Value (*answer)(LocalServer&, Role&, const Value&)) {
        server.on(service, [&server, answer](Role& role, const Value& fields) {
            return answer(server, role, fields);
        });
    };
    on("23.4", answerApplication);
    on("23.6", settle);
    on("23.7", write);
    on("23.8", changeOffice);
    on("23.9", expel);
    // Takes no fields, so it doesn't fit the signature that the helper expects.
    server.on("23.5", [&server](Role& role, const Value&) { return applications(server, role); });
}
