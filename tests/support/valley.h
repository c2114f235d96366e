/*
 * Puts a veteran into the town, writes captured strongholds straight into the server's role and
 * has the client reload them, so that a test starts in a valley that is already held. The client's
 * model learns of such a change only when it asks, so a test that alters the captures on the
 * server afterwards calls tell() again.
 */
#pragma once

#include "game/partners/model_role.h"
#include "game/raid/model_raid_teams.h"
#include "game/raid/model_sekkoku_attack.h"
#include "tests/support/player.h"

// Somebody who has played for long and holds the first strongholds of the snow valley.
struct Holder : Player {
    explicit Holder(int strongholds) {
        enterTown(VETERAN);
        Role& role = server.role();
        // Both lists are replaced by empty ones, so the loop below starts without any captures.
        for (const char* field : {"captures", "peoples"}) role.own("22.0").set(field, List());
        // Holder(3) writes three captures, with fatherKey 1, 2 and 3; Holder(0) leaves the list
        // empty.
        for (int id = 1; id <= strongholds; id++)
            role.own("22.0")["captures"].add(Record{{"captureKey", role.newKey()},
                                                    {"roleKey", role["id"]},
                                                    {"fatherKey", id},
                                                    {"fettle", 2},
                                                    {"heroKey", 0},
                                                    {"occupyTime", server.now()},
                                                    {"captureNotes", List()}});
        tell();
    }
    // The client asks how the valley stands.
    void tell() {
        model<ModelSekkokuAttack>().reload();
        pass(1);
    }
    // The row is dereferenced without a look, so the id must be one that the table holds.
    static const Stronghold& at(int id) { return *RaidTables::getCaptureRowDicById(id); }
    static const Partner& partner(size_t number) { return *model<ModelRole>().listCharacters().at(number); }
    static RaidPartner standing(size_t number) {
        return model<ModelRaidTeams>().getPartners().get(partner(number).id);
    }
};
