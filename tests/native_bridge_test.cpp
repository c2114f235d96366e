/*
 * Plays the phone's native side against the game: the tests raise callbacks by name on a
 * RecordingHost, then check the events sent out, the config fields filled and the host methods
 * called in return. Phone sets up an Android player, installs the bridge and notes events as text.
 * takeHeard and takeCalls hand over what came since their last use and empty it, so a check also
 * clears the way for the next. The test of startSdk works without Phone and goes through pairs of
 * platform and channel.
 */
#include "engine/base/json.h"
#include "engine/host/recording_host.h"
#include "game/session/user_default_util.h"
#include "game/stage/base_scene.h"
#include "game/stage/connect_state_view.h"
#include "game/stage/views_manager.h"
#include "game/start/native_bridge.h"
#include "game/start/sdk.h"
#include "tests/support/player.h"

#include <gtest/gtest.h>
#include <httplib.h>

// The id lies above 2^53, where a double holds only even numbers, and the name holds a quote and a
// backslash, so reports have to keep all digits and escape the text.
static Value describeHero() {
    return Record{
        {"id", 10000200003000042}, {"name", "O'小\\明"}, {"level", 12}, {"coins", 1500}, {"vipLv", 3}};
}

// A phone whose native side is played by the test. Every login and logout event is noted.
class Phone {
public:
    // Without started the app isn't run, which is its state during the update. The rooms and the
    // channel's name have to be set before run().
    explicit Phone(const std::string& sdk, bool started = true) : player("android") {
        Rooms rooms;
        // A bare scene takes the place of the login, so that no login view acts by itself.
        rooms.addScene("LoginScene", [](const Value&) {
            return std::make_shared<BaseScene>("LoginScene", "game.scenes.LoginScene");
        });
        rooms.offer(RoleDescription{describeHero});
        player.startWith(std::move(rooms));
        config().SDK_NAME = sdk;
        NativeBridge::install();
        engine().pictures.loadSheet("plist/common");
        if (started) app().run();
        listen();
    }
    // Notes an event as its name, time and url; fields that the payload lacks add nothing, so a
    // time of 12 becomes "VOICE_TIME12;". A test calls it again after a logout to hear the next
    // login.
    void listen() {
        for (Event event : {Event::LOGIN_SUCCESS, Event::LOGIN_FAIL, Event::LOGOUT_SUCCESS, Event::VOICE_TIME,
                            Event::VOICE_LOGINSUCESS, Event::VOICE_PLAYSUCESS, Event::VOICE_URL})
            session().get<MessagerCenter>().listen(event, life, [this, event](const Value& payload) {
                heard += std::string(eventName(event)) + payload["time"].text() + payload["url"].text() + ";";
            });
    }
    RecordingHost& host() { return static_cast<RecordingHost&>(*engine().host); }
    std::string takeHeard() { return std::exchange(heard, {}); }
    // The methods called since the last time.
    std::string takeCalls() {
        std::string names;
        for (auto& call : std::exchange(host().calls, {})) names += call.method + ";";
        return names;
    }

    Player player;
    Lifetime life;
    std::string heard;
};

TEST(NativeBridge, TakesTheLoginOfEveryChannel) {
    struct Case {
        const char* callback;
        Value arguments;
        const char *user, *token, *calls;
    };
    // A token of "old" means that the callback leaves TOKEN alone, whereas vivo empties it.
    // Huawei's text is split at the first colon only: "8:a:b" gives user 8 and token "a:b".
    const Case cases[] = {
        {"G_loginCallBack", List{"7", "70", "5", "xiaomi", "小明", "t:1", "p"}, "7", "t:1", ""},
        {"ucLoginback", List{"sid"}, "sid", "old", "showFloatButton;"},
        {"globalHuaweiLoginback", List{"8:a:b"}, "8", "a:b", "showFloatButton;"},
        {"globalVivoLoginback", List{"9"}, "9", "", "showFloatButton;"},
        {"globalHuashuoLoginback", List{"10"}, "10", "old", ""},
    };
    Phone phone("qb");
    for (auto& [callback, arguments, user, token, calls] : cases) {
        // Set anew for each case, to tell a token left alone from one that was emptied.
        config().TOKEN = "old";
        phone.host().raise(callback, arguments);
        EXPECT_EQ(config().USER_ID.text(), user) << callback;
        EXPECT_EQ(config().TOKEN.text(), token) << callback;
        EXPECT_EQ(phone.takeHeard(), "LOGIN_SUCCESS;") << callback;
        EXPECT_EQ(phone.takeCalls(), calls) << callback;
    }
    // Set by the first case and kept through the others.
    EXPECT_EQ(config().CHANNEL_LABEL, "xiaomi");
    EXPECT_EQ(config().PRODUCT_CODE.text(), "p");

    // A refused login leaves the user of the last good one in place.
    phone.host().raise("G_loginCallBack", List{"no"});
    EXPECT_EQ(phone.takeHeard(), "LOGIN_FAIL;");
    EXPECT_EQ(config().USER_ID.text(), "10");
}

TEST(NativeBridge, ALogoutForgetsThePlayerAndStartsAnew) {
    Phone phone("qb");
    UserDefaultUtil::setStringForKey("account", "小明");
    UserDefaultUtil::setStringForKey("pwd", "1234");
    // A second login of this partner means that the player took another account.
    Value login = List{"7", "70", "5", config().CHANNEL_LABEL_TOLVO, "小明", "t", "p"};
    phone.host().raise("G_loginCallBack", login);
    // For this channel label a login on top of a login is taken as a logout: no second
    // LOGIN_SUCCESS follows, the stored account is wiped and the app stops.
    phone.host().raise("G_loginCallBack", login);
    EXPECT_EQ(phone.takeHeard(), "LOGIN_SUCCESS;LOGOUT_SUCCESS;");
    EXPECT_TRUE(phone.host().last("logout"));
    EXPECT_EQ(UserDefaultUtil::getStringForKey("account") + UserDefaultUtil::getStringForKey("pwd"), "");
    EXPECT_FALSE(app().isRunning());
    phone.listen();
    // After the logout the same login counts as a first one again.
    phone.host().raise("G_loginCallBack", login);
    EXPECT_EQ(phone.takeHeard(), "LOGIN_SUCCESS;");
    // The game isn't running again yet, and there is nothing to end.
    phone.host().raise("logoutCallBack");
    EXPECT_EQ(config().CHANNEL_LABEL, "");
}

TEST(NativeBridge, TheBackKeyAsksOnceTheGameRuns) {
    struct Case {
        const char *sdk, *calls;
        bool asks;
        const char* confirmed;
    };
    // One phone serves all cases, since the channel's name is looked up when the key is pressed.
    Phone phone("qb");
    for (auto& [sdk, calls, asks, confirmed] :
         {Case{"qb", "exit;", false, ""}, Case{"uc", "ucExit;", false, ""}, Case{"huawei", "", true, ""},
          Case{"vivo", "", true, "exitSDKVivo;"}, Case{"huashuo", "", false, ""},
          Case{"nosdk", "", false, ""}}) {
        config().SDK_NAME = sdk;
        phone.host().raise("globalOnKeyback");
        // Also empties the calls, so the last check sees only what confirming caused.
        EXPECT_EQ(phone.takeCalls(), calls) << sdk;
        phone.player.pass(0.5);
        EXPECT_EQ(phone.player.reads("确定退出游戏?"), asks) << sdk;
        if (asks) phone.player.tap("btnConfirm");
        EXPECT_EQ(phone.takeCalls(), confirmed) << sdk;
    }
}

TEST(NativeBridge, DuringTheUpdateNobodyIsAskedAndNothingEnds) {
    Phone phone("qb", false);
    // With the game not yet running, the bridge lets go at once where it might otherwise ask the
    // player.
    phone.host().raise("globalCallBack", List{"onNo3rd"});
    EXPECT_EQ(phone.takeCalls(), "releaseResource;");
    EXPECT_FALSE(phone.player.reads("确定退出游戏?"));
    // Told as an event, while the payment notice that follows adds nothing to what is heard.
    phone.host().raise("globalCallBack", List{"logout"});
    phone.host().raise("globalCallBack", List{"paysucess"});
    EXPECT_EQ(phone.takeHeard(), "LOGOUT_SUCCESS;");
}

TEST(NativeBridge, PassesOnWhatVoiceChatAndTheDeviceSay) {
    Phone phone("uc");
    // The text itself decides the event: "time" is followed by the value, and an address is passed
    // on as the url.
    for (const char* notice : {"time12", "ok", "playSucess", "http://a.cn/1.amr"})
        phone.host().raise("vexaGlobalMsg", List{notice});
    EXPECT_EQ(phone.takeHeard(),
              "VOICE_TIME12;VOICE_LOGINSUCESS;VOICE_PLAYSUCESS;VOICE_URLhttp://a.cn/1.amr;");
    // Stored percent-encoded, so that a space or "&" can't break a query.
    phone.host().raise("deviceModel", List{"Mi 9&x"});
    EXPECT_EQ(config().DEVICE_MODEL, "Mi%209%26x");
}

TEST(NativeBridge, TellsChannelsWhoPlays) {
    Phone phone("qb");
    config().SERVER_CONFIG = Record{{"serverKey", 4}, {"serverName", "云起"}};
    // The values stand in single quotes, so the quote and the backslash in the name each get a
    // backslash before them. The id is written with all its digits, and a role without a party
    // gets a fixed text.
    EXPECT_EQ(NativeBridge::roleReport("levelUp"),
              "{'_id':'levelUp', 'roleId':10000200003000042, 'roleName':'O\\'小\\\\明','roleLevel':12, "
              "'zoneId':4, 'zoneName':'云起', 'balance':1500, 'vip':3, 'partyName':'无帮派'}");
}

TEST(NativeBridge, FetchesAPaymentOrderAndOnlyTheLastOne) {
    httplib::Server shop;
    // Closes the connection after one answer, so that stopping the shop doesn't wait for idle
    // ones.
    shop.set_keep_alive_max_count(1);
    // The order comes wrapped in tags and line breaks, and the bridge has to find the JSON inside.
    shop.Post("/good", [](auto&, auto& page) {
        page.set_content("\n<b>{\"respCode\":\"200\",\"orderNumber\":\"n1\",\"accessKey\":\"k\","
                         "\"orderAmount\":\"600\"}<\\/b> ",
                         "text/html");
    });
    shop.Post("/refused", [](auto&, auto& page) { page.set_content("{\"respCode\":\"402\"}", "text/html"); });
    // Bound before the thread starts, because the port is known only then.
    std::string address = "http://127.0.0.1:" + std::to_string(shop.bind_to_any_port("127.0.0.1"));
    std::thread serving([&] { shop.listen_after_bind(); });

    Phone phone("vivo");
    // An answer with another code and a page that doesn't exist both end without a call to the
    // native side.
    for (const char* page : {"/refused", "/missing"}) {
        phone.host().raise("globalVivoPayReq", List{address + page});
        phone.player.pass(0.5);
        EXPECT_EQ(phone.takeCalls(), "") << page;
    }
    phone.host().raise("globalVivoPayReq", List{address + "/good"});
    // Asked twice before the first answer can be handled; one payment must come of it.
    phone.host().raise("globalVivoPayReq", List{address + "/good"});
    phone.player.pass(0.5);
    ASSERT_EQ(phone.host().calls.size(), 1u);
    // The order's number, key and amount are followed by the hero's VIP level, level, id and name.
    EXPECT_EQ(writeJson(phone.host().calls[0].arguments),
              R"(["n1","k","600","3","12","10000200003000042","O'小\\明",""])");
    // The view that shows the waiting must be gone once the order has come.
    EXPECT_NE(viewsManager().getCurrentModuleName().module, ConnectStateView::moduleName);
    shop.stop();
    serving.join();
}

TEST(Sdk, StartsWhatTheChannelNeedsAndIsReadyOnce) {
    struct Case {
        const char *platform, *sdk, *call;
    };
    std::unique_ptr<Player> player;
    for (auto& [platform, sdk, call] :
         {Case{"android", "nosdk", ""}, Case{"android", "huashuo", ""}, Case{"android", "vivo", ""},
          Case{"android", "uc", "initUc"}, Case{"android", "huawei", "initSDKHuawei"},
          Case{"android", "qb", "initSdk"}, Case{"ios", "qb", "initSdk"}, Case{"ios", "ios", "initSdk"},
          Case{"windows", "qb", ""}, Case{"linux", "ios", ""}}) {
        // The platform is fixed when the engine starts, so another one needs a new Player. The old
        // one is reset first, as make_unique would otherwise build the new one while it still
        // exists.
        if (!player || engine().options.platform != platform) {
            player.reset();
            player = std::make_unique<Player>(platform);
        }
        config().SDK_NAME = sdk;
        auto& host = static_cast<RecordingHost&>(*engine().host);
        host.calls.clear();
        int ready = 0;
        startSdk([&] { ready++; });
        EXPECT_EQ(host.calls.empty() ? "" : host.calls[0].method, call) << platform << " " << sdk;
        // Without a native call the channel is ready at once; otherwise it waits for the host's
        // event.
        EXPECT_EQ(ready, *call ? 0 : 1) << platform << " " << sdk;
        // Raised twice for every pair, also where nothing was started: ready must stay at 1.
        host.raise("onSdkInitComplete");
        host.raise("onSdkInitComplete");
        EXPECT_EQ(ready, 1) << platform << " " << sdk;
    }
}
