#pragma once

#include "game/lineup/embattle_preview_cell.h"

// The places of the line-up on a wheel whose middle lies at the screen's edge. The player turns it with the
// finger or taps a partner; let go, it turns on until one is in front.
class LineUpWheel : public Node {
public:
    // `selected` hears to whom it turns, by his number from 0.
    LineUpWheel(Size size, std::function<void(int partner)> selected);

    // Partners first. The wheel turns in from below until the chosen one is in front.
    void setCells(std::vector<std::shared_ptr<EmbattlePreviewCell>> newCells, int chosen);
    void select(int partner);
    // Nobody stands out, until somebody is selected.
    void unselect();

private:
    bool hasPartner(int cell) const;
    int cellAt(Vec2 point) const;
    int nearestPartner() const;
    void grab(const Touch& touch);
    void turn(double seconds);
    void settle();
    void arrange();
    Vec2 onWheel(float height) const;

    const std::function<void(int)> selected;
    std::vector<EmbattlePreviewCell*> cells;
    int chosen = 0;
    // What is in front, counted in places; between two of them while the wheel turns.
    float front = 0;
    // Places a frame, growing until it stands.
    float speed = 0;
    bool isSettled = false;
    int touched = -1;
    ActionHandle turning;
};
