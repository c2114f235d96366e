/*
 * Fills the window shown after a lost battle with its awards and four buttons that lead to other
 * modules. A button goes through goTo, which closes the window and leaves the rest to a timer of
 * the session. A tap on the panel just closes it.
 */
#include "game/battle/result/challenge_fail.h"

#include "engine/engine.h"
#include "engine/sound/audio.h"
#include "game/items/claims.h"
#include "game/session/def_modules.h"
#include "game/session/red_point.h"
#include "game/stage/alert_view.h"
#include "game/stage/display.h"
#include "game/tasks/model_task.h"
#include "game/text/texts.h"

static constexpr const char* DEFEAT_SOUND = "res/sound/normalSound/shibai.mp3";
static constexpr double CAN_CLOSE_AFTER = 1.5;
// The battle's scene has gone by then.
static constexpr double GOES_AFTER = 0.2;

static constexpr std::pair<const char*, int> WAYS[] = {{"Button_ck", MODULE_CARD},
                                                       {"Button_hb", MODULE_CHARACTER_LIST},
                                                       {"Button_zx", MODULE_EMBATTLE},
                                                       {"Button_xl", MODULE_XUNLIAN}};

ChallengeFail::ChallengeFail(const FightReport& report) : BaseView(moduleName) {
    loadSheet("challenge0");
    loadLayout("challengeFail");
    for (auto& [button, module] : WAYS) {
        setHandle(button, [this, module] { goTo(module); });
        if (!getModuleOperateState(module)) continue;
        Widget& way = getWidget(button);
        display::addRedPoint(way, {way.getSize().width * 0.8f, way.getSize().height * 0.8f});
    }
    constexpr float STEP = 138;
    showNamedAwards(getWidget("awards"), sumAwards(report.something), STEP);
    // The handler itself is set late, so during the first 1.5 seconds the panel has none to run;
    // the four buttons have theirs at once.
    after(CAN_CLOSE_AFTER, [this] { setHandle("Panel", [this] { close(); }); });
    ownSound(DEFEAT_SOUND);
    engine().audio->playSound(DEFEAT_SOUND);
}

// The way leads on when this window has long gone.
void ChallengeFail::goTo(int module) {
    // close() follows right after this, so the callback holds the module's number and not this,
    // and waits in the session's timers, which outlast the window.
    session().timers.after(GOES_AFTER, session().lifetime().guard([module] {
        if (!ModelTask::checkModelOpen(module)) return AlertView::showMessage("模块未开放");
        goToModule(module);
    }));
    close();
}
