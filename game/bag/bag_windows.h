#pragma once

#include "game/items/model_prop.h"
#include "game/stage/base_view.h"

// How many of a stack are sold, and for how much.
namespace BagSale {
void open(const ModelProp::Entry& stack);
}

// How many of a stack are used. The treasure boxes among them are opened.
namespace BagUseView {
void open(const ModelProp::Entry& stack);
}

// Which partners need a piece of equipment, and for which step of their quality. Its config is the piece's
// row.
class BagDetail : public BaseView {
public:
    static constexpr const char* moduleName = "game.views.bag.bagDetail";
    static void open(const Value& row);
    explicit BagDetail(Value row);
};

// The points of the dungeons where a thing can be won. Its config is the thing's row. Nothing opens it now:
// FastgetView tells of all ways to a thing.
class BagGainWay : public BaseView {
public:
    static constexpr const char* moduleName = "game.views.bag.bagGainWay";
    static void open(const Value& row);
    explicit BagGainWay(Value row);
};
