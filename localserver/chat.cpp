// What players say: everybody on this machine hears it, and so do the cast when they are spoken to.
#include "engine/base/random.h"
#include "game/text/time_util.h"
#include "localserver/friends.h"

static constexpr int PRIVATE = 1, WORLD = 2, SECT = 4;
static constexpr double TILL_REPLY = 3;

static constexpr const char* REPLIES[] = {
    "刚练完功，正想找人说话呢。", "哈哈，改天一起喝茶！", "好，听你的。",
    "我在落霞渡看灯，你也来吧。", "少侠近来功力见长啊。", "容我想想再回你。"};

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

// To one role. What isn't private is remembered for when it comes again.
static void tell(Role& reader, const Value& said) {
    constexpr size_t REMEMBERED = 30;
    if (hasBlocked(reader, said["roleKey"])) return;
    if (!(said["messageType"] == PRIVATE)) {
        Value caches = reader.own("3.2")["caches"];
        caches.add(said);
        if (caches.size() > REMEMBERED) caches.removeItem(0);
    }
    reader.push("3.100", said);
}

static Value say(LocalServer& server, Role& role, const Value& fields) {
    const int type = fields["chatType"].integer();
    const Value target = fields["targetKey"], said = message(server, type, role["id"], fields["message"]);
    if (type == PRIVATE) {
        Role* other = server.roleWith(target);
        if (!other && LocalServer::other(target).isNothing()) throw Refusal{WRONG};
        tell(role, said);
        if (!other)
            role.later(TILL_REPLY, "reply", target);
        else if (other != &role)
            tell(*other, said);
        return Record();
    }
    const Value sect = role["agencyKey"];
    if (type != WORLD && !(type == SECT && sect.isYes())) throw Refusal{WRONG};
    for (Role* reader : server.everybody())
        if (type == WORLD || (*reader)["agencyKey"] == sect) tell(*reader, said);
    return Record();
}

void serveChat(LocalServer& server) {
    server.on("3.0", [&server](Role& role, const Value& fields) { return say(server, role, fields); });
    server.onTime("reply", [&server](Role& role, const Value& from) {
        const int which = randomWhole(0, std::size(REPLIES) - 1);
        tell(role, message(server, PRIVATE, from, REPLIES[which]));
    });
}
