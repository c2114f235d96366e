/*
 * Holds the run, the furthest host ever beaten and the chests bought, and is the one place where
 * they change. Full answers go through take(), while services that answer with just a message have
 * their effect entered here by hand. After a change RUN_CHANGED is raised, and the views read
 * everything anew. The open line-up is the exception: take() hands it the members directly.
 */
#include "game/trials/family/model_hidden_family.h"

#include "game/battle/fights.h"
#include "game/data/table_meta_helper.h"
#include "game/trials/family/hidden_families.h"

#include <algorithm>

using namespace HiddenFamilies;

void ModelHiddenFamily::setFighting(bool on) {
    fighting = on;
    // Raised at both ends: views ignore it while the fight is on, and at its end they draw what
    // they have held back.
    raise(RUN_CHANGED);
}

// --- What the server tells

void ModelHiddenFamily::getDetails_REQ() {
    send("13.0", {}, [this](const Value& answer) {
        take(answer);
        raise(RUN_CHANGED);
    });
}

void ModelHiddenFamily::take(const Value& answer) {
    // A failed answer leaves the old run, history and purchases as they are.
    if (!succeeded(answer)) return;
    // The old value is handed in as the fallback for an answer without this field.
    history = answer["history"].integer(history);
    if (!run) run.emplace();
    run->take(answer);
    // The list is replaced only when the answer brings one, so an answer without it doesn't make
    // bought chests appear again.
    if (!answer["buys"].isNothing()) buys.clear();
    for (const Value& family : answer["buys"].items()) buys.push_back(family.integer());
    // Comes last, because getMembers() reads the run that has just been changed.
    if (showMembers) showMembers(getMembers());
}

// The pointer leads into the run's list, so use it at once and don't keep it beyond the next
// answer.
const FamilyMember* ModelHiddenFamily::getPartner(int baseId) const {
    if (!run) return nullptr;
    auto found = std::ranges::find(run->details, baseId, &FamilyMember::fatherId);
    return found == run->details.end() ? nullptr : &*found;
}

bool ModelHiddenFamily::isLost() const {
    const std::vector<LineUpMember> members = getMembers();
    // Without any members, as before the first answer, the run isn't lost; none_of alone would say
    // that it is.
    return !members.empty() && std::ranges::none_of(members, &LineUpMember::canJoin);
}

int ModelHiddenFamily::getThroughedMaxDifficulty() const {
    const int family = familyOf(history);
    // With nine hosts in family 3, a history of 309 gives 3 and 305 gives 2. A history of 0 gives
    // 0, not -1.
    return family > 0 && indexOf(history) >= countHosts(family) ? family : std::max(0, family - 1);
}

std::vector<int> ModelHiddenFamily::getChests() const {
    std::vector<int> chests;
    for (int family = 1; family <= getThroughedMaxDifficulty(); family++)
        if (std::ranges::find(buys, family) == buys.end()) chests.push_back(family);
    return chests;
}

int ModelHiddenFamily::getFurthestFamily() const {
    const int family = std::max(1, familyOf(history));
    // When the furthest family is finished, the run may already stand in the next one: 309 beaten
    // and host 401 give 4. With nothing beaten yet it is family 1.
    return run && indexOf(history) >= countHosts(family) ? std::max(family, familyOf(run->host)) : family;
}

// --- The team

SpecialLineUp ModelHiddenFamily::getLineUp() {
    return {.candidates =
                [this](auto take) {
                    // The callback is kept as well as called, so that later answers from the
                    // server reach the line-up, too.
                    showMembers = take;
                    take(getMembers());
                },
            .change = [this](int64_t id, int place,
                             auto answered) { changeEmbattle_REQ(id, place, std::move(answered)); },
            .fight = [this](auto answered) { fight(std::move(answered)); },
            .tips = TableMetaHelper::getSystemByKey("CHALLENGE_MIN_LEVEL").text() +
                    "级以上伙伴能参加隐藏世家试炼",
            .whenFull = TableMetaHelper::getClientByKey("HiddenFamily_MaxPartner_OnEmbattle").text(),
            .whenEmpty = TableMetaHelper::getClientByKey("HiddenFamily_NoPartner_OnFight").text()};
}

// Whoever has fallen leaves his place to others.
std::vector<LineUpMember> ModelHiddenFamily::getMembers() const {
    // Partners below this level are left out entirely, so they count neither for the line-up nor
    // for isLost().
    const double lowest = TableMetaHelper::getSystemByKey("CHALLENGE_MIN_LEVEL").number();
    std::vector<LineUpMember> members;
    if (!run) return members;
    for (const FamilyMember& member : run->details)
        if (member.level >= lowest)
            members.push_back({.id = member.sequence,
                               .fatherid = member.fatherId,
                               .level = member.level,
                               .quality = member.quality,
                               .position = member.isFallen() ? 0 : member.position,
                               .canJoin = !member.isFallen(),
                               .health = member.getHealth(),
                               .hp = member.hp});
    return members;
}

void ModelHiddenFamily::changeEmbattle_REQ(int64_t sequence, int position,
                                           std::function<void(bool)> answered) {
    // The places change here only when the server has answered, as that answer brings no new list.
    askEach(
        "13.1", Record{{"sequence", sequence}, {"position", position}},
        [=, this](const Value&) { placePartner(sequence, position); }, std::move(answered));
}

// Who stood there gets the partner's old place.
void ModelHiddenFamily::placePartner(int64_t sequence, int position) {
    auto moved = std::ranges::find(run->details, sequence, &FamilyMember::sequence);
    if (moved == run->details.end()) return;
    // His new place is set before the loop, which is why the loop has to leave him out by his
    // number. Moving from 2 to 5 sends whoever stood on 5 to 2; coming from 0, he sends him to 0.
    const int before = std::exchange(moved->position, position);
    for (FamilyMember& other : run->details)
        if (position > 0 && other.position == position && other.sequence != sequence) other.position = before;
}

// --- What the player does

// The rewards follow the battle: see FamilyRewards.
void ModelHiddenFamily::fight(Done done) {
    // A second challenge is refused while one is under way; done is called in any case.
    if (!run || fighting) return done(false);
    // Set before the request, because its answer already moves the run on to the state after the
    // battle.
    setFighting(true);
    requestFight({.service = "13.2",
                  .cause = FIGHT_REASON_YINCANGSHIJIA,
                  .asker = run->host,
                  .map = getHiddenFamilyDicById(familyOf(run->host))["fightScene"].text(),
                  .canSkip = run->host <= history,
                  .answered =
                      [this, done](const Value& answer) {
                          take(answer);
                          // No battle follows a failed challenge, so the mark is taken back here.
                          // After a success it stays set until the rewards are over.
                          if (!succeeded(answer)) setFighting(false);
                          done(succeeded(answer));
                      },
                  .lookAgain = [this] { getDetails_REQ(); }});
}

void ModelHiddenFamily::resetRun_REQ(Done done) {
    ask(
        "13.3", {}, [this](const Value& answer) { take(answer); },
        [this, done = std::move(done)](bool succeeded) {
            // Raised after a failure as well, and before done, so the views are up to date when
            // the caller hears of it.
            raise(RUN_CHANGED);
            if (done) done(succeeded);
        });
}

void ModelHiddenFamily::chooseBonus_REQ(const Property& bonus, Done done) {
    ask(
        "13.4", Record{{"addCode", bonus.id}},
        [this, bonus](const Value&) {
            // The schedule must change before the news goes out: the view of the choice closes
            // only when it finds no bonus owed.
            run->schedule = FamilyRun::GoesOn;
            run->additions = addProperties(std::move(run->additions), {bonus});
            raise(RUN_CHANGED);
        },
        std::move(done));
}

void ModelHiddenFamily::buySomething_REQ(int family, Done done) {
    ask(
        "13.6", Record{{"familyKey", family}}, [this, family](const Value&) { buys.push_back(family); },
        [this, done = std::move(done)](bool succeeded) {
            // The caller hears of it before the news goes out, since that news closes the chest
            // view when its last chest is sold. The purchase is already entered, so getChests()
            // leaves it out by then.
            done(succeeded);
            if (succeeded) raise(RUN_CHANGED);
        });
}
