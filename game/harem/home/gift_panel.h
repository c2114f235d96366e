#pragma once

#include "game/stage/base_view.h"

// How near the player is to a companion, and the gift that brings them nearer: one for a tap, ten a second
// while its button is held. All of that shows at once; the server hears of it when the finger is lifted.
class GiftPanel {
public:
    // Takes her home, in which these controls stand. `began` follows a press that gives something, `changed`
    // whatever it has changed.
    GiftPanel(BaseView& home, int beautyKey, std::function<void()> began, std::function<void()> changed);

    int getLevel() const { return intimacyLv; }
    // Whether she is as near as can be.
    bool isComplete() const;
    // What was given in a press that nobody ends counts as well.
    void finish();

private:
    void onupTouchBegin();
    void onupTouchEnd();
    void give();
    void send();
    void readIntimacy();
    void addIntimacy();
    void updateIntimacy();
    void showIntyUp();
    void newAIntymacy();
    void showCount();

    BaseView& home;
    const int beautyKey, item;
    const std::function<void()> began, changed;
    // As far as the player sees it: the server may still be behind.
    int intimacyLv = 1, intimacyValue = 0, held = 0;
    int intyNum = 0, underWay = 0;
    bool isPressed = false;
    ActionHandle giving;
    Node* heart = nullptr;
};
