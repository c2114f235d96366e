/*
 * Ties the battle to the session: declares the fields of its two services, registers its scene,
 * offers results for several causes and listens to two pushes. A report comes as push 9.100 and
 * goes straight to FightController, while 2.103 is only kept in ModelFight to be read later.
 */
#include "game/battle/fight_controller.h"
#include "game/battle/fight_scene.h"
#include "game/battle/model_fight.h"
#include "game/link/service_meta.h"
#include "game/session/rooms.h"

// How the battles of most rooms end. A room that wants something else offers it itself.
static void offerResults(Rooms& rooms) {
    for (int cause : {FIGHT_REASON_YINCANGSHIJIA, FIGHT_REASON_JINJICHANG, FIGHT_REASON_YINXIONGSHILIAN,
                      FIGHT_REASON_XUEGUGONGFA, FIGHT_REASON_HOUGONGDUOAI, FIGHT_REASON_EXPLORE})
        rooms.offer(FightKind{.cause = cause,
                              .showResult = [](const FightReport& report) { showChallengeResult(report); }});
    // After a victory the story goes on at once.
    rooms.offer(FightKind{.cause = FIGHT_REASON_JUQING, .showResult = [](const FightReport& report) {
                              // Only a defeat gets the window here.
                              if (!report.isWon()) return showChallengeResult(report);
                              // No window opens whose closing could end the battle, so the event
                              // is raised directly.
                              raise(Event::FIGHT_RESULT_CLOSE);
                          }});
}

void installBattle(Rooms& rooms) {
    using ServiceMeta::add;
    // The lists are nested: hits lie in an action, and actions in a bout of 9.100, so they are
    // built from the inside out.
    const AnswerField hits = listOf("skillReports", {"sequence", "continued", "targeterId", "effectValue",
                                                     "power", "extraValue", "effectType", "fiveValue"});
    const AnswerField actions =
        listOf("actions",
               {"executorId", "baseSkillId", "actionType", hits,
                listOf("befallEffects", {"targeterId", "effectId", "effectTypeId", "effectValue"}),
                listOf("newlyEffects", {"targeterId", "effectId", "effectTypeId", "sequence", "effectValue"}),
                listOf("clearEffects", {"targeterId", "effectId", "effectTypeId"})});
    add("9.0", "重播战报", {"reportId"}, {"message"});
    add("9.100", "战报", {},
        {"message", "endType",
         listOf("fighters", {"number", "camp", "baseMemberId", "name", "maxHp", "initHp", "level", "position",
                             "quality", "power"}),
         listOf("boutReports", {"boutIndex", actions}), "harmTotals", "fightCause", "something", "start",
         listOf("officers", {"npc", "avatar", "name"}), "reportId"});
    rooms.addScene<FightScene>("FightScene");
    offerResults(rooms);
    // Each push replaces the one before it; nothing is added up.
    rooms.onPush("2.103", [](const Value& push) { model<ModelFight>().expChangeData = push; });
    rooms.onPush("9.100", [](const Value& push) { model<FightController>().startFight(push); });
}
