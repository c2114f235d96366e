/*
 * Plays the ways into the game from start to finish: registering, logging in, guests, other
 * channels, reconnecting and the passing of midnight. A Player taps and writes on the pages while
 * the login centre and the game server it carries record what they are asked and can be told to
 * refuse, delay or drop answers. A login asks the centre for servers.do, which brings ticket and
 * server list; the game server is then sent 1.1 with the account and 2.2 with the role. Checks
 * therefore read the screen, the recorded requests and the stored settings. Nothing moves on by
 * itself: time passes through pass() and passUntil(), so their place between the steps is part of
 * each test.
 */
#include "engine/host/credentials.h"
#include "engine/host/recording_host.h"
#include "engine/widgets/input.h"
#include "game/account/model_login.h"
#include "game/account/model_user.h"
#include "game/account/page_text.h"
#include "game/account/remembered_server.h"
#include "game/exchanges/model_exchange.h"
#include "game/session/def_resource.h"
#include "game/stage/base_scene.h"
#include "game/stage/views_manager.h"
#include "game/start/error_banner.h"
#include "game/text/time_util.h"
#include "tests/support/player.h"

#include <gtest/gtest.h>

#include <algorithm>

// What the login centre was told at its last call of that page.
static Value lastRequest(const Player& player, const std::string& page) {
    Value fields;
    // Each match overwrites the one before, so the last one stays. If the page was never called, a
    // default Value comes back.
    for (auto& request : player.server.centre.received())
        if (request.path == "/zq_center/" + page) fields = request.fields;
    return fields;
}

// Serves as the measure of how often the client has asked the centre to log in, since a login and
// the fetching of the list are the same request. An attempt turned down on the page itself doesn't
// raise it.
static int countLists(const Player& player) {
    return static_cast<int>(std::ranges::count(player.server.centre.received(), "/zq_center/servers.do",
                                               &LoginCentre::Request::path));
}

class LoginTest : public testing::Test {
protected:
    // The password holds a space, & and =, which have a meaning in URL-encoded fields. Each login
    // that succeeds with it also shows that they reach the centre intact.
    LoginTest() { player.server.centre.addAccount("小满", "a b&c=1"); }

    void login(const std::string& account, const std::string& password) {
        player.write("inputAccount", account);
        player.write("inputPwd", password);
        player.tap("btnLogin");
    }
    // Fills in the fields without submitting them, so that a test can change the centre's
    // behaviour before it taps btnRegist.
    void applyAs(const char* account, const char* password, const char* again) {
        player.write("inputAccountR", account);
        player.write("inputPwdR1", password);
        player.write("inputPwdR2", again);
    }
    // On to the chosen server's name and the button that enters it.
    void reachServers() {
        // The notice lies over the page after a login, so it has to be closed before the button
        // can be seen. The ASSERT leaves this helper alone; the calling test runs on after a
        // failure.
        login("小满", "a b&c=1");
        player.tap("btnClose");
        ASSERT_TRUE(player.sees("btnEnterGame"));
    }

    Player player;
};

TEST_F(LoginTest, ANewPlayerRegistersReadsTheNoticeAndEntersTheChosenServer) {
    player.start();
    player.tap("btnToRegist");
    // The rows also fix which complaint wins. The first has no account and two different
    // passwords, and the account is named; the second has an empty confirmation, which also
    // differs from "1", and is called empty rather than different. 小满 is a duplicate because the
    // fixture has added it.
    const struct {
        const char *account, *password, *again, *says;
    } mistakes[] = {
        {"", "1", "2", "账号不能为空~"},       {"阿", "1", "", "密码或确认密码不能为空~"},
        {"阿", "1", "2", "两次输入密码不同~"}, {"小满", "1", "1", "账号重复"},
        {"阿 呆", "1", "1", "账号字符有误"},
    };
    for (auto& [account, password, again, says] : mistakes) {
        applyAs(account, password, again);
        player.tap("btnRegist");
        EXPECT_TRUE(player.reads(says)) << says;
        // A refused form keeps what was written, so the player can correct it.
        EXPECT_EQ(player.read("inputAccountR"), account);
        player.pass(2.5);
    }
    // From here just the account is written again. The passwords are still "1" and "1" from the
    // last row, so the registration below also depends on the protocol page leaving the form as it
    // was.
    player.tap("linkProtocol");
    player.pass(0.5);
    player.tap("btnClose");
    player.write("inputAccountR", "阿呆&x=1");
    player.tap("btnRegist");
    EXPECT_TRUE(player.reads("账号字符有误"));
    player.write("inputAccountR", "阿呆");
    player.tap("btnRegist");

    player.pass(0.1);
    EXPECT_TRUE(player.reads("欢迎来到云起大陆"));
    player.tap("btnBrowser");
    EXPECT_EQ(dynamic_cast<RecordingHost&>(*engine().host).pages.back(), config().HTTP_NOTICE_URL);
    player.tap("btnClose");
    // Nobody has chosen yet: without a remembered server the first one is proposed.
    EXPECT_EQ(player.read("labelServer"), "一区 云起");

    // The list is left once without a choice and then opened again, so both ways out of it are
    // taken.
    player.tap("bgName");
    EXPECT_TRUE(player.reads("维护"));
    player.tap("btnBack");
    player.tap("bgName");
    player.tap("二区 听雨");
    player.pass(0.1);
    EXPECT_EQ(player.read("labelServer"), "二区 听雨");
    player.tap("btnEnterGame");
    player.pass(0.5);
    EXPECT_TRUE(player.sees("btnName"));
    // at() throws when no 1.1 has arrived, which fails the test instead of reading past the end.
    const Value login = player.server.received("1.1").at(0).fields;
    EXPECT_EQ(login["accname"], "阿呆");
    EXPECT_EQ(login["serverKey"], 2);
    // The password must not end up in the plain settings. What is remembered of it is kept in
    // engine().credentials, which the next test empties to see the difference.
    EXPECT_EQ(engine().settings.get("pwd"), "");
}

TEST_F(LoginTest, TheRememberedAccountLogsInByItself) {
    player.start();
    // The first row spells out std::tuple because the type of the list is deduced from it; the
    // bare braces after it are converted to that type. The rows with an empty field never get as
    // far as the centre, so the wrong password and the login after the loop make the 2 requests
    // counted below.
    for (auto& [account, password, says] : {std::tuple("", "x", "账号不能为空~"),
                                            {"小满", "", "密码不能为空~"},
                                            {"小满", "x", "请检查账号密码是否正确~"}}) {
        login(account, password);
        player.pass(0.1);
        EXPECT_TRUE(player.reads(says)) << says;
        player.pass(2.5);
    }
    reachServers();
    // The list came with the login.
    EXPECT_EQ(countLists(player), 2);

    player.start();
    EXPECT_TRUE(player.reads("账号小满登陆中..."));
    // The automatic login waits about three seconds, in which the player may still switch: after
    // one second the button shows 2. Switching within that time calls it off, so the count stays
    // at 2 even after four more seconds.
    player.pass(1);
    EXPECT_EQ(player.read("btnSwitch"), "切换(2)");
    player.tap("btnSwitch");
    player.pass(4);
    EXPECT_EQ(countLists(player), 2);
    EXPECT_EQ(player.read("inputAccount"), "请在此处输入账号");

    // Switching didn't forget the account. The next start logs in with it again, and 3.2 seconds
    // are enough to outlast the wait.
    player.start();
    player.pass(3.2);
    EXPECT_TRUE(player.reads("欢迎来到云起大陆"));

    // Gives the existing account another password, so the remembered one is now refused. The name
    // stays in the field and just the password has to be written anew.
    player.server.centre.addAccount("小满", "another");
    player.start();
    player.pass(3.2);
    EXPECT_TRUE(player.reads("请检查账号密码是否正确~"));
    EXPECT_EQ(player.read("inputAccount"), "小满");

    // A machine that keeps no password still knows the name.
    engine().credentials->set("pwd", "");
    player.start();
    EXPECT_EQ(player.read("inputAccount"), "小满");
}

// Whoever can't be heard hasn't refused anybody.
TEST_F(LoginTest, ACentreOutOfReachIsAskedAgainForTheRememberedAccount) {
    player.start();
    // Stays in force until spoil({}) takes it back. An answer with status 500 says nothing about
    // the password, so it has to be told as a network problem and not as a wrong password.
    player.server.centre.spoil(LoginCentre::Page{.status = 500});
    login("小满", "a b&c=1");
    player.pass(0.1);
    EXPECT_TRUE(player.reads("您的网络不太给力哦~"));
    EXPECT_FALSE(player.reads("请检查账号密码是否正确~"));
    player.server.centre.spoil({});
    reachServers();

    player.start();
    // Spoiled after the start but before the wait is over, so that the automatic login itself runs
    // into it. The page goes on announcing the login, and once the centre answers again the player
    // gets in without a tap.
    player.server.centre.spoil(LoginCentre::Page{.status = 500});
    player.pass(3.2);
    EXPECT_TRUE(player.reads("您的网络不太给力哦~"));
    EXPECT_TRUE(player.reads("账号小满登陆中..."));
    player.server.centre.spoil({});
    player.pass(3.2);
    EXPECT_TRUE(player.reads("欢迎来到云起大陆"));
}

TEST_F(LoginTest, ARegistrationThatWasNotHeardOfLogsIn) {
    player.start();
    player.tap("btnToRegist");
    applyAs("阿呆", "1", "1");
    // It is done all the same.
    player.server.centre.spoil(LoginCentre::Page{.status = 500});
    player.tap("btnRegist");
    player.pass(0.5);
    EXPECT_TRUE(player.reads("注册失败, 请重试~"));
    player.server.centre.spoil({});
    // The centre knows the account from the first attempt, though its answer was lost. Sent again
    // with the same password, the registration has to end in a login and not in the complaint
    // about a duplicate.
    player.tap("btnRegist");
    player.pass(0.5);
    EXPECT_FALSE(player.reads("账号重复"));
    EXPECT_TRUE(player.reads("欢迎来到云起大陆"));
}

TEST_F(LoginTest, ReturnLeadsOnToThePasswordAndIn) {
    player.start();
    player.confirm("inputAccount", "小满");
    // Return in the account field moves the writing on to the password and asks the centre nothing
    // yet, hence the count of 0. The cast to a reference throws if the widget is no Input.
    EXPECT_TRUE(dynamic_cast<Input&>(player.look("inputPwd")).isWriting());
    EXPECT_EQ(countLists(player), 0);
    player.confirm("inputPwd", "a b&c=1");
    player.pass(0.5);
    EXPECT_TRUE(player.reads("欢迎来到云起大陆"));
}

TEST_F(LoginTest, ReturnLeadsThroughTheRegistration) {
    player.start();
    player.tap("btnToRegist");
    player.confirm("inputAccountR", "阿月");
    // Each field must already be the one written in before it is confirmed, so the order of the
    // names is the order in which Return leads. The last confirmation submits the form.
    for (const char* next : {"inputPwdR1", "inputPwdR2"}) {
        EXPECT_TRUE(dynamic_cast<Input&>(player.look(next)).isWriting()) << next;
        player.confirm(next, "1");
    }
    player.pass(0.5);
    EXPECT_TRUE(player.reads("欢迎来到云起大陆"));
}

TEST_F(LoginTest, AGuestPlaysWithTheAccountOfThePackage) {
    player.server.centre.addAccount(config().GUEST_ACCOUNT, config().GUEST_PASSWORD);
    player.start();
    // A name left in the field must not be taken for the guest's: the request has to carry the
    // configured account.
    player.write("inputAccount", "somebody");
    player.tap("btnGuest");
    player.tap("btnClose");
    EXPECT_TRUE(player.sees("btnEnterGame"));
    EXPECT_EQ(lastRequest(player, "servers.do")["account"], config().GUEST_ACCOUNT);
}

TEST_F(LoginTest, ARefusedOrSilentLoginOffersAnotherTry) {
    player.start();
    reachServers();
    player.server.refuse("1.1", 7);
    player.tap("btnEnterGame");
    player.pass(0.5);
    EXPECT_FALSE(player.sees("btnName"));
    // Taken after the first refusal, so the difference shows what the second tap alone costs: one
    // more request for a new ticket.
    const int before = countLists(player);
    player.tap("btnEnterGame");
    player.pass(0.5);
    // A refused ticket is not offered twice.
    EXPECT_EQ(countLists(player), before + 1);

    player.server.answer("1.1",
                         Record{{"roleList", List{Record{{"id", 5}, {"name", "云飞"}, {"level", 12}}}}});
    // The login is received but its answer is held back. After 20 seconds the player is told so
    // and can try again, and with a role in the list the next attempt goes straight on to 2.2 with
    // roleId 5.
    player.server.hold("1.1");
    player.tap("btnEnterGame");
    player.pass(20);
    EXPECT_TRUE(player.reads("服务器没有回应，请再试一次~"));
    player.server.release("1.1");
    player.tap("btnConfirm");
    player.tap("btnEnterGame");
    player.pass(0.5);
    EXPECT_EQ(player.server.received("2.2").at(0).fields["roleId"], 5);
}

// What the rooms know belongs to an account, a server and a role.
TEST_F(LoginTest, AnotherServerOrRoleBeginsWithNothingOfTheLastOne) {
    // A type that no other code can know. It shows whether the models as a whole were replaced,
    // without leaning on how one of the game's own models clears itself.
    struct Known {
        int secret = 0;
    };
    player.server.addRole("小满", Record{{"guideString", "99:1"}, {"needGuide", 0}});
    player.start();
    reachServers();
    // Keeps the entering unfinished, so that the silence that follows catches the player on his
    // way in and he is offered the way back to the login.
    player.server.hold("2.4");
    player.tap("btnEnterGame");
    player.pass(5);
    model<Known>().secret = 1;
    player.server.setQuiet(true);
    player.passUntil("he is asked", [this] { return player.reads("返回登录"); });
    player.tap("btnCancel");
    player.server.setQuiet(false);
    player.server.release("2.4");
    player.pass(1);
    // Going back to the login page alone discards nothing: account, server and role are still the
    // same. The models are replaced further down, when the other server has been entered.
    EXPECT_EQ(model<Known>().secret, 1);
    player.tap("bgName");
    player.tap("二区 听雨");
    player.pass(0.1);
    player.tap("btnEnterGame");
    player.pass(5);
    EXPECT_EQ(model<Known>().secret, 0);
    player.tap("btnClose");
    EXPECT_EQ(player.read("labelServer"), "二区 听雨");
    player.tap("btnEnterGame");
    player.passUntil("the town stands", [] { return viewsManager().getCurrentSceneName() == "MainScene"; });

    model<Known>().secret = 1;
    // The account has got another one meanwhile, which is told first.
    const Value own = model<ModelUser>().getRoleValue("id");
    // Remembered so that exactly one further 2.2 can be demanded. A new role list during play
    // makes the client enter again, and it must pick the role being played by its id, not 12345,
    // which stands first.
    const size_t entered = player.server.received("2.2").size();
    model<ModelLogin>().setRoleList(List{Record{{"id", 12345}}, Record{{"id", own}}});
    player.pass(1);
    ASSERT_EQ(player.server.received("2.2").size(), entered + 1);
    EXPECT_EQ(player.server.received("2.2").back().fields["roleId"], own);

    // His role is gone when the line comes back.
    player.server.answer("1.1", Record{{"roleList", List()}});
    player.server.cut();
    player.pass(5);
    // With an empty list the role can't be found again, so the models are dropped as on a change
    // of role and the player is sent to log in.
    EXPECT_EQ(model<Known>().secret, 0);
    EXPECT_TRUE(player.reads("登录已失效，请重新登录~"));
}

TEST_F(LoginTest, AConnectionThatIsCutLogsInAgain) {
    player.start();
    reachServers();
    player.tap("btnEnterGame");
    player.pass(0.5);
    // Nobody taps anything here: the second 1.1 comes from the client itself.
    player.server.cut();
    player.pass(0.5);
    EXPECT_EQ(player.server.received("1.1").size(), 2u);
    EXPECT_TRUE(player.sees("btnName"));

    // In the game there is no button to press again.
    engine().stage.replace(std::make_shared<BaseScene>("MainScene", "game.scenes.MainScene"));
    // While the answers to 1.1 are held, each reconnection fails for want of a reply until the
    // player is asked. The refusal is set before he confirms, so that his own attempt is heard and
    // turned down. Confirming that message leads to the start page, where the remembered account
    // logs in again.
    player.server.hold("1.1");
    player.server.cut();
    player.passUntil("he has been connected again in vain, and is asked",
                     [this] { return player.reads("网络君掉线了"); });
    player.server.release("1.1");
    player.server.refuse("1.1", 7);
    player.tap("btnConfirm");
    player.pass(1);
    EXPECT_TRUE(player.reads("登录已失效，请重新登录~"));
    player.tap("btnConfirm");
    EXPECT_TRUE(player.reads("账号小满登陆中..."));
}

TEST_F(LoginTest, WhoIsSentAwayReadsWhatTheServerSays) {
    player.enterTown();
    // Code 13 has words of its own, while the 7 used in the test before ends in the general
    // message about an expired login. Either way the role must be gone afterwards.
    player.server.refuse("1.1", 13);
    player.server.cut();
    player.pass(3);
    EXPECT_TRUE(player.reads("服务器正在维护，请选择其他服务器"));
    EXPECT_FALSE(player.reads("登录已失效"));
    EXPECT_FALSE(model<ModelUser>().isRole());
}

TEST_F(LoginTest, AsksAgainUntilTheLoginCentreAnswers) {
    player.start();
    player.tap("btnToRegist");
    applyAs("阿呆", "1", "1");
    player.tap("btnRegist");
    player.server.stop();
    player.tap("btnClose");
    player.pass(1);
    EXPECT_TRUE(player.reads("您的网络不太给力哦~"));
    player.server.start();
    // Adding the account again changes its password from "1" to "2". The repeated request now gets
    // an answer, and that answer is a refusal.
    player.server.centre.addAccount("阿呆", "2");
    player.pass(4);
    // A refusal is final: it doesn't become better by asking again.
    EXPECT_TRUE(player.reads("登录已失效，请重新登录~"));
    // Nine seconds without a further request show that the repeating has stopped, and not merely
    // paused between two attempts.
    const int asked = countLists(player);
    player.pass(9);
    EXPECT_EQ(countLists(player), asked);
    player.tap("btnLogin");
    reachServers();
}

TEST_F(LoginTest, ALogoutForgetsAccountAndTicket) {
    player.start();
    reachServers();
    player.tap("btnLogout");
    EXPECT_FALSE(player.sees("btnEnterGame"));
    player.pass(1);
    // Both have to go. With a ticket left over, the wrong password below could still lead into the
    // game; with the account left over, the next start would log in by itself.
    EXPECT_EQ(config().HTTP_LOGIN_SESSIONID, "");
    EXPECT_EQ(engine().settings.get("account"), "");
    // The same account, but whoever sits there now doesn't know the password.
    login("小满", "x");
    player.pass(0.1);
    EXPECT_TRUE(player.reads("请检查账号密码是否正确~"));
    reachServers();
}

TEST_F(LoginTest, TheListKnowsTheRememberedServerBetter) {
    // The key decides and the list's name wins: key 2 is shown under its current name instead of
    // 旧名. Key 9 isn't listed, so its stored name is kept. An unreadable entry counts as none, and
    // the first server is proposed.
    const struct {
        Value stored;
        const char* shown;
    } cases[] = {{Record{{"serverKey", 2}, {"serverName", "旧名"}}, "二区 听雨"},
                 {Record{{"serverKey", 9}, {"serverName", "九区"}}, "九区"},
                 {"damaged", "一区 云起"}};
    for (auto& [stored, shown] : cases) {
        // Without this the account of the previous row would log in by itself, and reachServers()
        // needs the login fields.
        engine().settings.set("account", "");
        // A row that is no record stands for a damaged entry and is stored as JSON that breaks off
        // in the middle.
        engine().settings.set("gameServer", stored.isRecord() ? writeJson(stored) : "{\"serverKey");
        player.start();
        reachServers();
        EXPECT_EQ(player.read("labelServer"), shown);
    }
}

TEST_F(LoginTest, WhoHasAServerEntersItAlsoWhenNoneIsListed) {
    rememberServer(Record{{"serverKey", 9}, {"serverName", "九区"}});
    player.start();
    // The login succeeds and brings a ticket, but no servers. The remembered one must remain
    // usable, although opening the list finds nothing to choose from.
    player.server.centre.spoil(LoginCentre::Page{
        .body = R"({"message": "success", "servers": [], "player": {"uniqueKey": "t", "playerKey": 1}})"});
    reachServers();
    EXPECT_EQ(player.read("labelServer"), "九区");
    player.tap("bgName");
    player.pass(0.1);
    EXPECT_TRUE(player.reads("暂时没有开放的服务器~"));
}

// --- Other channels

TEST(ChannelLogin, EveryChannelLogsInItsOwnWay) {
    // Each row pairs the call that opens a channel's login with the callback that reports its
    // result, and gives the request the centre must then receive. For vivo the result "u:t" is
    // split at the colon and t is sent as authtoken; for huashuo the whole "u" becomes the sid.
    // The fields are compared as text, so their keys have to stand in the order writeJson gives
    // them.
    const struct {
        const char *sdk, *method, *callback;
        Value login;
        const char* fields;
        bool logout;
    } channels[] = {
        {"qb", "login", "G_loginCallBack", List{"u 1", "2", "3", "label", "name", "to&ken", "p"},
         R"({"channelID":"3","channelLabel":"label","model":"WP","productCode":"p","token":"to&ken","userId":"u 1"})",
         true},
        {"uc", "loginUc", "ucLoginback", List{"s"}, R"({"channelLabel":"uc","model":"WP","sid":"s"})", true},
        {"huawei", "loginSDKHuawei", "globalHuaweiLoginback", List{"u:t"},
         R"({"access_token":"t","channelLabel":"huawei","model":"WP"})", false},
        {"huashuo", "loginSDKHuashuo", "globalHuashuoLoginback", List{"u"},
         R"({"channelLabel":"huashuo","model":"WP","sid":"u"})", false},
        {"vivo", "loginSDKVivo", "globalVivoLoginback", List{"u:t"},
         R"({"authtoken":"t","channelLabel":"vivo","model":"WP"})", false},
    };
    for (auto& [sdk, method, callback, login, fields, logout] : channels) {
        SCOPED_TRACE(sdk);
        Player player("android");
        config().SDK_NAME = sdk;
        auto& host = dynamic_cast<RecordingHost&>(*engine().host);
        player.start();
        // Some channels are asked for the login right at the start, others not before their SDK
        // reports that it is ready. The signal is raised just for those still waiting.
        if (!host.last(method)) host.raise("onSdkInitComplete");
        player.pass(2.2);
        ASSERT_TRUE(host.last(method));
        // Forgets the first call, so that the check after the tap can't be satisfied by it.
        host.calls.clear();

        // The player closes the channel's window without a word, and tries again.
        player.pass(10);
        player.tap("btnLogin");
        EXPECT_TRUE(host.last(method));
        host.raise(callback, login);
        // Here the notice opens in the host's web view, not on a page of the game, so its closing
        // is reported by the host instead of a tap on btnClose.
        EXPECT_EQ(host.last("openWebview")->arguments[0], config().HTTP_NOTICE_URL);
        host.raise("globalOnMainSceneNoticeClosed");
        player.pass(0.1);
        EXPECT_EQ(writeJson(lastRequest(player, "servers.do")), fields);
        EXPECT_TRUE(player.sees("btnEnterGame"));
        EXPECT_EQ(player.sees("btnLogout"), logout);
    }
}

// Its second login in a row is a change of the account, unless the game has asked for it.
TEST(ChannelLogin, AnExpiredLoginIsNoChangeOfTheAccount) {
    Player player("android");
    config().SDK_NAME = "qb";
    auto& host = dynamic_cast<RecordingHost&>(*engine().host);
    player.start();
    // The reset stands in the loop's step, so it comes between the two sessions, and the second
    // login with the same account follows it. The host is fetched once and has to outlive the
    // reset.
    for (int session = 1; session <= 2; session++, app().reset()) {
        player.pass(0.5);
        host.raise("onSdkInitComplete");
        player.pass(3);
        host.raise("G_loginCallBack", List{"u", "2", "3", config().CHANNEL_LABEL_TOLVO, "name", "t", "p"});
        host.raise("globalOnMainSceneNoticeClosed");
        player.pass(0.5);
        EXPECT_TRUE(player.sees("btnEnterGame")) << session;
    }
}

TEST(DeveloperLogin, PicksAServerAndConnects) {
    Player player;
    config().SDK_NAME = "nosdk";
    player.start();
    player.tap("btnLogin");
    EXPECT_TRUE(player.reads("账号不能为空"));
    // The spaces around the name must be cut off: the centre is to receive "dev".
    player.write("name_TextField", " dev ");
    player.tap("btnServer");
    player.tap("二区 听雨");
    EXPECT_EQ(player.read("labelServer"), "二区 听雨");
    // Choosing a server merely fetches the list. The connection waits for btnLogin, which uses the
    // list already there, so one request is all that is counted at the end.
    EXPECT_TRUE(player.server.received("1.1").empty());
    player.tap("btnLogin");
    player.pass(0.5);
    EXPECT_TRUE(player.sees("btnName"));
    EXPECT_EQ(countLists(player), 1);
    EXPECT_EQ(lastRequest(player, "servers.do")["userId"], "dev");
}

// --- A new day

// What the player has before him after a midnight is what a fresh login would show: the server's record.
TEST(NewDay, AgreesWithAFreshLogin) {
    const struct {
        const char* what;
        // How many hours the server's day begins before the player's, and whose midnight passes.
        int ahead;
        bool isServers;
        // Seconds from midnight on.
        double created, entered;
    } cases[] = {
        {"in the town", 0, true, -600, -300},
        {"entered just before", 0, true, -600, -3},
        {"created before, entered after", 0, true, -20, 5},
        {"the server's midnight in the east", 8, true, -600, -300},
        {"the player's midnight in the west", 8, false, -600, -300},
        {"the server's midnight in the west", -9, true, -600, -3},
    };
    constexpr double DAY = 24 * 3600;
    for (auto& [what, ahead, isServers, created, entered] : cases) {
        SCOPED_TRACE(what);
        Player player;
        player.server.hoursAhead = ahead;
        config().SERVER_TIME_ZONE += ahead;
        // Seconds by the server's clock. The midnight below is the player's, three days on; the
        // server's own lies earlier by the hours it is ahead. With 8 that is 28800 seconds
        // earlier, with -9 it is 32400 seconds later.
        auto now = [&] { return player.server.now() / 1000; };
        // The device's clock is wrong by days.
        const double midnight =
            TimeUtil::getSecTime(24, now()) / 1000 + 3 * DAY - (isServers ? ahead * 3600 : 0);
        // Sets the clock to the moment the role is made, relative to that midnight: -600 is ten
        // minutes before it. The second jump below does the same for the entering, so with -20 and
        // 5 the midnight falls while the player is still on the login page.
        player.server.pass(midnight + created - now());
        player.chooseServer(Record{{"guideString", "99:1"},
                                   {"createDays", 2},
                                   {"buyTimes", List{1, 0, 0, 0}},
                                   {"signs", 3},
                                   {"signStatus", 3}});
        player.server.pass(midnight + entered - now());
        player.tap("btnEnterGame");
        player.passUntil("the town stands", [&] { return player.sees("layerRoleInfo"); });
        player.pass(0.5);
        // Opened before the day changes where midnight is still ahead, so the count it shows has
        // to be brought up to date while the page is open.
        player.tap("btnGetMoney");
        // Where midnight has already passed the jump is left out, as it would turn the clock back.
        if (now() < midnight) player.server.pass(midnight + 1 - now());
        // Before the client can know of the new day.
        model<ModelExchange>().getMallSpecial_REQ(RESOURCE_YOU_XI_BI);
        player.pass(12);

        for (const char* field : {"createDays", "buyTimes", "signs", "signStatus", "sevenDays", "monthDays"})
            EXPECT_EQ(model<ModelUser>().getRoleValue(field), player.server.role()[field]) << field;
        // Just the server's midnight begins a new day, raising createDays from 2 to 3. The count
        // on the page follows from buyTimes, which starts at 1: on a new day it falls to 0 and the
        // exchange above makes it 1, otherwise the same exchange makes it 2.
        EXPECT_EQ(player.server.role()["createDays"], isServers ? 3 : 2);
        EXPECT_TRUE(player.reads(isServers ? "(今日已兑换次数:1/2)" : "(今日已兑换次数:2/2)"));
        // The entering itself and at most one more to fetch the new day's record; a client that
        // kept asking would exceed this.
        EXPECT_LE(player.server.received("2.2").size(), 2u);
    }
}

// --- Without a screen

TEST(PageText, ReadsWhatAReaderSees) {
    using enum PageBlock::Kind;
    // The first page leaves its list items unclosed, and each still ends where the next begins; a
    // line break in the source is a space, while br starts a new paragraph. Unknown entities and
    // &#0; stay as written. Within a script "a<b" opens no tag, its end is found in whatever case,
    // and a tag cut off at the end of the page vanishes. A character cut at the end is kept in the
    // UTF-8 page but dropped in the older encoding.
    const struct {
        const char* html;
        std::vector<PageBlock> blocks;
    } pages[] = {
        {"<html><head><title>公告</title><style>p { }</style></head><body><h1 class=a>欢迎</h1><p>一 "
         "<b>二</b>\n三"
         "<br>四</p><ul><li>五<li>六</ul>",
         {{Title, "公告"},
          {Heading, "欢迎"},
          {Paragraph, "一 二 三"},
          {Paragraph, "四"},
          {Item, "五"},
          {Item, "六"}}},
        {"1 &lt; 2 &amp;&#x4e91;&#36215; &unknown; & &#0;", {{Paragraph, "1 < 2 &云起 &unknown; & &#0;"}}},
        {"plain<!-- > hidden --><SCRIPT>if (a<b) x()</Script> text<p", {{Paragraph, "plain text"}}},
        {"\xef\xbb\xbf<STYLE>p { }</STYLE><p>公告公\xe5</p>", {{Paragraph, "公告公\xe5"}}},
        // As older Chinese sites write it; the second text was cut within a character.
        {"<p>\xb9\xab\xb8\xe6</p><p>\xb9\xab\xb8</p>", {{Paragraph, "公告"}, {Paragraph, "公"}}},
        {"", {}},
        {"<!--", {}},
        {"&", {{Paragraph, "&"}}},
    };
    // Whole lists are compared, so a block too many fails as well as a missing one.
    for (auto& [html, blocks] : pages) EXPECT_EQ(readPageText(html), blocks) << html;
}

TEST(ErrorReport, ReachesTheLogService) {
    Player player;
    player.start();
    config().USER_ID = "小满";
    app().rooms.offered<ErrorReporter>()->report("错误 a+b");
    // The report is sent in the background of the game, so time has to pass before the centre has
    // it.
    player.pass(0.1);
    EXPECT_EQ(lastRequest(player, "log.do")["uid"], "小满__0");
    // The message travels as Base64 of its UTF-8 text. This one yields both + and = in the encoded
    // form, which must survive being sent as a field.
    EXPECT_EQ(lastRequest(player, "log.do")["message"], "6ZSZ6K+vIGErYg==");
}
