/*
 * Runs a real engine in a hidden window and checks skeletons, frame animations, fading, button
 * rests and sound. The suite writes tiny sheets, skeletons and an effect into a temporary folder
 * once and shares one Engine among its tests, while a new Scene is put on the stage for each.
 * Tests move time with stage.advance or game->frame, then look at positions, at the callbacks
 * told, or at single pixels, for which a frame is drawn first. Expected faults are named with
 * expectFault.
 */
#include "engine/base/files.h"
#include "engine/base/log.h"
#include "engine/engine.h"
#include "engine/host/host.h"
#include "engine/motion/frame_animation.h"
#include "engine/motion/skeleton.h"
#include "engine/scene/clip_node.h"
#include "engine/scene/color_layer.h"
#include "engine/scene/mask_node.h"
#include "engine/scene/snapshot.h"
#include "engine/sound/audio.h"
#include "game/stage/effect_mgr.h"
#include "game/stage/interaction.h"
#include "tests/support/faults.h"

#include <SDL_image.h>
#include <SDL_opengles2.h>
#include <gtest/gtest.h>

#include <algorithm>
#include <filesystem>

// A red and a green square side by side, and a red one of which the sheet has left out the empty left half.
static constexpr const char* SHEET = R"({"frames": {"red.png": {"rect": [0, 0, 8, 8]},
                                                    "green.png": {"rect": [8, 0, 8, 8]},
                                                    "half.png": {"rect": [0, 0, 4, 8], "cut": [4, 0, 0, 0]}}})";

// In the setup pose the hand is at (10 + 20, 100). "idle" lifts the arm by 8 until 0.5 s and
// lowers it again; "hit" holds its angle until 0.5 s because of "step" and then jumps to 90;
// "gone" takes no time and empties the slot.
static constexpr const char* FIGURE = R"({
 "bones": [{"name": "root"}, {"name": "arm", "parent": "root", "x": 10, "y": 100},
           {"name": "hand", "parent": "arm", "x": 20}],
 "slots": [{"name": "glove", "bone": "hand", "attachment": "glove"}],
 "skins": {"default": {"glove": {"glove": {"frame": "red.png"}, "fist": {"frame": "red.png"}}},
           "winter": {"glove": {"glove": {"frame": "green.png"}}},
           "torn": {"glove": {"glove": {"frame": "half.png"}}}},
 "animations": {
  "idle": {"duration": 1, "bones": {"arm": {"move": [[0, 0, 0], [0.5, 0, 8], [1, 0, 0]]}}, "events": [[0, "breath"]]},
  "hit": {"duration": 0.5, "bones": {"arm": {"rotate": [[0, 0, "step"], [0.5, 90]]}}},
  "gone": {"duration": 0, "slots": {"glove": {"attachment": [[0, null]]}}}}})";

// A green sleeve over a red arm.
static constexpr const char* DRESSED = R"({
 "bones": [{"name": "root"}],
 "slots": [{"name": "arm", "bone": "root", "attachment": "arm"}, {"name": "sleeve", "bone": "root", "attachment": "sleeve"}],
 "skins": {"default": {"arm": {"arm": {"frame": "red.png"}}, "sleeve": {"sleeve": {"frame": "green.png"}}}},
 "animations": {}})";

// At 10 frames a second "spark" lasts 0.3 s and reaches frame 1, with its event, at 0.1 s. Scale 2
// draws an 8 pixel picture 16 wide.
static constexpr const char* EFFECT = R"({"size": [40, 20], "scale": 2, "movements": {
  "fade": {"fps": 10, "frames": ["half.png"]},
  "spark": {"fps": 10, "frames": ["red.png", "green.png", "red.png"], "events": {"1": "flash"}}}})";

class MotionTest : public testing::Test {
protected:
    static void SetUpTestSuite() {
        // Set before the engine opens its sound, so that the tests run on machines without a sound
        // device.
        setenv("SDL_AUDIODRIVER", "dummy", 1);
        muteLog(true);
        // The empty last part leaves a separator at the end, which the plain string sums below
        // rely on.
        folder = std::filesystem::temp_directory_path() / "motion" / "";
        std::string figure = folder + "res/animations/figure/figure",
                    dressed = folder + "res/animations/dressed/dressed",
                    effect = folder + "res/animations/common/spark/spark";
        // The sheets are written before the pictures because IMG_SavePNG creates no folders.
        for (const std::string& stem : {figure, dressed, effect}) writeFile(stem + "0.json", SHEET);
        writeFile(figure + ".json", FIGURE);
        writeFile(dressed + ".json", DRESSED);
        writeFile(effect + ".json", EFFECT);
        // Its two 8 by 8 halves match the rects in SHEET, so a change to one needs a change to the
        // other.
        SDL_Surface* picture = SDL_CreateRGBSurfaceWithFormat(0, 16, 8, 32, SDL_PIXELFORMAT_RGBA32);
        SDL_Rect left{0, 0, 8, 8}, right{8, 0, 8, 8};
        SDL_FillRect(picture, &left, SDL_MapRGBA(picture->format, 255, 0, 0, 255));
        SDL_FillRect(picture, &right, SDL_MapRGBA(picture->format, 0, 255, 0, 255));
        for (const std::string& stem : {figure, dressed, effect})
            IMG_SavePNG(picture, (stem + "0.png").c_str());
        SDL_FreeSurface(picture);

        game = std::make_unique<Engine>(
            StartOptions{.resources = {folder, SOURCE_FOLDER}, .writable = folder, .visible = false});
    }
    // The engine goes first, while its folder still exists, and not during static destruction,
    // whose order across files is open.
    static void TearDownTestSuite() {
        game.reset();
        std::filesystem::remove_all(folder);
    }
    void SetUp() override {
        scene = std::make_shared<Scene>();
        game->stage.replace(scene);
    }

    // A frame of 0 seconds draws without moving time. glReadPixels counts y from the lower edge,
    // as the scene does, and writes four bytes, so Color has to be exactly r, g, b, a.
    static Color pixelAt(int x, int y) {
        game->frame(0);
        Color pixel;
        glReadPixels(x, y, 1, 1, GL_RGBA, GL_UNSIGNED_BYTE, &pixel);
        return pixel;
    }
    // Which colour is seen there, as a letter; "-" for the empty background.
    static char colorAt(int x, int y) {
        // The limits are strict: a channel of exactly 128, as half opacity gives on black, counts
        // as empty. Red is tested first and wins over green.
        const Color pixel = pixelAt(x, y);
        return pixel.r > 128 ? 'r' : pixel.g > 128 ? 'g' : '-';
    }

    static inline std::string folder;
    static inline std::unique_ptr<Engine> game;
    std::shared_ptr<Scene> scene;
};

TEST_F(MotionTest, ASkeletonPlaysWhatIsQueuedAndTellsWhenItIsDone) {
    auto* figure = scene->add<Skeleton>("figure");
    std::string told;
    figure->onEvent = [&](auto& event) { told += event + " "; };
    // The callback clears onComplete while it runs itself and uses its captures afterwards, which
    // works only as long as Skeleton keeps the running function alive.
    figure->onComplete = [&](auto& animation) {
        told += animation + " ";
        // What a callback starts takes the place of what would have followed.
        if (animation == "hit") figure->onComplete = nullptr, figure->play("idle", true);
    };
    figure->play("idle", false);
    figure->queue("hit", false);
    figure->queue("gone", false);
    // Half of idle: the arm is at its highest, so the hand is at 100 + 8.
    game->stage.advance(0.5);
    EXPECT_EQ(told, "breath ");
    EXPECT_EQ(figure->getBonePosition("hand"), (Vec2{30, 108}));
    // 1.25 s in all: idle ended at 1 and hit is 0.25 s in.
    game->stage.advance(0.75);
    EXPECT_EQ(told, "breath idle ");
    EXPECT_EQ(figure->getAnimation(), "hit");
    // Hit ends at 1.5 s. The idle begun by the callback replaces the queued "gone", and its first
    // breath isn't told before the next advance.
    game->stage.advance(0.5);
    EXPECT_EQ(told, "breath idle hit ");
    EXPECT_EQ(figure->getAnimation(), "idle");
    // The 0.25 s left over when hit ended is not passed on. The new idle is 1.25 s in, so breath
    // came at 0 and at 1, and the arm is a quarter into its loop, at 100 + 4. With the rest passed
    // on it would be at 108.
    game->stage.advance(1.25);
    EXPECT_EQ(told, "breath idle hit breath breath ");
    EXPECT_EQ(figure->getBonePosition("hand"), (Vec2{30, 104}));
}

TEST_F(MotionTest, OnlyPausingAndTheTimeScaleHoldAFigure) {
    auto* figure = scene->add<Skeleton>("figure");
    auto height = [&] { return figure->getBonePosition("arm").y; };
    figure->play("idle", true);
    // The animation is not an action of the node, so this must not stop it.
    figure->stopActions();
    figure->setTimeScale(0.5f);
    // At half speed 0.5 s count as 0.25 s of idle, half of the way up to 8.
    game->stage.advance(0.5);
    EXPECT_EQ(height(), 104);
    figure->pause();
    game->stage.advance(0.5);
    EXPECT_EQ(height(), 104);
    figure->resume();
    game->stage.advance(0.5);
    EXPECT_EQ(height(), 108);
    // Ends the animation but leaves the bones where they are; only the setup pose brings them back
    // to 100.
    figure->clearTrack();
    game->stage.advance(0.5);
    EXPECT_EQ(height(), 108);
    figure->setToSetupPose();
    EXPECT_EQ(height(), 100);
}

TEST_F(MotionTest, AFigureWearsItsSkinsAndTurnsItsBones) {
    auto* figure = scene->add<Skeleton>("figure");
    figure->setPosition(200, 100);
    // The hand's place on the stage: 200 + 30 and 100 + 100.
    EXPECT_EQ(colorAt(230, 200), 'r');
    figure->setSkin("winter");
    EXPECT_EQ(colorAt(230, 200), 'g');
    // There is no such skin. The figure keeps "winter", as the green after setToSetupPose shows,
    // and the fault is expected at the end.
    figure->setSkin("summer");
    // Changes this slot only, and only until the setup pose dresses it from the current skin
    // again.
    figure->dressSlot("glove", "default");
    EXPECT_EQ(colorAt(230, 200), 'r');
    figure->setToSetupPose();
    EXPECT_EQ(colorAt(230, 200), 'g');
    figure->play("hit", false);
    // Still before the key at 0.5 s, so "step" holds the arm at angle 0.
    game->stage.advance(0.4);
    EXPECT_EQ(colorAt(230, 200), 'g');
    // A quarter turn clockwise: the hand hangs below the shoulder.
    game->stage.advance(0.2);
    EXPECT_EQ(colorAt(230, 200), '-');
    EXPECT_EQ(colorAt(210, 180), 'g');
    figure->play("gone", false);
    EXPECT_EQ(colorAt(230, 200), '-');
    expectFault("figure has no skin summer");
}

// Nothing shows through from within, wherever the figure is drawn and whatever has made it faint.
TEST_F(MotionTest, AFadingFigureIsOnePicture) {
    auto figureIn = [](Node& place, Vec2 at) {
        auto* figure = place.add<Skeleton>("dressed");
        figure->setPosition(at);
        return figure;
    };
    // Half opacity. If the parts were blended one by one, the red arm would shine through the
    // sleeve with about 64; drawn as one picture, the pixel has red 0 and green 128.
    auto faint = [](Node* node) {
        node->setOpacity(128);
        return node;
    };
    // The places differ in how the figure gets faint or where it is drawn: by its own opacity, by
    // its parent's, across the window's corner, mirrored between whole pixels, and inside a clip,
    // a mask and a snapshot.
    faint(figureIn(*scene, {100, 100}));
    figureIn(*faint(scene->add<Node>()), {120, 100});
    faint(figureIn(*scene, {0, 0}));
    // Twice as wide it covers about 132 to 148, so the point at 146 is seen only if the scale is
    // kept.
    faint(figureIn(*scene, {140.3f, 100.6f}))->setScale(-2, 1);
    auto* clip = scene->add<ClipNode>(Size{4, 4});
    clip->setPosition(200, 100);
    // The figure would cover 0 to 8 in the clip, which ends at 4: 202 is seen and 205 is not.
    faint(figureIn(*clip, {4, 4}));
    auto* masked = scene->add<MaskNode>(std::make_shared<ColorLayer>(Color{}, Size{4, 4}));
    masked->setPosition(220, 100);
    faint(figureIn(*masked, {4, 4}));
    // Not part of the scene; it is drawn only through the Snapshot.
    Node room;
    room.setSize({16, 16});
    faint(figureIn(room, {4, 12}));
    // The room covers 240 to 256 and 100 to 116, with the figure in its upper left. A picture
    // turned upside down would fill (244, 102) and leave (244, 112) empty.
    scene->add<Snapshot>(room)->setPosition(248, 108);
    // Light adds up instead.
    faint(figureIn(*scene, {300, 100}));
    auto* light = figureIn(*scene, {320, 100});
    // Added light hides nothing, so arm and sleeve both arrive, with red 128 and green 128.
    light->setBlend(Blend::Additive);
    faint(light);

    struct {
        int x, y;
        bool isSeen;
    } cases[] = {{100, 100, true},  {120, 100, true},  {1, 1, true},     {140, 100, true},  {146, 100, true},
                 {202, 102, true},  {205, 102, false}, {222, 102, true}, {225, 102, false}, {244, 112, true},
                 {244, 102, false}, {254, 112, false}, {300, 100, true}};
    // The same points are checked at several window sizes. Ending at 1 gives the following tests
    // the window they count on.
    for (float density : {1.f, 1.5f, 0.5f, 1.f}) {
        SDL_SetWindowSize(SDL_GL_GetCurrentWindow(), static_cast<int>(1080 * density),
                          static_cast<int>(720 * density));
        game->frame(0);
        for (auto [x, y, isSeen] : cases) {
            // Takes the middle of the point and scales it to window pixels: at density 1.5, 100
            // becomes 100.5 * 1.5 = 150.75, hence pixel 150.
            const Color seen = pixelAt(static_cast<int>((static_cast<float>(x) + 0.5f) * density),
                                       static_cast<int>((static_cast<float>(y) + 0.5f) * density));
            EXPECT_EQ(seen.r, 0) << x << ", " << y;
            EXPECT_NEAR(seen.g, isSeen ? 128 : 0, 1) << x << ", " << y;
        }
    }
    EXPECT_NEAR(pixelAt(320, 100).r, 128, 1);
    EXPECT_NEAR(pixelAt(320, 100).g, 128, 1);
}

// One that ends in the frame in which another starts is told of time once.
TEST_F(MotionTest, ANodeMovesAtItsSpeedHoweverOftenItStarts) {
    auto *first = scene->add<Node>(), *second = scene->add<Node>();
    for (int i = 0; i < 3; i++) {
        first->after(0.1, [] {});
        // Restarts the move of a node whose own timer ends in the same frame, which is where time
        // could be counted twice.
        second->after(0.1, [first] {
            first->stopActions();
            first->setPosition(0, 0);
            first->run(moveBy(1, {100, 0}));
        });
        game->stage.advance(0.1);
    }
    game->stage.advance(0.5);
    // Half a second at 100 a second. If the frame that started the last move counted for it too, x
    // would be 60.
    EXPECT_EQ(first->getPosition().x, 50);
}

TEST_F(MotionTest, AnEffectPlaysItsFramesAndMayRemoveItself) {
    auto* spark = scene->add<FrameAnimation>("common/spark");
    spark->setPosition(300, 300);
    EXPECT_EQ(colorAt(300, 300), '-');
    std::string told;
    spark->onEvent = [&](auto& event) { told += event + std::to_string(spark->getFrame()) + " "; };
    spark->onEnd = [&] { told += "end "; };
    spark->play("spark");
    // play shows the first frame at once, without any time passing.
    EXPECT_EQ(colorAt(300, 300), 'r');
    game->stage.advance(0.15);
    EXPECT_EQ(colorAt(300, 300), 'g');
    // 0.35 s in all, past the end at 0.3.
    game->stage.advance(0.2);
    EXPECT_EQ(told, "flash1 end ");
    EXPECT_FALSE(spark->isPlaying());
    // Shows a frame without playing; its event isn't told, as the next check of told confirms.
    spark->stopAt(1);
    EXPECT_EQ(colorAt(300, 300), 'g');

    spark->play("spark", true);
    // Frame 1 comes at 0.1 and again at 0.4, so there are two flashes. A loop never tells its end.
    game->stage.advance(0.45);
    EXPECT_EQ(told, "flash1 end flash1 flash1 ");
    EXPECT_TRUE(spark->isPlaying());

    // playOnce takes the node out of the scene before it calls onEnd. It still lives during the
    // call, but the pointer must not be used after it.
    spark->onEnd = [&] { told = spark->getParent() ? "stays" : "gone"; };
    spark->playOnce("spark");
    game->stage.advance(1);
    EXPECT_TRUE(scene->getChildren().empty());
    EXPECT_EQ(told, "gone");
}

TEST_F(MotionTest, WhatASheetHasCutOffStaysEmpty) {
    auto* figure = scene->add<Skeleton>("figure");
    figure->setPosition(200, 100);
    figure->setSkin("torn");
    // The whole picture would cover 226 to 234 around the hand. Its left half was cut off, so red
    // begins at 230.
    EXPECT_EQ(colorAt(228, 200), '-');
    EXPECT_EQ(colorAt(232, 200), 'r');
    // An effect's pictures may be drawn at half their size.
    auto* spark = scene->add<FrameAnimation>("common/spark");
    spark->setPosition(300, 300);
    spark->play("fade", true);
    // Drawn double, the picture spans 292 to 308 both ways. The missing left half leaves red from
    // 300 to 308.
    EXPECT_EQ(colorAt(298, 300), '-');
    EXPECT_EQ(colorAt(302, 293), 'r');
    EXPECT_EQ(colorAt(307, 306), 'r');
    EXPECT_EQ(colorAt(309, 300), '-');
}

TEST_F(MotionTest, EffectsAreNamedByTheirFolderAndPlayAtOnce) {
    // An empty name is answered with no effect instead of a fault.
    EXPECT_EQ(EffectMgr::getEffect(""), nullptr);
    EffectMgr::addArmatureFileInfo("spark");
    EffectMgr::removeArmatureFileInfo("spark");
    // Both are playing when they are handed over. The first is found in the common folder by its
    // name alone and ends after 0.3 s; the second repeats.
    auto once = EffectMgr::getEffect("spark"), always = EffectMgr::getFightEffect("common/", "spark", true);
    scene->addChild(once);
    scene->addChild(always);
    game->stage.advance(1);
    EXPECT_FALSE(once->isPlaying());
    EXPECT_TRUE(always->isPlaying());
}

TEST_F(MotionTest, AButtonRestsAfterAPress) {
    auto* button = scene->add<Widget>();
    button->setTouchEnabled(true);
    interaction::cooldown(button);
    // The usual rest is longer than 0.15 s and over by 0.25 s. Had the second call counted, the
    // button would stay off for 5 s.
    game->stage.advance(0.15);
    // It rests already, so this changes nothing.
    interaction::cooldown(button, 5);
    EXPECT_FALSE(button->isTouchEnabled());
    game->stage.advance(0.1);
    EXPECT_TRUE(button->isTouchEnabled());

    interaction::cooldown(button);
    // The end of the rest is itself an action of the button, so whoever stops its actions in that
    // time leaves it switched off.
    button->stopActions();
    game->stage.advance(1);
    EXPECT_FALSE(button->isTouchEnabled());
    interaction::cooldown(nullptr);
}

TEST_F(MotionTest, WhatIsMissingShowsNothingAndHoldsNobodyUp) {
    // Empties the log, so that the lines counted below come from this test alone.
    takeLog();
    auto* nobody = scene->add<Skeleton>("nobody");
    nobody->setSkin("winter");
    nobody->play("idle", true);
    EXPECT_EQ(nobody->getBonePosition("hand"), Vec2{});
    scene->add<Skeleton>("nobody");
    auto* nothing = scene->add<FrameAnimation>("common/nothing");
    bool ended = false;
    nothing->onEnd = [&] { ended = true; };
    nothing->play("nothing");
    // With no frames to show, the effect ends in the next frame, so whoever waits for onEnd can go
    // on.
    game->frame(0.1);
    EXPECT_TRUE(ended);
    std::string log = takeLog();
    // One line for each missing thing: the second "nobody" and the calls on the first add none.
    EXPECT_EQ(std::count(log.begin(), log.end(), '\n'), 2) << log;
    expectFault("nobody0.json");
    expectFault("nothing0.json");
}

// A second of silence under the name of another format.
static std::string silence() {
    // The header holds zero bytes, so its length has to be given. It also names the size of the
    // data, 0x3e00, which must match what is appended.
    std::string wav(
        "RIFF\x24\x3e\0\0WAVEfmt \x10\0\0\0\1\0\1\0\x40\x1f\0\0\x80\x3e\0\0\2\0\x10\0data\0\x3e\0\0", 44);
    return wav + std::string(0x3e00, '\0');
}

TEST_F(MotionTest, SoundsObeyTheirSwitches) {
    Audio& audio = *game->audio;
    for (const char* name : {"click", "town", "battle"})
        writeFile(folder + "res/sound/" + name + ".mp3", silence());

    // The short name means the same file as the full one: unloading the full path below stops this
    // sound.
    Audio::Sound rain = audio.playSound("sound/click", true);
    EXPECT_TRUE(audio.isSoundPlaying(rain));
    // Keeps new sounds from starting, which then return 0, but lets those that play go on.
    audio.switchSound(false);
    EXPECT_EQ(audio.playSound("res/sound/click.mp3"), 0u);
    EXPECT_TRUE(audio.isSoundPlaying(rain));
    audio.unload("res/sound/click.mp3");
    EXPECT_FALSE(audio.isSoundPlaying(rain));

    audio.playMusic("res/sound/none.mp3");
    EXPECT_FALSE(audio.isMusicPlaying());
    audio.playMusic("res/sound/town.mp3");
    EXPECT_TRUE(audio.isMusicPlaying());
    // Asking for the piece that plays neither restarts nor fades it.
    audio.changeMusic("res/sound/town.mp3");
    game->frame(0.4);
    // -1 only asks for the volume and doesn't set it.
    EXPECT_EQ(Mix_VolumeMusic(-1), MIX_MAX_VOLUME) << "it goes on";
    audio.changeMusic("res/sound/battle.mp3");
    game->frame(0.3);
    EXPECT_LT(Mix_VolumeMusic(-1), MIX_MAX_VOLUME);
    // Calls off the change to "battle", and the volume climbs back.
    audio.changeMusic("res/sound/town.mp3");
    for (int i = 0; i < 4; ++i) game->frame(0.2);
    EXPECT_EQ(Mix_VolumeMusic(-1), MIX_MAX_VOLUME) << "asked for again while it fades out";
    EXPECT_EQ(audio.getMusic(), folder + "res/sound/town.mp3");
    audio.changeMusic("res/sound/battle.mp3");
    // Turned off while the old piece fades out, so the next never starts.
    audio.switchMusic(false);
    game->frame(0.4);
    EXPECT_TRUE(audio.isMusicPlaying());
    game->frame(0.2);
    game->frame(0.2);
    EXPECT_FALSE(audio.isMusicPlaying());

    // They stay as they are when the game is started again.
    audio.switchSound(true);
    // A second Audio on the same settings file reads back what the first one stored.
    const Audio next(game->files, folder + "sound.json");
    EXPECT_TRUE(next.isSoundOn());
    EXPECT_FALSE(next.isMusicOn());
    expectFault("sound missing: res/sound/none.mp3");
}
