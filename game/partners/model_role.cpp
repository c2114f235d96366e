/*
 * Holds the player's partners and keeps them in step with the server. "known" owns a record for
 * each partner ever told of, and "characters" points to those whom the player has now. Lists and
 * pushes change the records in place, then the tips are counted anew, and only then are events
 * raised, so that listeners find both up to date. Places in the line-up come from LineUpMoves,
 * which lays unanswered moves over what the server has confirmed; showPlaces copies the result
 * into the records.
 */
#include "game/partners/model_role.h"

#include "game/items/model_prop.h"

#include <algorithm>

ModelRole::ModelRole() {
    // Only shards of somebody the player lacks count as new. CharacterListView takes the mark back
    // once its tab of shards is open.
    listen(Event::NOTIFY_CHARACTER_NUM_PIECE_UPDATE, [this](const Value& change) {
        if (change["haveCome"].isYes() && !getCharacterByBaseId(change["baseId"].integer()))
            hasNewPiece = true;
    });
    listen(Event::NOTIFY_TROOPS_LEVEL_UPDATE, [this] { updateBattleTipData(); });
}

void ModelRole::reqListMercenary(std::function<void()> answered, bool isSecondLook) {
    send("2.4", {}, [this, isSecondLook, answered = std::move(answered)](const Value& answer) {
        // A failed answer leaves the old list as it was, and "answered" is called all the same.
        if (succeeded(answer)) takeList(answer["partners"], isSecondLook);
        if (answered) answered();
    });
}

void ModelRole::getListMercenary_REQ() {
    // With a list at hand nothing is sent, but the event still comes, so the caller can wait for
    // it in both cases.
    characters.empty() ? reqListMercenary({}) : raise(CHARACTER_LIST_DATA_READY);
}

void ModelRole::lookMercenary_REQ(int64_t id, Answered answered) {
    send("2.5", Record{{"mercenaryId", id}}, [answered = std::move(answered)](const Value& answer) {
        // A failure arrives as an empty Value. The callback isn't tested here, so it must be set.
        answered(succeeded(answer) ? answer : Value());
    });
}

void ModelRole::lookRole_REQ(const Value& roleKey, Answered answered) {
    send("2.20", Record{{"roleKey", roleKey}}, std::move(answered));
}

void ModelRole::catchUp() {
    // The flag makes an open CharacterListView redraw the tab it is on instead of going back to
    // the first one.
    reqListMercenary([this] { updateCharacterTipData(); }, true);
}

// --- Who is there

void ModelRole::add(const Value& record) {
    const int64_t id = record["id"].id();
    // Tested before known[id], which would otherwise create a record for a number that can't be a
    // partner's.
    if (!(id > 0)) return;
    Partner& partner = known[id];
    // Read before the record is overwritten. takeList clears the flag for everybody, so there each
    // partner is entered again, while a push about one already listed doesn't enter him twice.
    const bool isNew = !partner.have;
    partner = Partner::read(record);
    partner.have = true;
    moves.confirm(id, partner.position);
    if (isNew) characters.push_back(&partner);
}

void ModelRole::takeList(const Value& records, bool isSecondLook) {
    characters.clear();
    moves.forgetPlaces();
    // The records stay, so pointers to them remain valid, but getCharacter no longer finds those
    // whom the new list leaves out.
    for (auto& [id, partner] : known) partner.have = false;
    for (const Value& record : records.items()) add(record);
    isListed = true;
    // add has just written the server's places into the records; this lays the moves still
    // unanswered over them again.
    showPlaces();
    raise(CHARACTER_LIST_DATA_READY, Record{{"isSecondLook", isSecondLook}});
}

const Partner* ModelRole::getCharacter(int64_t id) const {
    auto found = known.find(id);
    return found != known.end() && found->second.have ? &found->second : nullptr;
}

Partner* ModelRole::find(int64_t id) {
    return const_cast<Partner*>(getCharacter(id));
}

const Partner* ModelRole::getCharacterByBaseId(int baseId) const {
    auto found = std::ranges::find(characters, baseId, &Partner::fatherid);
    return found != characters.end() ? *found : nullptr;
}

std::vector<const Partner*> ModelRole::getPlacedCharacters() const {
    std::vector<const Partner*> placed;
    std::ranges::copy_if(characters, std::back_inserter(placed), &Partner::isPlaced);
    return placed;
}

const Realm* ModelRole::getRealmMax() const {
    auto highest = std::ranges::max_element(characters, {}, &Partner::realm);
    // Realm 0 counts as none, so a player whose partners are all there gets nullptr, as does one
    // without partners.
    if (highest == characters.end() || (*highest)->realm == 0) return nullptr;
    return PartnerTables::getCharacterJJBaseInfo((*highest)->realm, (*highest)->base->stars);
}

static ModelRole::WithExperience withExperience(const Partner& partner) {
    ModelRole::WithExperience copy{partner};
    const int* end = PartnerTables::getLevelEnd(partner.level, partner.base->stars);
    if (!end) return copy;
    // The table holds totals, so a level's share is the difference of two ends. If level 3 ends at
    // 300 and level 4 at 500, a partner of level 4 with 380 has 80 of 200. The lowest level has no
    // end before it and starts at 0.
    const int* before = PartnerTables::getLevelEnd(partner.level - 1, partner.base->stars);
    const int start = before ? *before : 0;
    copy.expTotalOfLevel = *end - start;
    copy.expCurrOfLevel = partner.exps - start;
    return copy;
}

std::vector<ModelRole::WithExperience> ModelRole::getCharacterInEmbattle() const {
    std::vector<WithExperience> found;
    for (const Partner* partner : characters)
        if (partner->isPlaced()) found.push_back(withExperience(*partner));
    return found;
}

std::vector<ModelRole::WithExperience>
ModelRole::getCharacterInEmbattleByBaseId(const std::vector<int>& baseIds) const {
    std::vector<WithExperience> found;
    for (const Partner* partner : characters)
        if (std::ranges::count(baseIds, partner->fatherid)) found.push_back(withExperience(*partner));
    return found;
}

// --- Shards

int ModelRole::getCharacterPieceNum(int baseId) const {
    const Shard* shard = PartnerTables::getCharacterPieceDic(baseId);
    return shard ? home.get<ModelProp>().getPropNum(shard->id) : 0;
}

bool ModelRole::canCompound(int baseId) const {
    const Shard* shard = PartnerTables::getCharacterPieceDic(baseId);
    // A need of 0 is ruled out, as it would be met without any shards, and so is a partner whom
    // the player already has.
    return shard && shard->needCount > 0 && !getCharacterByBaseId(baseId) &&
           getCharacterPieceNum(baseId) >= shard->needCount;
}

// --- The line-up

void ModelRole::showPlaces() {
    // Places are worked out from scratch each time, so a refused move needs no undoing. With A on
    // 1 and B on 2, moving A to 2 shows them swapped; once the move is refused and dropped, both
    // stand where they were.
    const LineUpMoves::Places places = moves.places();
    for (auto& [id, partner] : known) {
        auto place = places.find(id);
        partner.position = place != places.end() ? place->second : 0;
    }
}

void ModelRole::upEmbattle_REQ(int64_t id, int place, std::function<void(bool)> answered) {
    // The move shows at once, before the server has answered. Its number tells settle which one an
    // answer belongs to, as several may be pending.
    const int move = moves.add(id, place);
    showPlaces();
    auto settle = [this, move, answered = std::move(answered)](bool isAllowed) {
        // Allowed or not, the move leaves the pending ones; an allowed one goes into the confirmed
        // places first. showPlaces must follow, or the records would keep the old picture.
        moves.settle(move, isAllowed);
        showPlaces();
        if (isAllowed) raise(Event::REQ_EMBATTLE_BACK);
        if (answered) answered(isAllowed);
    };
    askEach("2.11", Record{{"partnerId", id}, {"position", place}}, {}, settle);
}

// --- What the server tells by itself

void ModelRole::onCharacterPropertyChange(const Value& push) {
    // The news is gathered first and raised after the tips are counted, because listeners such as
    // CharacterItem read the tips while they redraw.
    std::vector<Value> news;
    for (const Value& change : push["changes"].items())
        if (Partner* partner = find(change["id"].id()))
            news.push_back(Record{{"id", partner->id},
                                  {"changes", partner->update(change)},
                                  {"changeType", push["changeType"]}});
    updateCharacterTipData();
    // For each partner: its "id", by how much its numbers have changed ("hp": 20), and why.
    for (const Value& one : news) raise(Event::NOTIFY_CHARACTER_PROPERTY_UPDATE, one);
}

void ModelRole::onExpChange(const Value& push) {
    if (!succeeded(push)) return;
    // Somebody whom the player doesn't have is passed over here, though the event below still
    // carries his change.
    for (const Value& change : push["changes"].items())
        if (Partner* partner = find(change["heroKey"].id())) partner->update(change);
    updateCharacterTipData();
    // "changes": the "heroKey", "level" and "exps" of each partner, and the experience gained as "change".
    raise(Event::NOTIFY_CHARACTER_EXPS_UPDATE, Record{{"changes", push["changes"].copy()}});
}

void ModelRole::onEquipChange(const Value& push) {
    if (!succeeded(push)) return;
    std::vector<int64_t> changed;
    for (const Value& change : push["changes"].items()) {
        Partner* partner = find(change["heroKey"].id());
        std::vector<Gear> equips = Partner::readEquips(change["equips"]);
        // Unchanged slots raise no event, and an empty list is taken as no news rather than as the
        // loss of all slots.
        if (!partner || equips.empty() || equips == partner->equips) continue;
        partner->equips = std::move(equips);
        changed.push_back(partner->id);
    }
    updateCharacterTipData();
    for (int64_t id : changed) raise(Event::ROLE_EQUIP_CHANGE, Record{{"instanceId", id}});
}

void ModelRole::onCharacterNewNotify(const Value& push) {
    // Before the first list, newcomers would make "characters" look filled, and
    // getListMercenary_REQ would take them for the whole list and never ask.
    if (!succeeded(push) || !isListed) return;
    Value news = List();
    for (const Value& record : push["partners"].items()) {
        add(record);
        // Read back from the model, because add drops a record without a valid number.
        const Partner* partner = getCharacter(record["id"].id());
        if (!partner) continue;
        news.add(Record{{"fatherId", partner->fatherid},
                        {"id", partner->id},
                        {"leader", partner->leader},
                        {"level", partner->level},
                        {"quality", partner->quality},
                        {"exps", partner->exps},
                        {"combat", partner->combat}});
    }
    updateCharacterTipData();
    updateBattleTipData();
    // "partners": those who have joined, with "fatherId", "id", "leader", "level", "quality", "exps",
    // "combat".
    raise(Event::NOTIFY_CHARACTER_NEW, Record{{"partners", news}});
    // Raised without "isSecondLook", so an open partner list goes back to all partners, from the
    // top.
    raise(CHARACTER_LIST_DATA_READY);
}
