#pragma once

#include "game/common/pages.h"
#include "game/common/tabs.h"
#include "game/raid/stronghold.h"
#include "game/stage/base_view.h"

class SekkokuAttackSelectView;

// What one stronghold brings: by somebody who explores from there, and by its defence. At a friend's it shows
// the one that is in trouble.
class SekkokuAttackRewardView : public BaseView {
public:
    static constexpr const char* moduleName = "game.views.sekkokuAttack.SekkokuAttackRewardView";
    SekkokuAttackRewardView(const Stronghold& stronghold, bool isFriends);
    static void show(const Stronghold& stronghold, bool isFriends = false);

private:
    void listenToNews();
    void showTab(int tab);
    void follow();
    void back();
    void chooseExplorer();
    void explore(int64_t heroKey);

    const Stronghold& stronghold;
    const bool isFriends;
    Tabs tabs;
    Pages* pages;
    Weak<SekkokuAttackSelectView> chooser;
};
