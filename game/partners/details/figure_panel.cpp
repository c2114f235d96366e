/*
 * Shows a partner as an animated figure and lets the player move on to his neighbour in the list,
 * by turn or by a drag. A drag runs through begin, drag and letGo, which ends in slideBack or
 * slideOn; incoming, the second figure, lives from the first sideways movement to the end of the
 * slide. isHeld and isSettling keep out a new turn or touch meanwhile. The owner hears of the new
 * partner at once after a turn, but only at the end of a slide.
 */
#include "game/partners/details/figure_panel.h"

#include "engine/engine.h"
#include "game/common/skeleton_animation.h"

#include <algorithm>
#include <cmath>

static constexpr float WIDTH = FigurePanel::ROOM.width, MIDDLE = WIDTH / 2,
                       HEAD = FigurePanel::ROOM.height - 48;
// Whoever is dragged faster than this makes room, in units a second; a slow one has to be carried to the
// edge.
static constexpr float FAST = 200;
// In seconds, and the same for both figures, so that they arrive together.
static constexpr double SETTLES = 0.1;

// --- One figure

void Figure::show(const BasePartner& partner) {
    // A picture that showSoon still awaits for somebody else is thereby passed over when it comes.
    awaited = partner.id;
    if (animation) animation->remove();
    animation = add<SkeletonAnimation>(partner.row);
    animation->setAnimation();
}

void Figure::showSoon(const BasePartner& partner) {
    awaited = partner.id;
    // The callback holds a reference to the partner, no copy, so his row has to outlive the
    // loading. The guard ties the callback to the life of this figure.
    engine().pictures.load(MotionFiles::sheetOf(partner.anim),
                           lifetime().guard([this, &partner](const TexturePtr&) {
                               // Asked for A and then for B, the figure drops A's picture if it
                               // comes late.
                               if (awaited == partner.id) show(partner);
                           }));
}

void Figure::prepare(const BasePartner& partner) {
    engine().pictures.load(MotionFiles::sheetOf(partner.anim), [](const TexturePtr&) {});
}

// --- The panel

FigurePanel::FigurePanel(const PartnerEntry& first, Shown shown)
    : ClipNode(ROOM), partner(first), shown(std::move(shown)), figure(addFigure()) {
    figure->show(*first.dicData);
    prepareNeighbours();
    listenToTouches({.began = [this](const Touch& touch) { return begin(touch); },
                     .moved = [this](const Touch& touch) { drag(touch); },
                     .ended = [this](const Touch& touch) { letGo(touch); },
                     .cancelled = [this](const Touch& touch) { letGo(touch); }});
}

Figure* FigurePanel::addFigure() {
    auto* added = add<Figure>();
    added->setPosition(MIDDLE, HEAD);
    return added;
}

void FigurePanel::breathe() {
    // There is no animation yet while a figure's first picture is being read.
    if (figure->animation) figure->animation->setAnimation();
}

// Whoever may come next is read ahead.
void FigurePanel::prepareNeighbours() {
    for (auto direction : {PartnerList::Previous, PartnerList::Next})
        Figure::prepare(*model<PartnerList>().getCharacterViewConfig(partner, direction).dicData);
}

// The partner has to be set before this, since both steps read it.
void FigurePanel::tell() {
    prepareNeighbours();
    shown(partner);
}

void FigurePanel::drawContent(Renderer& renderer) {
    if (isPassing())
        ClipNode::drawContent(renderer);
    else
        Node::drawContent(renderer);
}

void FigurePanel::turn(PartnerList::Direction direction) {
    if (isHeld || isSettling) return;
    // Changes at once, though the old figure stays until the new picture has been read.
    partner = model<PartnerList>().getCharacterViewConfig(partner, direction);
    figure->showSoon(*partner.dicData);
    tell();
}

// --- The finger

bool FigurePanel::begin(const Touch& touch) {
    if (isHeld || isSettling || !containsPoint(touch.point) || !isPointVisible(touch.point)) return false;
    heldSince = engine().timers.now();
    return isHeld = true;
}

void FigurePanel::drag(const Touch& touch) {
    // Measured from where the touch began, not from the last move, so rounding can't add up.
    const float aside = touch.point.x - touch.start.x;
    figure->setPosition(MIDDLE + aside, HEAD);
    if (aside == 0) return;
    const auto direction = aside > 0 ? PartnerList::Previous : PartnerList::Next;
    const PartnerEntry neighbour = model<PartnerList>().getCharacterViewConfig(partner, direction);
    // Asks for a picture only when somebody else comes into view: at the first movement, or when
    // the finger crosses its starting point.
    if (!incoming || neighbour.id != next.id) {
        if (!incoming) incoming = addFigure();
        incoming->showSoon(*neighbour.dicData);
    }
    next = neighbour;
    // Keeps exactly one width between the two. Dragged 100 to the right, the figure is at 377 and
    // the previous one at -177.
    incoming->setPosition(figure->getPosition().x + (aside > 0 ? -WIDTH : WIDTH), HEAD);
}

void FigurePanel::letGo(const Touch& touch) {
    isHeld = false;
    const float aside = touch.point.x - touch.start.x;
    // At least a millisecond, so that the speed below is never divided by zero.
    const double held = std::max(engine().timers.now() - heldSince, 0.001);
    // 60 units in 0.2 seconds make 300 a second and lead on; 60 in a whole second slide back.
    // Beyond 277 units the speed no longer matters.
    if (std::abs(aside) / held > FAST || std::abs(aside) > MIDDLE)
        slideOn(aside > 0 ? PartnerList::Previous : PartnerList::Next);
    else
        slideBack();
}

void FigurePanel::slideBack() {
    if (!incoming) return figure->setPosition(MIDDLE, HEAD);
    isSettling = true;
    // The neighbour leaves on the side he came from, opposite to where the figure was dragged.
    const float out = figure->getPosition().x > MIDDLE ? -WIDTH : WIDTH;
    incoming->run(eased(ease::in(0.25f), moveTo(SETTLES, {MIDDLE + out, HEAD})));
    figure->run(sequence(moveTo(SETTLES, {MIDDLE, HEAD}), call([this] {
                             std::exchange(incoming, nullptr)->remove();
                             isSettling = false;
                         })));
}

void FigurePanel::slideOn(PartnerList::Direction direction) {
    // So short a touch that nobody has come yet.
    if (!incoming) return turn(direction);
    isSettling = true;
    const float out = direction == PartnerList::Previous ? WIDTH : -WIDTH;
    incoming->run(eased(ease::in(0.25f), moveTo(SETTLES, {MIDDLE, HEAD})));
    figure->run(sequence(eased(ease::in(0.25f), moveTo(SETTLES, {MIDDLE + out, HEAD})), call([this] {
                             // The newcomer becomes the figure, incoming becomes null, which ends
                             // the clipping, and the old figure is removed.
                             std::exchange(figure, std::exchange(incoming, nullptr))->remove();
                             partner = next;
                             isSettling = false;
                             // Comes last, so that whoever is told finds the panel settled and may
                             // call turn again.
                             tell();
                         })));
}
