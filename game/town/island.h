#pragma once

#include "game/town/building.h"

#include <functional>
#include <vector>

// The town: an island that turns like a wheel under the finger, with mountains and clouds that follow more
// slowly, and its buildings. It fills its parent, whose touches it answers.
class Island : public Node {
public:
    // As far as it turns either way, in degrees.
    static constexpr float MOST = 24;

    explicit Island(Size size);

    // The building in that place, or nothing.
    Building* getBuilding(int slot) const;
    const std::vector<Building*>& getBuildings() const { return buildings; }
    // A building was tapped; drags that begin on one don't count.
    std::function<void(Building&)> onTap;
    // While this is off, open buildings don't answer, also not to a press that began before.
    bool canOpen = false;
    // Where on the island something can be added: its picture, in its own coordinates.
    Node& getLand() const { return *land; }

    // Lets the island rise from where it waits, once, and calls back when it has settled.
    void rise(std::function<void()> settled);
    // Turns it as near to a building as it goes.
    void turnTo(const Building& building);

    // The clouds drift, the buildings in the sky float, the marks breathe.
    void startAmbience();
    void stopAmbience();

private:
    void addRing(Node& ring, const char* files, std::initializer_list<Vec2> places,
                 std::initializer_list<float> scales = {});
    void driftClouds(float by);
    void addRiver();
    void addBuildings();
    void addPlate(Building& building);

    void touchBegan(Vec2 point);
    void touchMoved(Vec2 point);
    void touchEnded(const Touch& touch);
    void advance(double seconds);
    // Turns the island so far, or as far as it goes, and what lies behind it by less.
    void turn(float to);
    Building* buildingAt(Vec2 point) const;
    // How far around the lower edge's middle a point lies, from the left, in degrees.
    float sweepOf(Vec2 point) const;

    Node *farClouds, *mountains, *nearClouds, *hub;
    Sprite* land;
    std::vector<Building*> buildings;

    // Where finger and island were when the drag began, how long ago that was, which way the island moved
    // last, and the building under the finger.
    struct {
        float sweep = 0, island = 0;
        double seconds = 0;
        float direction = 1;
        Building* building = nullptr;
        bool couldOpen = false;
    } drag;
    // How the island turns on by itself: from where, how fast, for how long already and how far.
    struct {
        float from = 0, speed = 0, direction = 1;
        double seconds = 0;
        float turned = 0;
    } fling;
};
