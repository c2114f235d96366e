#pragma once

#include "game/stage/base_view.h"

class PropShowItem;

// What the player has just received: one thing after the other arrives over the darkened screen. A tap lets
// the rest come at once, the next one closes.
class PropShowView : public BaseView {
public:
    static constexpr const char* moduleName = "game.views.propShow.PropShowView";
    // Shows awards: their text, or a list of them. `over` follows when the player has seen them, and also
    // when they name nothing that can be shown; PROSHOWCLOSE tells everybody else. Awards that come while
    // others are shown wait for their turn.
    static void show(const Value& awards, std::function<void()> over = {});
    // The same with a stamp that says that the player had them before.
    static void showClaimed(const Value& awards, std::function<void()> over = {});

    // Whoever shows awards calls the above.
    PropShowView(const Value& awards, bool hasGot);
    void onEnterEffectEnd() override;

private:
    void arrange();
    void arrive();
    void finish();
    void showMore();
    void turn(int way);
    void tapped();

    std::vector<std::shared_ptr<PropShowItem>> waiting;
    size_t arrived = 0;
    ActionHandle arriving;
    bool hasGot, isComplete = false;
};
