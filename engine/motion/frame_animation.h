#pragma once

#include "engine/draw/texture.h"
#include "engine/motion/moving_picture.h"
#include "engine/motion/skeleton_data.h"

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

// A frame animation as its file describes it:
//   {"size": [w, h],
//    "movements": {"hit": {"fps": 24, "frames": ["hit/00.png", "hit/01.png"], "events": {"12": "strike"}}}}
// With "scale": 2 its pictures are shown at twice their size: soft ones needn't be as fine as the screen.
struct FrameAnimationData {
    struct Picture {
        // On the sheet, and where it is shown.
        Rect from, to;
    };
    struct Movement {
        std::string name;
        double fps;
        std::vector<Picture> frames;
        // By frame number, counted from 0.
        std::vector<std::pair<int, std::string>> events;
    };

    // Fails with an Error that names the file and what is wrong in it.
    FrameAnimationData(const Value& file, const SheetPlaces& sheet, const std::string& source);

    Size size;
    std::vector<Movement> movements;
};

// An effect drawn frame by frame, centred on its position. Nothing shows before the first play().
//   add<FrameAnimation>("common/shouji_jiaxue")->playOnce("shouji_jiaxue");
class FrameAnimation : public MovingPicture {
public:
    // Shows res/animations/PATH/. A missing one shows nothing, is logged once, and ends as soon as it plays.
    explicit FrameAnimation(std::string_view path);

    // Plays a movement from its first frame, once or again and again.
    void play(std::string_view movement, bool loop = false);
    // Plays a movement once; then the effect is gone, before onEnd tells.
    void playOnce(std::string_view movement);
    // Stops at a frame, counted from 0, of the movement played last.
    void stopAt(int frame);
    // Stops where it is.
    void stop() { playing = false; }
    bool isPlaying() const { return playing; }
    int getFrame() const { return frame; }
    int getMovementCount() const { return data ? static_cast<int>(data->movements.size()) : 0; }

    // A movement that doesn't loop has ended; after play() its last frame stays.
    std::function<void()> onEnd;
    // A frame that its author marked is shown.
    std::function<void(const std::string& event)> onEvent;

protected:
    void advance(double seconds) override;
    void draw(Renderer& renderer) override;

private:
    void end();

    std::string path;
    std::shared_ptr<const FrameAnimationData> data;
    Frame sheet;
    const FrameAnimationData::Movement* movement = nullptr;
    bool playing = false, loop = false, leaves = false;
    // Since the frame was shown.
    double time = 0;
    int frame = 0;
};
