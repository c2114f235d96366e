#include "game/link/service_meta.h"
#include "game/start/rooms.h"

void installPartners(Rooms&) {
    const std::vector<AnswerField> partner = {"fatherid",
                                              "id",
                                              "leader",
                                              "level",
                                              "realm",
                                              "hp",
                                              "attack",
                                              "defense",
                                              "power",
                                              "stunt",
                                              "crit",
                                              "tenacity",
                                              "hedge",
                                              "accuracy",
                                              "quality",
                                              "fives",
                                              "exps",
                                              "combat",
                                              "position",
                                              "minCombos",
                                              "maxCombos",
                                              "equips",
                                              listOf("skills", {"id", "fatherKey", "level"})};
    ServiceMeta::add("2.4", "查询伙伴列表", {}, {"message", listOf("partners", partner), "tatters"});
    ServiceMeta::add("2.108", "获得新伙伴", {}, {"message", listOf("partners", partner), "changeType"});
    // Of what a push leaves out, nothing has changed.
    ServiceMeta::add(
        "2.100", "伙伴属性变化", {},
        {"message",
         listOf("changes", {"id", "realm", "hp", "attack", "defense", "power", "stunt", "crit", "tenacity",
                            "hedge", "accuracy", "quality", "fives", "combat", "minCombos", "maxCombos"}),
         "changeType"});
    ServiceMeta::add("2.104", "伙伴经验变化", {},
                     {"message", listOf("changes", {"heroKey", "level", "exps"})});
    ServiceMeta::add("2.106", "伙伴装备变化", {}, {"message", listOf("changes", {"heroKey", "equips"})});
}
