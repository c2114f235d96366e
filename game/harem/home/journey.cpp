/*
 * Covers the screen with a black layer for two seconds in all, and calls back in the dark so that
 * the scene can change unseen.
 */
#include "game/harem/home/journey.h"

#include "engine/engine.h"
#include "engine/scene/color_layer.h"
#include "engine/scene/label.h"
#include "game/stage/views_manager.h"

static constexpr double FADES = 0.5, STAYS = 1;
static constexpr float LETTERS = 40;

void travel(const std::string& words, std::function<void()> arrived) {
    const Size screen = engine().stage.getSize();
    auto night = std::make_shared<ColorLayer>(Color{0, 0, 0, 255}, screen);
    night->setOpacity(0);
    // The label fades together with the layer.
    night->setCascadeOpacity(true);
    // Claiming each touch keeps it from what lies beneath.
    night->listenToTouches({.began = [](const Touch&) { return true; }});
    auto* label = night->add<Label>(words, TextStyle{.size = LETTERS});
    label->setAnchor(0.5f, 0.5f);
    // Short messages appear in the middle.
    label->setPosition(screen.width / 2, screen.height * 0.4f);
    night->run(sequence(fadeIn(FADES), call(std::move(arrived)), delay(STAYS), fadeOut(FADES), removeSelf()));
    viewsManager().addUI(std::move(night));
}
