/*
 * Gathers quads in the card's vertex array and draws them in batches, flushing when the array is
 * full or when masks or targets change what the waiting quads depend on. begin and end enclose a
 * frame; beginTarget and endTarget draw into a texture, inside a frame or outside. Each of these
 * has a surface on the card's stack, with its own clip and masks, so clips, masks and targets must
 * be closed in the reverse order of opening. A mask takes three calls: beginMask, its shape and
 * endMask, then what it limits, then popMask.
 */
#include "engine/draw/renderer.h"

#include "engine/base/log.h"
#include "engine/draw/card.h"
#include "engine/draw/window.h"

#include <SDL.h>
#include <SDL_image.h>
#include <SDL_opengles2.h>

#include <algorithm>
#include <cmath>

Renderer::Renderer(const Files& files) : card(std::make_unique<Card>(files)) {}

// The GL context must still be current here. freeDropped comes last, after the card's own textures
// are let go.
Renderer::~Renderer() {
    glDeleteBuffers(1, &card->vertexBuffer);
    glDeleteBuffers(1, &card->indexBuffer);
    for (Card::Target& target : card->targets) {
        glDeleteFramebuffers(1, &target.framebuffer);
        if (target.stencil) glDeleteRenderbuffers(1, &target.stencil);
    }
    glDeleteFramebuffers(1, &card->sheetBuffer);
    card->white.reset();
    card->sheet.reset();
    Texture::freeDropped();
}

void Renderer::begin(Size visible, Color background) {
    card->makeReady();
    // An error in the last frame may have left things open.
    card->depth = 0;
    card->batches.clear();
    card->pieces.clear();
    card->nextCell = {};
    card->quadCount = 0;
    card->counts = {};
    card->forgetState();

    Card::Surface& screen = card->push();
    Card::Area window;
    SDL_GL_GetDrawableSize(SDL_GL_GetCurrentWindow(), &window.width, &window.height);
    Rect place = fitted(visible, {static_cast<float>(window.width), static_cast<float>(window.height)});
    screen.area = {static_cast<int>(place.x), static_cast<int>(place.y), static_cast<int>(place.width),
                   static_cast<int>(place.height)};
    screen.visible = visible;
    screen.clip = screen.area;
    card->bindSurface();
    // glClear keeps to the scissor rectangle, so the clip is first the whole window: the bars
    // beside the fitted picture are cleared too.
    card->setClip(window);
    glClearColor(background.r / 255.0f, background.g / 255.0f, background.b / 255.0f, background.a / 255.0f);
    glClear(GL_COLOR_BUFFER_BIT | GL_STENCIL_BUFFER_BIT);
}

void Renderer::end() {
    card->pop();
    lastCounts = card->counts;
    Texture::freeDropped();
}

// Longer lists are split into runs of at most MOST_QUADS. Corners that don't make a full quad are
// left out: of 9, the first 8 are drawn.
void Renderer::quads(const Texture* texture, std::span<const Vertex> corners, Blend blend,
                     const Effect* effect) {
    while (corners.size() >= 4) {
        size_t count = std::min(corners.size() / 4, static_cast<size_t>(MOST_QUADS));
        std::span<Vertex> place = room(static_cast<int>(count), texture, blend, effect);
        std::copy_n(corners.begin(), place.size(), place.begin());
        corners = corners.subspan(place.size());
    }
}

// Reserves count quads and returns their corners for the caller to fill, which must happen before
// the next flush. count may be at most MOST_QUADS, since a flush makes no more room than that.
std::span<Vertex> Renderer::room(int count, const Texture* texture, Blend blend, const Effect* effect) {
    if (card->quadCount + count > MOST_QUADS) card->flush();
    const Card::Surface& on = card->surface();
    Program* program = card->plain;
    // While the shape of a mask is drawn, its own program replaces the effect and the blend is
    // plain.
    if (on.masksBegun) {
        program = card->mask;
        blend = Blend::Normal;
    } else if (effect)
        program = &card->prepare(*effect);
    if (!texture) texture = card->white.get();
    // Only the last batch can be continued, which keeps the painting order. If it holds quads 0 to
    // 2 and joined has then placed two more, quadCount is 5 and not 3, so a new batch starts at 5.
    Card::Batch* last = card->batches.empty() ? nullptr : &card->batches.back();
    // Joined pieces may lie between this and the last one.
    if (!last || last->first + last->count != card->quadCount || last->texture != texture->handle() ||
        last->program != program || last->blend != blend || !(last->clip == on.clip))
        last = &card->batches.emplace_back(
            Card::Batch{texture->handle(), program, blend, on.clip, card->quadCount, 0, texture->getSize()});
    size_t first = static_cast<size_t>(card->quadCount) * 4;
    last->count += count;
    card->quadCount += count;
    return {&card->vertices[first], static_cast<size_t>(count) * 4};
}

// Puts the quads into a cell of the shared sheet and then shows that cell as one quad with the
// given alpha. So overlapping parts fade as one picture and don't shine through each other.
void Renderer::joined(const Texture& texture, std::span<const Vertex> corners, int alpha,
                      const Effect* effect) {
    const Card::Surface& on = card->surface();
    const Vec2 scale = on.scale();
    // The pixels around all, as far as there are any.
    Vec2 low{INFINITY, INFINITY}, high{-INFINITY, -INFINITY};
    // Without corners the bounds stay infinite the wrong way round; clamped, left is then the full
    // width and right is 0, and the method returns below.
    for (const Vertex& corner : corners) {
        low = {std::min(low.x, corner.x), std::min(low.y, corner.y)};
        high = {std::max(high.x, corner.x), std::max(high.y, corner.y)};
    }
    auto pixel = [](float at, int most) { return std::clamp(at, 0.f, static_cast<float>(most)); };
    // Rounded outward to whole pixels and cut to the surface: 10.3 to 20.2 becomes 10 to 21, a
    // cell 11 wide.
    const float left = std::floor(pixel((low.x - on.origin.x) * scale.x, on.area.width));
    const float right = std::ceil(pixel((high.x - on.origin.x) * scale.x, on.area.width));
    const float bottom = std::floor(pixel((low.y - on.origin.y) * scale.y, on.area.height));
    const float top = std::ceil(pixel((high.y - on.origin.y) * scale.y, on.area.height));
    if (!(left < right && bottom < top)) return;

    const int count = static_cast<int>(corners.size() / 4);
    // One more for the quad that shows the cell, so that room needn't flush between the pieces and
    // it. The pieces and this quad must fit into MOST_QUADS together.
    if (card->quadCount + count + 1 > MOST_QUADS) card->flush();
    const Card::Area cell = card->takeCell(static_cast<int>(right - left), static_cast<int>(top - bottom));
    Program& program = effect ? card->prepare(*effect) : *card->plain;

    // The rounded rectangle back in world units, so that the cell's pixels fall exactly on those
    // of the surface.
    const Vec2 from{on.origin.x + left / scale.x, on.origin.y + bottom / scale.y};
    const Vec2 to{on.origin.x + right / scale.x, on.origin.y + top / scale.y};
    // Moves corners from their place in the world to the cell at the same scale. With scale 2,
    // cell.x 100 and from.x 30 the shift is 20: a corner at 35 goes to 55, pixel 110, ten pixels
    // into the cell as it was ten from the left edge.
    const Vec2 shift{static_cast<float>(cell.x) / scale.x - from.x,
                     static_cast<float>(cell.y) / scale.y - from.y};
    Vertex* placed = &card->vertices[static_cast<size_t>(card->quadCount) * 4];
    for (const Vertex& corner : corners)
        *placed++ = {corner.x + shift.x, corner.y + shift.y, corner.u, corner.v, corner.color};
    card->pieces.push_back(
        {texture.handle(), &program, Blend::Normal, cell, card->quadCount, count, texture.getSize()});
    card->quadCount += count;

    const Size sheet = card->sheet->getSize();
    const float u = static_cast<float>(cell.x) / sheet.width, v = static_cast<float>(cell.y) / sheet.height;
    const float farU = static_cast<float>(cell.x + cell.width) / sheet.width,
                farV = static_cast<float>(cell.y + cell.height) / sheet.height;
    const Color seen = Color().withAlpha(alpha);
    const Vertex whole[] = {{from.x, from.y, u, v, seen},
                            {to.x, from.y, farU, v, seen},
                            {to.x, to.y, farU, farV, seen},
                            {from.x, to.y, u, farV, seen}};
    quads(card->sheet.get(), whole);
}

// An upright rectangle needs only the clip; a turned one also gets a mask in its shape, which
// takes its four corners from area. Inside the shape of another mask no second one can be made, so
// there the rectangle around it has to do.
void Renderer::pushClip(std::span<const Vec2> area) {
    bool upright = false;
    Card::Area inside = card->areaAround(area, upright);
    Card::Surface& on = card->surface();
    on.clips.push_back({!upright && !on.masksBegun, on.clip});
    on.clip = inside;
    if (!on.clips.back().byMask) return;
    beginMask(0, false);
    Vertex corners[4];
    for (size_t i = 0; i < 4; i++) corners[i] = {area[i].x, area[i].y, 0, 0, {}};
    quads(nullptr, corners);
    endMask();
}

void Renderer::popClip() {
    Card::Surface& on = card->surface();
    Card::Surface::Clip clip = on.clips.back();
    on.clips.pop_back();
    // The mask goes while the inner clip is still set, because popMask clears the stencil only
    // within on.clip, where this mask was drawn.
    if (clip.byMask) popMask();
    on.clip = clip.outer;
}

void Renderer::beginMask(float threshold, bool inverted) {
    Card::Surface& on = card->surface();
    // Inner masks are only counted, so that their endMask doesn't close the outer shape.
    if (on.masksBegun) {
        on.masksBegun++;
        logOnce("a mask inside the shape of another mask is not looked at");
        return;
    }
    // Quads that wait belong under the masks in force so far, so they are drawn before the stencil
    // changes.
    card->flush();
    card->giveStencil();
    // glUniform sets values of the program in use, so the mask program must be chosen first.
    card->use(*card->mask);
    // Half a step of the card's 255, so that threshold 0 still asks for something to be there.
    glUniform1f(card->mask->place("threshold"), std::max(threshold, 0.5f / 255));
    on.maskLevel++;
    on.masksBegun = 1;
    // An inverted mask lets everything through first and then takes its shape away.
    on.maskInverted = false;
    card->applyMasks();
    if (!inverted) return;
    card->cover();
    on.maskInverted = true;
    card->applyMasks();
}

void Renderer::endMask() {
    Card::Surface& on = card->surface();
    // The shape has to be drawn while the card still writes masks; applyMasks then turns to what
    // the finished mask lets through.
    if (on.masksBegun == 1) card->flush();
    if (!--on.masksBegun) card->applyMasks();
}

void Renderer::popMask() {
    Card::Surface& on = card->surface();
    // Masks begun inside another's shape never raised maskLevel, so there is nothing to take back.
    if (on.masksBegun) return;
    card->flush();
    on.maskLevel--;
    if (on.maskLevel) {
        // What this mask let through is again only inside the outer ones.
        glColorMask(GL_FALSE, GL_FALSE, GL_FALSE, GL_FALSE);
        // Lowers what lies above the new level to it: with two masks left, a 3 becomes 2 and a 1
        // stays.
        glStencilFunc(GL_LESS, on.maskLevel, 0xff);
        glStencilOp(GL_KEEP, GL_KEEP, GL_REPLACE);
        card->cover();
    } else {
        // With no mask left the stencil can simply be cleared, within the clip.
        card->setClip(on.clip);
        glClear(GL_STENCIL_BUFFER_BIT);
    }
    card->applyMasks();
}

void Renderer::beginTarget(Size size, Vec2 origin, float pixelsPerUnit) {
    card->makeReady();
    // Inside a frame or another target, waiting quads belong to the outer surface and are drawn
    // first. Outside, other code may have changed the GL state, so nothing remembered about it is
    // relied on.
    if (card->depth)
        card->flush();
    else
        card->forgetState();
    Card::Surface& on = card->push();
    // One framebuffer for each depth, made when first needed and used again later. Depth counts
    // from 1, so the first surface has targets[0].
    while (card->targets.size() < card->depth) {
        card->targets.emplace_back();
        glGenFramebuffers(1, &card->targets.back().framebuffer);
    }
    on.framebuffer = card->targets[card->depth - 1].framebuffer;
    on.area.width = std::max(1, static_cast<int>(std::ceil(size.width * pixelsPerUnit)));
    on.area.height = std::max(1, static_cast<int>(std::ceil(size.height * pixelsPerUnit)));
    // Calculated back from the rounded pixels to keep the scale exact: 10.2 units at 2 pixels each
    // need 21 pixels, which show 10.5 units.
    on.visible = {static_cast<float>(on.area.width) / pixelsPerUnit,
                  static_cast<float>(on.area.height) / pixelsPerUnit};
    on.origin = origin;
    on.topFirst = true;
    on.hasStencil = false;
    on.clip = on.area;
    on.texture = std::make_shared<Texture>(on.area.width, on.area.height, nullptr);
    card->bindSurface();
    // The framebuffer may still hold a stencil buffer from an earlier target, perhaps of another
    // size, so it is taken off; beginMask asks for one when needed.
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_STENCIL_ATTACHMENT, GL_RENDERBUFFER, 0);
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, on.texture->handle(), 0);
    card->setClip(on.clip);
    // The new texture has no defined content, so it starts out fully transparent.
    glClearColor(0, 0, 0, 0);
    glClear(GL_COLOR_BUFFER_BIT);
}

TexturePtr Renderer::endTarget() {
    // Flushed while the target is still bound, and the texture is taken out before pop gives up
    // its surface.
    card->flush();
    TexturePtr texture = std::move(card->surface().texture);
    card->pop();
    if (!card->depth) glBindFramebuffer(GL_FRAMEBUFFER, 0);
    return texture;
}

bool Renderer::save(const std::string& path) {
    int width = 0, height = 0;
    SDL_GL_GetDrawableSize(SDL_GL_GetCurrentWindow(), &width, &height);
    SDL_Surface* picture = SDL_CreateRGBSurfaceWithFormat(0, width, height, 24, SDL_PIXELFORMAT_RGB24);
    if (!picture) return false;
    std::vector<uint8_t> pixels(static_cast<size_t>(width) * static_cast<size_t>(height) * 4);
    // RGBA is the format that OpenGL ES can always read back; alpha is left out when copying.
    glReadPixels(0, 0, width, height, GL_RGBA, GL_UNSIGNED_BYTE, pixels.data());
    const uint8_t* from = pixels.data();
    // GL delivers the bottom row first and the surface starts with the top one, so the rows are
    // filled from the last upward.
    for (int row = height - 1; row >= 0; row--) {
        uint8_t* to = static_cast<uint8_t*>(picture->pixels) + row * picture->pitch;
        for (int x = 0; x < width; x++, from += 4, to += 3) std::copy(from, from + 3, to);
    }
    bool saved = IMG_SavePNG(picture, path.c_str()) == 0;
    SDL_FreeSurface(picture);
    return saved;
}
