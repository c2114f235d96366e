#include "engine/draw/renderer.h"

#include "engine/base/error.h"
#include "engine/base/log.h"
#include "engine/draw/programs.h"

#include <SDL.h>
#include <SDL_image.h>
#include <SDL_opengles2.h>

#include <algorithm>
#include <cmath>
#include <cstring>

// As many as 16-bit indices can reach.
static constexpr int MOST_QUADS = 16383;

namespace {
// A rectangle of pixels as the card counts them, from the first row of its memory.
struct Area {
    int x = 0, y = 0, width = 0, height = 0;
    bool operator==(const Area&) const = default;
};

// Quads that are drawn with one call.
struct Batch {
    unsigned texture = 0;
    Program* program = nullptr;
    Blend blend = Blend::Normal;
    Area clip;
    int first = 0, count = 0;
    Size pictureSize;
};

// What is drawn on: the screen or a texture, with the clips and masks that hold there.
struct Surface {
    struct Clip {
        bool byMask;
        Area outer;
    };
    unsigned framebuffer = 0;
    int width = 0, height = 0;
    Size visible;
    Vec2 origin;
    // A texture keeps its top row first.
    bool topFirst = false;
    bool hasStencil = true;
    Area clip;
    std::vector<Clip> clips;
    // Pixels whose stencil has this number are inside all masks.
    int maskLevel = 0;
    // Masks whose shape is being drawn; only the outermost counts.
    int masksBegun = 0;
    bool maskInverted = false;
    TexturePtr texture;
};
} // namespace

struct Renderer::Card {
    explicit Card(const Files& files) : programs(files) {}

    Programs programs;
    Program* plain = nullptr;
    Program* mask = nullptr;
    unsigned vertexBuffer = 0, indexBuffer = 0;
    std::unique_ptr<Texture> white;

    std::vector<Vertex> vertices;
    int quadCount = 0;
    std::vector<Batch> batches;
    Counts counts;

    // The first `depth` are in use; the others are kept for their memory.
    std::vector<Surface> surfaces;
    size_t depth = 0;
    unsigned viewNumber = 0;
    // Targets have a framebuffer and a stencil of their own for each depth.
    struct Target {
        unsigned framebuffer = 0, stencil = 0;
        int width = 0, height = 0;
    };
    std::vector<Target> targets;

    // What the card is set to.
    Program* usedProgram = nullptr;
    int usedBlend = -1;
    Area usedClip{-1, -1, -1, -1};

    void makeReady();
    Surface& surface() { return surfaces[depth - 1]; }
    Surface& push();
    void bindSurface();
    void applyMasks();
    void pop();
    void giveStencil();
    void flush();
    void draw(const Batch& batch);
    void use(Program& program);
    Program& prepare(const Effect& effect);
    void setClip(const Area& clip);
    void setBlend(Blend blend);
    void cover();
    void forgetState();
    Area areaAround(std::span<const Vec2> corners, bool& upright);
};

void Renderer::Card::makeReady() {
    if (plain) return;
    Program* built = &programs.get("plain");
    mask = &programs.get("mask");
    vertices.resize(MOST_QUADS * 4);
    std::vector<uint16_t> indices;
    indices.reserve(MOST_QUADS * 6);
    for (int quad = 0; quad < MOST_QUADS; quad++)
        for (int corner : {0, 1, 2, 0, 2, 3}) indices.push_back(static_cast<uint16_t>(quad * 4 + corner));
    glGenBuffers(1, &vertexBuffer);
    glGenBuffers(1, &indexBuffer);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, indexBuffer);
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, static_cast<long>(indices.size() * 2), indices.data(),
                 GL_STATIC_DRAW);
    uint32_t pixel = 0xffffffff;
    white = std::make_unique<Texture>(1, 1, &pixel);
    plain = built;
}

void Renderer::Card::forgetState() {
    usedProgram = nullptr;
    usedBlend = -1;
    usedClip = {-1, -1, -1, -1};
    glBindBuffer(GL_ARRAY_BUFFER, vertexBuffer);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, indexBuffer);
    auto at = [](size_t offset) { return reinterpret_cast<const void*>(offset); };
    glVertexAttribPointer(0, 2, GL_FLOAT, GL_FALSE, sizeof(Vertex), at(offsetof(Vertex, x)));
    glVertexAttribPointer(1, 2, GL_FLOAT, GL_FALSE, sizeof(Vertex), at(offsetof(Vertex, u)));
    glVertexAttribPointer(2, 4, GL_UNSIGNED_BYTE, GL_TRUE, sizeof(Vertex), at(offsetof(Vertex, color)));
    for (unsigned i = 0; i < 3; i++) glEnableVertexAttribArray(i);
    glEnable(GL_BLEND);
    glEnable(GL_SCISSOR_TEST);
    glDisable(GL_DEPTH_TEST);
    glDisable(GL_CULL_FACE);
    glDisable(GL_STENCIL_TEST);
    glColorMask(GL_TRUE, GL_TRUE, GL_TRUE, GL_TRUE);
    glActiveTexture(GL_TEXTURE0);
}

void Renderer::Card::use(Program& program) {
    if (&program != usedProgram) {
        glUseProgram(program.id);
        usedProgram = &program;
    }
    if (program.viewNumber == viewNumber) return;
    const Surface& on = surface();
    float x = 2 / on.visible.width, y = 2 / on.visible.height * (on.topFirst ? -1.0f : 1.0f);
    glUniform4f(program.view, x, y, -1 - on.origin.x * x, (on.topFirst ? 1.0f : -1.0f) - on.origin.y * y);
    program.viewNumber = viewNumber;
}

// The program of an effect, set to its parameters.
Program& Renderer::Card::prepare(const Effect& effect) {
    Program& program = programs.get(effect.program);
    if (program.effect == &effect) return program;
    // Others still wait for this program with their own parameters.
    if (program.effect) flush();
    use(program);
    program.effect = &effect;
    for (const auto& [name, values] : effect.parameters) {
        int place = program.place(name);
        if (values.size() == 1) glUniform1fv(place, 1, values.data());
        if (values.size() == 2) glUniform2fv(place, 1, values.data());
        if (values.size() == 3) glUniform3fv(place, 1, values.data());
        if (values.size() == 4) glUniform4fv(place, 1, values.data());
    }
    return program;
}

void Renderer::Card::setClip(const Area& clip) {
    if (clip == usedClip) return;
    glScissor(clip.x, clip.y, clip.width, clip.height);
    usedClip = clip;
}

void Renderer::Card::setBlend(Blend blend) {
    if (static_cast<int>(blend) == usedBlend) return;
    usedBlend = static_cast<int>(blend);
    switch (blend) {
    case Blend::Normal:
        glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
        break;
    // Light adds nothing to how opaque a target is, so that it is still light when the target is drawn.
    case Blend::Additive:
        glBlendFuncSeparate(GL_ONE, GL_ONE, GL_ZERO, GL_ONE);
        break;
    case Blend::Multiply:
        glBlendFunc(GL_DST_COLOR, GL_ONE_MINUS_SRC_ALPHA);
        break;
    case Blend::Replace:
        glBlendFunc(GL_ONE, GL_ZERO);
        break;
    case Blend::Within:
        glBlendFunc(GL_DST_ALPHA, GL_ZERO);
        break;
    }
}

void Renderer::Card::draw(const Batch& batch) {
    use(*batch.program);
    setClip(batch.clip);
    setBlend(batch.blend);
    if (batch.program->pictureSize >= 0)
        glUniform2f(batch.program->pictureSize, batch.pictureSize.width, batch.pictureSize.height);
    glBindTexture(GL_TEXTURE_2D, batch.texture);
    glDrawElements(GL_TRIANGLES, batch.count * 6, GL_UNSIGNED_SHORT,
                   reinterpret_cast<const void*>(static_cast<size_t>(batch.first) * 12));
}

void Renderer::Card::flush() {
    if (batches.empty()) return;
    glBufferData(GL_ARRAY_BUFFER, static_cast<long>(quadCount * 4 * sizeof(Vertex)), vertices.data(),
                 GL_STREAM_DRAW);
    for (const Batch& batch : batches) {
        draw(batch);
        batch.program->effect = nullptr;
    }
    counts.quads += quadCount;
    counts.batches += static_cast<int>(batches.size());
    batches.clear();
    quadCount = 0;
}

// Draws over everything that the clip leaves, whatever is waiting.
void Renderer::Card::cover() {
    const Surface& on = surface();
    float left = on.origin.x, right = left + on.visible.width;
    float bottom = on.origin.y, top = bottom + on.visible.height;
    Vertex corners[4] = {
        {left, bottom, 0, 0, {}}, {right, bottom, 0, 0, {}}, {right, top, 0, 0, {}}, {left, top, 0, 0, {}}};
    glBufferData(GL_ARRAY_BUFFER, sizeof corners, corners, GL_STREAM_DRAW);
    draw({white->handle(), plain, Blend::Normal, on.clip, 0, 1, {1, 1}});
}

Surface& Renderer::Card::push() {
    if (depth == surfaces.size()) surfaces.emplace_back();
    Surface& on = surfaces[depth++];
    auto clips = std::move(on.clips);
    clips.clear();
    on = {};
    on.clips = std::move(clips);
    return on;
}

void Renderer::Card::bindSurface() {
    const Surface& on = surface();
    glBindFramebuffer(GL_FRAMEBUFFER, on.framebuffer);
    glViewport(0, 0, on.width, on.height);
    viewNumber++;
    applyMasks();
}

// A mask raises the number of the pixels it lets through; what follows is drawn where the number is right.
void Renderer::Card::applyMasks() {
    const Surface& on = surface();
    GLboolean picture = !on.masksBegun;
    glColorMask(picture, picture, picture, picture);
    (on.maskLevel ? glEnable : glDisable)(GL_STENCIL_TEST);
    if (on.masksBegun) {
        glStencilFunc(GL_EQUAL, on.maskInverted ? on.maskLevel : on.maskLevel - 1, 0xff);
        glStencilOp(GL_KEEP, GL_KEEP, on.maskInverted ? GL_DECR : GL_INCR);
    } else {
        glStencilFunc(GL_EQUAL, on.maskLevel, 0xff);
        glStencilOp(GL_KEEP, GL_KEEP, GL_KEEP);
    }
}

void Renderer::Card::pop() {
    flush();
    depth--;
    if (depth) bindSurface();
}

// Few targets hold masks, so they get a stencil only then.
void Renderer::Card::giveStencil() {
    Surface& on = surface();
    if (on.hasStencil) return;
    on.hasStencil = true;
    Target& target = targets[depth - 1];
    if (!target.stencil) glGenRenderbuffers(1, &target.stencil);
    glBindRenderbuffer(GL_RENDERBUFFER, target.stencil);
    if (target.width != on.width || target.height != on.height) {
        glRenderbufferStorage(GL_RENDERBUFFER, GL_STENCIL_INDEX8, on.width, on.height);
        target.width = on.width;
        target.height = on.height;
    }
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_STENCIL_ATTACHMENT, GL_RENDERBUFFER, target.stencil);
    setClip({0, 0, on.width, on.height});
    glClear(GL_STENCIL_BUFFER_BIT);
}

Area Renderer::Card::areaAround(std::span<const Vec2> corners, bool& upright) {
    const Surface& on = surface();
    float scaleX = static_cast<float>(on.width) / on.visible.width;
    float scaleY = static_cast<float>(on.height) / on.visible.height;
    auto pixel = [&](Vec2 p) {
        Vec2 found{(p.x - on.origin.x) * scaleX, (p.y - on.origin.y) * scaleY};
        if (on.topFirst) found.y = static_cast<float>(on.height) - found.y;
        return found;
    };
    Vec2 low = pixel(corners[0]), high = low;
    for (Vec2 corner : corners) {
        Vec2 p = pixel(corner);
        low = {std::min(low.x, p.x), std::min(low.y, p.y)};
        high = {std::max(high.x, p.x), std::max(high.y, p.y)};
    }
    upright = std::all_of(corners.begin(), corners.end(), [&](Vec2 corner) {
        Vec2 p = pixel(corner);
        auto onEdge = [](float at, float a, float b) { return std::min(at - a, b - at) < 0.05f; };
        return onEdge(p.x, low.x, high.x) && onEdge(p.y, low.y, high.y);
    });
    // Far away places must not overflow the card's whole numbers.
    auto round = [](float at, int most) {
        return static_cast<int>(std::lround(std::clamp(at, 0.0f, static_cast<float>(most))));
    };
    int left = std::max(round(low.x, on.width), on.clip.x);
    int bottom = std::max(round(low.y, on.height), on.clip.y);
    int right = std::min(round(high.x, on.width), on.clip.x + on.clip.width);
    int top = std::min(round(high.y, on.height), on.clip.y + on.clip.height);
    return {left, bottom, std::max(0, right - left), std::max(0, top - bottom)};
}

Renderer::Renderer(const Files& files) : card(std::make_unique<Card>(files)) {}

Renderer::~Renderer() {
    glDeleteBuffers(1, &card->vertexBuffer);
    glDeleteBuffers(1, &card->indexBuffer);
    for (Card::Target& target : card->targets) {
        glDeleteFramebuffers(1, &target.framebuffer);
        if (target.stencil) glDeleteRenderbuffers(1, &target.stencil);
    }
    card->white.reset();
    Texture::freeDropped();
}

void Renderer::begin(Size visible, Color background) {
    card->makeReady();
    // An error in the last frame may have left things open.
    card->depth = 0;
    card->batches.clear();
    card->quadCount = 0;
    card->counts = {};
    card->forgetState();

    Surface& screen = card->push();
    SDL_GL_GetDrawableSize(SDL_GL_GetCurrentWindow(), &screen.width, &screen.height);
    screen.visible = visible;
    screen.clip = {0, 0, screen.width, screen.height};
    card->bindSurface();
    card->setClip(screen.clip);
    glClearColor(background.r / 255.0f, background.g / 255.0f, background.b / 255.0f, background.a / 255.0f);
    glClear(GL_COLOR_BUFFER_BIT | GL_STENCIL_BUFFER_BIT);
}

void Renderer::end() {
    card->pop();
    lastCounts = card->counts;
    Texture::freeDropped();
}

void Renderer::quads(const Texture* texture, std::span<const Vertex> corners, Blend blend,
                     const Effect* effect) {
    while (corners.size() >= 4) {
        size_t count = std::min(corners.size() / 4, static_cast<size_t>(MOST_QUADS));
        std::span<Vertex> place = room(static_cast<int>(count), texture, blend, effect);
        std::copy_n(corners.begin(), place.size(), place.begin());
        corners = corners.subspan(place.size());
    }
}

std::span<Vertex> Renderer::room(int count, const Texture* texture, Blend blend, const Effect* effect) {
    if (card->quadCount + count > MOST_QUADS) card->flush();
    const Surface& on = card->surface();
    Program* program = card->plain;
    if (on.masksBegun) {
        program = card->mask;
        blend = Blend::Normal;
    } else if (effect)
        program = &card->prepare(*effect);
    if (!texture) texture = card->white.get();
    Batch* last = card->batches.empty() ? nullptr : &card->batches.back();
    if (!last || last->texture != texture->handle() || last->program != program || last->blend != blend ||
        !(last->clip == on.clip))
        last = &card->batches.emplace_back(
            Batch{texture->handle(), program, blend, on.clip, card->quadCount, 0, texture->getSize()});
    size_t first = static_cast<size_t>(card->quadCount) * 4;
    last->count += count;
    card->quadCount += count;
    return {&card->vertices[first], static_cast<size_t>(count) * 4};
}

void Renderer::pushClip(std::span<const Vec2> area) {
    bool upright = false;
    Area inside = card->areaAround(area, upright);
    Surface& on = card->surface();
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
    Surface& on = card->surface();
    Surface::Clip clip = on.clips.back();
    on.clips.pop_back();
    if (clip.byMask) popMask();
    on.clip = clip.outer;
}

void Renderer::beginMask(float threshold, bool inverted) {
    Surface& on = card->surface();
    if (on.masksBegun) {
        on.masksBegun++;
        logOnce("a mask inside the shape of another mask is not looked at");
        return;
    }
    card->flush();
    card->giveStencil();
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
    Surface& on = card->surface();
    if (on.masksBegun == 1) card->flush();
    if (!--on.masksBegun) card->applyMasks();
}

void Renderer::popMask() {
    Surface& on = card->surface();
    if (on.masksBegun) return;
    card->flush();
    on.maskLevel--;
    if (on.maskLevel) {
        // What this mask let through is again only inside the outer ones.
        glColorMask(GL_FALSE, GL_FALSE, GL_FALSE, GL_FALSE);
        glStencilFunc(GL_LESS, on.maskLevel, 0xff);
        glStencilOp(GL_KEEP, GL_KEEP, GL_REPLACE);
        card->cover();
    } else {
        card->setClip(on.clip);
        glClear(GL_STENCIL_BUFFER_BIT);
    }
    card->applyMasks();
}

void Renderer::beginTarget(Size size, Vec2 origin, float pixelsPerUnit) {
    card->makeReady();
    if (card->depth)
        card->flush();
    else
        card->forgetState();
    Surface& on = card->push();
    while (card->targets.size() < card->depth) {
        card->targets.emplace_back();
        glGenFramebuffers(1, &card->targets.back().framebuffer);
    }
    on.framebuffer = card->targets[card->depth - 1].framebuffer;
    on.width = std::max(1, static_cast<int>(std::ceil(size.width * pixelsPerUnit)));
    on.height = std::max(1, static_cast<int>(std::ceil(size.height * pixelsPerUnit)));
    on.visible = {static_cast<float>(on.width) / pixelsPerUnit,
                  static_cast<float>(on.height) / pixelsPerUnit};
    on.origin = origin;
    on.topFirst = true;
    on.hasStencil = false;
    on.clip = {0, 0, on.width, on.height};
    on.texture = std::make_shared<Texture>(on.width, on.height, nullptr);
    card->bindSurface();
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_STENCIL_ATTACHMENT, GL_RENDERBUFFER, 0);
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, on.texture->handle(), 0);
    card->setClip(on.clip);
    glClearColor(0, 0, 0, 0);
    glClear(GL_COLOR_BUFFER_BIT);
}

TexturePtr Renderer::endTarget() {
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
    glReadPixels(0, 0, width, height, GL_RGBA, GL_UNSIGNED_BYTE, pixels.data());
    const uint8_t* from = pixels.data();
    for (int row = height - 1; row >= 0; row--) {
        uint8_t* to = static_cast<uint8_t*>(picture->pixels) + row * picture->pitch;
        for (int x = 0; x < width; x++, from += 4, to += 3) std::copy(from, from + 3, to);
    }
    bool saved = IMG_SavePNG(picture, path.c_str()) == 0;
    SDL_FreeSurface(picture);
    return saved;
}
