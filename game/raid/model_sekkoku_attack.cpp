#include "game/raid/model_sekkoku_attack.h"

#include "game/account/model_user.h"
#include "game/battle/fights.h"
#include "game/partners/model_role.h"
#include "game/raid/result_codes.h"

#include <algorithm>
#include <tuple>

// As the server numbers a stronghold that was won.
static constexpr int DEFENDED = 2;
// The server may see an explorer's return a little later: then it is asked again after so many seconds.
static constexpr double ASK_AGAIN = 10;

static double now() {
    return model<ModelUser>().getServerTime();
}

ModelSekkokuAttack::ModelSekkokuAttack() {
    every(1, [this] { tick(); });
}

void ModelSekkokuAttack::catchUp() {
    reload();
    lookAgain_REQ();
}

// --- The own valley

void ModelSekkokuAttack::search_REQ(Done done) {
    if (!isKnown) return reload(std::move(done));
    if (done) done(true);
}

void ModelSekkokuAttack::reload(Done done) {
    if (!done) done = [](bool) {};
    send(
        "22.0", {},
        [this, done](const Value& answer) {
            if (succeeded(answer)) take(answer);
            done(isKnown);
        },
        [done] { done(false); });
}

void ModelSekkokuAttack::take(const Value& answer) {
    isKnown = true;
    captures = Capture::readAll(answer["captures"], now());
    confirmed = RaidPartners::read(answer["peoples"]);
    helpCount = answer["helpCount"].integer();
    showPartners();
    raise(VALLEY_TOLD);
}

const Capture* ModelSekkokuAttack::getStrongHoldSocketDataById(int id) const {
    return Capture::findIn(captures, id);
}

Capture* ModelSekkokuAttack::find(int id) {
    return const_cast<Capture*>(getStrongHoldSocketDataById(id));
}

void ModelSekkokuAttack::keep(const Capture& capture) {
    std::erase_if(captures, [&](const Capture& other) { return other.fatherKey == capture.fatherKey; });
    captures.push_back(capture);
}

bool ModelSekkokuAttack::isMine(int id) const {
    const Capture* capture = getStrongHoldSocketDataById(id);
    return capture && capture->roleKey == model<ModelUser>().getId();
}

ModelSekkokuAttack::State ModelSekkokuAttack::getCaptureStateIndex(const Stronghold& stronghold) const {
    const bool isFirst = stronghold.beforeKey == 0,
               isTooHigh = stronghold.level > model<ModelUser>().getLevel();
    if (!isFirst && isMine(stronghold.id)) return State::Held;
    if (!isFirst && !getStrongHoldSocketDataById(stronghold.beforeKey)) return State::OutOfReach;
    if (isTooHigh) return State::LevelTooLow;
    if (isFirst) return isMine(stronghold.id) ? State::Held : State::Attackable;
    return isMine(stronghold.beforeKey) ? State::Attackable : State::OutOfReach;
}

ModelSekkokuAttack::Tap
ModelSekkokuAttack::getStrongHoldClickControlIndex(const Stronghold& stronghold) const {
    if (getCaptureStateIndex(stronghold) == State::Attackable) return Tap::Attack;
    return getStrongHoldSocketDataById(stronghold.id) ? Tap::Rewards : Tap::Closed;
}

bool ModelSekkokuAttack::isShowFSRewardByFatherKey(int id) const {
    const Capture* capture = getStrongHoldSocketDataById(id);
    return capture && !isSafeCapture(id) && capture->endOccupyTime <= now();
}

// Explorers come back, and defences gather all that they can, while the player looks on.
void ModelSekkokuAttack::tick() {
    const double time = now(), before = std::exchange(tickedAt, time);
    bool isBack = false, isFull = false;
    for (const Capture& capture : captures) {
        isBack |= capture.isExplored && !capture.hasChest() && capture.endTimeXB <= time;
        isFull |= capture.endOccupyTime > before && capture.endOccupyTime <= time;
    }
    if (isFull) raise(UPDATE_CAPTURE_RED);
    if (isBack && std::abs(time - askedAt) >= ASK_AGAIN) {
        askedAt = time;
        reload([this](bool) { initRedPoint(); });
    } else if (isFull) {
        initRedPoint();
    }
}

// --- Who stands where

void ModelSekkokuAttack::showPartners() {
    partners = confirmed;
    for (const Move& move : moves) partners.place(move.heroKey, move.position, move.team, move.stronghold);
}

// The best first, within the groups of a list.
template <class GroupOf>
static std::vector<RaidPartner> inOrder(const RaidPartners& partners, GroupOf groupOf) {
    std::vector<const Partner*> all = model<ModelRole>().listCharacters();
    std::ranges::sort(all, {}, [&](const Partner* partner) {
        return std::tuple(groupOf(partners.get(partner->id)), -partner->base->stars, -partner->quality,
                          -partner->level, partner->id);
    });
    std::vector<RaidPartner> found;
    for (const Partner* partner : all) found.push_back(partners.get(partner->id));
    return found;
}

std::vector<RaidPartner> ModelSekkokuAttack::getAllBattlePartner(RaidTeam team) const {
    return inOrder(partners, [=](const RaidPartner& partner) {
        const bool isPlaced = partner.isDefending() || (team == RaidTeam::Attack && partner.attackPlace > 0);
        return partner.isExploring() ? 2 : isPlaced ? 0 : 1;
    });
}

std::vector<RaidPartner> ModelSekkokuAttack::getExplorersToChoose() const {
    return inOrder(partners, [](const RaidPartner& partner) {
        return partner.isExploring() ? 2 : partner.isDefending() ? 1 : 0;
    });
}

RaidPartner ModelSekkokuAttack::getMaxPartnerLv(int stronghold) const {
    RaidPartner strongest;
    int highest = -1;
    for (const RaidPartner& defender : partners.getCaptureDefendersByBaseid(stronghold))
        if (const Partner* partner = model<ModelRole>().getCharacter(defender.heroKey);
            partner && partner->level > highest) {
            strongest = defender;
            highest = partner->level;
        }
    return strongest;
}

// --- What the player does

void ModelSekkokuAttack::tellCapture(News event, int stronghold) {
    raise(event, Record{{"data", stronghold}});
}

// It had been done before, and the answer brings the stronghold's record.
static bool isAlready(const Value& answer) {
    return answer["message"] == RaidResult::ALREADY && answer["fatherKey"].isYes();
}

static Value naming(int stronghold) {
    return Record{{"fatherKey", stronghold}};
}

void ModelSekkokuAttack::settle(int move, bool isAllowed) {
    std::erase_if(moves, [&](const Move& one) {
        if (one.number == move && isAllowed)
            confirmed.place(one.heroKey, one.position, one.team, one.stronghold);
        return one.number == move;
    });
    showPartners();
}

void ModelSekkokuAttack::formation_REQ(double heroKey, int position, RaidTeam team, int stronghold,
                                       Done done) {
    const int number = ++lastMove;
    moves.push_back({number, heroKey, position, team, stronghold});
    showPartners();
    askEach("22.1", Record{{"peopleKey", heroKey}, {"position", position}, {"baseKey", stronghold}}, {},
             [=, this, done = std::move(done)](bool isAllowed) {
                 settle(number, isAllowed);
                 if (done) done(isAllowed);
                 if (isAllowed) raise(TEAM_CHANGED, naming(stronghold));
             });
}

void ModelSekkokuAttack::captureAttack_RQE(int stronghold, Done done) {
    if (!done) done = [](bool) {};
    requestFight({.service = "22.2",
                  .fields = Record{{"baseKey", stronghold}},
                  .cause = FIGHT_REASON_XUEGUGONGFA,
                  .asker = naming(stronghold),
                  .map = "fight_xuegu.jpg",
                  .answered =
                      [this, done](const Value& answer) {
                          if (succeeded(answer) && answer["fettle"] == DEFENDED) takeVictory(answer);
                          // Nobody fights for what the player holds already: he just didn't know. Whatever
                          // else is refused looks different by now.
                          const bool isHeld = isAlready(answer);
                          if (isHeld) {
                              keep(Capture::read(answer, now()));
                              raise(VALLEY_TOLD);
                          }
                          done(succeeded(answer) || isHeld);
                          if (answer.has("message") && !succeeded(answer)) reload();
                      },
                  .lookAgain = [this] { catchUp(); }});
}

// The one who stands for those who have left a stronghold: the strongest.
static std::vector<RaidPartner> oneOfEach(std::vector<RaidPartner> moved) {
    std::ranges::sort(moved, {}, [](const RaidPartner& one) {
        const Partner* partner = model<ModelRole>().getCharacter(one.heroKey);
        return partner ? std::tuple(one.fatherKey, -partner->level, -partner->quality, -partner->realm,
                                    partner->id)
                       : std::tuple(one.fatherKey, 0, 0, 0, one.heroKey);
    });
    const auto rest = std::ranges::unique(moved, {}, &RaidPartner::fatherKey);
    moved.erase(rest.begin(), rest.end());
    return moved;
}

void ModelSekkokuAttack::takeVictory(const Value& answer) {
    if (!isKnown) return reload();
    const Capture capture = Capture::read(answer, now());
    keep(capture);
    flights = oneOfEach(confirmed.win(capture.fatherKey));
    showPartners();
    tellCapture(SEKKOKU_ATTACKSUCC_NOTICE, capture.fatherKey);
}

void ModelSekkokuAttack::explore_REQ(int stronghold, int hours, double heroKey, Done done) {
    askFor("22.3", Record{{"baseKey", stronghold}, {"hours", hours}, {"peopleKey", heroKey}},
           [=, this, done = std::move(done)](const Value& answer) {
               const bool isOut = succeeded(answer) || isAlready(answer);
               if (isOut) takeExplorer(stronghold, answer["heroKey"].number(heroKey), answer);
               if (done) done(isOut);
           });
}

void ModelSekkokuAttack::takeExplorer(int stronghold, double heroKey, const Value& answer) {
    const int from = confirmed.get(heroKey).fatherKey;
    if (Capture* capture = find(stronghold)) capture->readExploring(answer);
    // He may be back by now.
    if (heroKey > 0) confirmed.explore(heroKey, stronghold);
    showPartners();
    if (from > 0) raise(TEAM_CHANGED, naming(from));
    raise(SEKKOKU_XB_SUCC, naming(stronghold));
}

ModelSekkokuAttack::Reply ModelSekkokuAttack::replyOf(const Value& answer, int late) {
    const Value code = answer["message"];
    return code.isNothing() ? Reply::None
           : code == 1      ? Reply::Agreed
           : code == late   ? Reply::Late
                            : Reply::Refused;
}

void ModelSekkokuAttack::receive_REQ(int stronghold, RaidIncome income, std::function<void(Reply)> done) {
    askFor("22.5", Record{{"baseKey", stronghold}, {"etype", static_cast<int>(income)}},
           [=, this, done = std::move(done)](const Value& answer) {
               const Reply reply = replyOf(answer, RaidResult::CLAIMED_ALREADY);
               if (reply == Reply::Agreed || reply == Reply::Late) takeClaim(stronghold, income);
               if (done) done(reply);
           });
}

void ModelSekkokuAttack::takeClaim(int stronghold, RaidIncome income) {
    if (Capture* capture = find(stronghold)) capture->claim(income, now());
    if (income == RaidIncome::Defence) raise(UPDATE_CAPTURE_RED);
    tellCapture(CAPTURE_TOLD, stronghold);
}

void ModelSekkokuAttack::refreshCapture_REQ(int stronghold, Done done) {
    ask(
        "22.6", Record{{"baseKey", stronghold}},
        [=, this](const Value& answer) {
            Capture* capture = find(stronghold);
            if (!capture) return;
            capture->readNext(answer, now());
            capture->readNotes(answer["captureNotes"]);
            tellCapture(CAPTURE_TOLD, stronghold);
        },
        std::move(done));
}

// --- What the server and others tell

void ModelSekkokuAttack::fallCapture(const Value& push) {
    if (!succeeded(push)) return;
    const int fallen = push["fatherKey"].integer();
    std::erase_if(captures, [=](const Capture& capture) { return capture.fatherKey == fallen; });
    confirmed.fall(fallen);
    showPartners();
    raise(SEKKOKE_CAPTURE_NPCOCCUPATION, naming(fallen));
    initRedPoint();
}

void ModelSekkokuAttack::resetDefault22_0() {
    if (isKnown && captures.empty()) reload();
}
