/*
 * Runs the real layouts and modules through a simulated player and gathers their faults under the
 * name of whatever was on screen. The parameterised tests share one pattern: build or open
 * something inside visit, let some time pass, then clear it away so that the next item starts from
 * the same place. A separate test needs no player and compares the button names in the town's
 * layout with those the modules claim, in both directions.
 */
#include "engine/base/error.h"
#include "engine/base/files.h"
#include "engine/base/json.h"
#include "engine/widgets/layout.h"
#include "engine/widgets/list_view.h"
#include "game/stage/base_view.h"
#include "game/stage/views_manager.h"
#include "tests/support/player.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <filesystem>
#include <set>

// Every layout is built with its pictures, and every module that the rooms have handed over is opened, on a
// narrow, a wide and a tall screen. What goes wrong is told with where it did, and the next one follows.
class Screens : public testing::TestWithParam<Size> {
protected:
    // Does something and tells all that went wrong meanwhile.
    template <class F>
    void visit(const std::string& what, F&& visitor) {
        // The faults are taken right after each visit, so they are told under its name.
        // ADD_FAILURE doesn't end the test, which lets the loops go on.
        guarded("visit", visitor);
        for (const std::string& fault : takeFaults()) ADD_FAILURE() << what << ": " << fault;
    }
    static void buildCells(Node& below) {
        if (auto* list = dynamic_cast<ListView*>(&below); list && !list->getCell().isNothing())
            below.add<Layout>(list->getCell(), list->getLaneSize());
        // Copied only after the cell was added, so that lists within a cell get theirs, too.
        const std::vector<std::shared_ptr<Node>> children(below.getChildren().begin(),
                                                          below.getChildren().end());
        for (auto& child : children) buildCells(*child);
    }
    // The modules that lie upon each other.
    static std::string opened(const Node& below = *engine().stage.getScene()) {
        // Doesn't look inside a view it has found, so two views side by side give "A B ".
        std::string modules;
        for (auto& child : below.getChildren()) {
            auto* view = dynamic_cast<StackedNode*>(child.get());
            modules += view ? view->currentModuleName + " " : opened(*child);
        }
        return modules;
    }
    static void closeAll(Node& below) {
        // The copy keeps the children alive and the loop valid even if closing a view changes the
        // list it lies in.
        const std::vector<std::shared_ptr<Node>> children(below.getChildren().begin(),
                                                          below.getChildren().end());
        for (auto& child : children)
            if (auto* view = dynamic_cast<BaseView*>(child.get()))
                view->close();
            else
                closeAll(*child);
    }

    Player player{"linux", GetParam()};
};
static const std::vector<Size> SCREENS = {{1080, 720}, {1600, 720}, {1024, 768}};
// Test names may hold no dot, hence whole numbers: "1080x720".
INSTANTIATE_TEST_SUITE_P(, Screens, testing::ValuesIn(SCREENS), [](auto& info) {
    return std::to_string(static_cast<int>(info.param.width)) + "x" +
           std::to_string(static_cast<int>(info.param.height));
});

static std::vector<std::string> filesIn(const std::string& folder) {
    std::vector<std::string> names;
    for (auto& file : std::filesystem::directory_iterator(folder))
        if (file.path().extension() == ".json") names.push_back(file.path().stem());
    // A directory is iterated in no particular order. Sorting keeps the order of visits the same
    // everywhere.
    std::ranges::sort(names);
    return names;
}

static void collectNames(const Value& widget, std::set<std::string>& names, std::set<std::string>& buttons) {
    names.insert(widget["name"].text());
    if (widget["kind"] == "button") buttons.insert(widget["name"].text());
    for (const Value& child : widget["children"].items()) collectNames(child, names, buttons);
}

// A button that no module claims stays hidden, and so does a module that claims one by a wrong name.
TEST(Town, EveryButtonLeadsToAModuleThatClaimsIt) {
    // The empty name is there from the start, so a module without a button passes the second loop.
    std::set<std::string> names{""}, buttons;
    Files files;
    files.setSearchPaths({SOURCE_FOLDER});
    collectNames(requireJson(files, "res/ui/mainScene.json"), names, buttons);
    const Rooms rooms = installRooms();
    for (const std::string& button : buttons)
        EXPECT_TRUE(rooms.behind(button)) << button << " belongs to no module";
    for (const Module& module : rooms.modules)
        EXPECT_TRUE(names.contains(module.button)) << "the town has no button " << module.button;
}

TEST_P(Screens, EveryLayoutIsBuiltWithItsPictures) {
    player.start();
    for (const char* folder : {"plist/", "ui/"})
        for (const std::string& sheet : filesIn(BUILD_FOLDER "art/res/" + std::string(folder)))
            engine().pictures.loadSheet(folder + sheet);
    for (const std::string& name : filesIn(SOURCE_FOLDER "res/ui"))
        if (name != "styles")
            visit(name, [&] {
                auto* layout = engine().stage.getScene()->add<Layout>(name);
                buildCells(*layout);
                player.pass(0.05);
                layout->remove();
            });
}

TEST_P(Screens, EveryModuleOpens) {
    player.enterTown(Player::VETERAN);
    for (const Module& module : app().rooms.modules) {
        // Needs the town as the scene: the cast throws otherwise, and outside of visit. The
        // closing step at the end of each round sees to that.
        auto& town = dynamic_cast<Guided&>(*engine().stage.getScene());
        EXPECT_TRUE(module.redPoint.empty() || town.guideTarget(module.redPoint)) << module.redPoint;
        const std::string name = "module " + std::to_string(module.number) + " " + module.button + " " +
                                 std::to_string(module.building);
        visit(name, [&] {
            module.open();
            player.pass(1.5);
        });
        // Who is led there from a window above comes back to it.
        visit(name + " again", [&] {
            // The default argument is evaluated at each call, so both looks take the scene of that
            // moment. A second copy of a view would turn "A " into "A A ".
            const std::string before = opened();
            module.open();
            player.pass(0.5);
            EXPECT_EQ(opened(), before);
        });
        visit("closing " + name, [&] {
            // A module may have brought a scene of its own. That one goes first, so that closeAll
            // works on what lies beneath it.
            if (viewsManager().getCurrentSceneName() != "MainScene") engine().stage.pop();
            closeAll(*engine().stage.getScene());
            player.pass(0.3);
        });
    }
}
