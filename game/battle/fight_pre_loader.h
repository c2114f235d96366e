#pragma once

#include "game/battle/report.h"
#include "game/stage/texture_loader.h"

#include <functional>
#include <string>
#include <vector>

// Has everything in memory that a report shows before the first blow falls.
class FightPreLoader {
public:
    ~FightPreLoader() { releaseResource(); }

    // Calls back once when everything is there; what is missing counts as there.
    void loadRes(const FightReport& report, const std::string& map, std::function<void()> callback);
    void releaseResource();

private:
    // They stay in memory until the battle is over.
    std::vector<PreloadEntry> files;
    Lifetime life;
};

// What that is: each file once, the largest first.
std::vector<PreloadEntry> getPreloadData(const FightReport& report, const std::string& map);
