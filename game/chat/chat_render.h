#pragma once

#include "game/chat/model_msg.h"
#include "game/stage/layout_owner.h"

// What shows more of whoever has said something, when his head is tapped: the friends offer it.
struct SpeakerCard {
    std::function<void(const ModelMsg& message)> show;
};

// One message of the chat: who said it and when, and his words in a bubble, or a bar that plays them.
class ChatRender : public Cell {
protected:
    ChatRender(const char* layout, const ModelMsg& message, Size room);

private:
    void showText(const std::string& said);
    void showVoice(const Voice& voice);
    void refreshVoice();

    const ModelMsg message;
};

// Somebody else's, on the left. A tap on his head tells more of him.
class ChatLeftRender : public ChatRender {
public:
    ChatLeftRender(const ModelMsg& message, Size room);
};

// The player's own, on the right.
class ChatRightRender : public ChatRender {
public:
    ChatRightRender(const ModelMsg& message, Size room) : ChatRender("chatRightRender", message, room) {}
};
