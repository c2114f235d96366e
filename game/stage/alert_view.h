#pragma once

#include "game/stage/base_view.h"

// The game's way to tell the player something: boxes with one or two buttons above everything else, short
// messages that rise and fade, and notices that wander over the top of the screen.
class AlertView : public BaseView {
public:
    static constexpr const char* moduleName = "game.views.AlertView";
    // What a box's buttons trigger on its events, just before it closes.
    static constexpr News ALERT_EVENT_CONFIRM{"ALERT_EVENT_CONFIRM"};
    static constexpr News ALERT_EVENT_CANCEL{"ALERT_EVENT_CANCEL"};

    // Takes "txt" and "hasTwoButton".
    explicit AlertView(Value config);

    // A box with one button, and one with two. It stays through changes of scene until a button is pressed,
    // or until the same text is shown again. The text appears as it stands: names of players can't change it.
    static AlertView* alert(const std::string& txt);
    static AlertView* confirm(const std::string& txt);
    // Takes all boxes away, unanswered.
    static void closeAll();
    // A line over the middle of the screen; the same line again is passed over while it shows.
    static void showMessage(const std::string& msg, Color color = {241, 233, 129, 255});
    // The same for a change of a property: no backing, and nothing is passed over.
    static void showPropertyChange(const std::string& msg, Color color = {0, 255, 0, 255});
    // A notice near the top; others wait until it has gone.
    static void doMarquee(const std::string& msg, Color color = {255, 253, 219, 255});
};

using Alert = AlertView;
