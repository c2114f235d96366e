#include "game/town/entering.h"

#include "engine/engine.h"
#include "engine/scene/snapshot.h"
#include "game/account/channel_reports.h"
#include "game/account/main_controller.h"
#include "game/account/model_login.h"
#include "game/account/model_user.h"
#include "game/link/socket_controller.h"
#include "game/stage/alert_view.h"
#include "game/stage/connect_state_view.h"
#include "game/stage/loading_enter_view.h"
#include "game/stage/views_manager.h"
#include "game/start/app.h"
#include "game/story/play_story.h"
#include "game/text/texts.h"
#include "game/town/main_scene_pre_loader.h"

// What the server is told of a player who hasn't begun the tutorial: how far he came.
static constexpr const char *HEARS_OPENING = "0:-1", *HEARD_OPENING = "0:-4", *LET_IN = "0:-5",
                            *LOADED = "0:-6";
// How long the loading screen takes to fade over the town.
static constexpr double FADING = 0.6;

// "guide:step#...", each 0 or less before the first.
static bool hasBegunTutorial() {
    const Value saved = splitText(model<ModelUser>().getRoleValue("guideString"), '#');
    const Value progress = splitText(saved[0], ':');
    return progress[0].number() > 0 || progress[1].number() > 0;
}

Entering::Entering() {
    // The player is back at the login. When he enters again, everything is asked for anew.
    home.get<ModelLogin>().events.bind(ModelLogin::LOGIN_FAILED, [this] {
        isDataCached = false;
        if (loadingView) loadingView->hide();
    });
}

void Entering::begin(const Value& roles) {
    // The line was lost and is back. The story goes on, and behind it the road.
    if (isTelling) return wait();
    if (!roles.empty()) {
        const bool isNew = std::exchange(isNewcomer, false) && roles[0]["level"].integer() <= 1;
        return isNew && config().DEBUG == 0 ? tellOpening(roles[0]) : enterGame(roles[0]);
    }
    wait();
    if (viewsManager().getCurrentSceneName() != "CreateScene") app().enterScene("CreateScene");
}

// For the player: the server has nothing to tell meanwhile.
void Entering::wait() {
    hideConnectState();
    home.get<SocketController>().arrived();
}

void Entering::tellOpening(const Value& role) {
    wait();
    isTelling = hasTold = true;
    send("2.17", Record{{"guideString", HEARS_OPENING}});
    // The story calls him by his name, though the server hasn't let him in yet.
    auto& user = home.get<ModelUser>();
    if (!user.isRole()) user.takeRole(Record{{"roleId", role["id"]}, {"name", role["name"]}});
    playStory(OPENING_STORY, lifetime().guard([this, role] {
        isTelling = false;
        viewsManager().clearCache(true);
        send("2.17", Record{{"guideString", HEARD_OPENING}});
        enterGame(role);
    }));
}

void Entering::enterGame(const Value& role) {
    // The line went while the story was told. Where nobody connects it anew, the player does.
    if (home.get<SocketController>().isAway()) return home.get<ModelLogin>().offerAnotherTry();
    showConnectState();
    sendFirst("2.2", Record{{"roleId", role["id"]}}, [this](const Value& answer) {
        hideConnectState();
        if (succeeded(answer)) return entered(answer);
        home.get<ModelLogin>().offerAnotherTry("没能进入游戏，请再试一次~");
    });
}

void Entering::entered(const Value& answer) {
    home.get<ModelUser>().takeRole(answer);
    if (inGame) {
        // What the server told while the line was away is lost: everything is asked for anew.
        cacheData();
        return AlertView::showMessage("进入游戏");
    }
    // The program was closed in the middle of it.
    if (answer["guideString"] == HEARS_OPENING && !hasTold)
        return tellOpening(Record{{"id", answer["roleId"]}});
    prepare();
}

// --- What the town needs

// After a lost connection this may find everything on its way: then that goes on.
void Entering::prepare() {
    if (!loadingView) {
        if (!hasBegunTutorial()) send("2.17", Record{{"guideString", LET_IN}});
        loadingView = createWithMask<LoadingEnterView>({}, {.popup = true, .noPopEffect = true});
    }
    loadPictures();
    if (!isDataCached) cacheData();
    proceed();
}

void Entering::loadPictures() {
    auto& loader = home.get<MainScenePreLoader>();
    if (!loader.isReady() && !loader.isLoading()) loader.loadRes(lifetime().guard([this] { proceed(); }));
}

void Entering::cacheData() {
    home.get<MainController>().cacheBaseData([this] {
        home.get<SocketController>().arrived();
        isDataCached = true;
        inGame ? home.get<MainController>().checkRedTipsFromcacheBaseData() : proceed();
    });
}

void Entering::proceed() {
    if (!loadingView || inGame) return;
    if (home.get<MainScenePreLoader>().isReady()) loadingView->setResMainState(true);
    loadingView->setGameDataCacheState(isDataCached);
    if (!loadingView->isDone()) return;

    inGame = true;
    if (!hasBegunTutorial()) send("2.17", Record{{"guideString", LOADED}});
    auto last = std::make_shared<Snapshot>(*engine().stage.getScene());
    last->setAnchor(0, 0);
    last->run(sequence(fadeTo(FADING, 0), removeSelf()));
    app().enterScene("MainScene");
    if (auto* tutorial = app().rooms.offered<Tutorial>()) tutorial->begin();
    viewsManager().addToTop(std::move(last));
    ChannelReports::entered();
}
