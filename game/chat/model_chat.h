#pragma once

#include "game/chat/model_msg.h"
#include "game/link/model.h"

// What players write to all others: the messages of the world channel.
class ModelChat : public Model {
public:
    // Asks for what was written before the player came. CHATMESSAGE follows.
    void reqCacheData();
    // Takes a message that somebody has just written: CHATMESSAGE with it as "data".
    void onChat(const Value& push);

    // The messages of the world channel, oldest first: each a ModelMsg.
    Value worldMsgData = List();

private:
    ModelMsg file(const Value& sent);

    // The number of the last message.
    int chatMsgIndexId = 0;
};
