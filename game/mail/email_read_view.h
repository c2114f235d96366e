/*
 * Shows one letter and lets the player take its attachment.
 */
#pragma once

#include "game/mail/model_email.h"
#include "game/stage/base_view.h"

// One letter, and what lies in it.
class EmailReadView : public BaseView {
public:
    static constexpr const char* moduleName = "game.views.eMail.EmailReadView";
    static EmailReadView* show(const Mail& mail);
    explicit EmailReadView(const Mail& mail);

private:
    void showAttach();
    void take();

    // A copy, since requestInbox() clears the vector behind getMail().
    Mail mail;
    bool isTaking = false;
};
