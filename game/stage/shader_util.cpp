/*
 * Gives drawables a shader effect, made of a program name and its parameters. The do functions
 * build their parameters through small helpers that end in effectOf, which hands out the same
 * object as long as a program is asked for with equal values. The plural forms pass one effect
 * down a whole tree, and the undo functions set a null effect by the same ways.
 */
#include "game/stage/shader_util.h"

#include <map>

using EffectPtr = std::shared_ptr<const Effect>;

// Nodes with the same look share one effect, so that they are drawn in one go.
static EffectPtr effectOf(std::string program, std::map<std::string, std::vector<float>> parameters) {
    // Holds just the latest effect of each program. Asking for "bright" with 0.2, 0.5 and 0.2
    // again makes three objects, so nodes share best when equal values come one after another.
    static std::map<std::string, EffectPtr> latest;
    EffectPtr& known = latest[program];
    // Other values get a new object instead of changing the known one, because nodes that already
    // carry it must keep their look.
    if (!known || known->parameters != parameters)
        known = std::make_shared<Effect>(Effect{program, std::move(parameters)});
    return known;
}

static EffectPtr gray(float r, float g, float b) {
    return effectOf("gray", {{"grayR", {r}}, {"grayG", {g}}, {"grayB", {b}}});
}

static EffectPtr bright(float value) {
    return effectOf("bright", {{"bValue", {value}}});
}

static EffectPtr blur(const char* program, const Drawable& sprite, Size resolution, float radius,
                      float samples) {
    // An empty size stands for the sprite's own. Sprites of different sizes then have different
    // parameters and don't share an effect.
    if (resolution == Size()) resolution = sprite.getSize();
    return effectOf(program, {{"resolution", {resolution.width, resolution.height}},
                              {"blurRadius", {radius}},
                              {"sampleNum", {samples}}});
}

static void setEffects(Node& node, const EffectPtr& effect) {
    // A node that isn't drawable is passed over, but its children are still visited, so a plain
    // container doesn't end the walk.
    if (auto* drawn = dynamic_cast<Drawable*>(&node)) drawn->setEffect(effect);
    for (auto& child : node.getChildren()) setEffects(*child, effect);
}

namespace ShaderUtil {

void doGray(Drawable& sprite, float r, float g, float b) {
    sprite.setEffect(gray(r, g, b));
}
void doGrays(Node& node, float r, float g, float b) {
    setEffects(node, gray(r, g, b));
}
void doBright(Drawable& sprite, float value) {
    sprite.setEffect(bright(value));
}
void doBrights(Node& node, float value) {
    setEffects(node, bright(value));
}
void doGaussianBlur(Drawable& sprite, Size resolution, float radius, float samples) {
    sprite.setEffect(blur("gaussian_Blur", sprite, resolution, radius, samples));
}
void doGaussianBlurX(Drawable& sprite, Size resolution, float radius, float samples) {
    sprite.setEffect(blur("gaussian_Blur_x", sprite, resolution, radius, samples));
}
void doGaussianBlurY(Drawable& sprite, Size resolution, float radius, float samples) {
    sprite.setEffect(blur("gaussian_Blur_y", sprite, resolution, radius, samples));
}
void doGlow(Drawable& sprite, Color color, float range, float expand) {
    // The components go over in the range that Color has, not scaled to 1: {0, 255, 0} becomes 0,
    // 255 and 0. The alpha is left out.
    std::vector<float> parts{static_cast<float>(color.r), static_cast<float>(color.g),
                             static_cast<float>(color.b)};
    sprite.setEffect(
        effectOf("glow", {{"GlowColor", parts}, {"GlowRange", {range}}, {"GlowExpand", {expand}}}));
}

void undoGray(Drawable& sprite) {
    sprite.setEffect(nullptr);
}
void undoGrays(Node& node) {
    setEffects(node, nullptr);
}
void undoBright(Drawable& sprite) {
    undoGray(sprite);
}
void undoBrights(Node& node) {
    undoGrays(node);
}
void undoGaussianBlur(Drawable& sprite) {
    undoGray(sprite);
}
void undoGlow(Drawable& sprite) {
    undoGray(sprite);
}

} // namespace ShaderUtil
