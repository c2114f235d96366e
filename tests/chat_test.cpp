/*
 * Tests the chat from both ends: a simulated player types, taps and records, while the server,
 * other players and a recording host stand at the far side. A line leaves as request 3.0 and
 * reaches its listeners as push 3.100; the tests compare the request, what others heard, the
 * chat's model and what the screen reads. Some messages are put straight into the model instead,
 * without the server. Voice messages take a longer way: the host reports a length and then an
 * address, and just then does a request go out. The order of these reports and the simulated
 * pauses matter throughout.
 */
#include "engine/host/desktop_host.h"
#include "engine/host/recording_host.h"
#include "engine/sound/audio.h"
#include "engine/widgets/input.h"
#include "game/account/model_user.h"
#include "game/chat/chat_view.h"
#include "game/chat/voice_chat.h"
#include "game/stage/views_manager.h"
#include "game/start/native_bridge.h"
#include "localserver/friends.h"
#include "tests/support/other_player.h"
#include "tests/support/player.h"

#include <gtest/gtest.h>

static const Value ROLE = Record{{"guideString", "99:1"}, {"needGuide", 0}, {"name", "小满"}};

namespace {
class ChatTest : public testing::Test {
protected:
    ChatTest() { player.enterTown(ROLE); }
    // Creates the player without entering the town, so that a derived fixture can go through its
    // own login.
    explicit ChatTest(const std::string& platform) : player(platform) {}

    void open() {
        player.tap("btnChat");
        player.pass(1);
    }
    // Whatever the player says he says after a pause.
    void say(const std::string& text, const char* field = "writeLabel") {
        // Longer than the three seconds the chat demands between two lines; with less, the line
        // would be refused.
        player.pass(3.1);
        player.write(field, text);
        player.tap("btnSend");
        player.pass(0.2);
    }
    void sayPrivately(const std::string& text) { say(text, "privateWriteLabel"); }
    // Needs at least one sent message, as back() on an empty list is undefined.
    Value lastSent() const { return player.server.received("3.0").back().fields; }
    static ModelChat& chat() { return model<ModelChat>(); }
    // Hands a message to the model as if it had been pushed; the server knows nothing of it. Type
    // 1 is private and 2 is for all; a sect's messages have type 4.
    static void hear(int type, double from, const std::string& name, const std::string& text) {
        chat().onChat(Record{{"message", 1},
                             {"messageType", type},
                             {"messageContent", text},
                             {"messageDate", "2026年01月01日 12:34:56"},
                             {"roleKey", from},
                             {"roleName", name},
                             {"roleAvatar", 1}});
    }

    Player player;
};

class VoiceTest : public ChatTest {
protected:
    // A phone whose channel has logged the player in.
    VoiceTest() : ChatTest("android") {
        // The role has to exist under the channel's name for the account before the login below,
        // which then leads into the town with it.
        player.server.addRole("channel:" + std::string(Player::ACCOUNT), ROLE);
        config().SDK_NAME = "uc";
        player.start();
        host().raise("onSdkInitComplete");
        player.pass(2.2);
        host().raise("ucLoginback", List{Player::ACCOUNT});
        host().raise("globalOnMainSceneNoticeClosed");
        player.pass(0.1);
        player.tap("btnEnterGame");
        player.passUntil("the town stands", [this] { return player.sees("layerRoleInfo"); });
        player.pass(2);
        open();
    }
    // Throws std::bad_cast once the engine has another kind of host, so it can't be used after a
    // test has replaced it.
    static RecordingHost& host() { return dynamic_cast<RecordingHost&>(*engine().host); }
    static void tell(const std::string& what) { host().raise("vexaGlobalMsg", List{what}); }
    // The middle of the button in screen coordinates, looked up anew each time because the window
    // may have been rebuilt.
    Vec2 button() {
        const Node& node = player.look("btnSound");
        return node.toScreen()({node.getSize().width / 2, node.getSize().height / 2});
    }
    size_t sent() const { return player.server.received("3.0").size(); }
};
} // namespace

TEST_F(ChatTest, TwoWindowsReadEachOther) {
    OtherPlayer other(player.server, "阿月");
    open();
    say("有人吗？");
    EXPECT_TRUE(player.reads("有人吗？")) << "his own words come back";
    EXPECT_EQ(other.heard("3.100")["messageContent"], "有人吗？");
    EXPECT_EQ(other.heard("3.100")["roleName"], "小满");
    other.ask("3.0", Record{{"chatType", 2}, {"message", "在呢，来喝茶"}, {"targetKey", 0}});
    player.pass(0.2);
    EXPECT_TRUE(player.reads("在呢，来喝茶"));

    // A tap on her head leads to a private word.
    player.tap(player.look("阿月").toScreen()({-60, -30}));
    player.pass(1);
    EXPECT_FALSE(player.reads("离线")) << "the chat doesn't know";
    player.tap("btnChat");
    player.pass(1);
    EXPECT_EQ(player.read("roleNameLabel"), "阿月");
    player.pass(3.1);
    player.confirm("privateWriteLabel", "这就来");
    player.pass(0.2);
    EXPECT_EQ(other.heard("3.100")["messageType"], 1);
    EXPECT_EQ(other.heard("3.100")["messageContent"], "这就来");
    EXPECT_FALSE(chat().checkHasNoReadMsg());

    // Who enters later finds what was said to all.
    OtherPlayer late(player.server, "阿蘅二");
    // Only three lines are said in this test, so the server's cache holds others as well.
    EXPECT_EQ(other.ask("3.2")["caches"].size(), 5u);
}

TEST_F(ChatTest, APrivateWordGoesToTheNameOnThePlate) {
    // Choosing the partner first makes the window open on the private page with her.
    chat().talkTo({20011, "林晚"});
    open();
    hear(1, 20012, "燕七", "少侠，借一步说话");
    player.pass(0.2);
    EXPECT_TRUE(player.reads("少侠，借一步说话"));
    EXPECT_EQ(player.read("roleNameLabel"), "林晚");
    sayPrivately("明早见");
    EXPECT_EQ(lastSent()["targetKey"], 20011);
    const auto said = chat().getMessages({Channel::Private, 20011});
    // Asserted rather than expected, since the next line reads the first element.
    ASSERT_EQ(said.size(), 1u);
    EXPECT_EQ(said[0].content, "明早见");

    // He goes on talking with her, and she answers in a moment.
    EXPECT_EQ(chat().getPartner().name, "林晚");
    player.pass(4);
    // His own line and her answer.
    EXPECT_EQ(chat().getMessages({Channel::Private, 20011}).size(), 2u);
    EXPECT_TRUE(personOf(player.server, 20011)["online"].isYes()) << "she has come to answer";
}

// Somebody else writes, the line comes back, a new day begins: none of it turns him to another.
TEST_F(ChatTest, HalfATextStaysWithWhomItIsFor) {
    chat().talkTo({20011, "林晚"});
    open();
    player.write("privateWriteLabel", "明早");
    hear(1, 20012, "燕七", "少侠，借一步说话");
    // Five seconds are enough to be connected again; then the server's date changes while the
    // half-written text is still in the field.
    player.server.cut();
    player.pass(5);
    player.server.pass(24 * 3600);
    player.pass(12);
    EXPECT_EQ(player.read("roleNameLabel"), "林晚");
    EXPECT_EQ(player.read("privateWriteLabel"), "明早");
    EXPECT_TRUE(player.reads("少侠，借一步说话"));

    // He looks at what the other has written, and comes back.
    player.tap("Button_world");
    player.tap("Button_private");
    player.pass(0.2);
    // Coming back to the private page turns to the one whose message waits. The field shows its
    // invitation there, because the draft belongs to the other partner.
    EXPECT_EQ(player.read("roleNameLabel"), "燕七");
    EXPECT_EQ(player.read("privateWriteLabel"), "请输入聊天内容30字内");
    player.tap("rolePanelbg");
    player.pass(0.5);
    player.tap("林晚");
    player.pass(0.2);
    EXPECT_EQ(player.read("privateWriteLabel"), "明早");
    player.tap("btnSend");
    player.pass(0.2);
    EXPECT_EQ(lastSent()["targetKey"], 20011);
}

// The server doesn't say whom his own words were for when they come back.
TEST_F(ChatTest, WordsThatComeBackLateLieWhereTheyWereSaid) {
    OtherPlayer moon(player.server, "阿月"), river(player.server, "小河");
    const int64_t first = moon.id().id(), second = river.id().id();
    // Joins all messages with a space after each, so the comparisons below also prove that there
    // is exactly one in each talk.
    auto said = [](int64_t role) {
        std::string all;
        for (const ModelMsg& message : chat().getMessages({Channel::Private, role}))
            all += message.content + " ";
        return all;
    };
    chat().talkTo({first, "阿月"});
    open();
    // The answer is held until the partner has changed. The line must then be filed under the one
    // it was addressed to, not the one on the page.
    player.server.hold("3.0");
    sayPrivately("给阿月的");
    chat().talkTo({second, "小河"});
    player.pass(13);
    player.server.release("3.0");
    player.pass(0.2);
    EXPECT_FALSE(player.reads("给阿月的")) << "this is 小河's page";
    sayPrivately("给小河的");
    EXPECT_EQ(said(first), "给阿月的 ");
    EXPECT_EQ(said(second), "给小河的 ");
    EXPECT_EQ(moon.heard("3.100")["messageContent"], "给阿月的");
    EXPECT_EQ(river.heard("3.100")["messageContent"], "给小河的");
}

TEST_F(ChatTest, OnlyWhatWasNotSeenLightsTheDot) {
    open();
    hear(1, 20012, "燕七", "在吗？");
    // The window shows the world page, so a private message counts as unread until that page is
    // opened.
    EXPECT_TRUE(chat().checkRoleHasNoReadMsg(20012));
    player.tap("Button_private");
    player.pass(0.5);
    EXPECT_TRUE(player.reads("在吗？"));
    EXPECT_FALSE(chat().checkHasNoReadMsg());
    // His page is open now, so this one is seen at once and never lights the dot.
    hear(1, 20012, "燕七", "来了啊");
    EXPECT_FALSE(chat().checkHasNoReadMsg());

    // Turning to him again keeps what was said, also when he had been taken off the list. He isn't listed
    // again because he writes.
    chat().removeRole(20012);
    auto isListed = [&] {
        return std::ranges::count(chat().getPartners(), 20012, &ModelChat::Partner::role) > 0;
    };
    hear(1, 20012, "燕七", "还在吗？");
    EXPECT_FALSE(isListed());
    chat().talkTo({20012, "燕七"});
    EXPECT_TRUE(isListed());
    // The line that came while he was off the list was kept too, which makes three.
    EXPECT_EQ(chat().getMessages({Channel::Private, 20012}).size(), 3u);

    // Who never wrote before is listed with his first words.
    chat().removeRole(20013);
    hear(1, 20013, "沈三", "初次见面");
    EXPECT_EQ(std::ranges::count(chat().getPartners(), 20013, &ModelChat::Partner::role), 1);
}

TEST_F(ChatTest, ASectTalksAmongItself) {
    constexpr int OURS = 501, THEIRS = 502;
    OtherPlayer mate(player.server, "阿月", Record{{"agencyKey", OURS}}),
        stranger(player.server, "阿蘅二", Record{{"agencyKey", THEIRS}});
    // The sect is set twice: the server needs it to choose the listeners, the client to let him
    // into the channel.
    player.server.role(Player::ACCOUNT).set("agencyKey", OURS);
    model<ModelUser>().setRoleValue("agencyKey", OURS);
    open();
    player.tap("Button_guild");
    say("今晚练阵");
    EXPECT_EQ(mate.heard("3.100")["messageContent"], "今晚练阵");
    EXPECT_TRUE(stranger.heard("3.100").isNothing());

    // Without a sect the chat begins anew with all.
    player.tap("Button_Back");
    player.pass(0.5);
    model<ModelUser>().setRoleValue("agencyKey", 0);
    open();
    EXPECT_EQ(chat().getChannel(), Channel::World);
    EXPECT_FALSE(player.reads("今晚练阵"));
}

TEST_F(ChatTest, AnnouncementsWanderOverTheScreen) {
    player.server.push("3.103", Record{{"messageContent", "沈观澜登顶擂台"}});
    player.pass(0.5);
    EXPECT_TRUE(player.reads("沈观澜登顶擂台"));
}

TEST_F(ChatTest, WhoTypesFastLosesNothing) {
    open();
    // The last word is still under composition when he taps the button.
    player.tap("writeLabel");
    // Typed text is settled, composed text is not yet; the tap must send both as one message.
    engine().stage.getWriter()->typed("我们");
    engine().stage.getWriter()->composing("明天见");
    player.tap("btnSend");
    EXPECT_EQ(lastSent()["message"], "我们明天见");
    // The next line follows without a tap, after the button as after Return.
    for (const char* line : {"到时候", "带上酒"}) {
        player.pass(3.1);
        // The field must still have the keyboard after sending. Asserted, because the next lines
        // would otherwise go through a null pointer.
        ASSERT_TRUE(engine().stage.getWriter());
        engine().stage.getWriter()->typed(line);
        engine().stage.getWriter()->keyPressed("Return");
        player.pass(0.2);
        EXPECT_EQ(lastSent()["message"], line);
    }
}

TEST_F(ChatTest, TheRefusalsOfTheInput) {
    open();
    player.tap("btnSend");
    EXPECT_TRUE(player.reads("请输入消息"));
    player.tap("Button_guild");
    // Without a sect the tap on the guild's button leaves him in the world channel.
    player.pass(2.5);
    EXPECT_TRUE(player.reads("世界"));
    EXPECT_EQ(chat().getChannel(), Channel::World);

    // Seventeen characters: a space and a line break are put in after the fifteenth before
    // sending, and the bubble takes them out again.
    say("一二三四五六七八九十一二三四五六七");
    EXPECT_EQ(lastSent()["message"], "一二三四五六七八九十一二三四五 \n六七");
    EXPECT_TRUE(player.reads("一二三四五六七八九十一二三四五六七")) << "the bubble breaks lines by itself";
    // Written without say(), whose pause would make the line acceptable. The refused line never
    // reaches the server, so the count stays at 1.
    player.write("writeLabel", "再说一句");
    player.tap("btnSend");
    EXPECT_TRUE(player.reads("发言过快，间隔3秒哦！"));
    EXPECT_EQ(player.server.received("3.0").size(), 1u);

    // Where nobody has written yet, the chat invites him to.
    chat().talkTo({20011, "林晚"});
    player.pass(3.1);
    EXPECT_TRUE(player.reads("和林晚打个招呼吧"));
    // Spaces alone are treated like an empty field, and neither is sent.
    for (const char* nothing : {"", "  "}) {
        sayPrivately(nothing);
        EXPECT_TRUE(player.reads("请输入消息"));
    }
    EXPECT_EQ(player.server.received("3.0").size(), 1u);
    player.tap("Button_world");

    // What the server doesn't take needn't be written again.
    player.server.refuse("3.0", FAILED);
    say("再说一句");
    EXPECT_EQ(player.read("writeLabel"), "再说一句");
}

TEST_F(ChatTest, EarlierMessagesStandBeforeThoseThatCameMeanwhile) {
    hear(2, 7, "先到", "先到的话");
    Value caches = List();
    // Of the thirty, 10, 20 and 30 go to the sect, 1, 11 and 21 are private, and 24 are for all.
    // With the one pushed meanwhile the world has 25, and 29 is the last of the cached ones.
    for (int i = 1; i <= 30; i++)
        caches.add(Record{{"messageType", i % 10 == 0 ? 4 : i % 10 == 1 ? 1 : 2}, {"messageContent", i}});
    // A model of its own, which doesn't have the message heard above; otherwise the count would be
    // 26.
    ModelChat fresh;
    player.server.answer("3.2", Record{{"caches", caches}});
    fresh.onChat(Record{{"message", 1}, {"messageType", 2}, {"messageContent", "刚说的"}});
    fresh.reqCacheData();
    player.pass(0.2);
    const auto& world = fresh.getWorldMsgData();
    ASSERT_EQ(world.size(), 25u);
    EXPECT_EQ(world.back().content, "刚说的");
    EXPECT_EQ(world[world.size() - 2].content, "29");
    EXPECT_EQ(fresh.getMessages({Channel::Sect}).size(), 3u);
}

TEST_F(ChatTest, WhatWasSaidWhileHeWasAwayIsThereWhenHeComesBack) {
    // The world may already hold messages, so the test counts from here.
    const size_t before = chat().getWorldMsgData().size();
    player.server.cut();
    OtherPlayer other(player.server, "阿月");
    auto tell = [&](int type, const char* words) {
        const Value target = player.server.role(Player::ACCOUNT)["id"];
        other.ask("3.0", Record{{"chatType", type}, {"message", words}, {"targetKey", target}});
    };
    tell(2, "他没听见的");
    tell(1, "回来找我");
    player.pass(5);
    tell(2, "后说的");
    player.pass(0.2);
    const auto& heard = chat().getWorldMsgData();
    // Exactly two more: the missed line is fetched once after the reconnection, and the later one
    // isn't doubled by it.
    ASSERT_EQ(heard.size(), before + 2);
    EXPECT_EQ(heard[before].content, "他没听见的");
    EXPECT_EQ(heard.back().content, "后说的");
    EXPECT_EQ(chat().getPartner().name, "阿月");
    EXPECT_TRUE(chat().checkHasNoReadMsg());
}

TEST(ChatMessage, AnAddressAloneIsNoVoice) {
    // A voice message must begin with the address and end in .time and digits, in milliseconds:
    // 2300 gives 2.3 seconds. Without a caption the address keeps its .time ending; with one it
    // stops before .ch. A null address means that the content is plain text.
    const struct {
        const char *content, *address, *caption;
        double seconds;
    } cases[] = {{"http://v/1.amr.time2300", "http://v/1.amr.time2300", "", 2.3},
                 {"http://v/1.amr.ch明天见.time2000", "http://v/1.amr", "明天见", 2},
                 {"http://v/1.amr", nullptr, nullptr, 0},
                 {"http://v/1.amr.timeless", nullptr, nullptr, 0},
                 {"看 http://v/1.amr.time2300", nullptr, nullptr, 0}};
    for (auto& [content, address, caption, seconds] : cases) {
        SCOPED_TRACE(content);
        const auto voice = ModelMsg{.content = content, .date = "2026-01-01 12:05:09"}.getVoice();
        EXPECT_EQ(voice.has_value(), address != nullptr);
        // The cases without a voice carry null pointers, which must not be compared with strings.
        if (!voice) continue;
        EXPECT_EQ(voice->address, address);
        EXPECT_EQ(voice->caption, caption);
        EXPECT_EQ(voice->seconds, seconds);
    }
}

TEST_F(VoiceTest, ARecordingIsSentWhenItWasLetGoInside) {
    // Holds the button for the given seconds, lets go at the given point, then lets the host
    // report first the length and then the address.
    auto record = [&](Vec2 end, double seconds, double length) {
        player.drag(button(), end, seconds);
        tell("time" + std::to_string(static_cast<int>(length)));
        tell("http://v/1.amr");
        player.pass(0.2);
    };
    record(button(), 1, 1000);
    ASSERT_EQ(sent(), 1u);
    EXPECT_EQ(lastSent()["message"], "http://v/1.amr.time1000");
    tell("http://v/1.amr");
    EXPECT_EQ(sent(), 1u) << "what was allowed once is sent once";
    // None of the next four may be sent: 299 ms is too short, 10001 too long, the third is let go
    // 200 away from the button, and the fourth is held for eleven seconds.
    record(button(), 1, 299);
    record(button(), 1, 10001);
    record(button() + Vec2{0, 200}, 1, 1000);
    record(button(), 11, 1000);
    EXPECT_TRUE(player.reads("超过录音时长"));
    EXPECT_EQ(sent(), 1u);
    EXPECT_FALSE(model<VoiceChat>().isRecording());
    EXPECT_TRUE(engine().audio->isMusicPlaying());
}

TEST_F(VoiceTest, EachRecordingGoesToWhomHeSpoke) {
    chat().talkTo({20011, "林晚"});
    // Four recordings follow: one for her, then three in the world channel, of which the middle
    // one is let go outside.
    player.drag(button(), button(), 1);
    tell("time1500");
    player.tap("Button_world");
    player.drag(button(), button(), 1);
    player.drag(button(), button() + Vec2{0, 200}, 1);
    player.drag(button(), button(), 1);
    // Lengths and addresses are each matched in the order of recording. The discarded one still
    // uses up its 1000 and its address, so 3.amr goes with 3500. A change that skipped it would
    // give the last recording the wrong address.
    for (const char* news : {"time2500", "time1000", "http://v/1.amr", "http://v/2.amr", "http://v/no.amr",
                             "time3500", "http://v/3.amr"})
        tell(news);
    player.pass(1);
    const auto heard = player.server.received("3.0");
    ASSERT_EQ(heard.size(), 3u);
    EXPECT_EQ(heard[0].fields["chatType"], 1);
    EXPECT_EQ(heard[0].fields["targetKey"], 20011);
    EXPECT_EQ(heard[0].fields["message"], "http://v/1.amr.time1500");
    EXPECT_EQ(heard[1].fields["chatType"], 2);
    EXPECT_EQ(heard[1].fields["message"], "http://v/2.amr.time2500");
    EXPECT_EQ(heard[2].fields["message"], "http://v/3.amr.time3500");

    // The first one never arrives: nobody knows whose the address is.
    player.drag(button(), button(), 1);
    chat().talkTo({20011, "林晚"});
    player.drag(button(), button(), 1);
    // Two recordings, one in the world and one for her, but a single address. Sending it could
    // show it to the wrong people, so neither goes out.
    for (const char* news : {"time1000", "time1000", "http://v/5.amr"}) tell(news);
    player.pass(31);
    EXPECT_EQ(player.server.received("3.0").size(), 3u);
    // After the 31 seconds the two unfinished recordings are forgotten, and a new one is matched
    // with its own address again.
    player.drag(button(), button(), 1);
    for (const char* news : {"time1000", "http://v/6.amr"}) tell(news);
    player.pass(1);
    EXPECT_EQ(player.server.received("3.0").size(), 4u);
}

TEST_F(VoiceTest, ACaptionTakesNoMoreRoomThanWords) {
    std::string broken;
    // Thirty line breaks in the caption; the length of 1s must still be readable with another
    // message after it.
    for (int i = 0; i < 30; i++) broken += "来\n";
    hear(2, 20012, "燕七", "http://v/1.amr.ch" + broken + ".time1000");
    hear(2, 20012, "燕七", "听见了吗？");
    player.pass(0.2);
    EXPECT_TRUE(player.reads("1s"));
}

TEST_F(VoiceTest, MusicRestsWhileAMessageIsHeard) {
    hear(2, 20012, "燕七", "http://v/2.amr.time2300");
    player.pass(0.2);
    EXPECT_TRUE(player.reads("2.3s"));
    EXPECT_TRUE(player.sees("msgRed"));
    player.tap("imgVoice");
    // The host gets the address with its .time ending, just as the message carried it.
    EXPECT_EQ(host().last("playAudio")->arguments[0], "http://v/2.amr.time2300");
    EXPECT_FALSE(engine().audio->isMusicPlaying());
    EXPECT_FALSE(player.sees("msgRed"));
    // The host's word that the message has ended lets the music go on.
    tell("playSucess");
    EXPECT_TRUE(engine().audio->isMusicPlaying());
    // This time no such word comes: closing the window has to bring the music back.
    player.tap("imgVoice");
    player.tap("Button_Back");
    player.pass(0.5);
    EXPECT_TRUE(engine().audio->isMusicPlaying());

    // A desktop plays no message, and the music goes on at once.
    engine().host = std::make_unique<DesktopHost>();
    NativeBridge::install();
    open();
    player.tap("imgVoice");
    player.pass(0.1);
    EXPECT_TRUE(engine().audio->isMusicPlaying());
}
