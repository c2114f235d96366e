#pragma once

#include "game/harem/game/quiz.h"
#include "game/stage/base_view.h"

// Asks whether the player really leaves the questions: what he has won so far, and what he could win.
class HaremGameExit : public BaseView {
public:
    static constexpr const char* moduleName = "game.views.harem.HaremGameExit";
    HaremGameExit(const Quiz& quiz, std::function<void()> confirmed);
};
