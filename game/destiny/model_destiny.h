#pragma once

#include "engine/base/geometry.h"
#include "game/data/properties.h"
#include "game/link/model.h"

#include <string>
#include <vector>

// A star as the tables describe it. Stars are lit in the order of their numbers, whatever destiny they belong
// to.
struct DestinyStar {
    int id = 0, destiny = 0;
    // Strengthens all partners ("1:36#3:8"), or brings awards.
    enum Type { Attributes = 1, Award } fateType = Attributes;
    std::string something;
    // The item that lights it, and how many.
    int costItem = 0, costCount = 0;
    // Its middle, from the page's lower left corner.
    Vec2 location;
    std::string rewardTips;
    // The tip can always be seen, or only under the finger.
    bool hasLastingTip = false;
    // Shows the head of the partner whom the award is for, until it is lit.
    bool showsHead = false;
};

// A page of the star map.
struct Destiny {
    int id = 0;
    std::string iconPath, avatar;
    std::vector<DestinyStar> stars;
};

// The stars that the player lights one after the other. How far he is, is a value of his role:
// "skyfateIndex".
class ModelDestiny : public Model {
public:
    // Raised when a star has been lit, with its number, and when the way to the map is to look anew.
    static constexpr News DESTINY_LIGHT_STAR{"DESTINY_LIGHT_STAR"};
    static constexpr News DESTINY_ENTERRED_UPDATE{"DESTINY_ENTERRED_UPDATE"};

    ModelDestiny();

    const std::vector<Destiny>& getCatchDestinyList() const { return destinies; }

    // The last star that is lit, or 0, and the next one; nullptr when all are.
    int getSkyfateIndex() const;
    const DestinyStar* getNextLightingDic75() const;
    // The destiny where the player goes on, or the last one.
    int getNextLightingBaseIdIndex() const;

    // What all lit stars give every partner, in the order in which it came.
    std::vector<Property> getDestinyAddtion() const;

    // The next star can be lit now.
    bool isPromptRedPoint() const;
    void updateRed() const;

    // Lights the next star. `done` follows in any case.
    void strongSkyfate_RQE(std::function<void()> done = {});
    // Its answer, also one that comes when nobody waits for it any more.
    void takeLit(const Value& answer);
    void noticeEnterButton() { raise(DESTINY_ENTERRED_UPDATE); }

private:
    void findOut() override;

    const std::vector<Destiny> destinies;
};
