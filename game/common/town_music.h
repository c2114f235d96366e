#pragma once

#include "engine/base/random.h"
#include "engine/engine.h"
#include "engine/sound/audio.h"

#include <string>

// Plays one of the town's pieces, unless some music plays already.
inline void playTownMusic() {
    static constexpr const char* PIECES[] = {"zhuchengSH", "zhuchengHP", "zhuchengHD"};
    Audio& audio = *engine().audio;
    if (!audio.isMusicPlaying())
        audio.playMusic(std::string("res/sound/mainSence/") + PIECES[randomWhole(0, 2)] + ".mp3");
}
