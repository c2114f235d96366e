/*
 * Joins the sect to the rest of the game. installSect declares the services with their fields,
 * then registers the module, its fight result, the steps on entering the game and on refreshing
 * red points, and the handlers of pushes. Whether ModelUser has a sect decides which window
 * openSect shows, and whether entering asks for data or clears what ModelGuild held. The push
 * handlers hand over to ModelGuild, and an expulsion is also announced to the player.
 */
#include "game/account/model_user.h"
#include "game/battle/fights.h"
#include "game/link/service_meta.h"
#include "game/sect/boss/guild_fight_result.h"
#include "game/sect/boss/model_guild_boss.h"
#include "game/sect/entry/guild_enter_view.h"
#include "game/sect/grounds/guild_scene.h"
#include "game/sect/marks.h"
#include "game/sect/model_guild.h"
#include "game/sect/sacrifice/model_sacrifice.h"
#include "game/session/rooms.h"
#include "game/stage/alert_view.h"
#include "game/stage/views_manager.h"

// Each entry gives a service's number, its title, the fields sent and the fields answered. Field
// names are data shared with the other end of the line, so odd spellings such as soemthing and
// fithtCount have to stay letter for letter.
static void addServices() {
    using ServiceMeta::add;
    // One row in the list of 23.2. The player's own sect in 23.0 has a different set, with
    // internals, exploit and officeKey among them.
    const std::vector<AnswerField> sect = {"agencyKey", "agencyName", "ceoKey",  "ceoName",    "notice",
                                           "level",     "exps",       "members", "enterLimit", "applyCount"};
    // Part of the campaign in 23.12 and the whole matter of 23.18, so a change here reaches both
    // answers.
    const AnswerField damage =
        listOf("harmdetails", {"roleKey", "name", "avatar", "level", "combat", "harmValue"});
    // Nested in each monster of 23.12, and answered again by 23.15 when a chest is taken.
    const AnswerField chests = listOf("receives", {"index", "soemthing"});

    add("23.0", "查询宗门", {},
        {"message", "agencyKey", "agencyName", "ceoKey", "ceoName", "notice", "internals", "level", "exps",
         "enterLimit", "verify", "scaleValue", "members", "officeKey", "exploit"});
    add("23.1", "创建宗门", {"agencyName", "agencyNotice"}, {"message"});
    add("23.2", "查询宗门列表", {"agencyName"}, {"message", listOf("organizes", sect)});
    add("23.3", "申请加入宗门", {"organizeKey"}, {"message", "enter"});
    add("23.4", "处理宗门申请", {"applyKey", "accept"}, {"message"});
    add("23.5", "查询宗门申请", {},
        {"message", listOf("applies", {"applyKey", "roleKey", "name", "avatar", "level", "combat"})});
    add("23.6", "设置宗门", {"verify", "lv"}, {"message"});
    add("23.7", "修改宗门公告或名称", {"modifyType", "content"}, {"message"});
    add("23.8", "变更宗门职位", {"memberKey", "doType"}, {"message"});
    add("23.9", "逐出宗门成员", {"memberKey"}, {"message"});
    add("23.10", "退出宗门", {}, {"message"});
    add("23.11", "宗门祭祀", {"prayKey"}, {"message", "scaleValue", "level", "exps"});
    add("23.12", "查询宗门征战", {},
        {"message", "firstKey", "secondKey", "fithtCount", "sections", "victorys", damage,
         listOf("monsters", {"monsterKey", "lastValue", "bossBox", chests})});
    add("23.13", "设置明日征战", {"sectionKey"}, {"message"});
    add("23.14", "宗门征战", {"monsterKey"}, {"message", "lastValue"});
    add("23.15", "领取征战宝箱", {"monsterKey", "index"}, {"message", chests});
    add("23.16", "领取祭祀宝箱", {"baseKey"}, {"message"});
    add("23.17", "查询宗门祭祀", {},
        {"message", "prayTime", "prayKey", "prayString", "scaleValue", "totalCount"});
    add("23.18", "查询征战伤害", {}, {"message", damage});
    add("23.19", "查询宗门动态", {"organizeKey"},
        {"message", listOf("organizeNews", {"operater", "targeter", "doType", "createTime", "extraString"})});
    add("23.20", "查询宗门成员", {},
        {"message", listOf("memberList", {"roleKey", "name", "avatar", "level", "combat", "offlineTime",
                                          "dedication", "officeKey", "formations"})});
    // The services from here on have no fields to send: they are the pushes that installSect adds
    // handlers for.
    add("23.100", "宗门经验变化", {}, {"message", "level", "exps", "change", "levelup", "changeType"});
    add("23.101", "加入宗门", {}, {"message"});
    add("23.102", "宗门贡献变化", {}, {"message", "totalValue"});
    add("23.103", "被逐出宗门", {}, {"message"});
}

// The player's sect, or the way into one.
static void openSect() {
    // If the grounds are open already, going back to them keeps a second scene from being put on
    // top.
    if (viewsManager().returnTo(GuildScene::moduleName)) return;
    if (model<ModelUser>().getSect())
        open<GuildScene>();
    else
        createWithMask<GuildEnterView>({}, {.opacity = 204});
}

void installSect(Rooms& rooms) {
    addServices();
    rooms.add({.number = MODULE_GUILD, .open = openSect, .building = 8, .redPoint = "hao_8"});
    rooms.offer(FightKind{.cause = FIGHT_REASON_GUILDBOSS, .showResult = GuildFightResult::show});
    rooms.onEnterGame(DataTurn::Sect, MODULE_GUILD, [] {
        auto& guild = model<ModelGuild>();
        // ModelUser says how things stand now, while ModelGuild may still hold the sect from
        // before. If only the latter has one, the player is told; if neither has, he hears
        // nothing. The check reads the held sect, so it must come before onDeletGuild.
        if (!model<ModelUser>().getSect()) {
            // He has left, or was sent away, while the line was away.
            if (guild.getSect()) AlertView::showMessage("您已经不在宗门了");
            // This runs also when no sect was held, and the return keeps the three requests below
            // from going out for a player without one.
            return guild.onDeletGuild();
        }
        guild.reqGuildData();
        model<ModelGuildBoss>().reqGuildFightData();
        model<ModelSacrifice>().reqScrificeData();
    });
    // This works all the marks out anew, besides the refreshes that SectMarks does by itself on
    // news.
    rooms.onRefreshRedPoints(RedPointTurn::Sect, [] { model<SectMarks>().refresh(); });

    rooms.onPush("23.100", [](const Value& push) { model<ModelGuild>().updateGuildExp(push); });
    // 23.101 and 23.103 are declared with nothing but a message, so their handlers leave the push
    // unread.
    rooms.onPush("23.101", [](const Value&) { model<ModelGuild>().onAgreeGuild(); });
    rooms.onPush("23.102", [](const Value& push) { model<ModelGuild>().setExploit(push); });
    rooms.onPush("23.103", [](const Value&) {
        AlertView::showMessage("您已被逐出宗门");
        model<ModelGuild>().onDeletGuild();
    });
}
