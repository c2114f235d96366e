#pragma once

#include "game/dungeons/dungeon.h"
#include "game/stage/base_view.h"

#include <functional>
#include <map>
#include <random>
#include <vector>

// The game of flowers after a point's first victory: the small assistant throws petals and bubbles into the
// air. In every bubble is one thing to catch, or a bomb that takes the bubbles around it along.
class CopyBubble : public BaseView {
public:
    static constexpr const char* moduleName = "game.views.copy.CopyBubble";
    // `over` follows when it has ended, by itself or by the clock.
    CopyBubble(const CopyPoint& point, std::function<void()> over);
    static void play(const CopyPoint& point, std::function<void()> over);

private:
    struct Bubble {
        Node* node;
        // Type and key of what is in it; nothing for a bomb.
        Value award;
    };
    void greet();
    // What follows a gesture of the assistant.
    void goOn(const std::string& gesture);
    void throwFlowers();
    void say(const char* words);
    void showPop();
    Node* addFlying(std::shared_ptr<Node> thing, bool isPetal);
    void addBubble(const Value& award);
    void onPop(Node& node);
    void collect(const Bubble& bubble);
    void misZhaDan(Node& bomb);
    void finish();
    float between(float least, float most);

    const int point;
    const std::function<void()> over;
    const int bombs;
    std::vector<Value> prizes;
    std::vector<Bubble> popList;
    // How many of each thing, by "type:key".
    std::map<std::string, int> collected;
    class Skeleton* assistant;
    std::minstd_rand random{std::random_device{}()};
    // Caught, and flying to the bag.
    int onTheirWay = 0;
    bool isOver = false;
};
