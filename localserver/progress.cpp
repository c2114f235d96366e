// What depends on how far a role has come, and what the shops sell: worked out from the role and the tables,
// so that no two answers disagree.
#include "game/data/tables.h"
#include "localserver/local_server.h"

void serveProgress(LocalServer& server) {
    server.on("16.0", [](Role&, const Value& fields) {
        const Value shop = LocalServer::row(DIC_SHOP_CONFIG, fields["mallType"]);
        // Only a shop that changes its goods has a number of them and a token that changes them at once.
        const bool isChanging = shop["counts"].number() > 0;
        Value offered = List();
        for (const Value::Entry& row : LocalServer::table(DIC_MALL_OUTFIT_CONFIG).fields()) {
            const Value& one = row.value;
            if (!(one["mallType"] == fields["mallType"])) continue;
            if (isChanging && offered.size() == static_cast<size_t>(shop["counts"].integer())) break;
            offered.add(Record{{"baseMallKey", one["id"]},
                               {"fatherKey", one["fatherKey"]},
                               {"limitCount", isChanging ? 1 : one["limitString"].number(-1)},
                               {"priceString", one["priceString"]},
                               {"stime", 0},
                               {"etime", 0},
                               {"haveCount", 0}});
        }
        const std::string token = shop["something"].text();
        return Record{{"mallOutfits", offered},
                      {"lastTime", shop["intervals"].number() * 3600},
                      {"moenyCount", 0},
                      {"depleteCount", isChanging ? token.substr(0, token.rfind(':')) + ":0" : ""}};
    });
}
