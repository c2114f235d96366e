/*
 * Plays one piece of music and many effects through SDL_mixer. Music goes through start, which
 * swaps the stream; changeMusic sets a goal and a direction, and poll moves the fade on. An
 * effect's file is read on a thread of its own while its request waits in a list, until
 * startWaiting finds the reading done and gives it a channel. Without regular calls of poll, fades
 * stand still and freshly read effects stay silent.
 */
#include "engine/sound/audio.h"

#include "engine/base/error.h"
#include "engine/base/files.h"
#include "engine/base/log.h"
#include "engine/engine.h"

#include <algorithm>
#include <chrono>
#include <cmath>
#include <utility>

// More effects than anybody can tell apart.
static constexpr int CHANNELS = 24;
static constexpr int SAMPLES_A_SECOND = 44100;
// A piece of music needs that long to fade out, and the next as long to fade in.
static constexpr double FADE_SECONDS = 0.5;

Audio::Audio(const Files& files, std::string switches)
    : files(files), switches(std::move(switches)), channels(CHANNELS) {
    open = Mix_OpenAudio(SAMPLES_A_SECOND, MIX_DEFAULT_FORMAT, 2, 2048) == 0;
    if (!open) {
        logOnce(std::string("no sound: ") + Mix_GetError());
        return;
    }
    Mix_Init(MIX_INIT_MP3 | MIX_INIT_OGG);
    Mix_AllocateChannels(CHANNELS);
}

// Waits in get for effects still being read, so no thread uses the mixer after it is closed.
Audio::~Audio() {
    if (!open) return;
    stopMusic();
    stopSounds();
    for (auto& [path, effect] : effects) Mix_FreeChunk(effect.get());
    Mix_CloseAudio();
    Mix_Quit();
}

// "battle/hit" is tried as "battle/hit", "battle/hit.mp3", "res/battle/hit" and
// "res/battle/hit.mp3"; the first that exists wins.
std::string Audio::find(std::string_view name) const {
    if (name.empty()) return {};
    for (const char* folder : {"", "res/"})
        for (const char* ending : {"", ".mp3"}) {
            std::string path = files.find(folder + std::string(name) + ending);
            if (!path.empty()) return path;
        }
    reportMissing("sound missing: " + std::string(name));
    return {};
}

// --- Music

void Audio::start(const std::string& path) {
    if (stream) Mix_FreeMusic(stream);
    stream = nullptr;
    // Set even without a device, so isMusicPlaying and getMusic answer as if it played.
    music = path;
    paused = false;
    if (!open || path.empty()) return;
    stream = Mix_LoadMUS_RW(SDL_RWFromFile(path.c_str(), "rb"), 1);
    if (!stream || Mix_PlayMusic(stream, -1) != 0) {
        logOnce("music can't be played: " + path + ": " + Mix_GetError());
        music.clear();
    }
    applyVolume();
}

void Audio::playMusic(std::string_view name) {
    if (!isMusicOn()) return;
    stopMusic();
    start(find(name));
}

void Audio::changeMusic(std::string_view name) {
    if (!isMusicPlaying()) return playMusic(name);
    if (!isMusicOn()) return;
    next = find(name);
    // Asking for the current piece during its fade-out turns the fade round from the level it has
    // reached.
    fading = next == music ? 1 : -1;
}

void Audio::stopMusic() {
    next.clear();
    level = 1;
    fading = 0;
    start({});
}

void Audio::pauseMusic() {
    paused = true;
    if (open) Mix_PauseMusic();
}

void Audio::resumeMusic() {
    paused = false;
    if (open) Mix_ResumeMusic();
}

void Audio::setMusicVolume(float to) {
    volume = std::clamp(to, 0.0f, 1.0f);
    applyVolume();
}

void Audio::applyVolume() {
    // With volume 0.5 and level 0.5 the mixer gets 32 of its 128.
    if (open) Mix_VolumeMusic(static_cast<int>(std::lround(volume * level * MIX_MAX_VOLUME)));
}

void Audio::poll() {
    // Comes before the early return below, since effects have to start when nothing fades, too.
    startWaiting();
    // The clock is read even while paused, so that the pause doesn't count as fading time
    // afterwards.
    double now = engine().timers.now(), passed = now - std::exchange(lastPoll, now);
    if (fading == 0 || paused) return;
    // A frame of 0.05 seconds moves the level by 0.1. The clamp makes the ends exact, which the
    // comparisons with 0 and 1 rely on.
    level = std::clamp(level + static_cast<float>(fading * passed / FADE_SECONDS), 0.0f, 1.0f);
    if (fading < 0 && level == 0) {
        // The switch may have been turned off meanwhile.
        start(isMusicOn() ? std::exchange(next, {}) : std::string());
        fading = 1;
    } else if (fading > 0 && level == 1) {
        fading = 0;
    }
    applyVolume();
}

// --- Effects

static Mix_Chunk* readEffect(const std::string& path) {
    Mix_Chunk* chunk = Mix_LoadWAV_RW(SDL_RWFromFile(path.c_str(), "rb"), 1);
    // SDL keeps something for every thread, and doesn't know when this one ends.
    SDL_TLSCleanup();
    return chunk;
}

Audio::Sound Audio::playSound(std::string_view name, bool loop) {
    if (!isSoundOn()) return 0;
    std::string path = find(name);
    if (path.empty() || !open) return 0;
    auto [known, isNew] = effects.try_emplace(path);
    // A later play of the same path finds the entry and reads nothing, even if the file turned out
    // unplayable.
    if (isNew) known->second.reading = std::async(std::launch::async, readEffect, path);
    waiting.push_back({++lastSound, path, loop});
    // An effect that was read earlier starts right here instead of at the next poll.
    startWaiting();
    return lastSound;
}

void Audio::startWaiting() {
    std::erase_if(waiting, [this](const Waiting& next) {
        Effect& effect = effects.at(next.path);
        const bool isRead = !effect.reading.valid() ||
                            effect.reading.wait_for(std::chrono::seconds(0)) == std::future_status::ready;
        if (!isRead) return false;
        Mix_Chunk* chunk = effect.get();
        if (!chunk) logOnce("sound can't be played: " + next.path);
        const int channel = chunk ? Mix_PlayChannel(-1, chunk, next.loop ? -1 : 0) : -1;
        if (channel >= 0) channels[static_cast<size_t>(channel)] = next.sound;
        // The request is done even if the chunk is missing or all channels are busy: that sound is
        // dropped, not tried again.
        return true;
    });
}

int Audio::channelOf(Sound sound) const {
    // A channel keeps its number after the sound has ended, until another takes it; callers that
    // need to know ask Mix_Playing. Unused channels hold 0, hence the check for it.
    auto found = std::find(channels.begin(), channels.end(), sound);
    return sound == 0 || found == channels.end() ? -1 : static_cast<int>(found - channels.begin());
}

void Audio::stopSound(Sound sound) {
    std::erase_if(waiting, [=](const Waiting& one) { return one.sound == sound; });
    int channel = channelOf(sound);
    if (channel >= 0) Mix_HaltChannel(channel);
}

void Audio::stopSounds() {
    waiting.clear();
    if (open) Mix_HaltChannel(-1);
}

bool Audio::isSoundPlaying(Sound sound) const {
    if (sound != 0 && std::ranges::find(waiting, sound, &Waiting::sound) != waiting.end()) return true;
    int channel = channelOf(sound);
    return channel >= 0 && Mix_Playing(channel);
}

void Audio::unload(std::string_view name) {
    std::string path = find(name);
    if (path.empty()) return;
    if (path == music) stopMusic();
    auto effect = effects.find(path);
    if (effect == effects.end()) return;
    // This also stops it where it plays.
    Mix_FreeChunk(effect->second.get());
    // Requests have to go together with the entry, because startWaiting looks it up with at, which
    // throws when it is gone.
    std::erase_if(waiting, [&](const Waiting& one) { return one.path == path; });
    effects.erase(effect);
}
