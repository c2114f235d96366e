#pragma once

#include "engine/engine.h"
#include "engine/sound/audio.h"

#include <string>

// The sound of something that has succeeded, by its name: playSound("jinglianshi").
inline void playSound(const std::string& name) {
    engine().audio->playSound("res/sound/normalSound/" + name + ".mp3");
}
