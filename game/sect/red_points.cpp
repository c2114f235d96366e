/*
 * Joins what the sect's models and its shop report into one red point for the town, and raises
 * MARKS_CHANGED for those that show the four marks singly.
 */
#include "game/sect/red_points.h"

#include "game/sect/boss/model_guild_boss.h"
#include "game/sect/model_guild.h"
#include "game/sect/sacrifice/model_sacrifice.h"
#include "game/session/def_modules.h"
#include "game/session/red_point.h"

SectMarks getSectMarks() {
    const auto& campaign = model<ModelGuildBoss>();
    return {.bosses = campaign.checkGuildFightBoxRed() || campaign.checkGuildFightBossRed(),
            .hall = model<ModelGuild>().checkGuildRed(),
            .sacrifice = model<ModelSacrifice>().checkScrificRed(),
            .shop = getModuleOperateState(MODULE_SHOP_GUILD)};
}

void refreshSectRed() {
    // The names are bound by position, so they have to follow the order of the fields in
    // SectMarks.
    const auto [bosses, hall, sacrifice, shop] = getSectMarks();
    showRedPoint(MODULE_GUILD, bosses || hall || sacrifice || shop);
    model<ModelGuild>().events.trigger(ModelGuild::MARKS_CHANGED);
}
