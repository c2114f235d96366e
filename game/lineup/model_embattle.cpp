/*
 * Shows a change of the line-up at once and settles it when the server answers: showPlaces()
 * writes the places from `moves` into the members and sorts them anew, before and after the
 * answer. Callbacks hold the Team they were asked for and compare it with the present one, which
 * drops answers to a line-up that has been replaced.
 */
#include "game/lineup/model_embattle.h"

#include "game/partners/model_role.h"

#include <algorithm>
#include <tuple>

void ModelEmbattle::initBaseInfo(SpecialLineUp lineUp) {
    team = std::make_shared<Team>(std::move(lineUp));
    lookAgain();
}

void ModelEmbattle::lookAgain() {
    team->lineUp.candidates(lifetime().guard([this, of = team](std::vector<LineUpMember> members) {
        if (of == team) setCharcterList(std::move(members));
    }));
}

void ModelEmbattle::setCharcterList(std::vector<LineUpMember> members) {
    team->moves.forgetPlaces();
    for (LineUpMember& member : members) {
        team->moves.confirm(member.id, member.position);
        if (const Partner* partner = home.get<ModelRole>().getCharacterByBaseId(member.fatherid))
            member.quality = partner->quality;
    }
    team->isKnown = true;
    const auto before = std::exchange(team->members, std::move(members));
    showPlaces();
    // Compared after sorting, so that another order of the same members is no news. If nobody was
    // listed before, it is raised even when nobody has come.
    if (before.empty() || before != team->members) raise(HERO_TRIAL_EMBATTLE_READY);
}

void ModelEmbattle::showPlaces() {
    const LineUpMoves::Places places = team->moves.places();
    for (LineUpMember& member : team->members)
        if (auto place = places.find(member.id); place != places.end()) member.position = place->second;
    std::ranges::sort(team->members, {}, [](const LineUpMember& member) {
        // Stars, quality and hp are negated to put the highest first: 5 stars give -5, ahead of
        // -4. The fatherid settles ties.
        const int stars = PartnerTables::getCharacterData(member.fatherid).stars;
        const int group = member.isPlaced() ? 0 : member.health == 0 ? 2 : 1;
        return member.health ? std::tuple(group, 0, -stars, -member.quality, -member.hp, member.fatherid)
                             : std::tuple(group, member.isPlaced() ? member.position : 0, -stars, 0, 0.,
                                          member.fatherid);
    });
}

int ModelEmbattle::numEmbattleCharacter() const {
    return static_cast<int>(std::ranges::count_if(team->members, &LineUpMember::isPlaced));
}

void ModelEmbattle::changeEmbattle(int64_t id, int place) {
    auto member = std::ranges::find(team->members, id, &LineUpMember::id);
    if (member == team->members.end()) return;
    // Read before showPlaces(), which overwrites the position and sorts the members beneath this
    // iterator.
    const bool hasJoined = place > 0 && !member->isPlaced();
    const int move = team->moves.add(id, place);
    showPlaces();
    team->lineUp.change(id, place, lifetime().guard([this, of = team, move, id, hasJoined](bool agreed) {
        if (of != team) return;
        team->moves.settle(move, agreed);
        showPlaces();
        raise(HERO_TRIAL_EMBATTLE_RESULT,
              Record{{"heroKey", id}, {"success", agreed}, {"needCheckJBan", agreed && hasJoined}});
    }));
}
