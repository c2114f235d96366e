#include "game/battle/fight_controller.h"
#include "game/battle/fight_scene.h"
#include "game/link/service_meta.h"
#include "game/start/rooms.h"

void installBattle(Rooms& rooms) {
    using ServiceMeta::add;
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
    rooms.onPush("9.100", [](const Value& push) { model<FightController>().startFight(push); });
}
