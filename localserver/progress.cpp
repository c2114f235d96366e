// What depends on how far a role has come, and what the shops sell: worked out from the role and the tables,
// so that no two answers disagree.
#include "game/data/tables.h"
#include "localserver/local_server.h"

#include <map>

// What tasks and activities count, as their tables number it. The server doesn't count the other kinds.
static constexpr int TEAM_LEVEL = 321, STORIES = 322, DUNGEON_POINT = 331, DUNGEON_STARS = 332;
// A point of the dungeon is a fight or a box.
static constexpr int FIGHT = 1, STARS_OF_A_FIGHT = 3;

// The chapters up to the last point that the role has cleared, each point with all its stars. Nobody else
// plays here, so the role holds every record.
static Value chapters(const Value& points, Role& role) {
    std::map<int, Value> chapters;
    for (const Value::Entry& row : points.fields()) {
        const Value& point = row.value;
        if (point["id"].number() > role["duplicateIndex"].number()) continue;
        const bool isFight = point["copyType"] == FIGHT;
        const std::string report = "1-1-" + role["id"].text() + "-" + point["id"].text();
        Value& chapter = chapters[point["duplicate"].integer()];
        if (chapter.isNothing())
            chapter =
                Record{{"duplicate", point["duplicate"]}, {"total", 0}, {"receive", 0}, {"items", List()}};
        if (isFight) chapter.set("total", chapter["total"].number() + STARS_OF_A_FIGHT);
        Value items = chapter["items"];
        items.add(Record{{"baseKey", point["id"]},
                         {"maxStar", isFight ? STARS_OF_A_FIGHT : 0},
                         {"fights", isFight ? 0 : 1},
                         {"resets", 0},
                         {"firstName", role["name"]},
                         {"firstCombat", role["combat"]},
                         {"firstReportKey", report},
                         {"riskName", role["name"]},
                         {"riskCombat", role["combat"]},
                         {"riskReportKey", report}});
    }
    Value list = List();
    for (auto& [id, chapter] : chapters) list.add(chapter);
    return list;
}

static Value reached(Role& role, const Value& kind) {
    switch (kind.integer()) {
    case TEAM_LEVEL:
        return role["level"];
    case STORIES:
        return role["storyIndex"];
    case DUNGEON_POINT:
        return role["duplicateIndex"];
    case DUNGEON_STARS: {
        double stars = 0;
        for (const Value& chapter : chapters(LocalServer::table(DIC_COPY_POINT), role).items())
            stars += chapter["total"].number();
        return stars;
    }
    default:
        return 0;
    }
}

void serveProgress(LocalServer& server) {
    server.on("2.8", [](Role& role, const Value&) {
        return Record{{"story", role["storyIndex"]}, {"storyStatus", role["storyStatus"]}, {"talkIndex", 0}};
    });
    server.on("8.2", [](Role& role, const Value&) {
        return Record{{"duplicates", chapters(LocalServer::table(DIC_COPY_POINT), role)},
                      {"story", role["storyIndex"]},
                      {"lastItem", role["duplicateIndex"]},
                      {"maxreset", 1}};
    });
    server.on("17.4", [](Role& role, const Value&) {
        Value systems = List();
        for (const Value::Entry& row : LocalServer::table(DIC_TASK).fields())
            systems.add(Record{{"baseKey", row.value["id"]},
                               {"value", reached(role, row.value["conditionType"])},
                               {"section", 0}});
        return Record{{"systems", systems}, {"beautys", List()}};
    });
    server.on("20.3", [](Role& role, const Value&) {
        Value completes = List();
        auto add = [&](const Value& key, const Value& kind) {
            completes.add(Record{{"baseKey", key}, {"complete", reached(role, kind)}, {"sections", List()}});
        };
        for (const Value::Entry& row : LocalServer::table(DIC_CARNIVAL).fields())
            add(row.value["id"], row.value["actionType"]);
        const Value activities = role.own("20.4")["dynamics"];
        for (const Value& activity : activities.items()) add(activity["baseKey"], activity["actionType"]);
        return Record{{"completes", completes}};
    });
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
