#include "game/sect/grounds/guild_scene.h"

#include "engine/widgets/scroll_view.h"
#include "game/common/keep_looking.h"
#include "game/sect/boss/guild_fight.h"
#include "game/sect/boss/model_guild_boss.h"
#include "game/sect/grounds/guild_into_scene.h"
#include "game/sect/hall/guild_view.h"
#include "game/sect/marks.h"
#include "game/sect/model_guild.h"
#include "game/sect/sacrifice/guild_scrifice.h"
#include "game/sect/sacrifice/model_sacrifice.h"
#include "game/stage/alert_view.h"
#include "game/start/app.h"

#include <algorithm>

static void openShop() {
    const Module* shop = app().rooms.find(MODULE_SHOP_GUILD);
    shop ? shop->open() : AlertView::showMessage("尚未开放");
}

GuildScene::GuildScene(Value given) : BaseView(moduleName, std::move(given)) {
    loadSheet("guild0");
    loadLayout("guildScene");
    setHandle("btnBack", [this] { close(); });
    showValley();
    setHandle("building1", [] { popup<GuildFight>(); });
    setHandle("building2", [] { popup<GuildView>(); });
    setHandle("building3", [] { popup<GuildScrifice>(); });
    setHandle("building4", openShop);

    listen(model<ModelGuild>(), ModelGuild::LEFT, GuildIntoScene::leave);
    // Nothing of the sect stays open for who isn't in it any more.
    listen(Event::GUILD_EXIT_GUILD, [this] { closeWithWindows(); });
    listen(model<SectMarks>(), SectMarks::CHANGED, [this] { showMarks(); });
    showMarks();
    // What all members do, for the marks here and for whatever window is open over them. What that asks for
    // itself goes first.
    byTheWay([this] {
        keepLooking(*this, [] {
            model<ModelGuild>().reqGuildData();
            model<ModelGuildBoss>().reqGuildFightData();
            model<ModelSacrifice>().reqScrificeData();
        });
    });
}

// As wide as its picture, which grows where it wouldn't fill the screen. The buildings stand in the middle.
void GuildScene::showValley() {
    auto& map = getWidget<ScrollView>("mapScrollView");
    Widget& valley = getWidget("valley");
    const Size room = map.getSize(), whole = valley.getSize();
    valley.setScale(std::max({1.0f, room.width / whole.width, room.height / whole.height}));
    const float width = valley.boundingBox().width;
    map.setContentSize({width, room.height});
    for (Widget* part : {&valley, &getWidget("buildings")}) {
        part->setAnchor(0.5f, 1);
        part->setPosition(width / 2, room.height);
    }
    map.scrollTo(50);
}

void GuildScene::showMarks() {
    const auto& marks = model<SectMarks>();
    setVisible("mark1", marks.bosses);
    setVisible("mark2", marks.hall);
    setVisible("mark3", marks.sacrifice);
    setVisible("mark4", marks.shop);
}
