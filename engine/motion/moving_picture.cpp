/*
 * Gives a moving picture a clock of its own, apart from the node's actions, and hands it to the
 * stage. Each tick passes the elapsed time, times timeScale, to the subclass's advance.
 */
#include "engine/motion/moving_picture.h"

#include "engine/engine.h"

void MovingPicture::onEnter() {
    Node::onEnter();
    // A node that enters again keeps its clock; a second one would make it move at double speed.
    if (clock) return;

    class Tick : public Motion {
    public:
        explicit Tick(MovingPicture& picture) : picture(picture) {}
        void start(Node&) override {}
        double advance(Node&, double seconds) override {
            picture.advance(seconds * picture.timeScale);
            return -1;
        }

    private:
        MovingPicture& picture;
    };
    clock = std::make_shared<RunningActions>(*this);
    clock->add(std::make_unique<Tick>(*this));
    engine().stage.animate(clock);
}
