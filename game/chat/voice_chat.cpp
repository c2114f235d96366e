/*
 * Records, sends and plays spoken messages through the phone's native side, which answers later by
 * events. press and release make a recording and queue it; VOICE_TIME and VOICE_URL then bring its
 * length and address, and sendWhatIsSure pairs these by order and passes them to ModelChat as
 * text. The background music is paused and resumed along the way.
 */
#include "game/chat/voice_chat.h"

#include "engine/engine.h"
#include "engine/sound/audio.h"
#include "game/chat/model_chat.h"
#include "game/session/config.h"
#include "game/stage/alert_view.h"
#include "game/start/native_bridge.h"

#include <algorithm>

static constexpr double LONGEST_RECORD = 10;
// What has no address after so many seconds gets none.
static constexpr double LONGEST_UPLOAD = 30;
// What is sent, in milliseconds.
static constexpr double SHORTEST_SENT = 300, LONGEST_SENT = 10000;

static void restMusic(bool isResting) {
    Audio& audio = *engine().audio;
    if (audio.isMusicOn()) isResting ? audio.pauseMusic() : audio.resumeMusic();
}

VoiceChat::VoiceChat() {
    listen(Event::VOICE_TIME, [this](const Value& news) {
        // Lengths come in the order of the recordings, so this one belongs to the oldest that has
        // none.
        auto one = std::ranges::find_if(recordings, [](const Recording& one) { return !one.voiceTime; });
        if (one != recordings.end()) one->voiceTime = news["time"].number();
    });
    listen(Event::VOICE_URL, [this](const Value& news) {
        if (recordings.empty()) return;
        addresses.push_back(news["url"].text());
        sendWhatIsSure();
    });
    listen(Event::VOICE_PLAYSUCESS, [this] {
        playing.clear();
        // The player may already be recording again, and then the music has to stay silent.
        if (!isRecording()) restMusic(false);
        raise(VOICES_CHANGED);
    });
}

bool VoiceChat::isOffered() {
    return NativeBridge::isPlatform("android") && config().SDK_NAME != "nosdk";
}

// --- Recording

void VoiceChat::press(const Addressee& to) {
    if (isRecording()) return;
    addressee = to;
    limit = after(LONGEST_RECORD, [this] {
        AlertView::showMessage("超过录音时长");
        release(false);
    });
    restMusic(true);
    NativeBridge::callHost(NativeBridge::ACTIVITY, "startAudioRecord");
    raise(VOICES_CHANGED);
}

void VoiceChat::release(bool isWanted) {
    if (!isRecording()) return;
    // Clearing limit ends the recording for isRecording, also when the limit itself has called
    // this.
    cancel(std::exchange(limit, 0));
    // An unwanted recording is queued too, since its address comes all the same and would
    // otherwise be taken for the next one's.
    const int number = ++lastRecorded;
    recordings.push_back({number, addressee, isWanted, {}});
    after(LONGEST_UPLOAD, [=, this] {
        // If it still waits, an address is missing and nobody can tell whose, so all that wait are
        // given up.
        if (std::ranges::find(recordings, number, &Recording::number) == recordings.end()) return;
        recordings.clear();
        addresses.clear();
    });
    NativeBridge::callHost(NativeBridge::ACTIVITY, "stopAudioRecord");
    restMusic(false);
    raise(VOICES_CHANGED);
}

void VoiceChat::sendWhatIsSure() {
    const auto isLikeFirst = [first = recordings.front()](const Recording& one) {
        return one.to == first.to && one.ifCanSendVoiceMsg == first.ifCanSendVoiceMsg;
    };
    // With one address for two recordings, to 7 and to 9, it could be either's, so it waits. If
    // both are wanted and for 7, it goes out at once.
    if (addresses.size() < recordings.size() && !std::ranges::all_of(recordings, isLikeFirst)) return;
    for (const std::string& address : std::exchange(addresses, {})) {
        const Recording said = recordings.front();
        recordings.pop_front();
        // A recording whose length never came counts as 0 and is thus too short to send.
        const double length = said.voiceTime.value_or(0);
        if (said.ifCanSendVoiceMsg && length >= SHORTEST_SENT && length <= LONGEST_SENT)
            model<ModelChat>().sendChatMsg(said.to, address + ".time" + numberToString(length));
    }
}

// --- Listening

void VoiceChat::play(const ModelMsg& message) {
    const auto voice = message.getVoice();
    if (!voice) return;
    heard.insert(message.id);
    playing.insert(message.id);
    restMusic(true);
    NativeBridge::callHost(NativeBridge::ACTIVITY, "playAudio", List{voice->address});
    raise(VOICES_CHANGED);
}

void VoiceChat::leave() {
    // Does nothing unless a recording is running, which is then not sent.
    release(false);
    playing.clear();
    restMusic(false);
}
