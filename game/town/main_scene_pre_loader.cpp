/*
 * Loads the town's sheets, pictures and effects as one batch and then reads the skeletons of its
 * figures. loadRes sets loading; when the batch is done, its last step sets ready, clears loading
 * and calls back. releaseResource acts only while ready is set, so the destructor can call it
 * again after the town has already done so.
 */
#include "game/town/main_scene_pre_loader.h"

#include "engine/engine.h"
#include "game/session/session.h"
#include "game/stage/skeleton_manager.h"
#include "game/stage/texture_loader.h"

#include <algorithm>
#include <string>
#include <utility>

static constexpr const char *COMMON_SHEET = "plist/common", *TOWN_SHEET = "ui/mainScene0";
// Numbered pictures, by what stands before the number.
static constexpr std::pair<const char*, int> PICTURES[] = {{"res/img/mainscene/cloud_f/cloud", 5},
                                                           {"res/img/mainscene/cloud_t/cloud", 6},
                                                           {"res/img/mainscene/light/light", 5},
                                                           {"res/img/mainscene/moutain/m", 6}};
static constexpr const char* LANDSCAPE[] = {"res/img/mainscene/land_.png", "res/img/mainscene/sky.jpg"};
// Effects that only the town and what opens from it show.
static constexpr const char* EFFECTS[] = {"common/jiantou_huadong", "common/choukazhuanchang_1",
                                          "common/chouka_a", "common/chouka_c",
                                          "common/tiaozhanUIanniu_effect"};
static constexpr const char* FIGURES[] = {"harem_tellaro", "harem_lumei", "npc_jianke"};

void MainScenePreLoader::loadRes(std::function<void()> callback) {
    // First, so that they are there when the figures are read at the end.
    for (const char* figure : FIGURES)
        engine().pictures.load(MotionFiles::sheetOf(figure), [](const TexturePtr&) {});
    std::vector<PreloadEntry> files = {preloadSheet(COMMON_SHEET, true), preloadSheet(TOWN_SHEET, true)};
    // The numbers start at 1: the first entry gives cloud1.png to cloud5.png.
    for (auto& [stem, count] : PICTURES)
        for (int i = 1; i <= count; i++) files.push_back(preloadImage(stem + std::to_string(i) + ".png"));
    for (const char* picture : LANDSCAPE) files.push_back(preloadImage(picture));
    for (const char* effect : EFFECTS) files.push_back(preloadAnimation(effect));
    // Sorts by size in descending order, so the largest files head the list.
    std::ranges::sort(files, std::greater(), &PreloadEntry::size);
    auto finish = [this, callback = std::move(callback)] {
        // The flags change before the callback runs, so whoever is called back already finds
        // isReady() true and isLoading() false.
        ready = true;
        loading = false;
        // Reads their files, so that the first showing doesn't have to wait.
        for (const char* figure : FIGURES) SkeletonManager::getSkeletonByName(figure);
        if (callback) callback();
    };
    // Set before the load begins: if finish were to run within that call, setting it afterwards
    // would leave it true for good.
    loading = true;
    session().get<TextureLoader>().loadArmature(files, life.guard(std::move(finish)));
}

void MainScenePreLoader::releaseResource() {
    // Clears ready in the same step, so each finished load is released once, and a release before
    // the load has finished does nothing.
    if (!std::exchange(ready, false)) return;
    for (const char* sheet : {COMMON_SHEET, TOWN_SHEET}) engine().pictures.unloadSheet(sheet);
}
