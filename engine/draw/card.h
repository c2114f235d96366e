#pragma once

#include "engine/draw/programs.h"
#include "engine/draw/renderer.h"

#include <deque>

// As many as 16-bit indices can reach.
inline constexpr int MOST_QUADS = 16383;

// The graphics card as the renderer uses it: what waits to be drawn, what it is drawn on, and what the card
// is set to, so that nothing is set twice.
struct Renderer::Card {
    explicit Card(const Files& files) : programs(files) {}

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
        // The pixels that the picture takes; on the screen there may be borders around it.
        Area area;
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

        // Pixels a unit.
        Vec2 scale() const {
            return {static_cast<float>(area.width) / visible.width,
                    static_cast<float>(area.height) / visible.height};
        }
    };

    Programs programs;
    Program* plain = nullptr;
    Program* mask = nullptr;
    unsigned vertexBuffer = 0, indexBuffer = 0;
    std::unique_ptr<Texture> white;

    std::vector<Vertex> vertices;
    int quadCount = 0;
    std::vector<Batch> batches;
    Counts counts;

    // Where joined pieces become one picture before it is blended. All that wait are drawn in one go, ahead
    // of the other batches: a phone's card changes its target unwillingly.
    std::vector<Batch> pieces;
    std::unique_ptr<Texture> sheet;
    Area sheetArea;
    unsigned sheetBuffer = 0;
    // Where the next picture goes; its height is that of the row so far.
    Area nextCell;

    // The first `depth` are in use; the others are kept for their memory. Who looks at one may flush, which
    // adds another.
    std::deque<Surface> surfaces;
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

    // Compiles the programs and makes the buffers, once.
    void makeReady();
    // Sets everything anew: others may have used the card since.
    void forgetState();

    Surface& surface() { return surfaces[depth - 1]; }
    // Goes over to another surface, which the caller describes, and back to the one before.
    Surface& push();
    void pop();
    void bindSurface();
    // Few targets hold masks, so they get a stencil only then.
    void giveStencil();
    // A mask raises the number of the pixels it lets through; what follows is drawn where the number is
    // right.
    void applyMasks();

    // A place on the sheet that nothing uses which still waits.
    Area takeCell(int width, int height);
    void drawPieces();

    // Hands over everything that waits.
    void flush();
    void draw(const Batch& batch);
    // Draws over everything that the clip leaves, whatever is waiting.
    void cover();
    void use(Program& program);
    // The program of an effect, set to its parameters.
    Program& prepare(const Effect& effect);
    void setClip(const Area& clip);
    void setBlend(Blend blend);
    // The pixels around four corners, as far as the clip leaves them; and whether they fill them.
    Area areaAround(std::span<const Vec2> corners, bool& upright);
};
