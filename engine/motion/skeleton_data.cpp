/*
 * Turns a parsed skeleton file into lists whose entries refer to each other by index, and answers
 * lookups in them. The constructor reads bones, slots, skins and animations in that order, since
 * the later steps look up names in lists filled before; a bone or slot name that isn't there ends
 * in an Error. Slots, skins and animations share one growing list of attachment names, so equal
 * names get equal numbers wherever they turn up. Keys keep the file's order, and valuesAt works
 * out the values between them.
 */
#include "engine/motion/skeleton_data.h"

#include "engine/base/error.h"

#include <algorithm>
#include <cmath>
#include <numbers>

SheetPlaces::SheetPlaces(const Value& sheet, std::string source)
    : frames(sheet["frames"]), source(std::move(source)) {}

SheetPicture SheetPlaces::at(const std::string& picture) const {
    const Value frame = frames[picture];
    // A picture that the sheet lacks shows up here as a rect without four items, before a
    // SheetPicture is made of it.
    if (frame["rect"].size() != 4) throw Error(source + " has no picture " + picture);
    return SheetPicture(frame);
}

static float numberOf(const Value& record, const char* name, float otherwise) {
    return static_cast<float>(record[name].number(otherwise));
}

// Missing fields give the neutral pose. Scale falls back to 1, as 0 would shrink everything to a
// point.
static SkeletonData::Pose readPose(const Value& file) {
    return {{numberOf(file, "x", 0), numberOf(file, "y", 0)},
            numberOf(file, "rotation", 0),
            {numberOf(file, "scaleX", 1), numberOf(file, "scaleY", 1)}};
}

Transform SkeletonData::Pose::transform() const {
    // The sign is turned, so with y upwards a positive rotation goes clockwise: 90 gives cos 0 and
    // sin -1, and the x axis points to (0, -1).
    float angle = degreesToRadians(-rotation);
    float cos = std::cos(angle), sin = std::sin(angle);
    return {cos * scale.x, sin * scale.x, -sin * scale.y, cos * scale.y, at.x, at.y};
}

SkeletonData::SkeletonData(const Value& file, const SheetPlaces& sheet, const std::string& source)
    : source(source) {
    // Finds only what has been read so far. A bone is added after its parent was looked up, so a
    // parent's index is below its child's and no bone can be its own ancestor.
    auto need = [&](const auto& list, const Value& name, const char* what) {
        int index = indexOf(list, name.view());
        if (index < 0) throw Error(source + ": there is no " + what + " \"" + name.text() + "\" up to here");
        return index;
    };
    for (const Value& bone : file["bones"].items()) {
        int parent = bone.has("parent") ? need(bones, bone["parent"], "bone") : -1;
        bones.push_back({bone["name"].text(), parent, readPose(bone)});
    }
    for (const Value& slot : file["slots"].items()) {
        int shown = slot.has("attachment") ? attachment(slot["attachment"].text()) : -1;
        slots.push_back({slot["name"].text(), need(bones, slot["bone"], "bone"), shown});
    }
    for (auto& [name, skin] : file["skins"].fields()) skins.push_back(readSkin(name.text(), skin, sheet));
    for (auto& [name, animation] : file["animations"].fields())
        animations.push_back(readAnimation(name.text(), animation));
}

int SkeletonData::attachment(const std::string& name) {
    auto known = std::find(attachments.begin(), attachments.end(), name);
    // New names go to the end, so numbers handed out earlier stay valid: "open", "shut", "open"
    // give 0, 1, 0 in an empty list. The iterator is taken anew from insert, as the list may have
    // moved in memory.
    if (known == attachments.end()) known = attachments.insert(known, name);
    return static_cast<int>(known - attachments.begin());
}

SkeletonData::Skin SkeletonData::readSkin(std::string name, const Value& file, const SheetPlaces& sheet) {
    // There is a list for each slot, dressed or not, so that find can index by slot. The slots
    // must therefore be complete before the first skin is read.
    Skin skin{std::move(name), std::vector<std::vector<Picture>>(slots.size())};
    for (auto& [slotName, pictures] : file.fields()) {
        int slot = indexOf(slots, slotName.view());
        if (slot < 0) throw Error(source + ": skin " + skin.name + " dresses no slot " + slotName.text());
        for (auto& [attachmentName, picture] : pictures.fields()) {
            const SheetPicture drawn = sheet.at(picture["frame"].text());
            const Transform place = readPose(picture).transform();
            // It hangs by the middle of the whole picture.
            const Rect at = drawn.around();
            const float right = at.x + at.width, top = at.y + at.height;
            skin.pictures[slot].push_back(
                {attachment(attachmentName.text()),
                 drawn.inked,
                 {place({at.x, at.y}), place({right, at.y}), place({right, top}), place({at.x, top})}});
        }
    }
    return skin;
}

static SkeletonData::Keys readKeys(const Value& list) {
    using Curve = SkeletonData::Key::Curve;
    SkeletonData::Keys keys;
    for (const Value& item : list.items()) {
        SkeletonData::Key key{static_cast<float>(item[0].number())};
        // Item 0 is the time. At most four values are taken, and places beyond the key's last item
        // stay 0.
        for (size_t i = 1; i < item.size() && i <= key.values.size(); i++)
            key.values[i - 1] = static_cast<float>(item[static_cast<int>(i)].number());
        // The last item may be a plain value; then neither name matches and the curve stays Even.
        std::string curve = item[static_cast<int>(item.size()) - 1].text();
        if (curve == "sine") key.curve = Curve::Sine;
        if (curve == "step") key.curve = Curve::Step;
        keys.push_back(key);
    }
    return keys;
}

SkeletonData::Animation SkeletonData::readAnimation(std::string name, const Value& file) {
    Animation animation{std::move(name), file["duration"].number(), {}, {}, {}};
    auto need = [&](const auto& list, const Value& wanted) {
        int index = indexOf(list, wanted.view());
        if (index < 0) throw Error(source + ": " + animation.name + " moves no " + wanted.text());
        return index;
    };
    for (auto& [bone, keys] : file["bones"].fields())
        animation.bones.push_back(
            {need(bones, bone), readKeys(keys["rotate"]), readKeys(keys["move"]), readKeys(keys["scale"])});
    for (auto& [slot, keys] : file["slots"].fields()) {
        SlotMotion motion{need(slots, slot), {}, readKeys(keys["color"])};
        for (const Value& key : keys["attachment"].items()) {
            // Anything but a text hides the slot, as -1. The index travels as a float in
            // values[0]; Step keeps it whole, where blending 2 and 5 would give 3.5 halfway.
            int shown = key[1].isText() ? attachment(key[1].text()) : -1;
            motion.attachment.push_back(
                {static_cast<float>(key[0].number()), {static_cast<float>(shown)}, Key::Curve::Step});
        }
        animation.slots.push_back(std::move(motion));
    }
    for (const Value& event : file["events"].items())
        animation.events.push_back({event[0].number(), event[1].text()});
    return animation;
}

std::array<float, 4> SkeletonData::valuesAt(const Keys& keys, double time) {
    // Finds the first key later than `time` by halving, so the keys must be in order of time.
    auto next = std::upper_bound(keys.begin(), keys.end(), time,
                                 [](double moment, const Key& key) { return moment < key.time; });
    if (next == keys.begin()) return next->values;
    const Key& key = next[-1];
    if (next == keys.end() || key.curve == Key::Curve::Step) return key.values;
    // The divisor is above 0, as `time` lies before next and not before key; of two keys at one
    // moment the later counts. Values 0 and 3 at times 0 and 1 give 1.5 at 0.5.
    auto progress = static_cast<float>((time - key.time) / (next->time - key.time));
    if (key.curve == Key::Curve::Sine) progress = (1 - std::cos(progress * std::numbers::pi_v<float>)) / 2;
    std::array<float, 4> values;
    for (size_t i = 0; i < values.size(); i++)
        values[i] = key.values[i] + (next->values[i] - key.values[i]) * progress;
    return values;
}

const SkeletonData::Picture* SkeletonData::find(const Skin& skin, int slot, int attachment) const {
    // Numbers of attachments start at 0, so -1 matches no picture and gives nullptr.
    for (const Picture& picture : skin.pictures[slot])
        if (picture.attachment == attachment) return &picture;
    return nullptr;
}

const SkeletonData::Animation* SkeletonData::findAnimation(std::string_view name) const {
    int index = indexOf(animations, name);
    return index < 0 ? nullptr : &animations[index];
}
