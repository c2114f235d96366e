#include "bench/plain_screen.h"
#include "engine/engine.h"
#include "engine/widgets/layout.h"
#include "engine/widgets/list_view.h"

#include <SDL_image.h>
#include <SDL_ttf.h>
#include <benchmark/benchmark.h>
#include <nlohmann/json.hpp>

#include <filesystem>
#include <unistd.h>

static constexpr const char* FONT = "/usr/share/fonts/truetype/wqy/wqy-microhei.ttc";

// A window of 300 widgets: 60 rows of a panel, a slot, two texts and a button.
static std::string windowOf300() {
    std::string text = R"({"size": [900, 600], "children": [)";
    for (int i = 0; i < 60; i++) {
        std::string n = std::to_string(i);
        text += (i ? "," : "") + (R"({"size": [400, 90], "x": )" + std::to_string(i % 2 * 450 + 225)) +
                R"(, "y": )" + std::to_string(i * 9 + 45) + R"(, "picture": "#common/row.png", "children": [
            {"picture": "#common/slot.png", "left": 8},
            {"text": "第)" +
                n + R"(位云游散人", "textSize": 24, "left": 110, "top": 12},
            {"text": "战斗力 12)" +
                n + R"(", "textSize": 20, "left": 110, "bottom": 12},
            {"name": "btn)" +
                n +
                R"(", "kind": "button", "picture": "#common/button_gold.png", "text": "挑战", "right": 8}]})";
    }
    return text + "]}";
}

namespace {
// A client that draws into memory, with the window's file in a folder of its own.
struct Client {
    std::string folder =
        std::filesystem::temp_directory_path() / ("widget_bench." + std::to_string(getpid())) / "";
    std::unique_ptr<Engine> engine;
    Client() {
        std::filesystem::create_directories(folder + "res/ui");
        writeFile(folder + "res/ui/bench.json", windowOf300());
        engine =
            std::make_unique<Engine>(StartOptions{.resources = {folder, SOURCE_FOLDER, BUILD_FOLDER "art/"},
                                                  .writable = folder,
                                                  .window = {1080, 720},
                                                  .visible = false});
        engine->pictures.loadSheet("plist/common");
        engine->stage.replace(std::make_shared<Scene>());
    }
    ~Client() { std::filesystem::remove_all(folder); }
};
} // namespace

// From the file to the widgets in their places with their letters set. The CPU column counts: the rest is
// waiting for the driver, which draws in software here.
static void openWindow(benchmark::State& state) {
    Client client;
    Engine& engine = *client.engine;
    for (auto _ : state) {
        engine.layouts.forget();
        auto* window = engine.stage.getScene()->add<Layout>("bench");
        state.PauseTiming();
        engine.renderer.begin(engine.stage.getSize(), {});
        state.ResumeTiming();
        engine.stage.draw(engine.renderer);
        state.PauseTiming();
        engine.renderer.end();
        window->remove();
        engine.stage.advance(0);
        state.ResumeTiming();
    }
}
BENCHMARK(openWindow)->Unit(benchmark::kMillisecond);

// The plainest way: read the same file with the JSON library, add up the places, and draw the picture of each
// widget and the text that the font library makes of its words.
static void openWindowPlainly(benchmark::State& state) {
    const std::string file = windowOf300();
    TTF_Init();
    TTF_Font* font = TTF_OpenFont(FONT, 24);
    if (!font) return state.SkipWithError("no font");
    PlainScreen screen;
    SDL_Texture* sheet = IMG_LoadTexture(screen.renderer, BUILD_FOLDER "art/res/plist/common.png");
    std::vector<SDL_Texture*> texts;
    auto draw = [&](auto& self, const nlohmann::json& widget, Vec2 corner) -> void {
        SDL_FRect place{corner.x + widget.value("x", 0.f) + widget.value("left", 0.f),
                        corner.y + widget.value("y", 0.f) + widget.value("bottom", 0.f), 100, 40};
        const SDL_Rect frame{0, 0, 100, 40};
        if (widget.contains("picture")) SDL_RenderCopyF(screen.renderer, sheet, &frame, &place);
        if (widget.contains("text")) {
            const auto& words = widget["text"].get_ref<const std::string&>();
            SDL_Surface* drawn = TTF_RenderUTF8_Blended(font, words.c_str(), {255, 255, 255, 255});
            texts.push_back(SDL_CreateTextureFromSurface(screen.renderer, drawn));
            SDL_FreeSurface(drawn);
            SDL_RenderCopyF(screen.renderer, texts.back(), nullptr, &place);
        }
        if (widget.contains("children"))
            for (auto& child : widget["children"]) self(self, child, {place.x, place.y});
    };
    for (auto _ : state) {
        draw(draw, nlohmann::json::parse(file), {});
        state.PauseTiming();
        SDL_RenderPresent(screen.renderer);
        for (SDL_Texture* text : std::exchange(texts, {})) SDL_DestroyTexture(text);
        state.ResumeTiming();
    }
    SDL_DestroyTexture(sheet);
    TTF_CloseFont(font);
}
BENCHMARK(openWindowPlainly)->Unit(benchmark::kMillisecond);

// A list of 200 cells, each a small layout, until its first frame is drawn.
static void openList(benchmark::State& state) {
    Client client;
    Engine& engine = *client.engine;
    writeFile(client.folder + "res/ui/cell.json", R"({"size": [640, 90], "style": "row", "children": [
        {"style": "slot", "left": 8}, {"style": "body", "text": "云游散人", "left": 110, "top": 12},
        {"style": "small", "text": "战斗力 12860", "left": 110, "bottom": 12},
        {"style": "gold_middle", "text": "挑战", "right": 8}]})");
    for (auto _ : state) {
        auto* list = engine.stage.getScene()->add<ListView>();
        list->setSize({640, 480});
        list->setItems(200, [](int) { return std::make_shared<Layout>("cell"); });
        engine.frame(1.0 / 30);
        list->remove();
    }
}
BENCHMARK(openList)->Unit(benchmark::kMillisecond);
