#include "game/chat/model_chat.h"
#include "game/link/service_meta.h"
#include "game/session/rooms.h"
#include "game/town/chat_line.h"

void installChat(Rooms& rooms) {
    const std::vector<AnswerField> message = {"messageType", "messageContent", "messageDate",
                                              "roleKey",     "roleName",       "roleSex",
                                              "roleCombat",  "roleAvatar",     "roleLevel"};
    std::vector<AnswerField> push = {"message"};
    push.insert(push.end(), message.begin(), message.end());
    ServiceMeta::add("3.2", "查询聊天缓存", {}, {"message", listOf("caches", message)});
    ServiceMeta::add("3.100", "收到聊天消息", {}, push);
    ServiceMeta::add("3.103", "系统公告", {}, {"message", "messageContent"});

    // Between two days the pushes bring everything.
    rooms.onEnterGame(DataTurn::Chat, [] {
        if (model<ModelChat>().worldMsgData.empty()) model<ModelChat>().reqCacheData();
    });
    rooms.onPush("3.100", [](const Value& said) { model<ModelChat>().onChat(said); });
    rooms.offer(WorldMessages{[] { return model<ModelChat>().worldMsgData; }});
}
