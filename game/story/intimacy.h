#pragma once

#include "game/link/model.h"
#include "game/story/story_line.h"

#include <map>

// How near the player is to the heroines of the story, as far as the story tells.
class Intimacy : public Model {
public:
    // The server's word that this line has won her heart before. The story shows it all the same.
    static constexpr int WON_BEFORE = 110001;
    // Raised at each change.
    static constexpr News SYSTEM_INTIMACYCHANGE{"SYSTEM_INTIMACYCHANGE"};
    // The last change: to which level and value, and by how much.
    int level = 1, intimate = 10, change = 10;

    Intimacy();
    // Wins a heart a little, as that line says. SYSTEM_INTIMACYCHANGE follows, or `failed`.
    void updateIntimacy(const StoryLine::Intimacy& won, int line, std::function<void()> failed = {});
    void onChange(const Value& push);

private:
    void tell();

    // What was won by which line, as long as the server hasn't answered that.
    struct Heart {
        Value fields;
        std::function<void()> failed;
    };
    std::map<int, Heart> untold;
};
