/*
 * Tells ServiceMeta which fields the answers of the valley's requests carry, and hooks the valley
 * into the rooms: window, red point, opening guide, bars, the work on entering the game, and
 * pushes. installRaid registers the services first and then hands over lambdas, which look up
 * their models when they run. A push about a lost stronghold goes to ModelSekkokuAttack, one about
 * a new friend to the red point.
 */
#include "game/link/service_meta.h"
#include "game/raid/model_raid_friends.h"
#include "game/raid/model_sekkoku_attack.h"
#include "game/raid/red_point.h"
#include "game/raid/result_codes.h"
#include "game/raid/valley/sekkoku_attack_main_view.h"
#include "game/session/def_modules.h"
#include "game/session/rooms.h"
#include "game/stage/alert_view.h"
#include "game/stage/guide_manager.h"

static void addServices() {
    using ServiceMeta::add;
    const std::vector<AnswerField> note = {"eventType", "eventKey", "noteTime", "something", "extras"};
    const AnswerField notes = listOf("captureNotes", note);
    const std::vector<AnswerField> capture = {"captureKey",      "roleKey",        "fatherKey",  "fettle",
                                              "heroKey",         "occupyTime",     "beginTime",  "velocity",
                                              "totalTime",       "exploreTime",    "defendTime", "negative",
                                              "lastExploreTime", "lastAttackTime", notes};
    // The fields come in by value, so "message" goes in front of a copy. The lists `capture` and
    // `note` stay without it, as they are also used nested inside other answers.
    auto answer = [](std::vector<AnswerField> fields) {
        fields.insert(fields.begin(), "message");
        return fields;
    };
    // A friend's strongholds carry the same fields as the player's own and three more. This is a
    // copy too, so 22.0 keeps the shorter list.
    std::vector<AnswerField> friends = capture;
    friends.insert(friends.end(),
                   {"exploreKey", "exploreQuality", listOf("formations", {"baseKey", "quality"})});
    add("22.0", "查询雪谷", {},
        {"message", listOf("captures", capture),
         listOf("peoples", {"heroKey", "fatherKey", "fettle", "position"}), "helpCount"});
    add("22.1", "调整据点站位", {"peopleKey", "position", "baseKey"}, {"message"});
    // RaidResult::ALREADY is named here and for 22.3 because ModelSekkokuAttack also takes over
    // the record that comes with such an answer.
    add("22.2", "攻打据点", {"baseKey"}, answer(capture), RaidResult::ALREADY);
    add("22.3", "据点探索", {"baseKey", "hours", "peopleKey"},
        {"message", "captureKey", "fatherKey", "fettle", "beginTime", "velocity", "totalTime", "heroKey",
         "exploreTime", "defendTime", "negative", notes},
        RaidResult::ALREADY);
    add("22.4", "帮助好友据点", {"captureKey"}, answer(note), RaidResult::HELPED_ALREADY);
    add("22.5", "领取据点奖励", {"baseKey", "etype"}, {"message"});
    add("22.6", "刷新据点收益", {"baseKey"}, {"message", "lastExploreTime", "lastAttackTime", notes});
    add("22.7", "查看好友雪谷", {"friendKey"}, {"message", listOf("captures", friends)});
    add("22.8", "查询好友雪谷", {},
        {"message",
         listOf("friends", {"friendKey", "avatar", "name", "level", "logouts", "haves", "explores", "defends",
                            "onece", "twoce"}),
         "helpCount"});
    add("22.100", "雪谷据点失守", {}, {"message", "fatherKey"});
}

void installRaid(Rooms& rooms) {
    addServices();
    rooms.add({.number = MODULE_SEKKOKU,
               .open = [] { createWithMask<SekkokuAttackMainView>(); },
               .redPoint = "hao_15"});
    rooms.offer(OpeningGuide{MODULE_SEKKOKU, 314});
    rooms.showBars(SekkokuAttackMainView::moduleName, {.resource = {1, 2, 4}});
    auto refresh = [] { model<RaidRedPoint>().initRedPoint(); };
    // The red point is reckoned when the reload has ended, well or not, so that it can use what
    // the valley has just told. `refresh` is captured by value, since these lambdas outlive
    // installRaid.
    rooms.onEnterGame(DataTurn::Raid, MODULE_SEKKOKU, [=] {
        model<ModelSekkokuAttack>().reload([=](bool) { refresh(); });
        // Sends nothing as long as no friend has been visited.
        model<ModelRaidFriends>().lookAgain_REQ();
    });
    rooms.onRefreshRedPoints(RedPointTurn::Raid, [] { model<RaidRedPoint>().resetRedPoint(); });
    rooms.onPush("22.100", [](const Value& push) {
        // fallCapture checks this as well, but the message below must not appear for a failed push
        // either.
        if (!succeeded(push)) return;
        model<ModelSekkokuAttack>().fallCapture(push);
        // The name comes from the tables and not from the model, which has dropped its record of
        // the stronghold by now.
        if (const Stronghold* lost = RaidTables::getCaptureRowDicById(push["fatherKey"].integer()))
            AlertView::showMessage(lost->name + "被敌人夺回了");
    });
    // Somebody has become a friend, who may need help.
    rooms.onPush("21.100", [=](const Value&) { refresh(); });
}
