#pragma once

#include "game/stage/base_view.h"

class HeadItem;

// The player's own card: who he is, how far he has come, and when what refills by itself comes back.
class TeamInfoView : public BaseView {
public:
    static constexpr const char* moduleName = "game.views.TeamInfoView";
    explicit TeamInfoView(Value config = {});

private:
    void refresh();
    void showExperience();
    void showRealm();
    void showRecoveries();

    HeadItem* head;
};
