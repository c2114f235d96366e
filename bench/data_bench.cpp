#include "engine/base/files.h"
#include "game/data/table_meta_helper.h"

#include <benchmark/benchmark.h>
#include <nlohmann/json.hpp>

#include <filesystem>
#include <unistd.h>

// The largest table a player waits for: 10 MB of dialogue lines, read at their first use. It has to stand in
// under 100 ms; the library's bare parse beside it shows what that is worth.

static std::string dialogueLines() {
    std::string text = "{\n";
    for (int id = 1; text.size() < 10'000'000; id++) {
        std::string number = std::to_string(id);
        text += (id > 1 ? ",\n\"" : "\"") + number + "\": {\"id\": " + number +
                ", \"group\": " + std::to_string(100 + id / 20) +
                ", \"seq\": " + std::to_string(1 + id % 20) +
                ", \"sign\": 1, \"content\": \"山路上起了雾，他把斗笠往下压了压，说前面就是落霞渡了。\", "
                "\"winType\": 4, "
                "\"rolePos\": 2, \"roleId\": 10008, \"sex\": 0, \"scene\": 108}";
    }
    return text + "\n}\n";
}

static void firstReadOfTheDialogues(benchmark::State& state) {
    std::string folder =
        std::filesystem::temp_directory_path() / ("data_bench." + std::to_string(getpid())) / "";
    writeFile(folder + "res/data/68.json", dialogueLines());
    Files files;
    files.setSearchPaths({folder});
    for (auto _ : state) {
        TableMetaHelper::readFrom(files);
        benchmark::DoNotOptimize(TableMetaHelper::getRow(DIC_DUIBAI, 7));
    }
    std::filesystem::remove_all(folder);
}
BENCHMARK(firstReadOfTheDialogues)->Unit(benchmark::kMillisecond);

static void bareParseOfTheLibrary(benchmark::State& state) {
    std::string text = dialogueLines();
    for (auto _ : state) benchmark::DoNotOptimize(nlohmann::json::parse(text));
}
BENCHMARK(bareParseOfTheLibrary)->Unit(benchmark::kMillisecond);
