#pragma once

#include "game/stage/base_view.h"

// The player's VIP level and the way to the next one, as they were when it opened, the offers of diamonds,
// and what each level brings. Takes "vType": 1 begins with the offers, 2 with the privileges.
class VipView : public BaseView {
public:
    static constexpr const char* moduleName = "game.views.vip.VipView";
    enum Mode { Offers = 1, Privileges };
    explicit VipView(Value config);
    // Opens it, as a window or as a view of its own.
    static void show(Mode mode, bool popup);

private:
    void showHeader();
    void showMode(Mode mode);
    void showOffers();
    void browse(int by);
    void showPrivileges();
    void buy(const Value& offer);

    // Whose privileges are read.
    int vipIndex = 1;
    bool isPaying = false;
};
