#pragma once

#include "game/stage/base_view.h"

// A chapter is done: what it brought the team, the partners and the bag. One that was told again brings
// nothing.
class StoryResult : public BaseView {
public:
    static constexpr const char* moduleName = "game.views.story.StoryResult";
    StoryResult(const std::string& awards, std::function<void()> closed);

private:
    void showTeam();
    void showPartners(const std::string& experience);
    // Lets something appear when those before it have.
    void showInTurn(Node& thing);

    double turn = 0.7;
};
