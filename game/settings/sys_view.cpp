/*
 * Shows the two sound switches and passes each tap on to the audio engine. The engine holds the
 * state: a tap flips it there, then show() draws what the engine reports.
 */
#include "game/settings/sys_view.h"

#include "engine/engine.h"
#include "engine/sound/audio.h"
#include "game/common/town_music.h"

// How long a knob slides.
static constexpr double SLIDE = 0.2;
static constexpr float KNOB_MARGIN = 24;

SysView::SysView(Value given) : BaseView(moduleName, std::move(given)) {
    loadLayout("settings");
    setHandle("btnClose", [this] { close(); });
    setHandle("btnSound", [this] { toggleSound(); });
    setHandle("btnMusic", [this] { toggleMusic(); });
    // Zero seconds puts the knobs in place at once when the window opens.
    show("btnSound", engine().audio->isSoundOn(), 0);
    show("btnMusic", engine().audio->isMusicOn(), 0);
}

void SysView::show(std::string_view name, bool on, double seconds) {
    Widget& track = getWidget(name);
    Node* knob = track.find("knob");
    // Ends a slide still running from an earlier tap, so that two moves don't pull at the knob
    // together.
    knob->stopActions();
    // On is at the left, off at the right: on a track 100 wide the knob goes to 24 or 76.
    const float x = on ? KNOB_MARGIN : track.getSize().width - KNOB_MARGIN;
    knob->run(eased(ease::sineOut(), moveTo(seconds, {x, knob->getPosition().y})));
    track.find("on")->setVisible(on);
    track.find("off")->setVisible(!on);
}

// What sounds already goes on to its end.
void SysView::toggleSound() {
    Audio& audio = *engine().audio;
    audio.switchSound(!audio.isSoundOn());
    show("btnSound", audio.isSoundOn(), SLIDE);
}

void SysView::toggleMusic() {
    Audio& audio = *engine().audio;
    audio.switchMusic(!audio.isMusicOn());
    show("btnMusic", audio.isMusicOn(), SLIDE);
    // Switched off, the music stops here; only switching it on goes on to resume it and ask for
    // the town's music.
    if (!audio.isMusicOn()) return audio.stopMusic();
    audio.resumeMusic();
    playTownMusic();
}
