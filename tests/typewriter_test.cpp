/*
 * Starts the game through a Player, puts a plain scene on the stage and watches Typewriter and
 * countDown change a text while time passes. The fixture's listener and the callbacks of the tests
 * append words to the one string heard, so a single comparison shows what was called and in which
 * order. player.pass moves the time on between the steps.
 */
#include "game/account/model_user.h"
#include "game/common/countdown.h"
#include "game/common/typewriter.h"
#include "game/stage/base_scene.h"
#include "tests/support/player.h"

#include <gtest/gtest.h>

namespace {
class Texts : public testing::Test {
protected:
    Texts() {
        player.startWith({});
        auto next = std::make_shared<BaseScene>("MainScene", "game.scenes.MainScene");
        scene = next.get();
        engine().stage.replace(next);
        player.pass(0.1);
        session().get<MessagerCenter>().listen(Event::STORY__CONTENT_HASSHOWALL, scene->lifetime(),
                                               [this](const Value&) { heard += "event "; });
    }
    Player player;
    BaseScene* scene;
    std::string heard;
};
} // namespace

TEST_F(Texts, AreWrittenCharacterByCharacter) {
    auto& typewriter = model<Typewriter>();
    auto* text = scene->add<Text>("old");
    const auto write = [&](const char* words) {
        typewriter.showContentController(*text, words, Typewriter::PLAIN, [this] { heard += "end "; });
    };
    write("谢谢你!");
    EXPECT_TRUE(typewriter.isShowContent());
    player.pass(0.1);
    // The same words for the same widget while they are still being written: the text isn't begun
    // anew, and after 0.22 s in all the event and then the callback are heard.
    write("谢谢你!");
    EXPECT_EQ(heard, "");
    player.pass(0.12);
    EXPECT_EQ(heard, "event end ") << "the same text goes on";
    EXPECT_FALSE(typewriter.isShowContent());

    // Another takes its place silently; one that is shown whole calls nobody back, and neither does one whose
    // widget is gone.
    heard.clear();
    write("一二三四");
    player.pass(0.1);
    write("五六七八");
    typewriter.showAllContent();
    EXPECT_EQ(heard, "event ");
    write("一二三四");
    text->remove();
    player.pass(0.5);
    EXPECT_EQ(heard, "event event ");
    typewriter.clean();
    EXPECT_EQ(heard, "event event ");
    // Unlike clean, this raises the event once more.
    typewriter.unscheduler();
    EXPECT_EQ(heard, "event event event ");
}

TEST_F(Texts, WithMarkUpHoldThePlayersNameAsItIs) {
    auto& typewriter = model<Typewriter>();
    // The name holds the signs that mark up a text, * and #. They must come out as they are, so
    // the name may not be read as markup once it stands in for {self}.
    model<ModelUser>().takeRole(Record{{"name", "小*满#ff0000"}});
    auto* line = scene->add<RichTextEX>();
    typewriter.showRichTextContent(*line, "");
    EXPECT_FALSE(typewriter.isShowContent());
    typewriter.showRichTextContent(*line, "{self}*来了#1ae032*{self}");
    EXPECT_EQ(line->getText(), "小*满#ff0000来了小*满#ff0000");
    player.pass(0.1);
    EXPECT_TRUE(typewriter.isShowContent());
    player.pass(1.1);
    EXPECT_EQ(heard, "event ");
}

TEST_F(Texts, CountDownToAMomentOfTheServersClock) {
    auto* text = scene->add<Text>();
    const auto readAt = [&](double seconds) {
        // The model takes milliseconds; the short pass lets the count see the new time.
        model<ModelUser>().setServerTime(seconds * 1000);
        player.pass(0.1);
        return text->getText();
    };
    readAt(1000);
    countDown(*text, 1065, TimeUtil::formatTime, [this] { heard += "replaced "; });
    EXPECT_EQ(text->getText(), "01:05");
    EXPECT_EQ(readAt(1003), "01:02");
    // A second count on the same text ends the first, whose callback stays unheard: 1010 - 1003
    // leaves 7 s.
    countDown(*text, 1010, TimeUtil::formatTime, [this] { heard += "over "; });
    EXPECT_EQ(text->getText(), "00:07");
    EXPECT_EQ(readAt(1070), "00:00");
    EXPECT_EQ(heard, "over ");
    // A moment that is already past shows 00:00 and calls nobody back.
    countDown(*text, 1010, TimeUtil::formatTime, [this] { heard += "past "; });
    EXPECT_EQ(readAt(1080), "00:00");
    EXPECT_EQ(heard, "over ");
}
