#pragma once

#include "engine/base/geometry.h"

#include <memory>
#include <string>

// One picture on the graphics card. Its colours are premultiplied by their alpha.
class Texture {
public:
    // Takes width * height pixels from the top row down: red, green, blue (premultiplied) and alpha, a byte
    // each. Without pixels its content is undefined until it is drawn into.
    Texture(int width, int height, const void* pixels);
    // One whose pixels are still being read: it has its size, and nothing of it shows until they are given.
    Texture(int width, int height);
    void fill(const void* pixels);
    ~Texture();
    Texture(const Texture&) = delete;
    Texture& operator=(const Texture&) = delete;

    // Replaces a part; x and y from the top left corner.
    void update(int x, int y, int width, int height, const void* pixels);
    Size getSize() const { return {static_cast<float>(width), static_cast<float>(height)}; }
    double megabytes() const { return width * 4.0 * height / (1024 * 1024); }
    unsigned handle() const { return id; }
    // A texture that goes while it still waits to be drawn stays on the card until the renderer calls this.
    static void freeDropped();

private:
    int width, height;
    unsigned id = 0;
};
using TexturePtr = std::shared_ptr<Texture>;

// What a sprite shows: a rectangle of a texture, in pixels from its top left corner. The borders say how much
// of each side keeps its size when the picture stretches; all 0 for a picture that stretches as a whole.
struct Frame {
    TexturePtr texture{};
    Rect rect{};
    struct Borders {
        float left = 0, top = 0, right = 0, bottom = 0;
        bool any() const { return left + top + right + bottom > 0; }
    } borders{};
    // A missing picture is drawn as a plain tile; who wants to know asks here.
    bool missing = false;
    // Where its sheet has cut off empty rims, `rect` is still the whole picture and reaches over its
    // neighbours: only what lies in here is its own. Empty when all of it is.
    Rect inked{};

    Size size() const { return {rect.width, rect.height}; }
    bool isCut() const { return inked.width > 0; }
    // The square in the middle of a face.
    Frame square() const;
};
