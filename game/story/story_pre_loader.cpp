/*
 * Works out which pictures the lines need, from the figures who enter and the scenes they play in,
 * and has the session's TextureLoader fetch them.
 */
#include "game/story/story_pre_loader.h"

#include "engine/motion/motion_files.h"
#include "game/data/table_meta_helper.h"
#include "game/session/session.h"

#include <algorithm>
#include <set>

std::vector<PreloadEntry> StoryPreLoader::gather(const std::vector<StoryLine>& lines) {
    // A set, because one scene usually spans several lines and a character may enter more than
    // once: each picture is loaded once.
    std::set<std::string> pictures;
    for (const StoryLine& line : lines) {
        for (const StoryLine::Entry& entry : line.entries) {
            const Value figure = TableMetaHelper::getRow(DIC_DUIBAINPC, entry.character)["animition"];
            if (!figure.isNothing()) pictures.insert(MotionFiles::sheetOf(figure.text()));
        }
        const Value place = TableMetaHelper::getRow(DIC_STARY_SCENE, line.scene)["img"];
        if (!place.isNothing()) pictures.insert("res/scene/" + place.text() + ".jpg");
    }
    std::vector<PreloadEntry> entries;
    for (const std::string& picture : pictures) entries.push_back(preloadImage(picture));
    std::ranges::sort(entries, std::greater(), &PreloadEntry::size);
    return entries;
}

void StoryPreLoader::loadArmatures(const std::vector<StoryLine>& lines, std::function<void()> loaded) {
    const auto entries = gather(lines);
    if (!entries.empty()) return session().get<TextureLoader>().loadArmature(entries, std::move(loaded));
    // With nothing to load the loader is not asked, so whoever waits has to be called from here.
    if (loaded) loaded();
}
