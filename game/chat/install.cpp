/*
 * Connects the chat to the rest of the game. It declares the fields of the chat's server messages,
 * opens the view from its button, and hands cached and pushed messages to ModelChat. From there
 * latestWords reads them back for the town's line.
 */
#include "game/chat/chat_view.h"
#include "game/chat/voice_login.h"
#include "game/link/service_meta.h"
#include "game/session/rooms.h"
#include "game/stage/alert_view.h"
#include "game/town/chat_line.h"

#include <algorithm>

static void addServices() {
    const std::vector<AnswerField> message = {"messageType", "messageContent", "messageDate",
                                              "roleKey",     "roleName",       "roleSex",
                                              "roleCombat",  "roleAvatar",     "roleLevel"};
    // A push carries one message at its top level, with the same fields as an entry of "caches",
    // so ModelMsg::received can read both.
    std::vector<AnswerField> push = {"message"};
    push.insert(push.end(), message.begin(), message.end());
    ServiceMeta::add("3.0", "发送聊天消息", {"chatType", "message", "targetKey"}, {"message"});
    ServiceMeta::add("3.2", "查询聊天缓存", {}, {"message", listOf("caches", message)});
    ServiceMeta::add("3.100", "收到聊天消息", {}, push);
    ServiceMeta::add("3.103", "系统公告", {}, {"message", "messageContent"});
}

// The town's line follows the world channel as long as that is the chosen one. It shows the last few.
static Value latestWords() {
    constexpr size_t A_FEW = 5;
    Value lines = List();
    const auto& chat = model<ModelChat>();
    if (chat.getChannel() != Channel::World) return lines;
    const std::vector<ModelMsg>& said = chat.getWorldMsgData();
    // Taking the smaller number keeps the unsigned subtraction from wrapping: with 8 messages it
    // starts at 3, with 2 at 0.
    for (size_t i = said.size() - std::min(A_FEW, said.size()); i < said.size(); i++)
        lines.add(Record{{"id", said[i].id},
                         {"roleName", said[i].roleName},
                         {"msgContent", said[i].content},
                         {"isVoice", said[i].getVoice().has_value()}});
    return lines;
}

void installChat(Rooms& rooms) {
    addServices();
    rooms.add({.number = MODULE_CHAT, .open = [] { open<ChatView>(); }, .button = "btnChat"});
    rooms.onEnterGame(DataTurn::Chat, [] { model<ModelChat>().reqCacheData(); });
    rooms.onPush("3.100", [](const Value& said) { model<ModelChat>().onChat(said); });
    rooms.onPush("3.103", [](const Value& notice) {
        const std::string text = notice["messageContent"].text();
        // A notice that failed or has no text shows nothing.
        if (succeeded(notice) && !text.empty()) AlertView::doMarquee(text);
    });
    rooms.offer(
        WorldMessages{.get = latestWords, .townEntered = [] { session().get<VoiceLogin>().login(); }});
}
