/*
 * Keeps the practice rooms and the partners who could be seated, and tells the views by news when
 * either changes. Requests change this state when their answers arrive, pushes change it directly,
 * and a timer adds experience in between. The rooms have to be known before the timer and the red
 * point can work, so taking them in starts both. Partners move between the rooms and the free list
 * as they are seated or sent away, and progress the server reports for a room is handed on to
 * ModelRole.
 */
#include "game/practice/model_practices.h"

#include "game/account/model_user.h"
#include "game/partners/model_role.h"
#include "game/practice/room_rules.h"
#include "game/session/def_modules.h"
#include "game/session/red_point.h"

#include <algorithm>

ModelPractices::ModelPractices() {
    // A new team level lets partners rise who were full.
    listen(Event::NOTIFY_TROOPS_LEVEL_UPDATE, [this] {
        correctLevels();
        if (areRoomsKnown) raise(UPTATE_EXERCISEROOM_LIST);
    });
    // Just the quality is copied. Level and experience in a room may be ahead of the records
    // through what was counted here, and copying them would undo that.
    listen(Event::NOTIFY_CHARACTER_PROPERTY_UPDATE, [this] {
        for (PracticeRoom& room : rooms)
            if (const Partner* partner = model<ModelRole>().getCharacter(room.partner.id))
                room.partner.quality = partner->quality;
    });
}

// --- The rooms

const PracticeRoom* ModelPractices::getRoom(int64_t siteId) const {
    // The pointer goes into the vector and is good until rooms are added or replaced. Keep the
    // siteId, not the pointer, while waiting for an answer.
    auto found = std::ranges::find(rooms, siteId, &PracticeRoom::siteId);
    return found != rooms.end() ? &*found : nullptr;
}

PracticeRoom* ModelPractices::find(int64_t siteId) {
    // The cast is sound because this method isn't const, so the rooms it points into aren't
    // either.
    return const_cast<PracticeRoom*>(getRoom(siteId));
}

// Compares the fatherId, not the partner's own id. Free rooms are left out first, so that an empty
// seat can't match.
bool ModelPractices::isPracticeByBaseId(int baseId) const {
    return std::ranges::any_of(
        rooms, [=](const PracticeRoom& room) { return !room.isFree() && room.partner.fatherId == baseId; });
}

void ModelPractices::forgetGain(int64_t siteId) {
    if (PracticeRoom* room = find(siteId)) room->growExp = 0;
}

// Without a fatherId the result is an empty Trainee, and its id of 0 is what makes a room free.
static Trainee readSeated(const Value& room) {
    if (!room["fatherId"].isYes()) return {};
    return {room["partnerId"].id(), room["fatherId"].integer(), room["partnerLv"].integer(),
            room["partnerQuality"].integer(), room["partnerExps"].number()};
}

// gainsSince stays 0 here. startGaining sets it after a full list, and a seating sets it for a
// room opened later.
static PracticeRoom readRoom(const Value& room) {
    return {.siteId = room["siteId"].id(),
            .siteKey = room["siteKey"].integer(1),
            .partner = readSeated(room),
            .growExp = room["growExp"].number()};
}

void ModelPractices::takeRooms(const Value& details) {
    rooms.clear();
    for (const Value& room : details.items()) rooms.push_back(readRoom(room));
    // Has to come before the last call below, which would otherwise ask for the rooms again
    // instead of judging the red point.
    areRoomsKnown = true;
    correctLevels();
    startGaining();
    raise(UPTATE_EXERCISEROOM_LIST);
    initGetPractice_REQ();
}

void ModelPractices::correctLevels() {
    for (PracticeRoom& room : rooms)
        if (!room.isFree()) TraineeLevels::correct(room.partner);
}

void ModelPractices::getPractices_REQ() {
    if (areRoomsKnown) {
        correctLevels();
        return raise(UPTATE_EXERCISEROOM_LIST);
    }
    // Several views may ask at once: the first call sends, the others find the flag set and are
    // served by the same news.
    if (!std::exchange(isAskingRooms, true)) askForRooms();
}

void ModelPractices::askForRooms() {
    send(
        "14.0", {},
        [this](const Value& answer) {
            // Cleared on refusal, too, or nobody could ask through getPractices_REQ again.
            isAskingRooms = false;
            if (succeeded(answer)) takeRooms(answer["details"]);
        },
        [this] { isAskingRooms = false; });
}

void ModelPractices::changed(const PracticeRoom& room, double change) {
    raise(ROOM_CHANGED, Record{{"siteId", room.siteId}, {"change", change}});
}

// --- Requests

void ModelPractices::beaginPractice_REQ(int64_t partnerId, int64_t siteId, Done done) {
    ask(
        "14.1", Record{{"partnerId", partnerId}, {"siteId", siteId}},
        [=, this](const Value& answer) {
            PracticeRoom* room = find(siteId);
            if (!room) return;
            // The one who leaves is listed as free before the newcomer is struck off. If both are
            // the same partner, he is thus not left in the list.
            if (!room->isFree()) setFree(room->partner);
            if (freePartners)
                std::erase_if(*freePartners, [=](auto& partner) { return partner.id == partnerId; });
            room->partner = readSeated(answer);
            room->siteKey = answer["siteKey"].integer(room->siteKey);
            room->growExp = answer["growExp"].number();
            // His first period counts from now, not from the last tick, so he gets nothing for
            // time before he sat down.
            room->gainsSince = model<ModelUser>().getServerTime();
            changed(*room);
        },
        std::move(done));
}

void ModelPractices::finishPractice_REQ(int64_t siteId, Done done) {
    ask(
        "14.2", Record{{"siteId", siteId}},
        [=, this](const Value&) {
            PracticeRoom* room = find(siteId);
            if (!room || room->isFree()) return;
            // Empties the seat and hands its partner to the free list in one step.
            setFree(std::exchange(room->partner, {}));
            room->growExp = 0;
            changed(*room);
        },
        std::move(done));
}

void ModelPractices::strongPractice_REQ(int64_t siteId, Done done) {
    ask(
        "14.3", Record{{"siteId", siteId}},
        [=, this](const Value&) {
            if (PracticeRoom* room = find(siteId)) {
                room->siteKey++;
                changed(*room);
            }
        },
        std::move(done));
}

void ModelPractices::unlockPractice_REQ(Done done) {
    ask(
        "14.5", {},
        [this](const Value& answer) {
            // Adding may move all rooms in memory, so pointers and references to them taken
            // earlier are no longer good.
            rooms.push_back(readRoom(answer));
            raise(UPTATE_EXERCISEROOM_LIST);
        },
        std::move(done));
}

void ModelPractices::medication_REQ(int64_t partnerId, int pill, int count, Done done) {
    ask(
        "14.6", Record{{"targetKey", partnerId}, {"baseOutfitId", pill}, {"count", count}},
        [this, partnerId](const Value& answer) {
            // Looks for the partner, not for a room: if he has left meanwhile, the answer changes
            // nothing here.
            for (PracticeRoom& room : rooms)
                if (!room.isFree() && room.partner.id == partnerId) {
                    told(room, answer["level"], answer["exps"]);
                    tellPartners({room.partner});
                }
        },
        std::move(done));
}

// --- Who could be seated

void ModelPractices::setFree(const Trainee& partner) {
    // Before the list has been loaded nothing is noted, as 14.4 will bring it whole. A list begun
    // here would pass for a complete one.
    if (freePartners) freePartners->push_back(partner);
}

void ModelPractices::allowPractices_REQ() {
    // Stays set, so that the list is loaded afresh after each new entry into the game.
    arePartnersWanted = true;
    freePartners ? raise(UPTATE_HORE_LIST) : askForPartners();
}

void ModelPractices::askForPartners() {
    send("14.4", {}, [this](const Value& answer) {
        if (!succeeded(answer)) return;
        // Makes an empty list even when there was none, so that "nobody is free" differs from "not
        // known yet". A refused answer leaves the former list as it was.
        freePartners.emplace();
        for (const Value& one : answer["results"].items())
            freePartners->push_back({one["id"].id(), one["fatherId"].integer(), one["level"].integer(),
                                     one["quality"].integer(), one["exps"].number()});
        raise(UPTATE_HORE_LIST);
    });
}

void ModelPractices::enterGame() {
    // Some may have joined while the line was away, or took the answer with it.
    if (arePartnersWanted) askForPartners();
    // Those in the rooms have learned on.
    areRoomsKnown ? askForRooms() : initGetPractice_REQ();
}

// Rooms and partners may have changed without a word.
void ModelPractices::catchUp() {
    askForRooms();
    if (arePartnersWanted) askForPartners();
}

// They learn elsewhere, too, and rise with the team.
const std::vector<Trainee>& ModelPractices::getFreePartners() {
    static const std::vector<Trainee> NOBODY;
    if (!freePartners) return NOBODY;
    // Refreshes the list in place on each call: who is known to ModelRole takes level, quality and
    // experience from there, others keep what they had.
    for (Trainee& partner : *freePartners) {
        if (const Partner* now = model<ModelRole>().getCharacter(partner.id))
            partner = {partner.id, partner.fatherId, now->level, now->quality,
                       static_cast<double>(now->exps)};
        if (TraineeLevels::canGain(partner)) TraineeLevels::correct(partner);
    }
    return *freePartners;
}

void ModelPractices::addAllowPracticesPartner(const Value& push) {
    if (!succeeded(push)) return;
    // This push writes "fatherid" in small letters, unlike the answer to 14.4.
    for (const Value& one : push["partners"].items())
        setFree({one["id"].id(), one["fatherid"].integer(), one["level"].integer(), one["quality"].integer(),
                 one["exps"].number()});
    // Can just light the red point; putting it out is left to initGetPractice_REQ.
    if (RoomRules::hasPill() && canSeatedLearn()) showRedPoint(MODULE_XUNLIAN, true);
}

// --- What the server tells

// What has been shown already isn't gained once more.
void ModelPractices::told(PracticeRoom& room, const Value& level, const Value& exps) {
    // If 1200 were shown and the server says 1300, the news carries 100. If it says 1150, the
    // partner is set back to 1150 and the news carries 0. Fields that are missing keep the present
    // values.
    const double before = room.partner.exps;
    room.partner.exps = exps.number(before);
    room.partner.level = level.integer(room.partner.level);
    changed(room, std::max(0., room.partner.exps - before));
}

// Nothing else may say how far they have come, so their own records hear of it, too.
void ModelPractices::tellPartners(const std::vector<Trainee>& learned) {
    // Builds a record with the same keys as the 2.104 push, for those whose own record differs.
    // When all agree, ModelRole isn't called.
    Value changes = List();
    for (const Trainee& one : learned)
        if (const Partner* known = model<ModelRole>().getCharacter(one.id);
            known && (known->level != one.level || known->exps != one.exps))
            changes.add(Record{{"heroKey", one.id}, {"level", one.level}, {"exps", one.exps}});
    if (!changes.empty()) model<ModelRole>().onExpChange(Record{{"message", 1}, {"changes", changes}});
}

void ModelPractices::updatePractices(const Value& push) {
    if (!succeeded(push)) return;
    std::vector<Trainee> learned;
    // Here "id" is the room's number, not the partner's. All rooms are updated first, then the
    // records hear of them together.
    for (const Value& change : push["changes"].items())
        if (PracticeRoom* room = find(change["id"].id()); room && !room->isFree()) {
            told(*room, change["heroLv"], change["heroExps"]);
            learned.push_back(room->partner);
        }
    tellPartners(learned);
}

void ModelPractices::updatePracticesOnRole(const Value& push) {
    if (!succeeded(push) || !areRoomsKnown) return;
    for (const Value& change : push["changes"].items())
        for (PracticeRoom& room : rooms)
            if (!room.isFree() && change["heroKey"] == room.partner.id)
                told(room, change["level"], change["exps"]);
    // The server's numbers are the new starting point, so the five minutes begin again for all
    // rooms.
    startGaining();
}

void ModelPractices::initGetPractice_REQ() {
    if (!model<ModelUser>().isModuleOpen(MODULE_XUNLIAN)) return;
    // The red point isn't touched yet: takeRooms calls this method again when the answer is there.
    if (!areRoomsKnown) return getPractices_REQ();
    showRedPoint(MODULE_XUNLIAN, judgeTipRed());
}

// Rooms behind an empty one aren't looked at: there is something else to do first.
bool ModelPractices::canSeatedLearn() const {
    // With a full partner, a learner, an empty room and another learner, the first two are looked
    // at and the answer is yes. If the first room is empty, it is no.
    const auto end = std::ranges::find_if(rooms, &PracticeRoom::isFree);
    return std::any_of(rooms.begin(), end,
                       [](const PracticeRoom& room) { return TraineeLevels::canGain(room.partner); });
}

bool ModelPractices::judgeTipRed() {
    // Without a pill the partners aren't looked at. While the free ones aren't known, they count
    // as nobody.
    return RoomRules::hasPill() &&
           (canSeatedLearn() || std::ranges::any_of(getFreePartners(), TraineeLevels::canGain));
}
