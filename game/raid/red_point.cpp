// The model's part for the red point over the valley's door: work that waits there, or friends who call.
#include "game/session/red_point.h"
#include "game/account/model_user.h"
#include "game/raid/model_sekkoku_attack.h"
#include "game/session/def_modules.h"

#include <algorithm>

// Somebody could explore, a chest waits, or all that a defence can gather.
bool ModelSekkokuAttack::hasWork() const {
    return std::ranges::any_of(captures, [this](const Capture& capture) {
        return isMine(capture.fatherKey) &&
               (capture.heroKey == 0 || isShowFSRewardByFatherKey(capture.fatherKey));
    });
}

void ModelSekkokuAttack::initRedPoint(bool isAfterVisit) {
    if (!model<ModelUser>().isModuleOpen(MODULE_SEKKOKU)) return;
    search_REQ([=, this](bool isThere) {
        if (!isThere) return;
        if (hasWork()) return showRedPoint(MODULE_SEKKOKU, true);
        friendsNeed.reset();
        friendDetails_REQ([=, this](bool isTold) {
            if (!isTold) return;
            const bool isNeeded = std::ranges::any_of(friends, &RaidFriend::needsHelp);
            if (!isNeeded || !isAfterVisit) friendsNeed = isNeeded;
            showRedPoint(MODULE_SEKKOKU, isNeeded);
        });
    });
}

void ModelSekkokuAttack::resetRedPoint() {
    if (!friendsNeed || !isKnown || hasWork()) return initRedPoint();
    showRedPoint(MODULE_SEKKOKU, *std::exchange(friendsNeed, {}));
}
