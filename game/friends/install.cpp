#include "game/link/service_meta.h"
#include "game/session/rooms.h"

static std::vector<AnswerField> inAnswer(std::vector<AnswerField> fields) {
    fields.insert(fields.begin(), "message");
    return fields;
}

void installFriends(Rooms&) {
    using ServiceMeta::add;
    const std::vector<AnswerField> role = {"roleKey", "name",  "avatar",      "level",  "combat",
                                           "viplv",   "realm", "offlineTime", "online", "organize"};
    const std::vector<AnswerField> gift = {"handselKey", "fromName", "something", "handselTime"};
    add("21.0", "查询好友", {},
        {"message", listOf("friends", role), listOf("applys", role), listOf("handsels", gift),
         listOf("blacklist", role), "counts", "becounts"});
    add("21.100", "新好友", {}, inAnswer(role));
    add("21.101", "好友申请", {}, inAnswer(role));
    add("21.102", "好友赠送", {}, inAnswer(gift));
}
