#pragma once

#include "game/account/model_user.h"
#include "game/stage/base_scene.h"

// The login of builds without a channel: any account, entered at the server that was chosen last, or after a
// look at the list.
class DeveloperLoginScene : public BaseScene {
public:
    explicit DeveloperLoginScene(Value config = {});

protected:
    void onEnter() override;

private:
    void onSelectServer();
    void onLogin();
    void ask(const std::string& account);
    void takeServers(const std::string& account, const Value& list);
    void openList(const Value& list);
    void onSelected(const Value& server);
    void connect(const Value& server);
    void setButtons(bool enabled);

    // The server button is at work: the choice is kept, but nothing connects.
    bool isServerSelected = false;
    ActionHandle retry;
};
