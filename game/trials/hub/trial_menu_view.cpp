/*
 * Builds the menu from a fixed table, one card for each entry. A card decides for itself whether
 * its trial is open, shows a lock text if it isn't, and goes to the module when tapped. The menu
 * keeps pointers to the cards to pass the news of red points on to them.
 */
#include "game/trials/hub/trial_menu_view.h"

#include "game/account/doors.h"
#include "game/account/model_user.h"
#include "game/session/def_modules.h"
#include "game/session/red_point.h"
#include "game/stage/shader_util.h"

#include <cmath>

// The last one is still to come.
static constexpr struct {
    // Doubles as the mark for a trial without a module: -1 fails the test in isOpen.
    int module;
    // Part of the picture's name: "icon3" becomes "#trialmenu/shilian_icon3.png".
    const char* icon;
} TRIALS[] = {{MODULE_DAILY, "icon3"},
              {MODULE_HERO_TRIAL, "icon1"},
              {MODULE_HIDDENFAMILY, "icon2"},
              {MODULE_SEKKOKU, "icon6"},
              {-1, "icon5"}};

TrialMenuView::TrialMenuView(Value given) : BaseView(moduleName, std::move(given)) {
    loadSheet("trialmenu0");
    loadLayout("trialMenu");
    setHandle("btnBack", [this] { close(); });
    for (auto& [module, icon] : TRIALS) {
        // The count before the card is added gives the place, from "card1" to "card5". A longer
        // table needs more places in the layout.
        Widget& place = getWidget("card" + std::to_string(cards.size() + 1));
        cards.push_back(place.add<TrialMenuItem>(Record{{"moduleId", module}, {"icon", icon}}));
    }
    listen(Event::SHOW_RED_CIRCLE, [this] {
        for (TrialMenuItem* card : cards) card->refreshTipState();
    });
}

TrialMenuItem::TrialMenuItem(Value given) : BaseView(moduleName, std::move(given)) {
    loadLayout("trialMenuItem");
    setPosition(0, 0);
    setPicture("card", "#trialmenu/shilian_" + config["icon"].text() + ".png");
    setVisible("cover", !isOpen());
    if (!isOpen()) {
        ShaderUtil::doGray(getWidget("card"));
        setText("labelLock", whenOpen(config["moduleId"], "等级达到{0}级开放"));
    }
    refreshTipState();
    // It grows, and what it stands on hears the tap. A finger that has gone further wants something else.
    constexpr float TAP = 100;
    getWidget("card").setTouchEnabled(isOpen());
    getWidget("card").setSwallowTouches(false);
    addNodeTouchEventListener(getLayout(), [this](const Touch& touch) {
        // Only the sideways distance counts: 40 is a tap, 130 isn't. The layout hears touches on
        // closed cards too, hence the question whether it is open.
        if (isOpen() && std::abs(touch.point.x - touch.start.x) <= TAP) goToModule(config["moduleId"]);
    });
}

// What isn't there yet has no number that the server could open.
bool TrialMenuItem::isOpen() const {
    return config["moduleId"].number() > 0 && model<ModelUser>().isModuleOpen(config["moduleId"]);
}

void TrialMenuItem::refreshTipState() {
    setVisible("imgRedTip", getModuleOperateState(config["moduleId"].integer()));
}
