#include "localserver/local_server.h"

// Where the partners stand.
void servePartners(LocalServer& server) {
    server.on("2.11", [](Role& role, const Value& fields) {
        const Value moved = role.partner(fields["partnerId"]), place = fields["position"];
        if (moved.isNothing()) throw Refusal{WRONG};
        // Who stood there takes the other one's place.
        for (Value one : role.own("2.4")["partners"].items())
            if (place.isYes() && one["position"] == place) one.set("position", moved["position"]);
        role.partnerChanged(moved["id"], Record{{"position", place}});
        return Record();
    });
}
