// How partners learn here between the server's news: as much as their room gives, every five minutes.
#include "game/account/model_user.h"
#include "game/partners/model_role.h"
#include "game/practice/model_practices.h"
#include "game/practice/room_rules.h"

#include <algorithm>

// Both are seconds: 1800 is six periods of 300, so the sixth tick looks the partners up instead of
// adding to them.
static constexpr double PERIOD = 300, FOLLOWS_AFTER = 1800;

// Counts anew for every room and drops the part of a period already gone. Without cancelling the
// old timer, two of them would push the clock on and partners would learn twice as fast.
void ModelPractices::startGaining() {
    clock = model<ModelUser>().getServerTime();
    for (PracticeRoom& room : rooms) room.gainsSince = clock;
    cancel(timer);
    timer = every(PERIOD, [this] { gain(); });
}

// The clock moves by whole periods, while a seating stores the server's time. With the clock at
// 1000 and somebody seated at 1100, the tick to 1300 skips him (200 < 300) and the one to 1600
// counts.
void ModelPractices::gain() {
    clock += PERIOD;
    sinceFollowed += PERIOD;
    if (sinceFollowed >= FOLLOWS_AFTER) return followPartners();
    for (PracticeRoom& room : rooms)
        if (!room.isFree() && clock - room.gainsSince >= PERIOD) gain(room);
}

void ModelPractices::gain(PracticeRoom& room) {
    Trainee& partner = room.partner;
    const double missing = TraineeLevels::getFullExpsFromTeamLevel(partner.getStars()) - partner.exps;
    // With 30 missing and 50 offered for these 5 minutes, he gets 30.
    const double gained =
        std::min(missing, RoomRules::getExpChangesByTimes(room.siteKey, static_cast<int>(PERIOD / 60)));
    if (gained <= 0) return;
    room.gainsSince = clock;
    partner.exps += gained;
    const int level = TraineeLevels::getPartnerLv(partner.exps, partner.level, partner.getStars());
    if (level == partner.level) return changed(room, gained);
    partner.level = level;
    // The server knows exactly what a new level brings.
    auto shown = [=, this, siteId = room.siteId] {
        // Looked up again by number, since the rooms may have been replaced while the request was
        // under way.
        if (const PracticeRoom* raised = getRoom(siteId)) changed(*raised, gained);
    };
    byTheWay([&] {
        send(
            "14.7", Record{{"siteId", room.siteId}},
            [this, shown](const Value& answer) {
                PracticeRoom* told = find(answer["siteId"].id());
                // Somebody else may have been seated meanwhile, and these numbers aren't his.
                if (succeeded(answer) && told && told->partner.fatherId == answer["fatherId"].integer()) {
                    told->partner.level = answer["partnerLv"].integer(told->partner.level);
                    told->partner.exps = answer["partnerExps"].number(told->partner.exps);
                    tellPartners({told->partner});
                }
                shown();
            },
            shown);
    });
}

// From time to time everybody is again as the server said last.
void ModelPractices::followPartners() {
    sinceFollowed = 0;
    for (PracticeRoom& room : rooms)
        if (const Partner* partner = model<ModelRole>().getCharacter(room.partner.id)) {
            room.partner.level = partner->level;
            room.partner.exps = partner->exps;
        }
    // The looked-up levels replace those counted here, so they must be corrected before anybody is
    // told.
    correctLevels();
    if (areRoomsKnown) raise(UPTATE_EXERCISEROOM_LIST);
    startGaining();
}
