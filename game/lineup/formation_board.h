#pragma once

#include "game/lineup/embattle_popup_bg_cell.h"
#include "game/lineup/embattle_role.h"

#include <map>
#include <optional>

class LayoutOwner;
class ListView;

// Where a team is put together: nine places, those who stand there, and a list of all who could. The player
// drags them from the list to a place, from place to place, and off the board again. Whose line-up it is and
// where a change goes is its view's affair; the view's layout has the places, "Panel_1" to "Panel_9", and the
// list.
//
//     board = getLayout().add<FormationBoard>(*this, getWidget<ListView>("list"),
//                                             FormationBoard::Handlers{.show = [this] { show(); },
//                                                                      .move = [this](auto& member, int
//                                                                      place) { … }});
//     board->refresh();
//
//     void show() {
//         fillList("list", members, …);
//         board->show(members, {.allowed = 5});
//     }
class FormationBoard : public Node {
public:
    struct Handlers {
        // Fills the list and calls show(): at every refresh().
        std::function<void()> show;
        // The player has let go a partner over a place, which may be his own or somebody else's, or beside
        // the board, which is 0. Who stood there gets his old place. A refresh() is to follow.
        std::function<void(const LineUpMember& member, int place)> move;
        // The one place that takes somebody now, if there is such a place.
        std::function<int()> onlyPlace = {};
    };
    FormationBoard(LayoutOwner& view, ListView& list, Handlers handlers);

    // Shows everybody anew: now, or as soon as nobody is dragged.
    void refresh();

    struct Rules {
        // How many may stand there.
        int allowed = 0;
        // What the player is told when a free place can't take one more. Without it, such a place doesn't
        // light up.
        std::string whenFull{};
        // What he is told when he takes away the last one, who then stays. Without it, the board may be
        // empty.
        std::string whenLast{};
        // Whether the figures say when their turn comes.
        bool showsTurns = false;
        // Whether a mere tap on somebody who stands there is no move, not even to his own place.
        bool ignoresTaps = false;
    };
    // The members as the list has them, placed or not. Whoever has another place now glides there.
    void show(std::vector<LineUpMember> members, Rules rules);
    int countPlaced() const;
    // The panel of a place.
    Node& getPanel(int place) const { return *panels.at(static_cast<size_t>(place) - 1); }

private:
    // Somebody whom the finger has picked up, and where.
    struct Drag {
        LineUpMember member;
        EmbattleRole* figure;
        Vec2 start;
        // Over no place at all, and the open one that he is over the most.
        bool isOut = true;
        int target = 0;
        bool hasMoved = false;
    };

    void showPlaces();
    void settle();
    EmbattleRole* makeFigure(const LineUpMember& member, Vec2 at);
    Vec2 middleOf(int place) const;

    const LineUpMember* inList(Vec2 point) const;
    const LineUpMember* onBoard(Vec2 point) const;
    bool touch(const Touch& touch);
    void pickUp(const LineUpMember& member, Vec2 point);
    void follow(const Touch& touch);
    void aim(Vec2 point);
    void letGo(const Touch& touch, bool isCancelled);
    std::optional<int> decide(const Drag& drag) const;

    int guidedPlace() const { return handlers.onlyPlace ? handlers.onlyPlace() : 0; }
    bool isHeldByOther(const LineUpMember& member, int place) const;
    bool hasRoomFor(const LineUpMember& member, int place) const;
    void lightUp(int place);
    void speakUp(int place);

    Handlers handlers;
    ListView& list;
    std::vector<Node*> panels;
    std::vector<EmbattlePopupBgCell*> cells;
    int shownLevel = -1;

    std::vector<LineUpMember> members;
    Rules rules;
    // Those who stand there, and the one who is dragged, by the server's number.
    std::map<int64_t, EmbattleRole*> figures;
    // Whom the finger has touched in the list, until it shows whether it drags him or the list.
    std::optional<LineUpMember> touched;
    std::optional<Drag> drag;
    bool isOutdated = false;
};
