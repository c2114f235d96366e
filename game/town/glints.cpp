/*
 * Draws one picture at many places with additive blending, each glint's width and brightness
 * following from the time passed, so no glint needs an action or state of its own.
 */
#include "game/town/glints.h"

#include "engine/engine.h"

#include <cmath>

Glints::Glints(std::string_view name, std::vector<Glint> glints)
    : picture(engine().pictures.get(name)), glints(std::move(glints)) {
    setBlend(Blend::Additive);
    eachFrame([this](double seconds) { passed += seconds; });
}

void Glints::draw(Renderer& renderer) {
    for (const Glint& glint : glints) {
        double round = passed / glint.seconds + glint.phase;
        round -= std::floor(round);
        // Lit for the first half of its round only.
        if (round > 0.5) continue;
        // Rises from 0 to 1 at a quarter of the round and falls back to 0 at half. The skipped
        // half would be negative, which the unsigned alpha can't hold.
        const auto strength = static_cast<float>(std::sin(round * 2 * M_PI));
        const Size size{glint.size.width * (0.6f + 0.4f * strength), glint.size.height};
        Color color = shownColor;
        color.a = static_cast<uint8_t>(static_cast<float>(color.a) * strength);
        drawRect(renderer, picture.texture.get(), picture.rect,
                 {glint.at.x - size.width / 2, glint.at.y - size.height / 2, size.width, size.height}, color);
    }
}
