#pragma once

#include "engine/scene/sprite.h"
#include "engine/widgets/text.h"

#include <functional>
#include <memory>
#include <string>
#include <vector>

// One of three clouds, as large as that.
std::shared_ptr<Sprite> makeCloud(int number, float size = 1);

// Behind the clouds, and wherever there is no country to be seen yet.
inline constexpr Color SKY{0xdc, 0xe8, 0xf8};

// Clouds that lie over the end of a map, one above the other, and drift a little.
class CloudBank : public Node {
public:
    static constexpr float WIDTH = 270;
    CloudBank();
    // The name of what lies behind them shines through; without one the country ends there, in mist.
    void announce(const std::string& name);

private:
    Text* next;
    Node* mist;
};

// Clouds that close over the screen and open again.
class CloudCurtain : public Node {
public:
    explicit CloudCurtain(Size screen, bool isClosed = false);
    void close(std::function<void()> closed);
    void open();

private:
    void move(bool isClosing, std::function<void()> done);

    struct Cloud {
        Node* node;
        Vec2 closed, open;
    };
    Node* sky;
    std::vector<Cloud> clouds;
};
