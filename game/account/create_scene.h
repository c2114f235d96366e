#pragma once

#include "game/stage/base_scene.h"

// Where a player without a role names one: a proposed name, or one of his own.
class CreateScene : public BaseScene {
public:
    explicit CreateScene(Value config = {});

private:
    void showIntro();
    void onBtnName();
    void onNameWritten();
    void onCreate();
};
