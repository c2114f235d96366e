/*
 * Lists the sects in the order in which ModelGuild holds them, and shows the place of the player's
 * own. The rows are filled by refresh alone, which waits for GUILD_REFERSH_GUILDLIST, while
 * keepLooking sends the requests.
 */
#include "game/sect/hall/guild_rank.h"

#include "game/common/keep_looking.h"
#include "game/sect/medals.h"
#include "game/sect/model_guild.h"

#include <algorithm>

GuildRank::GuildRank(Value given) : BaseView(moduleName, std::move(given)) {
    loadSheet("guild0");
    loadLayout("guildExportRank");
    setHandle("btnClose", [this] { close(); });
    listen(model<ModelGuild>(), ModelGuild::GUILD_REFERSH_GUILDLIST, [this] { refresh(); });
    keepLooking(*this, [] { model<ModelGuild>().reqGuildListData(); });
}

void GuildRank::refresh() {
    const auto& sects = model<ModelGuild>().getSects();
    const Sect* own = model<ModelGuild>().getSect();
    auto found = std::ranges::find(sects, own ? own->key : 0, &SectEntry::key);
    // The place is the index plus one, so a sect at index 4 is fifth. rankText gets 0 when the
    // player's sect isn't in the list.
    setText("myRankLabel", rankText(found == sects.end() ? 0 : static_cast<int>(found - sects.begin()) + 1));
    fillList("ScrollView", sects, [](Cell& cell, const SectEntry& sect, int i) {
        showRankMark(cell, i + 1, SECT_MEDALS);
        cell.setPicture("head", "#Guild_add/zongmen_icon.png");
        cell.setText("labelLevel", "Lv." + std::to_string(sect.level));
        cell.setText("labelName", sect.name);
        cell.setText("labelLeader", "门主：" + sect.leader);
        cell.setText("labelValue", "宗门人数：" + sect.getMembers());
    });
}
