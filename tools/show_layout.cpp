#include "engine/base/error.h"
#include "engine/engine.h"
#include "engine/widgets/layout.h"
#include "engine/widgets/list_view.h"
#include "tools/words.h"

#include <cstdio>

static constexpr int SAMPLES = 12;

// A list shows a few of its cells as they are before code fills them.
static void fillLists(Node& node) {
    if (auto* list = dynamic_cast<ListView*>(&node); list && !list->getCell().isNothing())
        list->setItems(
            SAMPLES, [list](int) { return std::make_shared<Layout>(list->getCell(), list->getLaneSize()); });
    else
        for (auto& child : node.getChildren()) fillLists(*child);
}

// Draws one layout into a picture, for whoever lays out screens:
//   build/show_layout NAME FILE.png [sheet...]
// The sheet of all windows is always there; others are named as code does ("login0").
int main(int count, char** given) {
    const auto words = readWords(count, given, "show_layout NAME FILE.png [sheet...]", 2, ANY_NUMBER);
    try {
        Engine engine({.resources = {SOURCE_FOLDER, BUILD_FOLDER "art/", ""},
                       .writable = "/tmp/",
                       .window = {1080, 720},
                       .visible = false});
        engine.pictures.loadSheet("plist/common");
        for (size_t i = 2; i < words.size(); i++) engine.pictures.loadSheet("ui/" + words[i]);
        auto scene = std::make_shared<Scene>();
        auto* layout = scene->add<Layout>(words[0]);
        layout->setPosition(scene->getSize().width / 2, scene->getSize().height / 2);
        fillLists(*layout);
        engine.stage.replace(scene);
        engine.frame(1.0 / 30);
        engine.frame(1.0 / 30);
        if (!engine.renderer.save(words[1])) throw Error("can't write " + words[1]);
        return takeFaults().empty() ? 0 : 1;
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
