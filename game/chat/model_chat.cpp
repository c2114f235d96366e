#include "game/chat/model_chat.h"

static constexpr int WORLD = 2;
// So many of the earlier messages are kept.
static constexpr size_t MOST_EARLIER = 25;

ModelMsg ModelChat::file(const Value& sent) {
    ModelMsg message = ModelMsg::received(sent, ++chatMsgIndexId);
    if (message["msgType"] == WORLD) worldMsgData.add(message);
    return message;
}

void ModelChat::reqCacheData() {
    send("3.2", {}, [this](const Value& answer) {
        if (!succeeded(answer)) return;
        for (const Value& sent : answer["caches"].items()) file(sent);
        while (worldMsgData.size() > MOST_EARLIER) worldMsgData.removeItem(0);
        raise(Event::CHATMESSAGE);
    });
}

void ModelChat::onChat(const Value& push) {
    if (succeeded(push)) raise(Event::CHATMESSAGE, Record{{"data", file(push)}});
}
