/*
 * Drives the game's windows through a simulated player that taps widgets, lets time pass and reads
 * what is on screen. WindowsTest gives its cases a bare scene, the shared picture sheet and the
 * data tables, then checks tabs, quality colours and item cards. The two other suites put a player
 * in town instead: one opens a list of windows in turn, the other checks that closing a window
 * silences a sound started while it was open. Time has to be passed by hand between opening or
 * closing something and tapping again.
 */
#include "engine/sound/audio.h"
#include "game/account/levelup_view.h"
#include "game/bag/bag_view.h"
#include "game/common/tabs.h"
#include "game/common/windows_view.h"
#include "game/data/table_meta_helper.h"
#include "game/items/item_quality.h"
#include "game/items/model_prop.h"
#include "game/items/prop_item.h"
#include "game/items/prop_show_view.h"
#include "game/items/xinfa_details.h"
#include "game/mail/email_main_view.h"
#include "game/rewards/sign.h"
#include "game/stage/base_scene.h"
#include "tests/support/player.h"
#include "tests/support/unopened.h"

#include <filesystem>
#include <gtest/gtest.h>

namespace {
// A window with three tabs that notes which were chosen.
class TestWindow : public WindowsView {
public:
    explicit TestWindow(Value config)
        : WindowsView("game.views.TestWindow", config,
                      {.size = {800, 560}, .tabs = {"大厅", "成员", "#common/star.png"}}) {
        setMiddle();
        showInsideBg({740, 440}, {0, -20});
        addCloseBtn();
        // Without a "tab" in the config the window starts on tab 1, so chosen already holds 1
        // before the first tap.
        addTab(this->config["tab"].integer(1));
    }
    std::vector<int> chosen;

protected:
    void onTab(int tab) override { chosen.push_back(tab); }
};

class WindowsTest : public testing::Test {
protected:
    WindowsTest() {
        player.startWith({});
        engine().pictures.loadSheet("plist/common");
        TableMetaHelper::readFrom(engine().files);
        engine().stage.replace(std::make_shared<BaseScene>("MainScene", "game.scenes.MainScene"));
    }
    Player player;
};
} // namespace

TEST_F(WindowsTest, ATabIsChosenOnce) {
    auto* window = popup<TestWindow>();
    player.pass(0.5);
    player.tap("tab2");
    player.tap("tab3");
    // Tab 3 is showing by now, so a further 1 in the list would mean the disabled tab still
    // answered.
    window->setTabEnabled(1, false);
    player.tap("tab1");
    window->setTabRedVisible(2, true);
    EXPECT_TRUE(player.sees("red"));
    // Read before the window is closed, because this raw pointer doesn't keep it alive.
    EXPECT_EQ(window->chosen, (std::vector{1, 2, 3}));

    player.tap("btnClose");
    player.pass(0.2);
    EXPECT_FALSE(player.sees("tab1"));

    EXPECT_EQ(popup<TestWindow>(Record{{"tab", 2}})->chosen, std::vector{2});
    // There are only three tabs, so a start on 9 chooses none and onTab isn't called.
    EXPECT_EQ(popup<TestWindow>(Record{{"tab", 9}})->chosen, std::vector<int>());
}

TEST_F(WindowsTest, TabsOfALayoutShowWhichIsChosen) {
    const std::string folder = engine().files.getWritablePath();
    std::filesystem::create_directories(folder + "res/ui");
    writeFile(
        folder + "res/ui/pages.json",
        R"({"size": [600, 400], "row": 8, "children": [{"style": "tab", "name": "btnUnread", "text": "未读"},
                                                             {"style": "tab", "name": "btnRead", "text": "已读"}]})");
    // Must come before the popup, whose constructor loads the layout just written under the first
    // of these folders.
    engine().files.setSearchPaths({folder, SOURCE_FOLDER, BUILD_FOLDER "art/"});
    struct Pages : BaseView {
        explicit Pages(Value) : BaseView("game.views.Pages") { loadLayout("pages"); }
        Tabs tabs;
    };
    auto* pages = popup<Pages>();
    std::vector<int> chosen;
    // Tabs are numbered from 1 in the order of these names. Setting them chooses the first, so the
    // later tap on btnUnread adds nothing and the list ends as 1, 2.
    pages->tabs.set(*pages, {"btnUnread", "btnRead"}, [&](int tab) { chosen.push_back(tab); });
    player.pass(0.5);
    EXPECT_EQ(player.read("chosen"), "未读");
    player.tap("btnUnread");
    player.tap("btnRead");
    EXPECT_EQ(player.read("chosen"), "已读");
    EXPECT_EQ(chosen, (std::vector{1, 2}));
}

TEST_F(WindowsTest, PartnersRiseInStepsOfOneColour) {
    const struct {
        int quality, itemQuality;
        const char* suffix;
    } steps[] = {{1, 1, ""}, {4, 2, " +1"}, {7, 3, " +2"}, {8, 4, ""}, {11, 4, " +3"}, {12, 1, ""}};
    for (auto& [quality, itemQuality, suffix] : steps) {
        EXPECT_EQ(PartnerQuality::getQualityBorder(quality), ItemQuality::getQualityBorder(itemQuality))
            << quality;
        EXPECT_EQ(PartnerQuality::getQualityColor(quality), ItemQuality::getQualityColor(itemQuality))
            << quality;
        EXPECT_EQ(PartnerQuality::getQualityNameEx(quality), suffix) << quality;
    }
}

TEST_F(WindowsTest, TheCardOfAThingSaysWhatItIsGoodFor) {
    model<ModelProp>().updateRolePropData(List{"1:7106:1:9", "2:7106:2:3", "3:7000:3:4"});
    // The second update changes only the stacks it names. Stack 1 drops from 9 to 2 while stack 2
    // keeps its 3, which gives the 5 owned that the stone's card must show. A count of 0 leaves
    // none of 7000.
    model<ModelProp>().updateRolePropData(List{"1:7106:1:2", "3:7000:3:0"});
    EXPECT_EQ(model<ModelProp>().getPropNum(7000), 0);
    const Value art = TableMetaHelper::getDataInArray(DIC_XIN_FA_BASE)[0]["id"];
    EXPECT_EQ(getXinfaDetails(art, 1, 1).find("{0}"), std::string::npos);
    EXPECT_EQ(getXinfaDetails(1, 1, 1), "心法基础信息不存在, 心法基础id=1");
    const struct {
        const char* what;
        Value row;
        // The first text is looked for again once the card is closed, so this list can't be empty.
        std::vector<std::string> says;
    } things[] = {
        {"an elixir",
         TableMetaHelper::getRow(DIC_PROP_EQUIPMENT, 1101),
         {"辣椒丹", "需求等级:2", "300", "攻击:", "+8"}},
        {"a shard", TableMetaHelper::getRow(DIC_PROP_PARTNER, 5001), {"收集80个星墨石，可召唤沈青禾。"}},
        {"a partner", TableMetaHelper::getRow(DIC_BASE_PARTNER, 1), {"沈青禾", "无法出售"}},
        {"an art", TableMetaHelper::getRow(DIC_XIN_FA_BASE, art), {getXinfaDetails(art, 1, 1)}},
        {"a stone in two stacks", TableMetaHelper::getRow(DIC_PROP_COST, 7106), {"拥有5个"}},
        {"a resource", TableMetaHelper::getRow(DIC_AWARD, 2), {"金币", "无法出售", "走江湖离不开的盘缠"}},
    };

    for (auto& [what, row, says] : things) {
        auto* cell = engine().stage.getScene()->add<PropItem>(row);
        cell->setName("cell");
        cell->setPosition(900, 600);
        cell->setNumString("3/5");
        cell->setTipsEnabled(true);
        player.tap(Vec2{950, 650});
        for (auto& text : says) EXPECT_TRUE(player.reads(text)) << what << ": " << text;

        // Anywhere closes it, and the cell doesn't hear of it.
        player.pass(0.5);
        // The same point as the opening tap, over the cell, so a card that let the tap through
        // would be opened again.
        player.tap(Vec2{950, 650});
        EXPECT_FALSE(player.reads(says[0])) << what;
        player.pass(0.5);
        cell->remove();
    }
}

// A missing picture, sheet or widget is a fault.
TEST(Unopened, OpensAllTheSame) {
    Player player;
    player.enterTown();
    for (auto& [name, open] : unopened()) {
        SCOPED_TRACE(name);
        open();
        player.pass(0.5);
    }
}

TEST(Sounds, EndWithTheirWindow) {
    Player player;
    player.enterTown();
    // These pointers keep each window alive past its close, so the sound has to end through
    // close() and not through the window's destruction.
    const std::pair<const char*, std::shared_ptr<BaseView>> cases[] = {
        {"duiwushengji", std::make_shared<LevelupView>(Record{{"level", 2}, {"maxPhysical", 100}})},
        {"lingqujiangli", std::make_shared<PropShowView>(List{Value(List{"2", "7001", "2"})}, false)},
        {"dakaibeibao", std::make_shared<BagView>()},
        {"qiandao", std::make_shared<Sign>()},
        {"shoujianxiangyouyoujian", std::make_shared<EmailMainView>()}};
    for (const auto& [sound, window] : cases) {
        SCOPED_TRACE(sound);
        openOverMask(window, {.popup = true});
        // One that lasts.
        const Audio::Sound heard =
            engine().audio->playSound(std::string("res/sound/normalSound/") + sound, true);
        player.pass(0.5);
        EXPECT_TRUE(engine().audio->isSoundPlaying(heard));
        window->close();
        // No time passes after close(), so the sound must stop at once.
        EXPECT_FALSE(engine().audio->isSoundPlaying(heard));
    }
}
