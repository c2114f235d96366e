#pragma once

#include "engine/net/tcp_client.h"
#include "game/link/frames.h"
#include "localserver/local_server.h"

#include <string>
#include <vector>

// Somebody else who plays on the same server, as in a second window: without a screen, but over a line of his
// own.
//
//     OtherPlayer other(player.server, "阿月", Record{{"level", 20}});
//     other.ask("3.0", Record{{"chatType", 2}, {"message", "有人吗？"}});
//     player.pass(0.1);
//     EXPECT_TRUE(player.reads("有人吗？"));
class OtherPlayer {
public:
    // Enters with a new role of that name; the record says what else is special about it. An account that has
    // a role already, also the player's own, enters with that.
    OtherPlayer(LocalServer& server, const std::string& name, const Value& role = {});

    // The answer to a request.
    Value ask(const std::string& service, const Value& fields = {});
    // What was pushed last by that service, or nothing.
    Value heard(const std::string& service);
    Role& role() { return server.role(name); }
    Value id() { return role()["id"]; }

private:
    void listen();

    LocalServer& server;
    const std::string name;
    TcpClient line;
    FrameReader frames;
    Value answers = Record();
};
