#pragma once

#include "game/account/model_user.h"
#include "game/stage/base_view.h"

// The account channel's way in: it logs the remembered account in by itself after a short countdown, as often
// as the login centre can't be reached, or lets the player log in, register, or play as a guest.
class IOSRegistPanel : public BaseView {
public:
    static constexpr const char* moduleName = "game.views.login.IOSRegistPanel";
    // `succeeded` is called after every login and registration; USER_ID and TOKEN then hold account and
    // password.
    explicit IOSRegistPanel(std::function<void()> succeeded);

    void hide() { setVisible(false); }
    // Comes back with the login panel.
    void show();

protected:
    void onEnter() override;

private:
    void checkAccount();
    void delayLogin(const std::string& account, const std::string& pwd);
    void showLoginPanel();
    void showRegistPanel();
    void showOnly(std::string_view layer);

    void onLogin();
    void onGuest();
    void onRegist();
    void login(const std::string& account, const std::string& pwd, const std::function<void()>& unreached);
    void onRegistCallback(bool failed);
    void finish();

    std::function<void()> callback;
    std::string tempAccount, tempPwd;
    ActionHandle handlerCountdown;
    bool loginPanelShown = false;
};
