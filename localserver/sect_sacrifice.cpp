// What members offer every day, and the chests that it opens.
#include "game/data/tables.h"
#include "game/session/def_guild.h"
#include "game/text/texts.h"
#include "localserver/local_server.h"
#include "localserver/sect.h"

#include <algorithm>

// Lets each member make an offering, which adds to a value shared by the whole sect, and opens
// chests once that value is high enough. offer() charges the role, raises "scaleValue" and passes
// the gains on to the sect and the member. openBox() compares the shared value with a chest's
// threshold and notes the opened chest with the member, so everybody can open every chest for
// himself. The last service reports both sides together.
static constexpr int OFFERED_ALREADY = 123015, NOT_REACHED = 123016;

static bool hasOffered(const Value& member) {
    // "prayKey" holds the id of the rite that was chosen, so it serves as the flag as well.
    return member["prayKey"].isYes();
}

static Value offer(LocalServer& server, Role& role, const Value& fields) {
    Value sect = Sects::of(server, role), member = Sects::memberOf(sect, role["id"]);
    const Value rite = LocalServer::row(DIC_GUILDSCREICE, fields["prayKey"]);
    if (rite.isNothing()) throw Refusal{WRONG};
    if (hasOffered(member)) throw Refusal{OFFERED_ALREADY};
    // Comes after the refusals and before any change, so a refused offering costs nothing and a
    // payment that throws leaves the sect as it was.
    role.pay(rite["depletes"]);
    const Value gains = awardSplit(rite["something"]);
    member.merge(Record{{"prayKey", rite["id"]}, {"prayTime", server.now()}});
    sect.set("scaleValue", sect["scaleValue"].number() + rite["scaleValue"].number());
    // The rite's gains are told apart by position, not by kind: the first is the sect's
    // experience, the second the member's contribution. A table row must keep that order.
    Sects::gain(server, sect, gains[0][2].number());
    Sects::log(server, sect, ORGANIZE_LOG_EXP, role["name"].text(), "", gains[0][2]);
    Sects::contribute(role, member, gains[1][2].number());
    // Read after the gain, so the answer shows the sect as the offering has left it.
    return Record{{"scaleValue", sect["scaleValue"]}, {"level", sect["level"]}, {"exps", sect["exps"]}};
}

static Value openBox(LocalServer& server, Role& role, const Value& fields) {
    const Value sect = Sects::of(server, role), row = LocalServer::row(DIC_GUILDBOX, fields["baseKey"]);
    Value member = Sects::memberOf(sect, role["id"]);
    const std::string taken = member["prayString"].text();
    const bool isTaken = std::ranges::count(splitText(taken, ':').items(), fields["baseKey"]) > 0;
    if (isTaken) throw Refusal{Sects::OPEN_ALREADY};
    if (row.isNothing()) throw Refusal{WRONG};
    // The value is compared and not spent. With 60 reached, a chest at 50 opens for one member
    // after another and the sect still has 60.
    if (sect["scaleValue"].number() < row["someValue"].number()) throw Refusal{NOT_REACHED};
    // Grows from "" to "1" to "1:2", the form in which the check above splits it again.
    member.set("prayString", taken + (taken.empty() ? "" : ":") + fields["baseKey"].text());
    role.show(role.give(row["something"]));
    return Record();
}

void serveSacrifice(LocalServer& server) {
    server.on("23.11", [&server](Role& role, const Value& fields) { return offer(server, role, fields); });
    server.on("23.16", [&server](Role& role, const Value& fields) { return openBox(server, role, fields); });
    server.on("23.17", [&server](Role& role, const Value&) {
        const Value sect = Sects::of(server, role), member = Sects::memberOf(sect, role["id"]);
        // Those who aren't played have offered early.
        const auto count = std::ranges::count_if(sect["members"].items(), [](const Value& one) {
            return one["account"].text().empty() || hasOffered(one);
        });
        // A member who hasn't offered or opened anything may lack these fields, so they are turned
        // into 0 and an empty text for the client.
        return Record{{"prayTime", member["prayTime"].number()},
                      {"prayKey", member["prayKey"].number()},
                      {"prayString", member["prayString"].text()},
                      {"scaleValue", sect["scaleValue"]},
                      {"totalCount", count}};
    });
}
