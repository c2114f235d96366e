#include "game/common/flash.h"

#include "engine/engine.h"
#include "engine/scene/sprite.h"
#include "game/stage/effect_mgr.h"
#include "game/stage/views_manager.h"

#include <cmath>

void flash(std::function<void()> bright) {
    const Size screen = engine().stage.getSize();
    const Vec2 middle{screen.width / 2, screen.height / 2};
    auto rays = EffectMgr::getEffect("choukazhuanchang_1");
    rays->setPosition(middle);
    auto white = std::make_shared<Sprite>("res/img/dailchange/white.png");
    white->setPosition(middle);
    // Its rim fades, and lies outside when it is as large as it gets.
    constexpr float SOLID = 0.8f;
    const float side = std::hypot(screen.width, screen.height) / SOLID;
    white->setSize({side, side});
    white->setOpacity(0);
    white->setScale(0.01f);
    white->run(sequence(together(fadeTo(0.2, 255), scaleTo(0.2, 1)), call([bright = std::move(bright)] {
                            if (bright) bright();
                        }),
                        fadeOut(0.3), call([rays = Weak<Node>(rays.get())] {
                            if (rays) rays->remove();
                        }),
                        removeSelf()));
    viewsManager().addToTop(std::move(rays));
    viewsManager().addToTop(std::move(white));
}
