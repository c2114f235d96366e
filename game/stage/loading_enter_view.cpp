/*
 * Puts a painted picture and a loading bar over the screen. The bar runs by the clock, about two
 * thirds of a second from 0 to 100, and shows no real progress. A loader's report of 100 percent
 * stops it where it stands.
 */
#include "game/stage/loading_enter_view.h"

#include "engine/engine.h"
#include "engine/scene/sprite.h"
#include "game/stage/loading_bar.h"

#include <algorithm>

// Percent a second.
static constexpr float FILLING_SPEED = 150;
static constexpr const char *PAINTED = "scene/scene_create.jpg", *SHEET = "Loading0";

void LoadingEnterView::readAhead() {
    for (const std::string& picture : {std::string(PAINTED), "res/ui/" + std::string(SHEET) + ".png"})
        engine().pictures.load(picture, [](const TexturePtr&) {});
}

LoadingEnterView::LoadingEnterView(Value given) : BaseView(moduleName, std::move(given)) {
    manners = {.opensSilently = true, .closesSilently = true, .keepsPictures = true};
    auto* painted = add<Sprite>(PAINTED);
    loadSheet(SHEET);
    loadLayout("Loading_enter");
    const Size screen = engine().stage.getSize(), size = painted->getSize();
    painted->setPosition(getSize().width / 2, getSize().height / 2);
    // The larger ratio wins, so the picture covers the screen on both axes and is never shrunk:
    // ratios of 1.2 and 0.9 give a scale of 1.2.
    painted->setScale(std::max({1.f, screen.width / size.width, screen.height / size.height}));

    auto& bar = getWidget<Bar>("ProgressBar");
    fillTo(bar, 0);
    running = eachFrame([this, &bar](double seconds) {
        fillTo(bar, bar.getPercent() + FILLING_SPEED * static_cast<float>(seconds));
        if (bar.getPercent() >= 100) running.stop();
    });
    listen(Event::FIGHT_PROCESS, [this](const Value& progress) {
        if (progress["percent"].number() >= 100) running.stop();
    });
}
