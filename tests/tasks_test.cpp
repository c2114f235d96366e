/*
 * Plays daily tasks, achievements and companions' requests against a local server: their progress,
 * the claiming of awards, the letters for what was not fetched, and who is asked for what. The
 * tests change the server's role or give it a fixed answer to 17.4, let time pass or call
 * reqTaskData so that the client hears of it, and then look at the window or at ModelTask. Claims
 * go out as 17.5, which a test may refuse or hold to see what the client does meanwhile.
 */
#include "game/account/model_user.h"
#include "game/partners/list/character_list_view.h"
#include "game/session/def_resource.h"
#include "game/stage/views_manager.h"
#include "game/tasks/task_view.h"
#include "game/text/texts.h"
#include "tests/support/player.h"

#include <gtest/gtest.h>

namespace {
class TasksTest : public testing::Test {
protected:
    TasksTest() {
        player.enterTown(Record{{"guideString", "99:1"}, {"needGuide", 0}, {"level", 30}, {"storyIndex", 5}});
    }
    // No fight is played: the server's counter goes up by that many, and the pause gives the news
    // time to reach the client.
    void fight(double times) {
        player.server.role().count(DUNGEON_FIGHTS, 0, times);
        player.pass(1.5);
    }
    void open() {
        player.tap("btnTask");
        player.pass(1);
    }
    // Closes the window with what has come.
    void takeThings() {
        player.pass(2);
        player.tap(Vec2{10, 400});
        player.pass(1);
    }
    // What has come by letters.
    std::string letters() {
        std::string all;
        for (const Value& letter : player.server.role().own("3.4")["inboxs"].items())
            if (letter["title"] == "替你收着的东西") all += letter["attach"].text();
        return all;
    }
    // Counts what was asked for, not what was granted: refused and held requests are in it too.
    size_t claims() const { return player.server.received("17.5").size(); }

    Player player;
};
} // namespace

TEST_F(TasksTest, GoesOnWhileTheWindowIsOpen) {
    open();
    fight(9);
    EXPECT_TRUE(player.reads("9/10"));
    fight(1);
    EXPECT_TRUE(player.reads("已完成"));

    // After a refusal the button has to work again: the first tap fails, the second sends another
    // request, which makes two.
    player.server.refuse("17.5", FAILED);
    player.tap("btnGet");
    player.pass(1.5);
    player.tap("btnGet");
    EXPECT_EQ(claims(), 2u);
}

TEST_F(TasksTest, AwardsGoToTheTaskThatWasTapped) {
    fight(10);
    open();
    // While the answer is held a second tap must send nothing, so there is one claim after two
    // taps.
    player.server.hold("17.5");
    player.tap("btnGet");
    player.pass(1.5);
    player.tap("btnGet");
    EXPECT_EQ(claims(), 1u);
    EXPECT_EQ(player.server.received("17.5")[0].fields["section"], 1);

    // Somewhere else when the answer comes.
    player.tap("btnAchEnabled");
    player.server.release("17.5");
    takeThings();
    EXPECT_TRUE(player.reads("队伍等级达到10级"));
    // The task that was paid out is done and has moved to the end of the list, even though another
    // tab was showing when the answer came.
    const std::vector<Task>& tasks = model<ModelTask>().getTasks(ModelTask::Tasks);
    EXPECT_EQ(tasks.back().baseKey, 1);
    EXPECT_EQ(tasks.back().status, Task::Done);

    // An achievement goes on with its next section.
    player.tap("btnGet");
    takeThings();
    EXPECT_TRUE(player.reads("队伍等级达到20级"));
}

TEST_F(TasksTest, TenDrawsAtOnceAreTen) {
    constexpr int KEY = 3, TWENTY_DRAWS = 508;
    Role& role = player.server.role();
    role.own("10.0")["beautys"].find("beautyKey", KEY).set("unlockStatus", 1);
    role.own("requestsToday").set(std::to_string(KEY), List{TWENTY_DRAWS});
    role.give("1:2:1000000");
    player.tap("build_6");
    player.pass(1);
    // Two purchases of ten make the twenty asked for; if a purchase counted as one draw, the task
    // would stand at 2.
    for (const char* draw : {"btnNTen", "btnMore"}) {
        player.tap(draw);
        player.pass(20);
    }
    for (int window = 0; window < 2; window++) {
        player.tap("btnBack");
        player.pass(1);
    }
    open();
    EXPECT_TRUE(player.reads("已完成"));
}

TEST_F(TasksTest, WhatNobodyHasFetchedComesByLetterInTheMorning) {
    fight(10);
    // The second night must add nothing: letters() joins what has come, so awards sent twice would
    // double the text.
    for (int day = 0; day < 2; day++) {
        player.passUntilHour(24);
        player.pass(2);
        // That he was there, five fights, and ten.
        EXPECT_EQ(letters(), "2:7125:15#1:10:100#2:7103:2");
    }
}

// The tasks are behind a closed door, and the week in which stamina brings something is over.
TEST_F(TasksTest, WhatNobodyCouldFetchDoesNotCome) {
    constexpr int ACTIVITIES = 880, FIGHTS = 1019;
    player.server.pass(8 * 24 * 3600.);
    player.pass(2);
    const std::string before = letters();
    player.server.role().set("openSystems", List());
    player.server.role().count(PURCHASES, RESOURCE_TI_LI);
    fight(10);
    player.passUntilHour(24);
    player.pass(2);
    const Value awards = LocalServer::row(ACTIVITIES, FIGHTS)["something"];
    // Of the day's work just the activity's first award arrives; the task awards that the test
    // above received for ten fights stay away.
    EXPECT_EQ(letters(), before + splitText(awards, ',')[0].text());
}

TEST_F(TasksTest, NobodyIsAskedForWhatHeCannotEnterYet) {
    // Static, because std::ranges::count takes its value by reference and the lambda could not use
    // a plain local that way without capturing it.
    static constexpr int FAMILIES = 4;
    auto isAsked = [] {
        return std::ranges::count(model<ModelTask>().getTasks(ModelTask::Tasks), FAMILIES, &Task::baseKey) >
               0;
    };
    EXPECT_FALSE(isAsked());
    player.server.role().gainExperience(100000);
    player.pass(1.5);
    EXPECT_TRUE(isAsked()) << "at level " << model<ModelUser>().getLevel();
}

// As table 77 says.
TEST_F(TasksTest, WhoKnowsThePlayerWellAsksForTwoThings) {
    constexpr int KEY = 3;
    Value companion = player.server.role().own("10.0")["beautys"].find("beautyKey", KEY);
    companion.set("unlockStatus", 1);
    // At level 4 companion 3 has one task in the list, at 5 two. The level is changed in the
    // server's record, so the list is fetched again before counting.
    for (auto [level, count] : {std::pair(4, 1), std::pair(5, 2)}) {
        companion.set("intimateLv", level);
        model<ModelTask>().reqTaskData();
        player.pass(0.5);
        EXPECT_EQ(std::ranges::count(model<ModelTask>().getTasks(ModelTask::Tasks), KEY, &Task::beautyKey),
                  count);
    }
}

// All of them together ask for everything that a day allows.
TEST_F(TasksTest, NobodyIsAskedForMoreThanADayAllows) {
    constexpr int NINE_EXCHANGES = 509;
    Role& role = player.server.role();
    for (Value& companion : role.own("10.0")["beautys"].list())
        companion.merge(Record{{"unlockStatus", 1}, {"intimateLv", 5}});
    for (auto [vipExperience, isAsked] : {std::pair(0, false), std::pair(1000, true)}) {
        role.gainVip(vipExperience);
        // Clears what was chosen for the day, so that the choice is made afresh under the new VIP
        // level and not carried over from the first round.
        role.record.set("requestsToday", {});
        model<ModelTask>().reqTaskData();
        player.pass(0.5);
        const auto& tasks = model<ModelTask>().getTasks(ModelTask::Tasks);
        EXPECT_EQ(std::ranges::count(tasks, NINE_EXCHANGES, &Task::baseKey) > 0, isAsked)
            << "at VIP level " << role.vipLevel();
    }
}

// Raise a skill, and give pills to who practises: at the team's level no skill rises, and pills are taken
// until that level is full. At the end of all there is nothing to learn.
TEST_F(TasksTest, AFinishedTeamIsNotAskedToLearn) {
    constexpr int SKILLS = 5, PILLS = 7, PLENTY = 100000000;
    Role& role = player.server.role();
    role.set("openSystems", List{MODULE_CHARACTER_LIST, MODULE_XUNLIAN});
    const int team = role["level"].integer();
    // With a team of level 30: partners at 29 leave room for skills and pills; at 30 without
    // experience just pills are left; at 30 with plenty of it neither; at 1000 neither, though
    // their experience is 0.
    const struct {
        int level, exps;
        bool isAskedForSkills, isAskedForPills;
    } cases[] = {{team - 1, 0, true, true},
                 {team, 0, false, true},
                 {team, PLENTY, false, false},
                 {1000, 0, false, false}};
    for (auto& [level, exps, isAskedForSkills, isAskedForPills] : cases) {
        for (Value& partner : role.own("2.4")["partners"].list()) {
            partner.merge(Record{{"level", level}, {"exps", exps}});
            // Skills are put at their partner's level, so a partner at the team's level has no
            // skill left to raise.
            for (Value& one : partner["skills"].list()) one.set("level", level);
        }
        model<ModelTask>().reqTaskData();
        player.pass(0.5);
        const auto& tasks = model<ModelTask>().getTasks(ModelTask::Tasks);
        for (auto [task, isAsked] : {std::pair(SKILLS, isAskedForSkills), {PILLS, isAskedForPills}})
            EXPECT_EQ(std::ranges::count(tasks, task, &Task::baseKey), isAsked ? 1 : 0)
                << task << " at level " << level << " with " << exps;
    }
}

TEST_F(TasksTest, LeadsToWhereItIsDone) {
    const Record skills{{"baseKey", 5}, {"value", 1}, {"section", 0}},
        trials{{"baseKey", 4}, {"value", 0}, {"section", 0}};
    player.server.answer("17.4", Record{{"systems", List{trials}}, {"beautys", List()}});
    // The window opens as the callback of the request, so it starts with the fixed answer, whose
    // single task leaves no doubt where btnGo belongs.
    model<ModelTask>().reqTaskData(TaskView::open);
    player.pass(1);
    // Hidden families need level 33.
    player.tap("btnGo");
    EXPECT_TRUE(player.reads("模块未开放"));
    player.server.answer("17.4", Record{{"systems", List{skills}}, {"beautys", List()}});
    model<ModelTask>().reqTaskData();
    player.pass(1);
    player.tap("btnGo");
    player.pass(1);
    EXPECT_FALSE(viewsManager().isOpen(TaskView::moduleName));
    EXPECT_TRUE(viewsManager().isOpen(CharacterListView::moduleName));
}

// How far, of what, in which section: what the player reads, and whether awards wait.
TEST_F(TasksTest, EveryKindIsJudgedByItsTarget) {
    // The section counts the stages already paid. Task 1 has one, so section 1 means done; 201
    // asks for 20 after the first and is done after six. In 205 a lower place is better: 480 meets
    // 500, 1001 misses 1000, and 0 is no place at all. In 220 the value holds family and fight:
    // 205 is the fifth fight of family 2, while 109 still belongs to family 1 and counts as 0 of
    // 9.
    const struct {
        int baseKey, beautyKey, value, section;
        const char *title, *progress;
        Task::Status status;
    } cases[] = {{1, 0, 9, 0, "通关副本10次", "9/10", Task::InProgress},
                 {1, 0, 10, 0, "通关副本10次", "10/10", Task::Claimable},
                 {1, 0, 10, 1, "通关副本10次", "10/10", Task::Done},
                 {201, 0, 25, 1, "队伍等级达到20级", "25/20", Task::Claimable},
                 {201, 0, 60, 6, "队伍等级达到60级", "60/60", Task::Done},
                 {205, 0, 0, 0, "竞技场排名进入前1000名", "0/1000", Task::InProgress},
                 {205, 0, 1001, 0, "竞技场排名进入前1000名", "1001/1000", Task::InProgress},
                 {205, 0, 480, 1, "竞技场排名进入前500名", "480/500", Task::Claimable},
                 {220, 0, 109, 1, "通关隐藏世家：惊雷雷家", "0/9", Task::InProgress},
                 {220, 0, 205, 1, "通关隐藏世家：惊雷雷家", "5/9", Task::InProgress},
                 {512, 3, 3, 0, "叶知秋的请求：陪我喝茶听曲3次", "3/3", Task::Claimable}};
    for (auto& [baseKey, beautyKey, value, section, title, progress, status] : cases) {
        SCOPED_TRACE(title);
        const List entry{
            Record{{"baseKey", baseKey}, {"value", value}, {"section", section}, {"beautyKey", beautyKey}}};
        player.server.answer(
            "17.4", Record{{"systems", beautyKey ? List() : entry}, {"beautys", beautyKey ? entry : List()}});
        auto& tasks = model<ModelTask>();
        tasks.reqTaskData();
        player.pass(0.1);
        // Keys above 200 are achievements unless a companion asks: 512 with beautyKey 3 belongs
        // among the tasks.
        const auto kind = baseKey > 200 && !beautyKey ? ModelTask::Achievements : ModelTask::Tasks;
        ASSERT_EQ(tasks.getTasks(kind).size(), 1u);
        EXPECT_EQ(tasks.getTasks(kind)[0].getTitle(), title);
        EXPECT_EQ(tasks.getTasks(kind)[0].getProgress(), progress);
        EXPECT_EQ(tasks.getTasks(kind)[0].status, status);
    }
}

TEST_F(TasksTest, ModulesOpenByStoryAndLevel) {
    // The fixture's role has level 30 and storyIndex 5. Of these five the hidden families alone,
    // which need level 33, stay shut.
    const std::pair<int, bool> modules[] = {{MODULE_HAREM, true},
                                            {MODULE_DAILY, true},
                                            {MODULE_HIDDENFAMILY, false},
                                            {MODULE_CARD, true},
                                            {MODULE_CARNIVAL, true}};
    for (auto& [module, isOpen] : modules) EXPECT_EQ(ModelTask::checkModelOpen(module), isOpen) << module;
}
