#pragma once

#include "game/link/model.h"
#include "game/practice/trainee.h"

#include <functional>
#include <optional>
#include <vector>

// One practice room, as it is for everybody who shows it.
struct PracticeRoom {
    int64_t siteId = 0;
    // Its grade.
    int siteKey = 1;
    // Who is in it; nobody when his number is 0.
    Trainee partner;
    bool isFree() const { return partner.id == 0; }
    // What he has gained unseen.
    double growExp = 0;
    // The next moment of gaining is that long after this one of the model's clock.
    double gainsSince = 0;
};

// The practice rooms as the server tells them. Between its news the partners in them go on learning here, so
// that the player sees them grow.
class ModelPractices : public Model {
public:
    // Raised when the rooms are there or have become more, and when a room has changed: with its "siteId",
    // and with "change" for what its partner has just gained.
    static constexpr News UPTATE_EXERCISEROOM_LIST{"UPTATE_EXERCISEROOM_LIST"};
    static constexpr News ROOM_CHANGED{"ROOM_CHANGED"};
    // Raised when those are known who could be seated.
    static constexpr News UPTATE_HORE_LIST{"UPTATE_HORE_LIST"};

    ModelPractices();

    // --- The rooms

    // Asks for them, unless they are known: UPTATE_EXERCISEROOM_LIST follows.
    void getPractices_REQ();
    const std::vector<PracticeRoom>& getRooms() const { return rooms; }
    const PracticeRoom* getRoom(int64_t siteId) const;
    bool isPracticeByBaseId(int baseId) const;
    // What its partner has gained has been shown.
    void forgetGain(int64_t siteId);

    // --- What the player does. Each request has its own callback, called once: also when the server refuses,
    // or can't be reached. What it changes is the room that was meant, whoever looks at it by then.

    // Seats a partner. Who was in that room is free again.
    void beaginPractice_REQ(int64_t partnerId, int64_t siteId, Done done = {});
    void finishPractice_REQ(int64_t siteId, Done done = {});
    // Raises the room's grade.
    void strongPractice_REQ(int64_t siteId, Done done = {});
    // Opens the next room.
    void unlockPractice_REQ(Done done = {});
    // Feeds a seated partner so many pills.
    void medication_REQ(int64_t partnerId, int pill, int count, Done done = {});

    // --- Who could be seated

    // Asks for them, unless they are known: UPTATE_HORE_LIST follows.
    void allowPractices_REQ();
    const std::vector<Trainee>& getFreePartners();

    // --- What the server tells by itself

    void updatePractices(const Value& push);
    void updatePracticesOnRole(const Value& push);
    void addAllowPracticesPartner(const Value& push);
    // The red point: somebody can learn, and there is a pill for him.
    void initGetPractice_REQ();
    // He has entered the game, maybe once more.
    void enterGame();

private:
    PracticeRoom* find(int64_t siteId);
    void askForRooms();
    void askForPartners();
    void catchUp() override;
    void takeRooms(const Value& details);
    void setFree(const Trainee& partner);
    void changed(const PracticeRoom& room, double change = 0);
    void correctLevels();
    void told(PracticeRoom& room, const Value& level, const Value& exps);
    static void tellPartners(const std::vector<Trainee>& learned);
    bool canSeatedLearn() const;
    bool judgeTipRed();

    void startGaining();
    void gain();
    void gain(PracticeRoom& room);
    void followPartners();

    std::vector<PracticeRoom> rooms;
    // The server has named them, even if there are none.
    bool areRoomsKnown = false;
    // Nothing until the server has named them.
    std::optional<std::vector<Trainee>> freePartners;
    bool arePartnersWanted = false, isAskingRooms = false;

    // Seconds of learning, and how many of them have passed since the partners were last looked up.
    double clock = 0, sinceFollowed = 0;
    Timers::Id timer = 0;
};
