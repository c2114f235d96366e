#pragma once

#include "engine/scene/clip_node.h"
#include "game/partners/partner_list.h"

class SkeletonAnimation;

// A partner who stands there and breathes.
class Figure : public Node {
public:
    void show(const BasePartner& partner);
    // Shows him as soon as his picture has been read, which takes longer than a frame. Until then whoever was
    // there stays.
    void showSoon(const BasePartner& partner);
    // Reads somebody's picture ahead.
    static void prepare(const BasePartner& partner);

    SkeletonAnimation* animation = nullptr;

private:
    int awaited = 0;
};

// Where a partner stands in his window and breathes. Dragged aside, he makes room for the one before or after
// him in the list last shown, whom everybody else then hears of.
class FigurePanel : public ClipNode {
public:
    static constexpr Size ROOM{554, 720};
    using Shown = std::function<void(const PartnerEntry& partner)>;
    FigurePanel(const PartnerEntry& first, Shown shown);

    // Shows the neighbour at once, unless a finger is at it.
    void turn(PartnerList::Direction direction);
    // Lets the figure breathe, after something has stopped it.
    void breathe();

protected:
    // Only while two figures pass does the panel end at its edges.
    void drawContent(Renderer& renderer) override;
    bool hides(Vec2 screenPoint) const override { return isPassing() && ClipNode::hides(screenPoint); }

private:
    void prepareNeighbours();
    // Everybody hears who stands there now.
    void tell();
    bool isPassing() const { return incoming != nullptr; }
    Figure* addFigure();
    bool begin(const Touch& touch);
    void drag(const Touch& touch);
    void letGo(const Touch& touch);
    void slideBack();
    void slideOn(PartnerList::Direction direction);

    PartnerEntry partner, next;
    const Shown shown;
    Figure *figure, *incoming = nullptr;
    double heldSince = 0;
    // A finger is on it, or it is on its way to where it stands.
    bool isHeld = false, isSettling = false;
};
