#pragma once

#include "game/chat/model_msg.h"
#include "game/link/model.h"

#include <deque>
#include <optional>
#include <set>
#include <string>
#include <vector>

// Spoken messages. The phone's native side records them and plays them; the music rests meanwhile.
class VoiceChat : public Model {
public:
    // Raised when a recording or a message begins or ends.
    static constexpr News VOICES_CHANGED{"VOICES_CHANGED"};

    VoiceChat();
    // Whether this device can record.
    static bool isOffered();

    // Records for as long as the player holds the button, ten seconds at the most. Let go where he pressed
    // it, it is sent as soon as the native side has an address for it, to whom he spoke then.
    void press(const Addressee& to);
    void release(bool isWanted);
    bool isRecording() const { return limit != 0; }

    void play(const ModelMsg& message);
    bool isPlaying(int message) const { return playing.contains(message); }
    bool isHeard(int message) const { return heard.contains(message); }

    // The player has left the chat.
    void leave();

private:
    // An upload may fail without a word, and the next address is that of a later recording. So while those
    // that wait are for different ears, all of them have to have one.
    void sendWhatIsSure();

    Timers::Id limit = 0;
    // Whom he speaks to now.
    Addressee addressee;
    // What was recorded and has no address yet, oldest first. The native side tells of each in turn: its
    // length in milliseconds, then its address.
    struct Recording {
        int number;
        Addressee to;
        bool ifCanSendVoiceMsg;
        std::optional<double> voiceTime;
    };
    std::deque<Recording> recordings;
    std::vector<std::string> addresses;
    int lastRecorded = 0;
    // Messages by their number.
    std::set<int> playing, heard;
};
