#include "game/common/loading_enter_view.h"

#include "engine/engine.h"
#include "engine/scene/sprite.h"
#include "game/common/loading_bar.h"

#include <algorithm>

// Percent a second.
static constexpr float SPEED = 150;

LoadingEnterView::LoadingEnterView(Value given) : BaseView(moduleName, std::move(given)) {
    auto* painted = add<Sprite>("scene/scene_create.jpg");
    loadSheet("Loading0");
    loadLayout("Loading_enter");
    const Size screen = engine().stage.getSize(), size = painted->getSize();
    painted->setPosition(getSize().width / 2, getSize().height / 2);
    painted->setScale(std::max({1.f, screen.width / size.width, screen.height / size.height}));

    auto& bar = getWidget<Bar>("ProgressBar");
    fillTo(bar, 0);
    running = eachFrame([this, &bar](double seconds) {
        fillTo(bar, bar.getPercent() + SPEED * static_cast<float>(seconds));
        if (bar.getPercent() >= 100) running.stop();
    });
    listen(Event::FIGHT_PROCESS, [this](const Value& progress) {
        if (progress["percent"].number() >= 100) running.stop();
    });
}
