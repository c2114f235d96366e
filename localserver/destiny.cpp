/*
 * Handles "2.18" by taking the row after skyfateIndex, charging its price and moving the index on,
 * then gives an award or refreshes the partners; paying comes first, so a payment that throws
 * lights nothing.
 */
#include "game/data/tables.h"
#include "localserver/local_server.h"

// The stars of destiny are lit one after the other.
void serveDestiny(LocalServer& server) {
    server.on("2.18", [](Role& role, const Value&) {
        constexpr int AWARD = 2, ALL_SHINE = 102027;
        const int next = role["skyfateIndex"].integer() + 1;
        const Value star = LocalServer::row(DIC_DESTINY_CONFIG, next);
        if (star.isNothing()) throw Refusal{ALL_SHINE};
        role.pay(star["depleteString"]);
        role.set("skyfateIndex", next);
        if (star["fateType"] == AWARD)
            role.show(role.give(star["something"]));
        else
            role.refreshPartners();
        return Record{{"skyfateIndex", next}};
    });
}
