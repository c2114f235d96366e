#include "game/practice/pill_feeding.h"

#include "engine/engine.h"
#include "engine/sound/audio.h"
#include "game/items/model_prop.h"
#include "game/practice/model_practices.h"
#include "game/practice/room_rules.h"
#include "game/stage/alert_view.h"

#include <algorithm>
#include <cmath>

static constexpr const char* SOUND = "res/sound/normalSound/keyao.mp3";
// How long a finger rests before it is a hold.
static constexpr double GATE = 0.4;
// Whoever taps again within this time goes on with what he did.
static constexpr double GOES_ON = 1;

// The longer a hold, the faster: pills a second, and the numbers that fly up, by what has been eaten.
struct Speed {
    int below;
    double pills, numbers;
};
static constexpr Speed SPEEDS[] = {{10, 20, 10}, {40, 60, 15}, {100, 120, 30}, {INT32_MAX, 240, 30}};

void PillFeeding::take(int newPill) {
    fedAt = -1e9;
    pill = pill == newPill ? 0 : newPill;
    if (pill) AlertView::showMessage("点击或长按英雄头像可使用丹药");
    changed();
}

int PillFeeding::getCount(int kind) const {
    return isBusy && eaten > 0 && kind == pill ? had - eaten : model<ModelProp>().getPropNum(kind);
}

void PillFeeding::countAnew() {
    if (pill && !isBusy && getCount(pill) == 0) pill = 0;
    changed();
}

const Trainee* PillFeeding::getEater(int64_t siteId) const {
    if (!isBusy || eaten == 0 || siteId != site) return nullptr;
    // Somebody else may sit there by now.
    const PracticeRoom* room = model<ModelPractices>().getRoom(siteId);
    return room && room->partner.id == eater.id ? &eater : nullptr;
}

// --- The finger

void PillFeeding::press(int64_t siteId) {
    const PracticeRoom* room = model<ModelPractices>().getRoom(siteId);
    cameEarly = isBusy;
    if (isBusy || !pill || !room || !TraineeLevels::canGain(room->partner)) return;
    hasHeld = false;
    site = siteId;
    before = eater = room->partner;
    had = getCount(pill);
    eaten = 0;
    portion = flying = 0;
    const double needs = TraineeLevels::getFullExpsFromTeamLevel(eater.getStars()) - eater.exps;
    most = static_cast<int>(std::min<double>(std::ceil(needs / RoomRules::getExpOf(pill)), had));
    isBusy = true;
    isSent = false;
    gate = view.after(GATE, [this] { hold(); });
}

// Quick taps mean pills, also when the last one has gone or has filled him. Then he can be exchanged.
bool PillFeeding::release(int64_t siteId) {
    const double now = engine().stage.now();
    const bool meansPills = feed(siteId) || (siteId == site && now - fedAt < GOES_ON);
    if (meansPills) fedAt = now;
    return meansPills;
}

bool PillFeeding::feed(int64_t siteId) {
    // Its hold has ended by itself.
    if (swallowsTap() && (!isBusy || isSent)) return true;
    // The last pill's answer came while the finger was down: this tap means one more, as far as he can take
    // it.
    const bool meansPill = !isBusy && std::exchange(cameEarly, false);
    if (meansPill) press(siteId);
    if (meansPill && !isBusy) return true;
    if (!isBusy) return false;
    if (isSent || siteId != site) return true;
    const bool isTap = gate.isRunning();
    if (isTap) engine().audio->playSound(SOUND);
    send(isTap ? 1 : eaten);
    return true;
}

void PillFeeding::slideAway(int64_t siteId) {
    if (isBusy && !isSent && siteId == site) send(eaten);
}

void PillFeeding::finish() {
    if (isBusy && !isSent && eaten > 0) model<ModelPractices>().medication_REQ(eater.id, pill, eaten);
    engine().audio->unload(SOUND);
}

// --- Eating

void PillFeeding::hold() {
    hasHeld = true;
    holding = view.eachFrame([this](double seconds) { eat(seconds); });
}

// What that brings shows at once.
void PillFeeding::swallow(int pills) {
    eaten = std::min(most, eaten + pills);
    const int stars = eater.getStars();
    eater.exps = std::min(TraineeLevels::getFullExpsFromTeamLevel(stars),
                          before.exps + eaten * RoomRules::getExpOf(pill));
    eater.level = TraineeLevels::getPartnerLv(eater.exps, eater.level, stars);
    changed();
}

void PillFeeding::eat(double seconds) {
    const Speed& speed =
        *std::ranges::find_if(SPEEDS, [this](const Speed& one) { return eaten < one.below; });
    flying += speed.numbers * seconds;
    if (flying >= 1) {
        flying = 0;
        learned(site, RoomRules::getExpOf(pill));
        engine().audio->playSound(SOUND);
    }
    portion += speed.pills * seconds;
    if (portion < 1) return;
    const int whole = static_cast<int>(portion);
    portion -= whole;
    swallow(whole);
    if (eaten == most) send(eaten);
}

// Also when refused or unanswered: then everything is as it was, since only here it looked otherwise.
void PillFeeding::answered() {
    isBusy = false;
    countAnew();
}

void PillFeeding::send(int count) {
    gate.stop();
    holding.stop();
    if (count == 0) return answered();
    isSent = true;
    model<ModelPractices>().medication_REQ(eater.id, pill, count,
                                           view.lifetime().guard([this](bool) { answered(); }));
}
