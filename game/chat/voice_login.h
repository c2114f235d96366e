#pragma once

#include "game/link/model.h"

// Tells the phone's native side who plays, which it has to know before it carries any voice.
class VoiceLogin : public Model {
public:
    VoiceLogin();

    // Logs the role in, on Android and as long as that hasn't succeeded.
    void login();
    bool ifLoginSucess = false;
};
