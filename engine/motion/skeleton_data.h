#pragma once

#include "engine/base/geometry.h"
#include "engine/base/value.h"
#include "engine/draw/sheet_picture.h"

#include <array>
#include <string>
#include <vector>

// The places of pictures in a sheet.
class SheetPlaces {
public:
    SheetPlaces(const Value& sheet, std::string source);
    // Fails with an Error when the sheet has no such picture.
    SheetPicture at(const std::string& picture) const;

private:
    Value frames;
    std::string source;
};

// A skeleton as its file describes it, with names turned into indices:
//   {"bones": [{"name": "root"}, {"name": "body", "parent": "root", "x": 0, "y": 90, "rotation": 0,
//               "scaleX": 1, "scaleY": 1}],
//    "slots": [{"name": "body", "bone": "body", "attachment": "body"}],       in drawing order
//    "skins": {"default": {SLOT: {ATTACHMENT: {"frame": "body.png", "x", "y", "rotation", "scaleX",
//    "scaleY"}}}}, "animations": {NAME: {"duration": 2.0,
//        "bones": {BONE: {"rotate": [[0, 0], [1, 3, "sine"]], "move": [[0, 0, 0]], "scale": [[0, 1, 1]]}},
//        "slots": {SLOT: {"attachment": [[0, "open"], [1.8, "shut"]], "color": [[0, 255, 255, 255, 255]]}},
//        "events": [[0.5, "hit"]]}}}
// Keys are a time and values relative to the set-up pose. They change evenly towards the next key; "sine" at
// their end starts and stops softly, "step" holds the value.
struct SkeletonData {
    struct Pose {
        Vec2 at;
        float rotation = 0;
        Vec2 scale{1, 1};
        Transform transform() const;
    };
    struct Bone {
        std::string name;
        // Always one before this bone, or -1.
        int parent;
        Pose pose;
    };
    // An attachment is the index of its name, or -1 for none.
    struct Slot {
        std::string name;
        int bone;
        int attachment;
    };
    struct Picture {
        int attachment;
        Rect rect;
        // Lower left, lower right, upper right, upper left, in the bone's space.
        std::array<Vec2, 4> corners;
    };
    struct Skin {
        std::string name;
        // A list for each slot.
        std::vector<std::vector<Picture>> pictures;
    };

    struct Key {
        enum class Curve : uint8_t { Even, Sine, Step };
        float time;
        std::array<float, 4> values{};
        Curve curve = Curve::Even;
    };
    using Keys = std::vector<Key>;
    struct BoneMotion {
        int bone;
        Keys rotate, move, scale;
    };
    struct SlotMotion {
        int slot;
        // The only value is an attachment.
        Keys attachment;
        Keys color;
    };
    struct Event {
        double time;
        std::string name;
    };
    struct Animation {
        std::string name;
        double duration;
        std::vector<BoneMotion> bones;
        std::vector<SlotMotion> slots;
        std::vector<Event> events;
    };

    // Fails with an Error that names the file and what is wrong in it.
    SkeletonData(const Value& file, const SheetPlaces& sheet, const std::string& source);

    // The values at that moment; there is at least one key.
    static std::array<float, 4> valuesAt(const Keys& keys, double time);
    // The picture that a slot shows in a skin, or nothing.
    const Picture* find(const Skin& skin, int slot, int attachment) const;
    const Animation* findAnimation(std::string_view name) const;

    std::vector<Bone> bones;
    std::vector<Slot> slots;
    std::vector<Skin> skins;
    std::vector<Animation> animations;

private:
    int attachment(const std::string& name);
    Skin readSkin(std::string name, const Value& file, const SheetPlaces& sheet);
    Animation readAnimation(std::string name, const Value& file);

    std::string source;
    std::vector<std::string> attachments;
};

// The place of the entry of that name in a list, or -1.
template <class T>
int indexOf(const std::vector<T>& list, std::string_view name) {
    for (size_t i = 0; i < list.size(); i++)
        if (list[i].name == name) return static_cast<int>(i);
    return -1;
}
