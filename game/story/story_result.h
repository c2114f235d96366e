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
    void showAwards(const std::vector<Value>& awards);
    // Puts things side by side into the middle of a panel, where they appear one after the other.
    void lineUp(const char* panel, const std::vector<std::shared_ptr<Node>>& things);

    double turn = 0.7;
};
