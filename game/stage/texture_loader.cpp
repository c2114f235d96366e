/*
 * Loads a list of pictures, sheets and animations and tells how far it has come. The preload
 * functions describe the entries; loadArmature requests each picture, finishes it by its kind,
 * raises FIGHT_PROCESS and, after the last one, runs the callback kept under the load's number. A
 * logout clears the waiting callbacks.
 */
#include "game/stage/texture_loader.h"

#include "engine/engine.h"
#include "game/session/messager_center.h"
#include "game/session/session.h"

#include <utility>

static PreloadEntry entryOf(std::string picture) {
    PreloadEntry entry;
    // The size is asked for first, since the next line moves the path away.
    entry.size = engine().files.sizeOf(picture);
    entry.imgPath = std::move(picture);
    return entry;
}

PreloadEntry preloadSheet(const std::string& name, bool needRetain) {
    PreloadEntry entry = entryOf("res/" + name + ".png");
    entry.sheet = name;
    entry.needRetain = needRetain;
    return entry;
}

PreloadEntry preloadImage(const std::string& file, bool needRetain) {
    PreloadEntry entry = entryOf(file);
    entry.needRetain = needRetain;
    return entry;
}

PreloadEntry preloadAnimation(const std::string& path) {
    PreloadEntry entry = entryOf(MotionFiles::sheetOf(path));
    entry.path = path;
    return entry;
}

TextureLoader::TextureLoader() {
    session().get<MessagerCenter>().listen(Event::LOGOUT_SUCCESS, life,
                                           [this](const Value&) { callbacks.clear(); });
}

void TextureLoader::loadArmature(const std::vector<PreloadEntry>& files, std::function<void()> callback) {
    // With nothing to load the callback runs at once and no progress is raised.
    if (files.empty()) return callback ? callback() : void();
    const int load = ++lastLoad;
    if (callback) callbacks[load] = std::move(callback);
    // Shared by the finishers of this load, so that they count together: the second of four gives
    // 50 percent.
    auto handled = std::make_shared<size_t>(0);
    for (const PreloadEntry& entry : files) {
        auto finish = [this, load, handled, all = files.size(), entry](const TexturePtr&) {
            Pictures& pictures = engine().pictures;
            if (!entry.sheet.empty())
                pictures.loadSheet(entry.sheet, entry.needRetain);
            else if (entry.needRetain)
                pictures.hold(entry.imgPath);
            if (!entry.path.empty()) engine().motions.frames(entry.path);

            ++*handled;
            double percent = static_cast<double>(*handled) * 100 / static_cast<double>(all);
            raise(Event::FIGHT_PROCESS, Record{{"percent", percent}});
            if (*handled < all) return;
            // Taken out before it is called, so it runs once and may itself start another load.
            // After a logout nothing is found here.
            if (auto loaded = callbacks.extract(load)) loaded.mapped()();
        };
        engine().pictures.load(entry.imgPath, life.guard(finish));
    }
}
