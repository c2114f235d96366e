/*
 * Reads frame animations into lists of sheet pictures and plays them on a node. play only chooses
 * a movement and sets the clock; advance then turns passed time into frame steps, raises events
 * and calls end, and draw shows whichever frame is current. The movement pointer leads into data,
 * which the node shares, so it stays good even when MotionFiles forgets the file.
 */
#include "engine/motion/frame_animation.h"

#include "engine/base/error.h"
#include "engine/draw/renderer.h"
#include "engine/engine.h"

#include <algorithm>

// Nobody sees more frames a second than that.
static constexpr double FASTEST = 1000;

FrameAnimationData::FrameAnimationData(const Value& file, const SheetPlaces& sheet,
                                       const std::string& source) {
    size = {static_cast<float>(file["size"][0].number()), static_cast<float>(file["size"][1].number())};
    const auto scale = static_cast<float>(file["scale"].number(1));
    for (auto& [name, entry] : file["movements"].fields()) {
        Movement movement{name.text(), entry["fps"].number(24), {}, {}};
        for (const Value& frame : entry["frames"].items()) {
            const SheetPicture drawn = sheet.at(frame.text());
            const Rect at = drawn.around();
            // The sheet gives places relative to the middle of the animation, so scale grows
            // pictures around that point. With a width of 200, a scale of 2 and an x of -30, the
            // picture starts at 100 - 60 = 40.
            movement.frames.push_back({drawn.inked,
                                       {size.width / 2 + at.x * scale, size.height / 2 + at.y * scale,
                                        at.width * scale, at.height * scale}});
        }
        for (auto& [at, event] : entry["events"].fields())
            movement.events.emplace_back(at.integer(), event.text());
        // advance divides by fps, and stopAt and draw rely on at least one frame, so neither is
        // checked again later.
        if (movement.frames.empty() || movement.fps <= 0 || movement.fps > FASTEST)
            throw Error(source + ": movement " + movement.name + " needs frames and a speed");
        movements.push_back(std::move(movement));
    }
}

FrameAnimation::FrameAnimation(std::string_view path) : path(path), data(engine().motions.frames(path)) {
    setAnchor(0.5f, 0.5f);
    if (!data) return;
    setSize(data->size);
    sheet = engine().pictures.find(MotionFiles::sheetOf(path));
}

void FrameAnimation::play(std::string_view wanted, bool again) {
    int found = data ? indexOf(data->movements, wanted) : -1;
    if (data && found < 0) reportMissing("animation " + path + " has no movement " + std::string(wanted));
    movement = found < 0 ? nullptr : &data->movements[found];
    loop = again;
    playing = true;
    leaves = false;
    // The first step of time leads to the first frame.
    frame = -1;
    // One whole frame is owed from the start, so even a step of 0 seconds shows frame 0. At 24
    // frames a second, a first step of 0.05 s makes about 0.092 s: two frames are taken off, frame
    // 1 shows and about 0.008 s remain.
    time = movement ? 1 / movement->fps : 0;
}

void FrameAnimation::playOnce(std::string_view wanted) {
    play(wanted);
    leaves = true;
}

void FrameAnimation::stopAt(int wanted) {
    playing = false;
    // A number out of range stops at the nearest frame: 99 of 10 frames gives 9.
    if (movement) frame = std::clamp(wanted, 0, static_cast<int>(movement->frames.size()) - 1);
}

void FrameAnimation::advance(double seconds) {
    if (!playing) return;
    // Whoever waits for the end must not wait for ever because a file is missing.
    if (!movement) return end();
    time += seconds;
    // A callback may stop this or play something else.
    while (playing && movement && time >= 1 / movement->fps) {
        time -= 1 / movement->fps;
        bool last = frame + 1 == static_cast<int>(movement->frames.size());
        // The last frame has had its full time by now. frame isn't changed, so the last picture
        // stays if the node does.
        if (last && !loop) return end();
        frame = last ? 0 : frame + 1;
        for (auto& [at, event] : movement->events)
            if (at == frame && onEvent) {
                // Copied, because the callback may put another function into onEvent while this
                // one runs.
                auto callback = onEvent;
                guarded("event of animation " + path, [&] { callback(event); });
                break;
            }
    }
}

void FrameAnimation::end() {
    // Before the callback, so that onEnd can call play again without having it undone here.
    playing = false;
    auto callback = onEnd;
    if (leaves) remove();
    if (callback) guarded("end of animation " + path, callback);
}

void FrameAnimation::draw(Renderer& renderer) {
    if (!movement || !sheet.texture) return;
    // frame is -1 between play and the first step of time; the first picture stands in until then.
    const auto& [from, to] = movement->frames[static_cast<size_t>(std::max(frame, 0))];
    drawRect(renderer, sheet.texture.get(), from, to, shownColor);
}
