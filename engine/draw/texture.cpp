/*
 * Keeps pictures in OpenGL textures. A texture starts as one transparent pixel until fill gives it
 * storage of its real size, and every change goes through the upload unit and then returns to unit
 * 0. Destruction only notes the id; freeDropped deletes the noted ones together.
 */
#include "engine/draw/texture.h"

#include <SDL_opengles2.h>

#include <algorithm>
#include <vector>

// Uploads go through a unit of their own, so that they never disturb what is bound for drawing.
static constexpr unsigned UPLOAD_UNIT = GL_TEXTURE1;

// Lives as long as the process, since textures may go while it ends.
static std::vector<unsigned>& dropped() {
    static auto& ids = *new std::vector<unsigned>;
    return ids;
}

// Expects the texture to be bound on the upload unit already.
static void upload(int width, int height, const void* pixels) {
    glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA, width, height, 0, GL_RGBA, GL_UNSIGNED_BYTE, pixels);
    glActiveTexture(GL_TEXTURE0);
}

Texture::Texture(int width, int height) : width(width), height(height) {
    glGenTextures(1, &id);
    glActiveTexture(UPLOAD_UNIT);
    glBindTexture(GL_TEXTURE_2D, id);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
    const uint32_t nothing = 0;
    // One pixel makes the texture complete for sampling, while getSize tells the final size
    // already.
    upload(1, 1, &nothing);
}

Texture::Texture(int width, int height, const void* pixels) : Texture(width, height) {
    fill(pixels);
}

void Texture::fill(const void* pixels) {
    glActiveTexture(UPLOAD_UNIT);
    glBindTexture(GL_TEXTURE_2D, id);
    upload(width, height, pixels);
}

Texture::~Texture() {
    dropped().push_back(id);
}

// Writes into storage that is there, so fill must have come first: a larger part doesn't fit the
// single pixel and is a GL error.
void Texture::update(int x, int y, int partWidth, int partHeight, const void* pixels) {
    glActiveTexture(UPLOAD_UNIT);
    glBindTexture(GL_TEXTURE_2D, id);
    glTexSubImage2D(GL_TEXTURE_2D, 0, x, y, partWidth, partHeight, GL_RGBA, GL_UNSIGNED_BYTE, pixels);
    glActiveTexture(GL_TEXTURE0);
}

void Texture::freeDropped() {
    if (dropped().empty()) return;
    glDeleteTextures(static_cast<int>(dropped().size()), dropped().data());
    dropped().clear();
}

Frame Frame::square() const {
    Frame face = *this;
    const float side = std::min(rect.width, rect.height);
    // A rect of 100 by 60 at 0, 0 becomes 60 by 60 at x = 20, y = 0.
    face.rect = {rect.x + (rect.width - side) / 2, rect.y + (rect.height - side) / 2, side, side};
    return face;
}
