/*
 * Registers the friends with the rest of the game: the fields of their services, the card of a
 * speaker in the chat, the room with its button and red point, and the pushes. The lists in
 * answers and the pushes are built from the same field names, so a friend or a present has one
 * shape wherever it comes from.
 */
#include "game/chat/chat_render.h"
#include "game/friends/friend_option_panel.h"
#include "game/friends/friend_view.h"
#include "game/link/service_meta.h"
#include "game/session/rooms.h"

// A push brings a single entry whose fields stand beside the message instead of in a list: {a, b}
// becomes {message, a, b}. The vector is taken by value, so the caller's own list stays as it was.
static std::vector<AnswerField> inAnswer(std::vector<AnswerField> fields) {
    fields.insert(fields.begin(), "message");
    return fields;
}

static void addServices() {
    using ServiceMeta::add;
    // Serves 21.0, 21.2 and 21.3 as well as the pushes 21.100 and 21.101, so a field added here is
    // added to all of them.
    const std::vector<AnswerField> role = {"roleKey", "name",  "avatar",      "level",  "combat",
                                           "viplv",   "realm", "offlineTime", "online", "organize"};
    const std::vector<AnswerField> gift = {"handselKey", "fromName", "something", "handselTime"};
    add("21.0", "查询好友", {},
        {"message", listOf("friends", role), listOf("applys", role), listOf("handsels", gift),
         listOf("blacklist", role), "counts", "becounts"});
    // One of the two fields is enough to name the player: AddFriendPanel sends 0 and a name, the
    // other views a key.
    add("21.1", "申请好友", {"toRoleKey", "toName"}, {"message"});
    add("21.2", "处理好友申请", {"applyKey", "accept"}, {"message", listOf("friends", role)});
    add("21.3", "推荐好友", {}, {"message", listOf("recommends", role)});
    add("21.4", "赠送好友礼物", {"friendKey"}, {"message"});
    add("21.5", "删除好友", {"friendKey"}, {"message"});
    add("21.6", "加入黑名单", {"oppositeKey"}, {"message"});
    add("21.7", "移出黑名单", {"oppositeKey"}, {"message"});
    // These three have no fields to send: the server speaks first, and the onPush handlers below
    // take them.
    add("21.100", "新好友", {}, inAnswer(role));
    add("21.101", "好友申请", {}, inAnswer(role));
    add("21.102", "好友赠送", {}, inAnswer(gift));
}

// Makes a Friend out of what a message tells of its sender. Fields not set here keep their
// defaults.
static void showSpeaker(const ModelMsg& message) {
    FriendOptionPanel::show({.roleKey = message.roleId,
                             .name = message.roleName,
                             .avatar = message.roleAvatar,
                             .level = message.roleLevel,
                             .combat = message.roleCombat},
                            FriendOptionPanel::From::Chat);
}

void installFriends(Rooms& rooms) {
    addServices();
    rooms.offer(SpeakerCard{showSpeaker});
    rooms.add({.number = MODULE_FRIEND,
               .open = [] { createWithMask<FriendView>({}, {.opacity = 204}); },
               .button = "btnFriend",
               .redPoint = "btnFriendRed"});
    // Asking on entering the game, and not only when the view opens, lets the red point show
    // before the player has looked.
    rooms.onEnterGame(DataTurn::Friends, [] { model<ModelFriend>().reqFriendData(); });
    rooms.onRefreshRedPoints(RedPointTurn::Friends, [] { model<ModelFriend>().updateRed(); });
    rooms.onPush("21.100", [](const Value& push) { model<ModelFriend>().onNewFriend(push); });
    rooms.onPush("21.101", [](const Value& push) { model<ModelFriend>().onFriendApply(push); });
    rooms.onPush("21.102", [](const Value& push) { model<ModelFriend>().onFrienDairy(push); });
}
