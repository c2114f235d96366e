#pragma once

#include "engine/draw/renderer.h"
#include "engine/motion/moving_picture.h"
#include "engine/motion/skeleton_data.h"

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

// A figure of pictures on bones, which plays named animations. It stands with the point between its feet on
// its position.
//   auto* girl = add<Skeleton>("harem_lumei");
//   girl->setSkin("skin_zhengchang");
//   girl->play("anim_1", true);
class Skeleton : public MovingPicture {
public:
    // Shows res/animations/NAME/. A missing one shows nothing and is logged once.
    explicit Skeleton(std::string_view name);

    // Plays an animation from its start; what that track played or had queued is over. A higher track wins
    // where both move the same bone.
    void play(std::string_view animation, bool loop, int track = 0);
    // Plays it when what the track plays now has come to its end, a looping one at the end of its round.
    void queue(std::string_view animation, bool loop, int track = 0);
    // Nothing plays there any more; the figure keeps its pose.
    void clearTrack(int track = 0);
    void clearTracks() { tracks.clear(); }
    // The animation a track plays or has ended with, or "".
    std::string_view getAnimation(int track = 0) const;

    // Changes the clothes; what the skin lacks comes from the one called "default". An unknown skin changes
    // nothing.
    void setSkin(std::string_view skin);
    // Takes one slot's pictures from another skin, until the next set-up pose.
    void dressSlot(std::string_view slot, std::string_view skin);
    // Every bone and slot as the figure was drawn. The skin stays, and so does what is playing.
    void setToSetupPose();

    // Where a bone is now, in the node's own space; (0, 0) when there is no such bone.
    Vec2 getBonePosition(std::string_view bone);

    // An animation has come to its end; a looping one says so after each round.
    std::function<void(const std::string& animation)> onComplete;
    // An animation has reached a moment that its author marked.
    std::function<void(const std::string& event)> onEvent;

protected:
    void advance(double seconds) override;
    void draw(Renderer& renderer) override;

private:
    struct Play {
        const SkeletonData::Animation* animation = nullptr;
        bool loop = false;
        double time = 0;
        bool ended = false;
    };
    struct Track {
        Play current;
        std::vector<Play> next;
    };
    struct ShownSlot {
        int attachment;
        Color color;
        // The skin it is dressed from before all others, or -1.
        int skin = -1;
    };

    const SkeletonData::Animation* findAnimation(std::string_view name) const;
    Track& getTrack(int track);
    void advance(Track& track, double seconds);
    void noteEvents(const Play& play, double from, double to);
    void pose();
    void apply(const Play& play);
    const SkeletonData::Picture* pictureOf(size_t slot) const;

    std::string name;
    std::shared_ptr<const SkeletonData> data;
    Frame sheet;
    int skin = -1, defaultSkin = -1;
    std::vector<Track> tracks;

    // The pose of the moment: it is worked out when somebody looks.
    bool posed = false;
    std::vector<SkeletonData::Pose> bones;
    std::vector<Transform> placed;
    std::vector<ShownSlot> slots;
    std::vector<Vertex> corners;

    // What happened while time passed, told when all tracks have moved.
    struct Happened {
        const std::string* what;
        bool completed;
    };
    std::vector<Happened> happened;
};
