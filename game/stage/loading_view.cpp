/*
 * Runs a two-winged door that covers a change of scene. The session keeps one weak reference to
 * the current door, which getInstance fills and destroyInstance empties. A new door starts with
 * its halves and decorations hidden; show closes it and starts the bar, and hide opens it, removes
 * it and then reports back. Both movements are measured from the closed positions in the layout,
 * so hide also works on a door that was never shown.
 */
#include "game/stage/loading_view.h"

#include "engine/engine.h"
#include "engine/widgets/text.h"
#include "game/data/table_meta_helper.h"
#include "game/stage/loading_bar.h"
#include "game/stage/loading_enter_view.h"
#include "game/stage/views_manager.h"

#include <algorithm>

// What fades in and out with the door's movements.
static constexpr const char* DECORATIONS[] = {"ProgressBar", "seal", "Image_9", "Image_10"};

static constexpr double CLOSING = 0.2, OPENING = 1;
// Percent a second, and where the bar waits for the battle.
static constexpr float SPEED = 30, FULLEST = 99;
// How far each half stands off before it closes, and how far it opens at least.
static constexpr Vec2 AJAR{400, 0};
static constexpr float OPEN = 700;

// The door that is there now.
struct CurrentDoor {
    // Weak, so this record doesn't keep a door alive.
    std::weak_ptr<LoadingView> view;
};

std::shared_ptr<LoadingView> LoadingView::getInstance(Value config) {
    auto& current = session().get<CurrentDoor>().view;
    auto view = current.lock();
    // A door that has been cleaned up may still be held by someone, so it is replaced as well as
    // one that has expired. The config counts only when a new door is made.
    if (!view || view->isCleanup) current = view = std::make_shared<LoadingView>(std::move(config));
    return view;
}

void afterLoading(std::function<void()> show) {
    constexpr double LOOKS_AGAIN = 0.1;
    if (!viewsManager().isOpen(LoadingEnterView::moduleName)) return show();
    // Looks again every 0.1 seconds while the entering view is open, so the call can come that
    // much after it has closed.
    session().timers.after(LOOKS_AGAIN, [show = std::move(show)] { afterLoading(show); });
}

void LoadingView::destroyInstance() {
    // The slot is emptied before the view is removed, so a getInstance during the removal already
    // makes a new door.
    if (auto view = std::exchange(session().get<CurrentDoor>().view, {}).lock()) view->remove();
}

LoadingView::LoadingView(Value given) : BaseView(moduleName, std::move(given)) {
    manners = {.opensSilently = true, .closesSilently = true, .keepsPictures = true, .inBattle = true};
    loadSheet("Loading0");
    loadSheet("LoadingDoor0");
    loadLayout("Loading");
    auto& hint = getWidget<Text>("faqLabel");
    hint.setVisible(!config["noHint"].isYes());
    if (hint.isVisible()) hint.setText(TableMetaHelper::getLoadingContent());

    // Taken before anything moves, since show and hide shift the halves away from these places.
    closedLeft = getWidget("left").getPosition();
    closedRight = getWidget("right").getPosition();
    getWidget("left").setVisible(false);
    getWidget("right").setVisible(false);
    setDecorationsVisible(false);
    // A door made only to be opened appears with a full bar; show sets it back to 0.
    fillTo(getWidget<Bar>("ProgressBar"), 100);
}

void LoadingView::setDecorationsVisible(bool visible) {
    for (const char* name : DECORATIONS) getWidget(name).setVisible(visible);
}

void LoadingView::show() {
    auto close = [this](const char* name, Vec2 from, Vec2 closed) {
        Widget& half = getWidget(name);
        half.setVisible(true);
        half.setPosition(from);
        // Ends a movement left over from hide, which would pull against the closing one. On the
        // right half this also drops the call that removes the door.
        half.stopActions();
        half.run(eased(ease::sineIn(), moveTo(CLOSING, closed)));
    };
    close("left", closedLeft - AJAR, closedLeft);
    close("right", closedRight + AJAR, closedRight);
    setDecorationsVisible(true);
    for (const char* name : DECORATIONS) {
        getWidget(name).setOpacity(0);
        getWidget(name).run(fadeIn(CLOSING));
    }

    auto& bar = getWidget<Bar>("ProgressBar");
    fillTo(bar, 0);
    running.stop();
    running = eachFrame([this, &bar](double seconds) {
        // From 0 it takes 3.3 seconds to reach 99, where std::min holds it.
        fillTo(bar, std::min(bar.getPercent() + SPEED * static_cast<float>(seconds), FULLEST));
        if (bar.getPercent() == FULLEST) running.stop();
    });
}

void LoadingView::hide(std::function<void()> opened) {
    running.stop();
    getWidget("left").setVisible(true);
    getWidget("right").setVisible(true);
    setDecorationsVisible(true);
    for (const char* name : DECORATIONS) getWidget(name).run(fadeOut(OPENING));
    getWidget("Image_5").run(rotateTo(OPENING, -180));
    getWidget("outSide").run(rotateTo(OPENING, 1000));

    // At least 700, or half the screen where that is more: a width of 1600 gives 800.
    const Vec2 way{std::max(OPEN, engine().stage.getSize().width / 2), 0};
    getWidget("left").run(eased(ease::sineIn(), moveTo(OPENING, closedLeft - way)));
    getWidget("right").run(sequence(eased(ease::sineIn(), moveTo(OPENING, closedRight + way)),
                                    call([opened = std::move(opened)] {
                                        // The door goes first, so the callback finds the slot free
                                        // and can ask for a new one.
                                        destroyInstance();
                                        if (opened) opened();
                                    })));
}
