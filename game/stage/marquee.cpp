#include "game/stage/marquee.h"

#include "engine/engine.h"
#include "engine/scene/label.h"
#include "engine/scene/sprite.h"
#include "game/session/config.h"

#include <algorithm>

// How high it stands on the design screen.
static constexpr float HEIGHT = 555;
static constexpr float LEAST_WIDTH = 590, ENDS = 16, BACKING_HEIGHT = 40;
static constexpr double WANDERS = 8, RESTS = 6;
static constexpr TextStyle LETTERS{.size = 24, .outline = {12, 10, 16, 255}, .outlineWidth = 1};

Marquee::Marquee() {
    setName(NAME);
    Size screen = engine().stage.getSize();
    // A tall screen has bands above and below what the game shows.
    setPosition(screen.width / 2, HEIGHT + (screen.height - CONFIG_SCREEN_ORIGINAL_HEIGHT) / 2);
    if (Frame frame = engine().pictures.find("#common/buzhen-tu-dikuang1.png"); frame.texture)
        backing = add<Sprite>(frame);
}

void Marquee::show(const std::string& msg, Color color) {
    waiting.push_back({msg, color});
    if (!busy) showNext();
}

void Marquee::showNext() {
    busy = !waiting.empty();
    if (!busy) return remove();
    Notice notice = waiting.front();
    waiting.pop_front();

    auto* label = add<Label>(notice.msg, LETTERS);
    label->setColor(notice.color);
    label->setOpacity(notice.color.a);
    label->setAnchor(0, 0.5f);
    Size size = label->getSize();
    if (backing) backing->setSize({std::max(LEAST_WIDTH, size.width + ENDS), BACKING_HEIGHT});
    if (Frame frame = engine().pictures.find("#common/zhujiemian_icon_laba.png"); frame.texture) {
        auto* speaker = label->add<Sprite>(frame);
        speaker->setAnchor(1, 0.5f);
        speaker->setPosition(-2, size.height / 2);
    }
    // It begins in the middle and wanders left until it stands centred, or until its end has come into sight.
    const float half = engine().stage.getSize().width / 2,
                way = std::max(size.width / 2, size.width + ENDS - half);
    label->run(sequence(moveTo(WANDERS * std::max(1.f, way / half), {-way, 0}), delay(RESTS),
                        call([this] { showNext(); }), removeSelf()));
}
