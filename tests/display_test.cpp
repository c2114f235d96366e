/*
 * Checks the drawing helpers: numbers from picture strips, rich text, word rules, grey and bright
 * effects, particles, the experience bar and preloading. One Engine and one App, started without a
 * window, serve the whole suite, and each test gets an empty scene. Time moves only when a test
 * runs frames, and pictures load in the background, so the preloading test also waits in real
 * time. The pictures are made on the spot with known sizes, which is what the expected positions
 * are worked out from.
 */
#include "engine/base/log.h"
#include "engine/engine.h"
#include "game/session/messager_center.h"
#include "game/stage/digit_pictures.h"
#include "game/stage/display.h"
#include "game/stage/particle.h"
#include "game/stage/progress_bar_util.h"
#include "game/stage/rich_text_ex.h"
#include "game/stage/shader_util.h"
#include "game/stage/texture_loader.h"
#include "game/stage/views_manager.h"
#include "game/start/app.h"
#include "game/text/forbidden_word.h"
#include "game/text/texts.h"
#include "tests/support/faults.h"

#include <SDL_image.h>
#include <gtest/gtest.h>

#include <filesystem>

// Ten digits of 30 by 40.
static constexpr const char* STRIP = "strip.png";

class DisplayTest : public testing::Test {
protected:
    // The order counts: the sound driver has to be chosen before the Engine starts, and
    // writeFile() goes before IMG_SavePNG(), which doesn't make folders itself.
    static void SetUpTestSuite() {
        setenv("SDL_AUDIODRIVER", "dummy", 1);
        muteLog(true);
        // The empty last part leaves a separator at the end, so that file names can simply be
        // appended.
        folder = std::filesystem::temp_directory_path() / "display" / "";
        writeFile(folder + "res/ui/bag.json", R"({"frames": {"bag/sword.png": {"rect": [0, 0, 30, 40]}}})");
        SDL_Surface* picture = SDL_CreateRGBSurfaceWithFormat(0, 300, 40, 32, SDL_PIXELFORMAT_RGBA32);
        for (std::string file : {"strip.png", "res/ui/bag.png"})
            IMG_SavePNG(picture, (folder + file).c_str());
        SDL_FreeSurface(picture);
        machine = std::make_unique<Engine>(
            StartOptions{.resources = {folder, SOURCE_FOLDER}, .writable = folder, .visible = false});
        game = std::make_unique<App>(Rooms());
    }
    // Taken down in the reverse order of their making, with the files last.
    static void TearDownTestSuite() {
        game.reset();
        machine.reset();
        std::filesystem::remove_all(folder);
    }
    void SetUp() override {
        scene = std::make_shared<Scene>();
        machine->stage.replace(scene);
    }
    // Steps of 0.05, so the time is rounded up to whole frames.
    static void pass(double seconds) {
        for (; seconds > 0; seconds -= 0.05) machine->frame(0.05);
    }

    static inline std::string folder;
    static inline std::unique_ptr<Engine> machine;
    static inline std::unique_ptr<App> game;
    std::shared_ptr<Scene> scene;
};

static std::vector<float> placesOf(const Node& node) {
    std::vector<float> places;
    for (auto& child : node.getChildren()) places.push_back(child->getPosition().x);
    return places;
}
using Places = std::vector<float>;

TEST_F(DisplayTest, NumbersAreDrawnFromAStrip) {
    // Each digit is 30 wide and moves on by 30 - 6 = 24. The size is still 4 * 30 = 120, as the
    // spacing isn't taken off. The third digit, a 2, is cut from the strip at 2 * 30 = 60.
    auto number = getFontNum(STRIP, 1024, -6);
    EXPECT_EQ(placesOf(*number), (Places{0, 24, 48, 72}));
    EXPECT_EQ(number->getSize(), (Size{120, 40}));
    EXPECT_EQ(number->glyphs[2]->getFrame().rect, (Rect{60, 0, 30, 40}));
    EXPECT_EQ(getFontNum(STRIP, {})->glyphs.size(), 1u);
    // The last argument is the number of digits in the strip: 300 / 3 makes each 100 wide, so the
    // 2 begins at 200.
    EXPECT_EQ(getFontNum(STRIP, "012", 0, 3)->glyphs[2]->getFrame().rect.x, 200);
    // A missing picture still gives its glyphs, and the fault is accounted for at the end.
    EXPECT_EQ(getFontNum("nowhere.png", 12)->glyphs.size(), 2u);

    // The strip itself stands for the point, 300 wide.
    EXPECT_EQ(placesOf(*getFloatNum(STRIP, 2, 0, STRIP)), (Places{0}));
    // The digits before the point, the point and the digits after it are three pieces: 30 + 1 =
    // 31, then 31 + 300 + 1 = 332.
    EXPECT_EQ(placesOf(*getFloatNum(STRIP, 3.05, 1, STRIP)), (Places{0, 31, 332}));
    // A text keeps its last zero and needs no digit before the point: 300 for the point and 3 * 30
    // for the rest make 390.
    EXPECT_EQ(placesOf(*getFloatNum(STRIP, ".350", 0, STRIP)), (Places{0, 300}));
    EXPECT_EQ(getFloatNum(STRIP, ".350", 0, STRIP)->getSize(), (Size{390, 40}));

    NumberUitl counter(STRIP);
    counter.setNum("123456");
    // Setting a number replaces the glyphs of the one before.
    counter.setNum(10, -7);
    EXPECT_EQ(placesOf(counter), (Places{0, 23}));
    EXPECT_EQ(counter.number, "10");
    expectFault("nowhere.png");
}

TEST_F(DisplayTest, MarkupBecomesStretches) {
    // The stretches that each text falls into, for RichTextEX and for newRichText(). A `*`
    // divides, and empty stretches count too, so "*甲#e5d996*" makes 3. A picture that can't be
    // found makes none.
    struct {
        const char* text;
        size_t rich, plain;
    } cases[] = {{"", 1, 1},
                 {"*甲#e5d996*", 3, 3},
                 {"甲#f9970a*strip.png#img*乙", 3, 3},
                 {"甲*nowhere.png#img", 1, 1},
                 {"甲#词#f9970a*乙#*丙#zzzzzz", 3, 3}};
    RichTextEX line;
    for (auto& [text, rich, plain] : cases) {
        line.setString(text);
        EXPECT_EQ(line.count(), rich) << text;
        EXPECT_EQ(newRichText(text)->count(), plain) << text;
    }
    // No text at all gives no stretch, unlike an empty text, which gives one.
    EXPECT_EQ(newRichText({})->count(), 0u);

    // What becomes of a third part and of a bad colour shows in how wide the text gets.
    auto widthOf = [](const char* plain) {
        RichTextEX text;
        text.clear();
        text.addText(plain);
        return text.getSize().width;
    };
    // With a valid colour at the end the part in the middle is dropped. With a bad one the whole
    // is shown as it was written, and `img` counts only as the last part.
    EXPECT_EQ(RichTextEX("甲#词#f9970a").getSize().width, widthOf("甲"));
    EXPECT_EQ(RichTextEX("甲#词#f997").getSize().width, widthOf("甲#词#f997"));
    EXPECT_EQ(newRichText("strip.png#img#x")->getSize().width, widthOf("strip.png"));

    line.clear();
    // addText() takes its argument literally, marks and all.
    line.addText("*#img#f9970a*");
    EXPECT_EQ(line.count(), 1u);
    // Twenty characters of 26 in a width of 210 go eight to a line, which makes three lines.
    EXPECT_GT(RichTextEX("一二三四五六七八九十一二三四五六七八九十", 26, {210, 28}).getTextSize().height, 50);
}

TEST_F(DisplayTest, TextsKeepTheHouseRules) {
    EXPECT_EQ(getTextLineLen("", 100, 26), 0);
    // Ten characters of 26 are 260 wide, two lines of 130.
    EXPECT_EQ(getTextLineLen("一二三四五六七八九十", 130, 26), 2);

    // Three stars stand for each forbidden word, however long it is.
    EXPECT_EQ(ForbiddenWord("我是客服，代练找我"), "我是***，***找我");
    // True means a breach. Some of these hold a bad word only across the border of two good ones,
    // as 角色情报 does, and must pass.
    for (const char* good :
         {"", "妈妈的生日你来吗", "角色情报", "复杂种类", "离开挂机点", "失败类型", "小师妹2号"})
        EXPECT_FALSE(checkStringLaw(good)) << good;
    // The second argument asks for the stricter rules, under which the same name is refused.
    EXPECT_TRUE(checkStringLaw("小师妹2号", true));
    EXPECT_TRUE(checkStringLaw("管理员"));
}

TEST_F(DisplayTest, ButtonsAndTreesTurnGrey) {
    Widget button(STRIP);
    auto* words = button.add<Widget>(STRIP);
    auto* dot = button.add<Sprite>(STRIP);
    auto* deeper = words->add<Sprite>(STRIP);
    auto gray = [](Drawable* drawn) { return drawn->getEffect() && drawn->getEffect()->program == "gray"; };
    auto grays = [&] { return std::vector<bool>{gray(&button), gray(words), gray(dot), gray(deeper)}; };

    display::setBtnEnabled(button);
    // Three reaches are compared. setBtnEnabled() greys the button and its direct children that
    // are widgets, display::doGrays() the direct children of either kind, and
    // ShaderUtil::doGrays() the whole tree.
    EXPECT_EQ(grays(), (std::vector<bool>{true, true, false, false}));
    EXPECT_FALSE(button.isTouchEnabled());
    display::setBtnEnabled(button, true);
    EXPECT_EQ(grays(), (std::vector<bool>(4, false)));
    EXPECT_TRUE(button.isTouchEnabled());
    display::doGrays(button);
    EXPECT_EQ(grays(), (std::vector<bool>{true, true, true, false}));
    ShaderUtil::doGrays(button);
    EXPECT_EQ(grays(), (std::vector<bool>(4, true)));

    // Each keeps its own values, and any undo takes off whatever there is.
    ShaderUtil::doBright(*dot, -0.7f);
    ShaderUtil::doBright(*deeper, 0.5f);
    EXPECT_EQ(dot->getEffect()->parameters.at("bValue")[0], -0.7f);
    ShaderUtil::undoGray(*dot);
    EXPECT_FALSE(dot->getEffect());
}

TEST_F(DisplayTest, AFadingPanelTakesEverythingAlong) {
    Node panel;
    auto* box = panel.add<Node>();
    auto* leaf = box->add<Sprite>(STRIP);
    box->setOpacity(0);
    leaf->setOpacity(90);
    // Only the panel takes the new value. The plain node inside is set to 255, even from 0, while
    // the sprite keeps its own 90.
    display::setOpacity(panel, 0);
    EXPECT_EQ(panel.getOpacity(), 0);
    EXPECT_EQ(box->getOpacity(), 255);
    EXPECT_EQ(leaf->getOpacity(), 90);
}

TEST_F(DisplayTest, AnEmitterWandersNearItsHomeUntilItsTimeIsOver) {
    auto flower = particle::DemoBigFlower();
    scene->addChild(flower);
    flower->setPosition(500, 300);
    particle::mathRound(*flower, 2);
    bool moved = false;
    // Three seconds of frames for a wandering of two, so the end of it falls within the loop. The
    // bound is 80 on each axis, with a little room for rounding.
    for (int i = 0; i < 60; i++) {
        pass(0.05);
        Vec2 away = flower->getPosition() - Vec2{500, 300};
        // Without this, an emitter that never stirred would pass as well.
        moved |= away.length() > 0;
        EXPECT_LE(std::max(std::abs(away.x), std::abs(away.y)), 80.01f);
    }
    Vec2 last = flower->getPosition();
    pass(1);
    EXPECT_TRUE(moved);
    EXPECT_EQ(flower->getPosition(), last);
    EXPECT_GT(flower->count(), 20);
}

TEST_F(DisplayTest, ExperienceFillsLevelByLevel) {
    viewsManager().changeScene("TestScene", scene.get());
    Bar bar;
    Text exp, level;
    // The totals at which the levels end, so the third level runs from 12 to 20 and takes 8.
    std::vector<double> values{10, 12, 20, 50};
    // A total of 13 of which 4 are new: the bar starts at 9, passes 10 and 12, and ends at 1 of 8,
    // which is 12.5 percent.
    ProgressBarUtil::show(bar, 13, 4, values, &exp, &level);
    EXPECT_EQ(level.getText(), "1");
    std::string seen;
    for (int i = 0; i < 200; i++) {
        pass(0.05);
        // Noted only when it changes, which leaves the sequence of texts without the number of
        // frames.
        if (!seen.ends_with(level.getText() + ":" + exp.getText() + " "))
            seen += level.getText() + ":" + exp.getText() + " ";
    }
    EXPECT_EQ(seen, "1:9/10 2:0/2 2:1/2 3:0/8 3:1/8 ");
    EXPECT_NEAR(bar.getPercent(), 12.5, 1.5);

    // 60 lies past the last total of 50, and the label still says 3, as the first run left it.
    ProgressBarUtil::show(bar, 60, 20, values, &exp, &level);
    EXPECT_EQ(level.getText(), "3");
    // One at a time: the second only says its level, until the first is stopped.
    ProgressBarUtil::show(bar, 49, 20, values, &exp, &level);
    ProgressBarUtil::show(bar, 5, 4, values, &exp, &level);
    EXPECT_EQ(level.getText(), "1");
    pass(0.1);
    // These are the numbers of the run from 29 to 49: 29 - 20 = 9 of 50 - 20 = 30. The level label
    // was written by the second call.
    EXPECT_EQ(exp.getText(), "9/30");
    ProgressBarUtil::stop();
    pass(0.1);
    EXPECT_EQ(exp.getText(), "9/30");
}

TEST_F(DisplayTest, PreloadingTellsHowFarItIsAndAnswersOnce) {
    Lifetime life;
    auto& hub = session().get<MessagerCenter>();
    auto& loader = session().get<TextureLoader>();
    std::vector<int> percents;
    int answers = 0;
    hub.listen(Event::FIGHT_PROCESS, life,
               [&](const Value& progress) { percents.push_back(progress["percent"].integer()); });
    std::vector<PreloadEntry> files{preloadSheet("ui/bag", true), preloadImage(STRIP),
                                    preloadImage("nowhere.png")};
    EXPECT_GT(files[0].size, 0u);
    // Starts the loading and runs frames until so many events have come, or 500 frames at most.
    // The delay gives the background work real time. With 0 events no frame is run, so everything
    // is still on its way.
    auto load = [&](size_t events) {
        percents.clear();
        loader.loadArmature(files, [&] { answers++; });
        for (int i = 0; i < 500 && percents.size() < events; i++) {
            machine->frame(0.01);
            SDL_Delay(1);
        }
    };

    load(3);
    // A file that can't be found counts as done; otherwise 100 would never be reached and no
    // answer would come.
    EXPECT_EQ(percents, (std::vector<int>{33, 66, 100}));
    EXPECT_EQ(answers, 1);
    // The sheet survives the purge, though nothing on the scene uses it, and stays until it is
    // unloaded by name.
    machine->pictures.purge();
    EXPECT_TRUE(machine->pictures.find("#bag/sword.png").texture);
    machine->pictures.unloadSheet("ui/bag");

    // Who loads something else meanwhile takes nobody's answer away.
    loader.loadArmature({preloadImage(STRIP)}, [&] { answers++; });
    // One event from the single picture and three from the list make 4, and both callers get their
    // answer: 1 + 2 = 3.
    load(4);
    EXPECT_EQ(answers, 3);

    // A logout while the pictures are on their way.
    load(0);
    // The pictures are still loaded to the end and their progress is told, but the answer of the
    // session that is over is dropped.
    hub.send(Event::LOGOUT_SUCCESS);
    for (int i = 0; i < 500 && percents.size() < 3; i++) machine->frame(0.01), SDL_Delay(1);
    EXPECT_EQ(percents.size(), 3u);
    EXPECT_EQ(answers, 3);
}
