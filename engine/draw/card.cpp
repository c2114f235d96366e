/*
 * Hands quads that wait in shared lists to OpenGL ES and remembers what is set there, so that
 * equal settings are skipped. flush() uploads all vertices once, lets drawPieces() join pieces on
 * the sheet, then sends each batch through draw(). Surfaces form a stack: after push() the caller
 * describes the new one and bindSurface() makes it the target. What waits belongs to the surface
 * on top, so pop() flushes before it goes back. makeReady() has to come first, and forgetState()
 * after it, since that binds the buffers made there.
 */
#include "engine/draw/card.h"

#include <SDL_opengles2.h>

#include <algorithm>
#include <cmath>

void Renderer::Card::makeReady() {
    if (plain) return;
    Program* built = &programs.get("plain");
    mask = &programs.get("mask");
    vertices.resize(MOST_QUADS * 4);
    std::vector<uint16_t> indices;
    indices.reserve(MOST_QUADS * 6);
    // Quad 1 gets the indices 4, 5, 6, 4, 6, 7. The last quad ends at 65531, which 16 bits still
    // hold.
    for (int quad = 0; quad < MOST_QUADS; quad++)
        for (int corner : {0, 1, 2, 0, 2, 3}) indices.push_back(static_cast<uint16_t>(quad * 4 + corner));
    glGenBuffers(1, &vertexBuffer);
    glGenBuffers(1, &indexBuffer);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, indexBuffer);
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, static_cast<long>(indices.size() * 2), indices.data(),
                 GL_STATIC_DRAW);
    uint32_t pixel = 0xffffffff;
    white = std::make_unique<Texture>(1, 1, &pixel);
    // Set last, because a plain that isn't null tells the next call that all this is done.
    plain = built;
}

void Renderer::Card::forgetState() {
    // No batch asks for these values, so the next draw() sets program, blend and clip for real.
    usedProgram = nullptr;
    usedBlend = -1;
    usedClip = {-1, -1, -1, -1};
    // Bound before the pointers below, which refer to the buffer bound at that moment. flush() and
    // cover() upload into it without binding it again.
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
    // Maps the visible units to -1..1. With a width of 800 and an origin of 100, x is 0.0025 and
    // the shift -1.25, so 100 lands on -1 and 900 on 1. With the top row first, y is turned over.
    float x = 2 / on.visible.width, y = 2 / on.visible.height * (on.topFirst ? -1.0f : 1.0f);
    glUniform4f(program.view, x, y, -1 - on.origin.x * x, (on.topFirst ? 1.0f : -1.0f) - on.origin.y * y);
    program.viewNumber = viewNumber;
}

Program& Renderer::Card::prepare(const Effect& effect) {
    Program& program = programs.get(effect.program);
    // Effects are told apart by address, so one must keep its parameters while its quads wait.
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
        // Colours come already multiplied by their alpha, hence GL_ONE for the source.
        glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
        break;
    // Light adds nothing to how opaque a target is, so that it is still light when the target is drawn.
    case Blend::Additive:
        glBlendFuncSeparate(GL_ONE, GL_ONE, GL_ZERO, GL_ONE);
        break;
    case Blend::Brighten:
        // Adds the target's own colour times the source: 0.4 under a source of 0.5 becomes 0.6,
        // and black stays black.
        glBlendFuncSeparate(GL_DST_COLOR, GL_ONE, GL_ZERO, GL_ONE);
        break;
    case Blend::Multiply:
        glBlendFuncSeparate(GL_DST_COLOR, GL_SRC_ALPHA, GL_ZERO, GL_ONE);
        break;
    case Blend::Replace:
        glBlendFunc(GL_ONE, GL_ZERO);
        break;
    case Blend::Within:
        // The new picture replaces the old one, but only as opaque as the target was there.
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
    // A quad has 6 indices of 2 bytes, so quad 10 starts at byte 120.
    glDrawElements(GL_TRIANGLES, batch.count * 6, GL_UNSIGNED_SHORT,
                   reinterpret_cast<const void*>(static_cast<size_t>(batch.first) * 12));
}

void Renderer::Card::flush() {
    if (batches.empty()) return;
    glBufferData(GL_ARRAY_BUFFER, static_cast<long>(quadCount * 4 * sizeof(Vertex)), vertices.data(),
                 GL_STREAM_DRAW);
    // Batches may read joined pictures from the sheet, so those have to be finished first.
    if (!pieces.empty()) drawPieces();
    for (const Batch& batch : batches) {
        draw(batch);
        // Lets prepare() set the next effect's parameters without another flush.
        batch.program->effect = nullptr;
    }
    counts.quads += quadCount;
    counts.batches += static_cast<int>(batches.size());
    batches.clear();
    quadCount = 0;
}

Renderer::Card::Area Renderer::Card::takeCell(int width, int height) {
    // Stays valid through flush(), though drawPieces() may add a surface: a deque that grows at
    // its end doesn't move its elements.
    const Area& on = surface().area;
    if (sheetArea.width < on.width || sheetArea.height < on.height) {
        // Waiting pieces and batches still count on the old sheet, so they are drawn before it is
        // replaced.
        flush();
        nextCell = {};
        sheetArea = {0, 0, std::max(sheetArea.width, on.width), std::max(sheetArea.height, on.height)};
        sheet = std::make_unique<Texture>(sheetArea.width, sheetArea.height, nullptr);
        if (!sheetBuffer) glGenFramebuffers(1, &sheetBuffer);
        glBindFramebuffer(GL_FRAMEBUFFER, sheetBuffer);
        glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, sheet->handle(), 0);
        glBindFramebuffer(GL_FRAMEBUFFER, surface().framebuffer);
    }
    // On a sheet 1000 wide, a cell of 400 at x 700 would end at 1100, so it starts a new row below
    // the tallest cell of this one.
    if (nextCell.x + width > sheetArea.width) nextCell = {0, nextCell.y + nextCell.height};
    if (nextCell.y + height > sheetArea.height) {
        // Once the sheet is full, its cells are free again only after everything waiting has been
        // drawn.
        flush();
        nextCell = {};
    }
    const Area cell{nextCell.x, nextCell.y, width, height};
    nextCell.x += width;
    nextCell.height = std::max(nextCell.height, height);
    return cell;
}

void Renderer::Card::drawPieces() {
    // Taken before push(), which changes what surface() gives.
    const Vec2 scale = surface().scale();
    const Size size = sheet->getSize();
    Surface& on = push();
    on.framebuffer = sheetBuffer;
    on.area = sheetArea;
    // Keeps the scale of the surface below: at 2 pixels a unit, a sheet of 2000 pixels shows 1000
    // units.
    on.visible = {size.width / scale.x, size.height / scale.y};
    bindSurface();
    // Clearing obeys the clip, so it is opened to the whole sheet first.
    setClip(on.area);
    glClearColor(0, 0, 0, 0);
    glClear(GL_COLOR_BUFFER_BIT);
    for (const Batch& piece : pieces) {
        draw(piece);
        piece.program->effect = nullptr;
    }
    counts.batches += static_cast<int>(pieces.size());
    pieces.clear();
    // Not pop(), which would flush the waiting batches onto the sheet.
    depth--;
    bindSurface();
}

void Renderer::Card::cover() {
    const Surface& on = surface();
    float left = on.origin.x, right = left + on.visible.width;
    float bottom = on.origin.y, top = bottom + on.visible.height;
    Vertex corners[4] = {
        {left, bottom, 0, 0, {}}, {right, bottom, 0, 0, {}}, {right, top, 0, 0, {}}, {left, top, 0, 0, {}}};
    // Overwrites only the card's buffer. Waiting quads stay in vertices until flush() uploads
    // them.
    glBufferData(GL_ARRAY_BUFFER, sizeof corners, corners, GL_STREAM_DRAW);
    draw({white->handle(), plain, Blend::Normal, on.clip, 0, 1, {1, 1}});
}

Renderer::Card::Surface& Renderer::Card::push() {
    if (depth == surfaces.size()) surfaces.emplace_back();
    Surface& on = surfaces[depth++];
    // Saves the list's memory from the reset below.
    auto clips = std::move(on.clips);
    clips.clear();
    on = {};
    on.clips = std::move(clips);
    return on;
}

void Renderer::Card::bindSurface() {
    const Surface& on = surface();
    glBindFramebuffer(GL_FRAMEBUFFER, on.framebuffer);
    glViewport(on.area.x, on.area.y, on.area.width, on.area.height);
    // Makes use() send the view again for each program, as it differs between surfaces.
    viewNumber++;
    applyMasks();
}

void Renderer::Card::applyMasks() {
    const Surface& on = surface();
    GLboolean picture = !on.masksBegun;
    glColorMask(picture, picture, picture, picture);
    (on.maskLevel ? glEnable : glDisable)(GL_STENCIL_TEST);
    // A shape changes only the stencil. At level 2 it raises pixels from 1 to 2; an inverted one
    // lowers them from 2 to 1, so they must have been raised beforehand. A changed pixel no longer
    // passes the test, so overlapping parts count once.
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

void Renderer::Card::giveStencil() {
    Surface& on = surface();
    if (on.hasStencil) return;
    on.hasStencil = true;
    Target& target = targets[depth - 1];
    if (!target.stencil) glGenRenderbuffers(1, &target.stencil);
    glBindRenderbuffer(GL_RENDERBUFFER, target.stencil);
    if (target.width != on.area.width || target.height != on.area.height) {
        target.width = on.area.width;
        target.height = on.area.height;
        glRenderbufferStorage(GL_RENDERBUFFER, GL_STENCIL_INDEX8, target.width, target.height);
    }
    // Goes to the framebuffer bound now, so this surface must be the bound one.
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_STENCIL_ATTACHMENT, GL_RENDERBUFFER, target.stencil);
    setClip(on.area);
    glClear(GL_STENCIL_BUFFER_BIT);
}

Renderer::Card::Area Renderer::Card::areaAround(std::span<const Vec2> corners, bool& upright) {
    const Surface& on = surface();
    const Vec2 scale = on.scale();
    auto pixel = [&](Vec2 p) {
        Vec2 found{(p.x - on.origin.x) * scale.x, (p.y - on.origin.y) * scale.y};
        if (on.topFirst) found.y = static_cast<float>(on.area.height) - found.y;
        return found;
    };
    Vec2 low = pixel(corners[0]), high = low;
    for (Vec2 corner : corners) {
        Vec2 p = pixel(corner);
        low = {std::min(low.x, p.x), std::min(low.y, p.y)};
        high = {std::max(high.x, p.x), std::max(high.y, p.y)};
    }
    // True when every corner lies within 0.05 pixels of a corner of the box around them. A square
    // turned by 45 degrees touches the edges halfway and fails.
    upright = std::all_of(corners.begin(), corners.end(), [&](Vec2 corner) {
        Vec2 p = pixel(corner);
        auto onEdge = [](float at, float a, float b) { return std::min(at - a, b - at) < 0.05f; };
        return onEdge(p.x, low.x, high.x) && onEdge(p.y, low.y, high.y);
    });
    // Far away places must not overflow the card's whole numbers.
    auto round = [](float at, int most) {
        return static_cast<int>(std::lround(std::clamp(at, 0.0f, static_cast<float>(most))));
    };
    int left = std::max(on.area.x + round(low.x, on.area.width), on.clip.x);
    int bottom = std::max(on.area.y + round(low.y, on.area.height), on.clip.y);
    int right = std::min(on.area.x + round(high.x, on.area.width), on.clip.x + on.clip.width);
    int top = std::min(on.area.y + round(high.y, on.area.height), on.clip.y + on.clip.height);
    // Without overlap the size is 0, never negative, which glScissor would refuse.
    return {left, bottom, std::max(0, right - left), std::max(0, top - bottom)};
}
