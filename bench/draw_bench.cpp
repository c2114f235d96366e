/*
 * Measures the processor time for moving, turning and drawing 10,000 sprites, once as nodes of the
 * engine's scene and once as bare SDL calls. Both sides take places, pixels and sheet columns from
 * the same helpers, so that their own_ms can be held against each other. Each pass raises the
 * frame number, which shifts and turns every sprite, and a stopwatch runs only around the parts
 * that count.
 */
#include "bench/plain_screen.h"
#include "engine/engine.h"
#include "engine/scene/sprite.h"

#include <benchmark/benchmark.h>

#include <ctime>

static constexpr int SPRITES = 10000;
static constexpr int SHEET_SIDE = 256, FRAME_SIDE = 32;
static constexpr Size SCREEN{1080, 720};

// Where a sprite is in a frame; both sides work it out alike.
static Vec2 placeOf(int sprite, int frame) {
    // The remainders keep every place within SCREEN, whose sides are repeated here as plain
    // numbers. Sprite 12 in frame 1 gives 1167 % 1080 = 87 and 734 % 720 = 14.
    return {static_cast<float>((sprite * 97 + frame * 3) % 1080),
            static_cast<float>((sprite * 61 + frame * 2) % 720)};
}
static std::vector<uint32_t> sheetPixels() {
    return std::vector<uint32_t>(SHEET_SIDE * SHEET_SIDE, 0x80404040);
}
static int column(int sprite) {
    // The top row holds 256 / 32 = 8 frames, taken in turn: sprite 9 gets 9 % 8 = 1 and so starts
    // at pixel 32.
    return sprite % (SHEET_SIDE / FRAME_SIDE) * FRAME_SIDE;
}

// What this thread computes until everything is handed to the driver, whose own work (in software here) is no
// part of it.
class OwnTime {
public:
    // May be called again after each stop(), which adds the stretch to the sum; a second start()
    // without one drops the stretch before it.
    void start() { began = now(); }
    void stop() { sum += now() - began; }
    void report(benchmark::State& state) const {
        // The sum is in seconds and is multiplied to milliseconds; the library then divides it by
        // the number of passes.
        state.counters["own_ms"] = benchmark::Counter(sum * 1000, benchmark::Counter::kAvgIterations);
    }

private:
    static double now() {
        timespec time;
        clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
        return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_nsec) / 1e9;
    }
    double began = 0, sum = 0;
};

static void movingSprites(benchmark::State& state) {
    StartOptions options;
    options.resources = {SOURCE_FOLDER};
    options.writable = "/tmp/";
    options.visible = false;
    Engine client(options);
    auto scene = std::make_shared<Scene>();
    client.stage.replace(scene);
    auto texture = std::make_shared<Texture>(SHEET_SIDE, SHEET_SIDE, sheetPixels().data());
    std::vector<Sprite*> sprites;
    for (int i = 0; i < SPRITES; i++)
        sprites.push_back(scene->add<Sprite>(
            Frame{texture, {static_cast<float>(column(i)), 0, FRAME_SIDE, FRAME_SIDE}, {}}));
    int frame = 0;
    OwnTime own;
    for (auto _ : state) {
        own.start();
        frame++;
        for (int i = 0; i < SPRITES; i++) {
            sprites[static_cast<size_t>(i)]->setPosition(placeOf(i, frame));
            sprites[static_cast<size_t>(i)]->setRotation(static_cast<float>(frame + i));
        }
        // The watch rests while the renderer begins, and again while it ends and the window
        // presents, so only the walk through the stage is added to the moving.
        own.stop();
        client.renderer.begin(SCREEN, {0, 0, 0, 255});
        own.start();
        client.stage.draw(client.renderer);
        own.stop();
        client.renderer.end();
        client.window.present();
    }
    own.report(state);
}
BENCHMARK(movingSprites)->Unit(benchmark::kMillisecond);

// The same with SDL's renderer and no nodes at all.
static void movingSpritesPlainly(benchmark::State& state) {
    PlainScreen screen;
    SDL_Renderer* renderer = screen.renderer;
    if (!renderer) return state.SkipWithError(SDL_GetError());
    SDL_Texture* texture =
        SDL_CreateTexture(renderer, SDL_PIXELFORMAT_RGBA32, SDL_TEXTUREACCESS_STATIC, SHEET_SIDE, SHEET_SIDE);
    SDL_UpdateTexture(texture, nullptr, sheetPixels().data(), SHEET_SIDE * 4);
    SDL_SetTextureBlendMode(texture, SDL_BLENDMODE_BLEND);
    int frame = 0;
    OwnTime own;
    for (auto _ : state) {
        own.start();
        frame++;
        SDL_RenderClear(renderer);
        for (int i = 0; i < SPRITES; i++) {
            Vec2 place = placeOf(i, frame);
            SDL_Rect from{column(i), 0, FRAME_SIDE, FRAME_SIDE};
            // SDL wants the upper left corner, so half a side is taken off to put the middle at
            // the place: (87, 14) becomes (71, -2). Without a given centre SDL also turns the
            // picture around its middle.
            SDL_FRect to{place.x - FRAME_SIDE / 2, place.y - FRAME_SIDE / 2, FRAME_SIDE, FRAME_SIDE};
            SDL_RenderCopyExF(renderer, texture, &from, &to, frame + i, nullptr, SDL_FLIP_NONE);
        }
        own.stop();
        SDL_RenderPresent(renderer);
    }
    own.report(state);
    // Has to happen while the renderer still exists, thus before the screen goes out of scope.
    SDL_DestroyTexture(texture);
}
BENCHMARK(movingSpritesPlainly)->Unit(benchmark::kMillisecond);
