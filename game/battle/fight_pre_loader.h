#pragma once

#include "game/battle/report.h"
#include "game/stage/texture_loader.h"

#include <string>
#include <vector>

// Has everything in memory that a report shows before the first blow falls.
class FightPreLoader {
public:
    ~FightPreLoader() { releaseResource(); }

    // Loads in the background. What is missing counts as there.
    void loadRes(const FightReport& report, const std::string& map);
    bool isReady() const { return ready; }
    void releaseResource();

private:
    // They stay in memory until the battle is over.
    std::vector<PreloadEntry> files;
    bool ready = false;
    Lifetime life;
};

// What that is: each file once, the largest first.
std::vector<PreloadEntry> getPreloadData(const FightReport& report, const std::string& map);
