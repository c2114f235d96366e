/*
 * Finds and reads the files behind skeletons and frame animations, and keeps the result by name.
 * Both public getters go through one template, which reads the description and the sheet's places,
 * builds the data and remembers it. Data is handed out as shared pointers to const, so many nodes
 * can use one copy.
 */
#include "engine/motion/motion_files.h"

#include "engine/base/error.h"
#include "engine/base/json.h"

// "res/animations/common/hit/hit", to which an ending is added.
static std::string stem(std::string_view path) {
    size_t slash = path.rfind('/');
    std::string_view name = slash == std::string_view::npos ? path : path.substr(slash + 1);
    return "res/animations/" + std::string(path) + "/" + std::string(name);
}

std::string MotionFiles::sheetOf(std::string_view path) {
    return stem(path) + "0.png";
}

template <class Data>
std::shared_ptr<const Data> MotionFiles::get(Known<Data>& known, std::string_view path) {
    auto found = known.find(path);
    if (found != known.end()) return found->second;
    std::shared_ptr<const Data> made;
    try {
        std::string file = stem(path) + ".json", sheet = stem(path) + "0.json";
        SheetPlaces places(requireJson(files, sheet), sheet);
        made = std::make_shared<Data>(requireJson(files, file), places, file);
    } catch (const Error& error) {
        reportMissing(error.what());
    }
    // A failure is remembered as well, as a null pointer, so a missing file isn't looked for again
    // by each new node until forget is called.
    known.emplace(path, made);
    return made;
}

std::shared_ptr<const SkeletonData> MotionFiles::skeleton(std::string_view name) {
    return get(skeletons, name);
}

std::shared_ptr<const FrameAnimationData> MotionFiles::frames(std::string_view path) {
    return get(frameAnimations, path);
}

// Only this table lets go. Nodes that already show something keep their data through their own
// pointers.
void MotionFiles::forget() {
    skeletons.clear();
    frameAnimations.clear();
}
