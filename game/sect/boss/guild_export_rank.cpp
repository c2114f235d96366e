/*
 * Shows the damage ranking that ModelGuildBoss holds, together with the player's own place.
 * keepLooking is handed the request for the ranking, and the model's news draws the list again.
 */
#include "game/sect/boss/guild_export_rank.h"

#include "game/account/model_user.h"
#include "game/common/keep_looking.h"
#include "game/sect/boss/model_guild_boss.h"
#include "game/sect/medals.h"
#include "game/text/texts.h"

#include <algorithm>

GuildExportRank::GuildExportRank(Value given) : BaseView(moduleName, std::move(given)) {
    loadSheet("guild0");
    loadLayout("guildExportRank");
    setText("labelTitle", "伤害排行");
    setHandle("btnClose", [this] { close(); });
    listen(model<ModelGuildBoss>(), ModelGuildBoss::GUILD_UPDATE_EXPORTRANK, [this] { refresh(); });
    keepLooking(*this, [] { model<ModelGuildBoss>().reqExportData(); });
}

void GuildExportRank::refresh() {
    const auto& ranking = model<ModelGuildBoss>().getRanking();
    auto own = std::ranges::find(ranking, model<ModelUser>().getId(), &BossDamage::key);
    // The place is the position in the list plus one: index 2 gives 3. Whoever is not in it gets
    // 0, which cannot be a real place.
    setText("myRankLabel", rankText(own == ranking.end() ? 0 : static_cast<int>(own - ranking.begin()) + 1));
    setVisible("labelNobody", ranking.empty());
    // The model's order is the ranking, as nothing is sorted here.
    fillList("ScrollView", ranking, [](Cell& cell, const BossDamage& damage, int i) {
        showRankMark(cell, i + 1, SECT_MEDALS);
        showPerson(cell, damage.person);
        cell.setVisible("labelLeader", false);
        cell.setText("labelValue", "伤害：" + numStringFormat(damage.harm));
    });
}
