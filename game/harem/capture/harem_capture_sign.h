#pragma once

#include "game/harem/model_capture.h"
#include "game/stage/base_view.h"

// What the player can leave in somebody else's home: his name, in three ways. Takes the "beautyKey" of the
// companion who lives there.
class HaremCaptureSign : public BaseView {
public:
    static constexpr const char* moduleName = "game.views.harem.HaremCaptureSign";
    explicit HaremCaptureSign(Value config);

private:
    void leave(int kind);
};

// A mark in a home, and how long it stays. Whoever lives there can have it taken off.
class HaremCaptureSignItem : public Cell {
public:
    HaremCaptureSignItem(const ModelCapture::Mark& mark, bool isOwnHome);
};
