#include "game/account/entering.h"

#include "engine/engine.h"
#include "engine/scene/snapshot.h"
#include "game/account/channel_reports.h"
#include "game/account/model_user.h"
#include "game/common/alert_view.h"
#include "game/common/loading_enter_view.h"
#include "game/link/main_controller.h"
#include "game/stage/views_manager.h"
#include "game/start/app.h"
#include "game/text/texts.h"
#include "game/town/main_scene_pre_loader.h"

// What the server is told of a player who hasn't begun the tutorial: how far he came.
static constexpr const char *LET_IN = "0:-5", *LOADED = "0:-6";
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
    home.get<ModelUser>().events.bind(ModelUser::LOGIN_FAILED, [this] {
        isCachingData = isDataCached = false;
        if (loadingView) loadingView->hide();
    });
}

void Entering::begin(const Value& roles) {
    if (!roles.empty()) return enterGame(roles[0]);
    inGame = isDataCached = false;
    if (viewsManager().getCurrentSceneName() != "CreateScene") app().enterScene("CreateScene");
}

void Entering::enterGame(const Value& role) {
    app().showConnectState();
    sendFirst(
        "2.2", Record{{"roleId", role["id"]}},
        [this](const Value& answer) {
            app().hideConnectState();
            if (succeeded(answer)) return entered(answer);
            home.get<ModelUser>().offerAnotherTry("没能进入游戏，请再试一次~");
        },
        [this] { home.get<ModelUser>().offerAnotherTry(); });
}

void Entering::entered(const Value& answer) {
    home.get<ModelUser>().takeRole(answer);
    if (inGame) return AlertView::showMessage("进入游戏");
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
    cacheData();
    proceed();
}

void Entering::loadPictures() {
    auto& loader = home.get<MainScenePreLoader>();
    if (!loader.isReady() && !loader.isLoading()) loader.loadRes(lifetime().guard([this] { proceed(); }));
}

void Entering::cacheData() {
    if (isDataCached || std::exchange(isCachingData, true)) return;
    home.get<MainController>().cacheBaseData(
        [this] {
            isCachingData = false;
            isDataCached = true;
            proceed();
        },
        [this] {
            isCachingData = false;
            // A connection that was lost leads here again by itself.
            if (!home.get<SocketController>().socket.isConnected()) return;
            home.get<SocketController>().offerReconnect(ModelUser::NO_ANSWER);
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
    viewsManager().addToTop(std::move(last));
    ChannelReports::entered();
}
