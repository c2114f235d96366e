#pragma once

#include "engine/motion/frame_animation.h"
#include "engine/motion/skeleton_data.h"

#include <map>
#include <memory>
#include <string>
#include <string_view>

class Files;

// What skeletons and frame animations are made of: each is read once and shared by all nodes that show it.
// Their pictures come and go with the nodes.
class MotionFiles {
public:
    explicit MotionFiles(const Files& files) : files(files) {}

    // The skeleton in res/animations/NAME/, or nothing; what is missing or damaged is logged once.
    std::shared_ptr<const SkeletonData> skeleton(std::string_view name);
    // The same for a frame animation: "common/hecheng_a" is in res/animations/common/hecheng_a/.
    std::shared_ptr<const FrameAnimationData> frames(std::string_view path);
    // Reads everything anew from now on: newer files have come.
    void forget();

    // The texture that goes with either.
    static std::string sheetOf(std::string_view path);

private:
    template <class Data>
    using Known = std::map<std::string, std::shared_ptr<const Data>, std::less<>>;
    template <class Data>
    std::shared_ptr<const Data> get(Known<Data>& known, std::string_view path);

    const Files& files;
    Known<SkeletonData> skeletons;
    Known<FrameAnimationData> frameAnimations;
};
