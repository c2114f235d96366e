/*
 * Works out what waits behind each of the four buildings. News from the three sect models and from
 * the shop's red circle all lead to refresh, which asks every source again instead of changing a
 * single flag, and sets the module's red point if at least one flag is set.
 */
#include "game/sect/marks.h"

#include "game/sect/boss/model_guild_boss.h"
#include "game/sect/model_guild.h"
#include "game/sect/sacrifice/model_sacrifice.h"
#include "game/session/def_modules.h"
#include "game/session/red_point.h"

SectMarks::SectMarks() {
    auto update = [this] { refresh(); };
    listen(home.get<ModelGuildBoss>(), ModelGuildBoss::CHANGES, update);
    listen(home.get<ModelSacrifice>(), ModelSacrifice::CHANGES, update);
    listen(home.get<ModelGuild>(),
           {ModelGuild::GONE, ModelGuild::GUILD_DATA_BACK, ModelGuild::GUILD_APPLYLIST_BACK}, update);
    listen(Event::SHOW_RED_CIRCLE, [this](const Value& news) {
        if (news["moudle"] == MODULE_SHOP_GUILD) refresh();
    });
}

void SectMarks::refresh() {
    const auto& campaign = home.get<ModelGuildBoss>();
    bosses = campaign.checkGuildFightBoxRed() || campaign.checkGuildFightBossRed();
    hall = home.get<ModelGuild>().checkGuildRed();
    sacrifice = home.get<ModelSacrifice>().checkScrificRed();
    shop = getModuleOperateState(MODULE_SHOP_GUILD);
    showRedPoint(MODULE_GUILD, bosses || hall || sacrifice || shop);
    // Raised last, so that listeners find all four flags settled.
    raise(CHANGED);
}
