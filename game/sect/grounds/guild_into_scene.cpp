#include "game/sect/grounds/guild_into_scene.h"

#include "game/sect/grounds/guild_scene.h"
#include "game/sect/model_guild.h"
#include "game/stage/views_manager.h"

static constexpr double FADING = 0.5, CHANGES = 0.5, LEFT = 1, CLEARS = 1.5;

void GuildIntoScene::show(Way way) {
    viewsManager().addToTop(std::make_shared<GuildIntoScene>(way));
}

GuildIntoScene::GuildIntoScene(Way way) : BaseView(moduleName) {
    loadLayout("guildIntoScene");
    setText("labelScene", way == Way::In ? "正在进入宗门" : "正在退出宗门");
    getWidget("cover").run(
        sequence(fadeTo(FADING, 255), delay(CLEARS - FADING), fadeTo(FADING, 0), call([this] { remove(); })));
    if (way == Way::In) {
        after(CHANGES, [] {
            model<ModelGuild>().events.trigger(ModelGuild::SECT_ENTERED);
            open<GuildScene>();
        });
    } else {
        after(CHANGES, [] { model<ModelGuild>().events.trigger(ModelGuild::HALL_CLOSES); });
        after(LEFT, [] { raise(Event::GUILD_EXIT_GUILD); });
    }
}
