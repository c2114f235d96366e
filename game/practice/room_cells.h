#pragma once

#include "game/practice/trainee_cell.h"

struct PracticeRoom;
class ExerciseRoomMainView;

// What stands in one place of the list of rooms, and follows the model.
class RoomFace {
public:
    virtual ~RoomFace() = default;
    virtual void refresh() = 0;
};

// A room where somebody practises: he is fed, or a tap leads to those who could take his place.
class ExerciseRoomMainPartnerCell : public TraineeCell, public RoomFace {
public:
    static constexpr const char* moduleName = "game.views.exerciseroom.render.ExerciseRoomMainPartnerCell";
    ExerciseRoomMainPartnerCell(ExerciseRoomMainView& screen, const PracticeRoom& room);
    void refresh() override;
    Value guideField(std::string_view path) const override;

private:
    void tapped();
    void showHint(bool on);

    ExerciseRoomMainView& screen;
    const int64_t siteId;
};

// A room where nobody does. It can be raised to the next grade.
class ExerciseRoomMainAddPartnerCell : public BaseView, public RoomFace {
public:
    static constexpr const char* moduleName = "game.views.exerciseroom.render.ExerciseRoomMainAddPartnerCell";
    ExerciseRoomMainAddPartnerCell(ExerciseRoomMainView& screen, const PracticeRoom& room, int index);
    void refresh() override;
    Value guideField(std::string_view path) const override;
    // A hand shows what makes a room better.
    void showHandGuild();

private:
    void upgrade();

    const int64_t siteId;
    const int index;
};

// A room that isn't open: the next one can be bought, the others wait. Rooms are counted from 0.
class ExerciseRoomMainLockCell : public BaseView, public RoomFace {
public:
    static constexpr const char* moduleName = "game.views.exerciseroom.render.ExerciseRoomMainLockCell";
    ExerciseRoomMainLockCell(ExerciseRoomMainView& screen, int index);
    void refresh() override;

private:
    void unlock();

    ExerciseRoomMainView& screen;
    const int index;
};

// One place of the list.
class RoomCell : public Node {
public:
    RoomCell(ExerciseRoomMainView& screen, int index);
    void refresh();
    const PracticeRoom* getRoom() const;
    // What stands here now, when it is of that kind.
    template <class Face>
    Face* as() const {
        return dynamic_cast<Face*>(face);
    }

private:
    ExerciseRoomMainView& screen;
    const int index;
    RoomFace* face = nullptr;
    // The room and who is in it, 0 for nobody; nothing for a room that isn't open.
    std::optional<std::pair<int64_t, int64_t>> shown;
};
