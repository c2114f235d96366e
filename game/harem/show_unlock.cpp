/*
 * Builds one scene from a row of the harem table and lets timed actions carry it to its end.
 * `show` adds it to the given node at order 100; the constructor loads the layout and starts all
 * the actions together, so their order on screen comes from their delays alone. The rings and the
 * name fade in around the figure, and then the view removes itself. Cleaning up also drops the
 * armature data of the glow.
 */
#include "game/harem/show_unlock.h"

#include "game/data/table_meta_helper.h"
#include "game/stage/effect_mgr.h"
#include "game/stage/skeleton_manager.h"

static constexpr const char *FLASH = "choukazhuanchang_1", *GLOW = "jiesuohougong2";
static constexpr double STAYS = 4, FADES = 0.5;
static constexpr float SIZE = 1.2f, STROLL = 0.8f;
// Where her feet are: below the screen, and when she has come.
static constexpr float BELOW = -760, HERE = -60;

void ShowUnlock::show(int beautyKey, Node& over) {
    auto shown = std::make_shared<ShowUnlock>(beautyKey);
    over.addChild(std::move(shown), 100);
}

ShowUnlock::ShowUnlock(int beautyKey) : BaseView(moduleName) {
    const Value row = TableMetaHelper::getRow(DIC_HAREM, beautyKey);
    loadLayout("haremUnlock");
    setPosition(0, 0);
    setPicture("roleNameImg", "res/img/queenname/" + row["nameImg"].text() + ".png");
    getWidget("black").run(fadeTo(0.3, 250));
    showRings();
    bringHer(row["animition"].text());
    // Fully there at 2.1 + 0.3 = 2.4 seconds, after the last ring, which is complete at 1.4 + 0.3
    // = 1.7.
    for (const char* name : {"Image_7", "roleNameImg"})
        getWidget(name).run(sequence(delay(2.1), fadeIn(0.3)));
    // The fade runs on the panel and not in this sequence, so the second delay has to wait for it:
    // fading starts at 4 seconds, removal comes at 4.5.
    run(sequence(delay(STAYS), call([this] { getWidget("Panel_16").run(fadeOut(FADES)); }), delay(FADES),
                 removeSelf()));
}

void ShowUnlock::onCleanup() {
    BaseView::onCleanup();
    EffectMgr::removeArmatureFileInfo(GLOW);
}

// One after the other they fade in, and all turn until the end.
void ShowUnlock::showRings() {
    struct Ring {
        const char* name;
        double at;
        float turn;
        double seconds;
    };
    // Each turn lasts at least 20 seconds, far longer than the view's 4.5, so no ring comes to
    // rest while it is seen. The sign of the angle sets the direction.
    for (const Ring& ring : {Ring{"Image_2", 0.5, 1000, 100}, Ring{"Image_4", 0.8, -1000, 70},
                             Ring{"Image_5", 1.1, 500, 30}, Ring{"Image_6", 1.4, -300, 20}}) {
        Widget& picture = getWidget(ring.name);
        picture.run(sequence(delay(ring.at), fadeIn(0.3)));
        picture.run(rotateTo(ring.seconds, ring.turn));
    }
}

void ShowUnlock::bringHer(const std::string& name) {
    Widget& panel = getWidget("rolePanel");
    const Vec2 middle{getWidget("Image_5").getPosition().x, getSize().height / 2};
    auto figure = SkeletonManager::getSkeletonByName(name);
    // Taken before the move, which leaves `figure` empty. The panel owns her from then on, and
    // `girl` only points to her.
    girl = figure.get();
    panel.addChild(std::move(figure));
    girl->setSkin("skin_zhengchang");
    girl->setTimeScale(STROLL);
    girl->setScale(SIZE);
    girl->play("anim_1", true);
    girl->setPosition(middle.x, BELOW);
    // She waits 0.4 seconds below the screen and rises 700 units in 0.1, then plays anim_3 once at
    // full speed before the slower loop returns.
    girl->run(sequence(delay(0.4), moveTo(0.1, {middle.x, HERE}), call([this] {
                           girl->setTimeScale(1);
                           girl->play("anim_3", false);
                           girl->onComplete = [this](const std::string&) {
                               girl->onComplete = {};
                               girl->setTimeScale(STROLL);
                               girl->play("anim_1", true);
                           };
                       })));

    auto flash = EffectMgr::getEffect(FLASH);
    flash->setPosition(middle);
    flash->run(sequence(delay(1), removeSelf()));
    panel.addChild(std::move(flash), 1);
    auto glow = EffectMgr::getEffect(GLOW, true);
    glow->setOpacity(0);
    glow->run(sequence(delay(1.5), fadeIn(0.2)));
    glow->setPosition(middle.x, middle.y - 225);
    glow->setScale(1.8f);
    // Behind her.
    panel.addChild(std::move(glow), -1);
}
