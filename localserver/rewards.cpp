#include "localserver/local_server.h"

// Gifts that wait for the player.
void serveRewards(LocalServer& server) {
    // The one for the first purchase of diamonds.
    server.on("20.6", [](Role& role, const Value&) {
        if (!role.own("1.1")["payCount"].isYes() || role["firstPay"] == 1) throw Refusal{WRONG};
        role.set("firstPay", 1);
        role.show(role.give(LocalServer::setting("FIRST_PAY_SOMETHING")));
        return Record();
    });
}
