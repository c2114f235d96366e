#pragma once

#include "game/common/price.h"
#include "game/link/model.h"

#include <set>
#include <vector>

// One of the three offerings of a day: what it costs, and what it adds.
struct Rite {
    int id = 0;
    Price price;
    int progress = 0, exps = 0, contribution = 0;
};

// A chest that opens for every member when all have offered enough.
struct SacrificeBox {
    int id = 0;
    double threshold = 0;
};

// What the sect's members offer every day, and the chests that it opens.
class ModelSacrifice : public Model {
public:
    ModelSacrifice();
    // Raised when more has been offered, and when a chest was opened.
    static constexpr News GUILD_SCRIFICE_SUCCESS{"GUILD_SCRIFICE_SUCCESS"},
        GUILD_SCRIFICEBOX_BACK{"GUILD_SCRIFICEBOX_BACK"};
    static constexpr std::initializer_list<News> CHANGES = {GUILD_SCRIFICE_SUCCESS, GUILD_SCRIFICEBOX_BACK};

    // As the tables have them, in their order.
    const std::vector<Rite>& getRites() const { return rites; }
    const std::vector<SacrificeBox>& getBoxes() const { return boxes; }

    // How much has been offered, and by how many.
    double getProgress() const { return progress; }
    int getCount() const { return count; }
    // How full the bar below the chests is: each has an equal part of it, in percent.
    double getPercent() const;
    // What the player has offered today; 0 is nothing.
    int getTodaysRite() const;
    bool checkScrifice() const { return getTodaysRite() != 0; }

    bool isReached(const SacrificeBox& box) const { return progress >= box.threshold; }
    bool isClaimed(const SacrificeBox& box) const { return claimed.contains(box.id); }
    // A chest shines as soon as more has been offered than it takes.
    bool shines(const SacrificeBox& box) const { return progress > box.threshold && !isClaimed(box); }
    bool checkScrificRed() const;

    // GUILD_SCRIFICE_SUCCESS follows both.
    void reqScrificeData();
    void reqDoScrificeData(const Rite& rite, Done done = {});
    // GUILD_SCRIFICEBOX_BACK follows. What it holds comes by push.
    void reqScrificeBoxData(const SacrificeBox& box, Done done = {});

private:
    void catchUp() override { reqScrificeData(); }

    const std::vector<Rite> rites;
    const std::vector<SacrificeBox> boxes;
    double progress = 0;
    int count = 0;
    // The player's last offering, and when that was, in milliseconds.
    int lastRite = 0;
    double lastTime = 0;
    std::set<int> claimed;
};
