#pragma once

#include "game/common/tabs.h"
#include "game/mail/model_email.h"
#include "game/stage/base_view.h"

// The inbox: letters that wait to be read, and those that were, newest first.
class EmailMainView : public BaseView {
public:
    static constexpr const char* moduleName = "game.views.eMail.EmailMainView";
    explicit EmailMainView(Value config = {});

private:
    enum Tab { Unread = 1, Read };
    void refresh();
    static void show(Cell& cell, const Mail& mail);
    void read(const Mail& mail);
    void onCleanup() override;

    Tabs tabs;
    bool hasRung = false;
};
