#pragma once

#include "game/account/ios_regist_panel.h"
#include "game/account/model_user.h"
#include "game/stage/base_scene.h"

// The first screen of every session: the channel logs the player in, the notice is shown, and the player
// enters a game server or chooses another.
class LoginScene : public BaseScene {
public:
    explicit LoginScene(Value config = {});

protected:
    void onEnter() override;

private:
    // Logs in by the channel as soon as the scene stands.
    void checkAccount();
    void loginLater();
    void loginAtChannel();

    void onSDKLogin();
    void onSDKLoginSuccess();
    void onSDKLoginFail();
    void iosRegistCallback();
    void onNoticeClosedCallback();
    void onExpired();

    void takeServers(const Value& list);
    void onLoginFailed();
    void chooseServer(const Value& server);
    void onServerList();
    void onEnterGame();
    void onLogout();

    void offerLogin();
    void setButton(std::string_view name, bool offered);

    Value serverData;
    IOSRegistPanel* iosRegistPanel = nullptr;
    // The next try after the login centre couldn't be reached, and the offer of another channel login.
    ActionHandle retry, secondOffer;
};
