#pragma once

#include "game/link/model.h"

#include <string>
#include <vector>

// A face that the player can wear, or will be able to.
struct HeadIcon {
    // What it takes, in words, and how far the player is.
    struct Condition {
        std::string text;
        int64_t reached = 0, needed = 0;
        bool isMet() const { return reached >= needed; }
    };

    // The id of its row in the table.
    int baseKey = 0;
    std::vector<Condition> conditions;
    // Whether the server speaks of conditions at all.
    bool hasConditions = false;
    bool isLocked() const;
    // The player wears it now.
    bool isInUse() const;
};

// The faces among which the player chooses his own.
class ModelHeadIcons : public Model {
public:
    // Raised when they have been told.
    static constexpr News HEAD_ICON_INFO_DATA_READY{"HEAD_ICON_INFO_DATA_READY"};
    // By rising id, as the server told them last.
    std::vector<HeadIcon> headIconInfo;
    // Asks for them: HEAD_ICON_INFO_DATA_READY.
    void getHeadIconInfo_REQ();
    // Wears one from now on: HEAD_ICON_USE_SUCCESS.
    void useHeadIcon_REQ(int baseKey, Done done = {});

private:
    void findOut() override;
};
