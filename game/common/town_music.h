#pragma once

#include "engine/base/random.h"
#include "engine/engine.h"
#include "engine/sound/audio.h"
#include "game/account/model_user.h"

#include <string>

// Plays one of the town's pieces, unless some music plays already.
inline void playTownMusic() {
    static constexpr const char* PIECES[] = {"zhuchengSH", "zhuchengHP", "zhuchengHD"};
    Audio& audio = *engine().audio;
    if (!audio.isMusicPlaying())
        audio.playMusic(std::string("res/sound/mainSence/") + PIECES[randomWhole(0, 2)] + ".mp3");
}

// Ends the music of a battle or a story and gives the room below its own back. Not at the login, to which a
// logout leads.
inline void returnToMusic(const std::string& before) {
    engine().audio->stopMusic();
    if (model<ModelUser>().isRole()) engine().audio->playMusic(before);
}
