#pragma once

#include "game/stage/alert_view.h"

// The message box of the update at the start, when there is no view stack yet: whoever makes it adds it to
// its own scene and listens to ALERT_EVENT_CONFIRM.
class UpdateAlert : public AlertView {
public:
    using AlertView::AlertView;
    // A box with one button, in the middle of the screen.
    static std::shared_ptr<UpdateAlert> alert(const std::string& txt) {
        return std::make_shared<UpdateAlert>(Record{{"txt", txt}});
    }
};
