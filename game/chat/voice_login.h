#pragma once

#include "game/link/model.h"

// Voice chat runs on the phone's native side, which has to know who plays before it carries any voice.
class VoiceLogin : public Model {
public:
    VoiceLogin();

    // Logs the role in, on Android and as long as that hasn't succeeded.
    void login();
    bool ifLoginSucess = false;
};
