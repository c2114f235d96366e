/*
 * Drives the engine's widgets the way a player would and checks what they answer. The tests share
 * one Engine with a hidden window, and each gets a fresh scene. Touches go straight to the stage
 * through drag and tap, with pass moving its clock in steps of 1/30 s; SDL events are pushed into
 * its queue and arrive with the next engine().frame. Layouts are written as files into a folder
 * for the tests and loaded from there, or handed over as records. Stage coordinates start at the
 * bottom left, those of SDL at the top left.
 */
#include "engine/base/error.h"
#include "engine/base/log.h"
#include "engine/engine.h"
#include "engine/widgets/bar.h"
#include "engine/widgets/button.h"
#include "engine/widgets/check_box.h"
#include "engine/widgets/input.h"
#include "engine/widgets/layout.h"
#include "engine/widgets/list_view.h"
#include "game/stage/layout_owner.h"
#include "tests/support/faults.h"

#include <SDL.h>
#include <gtest/gtest.h>

#include <filesystem>

// A stage with an empty scene, and a finger on it.
class Widgets : public testing::Test {
protected:
    // Starting an engine opens a window, so the suite does it once. The first resource folder is
    // the tests' own, into which load and the tests write their layouts.
    static void SetUpTestSuite() {
        folder = std::filesystem::temp_directory_path() / "widgets" / "";
        std::filesystem::create_directories(folder + "res/ui");
        muteLog(true);
        // What a player has set for the game that he sees.
        setenv("SDL_VIDEODRIVER", "nowhere", 1);
        own = std::make_unique<Engine>(StartOptions{.resources = {folder, SOURCE_FOLDER},
                                                    .writable = folder,
                                                    .window = {1080, 720},
                                                    .visible = false});
    }
    static void TearDownTestSuite() {
        own.reset();
        std::filesystem::remove_all(folder);
    }
    void SetUp() override {
        auto next = std::make_shared<Scene>();
        scene = next.get();
        engine().stage.replace(next);
        takeLog();
    }
    // Lets the engine take what is still in SDL's queue, so the next test doesn't get it.
    void TearDown() override { engine().frame(1.0 / 30); }

    // The finger goes down at the first point and is then moved to each, the first included, with
    // a step of 1/30 s after each move. Four points therefore make four moves. Without lift it
    // stays down, and the test has to call touchEnded.
    void drag(std::initializer_list<Vec2> way, bool lift = true) {
        engine().stage.touchBegan(*way.begin());
        for (Vec2 point : way) {
            engine().stage.touchMoved(point);
            pass(1.0 / 30);
        }
        if (lift) engine().stage.touchEnded(*std::prev(way.end()));
    }
    void tap(Vec2 point) { drag({point}); }
    static void pass(double seconds) {
        // Rounds up to whole steps: 0.05 s takes two.
        for (; seconds > 0; seconds -= 1.0 / 30) engine().stage.advance(1.0 / 30);
    }
    // Writes a layout's file and loads it.
    Layout* load(const std::string& text) {
        writeFile(folder + "res/ui/test.json", text);
        // The file keeps its name from call to call, so without this the layout read before would
        // be used again.
        engine().layouts.forget();
        auto* layout = scene->add<Layout>("test");
        layout->setAnchor(0, 0);
        layout->setPosition(0, 0);
        return layout;
    }

    static inline std::string folder;
    static inline std::unique_ptr<Engine> own;
    Scene* scene = nullptr;
};

// A widget of 100 x 50 at (x, y) that writes down what happens to it.
static Widget* recorder(Node& parent, Vec2 at, std::string name, std::string& heard) {
    auto* widget = parent.add<Widget>();
    widget->setAnchor(0, 0);
    widget->setPosition(at);
    widget->setSize({100, 50});
    // Makes a handler that appends the name and what happened. The name is copied, as the handler
    // outlives this call; heard is a reference and has to live as long as the widget may be
    // touched.
    auto hear = [&heard, name](const char* what) {
        return [&heard, name, what] { heard += name + what + " "; };
    };
    widget->setTouchHandlers({hear(" ended"), hear(" began"), {}, hear(" cancelled")});
    return widget;
}

TEST_F(Widgets, AnswerTouchesThatBeginAndEndOnThem) {
    // On the stage below spans x from 100 to 200, above from 150 to 250 and inner, a child of
    // above, from 210 to 310. So 110 meets below alone, 160 both of the first two, and 215 above
    // and inner.
    std::string heard;
    Widget* below = recorder(*scene, {100, 100}, "below", heard);
    Widget* above = recorder(*scene, {150, 100}, "above", heard);
    Widget* inner = recorder(*above, {60, 0}, "inner", heard);

    auto expect = [&](std::initializer_list<Vec2> way, const char* wanted) {
        heard.clear();
        drag(way);
        EXPECT_EQ(heard, wanted);
        // Quick taps would belong together.
        pass(0.5);
    };
    expect({{110, 110}}, "below began below ended ");
    expect({{110, 110}, {110, 300}}, "below began below cancelled ");
    expect({{110, 300}, {110, 110}}, "");
    expect({{160, 110}}, "above began above ended ");
    above->setSwallowTouches(false);
    expect({{160, 110}}, "above began below began above ended below ended ");
    above->setSwallowTouches(true);
    // One that rests keeps its touches all the same.
    above->setTouchEnabled(false);
    expect({{160, 110}}, "");
    above->letTouchesPast();
    expect({{160, 110}}, "below began below ended ");
    // A child hears its touches although its parent is turned off, but not when the parent is
    // hidden.
    expect({{215, 110}}, "inner began inner ended ");
    above->setVisible(false);
    expect({{215, 110}}, "");
    inner->remove();
    below->setTouchHandlers({[&] { heard += "again"; }});
    expect({{110, 110}}, "again");
    // A handler that takes its own widget away.
    below->setTouchHandlers({{}, [&] { below->remove(); }});
    // The widget goes in the middle of the touch; the moves and the end that follow must not raise
    // a complaint in the log.
    drag({{110, 110}, {120, 110}});
    EXPECT_TRUE(takeLog().empty());
}

// What a tap opens, uncovers or changes isn't meant by the taps that follow it at once.
TEST_F(Widgets, QuickTapsAreMeantForWhoeverHeardTheFirst) {
    int pays = 0, opens = 0;
    auto* shop = scene->add<Widget>();
    shop->setSize({100, 50});
    shop->setPosition(500, 500);
    Widget* question = nullptr;
    shop->setTouchHandlers({[&] {
        opens++;
        question = scene->add<Widget>();
        question->setSize({400, 400});
        question->setPosition(500, 500);
        question->setTouchHandlers({[&] { pays++; }});
    }});
    auto tapFor = [&](double seconds, double pause) {
        for (double passed = 0; passed < seconds; passed += pause) tap({505, 505}), pass(pause);
    };
    // About eight taps in one run. The first opens the question; the others reach neither widget,
    // since no pause lies between them.
    tapFor(1.2, 0.15);
    EXPECT_EQ(opens, 1);
    EXPECT_EQ(pays, 0);
    // Half a second without a tap ends the run, so the question's taps count from now on: 0.6 s at
    // 0.15 s make 4.
    pass(0.5);
    // The same widget hears each of them, as long as it means the same.
    tapFor(0.6, 0.15);
    EXPECT_EQ(pays, 4);
    // Who taps three or four times a second means each of them, also where each is answered; a double tap is
    // one.
    question->setTouchHandlers({[&] {
        pays++;
        question->setTouchEnabled(false);
        question->after(0.05, [=] { question->setTouchEnabled(true); });
    }});
    pass(0.5);
    tapFor(0.9, 0.3);
    tapFor(0.9, 0.25);
    EXPECT_GE(pays, 10);
    pass(0.5);
    pays = 0;
    tapFor(0.3, 0.15);
    EXPECT_EQ(pays, 1);
    // Who taps faster pauses first, unless each of his taps means one more.
    tapFor(1, 0.15);
    EXPECT_EQ(pays, 1);
    pass(0.5);
    question->countEachTap();
    tapFor(1, 0.15);
    EXPECT_GE(pays, 3);
}

// However long somebody hurries a button that rests: it is his next tap after a pause that counts.
TEST_F(Widgets, AButtonThatWokeUnderTheFingerWaitsForAPause) {
    // After the first payment the button rests for 1 s and wakes while the taps go on. Neither
    // those 0.1 s apart nor those 0.2 s apart count, as no pause comes; 0.3 s is enough of one.
    int pays = 0;
    auto* button = scene->add<Widget>();
    button->setSize({100, 50});
    button->setTouchHandlers({[&] {
        pays++;
        button->setTouchEnabled(false);
        button->after(1, [=] { button->setTouchEnabled(true); });
    }});
    auto tapFor = [&](double seconds, double pause) {
        for (double passed = 0; passed < seconds; passed += pause) tap({5, 5}), pass(pause);
    };
    tapFor(5, 0.1);
    tapFor(5, 0.2);
    EXPECT_EQ(pays, 1);
    pass(0.3);
    tap({5, 5});
    EXPECT_EQ(pays, 2);
}

// Two hands on two buttons, however small.
TEST_F(Widgets, QuickTapsOnNeighboursAreHeard) {
    std::string heard;
    recorder(*scene, {100, 100}, "less", heard);
    Widget* more = recorder(*scene, {200, 100}, "more", heard);
    // A tap lasts one step, so all three fall within about 0.1 s. They count because they meet
    // different widgets that were both there from the start.
    for (Vec2 point : {Vec2{190, 120}, Vec2{210, 120}, Vec2{190, 120}}) tap(point);
    EXPECT_EQ(heard, "less began less ended more began more ended less began less ended ");
    // Where the first has gone, the second isn't meant by the same taps.
    heard.clear();
    tap({210, 120});
    more->remove();
    tap({190, 120});
    EXPECT_EQ(heard, "more began more ended ");
}

TEST_F(Widgets, ScrollWhenDraggedByWhatIsInside) {
    std::string heard;
    auto* outside = scene->add<Node>();
    int followed = 0;
    outside->listenToTouches({[](auto&) { return true; }, [&](auto&) { followed++; }, {}, {}, false});
    auto* scroll = scene->add<ScrollView>();
    scroll->setAnchor(0, 0);
    scroll->setSize({200, 200});
    Widget* inside = recorder(scroll->getContent(), {0, 0}, "inside", heard);

    // Nothing to scroll: a finger that trembles still taps.
    drag({{10, 10}, {10, 40}});
    EXPECT_EQ(heard, "inside began inside ended ");
    heard.clear();

    scroll->setContentSize({200, 1000});
    EXPECT_FLOAT_EQ(scroll->getPercent().y, 0);
    // The start of the content is its upper end: 1000 - 200 = 800 is the lowest part in view at 0
    // percent.
    inside->setPosition(0, 800);
    outside->setOrder(1);
    followed = 0;
    drag({{10, 10}, {10, 40}, {10, 70}, {10, 100}});
    EXPECT_EQ(heard, "inside began inside cancelled ");
    EXPECT_EQ(followed, 4);
    float thrownAt = scroll->getPercent().y;
    EXPECT_GT(thrownAt, 0);
    pass(0.2);
    EXPECT_GT(scroll->getPercent().y, thrownAt);

    // A tap on what flies by only stops it.
    heard.clear();
    // Moves the widget to where the view looks at present, so both taps fall on it. The first
    // stops the content, the second is heard.
    inside->setPosition(0, -scroll->getContent().getPosition().y);
    inside->setSize({200, 200});
    tap({10, 100});
    tap({10, 100});
    EXPECT_EQ(heard, "inside began inside ended ");

    // What has been scrolled out of sight answers nothing.
    heard.clear();
    scroll->scrollTo(50);
    tap({10, 250});
    EXPECT_EQ(heard, "");

    // Pulled beyond the end it springs back; without bounce it never gets there.
    scroll->scrollTo(100, 0.3);
    pass(0.5);
    EXPECT_FLOAT_EQ(scroll->getPercent().y, 100);
    // 100 percent is the lower end, with the content at y 0. The finger stays down, so that the
    // pull beyond the end can be read before the content springs back.
    drag({{10, 20}, {10, 60}, {10, 160}}, false);
    EXPECT_GT(scroll->getContent().getPosition().y, 0);
    engine().stage.touchEnded({10, 160});
    pass(2);
    EXPECT_EQ(scroll->getContent().getPosition().y, 0);
    scroll->setBounce(false);
    drag({{10, 20}, {10, 60}, {10, 160}});
    EXPECT_EQ(scroll->getContent().getPosition().y, 0);
}

TEST_F(Widgets, MapsAreTappedWhileTheyMoveALittle) {
    auto* map = scene->add<ScrollView>(ScrollView::Direction::Horizontal);
    map->setAnchor(0, 0);
    map->setSize({400, 200});
    map->setContentSize({2000, 200});
    // A tap may slip by 52 here. The first drag goes 300 - 248 = 52 and still counts, and the map
    // follows by 52 - 12 = 40. The second goes 53 and is cancelled.
    map->setTapDistance(52);
    std::string heard;
    recorder(map->getContent(), {150, 0}, "point", heard)->setSize({200, 200});

    // The first 12 only begin the movement.
    drag({{300, 10}, {285, 10}, {248, 10}});
    EXPECT_EQ(map->getContent().getPosition().x, -40);
    EXPECT_EQ(heard, "point began point ended ");
    heard.clear();
    pass(0.1);
    drag({{250, 10}, {235, 10}, {197, 10}});
    EXPECT_EQ(heard, "point began point cancelled ");
    pass(4);

    // Half of the view is 200, so the point at 700 needs 200 - 700 = -500. moveContent stops at
    // the end, 400 - 2000 = -1600.
    map->showInMiddle({700, 100}, 0.3);
    pass(0.35);
    EXPECT_EQ(map->getContent().getPosition().x, -500);
    map->moveContent({-9000, 0});
    EXPECT_EQ(map->getContent().getPosition().x, -1600);
    map->remove();
}

TEST_F(Widgets, PagesTurnOneByOneHoweverQuickTheFinger) {
    auto* pages = scene->add<ScrollView>(ScrollView::Direction::Horizontal);
    pages->setAnchor(0, 0);
    pages->setSize({400, 200});
    pages->setContentSize({2000, 200});
    pages->setPaged(true);
    // The second finger comes while the page still turns; a third only holds it for a moment.
    drag({{300, 10}, {190, 10}});
    pass(0.05);
    drag({{300, 10}, {190, 10}});
    pass(0.05);
    tap({300, 10});
    pass(0.5);
    EXPECT_EQ(pages->getContent().getPosition().x, -800);
    // Drags of 110 turned a page, but 90 falls short and the page comes back. Three quick notches
    // of the wheel together turn just one.
    drag({{300, 10}, {210, 10}});
    pass(0.5);
    EXPECT_EQ(pages->getPage(), 2);
    for (int i = 0; i < 3; i++) engine().stage.wheelTurned({10, 10}, {0, -1});
    pass(0.5);
    EXPECT_EQ(pages->getPage(), 3);
}

TEST_F(Widgets, AWheelScrollsWhatLiesUnderTheMouse) {
    auto add = [this](ScrollView::Direction direction, Size content) {
        auto* view = scene->add<ScrollView>(direction);
        view->setAnchor(0, 0);
        view->setSize({400, 400});
        view->setContentSize(content);
        return view;
    };
    auto* list = add(ScrollView::Direction::Vertical, {400, 2000});
    auto turn = [](float up, int times) {
        // The notches come in one go, before the clock moves, so their ways must add up: three
        // more bring the list to 4 times the first. Nine upwards end at the start.
        for (int i = 0; i < times; i++) engine().stage.wheelTurned({50, 50}, {0, up});
        pass(0.3);
        return times;
    };
    turn(-1, 1);
    const float notch = list->getPercent().y;
    EXPECT_GT(notch, 0);
    turn(-1, 3);
    EXPECT_NEAR(list->getPercent().y, notch * 4, 0.01);
    turn(1, 9);
    EXPECT_EQ(list->getPercent().y, 0);

    // What lies above it keeps the wheel; a strip inside turns it sideways.
    auto* window = scene->add<Widget>();
    window->setSize({600, 600});
    window->setTouchEnabled(true);
    turn(-1, 1);
    EXPECT_EQ(list->getPercent().y, 0);
    auto* strip = add(ScrollView::Direction::Horizontal, {2000, 400});
    turn(-1, 1);
    EXPECT_NEAR(strip->getPercent().x, notch, 0.01);
    EXPECT_EQ(list->getPercent().y, 0);
}

// A thumb rolls while it taps. What stands for itself, as a thing's icon does, says how far it may.
TEST_F(Widgets, AFingerThatSlipsInAListStillTaps) {
    auto* list = scene->add<ListView>();
    list->setAnchor(0, 0);
    list->setSize({200, 300});
    std::string heard;
    list->setItems(20, [&](int) {
        auto row = std::make_shared<Widget>();
        row->setSize({200, 150});
        recorder(*row, {0, 0}, "row", heard)->setSize({200, 150});
        auto* icon = row->add<Node>();
        icon->setSize({200, 150});
        // The icon listens by itself, without swallowing, so that its row hears the same touch.
        // slip lets the finger go 92 before the icon gives up.
        icon->listenToTouches({.began = [=](auto& touch) { return icon->containsPoint(touch.point); },
                               .ended = [&](auto&) { heard += "icon "; },
                               .swallow = false,
                               .slip = 92});
        return row;
    });
    struct {
        float way;
        const char* heard;
    } cases[] = {{20, "row began icon row ended "},
                 {60, "row began row cancelled icon "},
                 {95, "row began row cancelled "}};
    // 20 keeps both taps, 60 costs the row its tap but not the icon, and 95 is too far for either.
    for (auto& [way, wanted] : cases) {
        list->scrollTo(0);
        heard.clear();
        drag({{10, 160}, {10, 160 + way / 2}, {10, 160 + way}});
        // Lets the list come to rest; a finger on a moving one would merely stop it.
        pass(3);
        EXPECT_EQ(heard, wanted) << way;
    }
}

TEST_F(Widgets, ListsMakeTheirCellsWhenTheyComeIntoView) {
    auto* list = scene->add<ListView>();
    list->setSize({200, 300});
    list->setSpacing(10);
    std::vector<int> made;
    auto make = [&](int i) {
        made.push_back(i);
        auto cell = std::make_shared<Widget>();
        cell->setSize({200, 50});
        return cell;
    };
    // The maker is called for the cells in view, not for all 200. The height is known
    // nevertheless: 200 cells of 50 and 199 gaps of 10 make 11990.
    list->setItems(200, make);
    EXPECT_LT(made.size(), 10u);
    EXPECT_EQ(list->getContent().getSize().height, 200 * 60 - 10);
    Node* first = list->getItem(0);
    EXPECT_EQ(first->boundingBox().y + 50, list->getContent().getSize().height);

    list->scrollTo(100);
    EXPECT_EQ(made.back(), 199);
    EXPECT_LT(made.size(), 20u);
    EXPECT_EQ(list->getItem(199)->boundingBox().y, 0);

    // New data make the cells in sight anew, where the list is.
    list->scrollTo(50);
    made.clear();
    list->setItems(199, make);
    EXPECT_NEAR(list->getPercent().y, 50, 1);
    EXPECT_LT(made.size(), 10u);
    // made[0] is the first cell, made for its size. With 199 cells there are 11930 - 300 = 11630
    // to scroll; half of that, divided by 60, lies near 97.
    EXPECT_NEAR(made[1], 97, 3) << "the first one tells how large they are";

    // The end is the end, also where the later ones turn out to be larger.
    list->setItems(40, [](int i) {
        auto cell = std::make_shared<Widget>();
        cell->setSize({200, i == 0 ? 25.f : 60.f});
        return cell;
    });
    list->scrollTo(0);
    list->scrollTo(100);
    pass(0.1);
    EXPECT_EQ(list->getPercent().y, 100);
    // Whoever reads from there upwards reads on in peace while those above are made.
    for (int i = 0; i < 50; i++) {
        // Goes back towards the start by 20 each time. A cell and its gap measure 70, so cell k
        // stands (39 - k) * 70 above the last one. At i = 5 cell 38 must be at 70 - 120 = -50,
        // whatever cells were made above it meanwhile.
        list->moveContent(list->getContent().getPosition() - Vec2{0, 20});
        const int inSight = 39 - i / 3;
        const float at = list->getContent().getPosition().y + list->placeOf(inSight).y;
        EXPECT_NEAR(at, (39 - inSight) * 70 - 20 * (i + 1), 0.01) << i;
    }
    list->setItems(2, make);
    EXPECT_EQ(list->getPercent().y, 0);
    list->setItems(200, make);
    first = list->getItem(0);

    // One that goes by itself leaves no gap, and those still to be made keep their numbers.
    list->scrollTo(0);
    first->remove();
    pass(0.1);
    EXPECT_EQ(list->getItemCount(), 199);
    EXPECT_EQ(list->getItem(0)->boundingBox().y + 50, list->getContent().getSize().height);
    // With the first cell gone, place 99 belongs to record 100, and that is the number the maker
    // has to be given.
    list->getItem(99);
    EXPECT_EQ(made.back(), 100);
    list->insertItem(0, make(-1));
    EXPECT_EQ(list->getItemCount(), 200);

    // One that grows moves those behind it.
    const float height = list->getContent().getSize().height;
    list->getItem(0)->setSize({200, 70});
    pass(0.1);
    EXPECT_EQ(list->getContent().getSize().height, height + 20);
    EXPECT_EQ(list->placeOf(1).y, height + 20 - 70 - 10 - 50);

    // Lanes fill row after row.
    list->setLanes(2);
    list->setItems(3, [](int) {
        auto cell = std::make_shared<Widget>();
        cell->setSize({95, 50});
        return cell;
    });
    // The lanes are 95 wide with a gap of 10, so the second begins at 105. The third cell opens
    // the next row at 300 - 50 - 10 - 50 = 190.
    EXPECT_EQ(list->placeOf(1), (Rect{105, 250, 95, 50}));
    EXPECT_EQ(list->placeOf(2), (Rect{0, 190, 95, 50}));
}

// Only the first rows are low. That the others are higher shows when they come into view.
TEST_F(Widgets, WhoReadsAListOfUnevenRowsStaysWhereHeIs) {
    auto* list = scene->add<ListView>();
    list->setSize({200, 300});
    // Rows before low are 30 high, the rest 90, while the list takes the first as the measure for
    // rows it hasn't made yet.
    auto fill = [=](int low) {
        list->setItems(60, [=](int i) {
            auto cell = std::make_shared<Widget>();
            cell->setSize({200, i < low ? 30.f : 90.f});
            return cell;
        });
    };
    // Where a row stands in the view. Heights learned later may change both its place in the
    // content and the content's position; the sum is what the reader sees and has to hold still.
    auto heightOf = [=](int i) { return list->getContent().getPosition().y + list->placeOf(i).y; };
    fill(10);
    const float before = heightOf(0);
    constexpr int NOTCHES = 12;
    for (int i = 0; i < NOTCHES; i++) {
        engine().stage.wheelTurned({10, 10}, {0, -1});
        pass(0.3);
    }
    EXPECT_NEAR(heightOf(0), before + NOTCHES * 110, 0.1) << "each notch goes as far as the first";

    const float read = heightOf(20);
    for (int low : {10, 0}) {
        fill(low);
        pass(0.1);
        // The same rows come back to the same place. When the first row has changed from 30 to 90,
        // a difference of up to 60 is allowed.
        EXPECT_NEAR(heightOf(20), read, low ? 0 : 60) << "the first row may be another now";
    }
}

TEST_F(Widgets, AListOfUnevenRowsGlidesAsFarAsItWasTold) {
    for (float percent : {100.f, 60.f}) {
        auto* list = scene->add<ListView>();
        list->setSize({200, 300});
        list->setItems(60, [](int i) {
            auto cell = std::make_shared<Widget>();
            cell->setSize({200, i == 0 ? 30.f : 90.f});
            return cell;
        });
        // The goal is a percentage, but the height it refers to grows on the way, as rows of 90
        // replace the guess of 30. The list must still arrive exactly there, and be under way
        // after 0.2 s.
        list->scrollTo(percent, 0.3);
        pass(0.2);
        EXPECT_LT(list->getPercent().y, percent);
        pass(0.2);
        EXPECT_NEAR(list->getPercent().y, percent, 0.01);
    }
}

// What the player has left far behind costs nothing, and is there again when he comes back.
TEST_F(Widgets, LongListsLetGoOfCellsThatAreFarAway) {
    auto* list = scene->add<ListView>();
    list->setSize({200, 300});
    std::vector<int> made;
    list->setItems(1000, [&](int i) {
        made.push_back(i);
        auto cell = std::make_shared<Widget>();
        // Each turns out to be a little larger than the first.
        cell->setSize({200, i == 0 ? 50.f : 52.f});
        return cell;
    });
    list->insertItem(1, std::make_shared<Widget>());
    const Weak<Node> first = list->getItem(0), own = list->getItem(1);
    size_t most = 0;
    for (; list->getPercent().y < 100; pass(0.03)) {
        // Steps of 250 in a view of 300, so no cell is passed unseen. Each is made once, 1000 in
        // all, though the list holds fewer than 150 at any time.
        list->moveContent(list->getContent().getPosition() + Vec2{0, 250});
        most = std::max(most, list->getContent().getChildren().size());
    }
    EXPECT_EQ(made.size(), 1000u);
    EXPECT_LT(most, 150u);
    EXPECT_FALSE(first);
    EXPECT_TRUE(own) << "nobody could make it anew";

    const float height = list->getContent().getSize().height;
    // The first cell is 50 high and the other 999 are 52 each; the inserted widget has no height.
    EXPECT_EQ(height, 50 + 999 * 52);
    made.clear();
    // Back at the start the cells that were let go are made again, but the heights learned are
    // kept: neither the content's height nor the number of items changes.
    list->scrollTo(0);
    EXPECT_EQ(made.size(), 8u);
    EXPECT_EQ(list->getItem(0)->boundingBox().y + 50, height);
    EXPECT_EQ(list->getContent().getSize().height, height);
    EXPECT_EQ(list->getItemCount(), 1001);
}

// A mail as a model would keep it.
struct Mail {
    std::string title;
    int awards;
};

namespace {
// A cell that knows by itself how it shows a mail.
struct MailCell : Cell {
    using Cell::Cell;
    // fillList calls this for a record when it is given this type and no filler.
    void show(const Mail& mail) { setText("labelTitle", "* " + mail.title); }
};
} // namespace

TEST_F(Widgets, ListsAreFilledFromRecordsAndTheLayoutOfACell) {
    // The list is 400 - 10 - 10 = 380 wide, and the cell's width of 0 takes that over. The button
    // then spans x 310 to 390 and, in the top cell, y 250 to 290, where the tap at (350, 270)
    // meets it.
    writeFile(folder + "res/ui/window.json", R"({"size": [400, 300], "children": [
        {"name": "list", "left": 10, "right": 10, "top": 0, "bottom": 0, "column": 6,
         "cell": {"size": [0, 60], "children": [
            {"name": "labelTitle", "text": ""}, {"name": "btnOpen", "kind": "button", "size": [80, 40], "right": 0}]}}]})");
    engine().layouts.forget();
    auto* window = scene->add<Cell>("window", Size{400, 300});
    std::string opened;
    auto fill = [&](const Value& mails) -> ListView& {
        return window->fillList("list", mails, [&](Cell& cell, const Value& mail) {
            cell.setText("labelTitle", mail["title"]);
            // The handler runs after the filler has returned, so it keeps a copy of the mail.
            cell.setHandle("btnOpen", [&opened, mail] { opened = mail["title"].text(); });
        });
    };
    auto shown = [&](int i) {
        return window->getWidget<ListView>("list").getItem(i)->find<Text>("labelTitle")->getText();
    };
    Value mails = List{};
    for (int i = 0; i < 100; i++) mails.add(Record{{"title", i}});
    ListView& list = fill(mails);
    EXPECT_EQ(list.getItem(0)->getSize(), (Size{380, 60}));
    tap({350, 270});
    EXPECT_EQ(opened, "0");

    // Newer mails leave the player where he is.
    list.scrollTo(50);
    mails.setItem(50, Record{{"title", "新"}});
    fill(mails);
    EXPECT_EQ(list.getPercent().y, 50);
    EXPECT_EQ(shown(50), "新");

    const std::vector<Mail> structs{{"一", 1}, {"二", 2}};
    // The filler may also take the record's number: the second mail has 2 awards at number 1,
    // which reads 二3.
    window->fillList("list", structs, [](Cell& cell, const Mail& mail, int i) {
        cell.setText("labelTitle", mail.title + std::to_string(mail.awards + i));
    });
    EXPECT_EQ(shown(1), "二3");
    window->fillList<MailCell>("list", structs);
    EXPECT_EQ(shown(1), "* 二");
    window->fillList("list", structs, [](const Mail& mail) { return std::make_shared<Text>(mail.title); });
    EXPECT_EQ(dynamic_cast<Text*>(list.getItem(0))->getText(), "一");
}

TEST_F(Widgets, ListsCloseUpWhenARecordLeavesOrMoves) {
    const Value list =
        Record{{"name", "list"}, {"size", List{200, 150}}, {"cell", Record{{"size", List{200, 50}}}}};
    auto* window = scene->add<Cell>(Record{{"children", List{list}}}, Size{200, 150});
    std::vector<std::string> tasks{"a", "b", "c"};
    std::string tapped;
    auto show = [&] {
        // The last argument gives the key of a record, here the task itself. By it the list knows
        // a row again after the next fill and can let it glide to its new place or fade.
        window->fillList(
            "list", tasks,
            [&](Cell& cell, const std::string& task) {
                cell.setName(task);
                cell.setHandle([&tapped, task] { tapped += task; });
            },
            std::identity());
    };
    auto heightOf = [&](const char* task) {
        return window->find(task)->getPosition().y +
               window->getWidget<ListView>("list").getContent().getPosition().y;
    };
    show();
    EXPECT_EQ(heightOf("a"), 100);

    tasks = {"b", "c", "a"};
    show();
    // Right after the fill b still stands where it was. It glides from 50 to 100 and is about
    // halfway, near 75, after 0.13 s.
    EXPECT_EQ(heightOf("b"), 50);
    pass(0.13);
    EXPECT_NEAR(heightOf("b"), 75, 10);
    pass(0.3);
    EXPECT_EQ(heightOf("b"), 100);
    EXPECT_EQ(heightOf("a"), 0);

    // What fades can't be tapped any more, nor what takes its place until it stands there.
    tasks = {"c"};
    show();
    EXPECT_TRUE(window->find("b"));
    tap({10, 120});
    EXPECT_EQ(tapped, "");
    pass(0.1);
    tap({10, 120});
    EXPECT_EQ(tapped, "");
    pass(0.5);
    EXPECT_FALSE(window->find("b"));
    tap({10, 120});
    EXPECT_EQ(tapped, "c");

    // Quick taps decide about one row, also when it is made anew, and not about the next.
    tasks = {"c", "d"};
    show();
    pass(0.5);
    tapped.clear();
    tap({10, 120});
    pass(0.1);
    // The row of c is made anew between the taps, and its key tells that it is still the same one.
    // Later c leaves and d comes to stand under the finger; a tap on d counts after a pause, not
    // before.
    show();
    tap({10, 120});
    EXPECT_EQ(tapped, "cc");
    tasks = {"d"};
    show();
    pass(0.28);
    tap({10, 120});
    EXPECT_EQ(tapped, "cc");
    pass(0.35);
    tap({10, 120});
    EXPECT_EQ(tapped, "ccd");
}

TEST_F(Widgets, ATextOfOneLineGetsSmallerBeforeItWraps) {
    auto* layout = load(R"({"size": [300, 100], "children": [
        {"name": "title", "text": "信", "size": [120, 0], "oneLine": true, "textSize": 24}]})");
    auto& title = *layout->find<Text>("title");
    const float line = title.getSize().height;
    // Ten characters of size 24 would need about 240 where 120 are given. The letters shrink
    // instead of making a second line, and a short text gets its full height back.
    title.setText("一封标题很长很长的信");
    EXPECT_LE(title.getTextSize().width, 120);
    EXPECT_LE(title.getSize().height, line);
    title.setText("信");
    EXPECT_EQ(title.getSize().height, line);
}

TEST_F(Widgets, InputsTakeChineseTextUpToTheirLimit) {
    auto* input = scene->add<Input>();
    input->setAnchor(0, 0);
    input->setSize({300, 50});
    input->setLimit(4);
    int ended = 0;
    input->setEndHandler([&] { ended++; });

    EXPECT_FALSE(engine().stage.getWriter());
    tap({10, 10});
    ASSERT_EQ(engine().stage.getWriter(), input);
    input->composing("ni");
    EXPECT_EQ(input->getText(), "");
    // The line break is left out. With the caret between the two characters, room is left for 2 of
    // the 4 typed next: a们. The limit counts characters, not bytes.
    input->typed("你\n好");
    input->keyPressed("Left");
    input->typed("a们大家");
    EXPECT_EQ(input->getText(), "你a们好");
    input->keyPressed("Backspace");
    input->keyPressed("Delete");
    EXPECT_EQ(input->getText(), "你a");
    // While a word is unfinished the keys belong to the input method.
    input->composing("hao");
    input->keyPressed("Backspace");
    input->keyPressed("Return");
    EXPECT_EQ(input->getText(), "你a");
    EXPECT_TRUE(input->isWriting());
    input->composing("");

    // A touch elsewhere ends the writing and still does what it does there.
    auto* other = scene->add<Input>();
    other->setPosition(600, 400);
    other->setSize({100, 50});
    tap({600, 400});
    EXPECT_EQ(ended, 1);
    EXPECT_EQ(engine().stage.getWriter(), other);
    other->remove();
    EXPECT_FALSE(engine().stage.getWriter());

    input->setText("一二三四五六");
    EXPECT_EQ(input->getText(), "一二三四");
}

// What SDL delivers when the player types through an input method, behind all that has happened before. Where
// SDL2 stands on SDL3 it takes no texts from a program.
static void deliver(Uint32 type, const std::string& text) {
    // Handles the queued clicks first, so that the text goes to the input that has the writing by
    // then.
    engine().frame(1.0 / 30);
    if (Writer* writer = engine().stage.getWriter())
        type == SDL_TEXTINPUT ? writer->typed(text) : writer->composing(text);
}

// Queues a key event without a physical place. SDL_PushEvent copies the event, so a local one will
// do.
static void press(SDL_Keycode key, int modifiers = 0, Uint32 type = SDL_KEYDOWN) {
    SDL_Event event{.key = {.type = type, .keysym = {.sym = key}}};
    event.key.keysym.mod = static_cast<Uint16>(modifiers);
    SDL_PushEvent(&event);
}

// Takes window coordinates, which count from the top: in a height of 720, y 710 is 10 on the
// stage.
static void click(int x, int y) {
    for (Uint32 type : {SDL_MOUSEBUTTONDOWN, SDL_MOUSEBUTTONUP}) {
        SDL_Event event{.button = {.type = type, .button = SDL_BUTTON_LEFT, .x = x, .y = y}};
        SDL_PushEvent(&event);
    }
}

TEST_F(Widgets, AWordUnderCompositionIsTakenInByATouchElsewhere) {
    auto add = [this](float x) {
        auto* input = scene->add<Input>();
        input->setAnchor(0, 0);
        input->setPosition(x, 0);
        input->setSize({200, 50});
        return input;
    };
    Input *name = add(0), *next = add(300);
    name->setLimit(4);
    // Runs when the writing ends and sees the unfinished word already taken in. The button hears
    // its tap after that, which is why read holds the mark as well.
    name->setEndHandler([&] { name->setText(name->getText() + "!"); });
    auto* button = scene->add<Widget>();
    button->setPosition(700, 25);
    button->setSize({100, 50});
    std::string read;
    button->setTouchHandlers({[&] { read = name->getText(); }});

    // In the last case 一二三 and 四五 are cut to 4 characters, which leaves no room for the mark
    // either.
    struct {
        const char *typed, *unfinished, *read;
    } cases[] = {{"张", "三", "张三!"}, {"", "明天见", "明天见!"}, {"一二三", "四五", "一二三四"}};
    for (auto& [typed, unfinished, wanted] : cases) {
        name->setText("");
        click(10, 710);
        deliver(SDL_TEXTINPUT, typed);
        deliver(SDL_TEXTEDITING, unfinished);
        click(700, 700);
        engine().frame(1.0 / 30);
        EXPECT_EQ(read, wanted);
        pass(0.5);
    }

    // Some input methods hand the word over once more. It is no part of what is written next.
    name->setText("");
    click(10, 710);
    deliver(SDL_TEXTEDITING, "明天见");
    click(310, 710);
    // The word comes again in two parts, after next has taken over. Both are dropped; the same
    // word counts once it has been composed anew.
    deliver(SDL_TEXTINPUT, "明天");
    deliver(SDL_TEXTINPUT, "见");
    deliver(SDL_TEXTEDITING, "");
    engine().frame(1.0 / 30);
    EXPECT_EQ(name->getText(), "明天见!");
    EXPECT_EQ(next->getText(), "");
    deliver(SDL_TEXTEDITING, "明天见");
    deliver(SDL_TEXTINPUT, "明天见");
    deliver(SDL_TEXTEDITING, "");
    engine().frame(1.0 / 30);
    EXPECT_EQ(next->getText(), "明天见");

    // Nor is one lost when he looks something up in another window.
    deliver(SDL_TEXTEDITING, "老地方");
    SDL_Event away{.window = {.type = SDL_WINDOWEVENT, .event = SDL_WINDOWEVENT_FOCUS_LOST}};
    SDL_PushEvent(&away);
    deliver(SDL_TEXTEDITING, "");
    engine().frame(1.0 / 30);
    EXPECT_EQ(next->getText(), "明天见老地方");
    // Everything is chosen, so the word begun next replaces it. 好 itself is unfinished and doesn't
    // show in getText yet.
    press(SDLK_a, KMOD_CTRL);
    SDL_PushEvent(&away);
    deliver(SDL_TEXTEDITING, "好");
    engine().frame(1.0 / 30);
    EXPECT_EQ(next->getText(), "");
}

// A password is typed past the input method, which thinks that Alt is held.
TEST_F(Widgets, KeysMeanTheSameForAPassword) {
    auto* password = scene->add<Input>();
    password->setMasked(true);
    engine().window.setClipboard("geheim");
    password->startWriting();
    engine().frame(1.0 / 30);
    EXPECT_TRUE(SDL_IsTextInputActive());
    // Adds Ctrl to the modifiers SDL holds at this moment, which may include the Alt set for the
    // password. The command must be understood as a paste all the same.
    press(SDLK_v, SDL_GetModState() | KMOD_CTRL);
    deliver(SDL_TEXTINPUT, "ß");
    engine().frame(1.0 / 30);
    EXPECT_EQ(password->getText(), "geheimß");
    password->stopWriting();
    EXPECT_FALSE(SDL_IsTextInputActive());
    EXPECT_FALSE(SDL_GetModState() & KMOD_ALT);
}

TEST_F(Widgets, TheScreenMayRestWhileNobodySeesTheWindow) {
    auto happen = [](Uint8 what) {
        SDL_Event event{.window = {.type = SDL_WINDOWEVENT, .event = what}};
        SDL_PushEvent(&event);
        engine().frame(1.0 / 30);
    };
    happen(SDL_WINDOWEVENT_MINIMIZED);
    EXPECT_FALSE(engine().window.wantsFrame());
    EXPECT_TRUE(SDL_IsScreenSaverEnabled());
    happen(SDL_WINDOWEVENT_RESTORED);
    EXPECT_TRUE(engine().window.wantsFrame());
    EXPECT_FALSE(SDL_IsScreenSaverEnabled());
}

TEST_F(Widgets, F11FillsTheScreenOnceHoweverLongItIsHeld) {
    auto isFull = [] { return SDL_GetWindowFlags(SDL_GL_GetCurrentWindow()) & SDL_WINDOW_FULLSCREEN; };
    for (bool wanted : {true, false}) {
        // Three presses and one release are what a held key delivers. They switch once, on in the
        // first round and off in the second.
        for (Uint32 type : {SDL_KEYDOWN, SDL_KEYDOWN, SDL_KEYDOWN, SDL_KEYUP}) press(SDLK_F11, 0, type);
        engine().frame(1.0 / 30);
        EXPECT_EQ(isFull() != 0, wanted);
    }
}

TEST_F(Widgets, AWindowThatWasPushedAsideIsThereAgainAfterF11) {
    SDL_Window* window = SDL_GL_GetCurrentWindow();
    SDL_SetWindowPosition(window, 900, 700);
    for (int i = 0; i < 2; i++) {
        // A release alone is enough to switch, first to the full screen and then back to the place
        // set above.
        press(SDLK_F11, 0, SDL_KEYUP);
        engine().frame(1.0 / 30);
    }
    int x = 0, y = 0;
    SDL_GetWindowPosition(window, &x, &y);
    EXPECT_EQ(x, 900);
    EXPECT_EQ(y, 700);
}

TEST_F(Widgets, AWindowOpensWhereItIsSeenAsAWhole) {
    // The second case in numbers: 40 of the 728 stay free, which leaves a height of 688; the width
    // follows the display's shape, 688 * 1366 / 768 = 1224; x is (1366 - 1224) / 2 = 71, and y
    // lies 20 above the middle, 20 - 20 = 0. On the upright display the shape of 1080 x 720 counts
    // instead: 1080 - 40 = 1040 wide and 1040 * 720 / 1080 = 693 high.
    const struct {
        Size display;
        Rect room, place;
    } cases[] = {{{1920, 1080}, {0, 0, 1920, 1080}, {320, 160, 1280, 720}},
                 {{1366, 768}, {0, 0, 1366, 728}, {71, 0, 1224, 688}},
                 {{1366, 768}, {60, 30, 1306, 738}, {92, 30, 1241, 698}},
                 {{3840, 2160}, {0, 0, 3840, 2160}, {640, 340, 2560, 1440}},
                 {{1080, 1920}, {0, 0, 1080, 1920}, {20, 593, 1040, 693}}};
    for (auto& [display, room, place] : cases)
        EXPECT_EQ(openingPlace({1080, 720}, display, room), place) << display.width << " " << room.height;
}

// Takes the place of SDL's own, which tells nobody.
static SDL_Rect toldPlace;
// Defined with C linkage and SDL's signature, so that calls by that name are linked to this one.
// It keeps the last place told.
extern "C" void SDL_SetTextInputRect(const SDL_Rect* place) {
    toldPlace = *place;
}

TEST_F(Widgets, TheInputMethodFollowsTheWindow) {
    auto* input = scene->add<Input>();
    input->setAnchor(0, 0);
    input->setPosition(100, 70);
    input->setSize({300, 50});
    input->startWriting();
    auto isTold = [](SDL_Rect place) { return SDL_RectEquals(&toldPlace, &place); };
    // SDL counts from the top: 720 - 70 - 50 = 600. In a window twice as large all four numbers
    // double.
    EXPECT_TRUE(isTold({100, 600, 300, 50}));
    SDL_SetWindowSize(SDL_GL_GetCurrentWindow(), 2160, 1440);
    engine().frame(1.0 / 30);
    EXPECT_TRUE(isTold({200, 1200, 600, 100}));
    // The other tests share this window and count on its first size.
    SDL_SetWindowSize(SDL_GL_GetCurrentWindow(), 1080, 720);
}

// Here it can be chosen.
static bool isPhone = false;
extern "C" SDL_bool SDL_HasScreenKeyboardSupport() {
    return isPhone ? SDL_TRUE : SDL_FALSE;
}

TEST_F(Widgets, ThePhonesKeyboardStaysWhereLinesAreSent) {
    auto* input = scene->add<Input>();
    auto* button = scene->add<Widget>();
    button->setPosition(600, 400);
    button->setSize({100, 50});
    button->setTouchEnabled(true);
    // A tap on the sender belongs to the writing: neither it nor Return ends it, while the tap at
    // (600, 100) does.
    input->setSender(*button);
    input->startWriting();
    // It is told a place whenever it opens.
    toldPlace = {};
    tap({600, 400});
    input->keyPressed("Return");
    EXPECT_TRUE(input->isWriting());
    EXPECT_TRUE(SDL_RectEmpty(&toldPlace));
    // As the phone does where the player puts it away: the next tap brings it back.
    isPhone = true;
    SDL_StopTextInput();
    tap(input->getPosition());
    EXPECT_TRUE(SDL_IsTextInputActive());
    // Set back before the test ends, as the whole program shares it.
    isPhone = false;
    tap({600, 100});
    EXPECT_FALSE(input->isWriting());
}

TEST_F(Widgets, ACommandLiesOnItsLetterOrWhereThatWouldBe) {
    auto* input = scene->add<Input>();
    engine().window.setClipboard("云起");
    // A key that gives a Latin sign goes by that sign: v pastes wherever it lies, k on the place
    // of V doesn't. Where the key gives a letter of another script, the place decides.
    const struct {
        const char* keyboard;
        SDL_Keycode key;
        SDL_Scancode place;
        const char* written;
    } cases[] = {{"Russian", 0x43c, SDL_SCANCODE_V, "云起"},
                 {"Greek", 0x3c9, SDL_SCANCODE_V, "云起"},
                 {"Dvorak", SDLK_v, SDL_SCANCODE_PERIOD, "云起"},
                 {"Dvorak", SDLK_k, SDL_SCANCODE_V, ""},
                 {"a French one", SDLK_PERIOD, SDL_SCANCODE_V, ""}};
    for (auto& [keyboard, key, place, written] : cases) {
        input->setText("");
        input->startWriting();
        SDL_Event pressed{.key = {.type = SDL_KEYDOWN, .keysym = {place, key, KMOD_LCTRL, 0}}};
        SDL_PushEvent(&pressed);
        // Its letter may come as well. SDL3 takes none from a program.
        SDL_Event letter{.text = {.type = SDL_TEXTINPUT, .text = "m"}};
        // A patch number from 50 on is taken as a sign of SDL3 beneath. Where the letter is sent,
        // it must not get into the text while Ctrl is held.
        if (SDL_version version; SDL_GetVersion(&version), version.patch < 50) SDL_PushEvent(&letter);
        engine().frame(1.0 / 30);
        EXPECT_EQ(input->getText(), written) << keyboard;
    }
}

TEST_F(Widgets, InputsKnowADesktopsKeys) {
    auto add = [this](float y) {
        auto* input = scene->add<Input>();
        input->setAnchor(0, 0);
        input->setPosition(0, y);
        input->setSize({300, 50});
        input->setLimit(6);
        return input;
    };
    // From top to bottom these are account, hidden and password. The cover lies over the middle
    // one, so Tab has to pass it by.
    Input *account = add(200), *hidden = add(100), *password = add(0);
    password->setMasked(true);
    auto* cover = scene->add<Widget>();
    cover->setPosition(0, 100);
    cover->setSize({300, 50});
    cover->setTouchEnabled(true);
    // Asks for the writer anew at each key, since Tab and Return hand the writing on.
    auto press = [](std::initializer_list<const char*> keys) {
        for (const char* key : keys) engine().stage.getWriter()->keyPressed(key);
    };

    engine().window.setClipboard("小满\n天下\r\n第一名");
    account->startWriting();
    press({"Paste"});
    EXPECT_EQ(account->getText(), "小满天下第一");
    engine().window.setClipboard("云飞");
    // Pressing Ctrl itself between the commands must not undo the selection.
    press({"Left Ctrl", "Select", "Left Ctrl", "Paste"});
    EXPECT_EQ(account->getText(), "云飞");
    press({"Select", "Cut", "Paste", "Paste"});
    EXPECT_EQ(account->getText(), "云飞云飞");

    press({"Tab"});
    ASSERT_EQ(engine().stage.getWriter(), password);
    EXPECT_EQ(hidden->getText(), "");
    password->typed("geheim");
    // A masked text can be chosen but neither copied nor cut, so the clipboard keeps what it had.
    press({"Select", "Copy", "Cut"});
    EXPECT_EQ(password->getText(), "geheim");
    EXPECT_EQ(engine().window.getClipboard(), "云飞");
    // What it holds gives way to what is typed next.
    press({"Tab"});
    account->typed("新");
    EXPECT_EQ(account->getText(), "新");

    // Return leads down to where there is something to confirm.
    int confirmed = 0;
    password->setReturnHandler([&] { confirmed++; });
    press({"Return"});
    ASSERT_EQ(engine().stage.getWriter(), password);
    press({"Return"});
    EXPECT_EQ(confirmed, 1);
    EXPECT_FALSE(engine().stage.getWriter());
    password->setReturnHandler({});
    password->startWriting();
    press({"Return"});
    EXPECT_FALSE(engine().stage.getWriter());
    // Who reads why his words were changed isn't led on.
    account->setEndHandler([=] { account->letPlayerLook(); });
    account->startWriting();
    press({"Return"});
    EXPECT_FALSE(engine().stage.getWriter());
}

TEST_F(Widgets, ControlsKeepWhatThePlayerSets) {
    auto* check = scene->add<CheckBox>("a", "b");
    check->setAnchor(0, 0);
    std::string heard;
    check->setChangeHandler([&](bool on) { heard += on ? "on " : "off "; });
    // Set by the program, so the handler stays silent; the two taps are what it hears.
    check->setChecked(true);
    tap({10, 10});
    tap({10, 10});
    EXPECT_EQ(heard, "off on ");

    auto* slider = scene->add<Slider>();
    slider->setAnchor(0, 0);
    slider->setSize({200, 40});
    slider->setPosition(300, 0);
    float told = 0;
    slider->setChangeHandler([&](float percent) { told = percent; });
    // The slider begins at 300 and is 200 wide: 400 is its middle, and a finger at 900 still gives
    // 100 percent.
    drag({{350, 10}, {400, 10}});
    EXPECT_FLOAT_EQ(told, 50);
    drag({{350, 10}, {900, 10}});
    EXPECT_FLOAT_EQ(slider->getPercent(), 100);

    auto* button = scene->add<Button>("", "确定");
    button->setSize({100, 50});
    button->setPosition(800, 600);
    button->setTouchHandlers({[&] { heard = "pressed"; }});
    button->setTouchEnabled(false);
    tap({800, 600});
    EXPECT_NE(heard, "pressed");
    button->setTouchEnabled(true);
    // The tap on the resting button has begun a run, and the next one counts after a pause.
    pass(0.5);
    tap({800, 600});
    EXPECT_EQ(heard, "pressed");
    expectFault("picture missing: a");
    expectFault("picture missing: b");
}

TEST_F(Widgets, LayoutsPutWidgetsWhereTheySay) {
    // The boxes belong to a layout of 200 x 200. Without a place a widget stands in the middle:
    // (200 - 40) / 2 = 80. top counts from the upper edge: 200 - 10 - 20 = 170. x and y name the
    // middle even with another anchor, so 50 and 60 give the corner (30, 50). Two opposite sides
    // stretch a widget, and with neither size nor place it fills the layout. The row is 30 + 10 +
    // 20 = 60 wide and as high as its highest child.
    struct Case {
        const char* widget;
        Rect place;
    } cases[] = {
        {R"("size": [40, 20])", {80, 90, 40, 20}},
        {R"("size": [40, 20], "left": 5, "top": 10)", {5, 170, 40, 20}},
        {R"("size": [40, 20], "right": 5, "bottom": 10)", {155, 10, 40, 20}},
        {R"("size": [40, 20], "x": 50, "y": 60, "anchor": [0, 0])", {30, 50, 40, 20}},
        {R"("size": [40, 20], "scale": 2, "left": 0, "bottom": 0)", {0, 0, 80, 40}},
        {R"("left": 5, "right": 15, "top": 20, "bottom": 30)", {5, 30, 180, 150}},
        {R"("margin": 20, "bottom": 30)", {20, 30, 160, 150}},
        {R"("name": "w")", {0, 0, 200, 200}},
        {R"("row": 10, "left": 0, "children": [{"size": [30, 40]}, {"size": [20, 10]}])", {0, 80, 60, 40}},
    };
    for (const Case& one : cases) {
        auto* layout = load(R"({"size": [200, 200], "children": [{)" + std::string(one.widget) + "}]}");
        EXPECT_EQ(layout->getChildren()[0]->boundingBox(), one.place) << one.widget;
    }

    // Two columns of 20 with a gap of 10 make 50, which begins at 25 in the middle of 100. The
    // third cell opens the second row, below the first. {n} is filled in for the children too.
    auto* grid = load(R"({"size": [100, 100], "grid": [2, 10], "children": [
        {"repeat": [1, 3], "name": "cell{n}", "size": [20, 20], "children": [{"name": "icon{n}"}]}]})");
    EXPECT_EQ(grid->find("cell2")->boundingBox(), (Rect{55, 55, 20, 20}));
    EXPECT_EQ(grid->find("cell3")->boundingBox(), (Rect{25, 25, 20, 20}));
    EXPECT_TRUE(grid->find("icon3"));
    auto* words = load(
        R"({"column": 2, "children": [{"repeat": ["大厅", "成员"], "name": "w{n}", "text": "{word}:"}]})");
    EXPECT_EQ(words->find<Text>("w2")->getText(), "成员:");

    // Its own fields count before those of its style.
    auto* styled = load(R"({"children": [{"style": "gold", "name": "ok", "text": "好", "size": [90, 40]}]})");
    ASSERT_TRUE(styled->find<Button>("ok"));
    EXPECT_EQ(styled->find("ok")->getSize(), (Size{90, 40}));
    EXPECT_EQ(styled->find<Button>("ok")->getTitle().getText(), "好");
    expectFault("picture missing: #common/button_gold.png");
}

TEST_F(Widgets, APictureThatCoversItsPlaceKeepsItsShape) {
    // A picture of 4 x 2 pixels with 3 bytes for each. A place of 400 x 100 has the shape 4 : 1,
    // so a strip of 4 x 1 is cut from the middle, from y 0.5; a square place gets the middle 2 x
    // 2, from x 1.
    writeFile(folder + "res/place.ppm", "P6 4 2 255\n" + std::string(4 * 2 * 3, 'x'));
    auto shown = [this](const char* size) {
        return load(R"({"children": [{"picture": "res/place.ppm", "cover": true, "size": )" +
                    std::string(size) + "}]}")
            ->getChildren()[0];
    };
    EXPECT_EQ(std::static_pointer_cast<Widget>(shown("[400, 100]"))->getFrame().rect, (Rect{0, 0.5f, 4, 1}));
    EXPECT_EQ(std::static_pointer_cast<Widget>(shown("[300, 300]"))->getFrame().rect, (Rect{1, 0, 2, 2}));
}

TEST_F(Widgets, LayoutsSayWhatIsWrongAndWhere) {
    // The second string is a part that the message must contain, so that whoever wrote the layout
    // finds the place. A widget without a name is called by its text.
    std::pair<const char*, const char*> cases[] = {
        {R"({"children": [{"name": "btnA", "lft": 3}]})", "res/ui/test.json, widget btnA: unknown field lft"},
        {R"({"children": [{"name": "btnA", "style": "nosuch"}]})", "widget btnA: unknown style nosuch"},
        {R"({"children": [{"text": "好", "color": "red"}]})", "widget 好: \"red\" is no colour"},
        {R"({"animations": {"open": {"btnB": {}}}})",
         "res/ui/test.json, animations: there is no widget btnB"},
        {R"({"children": )", "res/ui/test.json, line 1"},
    };
    for (auto& [text, message] : cases) {
        try {
            load(text);
            ADD_FAILURE() << text;
        } catch (const Error& error) {
            EXPECT_NE(std::string(error.what()).find(message), std::string::npos) << error.what();
        }
    }
    EXPECT_THROW(scene->add<Layout>("nosuch"), Error);
}

TEST_F(Widgets, LayoutAnimationsMoveNamedWidgets) {
    // A key of move is time, x and y, counted from the place in the layout. a starts at 50 - 40 =
    // 10; after 0.4 s it is at 10 + 0.4 * 40 = 26 with an opacity of 0.4 * 200 = 80.
    auto* layout = load(R"({"size": [200, 200], "children": [
        {"name": "a", "size": [20, 20], "x": 50, "y": 50}, {"name": "b"}],
        "animations": {
            "in": {"a": {"move": [[0, -40, 0], [1, 0, 0]], "opacity": [[0, 0], [1, 200]]},
                   "b": {"visible": [[0, true], [0.5, false]]}},
            "one": {"a": {"move": [[0, 30, 0]]}}}})");
    Node *a = layout->find("a"), *b = layout->find("b");
    int ended = 0;
    layout->play("in", false, [&] { ended++; });
    EXPECT_EQ(a->getPosition(), (Vec2{10, 50}));
    engine().stage.advance(0.4);
    EXPECT_NEAR(a->getPosition().x, 26, 0.01);
    EXPECT_NEAR(a->getOpacity(), 80, 0.1);
    EXPECT_TRUE(b->isVisible());
    engine().stage.advance(0.7);
    EXPECT_FALSE(b->isVisible());
    EXPECT_EQ(a->getPosition(), (Vec2{50, 50}));
    EXPECT_EQ(ended, 1);

    // Another counts from the same place, not from where the last one left it.
    layout->play("one", true);
    engine().stage.advance(0.1);
    EXPECT_EQ(a->getPosition(), (Vec2{80, 50}));
    layout->play("in", true);
    // The loop lasts 1 s, so 1.25 s is a quarter into the second round: 10 + 0.25 * 40 = 20.
    engine().stage.advance(1.25);
    EXPECT_NEAR(a->getPosition().x, 20, 0.01);
    EXPECT_THROW(layout->play("nosuch"), Error);
}
