#pragma once

#include "engine/base/value.h"

#include <optional>
#include <string>
#include <vector>

// Where somebody stands on the stage.
constexpr int PLACE_LEFT = 0, PLACE_MIDDLE = 1, PLACE_RIGHT = 2;

// A story is told by groups of lines. A line that leads nowhere ends the story behind its group.
struct StoryLine {
    explicit StoryLine(const Value& row);

    int id = 0, group = 0, seq = 0;
    std::string content;
    // The same behind the name of the character who says it.
    std::string contentWithName() const;
    // In which way it is told: see the boxes of StoryView.
    int box = 0;
    // Who says it: a character, nobody for the narrator, or the player himself when it is left open.
    static constexpr int NARRATOR = 0;
    std::optional<int> speaker;
    int place = PLACE_LEFT;
    int scene = 0;

    // What leads on from it: to another group, or out of the story (0) or a call (2).
    static constexpr int ENDS_STORY = 0, ENDS_CALL = 2;
    std::optional<int> sign;
    // Each a text, the group that it leads to, a number that nobody reads, and a picture if it has one.
    std::vector<std::vector<std::string>> choices;

    // What happens on the stage.
    struct Entry {
        int character = 0, place = PLACE_LEFT, entrance = 0;
    };
    std::vector<Entry> entries;
    std::vector<int> leaving;
    std::optional<int> zoom, shake;
    int mood = 0;
    std::string face, sound;
    // With whom, which of the actions, and where the other one stands.
    struct Action {
        int character = 0, effect = 0;
        std::optional<int> place;
    };
    std::optional<Action> action;
    // By how far the speaker moves, or to whom; back to his place when that is himself.
    std::vector<int> move;

    // What happens behind the line, or, from 100 on, before it.
    static constexpr int FIGHT = 0, CURE = 4;
    std::optional<int> event;
    std::string eventParam;

    // Which heroine it brings nearer, as whom she stands on the stage, by how much, and what is said about
    // it.
    struct Intimacy {
        int heroine = 0, character = 0, change = 0;
        std::string caption;
    };
    std::optional<Intimacy> intimacy;
};

// The lines of a group in their order.
std::vector<StoryLine> storyLines(int group);
// Who somebody is: his row of the story's characters.
std::string storyName(int character);
