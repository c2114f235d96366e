#pragma once

#include "engine/base/value.h"

#include <string>

// One chat message as the client keeps it, or a partner of a private chat, who has no content and no date
// yet. It starts empty. Fields: id (the client's own number), isRead, msgType (1 private, 2 world, 4 sect),
// msgContent, msgDate, roleId, roleName, roleSex, roleCombat, roleAvatar, roleLevel. Copies are the same
// message, so whoever marks it as read marks it for everybody.
class ModelMsg : public Value {
public:
    ModelMsg() : Value(Record()) {}
    // A message that the server sent just now or kept from before.
    static ModelMsg received(const Value& sent, int id);
    // Somebody to talk to in private: a friend, or a member of the sect.
    static ModelMsg partner(const Value& person, int id);

    // A spoken message: its content is the recording's address.
    bool isVoice() const;
    // When it was sent, as the chat shows it: "12:05".
    std::string time() const;
};
