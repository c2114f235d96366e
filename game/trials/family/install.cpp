/*
 * Connects the hidden families to the rest of the game: it declares their services, opens their
 * view and hooks into fights. A battle passes through in order: before marks the model as
 * fighting, showResult lists the partners' wounds, and the step after the fight hands over to
 * FamilyRewards.
 */
#include "game/account/level_news.h"
#include "game/battle/fights.h"
#include "game/link/service_meta.h"
#include "game/session/rooms.h"
#include "game/stage/guide_manager.h"
#include "game/trials/family/family_rewards.h"
#include "game/trials/family/hidden_family_view.h"
#include "game/trials/family/model_hidden_family.h"

static void addServices() {
    using ServiceMeta::add;
    // Shared by the three services that answer with the whole run: asking, fighting and resetting.
    // The other three answer with a message alone, so ModelHiddenFamily has to make their changes
    // to its own data.
    const std::vector<AnswerField> run = {
        "message",
        "practiceId",
        "monsterIndex",
        "schedule",
        "history",
        "resetCount",
        listOf("details", {"sequence", "fatherId", "position", "hp", "maxhp", "level", "quality"}),
        "totals",
        "additions",
        "buys"};
    add("13.0", "查询隐藏世家", {}, run);
    add("13.1", "隐藏世家布阵", {"sequence", "position"}, {"message"});
    add("13.2", "挑战隐藏世家", {}, run);
    add("13.3", "重置隐藏世家", {}, run);
    add("13.4", "选择加成", {"addCode"}, {"message"});
    add("13.6", "购买首通宝箱", {"familyKey"}, {"message"});
}

// Under each partner stands how he came out of it. What was won lies in the host's chest.
static void showResult(const FightReport& report) {
    showChallengeResult(report, {.hasAwards = false, .partnerLine = [](int baseId) {
                                     const FamilyMember* partner =
                                         model<ModelHiddenFamily>().getPartner(baseId);
                                     // A partner who isn't in the run counts as 0 percent, just
                                     // like a fallen one. Whoever stands has at least 1, so 0 is
                                     // enough to mark him as out.
                                     const int health = partner ? partner->getHealth() : 0;
                                     return ChallengeLines::PartnerLine{.text = std::to_string(health) + "%",
                                                                        .percent = static_cast<float>(health),
                                                                        .isOut = health == 0};
                                 }});
}

void installHiddenFamilies(Rooms& rooms) {
    addServices();
    rooms.add({.number = MODULE_HIDDENFAMILY, .open = [] { createWithMask<HiddenFamilyView>(); }});
    rooms.offer(OpeningGuide{MODULE_HIDDENFAMILY, 305});
    // Whoever has been there sees what a new day brings.
    rooms.onEnterGame(DataTurn::HeroTrial, MODULE_HIDDENFAMILY, [] {
        // A player who hasn't opened the families since the start has no run here, and nothing is
        // asked for him.
        if (model<ModelHiddenFamily>().getRun()) model<ModelHiddenFamily>().getDetails_REQ();
    });
    rooms.offer(FightKind{.cause = FIGHT_REASON_YINCANGSHIJIA,
                          .showResult = showResult,
                          .before = [](const Value&, const std::function<void()>& go) {
                              // The mark is set before the battle goes on, so that views hold back
                              // their changes from its first moment. fight() has set it already
                              // for challenges it sends itself; setting it twice does no harm.
                              model<ModelHiddenFamily>().setFighting(true);
                              go();
                          }});
    rooms.offer(AfterFight{[](const Value& end, const std::function<void()>& over) {
        return model<FamilyRewards>().show(end, over);
    }});
}
