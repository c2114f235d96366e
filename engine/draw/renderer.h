#pragma once

#include "engine/draw/texture.h"

#include <map>
#include <span>
#include <string>
#include <vector>

// How what is drawn meets what is there already. Additive adds its light, as glows and sparks do; Brighten
// makes what is there up to twice as bright, the more the lighter and denser the picture is. Multiply shades
// it where the picture is faint and lights it up in the picture's colour where that is dense. Replace and
// Within compose pictures in a target: the first covers everything, transparent parts too, the second shows
// only as far as what is there is opaque and takes its place.
enum class Blend { Normal, Additive, Brighten, Multiply, Replace, Within };

// A program for the pixels of a sprite (res/shader/*.fsh) with its parameters. One is shared by all nodes
// that carry it.
struct Effect {
    std::string program;
    std::map<std::string, std::vector<float>> parameters;
};

struct Vertex {
    float x, y;
    float u, v;
    Color color;
};

// Collects quads and hands them to the graphics card in as few batches as possible. Places are design units
// of the screen; colours are plain, the renderer premultiplies them.
class Renderer {
public:
    explicit Renderer(const class Files& files);
    ~Renderer();

    // One picture frame: everything between begin and end. The visible area is given in design units; in a
    // window of another shape it stands in the middle, with borders of the background's colour.
    void begin(Size visible, Color background);
    void end();

    // Four corners each: lower left, lower right, upper right, upper left; u, v from 0 to 1 with v down. No
    // texture draws plain colour.
    void quads(const Texture* texture, std::span<const Vertex> corners, Blend blend = Blend::Normal,
               const Effect* effect = nullptr);
    // The same without a copy: room for the corners of that many quads (16,000 at most), to be filled before
    // anything else is asked of the renderer.
    std::span<Vertex> room(int count, const Texture* texture, Blend blend = Blend::Normal,
                           const Effect* effect = nullptr);
    // Pieces that cover each other, such as a figure's limbs, as one picture: they are drawn as given, and
    // `alpha` of the whole is seen, so that nothing shows through from within.
    void joined(const Texture& texture, std::span<const Vertex> corners, int alpha,
                const Effect* effect = nullptr);

    // Until the matching pop only what lies inside the four corners shows; nests.
    void pushClip(std::span<const Vec2> area);
    void popClip();
    // What is drawn between beginMask and endMask is no picture but a mask: until popMask, what follows shows
    // only where the mask was opaque (at least `threshold`, 0 to 1), or, inverted, where it wasn't. Nests
    // with clips and masks.
    void beginMask(float threshold, bool inverted);
    void endMask();
    void popMask();

    // What is drawn until the matching endTarget goes into a new texture that shows an area of that size from
    // the given point on. More pixels a unit make it as fine as the screen is.
    void beginTarget(Size size, Vec2 origin = {}, float pixelsPerUnit = 1);
    TexturePtr endTarget();
    // The pixels of the last picture frame as a PNG file. False when it can't be written.
    bool save(const std::string& path);

    struct Counts {
        int quads = 0, batches = 0;
    };
    // What the last picture frame took.
    Counts counts() const { return lastCounts; }

private:
    struct Card;
    std::unique_ptr<Card> card;
    Counts lastCounts;
};
