#pragma once

#include "engine/base/settings.h"

#include <SDL_mixer.h>

#include <cstdint>
#include <future>
#include <map>
#include <string>
#include <string_view>
#include <vector>

class Files;

// Music and sound effects. A name is a file's as code writes it, "res/sound/battle/battle_pvp1.mp3"; "res/"
// and the ending may be left out. What the file holds decides how it is played, not its ending. A missing one
// is silent and logged once, and without a sound device everything is.
class Audio {
public:
    // Keeps its switches in that file across launches.
    Audio(const Files& files, std::string switches);
    ~Audio();
    Audio(const Audio&) = delete;

    // The player's two switches: no effect, or no music, starts while its switch is off. What plays goes on.
    bool isSoundOn() const { return switches.get("sound") != OFF; }
    bool isMusicOn() const { return switches.get("music") != OFF; }
    void switchSound(bool on) { switches.set("sound", on ? "" : OFF); }
    void switchMusic(bool on) { switches.set("music", on ? "" : OFF); }

    // Plays a piece of music from its start, again and again, in place of the one before.
    void playMusic(std::string_view name);
    // The same, but what plays now fades out first, and the new piece fades in; the same piece just goes on.
    void changeMusic(std::string_view name);
    void stopMusic();
    void pauseMusic();
    void resumeMusic();
    // Some music has been started and is neither stopped nor paused.
    bool isMusicPlaying() const { return !music.empty() && !paused; }
    // What has been started last, as a name for playMusic; "" when nothing plays.
    const std::string& getMusic() const { return next.empty() ? music : next; }
    // From 0 to 1.
    void setMusicVolume(float to);

    // Names one playing effect; 0 is none.
    using Sound = uint32_t;
    // Plays an effect once, or until it is stopped. The first time it is read meanwhile, and heard a moment
    // later.
    Sound playSound(std::string_view name, bool loop = false);
    // Ends an effect; one that has ended already, or 0, is fine.
    void stopSound(Sound sound);
    void stopSounds();
    bool isSoundPlaying(Sound sound) const;

    // Stops that sound and frees its memory; it is read again when it is next played.
    void unload(std::string_view name);

    // Starts the effects that have been read, and moves the fades on; called once a frame.
    void poll();

private:
    std::string find(std::string_view name) const;
    void start(const std::string& path);
    void applyVolume();
    int channelOf(Sound sound) const;
    void startWaiting();

    static constexpr const char* OFF = "off";

    const Files& files;
    Settings switches;
    bool open = false;

    // The path of the music that plays, and of the one that waits for it to fade out.
    std::string music, next;
    Mix_Music* stream = nullptr;
    bool paused = false;
    float volume = 1;
    // How much of the volume is heard, and which way that changes: -1, 0 or 1.
    float level = 1;
    int fading = 0;
    double lastPoll = 0;

    struct Effect {
        Mix_Chunk* chunk = nullptr;
        std::future<Mix_Chunk*> reading{};
        // Nothing when the file can't be played. Waits until it has been read.
        Mix_Chunk* get() { return reading.valid() ? chunk = reading.get() : chunk; }
    };
    std::map<std::string, Effect> effects;
    struct Waiting {
        Sound sound;
        std::string path;
        bool loop;
    };
    std::vector<Waiting> waiting;
    // The sound that was last started on each of the mixer's channels.
    std::vector<Sound> channels;
    Sound lastSound = 0;
};
