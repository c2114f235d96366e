// Who has played for long: something of everything, worked out from the tables.
#include "game/data/tables.h"
#include "game/session/def_resource.h"
#include "localserver/arts.h"
#include "localserver/growth.h"
#include "localserver/intimacy.h"
#include "localserver/local_server.h"
#include "localserver/raid.h"
#include "localserver/worn.h"

#include <algorithm>

static constexpr int LEVEL = 60, VIP_MARK = 10000;

// Arts that have grown. The player's own character carries one for each of his skills.
static void growArts(Role& role) {
    // Rows of three numbers leave the position at 0, and then nobody owns the art: {2003, 9, 3}
    // gets ownerKey 0, while {3002, 18, 6, 3} goes to the leader at position 3.
    constexpr struct {
        int art, level, stage, position = 0;
    } GROWN[] = {{3002, 18, 6, 3}, {1001, 15, 5, 1}, {4006, 12, 4, 5},
                 {2003, 9, 3},     {1004, 7, 2},     {3005, 4, 2}};
    const Value arts = role.own("24.0")["awakes"], leader = role.own("2.4")["partners"][0]["fatherid"];
    for (auto& [id, level, stage, position] : GROWN) {
        Value art = arts.find("fatherKey", id);
        const Value quality = LocalServer::row(DIC_XIN_FA_BASE, id)["quality"];
        // The vitality comes from the row of the level before, for the art's own quality: an art
        // of level 18 takes what levelKey 17 says.
        const Value behind =
            LocalServer::row(DIC_XIN_FA_LEVEL_CONFIG, level - 1, "levelKey", quality, "qualityKey");
        art.merge(Record{{"level", level},
                         {"stage", stage},
                         {"vitality", behind["vitality"]},
                         {"ownerKey", position ? leader : Value(0)},
                         {"position", position}});
        artChanged(role, art);
    }
}

// The order of the steps matters: the role has to exist before roleOf is followed, growArts looks
// for arts that must have been given by then, and the rooms at the end take partners that the loop
// over the table has brought.
void LocalServer::addVeteran(const std::string& account) {
    std::lock_guard guard(lock);
    // The highest ids are searched for, so the order of the rows in the tables doesn't matter.
    int lastSection = 0, lastPoint = 0;
    for (const Value::Entry& row : table(DIC_SECTION_DETAIL).fields())
        lastSection = std::max(lastSection, row.value["id"].integer());
    for (const Value::Entry& row : table(DIC_COPY_POINT).fields())
        lastPoint = std::max(lastPoint, row.value["id"].integer());
    addRole(account, Record{{"name", "老江湖"},
                            {"level", LEVEL},
                            {"storyIndex", lastSection},
                            {"duplicateIndex", lastPoint},
                            {"guideString", "99:1"},
                            {"needGuide", 0},
                            {"skyfateIndex", 24},
                            {"createDays", 200},
                            {"agencyKey", 501}});
    Role& role = *roleOf(account);
    role.give("1:16:980#1:4:" + std::to_string(VIP_MARK));
    for (int resource : {RESOURCE_CHONG_ZHI_BI, RESOURCE_SUI_PIAN, RESOURCE_RONG_YU, RESOURCE_GONG_XUN,
                         RESOURCE_GUILD, RESOURCE_ZHEN_QI})
        role.change(resource, 20000);
    role.change(RESOURCE_YOU_XI_BI, 5000000);
    role.change(RESOURCE_TI_LI, 100);

    // Of every item some, of a few a lot, and of arts and equipment one of each. A new item changes no
    // other's count.
    std::string things;
    // Keys that leave 9 when divided by 11 come 300 times, the others 12 times: 20 becomes
    // "#2:20:300" and 21 becomes "#2:21:12".
    for (int items : {DIC_PROP_EQUIPMENT, DIC_HAREM_PROP, DIC_PROP_PARTNER, DIC_PROP_COST,
                      DIC_PROP_XIN_FA_PIECE, DIC_PROP_EQUIPMENT_PIECE})
        for (const Value::Entry& row : table(items).fields())
            things += "#2:" + row.key.text() + (row.key.integer() % 11 == 9 ? ":300" : ":12");
    for (const Value::Entry& row : table(DIC_XIN_FA_BASE).fields()) things += "#4:" + row.key.text() + ":1";
    for (const Value::Entry& row : table(DIC_EQUIPMENT_BASE).fields())
        things += "#5:" + row.key.text() + ":1";
    role.give(things);

    // Partners of every quality, each a little behind the one before.
    int place = 0;
    constexpr int PLACES[] = {1, 2, 5, 7, 9};
    for (const Value::Entry& row : table(DIC_BASE_PARTNER).fields()) {
        // Two partners share each step back. Places 0 and 1 get level 60; places 6 and 7 are 3
        // behind and get level 54, skills of level 51, and 8 as the last argument of grownPartner,
        // which is kept from falling below 1.
        const int behind = place / 2;
        if (role.partner(row.value["id"]).isNothing()) role.give("3:" + row.key.text() + ":1");
        Value grown = grownPartner(row.value["id"], LEVEL - 2 * behind, std::max(1, 11 - behind));
        const Value partner = role.partner(row.value["id"]);
        // These three are taken over from the partner the role already has. The levels of the
        // skills are set only afterwards, because this replaces the skills that grownPartner
        // brought.
        for (const char* own : {"id", "skills", "equips"}) grown.set(own, partner[own]);
        for (Value skill : grown["skills"].items()) skill.set("level", LEVEL - 3 * behind);
        // The first five rows of the table get a place and the others 0. The check also keeps the
        // index within PLACES.
        grown.set("position", place < 5 ? PLACES[place] : 0);
        role.partnerChanged(partner["id"], grown);
        place++;
    }
    growArts(role);
    dressUp(role);
    meetCompanions(role);
    role.refreshPartners();

    // Two of them practise.
    Value rooms = role.own("14.0")["details"];
    for (int trained : {7, 102}) {
        const Value partner = role.partner(trained);
        // A room whose partnerId is 0 has nobody in it yet.
        Value room = rooms.find("partnerId", 0);
        room.merge(Record{{"siteKey", 4},
                          {"fatherId", partner["fatherid"]},
                          {"partnerId", partner["id"]},
                          {"siteTime", now()}});
    }
    settleValley(*this, role);
}
