#include "game/guide/dungeon_hints.h"

#include "game/account/model_user.h"
#include "game/battle/fights.h"
#include "game/guide/model_guide.h"
#include "game/guide/small_assistant.h"
#include "game/partners/line_up_rules.h"
#include "game/partners/model_role.h"
#include "game/practice/model_practices.h"
#include "game/session/rooms.h"

#include <algorithm>

// Where the guides begin, and the partners whom they are about.
static constexpr int STRENGTHENING_CHEST = 16, PILLS_POINT = 19, REALM_POINT = 35;
static constexpr int DEFENDER = 205, TRAINEE = 201;
static constexpr int PILLS_GUIDE = 311, REALM_GUIDE = 316;

// The guide puts him on the third place. Nobody has to leave for him.
static bool hasRoomInLineUp() {
    constexpr int PLACE = 3;
    const auto placed = model<ModelRole>().getPlacedCharacters();
    const int allowed = LineUpRules::getBattleCountByRoleLv(model<ModelUser>().getLevel()).now;
    return static_cast<int>(placed.size()) < allowed &&
           std::ranges::find(placed, PLACE, &Partner::position) == placed.end();
}

static bool canAnybodyLearn() {
    return std::ranges::any_of(model<ModelRole>().listCharacters(), [](const Partner* partner) {
        return TraineeLevels::canGain({.fatherId = partner->fatherid, .exps = 1. * partner->exps});
    });
}

// The way to a stronger team goes by what the player has done for one partner.
static int guideToStrength() {
    enum { TrainAnybody = 306, PlaceAndTrain = 307, Train = 308, Feed = 309, Place = 310 };
    const Partner* partner = model<ModelRole>().getCharacterByBaseId(DEFENDER);
    if (!partner || (!partner->isPlaced() && !hasRoomInLineUp())) return canAnybodyLearn() ? TrainAnybody : 0;
    const bool practises = model<ModelPractices>().isPracticeByBaseId(DEFENDER);
    if (partner->isPlaced()) return practises ? Feed : Train;
    return practises ? Place : PlaceAndTrain;
}

static void afterFight(const Value& end) {
    const Value asker = end["asker"];
    if (!(end["fightCause"] == FIGHT_REASON_FUBEN) || end["isReplay"].isYes() || asker.isNothing()) return;
    auto& guide = model<ModelGuide>();
    const int point = asker["point"].integer(), defeats = -asker["fights"].integer();
    // A point that was won once needs no advice.
    if (end["endType"] == 1 || defeats < 0) return;
    if (defeats == 1 && point == PILLS_POINT && model<ModelPractices>().isPracticeByBaseId(TRAINEE))
        guide.checkGuildFightFailS1(PILLS_GUIDE);
    if (defeats == 1 && point == REALM_POINT) guide.checkGuildFightFailS1(REALM_GUIDE);
}

// She speaks before the player chooses a way to grow stronger.
static void adviseOverResult(const FightReport& report) {
    const Value& asker = report.asker;
    const int defeats = -asker["fights"].integer();
    if (!report.isWon() && !asker.isNothing() && defeats >= 0)
        SmallAssistant::afterDefeat(asker["point"].integer(), defeats);
}

void giveHintsInDungeon(Rooms& rooms) {
    rooms.listenInTown(Event::FIGHT_END, afterFight);
    rooms.listenInTown(Event::COPY_CHANLLGE_BACK, [](const Value& chest) {
        if (chest["point"] == STRENGTHENING_CHEST)
            model<ModelGuide>().checkGuildFightFailS1(guideToStrength());
    });
    // Everything else about these battles stays as it is.
    FightKind kind{.cause = FIGHT_REASON_FUBEN};
    if (auto* known =
            rooms.offered<FightKind>([](const FightKind& one) { return one.cause == FIGHT_REASON_FUBEN; }))
        kind = *known;
    kind.before = [](const Value& asker, const std::function<void()>& go) {
        SmallAssistant::beforeFight(asker["point"].integer(), go);
    };
    kind.showResult = [show = std::move(kind.showResult)](const FightReport& report) {
        if (show) show(report);
        adviseOverResult(report);
    };
    rooms.offer(std::move(kind));
}
