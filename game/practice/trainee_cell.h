#pragma once

#include "game/practice/trainee.h"
#include "game/stage/base_view.h"

class HeadItem;

// What the rooms and the chooser show of a partner: face, name, and how far he is on his level.
class TraineeCell : public BaseView {
public:
    void show(const Trainee& trainee);
    const Trainee& getTrainee() const { return shown; }

protected:
    TraineeCell(std::string moduleName, const Trainee& trainee);

private:
    HeadItem* head;
    Trainee shown;
};
