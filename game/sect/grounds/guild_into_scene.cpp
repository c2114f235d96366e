/*
 * Lays a cover with a line of text over the screen, runs a given change while it is opaque, and
 * removes itself after fading out. Entering and leaving differ in text, moment and change.
 */
#include "game/sect/grounds/guild_into_scene.h"

#include "game/sect/grounds/guild_scene.h"
#include "game/stage/views_manager.h"

// ENTERS and LEAVES have to lie between FADING and CLEARS, in seconds: the cover is opaque from
// 0.5, begins to fade at 1.5 and is gone at 2.
static constexpr double FADING = 0.5, ENTERS = 0.5, LEAVES = 1, CLEARS = 1.5;

GuildIntoScene::GuildIntoScene(const std::string& words, double moment, std::function<void()> change)
    : BaseView(moduleName) {
    loadLayout("guildIntoScene");
    setText("labelScene", words);
    getWidget("cover").run(
        sequence(fadeTo(FADING, 255), delay(CLEARS - FADING), fadeTo(FADING, 0), call([this] { remove(); })));
    after(moment, std::move(change));
}

void GuildIntoScene::enter(BaseView& from) {
    viewsManager().addToTop(
        std::make_shared<GuildIntoScene>("正在进入宗门", ENTERS, [from = Weak<BaseView>(&from)] {
            if (from) from->close();
            open<GuildScene>();
        }));
}

void GuildIntoScene::leave() {
    viewsManager().addToTop(
        std::make_shared<GuildIntoScene>("正在退出宗门", LEAVES, [] { raise(Event::GUILD_EXIT_GUILD); }));
}
