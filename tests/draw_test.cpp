/*
 * Builds small scenes in an invisible window, draws them with the real engine and compares single
 * pixels, sizes and memory counts with values worked out by hand. The fixture owns one engine and
 * one scene for a test and a folder in the temporary directory, which is the engine's first
 * resource folder, so pictures, sheets and shaders written there are found by name. The usual path
 * is to write files, add nodes, call frame, then read pixels; changes to nodes show in pixels only
 * after the next frame. Rows count from the bottom, as in OpenGL. Typesetting is checked mostly by
 * measuring, without drawing.
 */
#include "engine/base/error.h"
#include "engine/base/log.h"
#include "engine/engine.h"
#include "engine/scene/clip_node.h"
#include "engine/scene/color_layer.h"
#include "engine/scene/label.h"
#include "engine/scene/mask_node.h"
#include "engine/scene/nine_slice.h"
#include "engine/scene/particles.h"
#include "engine/scene/polygon.h"
#include "engine/scene/progress_sprite.h"
#include "engine/scene/rich_text.h"
#include "engine/scene/snapshot.h"
#include "tests/support/faults.h"

#include <SDL_image.h>
#include <SDL_opengles2.h>
#include <fontconfig/fontconfig.h>
#include <gtest/gtest.h>

#include <algorithm>
#include <chrono>
#include <filesystem>
#include <thread>

namespace fs = std::filesystem;

static constexpr Color RED{255, 0, 0, 255}, GREEN{0, 255, 0, 255}, BLACK{0, 0, 0, 255};

// Draws into memory and reads pixels back. The screen is the design's, so a unit is a pixel.
class DrawTest : public testing::Test {
protected:
    DrawTest() {
        // Must be set before the engine is made, since SDL looks at the variable when audio
        // starts. With the dummy driver no sound device is needed.
        setenv("SDL_AUDIODRIVER", "dummy", 1);
        // What an earlier test or a broken-off run left behind would otherwise be found as a
        // resource.
        fs::remove_all(folder);
        fs::create_directories(folder + "res");
        StartOptions options;
        // Earlier folders win, so a file that a test writes hides one of the same name in the
        // source tree.
        options.resources = {folder, SOURCE_FOLDER};
        options.writable = folder;
        options.visible = false;
        muteLog(true);
        client = std::make_unique<Engine>(options);
        scene = std::make_shared<Scene>();
        client->stage.replace(scene);
    }
    ~DrawTest() override { muteLog(false); }

    // Reads from the framebuffer that is bound, so it must follow a frame on the same thread.
    // OpenGL writes four bytes straight into the Color, which therefore has to be laid out as r,
    // g, b, a without gaps.
    Color pixel(int x, int y) {
        Color color;
        glReadPixels(x, y, 1, 1, GL_RGBA, GL_UNSIGNED_BYTE, &color);
        return color;
    }
    // A picture file of plain colour.
    void writePicture(const std::string& name, int width, int height, Color color) {
        SDL_Surface* surface = SDL_CreateRGBSurfaceWithFormat(0, width, height, 32, SDL_PIXELFORMAT_RGBA32);
        SDL_FillRect(surface, nullptr, SDL_MapRGBA(surface->format, color.r, color.g, color.b, color.a));
        IMG_SavePNG(surface, (folder + name).c_str());
        SDL_FreeSurface(surface);
    }
    // The layer's position is its lower left corner, so the area {40, 40, 10, 10} covers the
    // pixels 40 to 49 in both directions.
    std::shared_ptr<Node> box(Color color, Rect area) {
        auto layer = std::make_shared<ColorLayer>(color, Size{area.width, area.height});
        layer->setPosition(area.x, area.y);
        return layer;
    }

    // The empty last part leaves a separator at the end, so names can be appended directly: folder
    // + "res" lies inside it.
    const std::string folder = fs::temp_directory_path() / "draw" / "";
    // Declared after the folder and before the scene: members go in reverse order, so the
    // fixture's hold on the scene ends while the engine still lives.
    std::unique_ptr<Engine> client;
    std::shared_ptr<Scene> scene;
};

// Red is drawn over the whole of 100 x 100; what cuts it away differs.
TEST_F(DrawTest, ClipsAndMasksNest) {
    auto* clip = scene->add<ClipNode>(Size{60, 100});
    auto* mask = clip->add<MaskNode>(box({255, 255, 255, 128}, {0, 0, 100, 60}));
    // The mask's alpha is 128 of 255, about 0.5. It passes at 0.4 here and fails at 0.6 further
    // down.
    mask->setThreshold(0.4f);
    auto* hole = mask->add<MaskNode>(box({255, 255, 255, 10}, {0, 0, 30, 30}));
    // Inverted, the mask's square is what is cut away: red disappears from 0 to 30 in both
    // directions and stays elsewhere within the outer mask and the clip.
    hole->setInverted(true);
    hole->addChild(box(RED, {0, 0, 100, 100}));
    auto* tilted = scene->add<ClipNode>(Size{40, 40});
    tilted->setPosition(200, 0);
    // The square now stands on its corner, reaching from about 172 to 228 across and up to about
    // 57. The points (180, 5) and (220, 5) lie within that bounding box but outside the square, so
    // clipping to an upright rectangle would show them green.
    tilted->setRotation(-45);
    tilted->addChild(box(GREEN, {-100, -100, 300, 300}));
    // Added last and outside both clips, this box shows whether clipping and masking were undone
    // after their nodes were drawn.
    scene->addChild(box(GREEN, {300, 0, 10, 10}));

    struct {
        int x, y;
        Color shown;
    } cases[] = {
        {45, 45, RED},    {45, 15, RED},   {15, 45, RED},   {15, 15, BLACK}, // the hole
        {80, 20, BLACK},                                                     // outside the clip
        {45, 80, BLACK},                                                     // outside the mask
        {200, 28, GREEN}, {180, 5, BLACK}, {220, 5, BLACK},                  // a tilted clip
        {305, 5, GREEN},                                                     // nothing is left behind
    };
    auto check = [&] {
        client->frame(0);
        for (auto& [x, y, shown] : cases) EXPECT_EQ(pixel(x, y), shown) << x << ", " << y;
    };
    // Drawn twice because clip or mask state left over from the first frame would only spoil the
    // second.
    check();
    check();

    // Visibility of a point must agree with the pixels: the same three places are asked that the
    // table expects to be red, in the hole and outside the clip.
    EXPECT_TRUE(hole->getChildren().back()->isPointVisible({45, 45}));
    EXPECT_FALSE(hole->getChildren().back()->isPointVisible({15, 15}));
    EXPECT_FALSE(hole->getChildren().back()->isPointVisible({80, 20}));

    // A mask that isn't opaque enough lets nothing through, and the hole is drawn anew.
    mask->setThreshold(0.6f);
    client->frame(0);
    EXPECT_EQ(pixel(45, 45), BLACK);
    mask->setThreshold(0);
    // The hole moves from the corner to 40 to 50, so the two points swap: (45, 45) is cut away now
    // and (15, 15) is red.
    hole->setMask(box(RED, {40, 40, 10, 10}));
    client->frame(0);
    EXPECT_EQ(pixel(45, 45), BLACK);
    EXPECT_EQ(pixel(15, 15), RED);
}

// What is drawn by way of a target looks as if it had been drawn at once, see-through parts too.
TEST_F(DrawTest, TargetsKeepTheirTransparency) {
    Node inner;
    inner.setSize({20, 20});
    inner.addChild(box({255, 255, 255, 128}, {0, 0, 20, 10}));
    Node outer;
    outer.setSize({20, 20});
    // A target within a target, so the half-transparent white passes through two of them before it
    // reaches the screen. A snapshot is placed by its centre: at (10, 10) its 20 x 20 cover 0 to
    // 20.
    outer.add<Snapshot>(inner)->setPosition(10, 10);

    scene->addChild(box({0, 0, 200, 255}, {0, 0, 200, 100}));
    scene->add<Snapshot>(outer)->setPosition(10, 10);
    // The yardstick: the same white laid directly on the same blue. Red comes to about 128; if
    // alpha were multiplied in once more on the way through a target, it would fall to about 64.
    scene->addChild(box({255, 255, 255, 128}, {100, 0, 20, 10}));
    client->frame(0);
    Color direct = pixel(110, 5), byTarget = pixel(10, 5);
    // One step of difference is allowed for rounding in the targets' 8-bit channels.
    EXPECT_NEAR(direct.r, byTarget.r, 1);
    EXPECT_NEAR(direct.b, byTarget.b, 1);
    // The upper half of the inner node is empty, and there the blue must come through unchanged.
    EXPECT_EQ(pixel(10, 15), (Color{0, 0, 200, 255}));

    // A shape cut out of another: only where the first was opaque.
    Node composed;
    composed.setSize({20, 20});
    composed.addChild(box(GREEN, {0, 0, 10, 20}));
    auto cut = std::make_shared<ColorLayer>(RED, Size{20, 10});
    // Within draws only where the target already holds something. The green covers the left half
    // and the red the lower half, so red is left only in the lower left quarter, at 40 to 50
    // across and 0 to 10 up.
    cut->setBlend(Blend::Within);
    composed.addChild(cut);
    scene->add<Snapshot>(composed)->setPosition(50, 10);
    client->frame(0);
    EXPECT_EQ(pixel(45, 5), RED);
    EXPECT_EQ(pixel(45, 15), GREEN);
    EXPECT_EQ(pixel(55, 5), (Color{0, 0, 200, 255}));
}

// A sheet may leave out the empty rims of its pictures, and others lie there instead.
TEST_F(DrawTest, ACutPictureShowsAsIfItWereWhole) {
    SDL_Surface* picture = SDL_CreateRGBSurfaceWithFormat(0, 64, 32, 32, SDL_PIXELFORMAT_RGBA32);
    const auto fill = [&](SDL_Rect area, Color color) {
        SDL_FillRect(picture, &area, SDL_MapRGBA(picture->format, color.r, color.g, color.b, color.a));
    };
    // The neighbour that surrounds the cut picture. Any green on screen would mean that texture
    // coordinates reached outside the picture's own rectangle.
    fill({0, 0, 32, 32}, GREEN);
    // Clears one pixel more on each side than the rectangle [9, 9, 12, 10] takes in, so smoothing
    // at its edge doesn't mix in the green.
    fill({8, 8, 14, 12}, {0, 0, 0, 0});
    fill({10, 10, 10, 8}, RED);
    // The whole picture begins at (36, 4) and has its red at (6, 3) inside. In the cut one the red
    // begins one pixel inside the rectangle, and the rims of 5 and 2 bring it to the same (6, 3).
    fill({36 + 6, 4 + 3, 10, 8}, RED);
    IMG_SavePNG(picture, (folder + "res/sheet.png").c_str());
    SDL_FreeSurface(picture);
    // The cut gives the rims left out at the left, top, right and bottom. With them the size is
    // that of the whole picture: 5 + 12 + 3 = 20 across and 2 + 10 + 8 = 20 down.
    writeFile(folder + "res/sheet.json", R"({"frames": {
        "cut.png": {"rect": [9, 9, 12, 10], "cut": [5, 2, 3, 8], "slice": [8, 6, 8, 6]},
        "whole.png": {"rect": [36, 4, 20, 20], "slice": [8, 6, 8, 6]}}})");
    client->pictures.loadSheet("sheet");

    // Shows one picture in the various ways the engine can draw it, side by side, and returns the
    // pixels. Calling it for both names gives two images that must match; the old children are
    // removed so that the second holds nothing of the first.
    const auto draw = [&](const char* name) {
        scene->removeChildren();
        scene->add<Sprite>(name)->setPosition(20, 20);
        auto* flipped = scene->add<Sprite>(name);
        flipped->setPosition(60, 30);
        flipped->setScale(2);
        // Flipping has to swap the rims too: the red isn't in the middle, so a forgotten rim would
        // shift it.
        flipped->setFlipped(true, true);
        auto* stretched = scene->add<NineSlice>();
        stretched->setFrame(client->pictures.get(name));
        stretched->setSize({50, 40});
        stretched->setPosition(120, 30);
        using Fill = ProgressSprite::Fill;
        float x = 170;
        for (Fill fill : {Fill::FromRight, Fill::FromBottom, Fill::Clockwise}) {
            auto* part = scene->add<ProgressSprite>(name, fill);
            part->setPosition(x += 30, 20);
            part->setPercent(60);
        }
        auto* petal = scene->add<Particles>(
            EmitterSettings{.total = 1, .life{100, 0}, .startSize{40, 0}, .rate = 100}, name);
        petal->setPosition(320, 30);
        auto* words = scene->add<RichText>(TextStyle{.size = 20});
        words->addPicture(name, {}, 30);
        words->setPosition(285, 30);
        client->frame(0.1);
        std::vector<uint8_t> pixels(360 * 60 * 4);
        glReadPixels(0, 0, 360, 60, GL_RGBA, GL_UNSIGNED_BYTE, pixels.data());
        return pixels;
    };
    const auto whole = draw("#whole.png"), cut = draw("#cut.png");
    int different = 0;
    // The bytes become ints before they are subtracted, so the difference may be negative. Two
    // steps are allowed for rounding.
    for (size_t i = 0; i < whole.size(); i++) different += std::abs(whole[i] - cut[i]) > 2;
    EXPECT_EQ(different, 0);
    // Two empty images would be equal as well. The opaque screen has 255 as alpha in all its 360 x
    // 60 pixels, so more than 1000 further values of 255 must come from red that was really drawn.
    EXPECT_GT(std::count(cut.begin(), cut.end(), 255), 360 * 60 + 1000);
}

TEST_F(DrawTest, AFlashBrightensWhatLiesBelow) {
    scene->addChild(box({100, 40, 0, 255}, {0, 0, 20, 20}));
    auto* flash = scene->add<ColorLayer>(Color{255, 255, 255, 255}, Size{10, 20});
    // Brighten adds to what lies below its own product with the layer: 100 + 100 * 255 / 255 =
    // 200. Where the ground is black it stays black, as the blue channel shows.
    flash->setBlend(Blend::Brighten);
    client->frame(0);
    EXPECT_EQ(pixel(5, 5), (Color{200, 80, 0, 255}));
    EXPECT_EQ(pixel(15, 5), (Color{100, 40, 0, 255}));
    // 102 of 255 is 0.4, so only that share is added: 100 + 0.4 * 100 = 140.
    flash->setOpacity(102);
    client->frame(0);
    EXPECT_NEAR(pixel(5, 5).r, 140, 1);

    // The other one darkens while it is faint.
    auto* gold = scene->add<ColorLayer>(Color{115, 85, 0, 255}, Size{10, 20});
    gold->setPosition(10, 0);
    // The ground is multiplied by the layer's colour, weighted by its opacity, plus the opacity
    // itself. Full: 100 * (115 / 255 + 1) = 145. At 50: 100 * 50 / 255 = 20 and 115 / 255 of that,
    // 9, make about 28, darker than the 100 below.
    gold->setBlend(Blend::Multiply);
    client->frame(0);
    EXPECT_NEAR(pixel(15, 5).r, 145, 1);
    gold->setOpacity(50);
    client->frame(0);
    EXPECT_NEAR(pixel(15, 5).r, 28, 1);
}

// The player makes the window half as wide: what is visible stays, smaller, with borders above and below.
TEST_F(DrawTest, APictureKeepsItsShapeInAnyWindow) {
    scene->addChild(box(RED, {0, 0, 1080, 720}));
    auto* clip = scene->add<ClipNode>(Size{540, 720});
    clip->addChild(box(GREEN, {0, 0, 1080, 720}));
    Vec2 touched;
    scene->listenToTouches({.began = [&](const Touch& touch) { return touched = touch.point, true; }});
    // The design of 1080 x 720 is now shown at half size, 540 x 360, in the middle of a height of
    // 720. That leaves 180 rows each below and above, and the edge between green and red falls at
    // 270.
    SDL_SetWindowSize(SDL_GL_GetCurrentWindow(), 540, 720);
    // SDL counts y from the top. Row 270 is 90 below the picture's upper edge, which is 180 units
    // at half size, so the touch is at 720 - 180 = 540 and 405 / 0.5 = 810.
    SDL_Event press{.button = {.type = SDL_MOUSEBUTTONDOWN, .button = SDL_BUTTON_LEFT, .x = 405, .y = 270}};
    SDL_PushEvent(&press);
    client->frame(0.1);

    EXPECT_EQ(client->stage.getSize(), (Size{1080, 720}));
    EXPECT_EQ(touched, (Vec2{810, 540}));
    // The remaining points lie in pairs on either side of an edge, two pixels away: the lower
    // border at 180, the clip at 270 and the upper border at 540.
    EXPECT_EQ(pixel(100, 178), BLACK);
    EXPECT_EQ(pixel(100, 182), GREEN);
    EXPECT_EQ(pixel(268, 538), GREEN);
    EXPECT_EQ(pixel(272, 538), RED);
    EXPECT_EQ(pixel(272, 542), BLACK);
}

TEST_F(DrawTest, PicturesAreFoundKeptAndMissed) {
    Pictures& pictures = client->pictures;
    writePicture("res/plain.png", 512, 512, RED);
    writePicture("res/sheet.png", 8, 4, GREEN);
    writeFile(folder + "res/sheet.json",
              R"({"frames": {"a/left.png": {"rect": [0, 0, 3, 4], "slice": [1, 1, 1, 1]}}})");

    // The ending may be left out. 512 x 512 pixels of four bytes are exactly one megabyte, which
    // makes the later sums easy.
    EXPECT_EQ(pictures.get("res/plain").size(), (Size{512, 512}));
    EXPECT_DOUBLE_EQ(pictures.megabytes(), 1);
    // Taking the log empties it, so the next check sees only what the lookups after it wrote. A
    // missing picture is told once, not at each of the three attempts.
    takeLog();
    for (int i = 0; i < 3; i++) EXPECT_TRUE(pictures.get("res/none.png").missing);
    EXPECT_EQ(takeLog(), "picture missing: res/none.png\n");
    for (const char* none : {"", "res/icon/"}) EXPECT_FALSE(pictures.get(none).texture) << "there is none";
    EXPECT_EQ(takeLog(), "");
    EXPECT_FALSE(pictures.find("#a/left.png").texture);

    pictures.loadSheet("sheet");
    // Loading is counted: after two loads and one unload the sheet is still there.
    pictures.loadSheet("sheet");
    pictures.unloadSheet("sheet");
    EXPECT_EQ(pictures.get("#a/left.png").rect, (Rect{0, 0, 3, 4}));
    EXPECT_EQ(pictures.get("#a/left.png").borders.top, 1);

    // A purge leaves what is shown, what is held and what a sheet holds.
    Frame shown = pictures.get("res/plain.png");
    pictures.purge();
    // The sheet's picture has 8 x 4 pixels of four bytes, added to the one megabyte of the shown
    // picture.
    EXPECT_DOUBLE_EQ(pictures.megabytes(), 1 + 8 * 4 * 4 / 1048576.0);
    // With the last Frame gone, only the hold keeps the picture through the next purge.
    shown = {};
    pictures.hold("res/plain.png");
    pictures.unloadSheet("sheet");
    EXPECT_FALSE(pictures.hasSheet("sheet"));
    pictures.purge();
    EXPECT_DOUBLE_EQ(pictures.megabytes(), 1);
    pictures.letGo("res/plain.png");
    // Loaded with false the sheet isn't held, so the purge takes it although nobody unloaded it.
    pictures.loadSheet("sheet", false);
    pictures.purge();
    EXPECT_EQ(pictures.megabytes(), 0);
    EXPECT_FALSE(pictures.hasSheet("sheet"));
    expectFault("picture missing: res/none.png");
}

// Whoever puts a picture of his own under a name sees it, also where the name stands on a sheet. Only a newer
// sheet goes before it.
TEST_F(DrawTest, AFileTakesThePlaceOfAPictureOnASheet) {
    for (const char* part : {"old/res/a", "new/res/a"}) fs::create_directories(folder + part);
    const auto addSheet = [&](const std::string& where) {
        writePicture(where + "res/sheet.png", 20, 20, GREEN);
        writeFile(folder + where + "res/sheet.json",
                  R"({"frames": {"a/one.png": {"rect": [0, 0, 10, 20], "slice": [1, 2, 3, 4]}}})");
    };
    // Looks the name up with the given folder before the old one. What was found earlier is
    // forgotten first; otherwise the remembered frame would hide the change of files.
    const auto find = [&](const std::string& newest) {
        client->files.setSearchPaths({folder + newest, folder + "old/"});
        client->pictures.forget();
        return client->pictures.get("#a/one.png");
    };
    addSheet("old/");
    client->files.setSearchPaths({folder + "old/"});
    client->pictures.loadSheet("sheet");
    EXPECT_EQ(find("new/").size(), (Size{10, 20}));

    writePicture("old/res/a/one.png", 30, 40, RED);
    const Frame own = find("new/");
    EXPECT_EQ(own.size(), (Size{30, 40}));
    // The borders grow with the picture that takes the place: 30 instead of 10 across makes 1 into
    // 3, and 40 instead of 20 down makes 4 into 8.
    EXPECT_EQ(own.borders.left, 3);
    EXPECT_EQ(own.borders.bottom, 8);

    // The new folder goes first, so its sheet beats the single file in the old one, and in turn a
    // single file in the new folder beats the sheet.
    addSheet("new/");
    EXPECT_EQ(find("new/").size(), (Size{10, 20}));
    writePicture("new/res/a/one.png", 5, 5, RED);
    EXPECT_EQ(find("new/").size(), (Size{5, 5}));
    // A file that can't be read as a picture doesn't hide the sheet's.
    writeFile(folder + "new/res/a/one.png", "no picture");
    EXPECT_EQ(find("new/").size(), (Size{10, 20}));

    // Nor need any sheet know the name.
    writePicture("new/res/a/two.png", 7, 8, RED);
    EXPECT_EQ(client->pictures.get("#a/two.png").size(), (Size{7, 8}));
}

// Its size is there at once. Its pixels are read meanwhile, and no frame is drawn without them.
TEST_F(DrawTest, APictureIsReadWhileTheGameGoesOn) {
    writePicture("res/plain.png", 40, 20, RED);
    SDL_Surface* plain = IMG_Load((folder + "res/plain.png").c_str());
    IMG_SaveJPG(plain, (folder + "res/plain.jpg").c_str(), 100);
    SDL_FreeSurface(plain);
    float x = 0;
    // Both formats are tried, since their sizes and pixels are read differently.
    for (const char* file : {"res/plain.png", "res/plain.jpg"}) {
        Frame found = client->pictures.find(file);
        EXPECT_EQ(found.size(), (Size{40, 20})) << file;
        Sprite once(found);
        // The snapshot and the sprite itself are both shown in the very next frame, so neither may
        // come out empty because the pixels are still being read.
        auto* copy = scene->add<Snapshot>(once);
        copy->setPosition(x += 50, 100);
        scene->add<Sprite>(found)->setPosition(x, 50);
        client->frame(0);
        // JPEG loses a little, hence nearly full red instead of an exact colour.
        for (int y : {50, 100}) EXPECT_GT(pixel(static_cast<int>(x), y).r, 250) << file << " at " << y;
    }

    writePicture("res/cut.png", 400, 200, RED);
    // A PNG's signature and header take 33 bytes, so 60 still tell the size, but the pixels are
    // broken off. The fault comes up only when they are read.
    fs::resize_file(folder + "res/cut.png", 60);
    Frame cut = client->pictures.find("res/cut.png");
    EXPECT_EQ(cut.size(), (Size{400, 200}));
    client->frame(0);
    expectFault("picture damaged");
}

TEST_F(DrawTest, EveryBackgroundLoadIsAnsweredOnce) {
    writePicture("res/new.png", 4, 4, RED);
    writePicture("res/known.png", 4, 4, RED);
    writeFile(folder + "res/broken.png", "no picture");
    Frame known = client->pictures.get("res/known.png");

    // The callbacks keep references to these, so the list must not grow once the loads are under
    // way.
    struct Load {
        std::string file;
        bool found;
        int answers = 0;
    };
    std::vector<Load> loads = {{"res/new.png", true},
                               {"res/new.png", true},
                               {"res/known.png", true},
                               {"res/broken.png", false},
                               {"res/none.png", false}};
    for (Load& load : loads)
        client->pictures.load(load.file, [&load](TexturePtr texture) {
            load.answers++;
            EXPECT_EQ(texture != nullptr, load.found) << load.file;
            // Thrown on purpose from within an answer; the counts below must still be 1 for the
            // loads asked for after it.
            if (load.file == "res/known.png") throw Error("one answer that fails doesn't stop the others");
        });
    for (Load& load : loads) EXPECT_EQ(load.answers, 0) << "not before the next frame";
    // Loaded at once while it is on its way.
    Frame early = client->pictures.get("res/new.png");
    // Leaves at least 200 milliseconds for reading in the background. It doesn't stop at the first
    // answers, so a second one would be counted too.
    for (int i = 0; i < 100; i++) {
        client->pictures.poll();
        std::this_thread::sleep_for(std::chrono::milliseconds(2));
    }
    for (Load& load : loads) EXPECT_EQ(load.answers, 1) << load.file;
    expectFault("one answer that fails");
}

// The lines of a text as it is set, told by the rows its letters stand in.
TEST_F(DrawTest, TextWraps) {
    TextStyle style;
    style.size = 20;
    // The Chinese characters here are equally wide, so most expected widths are multiples of this
    // one.
    float han = client->typesetter.measure("中", style).width;
    struct {
        const char* text;
        float wrap;
        int lines;
        float longest;
    } cases[] = {
        {"", 0, 1, 0},
        {"中文中文", 0, 1, 4 * han},
        {"中文中文", 2 * han, 2, 2 * han},
        {"中文\n\n中", 0, 3, 2 * han},
        {"中文 中", 2 * han, 2, 2 * han},
        {"中中中word", 4 * han, 2, 3 * han},
        {"中文", 1, 2, han},
        {"中文中。中", 3 * han, 2, 3 * han},
        {"中中，中。中", 2 * han, 4, 2 * han},
        {"中中中“中", 4 * han, 2, 3 * han},
        // Nothing is left alone on the last line, as far as both have room.
        {"中中中中中", 4 * han, 2, 3 * han},
        {"中中中中中中。\n中", 5 * han, 3, 4 * han},
        {"中中 word 中", 5 * han, 2, client->typesetter.measure("word 中", style).width},
        {"中中中中", 3 * han, 2, 2 * han},
        {"中中中中——", 4 * han, 2, client->typesetter.measure("中中——", style).width},
        {"\xff\xfe", 0, 1, client->typesetter.measure("\xef\xbf\xbd\xef\xbf\xbd", style).width},
    };
    for (auto& [text, wrap, lines, longest] : cases) {
        style.wrapWidth = wrap;
        Typeset set = client->typesetter.set(text, style);
        EXPECT_EQ(set.lines, lines) << text;
        EXPECT_FLOAT_EQ(set.size.width, longest) << text;
        EXPECT_EQ(client->typesetter.measure(text, style), set.size) << text;
    }
    // Whatever arrives from the server can be shown.
    style.wrapWidth = 30;
    std::string anything;
    // The same jumble of bytes in each run, zeros and broken UTF-8 among them. Nothing is
    // compared; the setting only has to come through.
    for (int i = 0; i < 3000; i++) anything += static_cast<char>(i * 7919 >> 3);
    // The last code point there is, one beyond 16 bits, a joiner with a variation selector, an
    // encoded surrogate and a sequence broken off in the middle.
    for (const char* rare : {"\U0010ffff", "\U00020000", "\u200d\ufe0f", "\xed\xa0\x80", "\xf0\x9f"})
        anything += rare;
    client->typesetter.set(anything, style);

    // Lines can be drawn together, and the first stands on top.
    style = {};
    float one = client->typesetter.measure("中", style).height;
    style.lineSpace = -8;
    EXPECT_EQ(client->typesetter.measure("中\n文", style).height, 2 * one - 8);
    Typeset two = client->typesetter.set("中\n文", style);
    EXPECT_GT(two.pieces[0].place.y, two.pieces[1].place.y);

    // Lines break in the same places on a screen of another size.
    const Size here = client->typesetter.measure("18/18 level", style);
    // Measures are in units, not pixels. Were glyph widths rounded to whole pixels of this scale,
    // the size would come out different.
    client->typesetter.setPixelsPerUnit(0.95f);
    EXPECT_EQ(client->typesetter.measure("18/18 level", style), here);
}

// What this machine's fontconfig says, and more.
class OtherFonts {
public:
    explicit OtherFonts(const std::string& rules) {
        writeFile(file, "<fontconfig><include>/etc/fonts/fonts.conf</include>" + rules + "</fontconfig>");
        setenv("FONTCONFIG_FILE", file.c_str(), 1);
        // Fontconfig reads its rules once; without this the new file would have no effect on a
        // library that is already running.
        FcInitReinitialize();
    }
    ~OtherFonts() {
        unsetenv("FONTCONFIG_FILE");
        FcInitReinitialize();
    }

private:
    const std::string file = fs::temp_directory_path() / "draw" / "fonts.conf";
};

TEST_F(DrawTest, TextsTakeTheSamePlaceWhateverFontsThereAre) {
    const std::string text = "等级 18/18\nlevel";
    const TextStyle style{.size = 100};
    const Size here = client->typesetter.measure(text, style);
    {
        // Puts another family before whatever is asked for. The closing brace ends the rule before
        // the next one writes the same file.
        OtherFonts preferred("<match><edit name='family' mode='prepend_first' binding='strong'>"
                             "<string>DejaVu Sans</string></edit></match>");
        // A new typesetter, because the engine's own was made under the earlier rules.
        EXPECT_EQ(Typesetter().measure(text, style), here);
    }
    OtherFonts alone("<selectfont><rejectfont><glob>*/wqy-microhei*</glob></rejectfont></selectfont>");
    // Without that font other glyphs are used and the width may differ, but the line height must
    // not.
    EXPECT_EQ(Typesetter().measure(text, style).height, here.height);
}

TEST_F(DrawTest, RichTextFlowsAroundPictures) {
    writePicture("res/face.png", 40, 60, GREEN);
    auto* text = scene->add<RichText>();
    text->addText("中文", RED);
    Size before = text->getSize();
    // A missing picture is refused and takes no place, so the next one has index 1, which removeAt
    // uses below.
    EXPECT_FALSE(text->addPicture("res/none.png"));
    EXPECT_TRUE(text->addPicture("res/face.png"));
    // The picture stands beside the text, and the line is as high as the taller of the two.
    EXPECT_EQ(text->getSize(), (Size{before.width + 40, 60}));
    client->frame(0);
    EXPECT_EQ(pixel(static_cast<int>(before.width) + 20, 30), GREEN);

    // There is no room left beside the text, so the picture moves to a second line of its own, 60
    // high.
    text->setFixedSize({before.width, 200});
    EXPECT_EQ(text->getTextSize().height, before.height + 60);
    client->frame(0);
    EXPECT_EQ(pixel(20, 200 - static_cast<int>(before.height) - 30), GREEN) << "from the top down";
    text->setFixedSize({});
    text->removeAt(1);
    EXPECT_EQ(text->getSize(), before);
    EXPECT_EQ(text->count(), 1);
}

TEST_F(DrawTest, EffectsAreSharedAndBrokenOnesNamed) {
    writePicture("res/red.png", 10, 10, RED);
    // One Effect for two sprites: the parameter changed below must reach both with the next frame.
    auto bright = std::make_shared<Effect>(Effect{"bright", {{"bValue", {-1}}}});
    for (float x : {5.f, 25.f}) {
        auto* sprite = scene->add<Sprite>("res/red.png");
        sprite->setPosition(x, 5);
        sprite->setEffect(bright);
    }
    auto* gray = scene->add<Sprite>("res/red.png");
    gray->setPosition(45, 5);
    // Gray is taken from the red channel alone, so full red turns into white.
    gray->setEffect(
        std::make_shared<Effect>(Effect{"gray", {{"grayR", {1}}, {"grayG", {0}}, {"grayB", {0}}}}));
    client->frame(0);
    EXPECT_EQ(pixel(5, 5), BLACK);
    EXPECT_EQ(pixel(45, 5), (Color{255, 255, 255, 255}));
    bright->parameters["bValue"] = {1};
    client->frame(0);
    EXPECT_EQ(pixel(5, 5), (Color{255, 255, 255, 255}));
    EXPECT_EQ(pixel(25, 5), (Color{255, 255, 255, 255}));

    fs::create_directories(folder + "res/shader");
    // The mistake is in the third line, and the message has to count in the file's own lines,
    // whatever is put before the source for compiling.
    writeFile(folder + "res/shader/odd.fsh", "// one\nvoid main() {\n  gl_FragColor = nothing;\n}\n");
    std::string told;
    setErrorHandler([&](auto&, const std::string& message, auto&) { told += message; });
    gray->setEffect(std::make_shared<Effect>(Effect{"odd", {}}));
    client->frame(0);
    EXPECT_NE(told.find("res/shader/odd.fsh, line 3"), std::string::npos) << told;
    EXPECT_EQ(pixel(45, 5), RED) << "drawn plainly";
    told.clear();
    // A broken shader is told once, not again with each frame.
    client->frame(0);
    EXPECT_EQ(told, "");
    // The handler refers to a local string and must be gone before that is.
    setErrorHandler(nullptr);
    expectFault("broken shader");
}

TEST_F(DrawTest, ShapesAndFilledPictures) {
    // An arrow whose notch must stay empty.
    auto* arrow = scene->add<Polygon>();
    // The point (50, 30) makes the shape concave. (50, 10) lies below it, between the two tips,
    // where filling it as if it were convex would leave red.
    arrow->fill(std::vector<Vec2>{{0, 0}, {50, 30}, {100, 0}, {50, 100}}, RED);
    writePicture("res/bar.png", 100, 10, GREEN);
    using Fill = ProgressSprite::Fill;
    Fill fills[] = {Fill::FromLeft, Fill::FromRight, Fill::Clockwise, Fill::CounterClockwise};
    for (int i = 0; i < 4; i++) {
        auto* bar = scene->add<ProgressSprite>("res/bar.png", fills[i]);
        // The bars reach from 200 to 300 and stand 20 apart, with their middle at row 5, 25 and so
        // on.
        bar->setPosition(250, static_cast<float>(5 + 20 * i));
        bar->setPercent(30);
    }
    client->frame(0);
    EXPECT_EQ(pixel(50, 60), RED);
    EXPECT_EQ(pixel(50, 10), BLACK);
    EXPECT_TRUE(arrow->covers({50, 60}));
    EXPECT_FALSE(arrow->covers({50, 10}));
    for (int i = 0; i < 4; i++) {
        // 30 percent from one side reaches 30 pixels in. Around the centre it is more than a
        // quarter turn from the top, so the upper quarter on one side is full; that's why the rows
        // looked at lie above the middle.
        bool leftSide = fills[i] == Fill::FromLeft || fills[i] == Fill::CounterClockwise;
        EXPECT_EQ(pixel(210, 7 + 20 * i), leftSide ? GREEN : BLACK) << i;
        EXPECT_EQ(pixel(290, 7 + 20 * i), leftSide ? BLACK : GREEN) << i;
    }
}

TEST_F(DrawTest, ParticlesComeAndGo) {
    EmitterSettings settings;
    // Without a rate the particles are spread over one life: 20 in 2 seconds are 10 a second, so
    // the one second of duration brings about 10.
    settings.total = 20;
    settings.life = {2, 0};
    settings.duration = 1;
    auto* emitter = scene->add<Particles>(settings);
    auto pass = [&](double seconds) {
        for (int i = 0; i < 10; i++) client->frame(seconds / 10);
    };
    pass(1);
    EXPECT_NEAR(emitter->count(), 10, 1);
    // Particles are not driven by actions, so they must go on ageing after this.
    emitter->stopActions();
    // At 2.5 seconds those born in the first half second are gone and the rest still live. The
    // last one is born at 1 and ends at 3, before the final count at 3.5.
    pass(1.5);
    EXPECT_GT(emitter->count(), 0);
    EXPECT_LT(emitter->count(), 10);
    pass(1);
    EXPECT_EQ(emitter->count(), 0);
}
