/*
 * Plays bone animations on numbered tracks and draws the result as textured quads. Time and looks
 * are kept apart: advance moves the tracks and collects what happened, while pose works out bones
 * and slots only when draw or getBonePosition needs them. The posed flag joins the two, so a
 * change to what plays has to clear it. Values go from the setup pose through the tracks in order
 * into bones and slots, then down the bone tree into placed.
 */
#include "engine/motion/skeleton.h"

#include "engine/base/error.h"
#include "engine/engine.h"

#include <cmath>

Skeleton::Skeleton(std::string_view name) : name(name), data(engine().motions.skeleton(name)) {
    if (!data) return;
    sheet = engine().pictures.find(MotionFiles::sheetOf(name));
    defaultSkin = indexOf(data->skins, "default");
    // Needed before setToSetupPose, which fills as many slots as there are.
    slots.resize(data->slots.size());
    placed.resize(data->bones.size());
    setToSetupPose();
}

// --- What plays

const SkeletonData::Animation* Skeleton::findAnimation(std::string_view wanted) const {
    auto* found = data ? data->findAnimation(wanted) : nullptr;
    if (data && !found) reportMissing("skeleton " + name + " has no animation " + std::string(wanted));
    return found;
}

// Makes the tracks up to that number: asking for track 2 first makes 0 and 1 too, with nothing on
// them. Growing may move the tracks, so a reference is good only until the next call with a higher
// number.
Skeleton::Track& Skeleton::getTrack(int track) {
    if (static_cast<size_t>(track) >= tracks.size()) tracks.resize(track + 1);
    return tracks[track];
}

void Skeleton::play(std::string_view animation, bool loop, int track) {
    auto* found = findAnimation(animation);
    if (!found) return;
    // Replaces the whole track, so whatever was queued on it is dropped. An unknown name has
    // returned above and leaves the track as it was.
    getTrack(track) = {{found, loop}, {}};
    posed = false;
}

void Skeleton::queue(std::string_view animation, bool loop, int track) {
    auto* found = findAnimation(animation);
    if (!found) return;
    Track& after = getTrack(track);
    if (!after.current.animation) return play(animation, loop, track);
    // Waits for the end of what plays now. Behind a looping animation it takes over at the end of
    // the current round.
    after.next.push_back({found, loop});
}

void Skeleton::clearTrack(int track) {
    if (static_cast<size_t>(track) < tracks.size()) tracks[track] = {};
}

std::string_view Skeleton::getAnimation(int track) const {
    if (static_cast<size_t>(track) >= tracks.size() || !tracks[track].current.animation) return {};
    return tracks[track].current.animation->name;
}

// --- Time

void Skeleton::advance(double seconds) {
    if (!data) return;
    // All tracks are moved before any callback runs, since a callback that calls play may make
    // tracks grow while this loop walks over them.
    for (Track& track : tracks)
        if (track.current.animation) advance(track, seconds);

    // A callback may play something else, or remove this node, which then lives until all have returned.
    for (size_t i = 0; i < happened.size(); i++) {
        auto [what, completed] = happened[i];
        auto callback = completed ? onComplete : onEvent;
        if (callback) guarded("animation of " + name, [&] { callback(*what); });
    }
    happened.clear();
}

// Takes one step on one track and notes its events and its completion in happened. With a duration
// of 2 and a time of 1.9, a step of 0.3 notes the events up to 2, then the completion, and carries
// 0.2 over into the next animation or the next round.
void Skeleton::advance(Track& track, double seconds) {
    Play& now = track.current;
    double from = now.time, duration = now.animation->duration;
    now.time += seconds;
    // An ended animation holds its last pose, so there is nothing to work out anew.
    if (!now.ended) posed = false;

    if (now.time < duration) return noteEvents(now, from, now.time);
    // Once ended, the time stands at the duration and each later step comes by here again; without
    // this check the completion would be told every frame.
    if (!now.ended) {
        noteEvents(now, from, duration);
        happened.push_back({&now.animation->name, true});
    }
    double left = now.time - duration;
    // Asked before loop, so a queued animation goes ahead of another round.
    if (!track.next.empty()) {
        Play next = track.next.front();
        track.next.erase(track.next.begin());
        now = next;
        now.time = left;
        posed = false;
        noteEvents(now, 0, left);
    } else if (now.loop && duration > 0) {
        // The remainder keeps the time below the duration after a long step too: 2.5 left over
        // with a duration of 1 gives 0.5. An animation without length can't be divided so and is
        // held below instead.
        now.time = std::fmod(left, duration);
        noteEvents(now, 0, now.time);
    } else {
        now.time = duration;
        now.ended = true;
    }
}

// Those at the very start belong to the first step.
void Skeleton::noteEvents(const Play& play, double from, double to) {
    for (auto& event : play.animation->events)
        if ((event.time > from || (from == 0 && event.time == 0)) && event.time <= to)
            happened.push_back({&event.name, false});
}

// --- Looks

void Skeleton::setSkin(std::string_view wanted) {
    if (!data) return;
    int found = indexOf(data->skins, wanted);
    if (found < 0) return reportMissing("skeleton " + name + " has no skin " + std::string(wanted));
    skin = found;
}

void Skeleton::dressSlot(std::string_view slot, std::string_view from) {
    if (!data) return;
    int place = indexOf(data->slots, slot), found = indexOf(data->skins, from);
    if (place < 0 || found < 0)
        return reportMissing("skeleton " + name + " can't dress " + std::string(slot) + " from " +
                             std::string(from));
    // Only this slot changes its skin. pose keeps the choice when it resets the slot;
    // setToSetupPose takes it back.
    slots[place].skin = found;
}

void Skeleton::setToSetupPose() {
    if (!data) return;
    bones.clear();
    for (auto& bone : data->bones) bones.push_back(bone.pose);
    // -1 means that the slot has no skin of its own. The skin chosen for the whole skeleton stays.
    for (size_t i = 0; i < slots.size(); i++) slots[i] = {data->slots[i].attachment, {}, -1};
    posed = false;
}

Vec2 Skeleton::getBonePosition(std::string_view bone) {
    int found = data ? indexOf(data->bones, bone) : -1;
    if (found < 0) return {};
    // The position is in the skeleton's own space, without the node's place on the stage, and fits
    // the current time even if nothing has been drawn yet.
    pose();
    return {placed[found].tx, placed[found].ty};
}

// Without anything playing the last pose stays.
void Skeleton::pose() {
    if (posed || !data) return;
    posed = true;
    bool plays = false;
    for (const Track& track : tracks) plays |= track.current.animation != nullptr;
    if (plays) {
        // Starts from the setup pose each time, so that nothing is left over from an animation
        // that no longer plays.
        for (size_t i = 0; i < bones.size(); i++) bones[i] = data->bones[i].pose;
        for (size_t i = 0; i < slots.size(); i++) slots[i] = {data->slots[i].attachment, {}, slots[i].skin};
        for (const Track& track : tracks)
            if (track.current.animation) apply(track.current);
    }
    for (size_t i = 0; i < bones.size(); i++) {
        int parent = data->bones[i].parent;
        // A parent has to stand before its children in the data, as its place must already be
        // worked out for this pose when they use it.
        placed[i] = parent < 0 ? bones[i].transform() : placed[parent] * bones[i].transform();
    }
}

// Lays one animation over the pose so far. Values are taken against the setup pose, not against
// what lower tracks made: with a setup rotation of 10, track 0 adding 20 and track 1 adding 5, the
// bone ends at 15. What an animation has no keys for stays as the lower tracks left it.
void Skeleton::apply(const Play& play) {
    for (auto& motion : play.animation->bones) {
        const SkeletonData::Pose& setup = data->bones[motion.bone].pose;
        SkeletonData::Pose& bone = bones[motion.bone];
        if (!motion.rotate.empty())
            bone.rotation = setup.rotation + SkeletonData::valuesAt(motion.rotate, play.time)[0];
        if (!motion.move.empty()) {
            auto by = SkeletonData::valuesAt(motion.move, play.time);
            bone.at = setup.at + Vec2{by[0], by[1]};
        }
        if (!motion.scale.empty()) {
            auto by = SkeletonData::valuesAt(motion.scale, play.time);
            // Scale is a factor where rotation and position are added: a setup scale of 2 with a
            // key of 0.5 gives 1.
            bone.scale = {setup.scale.x * by[0], setup.scale.y * by[1]};
        }
    }
    for (auto& motion : play.animation->slots) {
        ShownSlot& slot = slots[motion.slot];
        if (!motion.attachment.empty())
            slot.attachment = static_cast<int>(SkeletonData::valuesAt(motion.attachment, play.time)[0]);
        if (!motion.color.empty()) {
            auto color = SkeletonData::valuesAt(motion.color, play.time);
            // Blended colours fall between whole numbers and are rounded, so 254.6 becomes 255
            // where a plain cast would give 254.
            auto part = [&](int i) { return static_cast<uint8_t>(std::lround(color[i])); };
            slot.color = {part(0), part(1), part(2), part(3)};
        }
    }
}

// Looks in the slot's own skin first, then in the skeleton's, then in "default", so a skin needs
// to hold only the pictures in which it differs. Null when the slot shows nothing or no skin has
// the picture.
const SkeletonData::Picture* Skeleton::pictureOf(size_t slot) const {
    if (slots[slot].attachment < 0) return nullptr;
    for (int from : {slots[slot].skin, skin, defaultSkin}) {
        if (from < 0) continue;
        auto* found = data->find(data->skins[from], static_cast<int>(slot), slots[slot].attachment);
        if (found) return found;
    }
    return nullptr;
}

void Skeleton::draw(Renderer& renderer) {
    if (!data || !sheet.texture) return;
    pose();
    Size whole = sheet.texture->getSize();
    // Light adds up, whatever shines through.
    const bool isJoined = shownColor.a < 255 && blend == Blend::Normal;
    // A half-transparent figure drawn piece by piece would show its body through its arm. So at an
    // alpha of 128 the pieces are coloured with 255, and the 128 goes to joined once for the whole
    // figure. Other blends keep the alpha in every corner.
    const Color ownColor = isJoined ? shownColor.withAlpha(255) : shownColor;
    corners.clear();
    for (size_t i = 0; i < slots.size(); i++) {
        const SkeletonData::Picture* picture = pictureOf(i);
        Color tint = slots[i].color;
        if (!picture || tint.a == 0) continue;
        // Read from the right: the bone places the picture within the skeleton, then
        // shownTransform places the skeleton.
        Transform place = shownTransform * placed[data->slots[i].bone];
        const Color color = ownColor * tint;
        const Rect& rect = picture->rect;
        // Texture coordinates are shares of the sheet: a picture at x 256 on a sheet 1024 wide
        // begins at 0.25.
        float left = rect.x / whole.width, right = (rect.x + rect.width) / whole.width;
        float top = rect.y / whole.height, bottom = (rect.y + rect.height) / whole.height;
        // Bottom left, bottom right, top right, top left: the picture's corners have to come in
        // the same order, or it is shown turned or mirrored.
        const float u[] = {left, right, right, left}, v[] = {bottom, bottom, top, top};
        for (int corner = 0; corner < 4; corner++) {
            Vec2 at = place(picture->corners[corner]);
            corners.push_back({at.x, at.y, u[corner], v[corner], color});
        }
    }
    if (corners.empty()) return;
    if (isJoined)
        renderer.joined(*sheet.texture, corners, shownColor.a, effect.get());
    else
        renderer.quads(sheet.texture.get(), corners, blend, effect.get());
}
