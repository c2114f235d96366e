#pragma once

#include "game/link/model.h"

class LoadingEnterView;

// What the guide offers: it begins when the town stands.
struct Tutorial {
    std::function<void()> begin;
};

// The road of a role into the town: a new one is told the opening story, the game server lets it in, then
// pictures are loaded and the rooms ask for their data behind a loading screen, and the town stands. A lost
// connection leads over the same road again, without disturbing what is open by then.
class Entering : public Model {
public:
    Entering();

    // Enters with the first of the account's roles, or has the player create one.
    void begin(const Value& roles);
    // The town stands.
    bool isInGame() const { return inGame; }
    // The player names a role at this moment: the one that comes next is new.
    void expectNewRole() { isNewcomer = true; }

private:
    void wait();
    void tellOpening(const Value& role);
    void enterGame(const Value& role);
    void entered(const Value& answer);
    void prepare();
    void loadPictures();
    void cacheData();
    void proceed();

    Weak<LoadingEnterView> loadingView;
    // What the rooms ask for before the town opens is there.
    bool isDataCached = false;
    bool inGame = false;
    // The opening is told once, and nothing goes on behind it.
    bool isNewcomer = false, isTelling = false, hasTold = false;
};
