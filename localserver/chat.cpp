// What players say: everybody on this machine hears it, and so do the cast when they are spoken to.
#include "engine/base/random.h"
#include "game/text/time_util.h"
#include "localserver/friends.h"
#include "localserver/sect.h"

static constexpr int PRIVATE = 1, WORLD = 2, SECT = 4;
static constexpr int NO_SECT = 123005;
static constexpr double TILL_REPLY = 3;

static constexpr const char* REPLIES[] = {
    "刚练完功，正想找人说话呢。", "哈哈，改天一起喝茶！", "好，听你的。",
    "我在落霞渡看灯，你也来吧。", "少侠近来功力见长啊。", "容我想想再回你。"};

// What one of the cast tells the world each day.
static constexpr const char* NEWS[] = {"断剑谷的面馆出了新口味，排队的人比山匪还多。",
                                       "昨晚擂台那一场，看得我茶都凉了。",
                                       "谁捡到一只会背诗的鹦鹉？它还欠我三首。",
                                       "雪谷的梅花开了，同去的记得带件厚衣裳。",
                                       "落霞渡的船家说，今天顺风。",
                                       "我又把剑落在客栈了，这是第三回。",
                                       "宗门的香都点好了，还差几位来祭祀。"};

// Builds the record that tell both pushes and stores. The sender may be a role or one of the cast,
// since personOf is asked in either case. The server's clock counts milliseconds, hence the
// division before the time is put into words.
static Value message(LocalServer& server, int type, const Value& from, const Value& content) {
    const Value person = personOf(server, from);
    return Record{{"messageType", type},
                  {"messageContent", content},
                  {"messageDate", TimeUtil::getComNameTime(server.now() / 1000)},
                  {"roleKey", from},
                  {"roleName", person["name"]},
                  {"roleSex", person["sex"]},
                  {"roleCombat", person["combat"]},
                  {"roleAvatar", person["avatar"]},
                  {"roleLevel", person["level"]}};
}

// To one role. What isn't private is remembered for when it comes again, and private words for who is away.
static void tell(LocalServer& server, Role& reader, const Value& said) {
    constexpr size_t REMEMBERED = 30;
    // This comes before anything is stored, so blocked words don't turn up later among the
    // remembered ones either.
    if (hasBlocked(reader, said["roleKey"])) return;
    const bool isPrivate = said["messageType"] == PRIVATE;
    // World and sect talk is stored whether or not the reader is being played. Private words are
    // stored just for a reader who isn't, and then wait in "unheard" until "3.2" hands them over.
    if (!isPrivate || !server.isPlayed(reader)) {
        Value words = isPrivate ? reader.own("unheard")["words"] : reader.own("3.2")["caches"];
        words.add(said);
        // One message is added per call, so dropping the first one is enough to hold the list at
        // 30: the 31st pushes out the oldest.
        if (words.size() > REMEMBERED) words.removeItem(0);
    }
    reader.push("3.100", said);
}

static Value say(LocalServer& server, Role& role, const Value& fields) {
    const int type = fields["chatType"].integer();
    const Value target = fields["targetKey"], said = message(server, type, role["id"], fields["message"]);
    if (type == PRIVATE) {
        // A target is either a role on this server or someone whom LocalServer::other knows. A
        // null here, once the next line has passed, therefore means one of the latter, who answers
        // later through "reply".
        Role* other = server.roleWith(target);
        if (!other && LocalServer::other(target).isNothing()) throw Refusal{NOBODY};
        // This asks whether the speaker has blocked the target. The opposite case isn't refused:
        // tell drops the words for the target, while the speaker still sees them as sent.
        if (hasBlocked(role, target)) throw Refusal{BLOCKED};
        // The speaker gets a copy of the private words too. That is why the branch below leaves
        // out a role that writes to itself, which would otherwise read them twice.
        tell(server, role, said);
        if (!other)
            role.later(TILL_REPLY, "reply", target);
        else if (other != &role)
            tell(server, *other, said);
        return Record();
    }
    const Value sect = role["agencyKey"];
    // Without this check a role that has no sect could match others without one in the comparison
    // below, and they would hear it.
    if (type == SECT && !sect.isYes()) throw Refusal{NO_SECT};
    if (type != WORLD && type != SECT) throw Refusal{WRONG};
    for (Role* reader : server.everybody())
        if (type == WORLD || (*reader)["agencyKey"] == sect) tell(server, *reader, said);
    return Record();
}

static void tellNews(LocalServer& server, Role& role) {
    constexpr double DAY = 24 * 3600 * 1000.0;
    // Speaker and text depend on nothing but the day, so every role gets the same news. On day
    // 20000 the text is NEWS[20000 % 7], which is NEWS[1].
    const auto day = static_cast<size_t>(server.now() / DAY);
    const auto cast = LocalServer::cast().items();
    tell(server, role,
         message(server, WORLD, cast[day * 5 % cast.size()]["key"], NEWS[day % std::size(NEWS)]));
}

// Takes the sect messages out of the stored list itself and leaves world talk in place, so the
// next "3.2" no longer shows them.
void forgetSectTalk(Role& role) {
    std::erase_if(role.own("3.2")["caches"].list(),
                  [](const Value& said) { return said["messageType"] == SECT; });
}

void serveChat(LocalServer& server) {
    server.onNewDay([&server](Role& role) { tellNews(server, role); });
    server.on("3.0", [&server](Role& role, const Value& fields) { return say(server, role, fields); });
    server.on("3.2", [](Role& role, const Value&) {
        // The waiting private words go out first and the list is then emptied, so that they aren't
        // delivered again at the next call. The answer itself holds the remembered world and sect
        // talk.
        for (const Value& said : role.own("unheard")["words"].items()) role.push("3.100", said);
        role.own("unheard").set("words", List());
        return role.own("3.2");
    });
    server.onTime("reply", [&server](Role& role, const Value& from) {
        comeToAnswer(server, role, from);
        const int which = randomWhole(0, std::size(REPLIES) - 1);
        // The answer takes the same way as any private message, so it is dropped if the player has
        // blocked the speaker meanwhile, and kept as unheard if the role is no longer played.
        tell(server, role, message(server, PRIVATE, from, REPLIES[which]));
    });
}
