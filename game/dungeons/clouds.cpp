/*
 * Builds the drifting clouds at the end of a map, and the curtain of clouds that covers a whole
 * screen. Both take their sprites from makeCloud() and place them by index, with nothing left to
 * chance. Each cloud of the curtain is given a closed and an open place once; close() and open()
 * then go through move(), which sends the clouds there and runs a callback at the end. An open
 * curtain is invisible.
 */
#include "game/dungeons/clouds.h"

#include "engine/base/utf8.h"
#include "engine/scene/color_layer.h"

#include <string>
#include <utility>

std::shared_ptr<Sprite> makeCloud(int number, float size) {
    auto cloud = std::make_shared<Sprite>("#dungeon/cloud" + std::to_string(number % 3 + 1) + ".png");
    // Its picture is half as large.
    cloud->setScale(2 * size);
    return cloud;
}

CloudBank::CloudBank() {
    constexpr int ROWS = 8;
    mist = add<Node>();
    for (int i = 0; i < ROWS * 2; i++) {
        Node* veil = mist->add<Sprite>("#dungeon/mist.png");
        veil->setPosition(i % 2 ? 110.f : 180.f, static_cast<float>(i) * 50);
        veil->setScale(2.6f);
    }
    for (int i = 0; i < ROWS * 2; i++) {
        // The second layer lies further out and closes the gaps.
        const bool isOuter = i >= ROWS;
        Node* cloud = addChild(makeCloud(i, isOuter ? 1.25f : 1));
        const auto row = static_cast<float>(i % ROWS);
        cloud->setPosition((isOuter ? 360.f : 190.f) + (i % 2 ? 36.f : 0), 20 + row * 98);
        cloud->setOpacity(isOuter ? 255 : 235);
        // Neighbours take 3.2, 4.2 or 5.2 seconds one way, so they don't drift in step. The way
        // back is the exact opposite, so no cloud wanders off.
        const double time = 3.2 + i % 3;
        cloud->run(forever(sequence(eased(ease::sineInOut(), moveBy(time, {-22, 4})),
                                    eased(ease::sineInOut(), moveBy(time, {22, -4})))));
    }
    TextStyle style = Text::PLAIN;
    style.size = 36;
    style.outlineWidth = 0;
    next = add<Text>("", style);
    next->setPosition(92, 420);
    next->setColor({0x2c, 0x4a, 0x60});
    next->run(forever(sequence(fadeTo(1.6, 170), fadeTo(1.6, 255))));
}

// One character below the other, as on a scroll.
void CloudBank::announce(const std::string& name) {
    mist->setVisible(name.empty());
    std::string column;
    for (size_t at = 0; at < name.size();) {
        // The old place stays in from while at goes on to the next character, so a character of
        // several bytes isn't cut apart.
        const size_t from = std::exchange(at, nextCharacter(name, at));
        column += (column.empty() ? "" : "\n") + name.substr(from, at - from);
    }
    next->setText(column);
}

// They come from both sides, in rows.
CloudCurtain::CloudCurtain(Size screen, bool isClosed) {
    constexpr float STEP_X = 230, STEP_Y = 130;
    sky = add<ColorLayer>(SKY, screen);
    sky->setOpacity(isClosed ? 255 : 0);
    // Nobody taps what he can't see.
    sky->listenToTouches({});
    // A screen of 1280 by 720 gets 5 + 2 columns and 5 + 2 rows. Even rows start at x 0, odd ones
    // at -115, and the lowest lies at y -60.
    const int columns = static_cast<int>(screen.width / STEP_X) + 2,
              rows = static_cast<int>(screen.height / STEP_Y) + 2;
    for (int row = 0; row < rows; row++)
        for (int column = 0; column < columns; column++) {
            const Vec2 closed{(static_cast<float>(column) + (row % 2 ? 0.f : 0.5f)) * STEP_X - STEP_X / 2,
                              screen.height - static_cast<float>(row) * STEP_Y};
            // Each leaves by its nearer side. Half a screen and 300 more takes even one from the
            // middle out of sight.
            const float aside = closed.x < screen.width / 2 ? -1 : 1;
            Node* cloud = addChild(makeCloud(row + column, 1.1f));
            clouds.push_back({cloud, closed, closed + Vec2{aside * (screen.width / 2 + 300), 0}});
            cloud->setPosition(isClosed ? closed : clouds.back().open);
        }
    setVisible(isClosed);
}

void CloudCurtain::close(std::function<void()> closed) {
    setVisible(true);
    move(true, std::move(closed));
}

void CloudCurtain::open() {
    move(false, [this] { setVisible(false); });
}

void CloudCurtain::move(bool isClosing, std::function<void()> done) {
    constexpr double SECONDS = 0.5;
    for (const Cloud& cloud : clouds) {
        cloud.node->stopActions();
        cloud.node->run(eased(isClosing ? ease::sineOut() : ease::sineIn(),
                              moveTo(SECONDS, isClosing ? cloud.closed : cloud.open)));
    }
    sky->stopActions();
    sky->run(fadeTo(SECONDS * 0.6, isClosing ? 255 : 0));
    // Drops the callback of a move still under way. Otherwise an open() cut short by close() would
    // hide the curtain that has just closed.
    stopActions();
    run(sequence(delay(SECONDS), call(std::move(done))));
}
