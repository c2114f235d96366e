/*
 * Registers the building that opens the trial menu, then lets three of the trials register
 * themselves with the same Rooms.
 */
#include "game/session/rooms.h"
#include "game/trials/hub/trial_menu_view.h"

void installDailyChallenge(Rooms& rooms);
void installHeroTrials(Rooms& rooms);
void installHiddenFamilies(Rooms& rooms);

void installTrials(Rooms& rooms) {
    constexpr int BUILDING = 15;
    rooms.add({.open = [] { createWithMask<TrialMenuView>(); }, .building = BUILDING});
    installDailyChallenge(rooms);
    installHeroTrials(rooms);
    installHiddenFamilies(rooms);
}
