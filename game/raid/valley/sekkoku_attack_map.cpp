/*
 * Draws one valley, brings its strongholds in as cells one after the other, and keeps them in step
 * with the news of the raid. The constructor lays the picture and two layers at the same corner,
 * so that positions from the tables fit all three; setCellsStart() then fills the lower layer.
 * News leads to refresh(), except between a victory and the end of the march: meanwhile `won`
 * holds the cells as they are, until march() clears it and refreshes them.
 */
#include "game/raid/valley/sekkoku_attack_map.h"

#include "engine/scene/clip_node.h"
#include "engine/scene/sprite.h"
#include "game/battle/fights.h"
#include "game/raid/line_up/sekkoku_attack_garrison_card.h"
#include "game/raid/model_raid_friends.h"
#include "game/raid/model_raid_teams.h"
#include "game/raid/model_sekkoku_attack.h"
#include "game/raid/valley/sekkoku_attack_strong_hold_cell.h"

#include <algorithm>
#include <cmath>

static constexpr Size MAP{1080, 720};
// A stronghold a frame of the slowest phones.
static constexpr double EACH_CELL = 1. / 30;

SekkokuAttackMap::SekkokuAttackMap(const Valley& valley, bool isFriends, Size room)
    : valley(valley.id), isFriends(isFriends) {
    setSize(room);
    const Vec2 corner{(room.width - MAP.width) / 2, (room.height - MAP.height) / 2};
    addPicture("res/img/sekkokumap/" + valley.map, corner);
    for (Node** layer : {&ground, &above}) {
        *layer = add<Node>();
        (*layer)->setPosition(corner);
    }
    listenToNews();
}

// Strongholds stand where the picture has room for them, so it is shown as it is, from the map's lower left
// corner on. Where it doesn't reach to the screen's edges lies its mirror image.
void SekkokuAttackMap::addPicture(const std::string& file, Vec2 corner) {
    const Size room = getSize(), size = Sprite(file).getSize();
    // Without a width the division below has no meaning, and the loop over the columns would never
    // reach the edge.
    if (size.width <= 0) return;
    auto* view = add<ClipNode>(room);
    auto put = [&](int column, int row) {
        const Vec2 at =
            corner + Vec2{size.width * static_cast<float>(column), size.height * static_cast<float>(row)};
        if (at.x >= room.width || at.y >= room.height) return false;
        auto* picture = view->add<Sprite>(file);
        picture->setAnchor(0, 0);
        picture->setPosition(at);
        // Odd columns and rows are turned over, so that equal edges meet. In C++ -1 % 2 is -1,
        // hence the test against 0 and not against 1.
        picture->setFlipped(column % 2 != 0, row % 2 != 0);
        return true;
    };
    // In a room of 1280 x 720 the corner is (100, 0). With a picture of MAP's size the columns
    // start with -1 at x = -980 and go on with 0 at 100 and 1 at 1180. Column 2 would begin at
    // 2260, beyond the edge, so put() returns false and the loop ends.
    for (int column = -static_cast<int>(std::ceil(corner.x / size.width)); put(column, 0); column++)
        for (int row = 1; put(column, row); row++) {
        }
}

void SekkokuAttackMap::listenToNews() {
    using Raid = ModelSekkokuAttack;
    using Friends = ModelRaidFriends;
    auto hear = [this](Model& model, std::initializer_list<News> told) {
        for (News news : told) model.events.bind(news, lifetime(), [this] { refresh(); });
    };
    // In a friend's valley nothing else is heard, so `won` stays 0 there and nobody marches.
    if (isFriends) return hear(model<Friends>(), {Friends::VALLEY_TOLD, Friends::UPDATE_CAPTURN_HELPED});
    hear(model<Raid>(), {Raid::VALLEY_TOLD, Raid::CAPTURE_TOLD, Raid::UPDATE_CAPTURE_RED,
                         Raid::SEKKOKU_XB_SUCC, Raid::SEKKOKE_CAPTURE_NPCOCCUPATION});
    hear(model<ModelRaidTeams>(), {ModelRaidTeams::SEKKOKU_FORMATIONSUCC_CAPTURE});
    // The notice only writes down which stronghold was won. The march waits for the end of the
    // fight.
    model<Raid>().events.bind(Raid::SEKKOKU_ATTACKSUCC_NOTICE, lifetime(),
                              [this](const Value& victory) { won = victory["data"].integer(); });
    auto& hub = session().get<MessagerCenter>();
    hub.listen(Event::NOTIFY_TROOPS_LEVEL_UPDATE, lifetime(), [this](const Value&) { refresh(); });
    hub.listen(Event::FIGHT_END, lifetime(), [this](const Value& end) {
        if (won > 0 && end["fightCause"] == FIGHT_REASON_XUEGUGONGFA) march();
    });
}

// --- The strongholds

void SekkokuAttackMap::setCellsStart() {
    if (std::exchange(isStarted, true)) return;
    double wait = 0;
    // The waits add up: the first cell comes after 1/30 second, the 30th after a whole one. The
    // cells refer to the table's rows, which must stay where they are.
    for (const Stronghold* stronghold : RaidTables::getStrongHoldListByBaseId(valley))
        after(wait += EACH_CELL, [this, stronghold] { addCell(*stronghold); });
}

void SekkokuAttackMap::addCell(const Stronghold& stronghold) {
    // Between a victory and the march nothing opens.
    auto* cell =
        ground->add<SekkokuAttackStrongHoldCell>(stronghold, isFriends, *above, [this] { return won == 0; });
    cells.push_back(cell);
}

SekkokuAttackStrongHoldCell* SekkokuAttackMap::find(int stronghold) const {
    // Nothing is found for a stronghold of another valley, nor for one whose cell is still to
    // come.
    const auto found = std::ranges::find(cells, stronghold, [](const auto* cell) { return cell->getId(); });
    return found != cells.end() ? *found : nullptr;
}

void SekkokuAttackMap::refresh() {
    if (won > 0) return;
    for (SekkokuAttackStrongHoldCell* cell : cells) cell->update();
}

// --- After a victory

void SekkokuAttackMap::march() {
    constexpr double SHRINK = 0.25, WALK = 0.3;
    const auto* target = find(won);
    double longest = 0;
    for (const RaidPartner& partner : model<ModelRaidTeams>().getFlights()) {
        auto* start = find(partner.fatherKey);
        if (!start || !target) continue;
        // refresh() is held back now, so the starting point is updated by itself: it shows who is
        // there at present, while the other card leaves from the same spot.
        start->update();
        auto* card = above->add<SekkokuAttackGarrisonCard>();
        card->show(partner.heroKey);
        card->setScale(0.7f);
        card->setPosition(start->getCardSpot());
        card->run(sequence(delay(0.15), scaleTo(SHRINK, 0.4f), delay(0.3),
                           moveTo(WALK, target->getCardSpot()), removeSelf()));
        // The cards walk at the same time and equally long, however far it is: 0.15 + 0.25 + 0.3 +
        // 0.3 = 1 second. If none walks this stays 0.
        longest = 0.15 + SHRINK + 0.3 + WALK;
    }
    after(longest, [this] {
        // `won` has to be cleared first, or refresh() would return at once. This happens even if
        // no card walked; otherwise the map would stay held.
        won = 0;
        refresh();
    });
}
