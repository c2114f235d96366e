/*
 * Keeps how far the sect's offerings have come, what the player offered last and which chests he
 * has opened. Rites and chests are read from the tables once; the answer to "23.17" replaces the
 * changing part, while an offering or an opened chest adjusts it at once. It follows ModelGuild,
 * clearing itself on GONE and asking anew on GREW.
 */
#include "game/sect/sacrifice/model_sacrifice.h"

#include "game/account/model_user.h"
#include "game/data/table_meta_helper.h"
#include "game/sect/model_guild.h"
#include "game/text/texts.h"
#include "game/text/time_util.h"

#include <algorithm>

// --- The tables

static std::vector<Rite> readRites() {
    // Each has a panel of its own.
    constexpr int COUNT = 3;
    std::vector<Rite> rites;
    for (int id = 1; id <= COUNT; id++) {
        // The order of the gains matters: the first is the sect's experience, the second the
        // player's contribution, each with its amount at index 2.
        const Value row = TableMetaHelper::getRow(DIC_GUILDSCREICE, id), gains = awardSplit(row["something"]);
        rites.push_back({.id = id,
                         .price = Price::of(row["depletes"]),
                         .progress = row["scaleValue"].integer(),
                         .exps = gains[0][2].integer(),
                         .contribution = gains[1][2].integer()});
    }
    return rites;
}

// The table holds other thresholds as well.
static std::vector<SacrificeBox> readBoxes() {
    constexpr int OTHERS = 200;
    std::vector<SacrificeBox> boxes;
    for (const Value& row : TableMetaHelper::getDataInArray(DIC_GUILDBOX).items())
        if (row["someType"].integer() < OTHERS && !row["something"].text().empty())
            boxes.push_back({row["id"].integer(), row["someValue"].number()});
    // getPercent walks the chests in this order, so their thresholds have to rise with their ids.
    std::ranges::sort(boxes, {}, &SacrificeBox::id);
    return boxes;
}

ModelSacrifice::ModelSacrifice() : rites(readRites()), boxes(readBoxes()) {
    listen(home.get<ModelGuild>(), ModelGuild::GONE, [this] {
        progress = lastTime = 0;
        count = lastRite = 0;
        claimed.clear();
    });
    listen(home.get<ModelGuild>(), ModelGuild::GREW, [this] { reqScrificeData(); });
}

// --- How far the sect is

double ModelSacrifice::getPercent() const {
    // Each chest takes an equal part of the bar, however far apart the thresholds are. With 5
    // chests and first thresholds of 20 and 50, a progress of 35 gives 20 for the first and half
    // of the next 20, so 30. Reaching a threshold exactly fills its part.
    const double part = 100.0 / static_cast<double>(boxes.size());
    double begin = 0, percent = 0;
    for (const SacrificeBox& box : boxes) {
        if (progress < box.threshold) return percent + part * (progress - begin) / (box.threshold - begin);
        begin = box.threshold;
        percent += part;
    }
    return 100;
}

int ModelSacrifice::getTodaysRite() const {
    const bool isToday = lastTime > TimeUtil::getSecTime(0, home.get<ModelUser>().getServerTime());
    // Rites are numbered from 1, so 0 can stand for none.
    return isToday ? lastRite : 0;
}

bool ModelSacrifice::checkScrificRed() const {
    return std::ranges::any_of(boxes, [this](const SacrificeBox& box) { return shines(box); });
}

// --- Requests

void ModelSacrifice::reqScrificeData() {
    send("23.17", {}, [this](const Value& answer) {
        if (!succeeded(answer)) return;
        progress = answer["scaleValue"].number(progress);
        count = answer["totalCount"].integer(count);
        lastRite = answer["prayKey"].integer(lastRite);
        lastTime = answer["prayTime"].number(lastTime);
        // The answer names all opened chests, so the old set is dropped first: "1:3" leaves just 1
        // and 3.
        claimed.clear();
        for (const Value& id : splitText(answer["prayString"], ':').items()) claimed.insert(id.integer());
        raise(GUILD_SCRIFICE_SUCCESS);
    });
}

void ModelSacrifice::reqDoScrificeData(const Rite& rite, Done done) {
    ask(
        "23.11", Record{{"prayKey", rite.id}},
        [this, id = rite.id](const Value& answer) {
            auto& user = home.get<ModelUser>();
            count++;
            lastRite = id;
            lastTime = user.getServerMilliseconds();
            progress = answer["scaleValue"].number(progress);
            // Raises GREW, on which this model asks for "23.17" again, so the count raised by hand
            // above is soon replaced by the server's.
            home.get<ModelGuild>().updateGuildExp(answer);
            raise(GUILD_SCRIFICE_SUCCESS);
        },
        std::move(done));
}

void ModelSacrifice::reqScrificeBoxData(const SacrificeBox& box, Done done) {
    ask(
        "23.16", Record{{"baseKey", box.id}},
        [this, id = box.id](const Value&) {
            // Noted before the event, so that the chest is already drawn as opened.
            claimed.insert(id);
            raise(GUILD_SCRIFICEBOX_BACK);
        },
        std::move(done));
}
