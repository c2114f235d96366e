#pragma once

#include "game/stage/base_scene.h"

class Skeleton;

// The girl of the harem who has a wish, and which: {"beautyKey", "taskKey"}, or nothing. Shown to the player,
// it calls back when he wants to fulfil it now.
struct Wish {
    std::function<Value()> get;
    std::function<void(std::function<void()> go)> show;
};

// A small girl of the harem in a corner of the town: she is there while one has a wish, and tells it when she
// is tapped.
class TaskPrompt {
public:
    // `go` follows when the player wants to fulfil the wish now.
    TaskPrompt(BaseScene& scene, std::function<void()> go);

    // Comes or goes with the wish of the moment.
    void refresh();
    void setVisible(bool visible);

private:
    void addGirl();
    void changeFace();

    BaseScene& scene;
    Widget &paper, &layer;
    Skeleton* girl = nullptr;
    // What she does now and then.
    std::vector<std::string> faces;
};
