/*
 * Keeps the player's arts and sends the requests that change them. Lists from the server come in
 * through addNewXinfaInstance; the player's actions go through ask(), which hands the answer to a
 * callback that alters the list, then raises an event with the outcome and calls the caller's
 * `done`. Views get const pointers or copies to read, so changes stay in here. The red point
 * follows from the pieces in the bag and not from the arts.
 */
#include "game/arts/model_xinfa.h"

#include "engine/base/log.h"
#include "game/account/model_user.h"
#include "game/data/table_meta_helper.h"
#include "game/session/def_modules.h"
#include "game/session/red_point.h"
#include "game/stage/sounds.h"

#include <algorithm>
#include <tuple>

ModelXinfa::ModelXinfa() {
    // Pieces are props, so a change in the bag can make an art affordable or no longer so.
    listen(Event::NOTIFY_PROP_UPDATE, [this] { updateRedPointState(); });
}

// --- What there is

const Art* ModelXinfa::getXinfaInstance(int64_t wakeKey) const {
    // The result points into the list itself. Don't keep it across a new list from the server;
    // look it up again by its key.
    auto found = std::ranges::find(xinfaInfo, wakeKey, &Art::wakeKey);
    return found != xinfaInfo.end() ? &*found : nullptr;
}

const Art* ModelXinfa::getXinfaInstance(const ArtSlot& slot) const {
    const Art* found = nullptr;
    // isUsed() is needed beside the slot, because an art that was taken off keeps its old
    // position.
    for (const Art& art : xinfaInfo)
        if (art.isUsed() && ArtSlot{art.ownerKey, art.position} == slot) found = &art;
    return found;
}

// Returns copies, best first: by quality, then vitality, then stage. Equal ones stay in the order
// of the list. Reading base without a check relies on addNewXinfaInstance, which lets no art in
// without one.
std::vector<Art> ModelXinfa::listArts(const std::function<bool(const Art&)>& isWanted) const {
    std::vector<Art> arts;
    std::ranges::copy_if(xinfaInfo, std::back_inserter(arts), isWanted);
    std::ranges::stable_sort(arts, std::greater(), [](const Art& art) {
        return std::tuple(art.base->quality, art.vitality, art.stage);
    });
    return arts;
}

ModelXinfa::Fitting ModelXinfa::getFitting(const ArtSlot& slot, bool isChange) const {
    const Art *here = getXinfaInstance(slot), *neighbour = getXinfaInstance(slot.getNeighbour());
    // The art in the slot sets the element, or else the one beside it. With both empty, 0 stands
    // for any element.
    const Art* reference = here ? here : neighbour;
    Fitting fitting{.five = reference ? reference->base->five : 0};
    // A lone art may be changed for one of any element. Say slot 3 holds element 2: with slot 4
    // empty all elements fit, with slot 4 filled just element 2.
    if (isChange && !(here && neighbour)) fitting.five = 0;
    fitting.arts = listArts([&](const Art& art) {
        const BaseArt& base = *art.base;
        // Arts in use are left out. Slots 3 and 4 belong to skill type (3 + 1) / 2 = 2, and an art
        // of type 0 fits there too.
        return !art.isUsed() && (base.type == 0 || base.type == slot.getSkillType()) &&
               (fitting.five == 0 || base.five == fitting.five);
    });
    return fitting;
}

std::vector<ModelXinfa::Piece> ModelXinfa::getXinfaPiece() const {
    std::vector<Piece> pieces;
    for (const BagItem& item : model<ModelProp>().getPropXinfaPiece()) {
        const Value row = TableMetaHelper::getRow(DIC_PROP_XIN_FA_PIECE, item.baseId);
        // Pieces without a row in the table are passed over, as there is no count to compare them
        // with.
        if (!row.isNothing()) pieces.push_back({item, row, row["scrapCount"].integer()});
    }
    // Pieces that suffice for an art come first, then the higher quality, then the larger number.
    std::ranges::stable_sort(pieces, std::greater(), [](const Piece& piece) {
        return std::tuple(piece.isEnough(), piece.row["quality"].integer(), piece.item.num);
    });
    return pieces;
}

void ModelXinfa::updateRedPointState() const {
    showRedPoint(MODULE_XIN_FA, std::ranges::any_of(getXinfaPiece(), &Piece::isEnough));
}

// --- What the server says

static Art readArt(const Value& record) {
    // Level and stage fall back to 1. The base is null for an id that the tables lack, which the
    // caller has to check.
    return {.wakeKey = record["wakeKey"].id(),
            .base = ArtTables::getXinfaBaseData(record["fatherKey"].integer()),
            .level = record["level"].integer(1),
            .stage = record["stage"].integer(1),
            .vitality = record["vitality"].number(),
            .ownerKey = record["ownerKey"].integer(),
            .position = record["position"].integer()};
}

void ModelXinfa::getXinfaInfo_REQ() {
    send("24.0", {}, [this](const Value& answer) {
        if (!succeeded(answer)) return;
        isListed = true;
        // Emptied after success is certain, so a failed request leaves the old list standing.
        xinfaInfo.clear();
        addNewXinfaInstance(answer["awakes"]);
    });
}

void ModelXinfa::addNewXinfaInstance(const Value& awakes) {
    for (const Value& record : awakes.items()) {
        const Art art = readArt(record);
        // Other methods read base without asking, so an art without one must not get into the
        // list.
        if (!art.base) {
            logError("no table knows the art " + record["fatherKey"].text());
        } else if (Art* known = find(art.wakeKey)) {
            *known = art;
        } else {
            // Reached for a key not yet in the list; a known art is overwritten above, so a
            // repeated record makes no double.
            xinfaInfo.push_back(art);
        }
    }
    // Raised once for the whole batch, when the list is complete.
    raise(XIN_FA_ADDED_NOTIFY, Record{{"success", true}});
}

// --- What the player does

void ModelXinfa::ask(const char* service, const Value& fields, News event, const Value& news,
                     Succeeds succeeds, Done done) {
    auto agreed = [told = Value(news), succeeds = std::move(succeeds)](const Value& answer) mutable {
        succeeds(answer, told);
    };
    // Runs for success and failure alike. The event goes out before `done`, so listeners hear of
    // the outcome ahead of the caller.
    auto settled = [this, event, told = Value(news), done = std::move(done)](bool hasSucceeded) mutable {
        told.set("success", hasSucceeded);
        raise(event, told);
        if (done) done(hasSucceeded);
    };
    // Who taps twice wants two arts, or two stages.
    const bool countsEach = service == std::string_view("24.1") || service == std::string_view("24.4");
    if (countsEach)
        askEach(service, fields, std::move(agreed), std::move(settled));
    else
        Model::ask(service, fields, std::move(agreed), std::move(settled));
}

// The answer to 24.1 is declared with a message alone, so no art is added here; arts pushed as
// 24.100 enter through addNewXinfaInstance.
void ModelXinfa::newXinfa_REQ(int artId, Done done) {
    ask(
        "24.1", Record{{"fatherKey", artId}}, XIN_FA_NEW_NOTIFY, Record(),
        [this](const Value&, Value&) { updateRedPointState(); }, std::move(done));
}

// Shared by pouring, levels and stages, whose answers have the same fields. The request names the
// art awakeKey, the answer and the event wakeKey.
void ModelXinfa::grow(const char* service, const Value& fields, News event, const char* sound, Done done) {
    ask(
        service, fields, event, Record{{"wakeKey", fields["awakeKey"]}},
        [this, sound](const Value& answer, Value&) {
            if (Art* art = find(answer["wakeKey"].id())) {
                // An id that the tables don't know leaves the old base in place instead of a null.
                if (const BaseArt* base = ArtTables::getXinfaBaseData(answer["fatherKey"].integer()))
                    art->base = base;
                // Each of the three falls back to the present value, so a field missing from the
                // answer changes nothing.
                art->level = answer["level"].integer(art->level);
                art->stage = answer["stage"].integer(art->stage);
                art->vitality = answer["vitality"].number(art->vitality);
            }
            if (sound) playSound(sound);
        },
        std::move(done));
}

// Passes no sound, as the panel plays a tune of its own while qi flows.
void ModelXinfa::injectZQ_REQ(int64_t awakeKey, double vitality, Done done) {
    grow("24.2", Record{{"awakeKey", awakeKey}, {"vitality", vitality}}, XIN_FA_INJECT_NOTIFY, nullptr,
         std::move(done));
}

void ModelXinfa::levelup_REQ(int64_t awakeKey, Done done) {
    grow("24.3", Record{{"awakeKey", awakeKey}}, XIN_FA_LEVEL_UP_NOTIFY, "xinfashengji", std::move(done));
}

void ModelXinfa::stepup_REQ(int64_t awakeKey, Done done) {
    grow("24.4", Record{{"awakeKey", awakeKey}}, XIN_FA_STEP_UP_NOTIFY, "xinfashengjie", std::move(done));
}

void ModelXinfa::equipXinfa_REQ(const ArtSlot& slot, int64_t awakeKey, Done done) {
    ask(
        "24.5", Record{{"ownerKey", slot.owner}, {"awakeKey", awakeKey}, {"position", slot.position}},
        XIN_FA_EQUIP_NOTIFY, Record{{"ownerKey", slot.owner}, {"wakeKey", awakeKey}, {"pos", slot.position}},
        [this, slot, awakeKey](const Value&, Value&) {
            // The former art is freed before the new one gets the slot. The other way round, the
            // search by slot could find the new art and take it off again. It also keeps things
            // right when the same art is put where it already was.
            if (const Art* former = getXinfaInstance(slot)) {
                Art& freed = *find(former->wakeKey);
                freed.ownerKey = freed.position = 0;
            }
            if (Art* art = find(awakeKey)) {
                art->ownerKey = slot.owner;
                art->position = slot.position;
            }
            playSound("chuanxinfa");
        },
        std::move(done));
}

void ModelXinfa::unEquip_REQ(int64_t awakeKey, int position, Done done) {
    ask(
        "24.6", Record{{"awakeKey", awakeKey}, {"position", position}}, XIN_FA_UNEQUIP_NOTIFY,
        Record{{"ownerKey", 0}, {"pos", position}},
        [this, awakeKey](const Value&, Value& news) {
            Art* art = find(awakeKey);
            if (!art) return;
            news.set("ownerKey", art->ownerKey);
            // Clearing the owner is enough: isUsed() looks at nothing else.
            art->ownerKey = 0;
        },
        std::move(done));
}

void ModelXinfa::recoverXinfa_REQ(Done done) {
    constexpr size_t MOST = 6;
    Value fields = Record();
    // Service 24.7 takes six numbered keys, and empty places go out as 0: with two arts chosen,
    // awakeKey1 and awakeKey2 are set and 3 to 6 are 0.
    for (size_t i = 0; i < MOST; i++)
        fields.set("awakeKey" + std::to_string(i + 1), i < tempXinfaRecover.size() ? tempXinfaRecover[i] : 0);
    ask(
        "24.7", fields, XIN_FA_RECOVER_NOTIFY, Record(),
        [this](const Value& answer, Value&) {
            // Resets the arts that the answer names, not those that were asked for. They go back
            // to level 1, stage 1 and no vitality, and leave the partner who carried them.
            for (const Value& key : answer["breaks"].items()) {
                Art* art = find(key.id());
                if (!art) continue;
                art->level = art->stage = 1;
                art->vitality = art->ownerKey = 0;
            }
            tempXinfaRecover.clear();
        },
        std::move(done));
}
