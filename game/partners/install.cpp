/*
 * Ties the partners to the rest of the game. installPartners first describes the requests and
 * pushes by number, with the fields they carry, then hands Rooms the partner list, the tutorial's
 * targets, the push handlers and what refreshes the tips. The handlers do no work of their own:
 * they pass the push to ModelRole, which changes its data and raises the events that windows
 * listen to. A lambda that needs the model looks it up when it runs, so none keeps a pointer to
 * it.
 */
#include "game/account/belongings.h"
#include "game/account/main_controller.h"
#include "game/link/service_meta.h"
#include "game/partners/details/character_view.h"
#include "game/partners/gear/equip_tab.h"
#include "game/partners/guide_marks.h"
#include "game/partners/list/character_list_view.h"
#include "game/partners/model_role.h"
#include "game/partners/skills/detail_skill_item.h"
#include "game/session/rooms.h"
#include "game/stage/guide_manager.h"

static void addServices() {
    using ServiceMeta::add;
    // One partner's record, shared by the list (2.4), the look at a single one (2.5) and the
    // newcomers (2.108). ModelRole::add reads the records of both lists, so a field added here
    // reaches it either way.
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
    add("2.4", "查询伙伴列表", {}, {"message", listOf("partners", partner), "tatters"});
    // 2.5 answers with one partner whose fields stand beside "message" instead of inside a list,
    // hence a copy with that name put in front.
    std::vector<AnswerField> looked = partner;
    looked.insert(looked.begin(), "message");
    add("2.5", "查看伙伴", {"mercenaryId"}, looked);
    add("2.20", "查看玩家", {"roleKey"},
        {"message", "roleKey", "name", "avatar", "level", "combat", "viplv", "realm", "offlineTime", "online",
         "organize", "sex"});
    add("2.108", "获得新伙伴", {}, {"message", listOf("partners", partner), "changeType"});
    // Of what a push leaves out, nothing has changed.
    add("2.100", "伙伴属性变化", {},
        {"message",
         listOf("changes", {"id", "realm", "hp", "attack", "defense", "power", "stunt", "crit", "tenacity",
                            "hedge", "accuracy", "quality", "fives", "combat", "minCombos", "maxCombos"}),
         "changeType"});
    // Here and in 2.106 a partner is told by "heroKey", in 2.100 by "id". The handlers in
    // ModelRole look him up by just these names, so they must change together.
    add("2.104", "伙伴经验变化", {}, {"message", listOf("changes", {"heroKey", "level", "exps", "change"})});
    add("2.106", "伙伴丹药变化", {}, {"message", listOf("changes", {"heroKey", "equips"})});
    add("2.6", "伙伴境界提升", {"mercenaryId"},
        {"message", "beforeRealm", "afterRealm", "beforeCombat", "afterCombat"});
    add("2.7", "合成伙伴", {"fatherKey"}, {"message"});
    add("2.10", "伙伴品质提升", {"partnerId"},
        {"message", "equips", "beforeQuality", "afterQuality", "beforeCombat", "afterCombat"});
    add("6.1", "技能升级", {"skillKey", "cId"}, {"message", "level"});
    add("7.0", "服用丹药", {"partnerId", "baseEquipId"}, {"message"});
    add("7.1", "一键服用", {"partnerId"}, {"message"});
}

// The tutorial opens the window of the first partner of the line-up.
static GuidedWork workInWindow(std::string_view view, ModelRole::Tip tip) {
    // The test is made whenever the lambda is called, so it follows the line-up and the tips of
    // that moment. With nobody placed, firstPlaced gives nullptr and the answer is no. A tip that
    // only another partner has doesn't count, as the tutorial wouldn't open his window.
    return {std::string(view), [tip](GuideTarget&) {
                const Partner* partner = GuideMarks::firstPlaced();
                return partner &&
                       std::ranges::count(model<ModelRole>().getCharacterTipData(partner->id), tip) > 0;
            }};
}

void installPartners(Rooms& rooms) {
    addServices();
    rooms.offer(workInWindow(CharacterTabEquipView::moduleName, ModelRole::FillSlot));
    rooms.offer(workInWindow(CharacterDetailSkillItem::moduleName, ModelRole::RaiseSkill));
    rooms.add({.number = MODULE_CHARACTER_LIST,
               .open = [] { createWithMask<CharacterListView>({}, {.opacity = 204, .keepShown = true}); },
               .button = "btnCharacter",
               .redPoint = "btnCharacterRed"});
    // Diamonds, gold and stamina.
    rooms.showBars(CharacterView::moduleName, {.resource = {1, 2, 3}});
    // 2.100, 2.104 and 2.106 change partners whom the player already has and pass over the others.
    // 2.108 adds new ones, and is ignored until a list has been taken.
    rooms.onPush("2.100", [](const Value& push) { model<ModelRole>().onCharacterPropertyChange(push); });
    rooms.onPush("2.104", [](const Value& push) { model<ModelRole>().onExpChange(push); });
    rooms.onPush("2.106", [](const Value& push) { model<ModelRole>().onEquipChange(push); });
    rooms.onPush("2.108", [](const Value& push) { model<ModelRole>().onCharacterNewNotify(push); });
    // reqListMercenary calls back after a failed answer too, so whoever waits here isn't held up
    // by it.
    rooms.offer(LastRequest{
        [](std::function<void()> answered) { model<ModelRole>().reqListMercenary(std::move(answered)); }});
    // Counts only the partners' own tips anew. Those of the line-up follow the team's level,
    // newcomers and the turn below.
    rooms.offer(BelongingsWatch{[] { model<ModelRole>().updateCharacterTipData(); }});
    rooms.onRefreshRedPoints(RedPointTurn::Partners, [] {
        model<ModelRole>().updateCharacterTipData();
        model<ModelRole>().updateBattleTipData();
    });
}
