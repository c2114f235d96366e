/*
 * Plays an evening together as a timed scene over the home. The constructor silences her, hides
 * the controls, brings the room nearer and starts decoration and dance; timers then dress her up
 * and put everything back. If stamina was won, a banner shows it before end. Whichever way it
 * goes, end runs last: it frees her to speak, removes the scene and calls the callback.
 */
#include "game/harem/home/evening.h"

#include "engine/engine.h"
#include "engine/scene/particles.h"
#include "engine/sound/audio.h"

#include <algorithm>
#include <filesystem>

// How near the player comes to her, and how far she stands beside the room's middle.
static constexpr float NEAR = 1.35f;
// Seconds from the start, but BANNER and DARK count from the banner's own. ENDS is the length of
// the dance, 7 steps of 0.7.
static constexpr double DRESSES_UP = 3.2, ENDS = 4.9, BANNER = 2.7, DARK = 0.2;
// Where the banner's parts come from, as seen from their places.
static constexpr float ASIDE = -1400;

// Her sound begins with her number, whatever follows: "3.mp3", or "3_dance.mp3".
static std::string soundOf(int beautyKey) {
    const std::string folder = "res/sound/harem/", number = std::to_string(beautyKey);
    for (const std::string& path : engine().files.getSearchPaths()) {
        // A search path without this folder yields no files instead of an exception.
        std::error_code ignored;
        for (const auto& file : std::filesystem::directory_iterator(path + folder, ignored))
            if (const std::string name = file.path().filename().string();
                name.substr(0, name.find_first_not_of("0123456789")) == number)
                return folder + name;
    }
    return {};
}

Evening::Evening(Size room, const Home& home, const Value& stamina, std::function<void()> over)
    : Cell("haremEvening", room), home(home), over(std::move(over)) {
    listenToTouches({.began = [](const Touch&) { return true; }});
    // Must come before setSpeaking, as it clears that flag and stops the rest that would clear it
    // later.
    home.her.fallSilent();
    home.her.setSpeaking(true);
    home.controls.run(fadeOut(0.3));
    // Her distance from the middle grows with the room, hence the factor: 140 to the left of it
    // means a shift of 189. The same value takes the room back at the end.
    const Vec2 aside{(home.room.getSize().width / 2 - home.her.toScreen()({0, 0}).x) * NEAR, -40};
    home.room.run(together(scaleTo(0.5, NEAR), moveBy(0.5, aside)));
    decorate();
    dance();
    after(DRESSES_UP, [this] {
        // Written with this, because the plain name would mean the constructor's parameter.
        this->home.her.dressUp();
        engine().audio->playSound(soundOf(this->home.beautyKey));
    });
    after(ENDS, [this, aside, stamina] {
        this->home.her.dressPlain();
        this->home.controls.run(fadeIn(0.3));
        this->home.room.run(together(scaleTo(0.3, 1), moveBy(0.3, Vec2{} - aside)));
        getWidget("decoration").run(fadeOut(0.3));
        // Without a gain it waits just for the fades of 0.3 seconds.
        if (stamina.text().empty())
            after(0.3, [this] { end(); });
        else
            showTiLiMov(stamina);
    });
}

void Evening::decorate() {
    Widget& decoration = getWidget("decoration");
    decoration.run(fadeIn(0.5));
    for (auto& lantern : getWidget("lanterns").getChildren()) {
        // Higher lanterns rise more slowly: one at 200 takes 6 seconds for the same way.
        const double seconds = 4 + lantern->getPosition().y / 100;
        lantern->run(moveBy(seconds, {0, 260}));
        lantern->run(forever(sequence(rotateTo(0.9, 5), rotateTo(0.9, -5))));
    }
    const Size size = getSize();
    const EmitterSettings falling{.total = 40,
                                  .life = {6, 2},
                                  .angle = {250, 20},
                                  .placeSpread = {size.width * 0.6f, 20},
                                  .gravity = {-4, -6},
                                  .speed = {90, 30},
                                  .startSize = {20, 7},
                                  .startSpin = {0, 180},
                                  .endSpin = {360, 300},
                                  .startColor = {1, 1, 1, 0.95f},
                                  .endColor = {1, 1, 1, 0.2f},
                                  .rate = 9,
                                  .additive = false};
    auto* petals = decoration.add<Particles>(falling, "#harem/petal.png");
    // Just above the upper edge, so that the petals drift in from outside.
    petals->setPosition(size.width * 0.6f, size.height + 10);
}

// She sways to and fro, a little further each time.
void Evening::dance() {
    std::vector<Action> steps;
    constexpr double STEP = 0.7;
    for (int i = 0; i < 7; i++) {
        // The turns are -1.75, 2.275, -2.8, 3.325, -3.5 and 3.5, and the seventh step brings her
        // upright again.
        const float side = i % 2 ? 1.f : -1.f, reach = std::min(1.f, 0.5f + 0.15f * static_cast<float>(i));
        const float turn = i == 6 ? 0 : side * 3.5f * reach;
        steps.push_back(eased(ease::sineInOut(), together(rotateTo(STEP, turn))));
    }
    home.her.run(sequenceOf(std::move(steps)));
}

void Evening::showTiLiMov(const Value& stamina) {
    getWidget("dark").run(fadeTo(0.5, 170));
    setText("tiliNum", stamina);
    double at = 0;
    for (const char* name : {"lightBg", "tili", "tiliWord", "jiahao", "tiliNum"}) {
        Widget& part = getWidget(name);
        // The layout holds the place where the part is to end, so it is read before the part is
        // moved away.
        const Vec2 place = part.getPosition();
        part.setPosition(place + Vec2{ASIDE, 0});
        part.setVisible(true);
        part.run(sequence(delay(at), eased(ease::sineOut(), moveTo(0.5, place))));
        // Counted from the banner's start and not from at, so that the parts, which arrive one
        // after another until 1.3 seconds, vanish together at 2.7.
        part.run(sequence(delay(2.2), fadeOut(0.5)));
        at += 0.2;
    }
    after(BANNER, [this] { getWidget("dark").run(fadeOut(DARK)); });
    after(BANNER + DARK, [this] { end(); });
}

void Evening::end() {
    home.her.setSpeaking(false);
    // Copied first, because remove may destroy this object and its members; after it nothing but
    // the local copy is used.
    const auto ended = over;
    remove();
    ended();
}
