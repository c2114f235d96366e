/*
 * Leads from a scrolling map to the sect's four buildings and marks those where something waits.
 * Every building's handler checks first that the player still has a sect, and only then opens its
 * window or the shop. Entering asks three models for their data once; after that MARKS_CHANGED
 * redraws the marks, and GUILD_EXIT_GUILD closes the scene.
 */
#include "game/sect/hall/guild_scene.h"

#include "engine/widgets/scroll_view.h"
#include "game/account/model_user.h"
#include "game/sect/boss/guild_fight.h"
#include "game/sect/boss/model_guild_boss.h"
#include "game/sect/members/guild_view.h"
#include "game/sect/model_guild.h"
#include "game/sect/red_points.h"
#include "game/sect/sacrifice/guild_scrifice.h"
#include "game/sect/sacrifice/model_sacrifice.h"
#include "game/stage/alert_view.h"
#include "game/start/app.h"

static void openShop() {
    const Module* shop = app().rooms.find(MODULE_SHOP_GUILD);
    shop ? shop->open() : AlertView::showMessage("尚未开放");
}

GuildScene::GuildScene(Value given) : BaseView(moduleName, std::move(given)) {
    loadSheet("guild0");
    loadLayout("guildScene");
    setHandle("btnBack", [this] { close(); });
    auto& map = getWidget<ScrollView>("mapScrollView");
    const Size valley = map.getContent().getSize();
    // Half of each side is the middle: content of 2000 by 1000 is centred on 1000, 500.
    map.showInMiddle({valley.width / 2, valley.height / 2});
    auto lead = [this](const char* building, auto open) {
        // open is captured by copy, since the handler outlives this call of lead.
        setHandle(building, [open] {
            // He was sent away while he stood here.
            if (!model<ModelUser>().getSect()) return AlertView::showMessage("您已被逐出宗门");
            open();
        });
    };
    lead("building1", [] { popup<GuildFight>(); });
    lead("building2", [] { popup<GuildView>(); });
    lead("building3", [] { popup<GuildScrifice>(); });
    lead("building4", openShop);

    listen(Event::GUILD_EXIT_GUILD, [this] { close(); });
    listen(model<ModelGuild>(), ModelGuild::MARKS_CHANGED, [this] { showMarks(); });
    model<ModelGuild>().reqGuildData();
    model<ModelGuildBoss>().reqGuildFightData();
    model<ModelSacrifice>().reqScrificeData();
}

void GuildScene::showMarks() {
    // These names are bound by position, so their order must match that of what getSectMarks
    // returns.
    const auto [bosses, hall, sacrifice, shop] = getSectMarks();
    setVisible("mark1", bosses);
    setVisible("mark2", hall);
    setVisible("mark3", sacrifice);
    setVisible("mark4", shop);
}
