#pragma once

#include "game/arena/opponent.h"
#include "game/stage/base_view.h"

#include <functional>
#include <vector>

// One opponent: his figure and how strong he is. His button challenges him, a tap elsewhere shows his
// line-up.
class CompetitionRoomMainCell : public BaseView {
public:
    static constexpr const char* moduleName = "game.views.competitionroom.render.CompetitionRoomMainCell";
    CompetitionRoomMainCell(const Opponent& opponent, std::function<void()> challenge,
                            std::function<void()> look);
};

// All opponents side by side. They come in one after the other, and can be tapped as soon as everybody
// stands.
class OpponentRow : public Node {
public:
    using Challenge = std::function<void(const Opponent&)>;
    OpponentRow(Size room, Challenge challenge);

    // Shows these instead of whoever stands there.
    void show(const std::vector<Opponent>& newcomers);
    // The same after a challenge: those who stand there leave first.
    void replace(const std::vector<Opponent>& newcomers);
    // For now nobody can be challenged.
    void setResting(bool on);

private:
    bool take(const std::vector<Opponent>& newcomers);
    void clear();
    void leave(size_t next);
    void enter(size_t missing);
    float placeOf(size_t index) const;

    const Challenge challenge;
    std::vector<Opponent> opponents;
    std::vector<CompetitionRoomMainCell*> cells;
    bool isStanding = false;
    ActionHandle pause;
};
