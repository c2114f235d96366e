/*
 * Plays the mail screens as a user would: it taps widgets by name, lets simulated time pass, and
 * checks what is shown. One Player carries both ends, the game and a scripted server that can
 * hold, refuse, push or answer a service and that keeps what it received. Results are read from
 * the screen, from the server's role and from the operate state of MODULE_EMAIL. Views lie on one
 * another, so what was opened has to be closed in turn.
 */
#include "engine/widgets/scroll_view.h"
#include "game/account/model_user.h"
#include "game/items/prop_show_view.h"
#include "game/mail/email_read_view.h"
#include "game/session/def_modules.h"
#include "game/session/def_resource.h"
#include "game/session/red_point.h"
#include "game/stage/views_manager.h"
#include "tests/support/player.h"

#include <gtest/gtest.h>

namespace {
// Somebody whose inbox holds an unread letter with things in it, and one that he has read.
class MailTest : public testing::Test {
protected:
    // With a title it ends two views deep, in the letter over the inbox, and leaving takes two
    // close() calls.
    void open(const std::string& letter = {}) {
        player.tap("btnMail");
        player.pass(1);
        if (letter.empty()) return;
        player.tap(letter);
        player.pass(1);
    }
    void close() {
        player.tap("btnClose");
        player.pass(1);
    }
    static bool isReading() { return viewsManager().isOpen(EmailReadView::moduleName); }
    // A running total, so tests compare it with an earlier count.
    size_t asked(const char* service) const { return player.server.received(service).size(); }

    Player player;
};
} // namespace

TEST_F(MailTest, APresentArrives) {
    player.enterTown();
    player.pass(2);
    EXPECT_TRUE(player.sees("btnMailRed"));
    const double diamonds = player.server.role().amount(RESOURCE_CHONG_ZHI_BI);
    open("初入江湖");
    EXPECT_TRUE(player.reads("系统邮件"));
    player.tap("btnGet");
    player.pass(2);
    // Read from the server's role, so the 100 were really granted and not just displayed.
    EXPECT_EQ(player.server.role().amount(RESOURCE_CHONG_ZHI_BI), diamonds + 100);

    // With the things seen the letter is done, too.
    player.tap(Vec2{10, 400});
    player.pass(1);
    player.tap(Vec2{10, 400});
    player.pass(1);
    EXPECT_FALSE(isReading());
    EXPECT_TRUE(player.reads("没有未读文件"));
    // Once done, the letter has left the unread list and is found under the second tab.
    player.tap("btn_tab_2");
    player.pass(0.5);
    player.tap("初入江湖");
    player.pass(1);
    EXPECT_TRUE(player.sees("imgReceived"));
    EXPECT_FALSE(player.sees("btnGet"));
    close();
    close();
    EXPECT_FALSE(player.sees("btnMailRed"));
}

TEST_F(MailTest, ALetterReachesWhoeverPlays) {
    player.enterTown();
    open();
    // 900 characters and a further line make the text taller than the view. With the unread letter
    // that was there before, the count becomes 2.
    player.server.role().sendLetter("擂台之约", std::string(900, 'x') + "\n末行", "1:7:60", "燕七");
    player.pass(0.5);
    EXPECT_EQ(player.read("labTipsNum"), "2");
    player.tap("擂台之约");
    player.pass(1);
    EXPECT_TRUE(player.reads("燕七"));

    // A long one can be read to its end.
    auto& letter = dynamic_cast<ScrollView&>(player.look("layMessage"));
    letter.scrollTo(100);
    player.pass(0.1);
    const Rect text = letter.getContent().getChildren()[0]->boundingBox();
    EXPECT_GT(text.height, letter.getSize().height);
    // With y growing upwards this sum is the text's lower edge inside the view; below 0 the last
    // line would be cut off.
    EXPECT_GE(letter.getContent().getPosition().y + text.y, 0);
}

TEST_F(MailTest, ALetterThatCameReadLightsThePointUntilTheInboxWasSeen) {
    player.enterTown();
    open("初入江湖");
    close();
    // The single close() left only the letter, so the inbox is still open when this one arrives.
    player.server.push("3.102",
                       Record{{"message", 1}, {"emailKey", 7}, {"emailTitle", "旧信"}, {"haveRead", 1}});
    player.pass(0.5);
    EXPECT_TRUE(getModuleOperateState(MODULE_EMAIL));
    close();
    EXPECT_FALSE(getModuleOperateState(MODULE_EMAIL));
}

TEST_F(MailTest, WhatIsAnsweredLateStillCounts) {
    player.enterTown();
    // Keeps the answer back until both views are closed, so the model has to take it without them.
    player.server.hold("3.6");
    open("初入江湖");
    close();
    close();
    player.server.release("3.6");
    player.pass(0.5);
    EXPECT_FALSE(getModuleOperateState(MODULE_EMAIL));
    EXPECT_TRUE(model<ModelEmail>().getMail(30001)->haveRead);
}

TEST_F(MailTest, ThingsThatDidNotComeCanBeAskedForAgain) {
    player.enterTown();
    open("初入江湖");
    player.server.refuse("3.7", FAILED);
    player.tap("btnGet");
    player.pass(0.1);
    EXPECT_TRUE(player.reads("抱歉 , 领取失败 , 请重试!"));
    EXPECT_TRUE(player.sees("btnGet"));

    player.server.hold("3.7");
    // No time passes before the next check: the tap itself hides the button.
    player.tap("btnGet");
    EXPECT_FALSE(player.sees("btnGet"));
    // Longer than the game waits for an answer, after which the button returns.
    player.pass(13);
    EXPECT_TRUE(player.sees("btnGet")) << "nobody answered";
    player.server.release("3.7");
    // Lifts the refusal set above, so the next request is granted.
    player.server.answer("3.7", {});
    player.tap("btnGet");
    player.pass(2);
    EXPECT_TRUE(viewsManager().isOpen(PropShowView::moduleName));
}

TEST_F(MailTest, ALateAnswerEmptiesTheLetterThatIsOpen) {
    player.enterTown();
    open("初入江湖");
    player.server.hold("3.7");
    player.tap("btnGet");
    player.pass(13);
    player.server.release("3.7");
    player.pass(0.5);
    EXPECT_FALSE(player.sees("btnGet"));
    EXPECT_TRUE(player.sees("imgReceived"));
}

TEST_F(MailTest, AnInboxThatDidNotComeIsAskedForAgain) {
    // Has to precede enterTown, which asks for the inbox.
    player.server.refuse("3.4", FAILED);
    player.enterTown();
    // A new letter isn't the whole inbox.
    player.server.role().sendLetter("擂台之约", "明日午时");
    player.pass(0.5);
    player.server.answer("3.4", {});
    const size_t before = asked("3.4");
    open();
    EXPECT_EQ(asked("3.4"), before + 1);
    EXPECT_TRUE(player.reads("初入江湖"));
    close();
    open();
    EXPECT_EQ(asked("3.4"), before + 1) << "it is known now";
}

TEST_F(MailTest, ItsAgeSaysWhenALetterWasSent) {
    player.enterTown();
    const double now = model<ModelUser>().getServerTime();
    // Ages in seconds, rounded down: 59.5 minutes give 59. A letter dated 60 seconds ahead, as
    // when clocks differ, still counts as one minute old.
    const std::pair<double, const char*> ages[] = {{-60, "1分钟前"},
                                                   {30, "1分钟前"},
                                                   {59.5 * 60, "59分钟前"},
                                                   {3600, "1小时前"},
                                                   {23.9 * 3600, "23小时前"}};
    for (auto& [age, text] : ages) EXPECT_EQ((Mail{.date = (now - age) * 1000}.getSendTime()), text);
    // Older letters show their day. This moment is 08:50 UTC, so the date is the same from UTC-8
    // eastwards.
    EXPECT_EQ(Mail{.date = 1441875054000}.getSendTime(), "2015年9月10日");
}
