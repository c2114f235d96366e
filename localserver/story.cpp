// The chapters of the story: their end, their fights, and the hearts that are won in them.
#include "localserver/story.h"

#include "game/battle/fights.h"
#include "game/data/tables.h"
#include "localserver/battle.h"
#include "localserver/intimacy.h"

#include <algorithm>

static constexpr int BEGUN = 1, WON = 2, ALL_DONE = 3;
// What refusals say (table 100).
static constexpr int ALL_READ = 102021, FIGHT_FIRST = 102022, LEVEL_TOO_LOW = 102023, WON_ALREADY = 102024;

static Value progress(Role& role) {
    return Record{{"story", role["storyIndex"]}, {"storyStatus", role["storyStatus"]}};
}

// The player has come to what the newest chapter is about, if there is such a thing. When he enters it again,
// he needn't read the way there.
static bool comeToEvent(Role& role) {
    const Value event = LocalServer::row(DIC_SECTION_DETAIL, role["storyIndex"])["gameNpc"];
    if (event.isNothing()) return false;
    role.own("story").set("reached", LocalServer::row(DIC_DUIBAI, event, "fightId")["id"]);
    return true;
}

static constexpr const char* TICKET = "ticket";

void skipChapter(Role& role, const std::string& ticket) {
    // It is his until he is there, or at the chapter's end.
    if (!comeToEvent(role)) role.owe(TICKET, ticket);
}

// The end of the newest chapter, which opens the next one.
static Value endChapter(Role& role) {
    const Value chapter = LocalServer::row(DIC_SECTION_DETAIL, role["storyIndex"]);
    const int needed = chapter.has("monster") ? WON : BEGUN;
    if (role["storyStatus"].integer() == ALL_DONE) throw Refusal{ALL_READ};
    if (role["storyStatus"].integer() < needed) throw Refusal{FIGHT_FIRST};
    if (role["level"].number() < chapter["power"].number()) throw Refusal{LEVEL_TOO_LOW};
    const Value next = chapter["nextKey"];
    const bool isLast = LocalServer::row(DIC_SECTION_DETAIL, next).isNothing();
    if (!isLast) role.set("storyIndex", next);
    role.set("storyStatus", isLast ? ALL_DONE : BEGUN);
    role.owe(TICKET, {});
    const std::string awards = role.give(chapter["outputs"], 1, AFTER_RESULT);
    role.openModules();
    role.restForStory();
    Value answer = progress(role);
    answer.set("outputs", awards);
    return answer;
}

static Value fight(Role& role) {
    const Value chapter = LocalServer::row(DIC_SECTION_DETAIL, role["storyIndex"]);
    if (!chapter.has("monster") || !(role["storyStatus"] == BEGUN)) throw Refusal{WON_ALREADY};
    const FightOutcome outcome = fightOut({.cause = FIGHT_REASON_JUQING,
                                           .left = lineUpOf(role),
                                           .right = npcTeam(chapter["monster"].integer())});
    comeToEvent(role);
    if (outcome.isWon) role.set("storyStatus", WON);
    role.push("9.100", outcome.report);
    return progress(role);
}

// Each line wins a heart once.
static Value winHeart(Role& role, const Value& fields) {
    Value story = role.own("story"),
          heroine = role.own("10.0")["beautys"].find("beautyKey", fields["beautyKey"]);
    if (heroine.isNothing()) throw Refusal{WRONG};
    if (fields["talkIndex"].number() <= story["talkIndex"].number()) return Record();
    story.set("talkIndex", fields["talkIndex"]);
    bringNearer(role, heroine, fields["intimate"].number());
    return Record();
}

void serveStory(LocalServer& server) {
    server.on("2.8", [](Role& role, const Value&) {
        Value answer = progress(role);
        const Value story = role.own("story");
        answer.set("talkIndex", std::max(story["talkIndex"].number(), story["reached"].number()));
        return answer;
    });
    server.on("2.9", [](Role& role, const Value&) { return endChapter(role); });
    server.on("2.12", [](Role& role, const Value&) { return fight(role); });
    server.on("10.4", winHeart);
}
