#pragma once

#include "game/practice/pill_feeding.h"

#include <vector>

class ExerciseRoomMedicineCellRender;
class RoomCell;

// The practice rooms, and the pills that make their partners learn at once.
class ExerciseRoomMainView : public BaseView {
public:
    static constexpr const char* moduleName = "game.views.exerciseroom.ExerciseRoomMainView";
    explicit ExerciseRoomMainView(Value config = {});

    // Who is to practise in that room?
    void gotoExerciseRoomChooseHoreView(int64_t siteId);
    // Opens the next room; `answered` follows, whatever came of it.
    void unlock(std::function<void(bool succeeded)> answered);
    // So much experience rises out of a room.
    void flyExpWithArtNumber(int64_t siteId, double exps, bool continuous = false);

    PillFeeding feeding;

private:
    void showRooms();
    void refresh();
    RoomCell* cellOf(int64_t siteId) const;
    void onCleanup() override;

    std::vector<Weak<RoomCell>> cells;
    std::vector<ExerciseRoomMedicineCellRender*> pills;
};
