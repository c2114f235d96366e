/*
 * Lights the door's point from two sources in turn: the player's own valley first, and the
 * friends' calls for help only when no work waits there.
 */
#include "game/raid/red_point.h"

#include "game/account/model_user.h"
#include "game/raid/model_raid_friends.h"
#include "game/raid/model_sekkoku_attack.h"
#include "game/session/def_modules.h"
#include "game/session/red_point.h"

#include <algorithm>

void RaidRedPoint::initRedPoint(bool isAfterVisit) {
    if (!model<ModelUser>().isModuleOpen(MODULE_SEKKOKU)) return;
    model<ModelSekkokuAttack>().search_REQ([=, this](bool isThere) {
        if (!isThere) return;
        if (model<ModelSekkokuAttack>().hasWork()) return showRedPoint(MODULE_SEKKOKU, true);
        friendsNeed.reset();
        model<ModelRaidFriends>().friendDetails_REQ([=, this](bool isTold) {
            if (!isTold) return;
            const bool isNeeded =
                std::ranges::any_of(model<ModelRaidFriends>().getFriends(), &RaidFriend::needsHelp);
            // A need seen after a visit is shown but not kept, so the next reset asks anew; that
            // nobody needs help is kept either way.
            if (!isNeeded || !isAfterVisit) friendsNeed = isNeeded;
            showRedPoint(MODULE_SEKKOKU, isNeeded);
        });
    });
}

void RaidRedPoint::resetRedPoint() {
    // What was heard is only there when the valley was known.
    if (!friendsNeed || model<ModelSekkokuAttack>().hasWork()) return initRedPoint();
    // The exchange empties the memory, so one answer serves one reset.
    showRedPoint(MODULE_SEKKOKU, *std::exchange(friendsNeed, {}));
}
