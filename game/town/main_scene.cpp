/*
 * Puts the town on screen and connects it to the rest of the game: buttons and buildings open
 * whatever module app().rooms has for them, and events keep the figures, red points and chat
 * current. The constructor builds everything once, with the groups at the edges hidden. The first
 * onEnter with a role lets the island rise, and when that ends onSettled slides the groups in,
 * hangs the bars and sets canOpen. Later entries refresh the same objects and go straight to the
 * ambience.
 */
#include "game/town/main_scene.h"

#include "engine/engine.h"
#include "engine/sound/audio.h"
#include "game/account/main_controller.h"
#include "game/account/model_user.h"
#include "game/common/town_music.h"
#include "game/data/table_meta_helper.h"
#include "game/partners/model_role.h"
#include "game/session/config.h"
#include "game/session/red_point.h"
#include "game/stage/alert_view.h"
#include "game/stage/effect_mgr.h"
#include "game/stage/guide_manager.h"
#include "game/stage/views_manager.h"
#include "game/start/app.h"
#include "game/start/native_bridge.h"
#include "game/text/texts.h"
#include "game/town/main_scene_pre_loader.h"
#include "game/town/sky.h"

// What stands at the screen's left and at its right edge, and comes when the island has settled.
static constexpr const char* LEFT_GROUPS[] = {"layerRoleInfo", "layerTopLeft", "layerChat", "taskImg",
                                              "layerTask"};
static constexpr const char* RIGHT_GROUPS[] = {"layerTop"};
// How far outside its place a group starts before it slides in.
static constexpr float SLIDE = 260;
// Seconds after a building has opened during which canOpen stays false.
static constexpr double BETWEEN_TAPS = 0.2;

// What a module waits for, in the table's conditions.
static constexpr int STORY_CHAPTER = 1, ROLE_LEVEL = 5;

static constexpr const char* FINGER = "effect_juqingwenzi";
static constexpr double FINGER_SECONDS = 2;
// The slot in which showCopyFiger looks for its building.
static constexpr int DUNGEON = 5;

// --- Building it

MainScene::MainScene(Value given)
    : BaseScene("MainScene", moduleName, std::move(given)),
      island(makeIsland()),
      bars(*this),
      roleInfo(*this, bars),
      chatLine(getWidget<ScrollView>("chatScrollView"),
               [] {
                   // Looked up at the tap, so a missing chat module simply makes the tap do
                   // nothing.
                   if (const Module* chat = app().rooms.behind("btnChat")) chat->open();
               }),
      taskPrompt(*this, [this] { showCopyFiger(); }) {
    placeGroups();
    // The island reports every tapped building here, open or closed; openBuilding tells them
    // apart.
    island->onTap = [this](Building& building) { openBuilding(building); };
    refreshBuildings(false);
    refreshRedPoints();
    listenToNews();
}

// The layout comes first: everything else is found in it.
Island* MainScene::makeIsland() {
    // Runs while island, the first member, is being initialised. bars, roleInfo, chatLine and
    // taskPrompt find their widgets in the layout loaded here, so island has to stay declared
    // before them, and nothing in this method may touch them or groups. The sheet is loaded first
    // because Sky takes pictures from it.
    loadSheet("mainScene0");
    const Size screen = engine().stage.getSize();
    addChild(std::make_shared<Sky>(screen), -1);
    loadLayout("mainScene");
    bindButtons(getLayout());
    if (const Module* team = app().rooms.behind("layerHead")) setHandle("layerHead", team->open);
    auto& map = getWidget("layerMap");
    // Undoes the layout's own offset: with the layout at x = 100 the map goes to -100, and so
    // begins at the screen's left edge. The bounding box is read while the old anchor still holds;
    // its y is the lower edge, which is what the position means once the anchor is (0, 0).
    map.setPosition(-getLayout().getPosition().x, map.boundingBox().y);
    map.setAnchor(0, 0);
    map.setSize({screen.width, map.getSize().height});
    auto* made = map.add<Island>(map.getSize());
    map.addChild(makePetals(screen), 2);
    return made;
}

// Every button opens the module that has claimed it; one that nobody has claimed isn't there.
void MainScene::bindButtons(const Node& below) {
    // Walks the whole tree, including what lies inside a button, whether or not that button stays
    // visible.
    for (auto& child : below.getChildren()) {
        if (auto* button = dynamic_cast<Button*>(child.get())) {
            const Module* module = app().rooms.behind(button->getName());
            button->setVisible(module);
            if (module) addWidgetTouchEventListener(*button, module->open);
        }
        bindButtons(*child);
    }
}

// Moves the groups from the layout's edges out to the screen's: with a margin of 100 the left ones
// go 100 to the left and the right one 100 to the right. The positions set here are the homes to
// which onSettled later slides them, so it has to run first.
void MainScene::placeGroups() {
    const float margin = getLayout().getPosition().x;
    auto place = [&](const char* name, float aside) {
        Node& group = getWidget(name);
        group.setPosition(group.getPosition() + Vec2{aside, 0});
        group.setVisible(false);
        groups.push_back(&group);
    };
    for (const char* name : LEFT_GROUPS) place(name, -margin);
    for (const char* name : RIGHT_GROUPS) place(name, margin);
}

void MainScene::listenToNews() {
    // It keeps what the rooms say, so it has to hear them first.
    session().get<MainController>();
    listen(Event::NOTIFY_RESOURCE_UPDATE, [this] { roleInfo.updateResource(); });
    listen(Event::NOTIFY_ROLE_COMBAT_UPDATE, [this] { roleInfo.updateCombat(); });
    listen(Event::NOTIFY_TROOPS_LEVEL_UPDATE, [this] {
        roleInfo.updateTroopsLevel();
        // A higher level has room for more stamina.
        roleInfo.updateResource();
    });
    listen(Event::VIP_LEVEL_UP, [this] { roleInfo.updateVip(); });
    listen(Event::HEAD_ICON_USE_SUCCESS, [this] { roleInfo.updateHeadIcon(); });
    // A module that opens during play can add entries to the bars and open a building, this time
    // with the celebration that the constructor leaves out.
    listen(Event::NOTIFY_MODULE_OPEN, [this] {
        bars.refresh(viewsManager().getCurrentView());
        refreshBuildings(true);
    });
    listen(Event::MODULE_GOTO, [this](const Value& request) { onModuleGoto(request); });
    listen({Event::SHOW_RED_CIRCLE, Event::PAY_DATA_UPDATE, Event::ACTIVITY_REWARD_SUCCESS,
            Event::ACTIVITY_CARNIVAL_DATA_UPDATE},
           [this] { refreshRedPoints(); });
    listen(Event::CHATMESSAGE, [this] { showChat(); });
    listen(Event::SHOW_MAINSCENE_TASKUI, [this] { taskPrompt.refresh(); });
    listen(Event::SHOW_BAG_EFFECT, [this] {
        if (Node* bag = bars.find("btnBag")) bag->run(sequence(scaleTo(0.1, 1.2f), scaleTo(0.1, 1)));
    });
    // Switches touch for four entries of the bars. A name that the bars don't have, or that isn't
    // a widget, is passed over.
    auto setEntries = [this](bool enabled) {
        for (const char* name : {"btnPractice", "btnBag", "btnEmbattle", "btnCharacter"})
            if (auto* button = dynamic_cast<Widget*>(bars.find(name))) button->setTouchEnabled(enabled);
    };
    // Despite its name this event turns touch off; RESUME_MAIN_BUTTON turns it on again. The
    // lambdas copy setEntries because it is a local that ends with this method.
    listen(Event::ENABLED_MAIN_BUTTON, [=] { setEntries(false); });
    listen(Event::RESUME_MAIN_BUTTON, [=] { setEntries(true); });
    // Modules bring listeners of their own, which are registered with the scene like the ones
    // above.
    for (auto& [event, handler] : app().rooms.inTown) listen(event, handler);
}

// --- Coming and going

void MainScene::onEnter() {
    BaseScene::onEnter();
    showChat();
    // Without a role there is nothing to show yet, and hasEntered stays false, so the island still
    // rises on the first entry that has one.
    if (model<ModelUser>().isRole()) {
        roleInfo.refresh();
        refreshRedPoints();
        bars.refresh(viewsManager().getCurrentView());
        // exchange returns the old value and stores true, so the rise runs once for each scene
        // object. On that entry onSettled starts the ambience; on later ones it is started here.
        if (!std::exchange(hasEntered, true))
            island->rise([this] { onSettled(); });
        else
            startAmbience();
    }
    playTownMusic();
    if (auto* chat = app().rooms.offered<WorldMessages>()) chat->townEntered();
}

// What stopped the town may have closed while it wasn't on stage.
void MainScene::startAmbience() {
    if (viewsManager().getCurrentModuleName().module == moduleName) island->startAmbience();
}

void MainScene::showChat() {
    if (auto* said = app().rooms.offered<WorldMessages>()) chatLine.show(said->get());
}

void MainScene::onSettled() {
    const float middle = getLayout().getSize().width / 2;
    for (Node* group : groups) {
        // Home has to be read before the group is moved aside. In a layout 1280 wide the middle is
        // 640: a group at x = 100 starts at -160 and one at x = 900 starts at 1160, and both reach
        // their homes in 0.4 seconds.
        const Vec2 home = group->getPosition();
        group->setPosition(home + Vec2{home.x < middle ? -SLIDE : SLIDE, 0});
        group->setVisible(true);
        group->run(eased(ease::out(3), moveTo(0.4, home)));
    }
    roleInfo.updateCombat();
    // Has to come after the loop, which has just made taskImg and layerTask visible: refresh hides
    // them again when there is no wish to show.
    taskPrompt.refresh();

    // The views manager keeps these callbacks and they capture this, so each goes through the
    // scene's lifetime guard.
    viewsManager().setTown(
        {.refreshUIElement = lifetime().guard([this](const std::string& module) { bars.refresh(module); }),
         .stopMainActions = lifetime().guard([this] { island->stopAmbience(); }),
         .recoverMainActions = lifetime().guard([this] { island->startAmbience(); })});
    bars.hang();
    bars.refresh(viewsManager().getCurrentView());
    // Taps may open buildings from here on, when the island stands still and the bars are in
    // place.
    island->canOpen = true;
    startAmbience();
    session().get<GuideManager>().addInstance(moduleName, *this);

    session().get<MainController>().checkRedTipsFromcacheBaseData();
    viewsManager().clearCache(true);
    // The host learns the user and the server only on iOS, and only when an SDK other than "nosdk"
    // is configured.
    if (NativeBridge::isPlatform("ios") && ::config().SDK_NAME != "nosdk")
        NativeBridge::callHost(NativeBridge::CHANNEL, "setUserInfo",
                               Record{{"channelKey", ::config().USER_ID},
                                      {"serverKey", ::config().SERVER_CONFIG["serverKey"].id()}});
}

void MainScene::onCleanup() {
    BaseScene::onCleanup();
    // peek may give null, and then there is nothing to release.
    if (auto* preLoader = session().peek<MainScenePreLoader>()) preLoader->releaseResource();
    engine().audio->stopMusic();
}

// --- Buildings and modules

static bool isOpen(const Module& module) {
    // A module without a number depends on no condition and counts as open.
    return !module.number || model<ModelUser>().isModuleOpen(module.number);
}

// Opens buildings but never closes one. A slot without a module is left as it is, so calling this
// again does no harm.
void MainScene::refreshBuildings(bool celebrate) {
    for (Building* building : island->getBuildings()) {
        const Module* module = app().rooms.in(building->place.slot);
        if (module && isOpen(*module)) building->setOpen(true, celebrate);
    }
}

// Empty when there is nothing to say.
static std::string whyClosed(const BuildingPlace& place) {
    if (!model<ModelUser>().isModuleOpen(place.module)) {
        const Value row = TableMetaHelper::getData(DIC_MODULES)[std::to_string(place.module)];
        // Conditions have the form kind:value. "1:3" gives the message for chapter 3 and "5:20"
        // the one for role level 20; another kind falls through to the check below.
        const Value condition = splitText(row["conditions"], ':');
        if (condition[0].number() == STORY_CHAPTER) return "剧情达到第" + condition[1].text() + "章开放";
        if (condition[0].number() == ROLE_LEVEL) return "角色等级达到" + condition[1].text() + "开放";
    }
    // A named building whose slot has no module says that it isn't open. In the remaining cases
    // the text is empty and the tap passes without a message.
    return place.name && !app().rooms.in(place.slot) ? "模块未开放" : "";
}

void MainScene::openBuilding(Building& building) {
    if (building.isOpen) {
        // Holds back further openings for 0.2 seconds, so that a quick double tap doesn't open two
        // things.
        island->canOpen = false;
        after(BETWEEN_TAPS, [this] { island->canOpen = true; });
        // Not checked for null: refreshBuildings opens a building only when its slot has a module.
        app().rooms.in(building.place.slot)->open();
        return;
    }
    if (const std::string reason = whyClosed(building.place); !reason.empty()) AlertView::showMessage(reason);
}

void MainScene::onModuleGoto(const Value& request) {
    const Module* module = app().rooms.find(request["moduleId"].integer());
    // A module that exists but has nothing to open is treated like an unknown number.
    if (module && module->open) return module->open();
    // Only a wrong number in the tables leads here: whoever wrote it reads which.
    AlertView::showMessage("模块id:" + request["moduleId"].text() + "对应的主入口不存在!");
}

void MainScene::turntoNpc(int slot, const std::function<void()>& callback) {
    if (const Building* building = island->getBuilding(slot)) island->turnTo(*building);
    // Called even when the slot has no building, so whoever waits for it can go on.
    if (callback) callback();
}

Node* MainScene::guideTarget(std::string_view name) {
    // The scene's own names win; the bars are asked only when it has none. refreshRedPoints finds
    // its points this way too.
    if (Node* found = BaseScene::guideTarget(name)) return found;
    return bars.find(name);
}

// --- What waits for the player

void MainScene::refreshRedPoints() {
    // Several modules can share one red point, so the answers are gathered before any point is
    // touched. If one module says true and the next false, the point stays lit; setting it inside
    // the loop would let the last module decide.
    std::map<std::string_view, bool> shown;
    for (const Module& module : app().rooms.modules) {
        if (module.redPoint.empty()) continue;
        // A module's own check takes precedence over the general state kept under its number.
        const bool waits = module.waits ? module.waits() : getModuleOperateState(module.number);
        shown[module.redPoint] |= waits;
    }
    for (auto [name, isShown] : shown)
        if (Node* point = guideTarget(name)) point->setVisible(isShown);
    bars.refreshOffers();
}

void MainScene::showCopyFiger() {
    const Building* dungeon = island->getBuilding(DUNGEON);
    island->turnTo(*dungeon);
    // The finger gets the building's position and goes into the land rather than the scene. It
    // removes itself after two seconds, so nobody has to keep a pointer to it.
    auto finger = EffectMgr::getEffect(FINGER, true);
    finger->setPosition(dungeon->getPosition());
    finger->run(sequence(delay(FINGER_SECONDS), removeSelf()));
    island->getLand().addChild(std::move(finger));
}
