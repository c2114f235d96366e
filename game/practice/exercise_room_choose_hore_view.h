#pragma once

#include "game/practice/trainee_cell.h"

#include <vector>

class ExerciseRoomChooseHoreCell;

// Who is to practise in a room, given by its "siteId": the partner who does comes first and can be stopped,
// then all who are free.
class ExerciseRoomChooseHoreView : public BaseView {
public:
    static constexpr const char* moduleName = "game.views.exerciseroom.ExerciseRoomChooseHoreView";
    explicit ExerciseRoomChooseHoreView(Value config);

    // The first who can still learn, at whom the tutorial points; 0 for nobody.
    int64_t getFirstToTrain() const;

private:
    void showPartners();
    void stop(ExerciseRoomChooseHoreCell& cell);
    void choose(const Trainee& partner);

    const int64_t siteId;
    std::vector<Trainee> partners;
};

class ExerciseRoomChooseHoreCell : public TraineeCell {
public:
    static constexpr const char* moduleName = "game.views.exerciseroom.render.ExerciseRoomChooseHoreCell";
    ExerciseRoomChooseHoreCell(const ExerciseRoomChooseHoreView& list, const Trainee& partner)
        : TraineeCell(moduleName, partner), list(list) {}
    Value guideField(std::string_view path) const override;

private:
    const ExerciseRoomChooseHoreView& list;
};
