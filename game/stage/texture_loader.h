#pragma once

#include "engine/base/lifetime.h"

#include <functional>
#include <map>
#include <string>
#include <vector>

// One thing to have in memory before a scene needs it.
struct PreloadEntry {
    // The picture, and, if it is one, the sheet or the frame animation that it belongs to.
    std::string imgPath;
    std::string sheet;
    std::string path;
    // Of the picture in bytes: put the largest first, they take longest.
    size_t size = 0;
    // Outlives every purge, until Pictures::unloadSheet or letGo.
    bool needRetain = false;
};
// "ui/mainScene0", as loadSheet takes it.
PreloadEntry preloadSheet(const std::string& name, bool needRetain = false);
PreloadEntry preloadImage(const std::string& file, bool needRetain = false);
// "common/jiantou_huadong", as a FrameAnimation takes it.
PreloadEntry preloadAnimation(const std::string& path);

// Loads pictures, sheets and animations in the background while a loading screen shows how far it is:
//     session().get<TextureLoader>().loadArmature(files, [this] { enter(); });
class TextureLoader {
public:
    TextureLoader();

    // Calls back once, when everything is there. What is missing counts as there. Each entry raises
    // FIGHT_PROCESS with {percent}. Several may load at the same time; a logout drops their callbacks.
    void loadArmature(const std::vector<PreloadEntry>& files, std::function<void()> callback);
    bool isLoading() const { return !callbacks.empty(); }

private:
    // Of those that are on their way, by their number.
    std::map<int, std::function<void()>> callbacks;
    int lastLoad = 0;
    Lifetime life;
};
