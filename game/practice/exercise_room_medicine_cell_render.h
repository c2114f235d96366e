#pragma once

#include "game/stage/base_view.h"

class PillFeeding;
class PropItem;

// One kind of pill: a tap takes it in hand, or leads to where it can be had.
class ExerciseRoomMedicineCellRender : public BaseView {
public:
    static constexpr const char* moduleName = "game.views.exerciseroom.render.ExerciseRoomMedicineCellRender";
    ExerciseRoomMedicineCellRender(PillFeeding& feeding, int pill);
    void refresh();
    Value guideField(std::string_view path) const override;

private:
    void tapped();

    PillFeeding& feeding;
    const int pill;
    PropItem* item;
    Widget* chosen;
};
