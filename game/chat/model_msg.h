#pragma once

#include "engine/base/value.h"

#include <optional>
#include <string>

// Where players talk: with one other, with all, or with their sect.
enum class Channel { Private = 1, World = 2, Sect = 4 };

// Whom words are for: a channel, and only in private a role.
struct Addressee {
    Channel channel = Channel::World;
    int64_t role = 0;
    auto operator<=>(const Addressee&) const = default;
};

// What somebody said aloud: where the recording lies, what else he wrote, and how long it takes.
struct Voice {
    std::string address, caption;
    double seconds = 0;
};

// One chat message as the client keeps it.
struct ModelMsg {
    static ModelMsg received(const Value& sent, int id);

    // The client's own number, which rises from message to message.
    int id = 0;
    Channel msgType = Channel::World;
    std::string content, date;
    // Who wrote it.
    int64_t roleId = 0;
    double roleCombat = 0;
    std::string roleName;
    int roleAvatar = 0, roleLevel = 0;
    // With whom the player talks there, if it is private.
    int64_t partner = 0;
    bool isRead = false;

    // Nothing for a written one, also when that begins with an address.
    std::optional<Voice> getVoice() const;
    // When it was sent, as the chat shows it: "12:05".
    std::string getTime() const;
};
