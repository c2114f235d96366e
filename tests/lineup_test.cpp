#include "engine/engine.h"
#include "engine/widgets/list_view.h"
#include "engine/widgets/text.h"
#include "game/battle/fights.h"
#include "game/lineup/competition_room_battle_pre_view.h"
#include "game/lineup/embattle_guide_data.h"
#include "game/lineup/embattle_main_view.h"
#include "game/lineup/embattle_view.h"
#include "game/lineup/jban_check.h"
#include "game/lineup/special_embattle_view.h"
#include "game/partners/model_role.h"
#include "game/stage/guide_manager.h"
#include "game/stage/views_manager.h"
#include "tests/support/player.h"

#include <gtest/gtest.h>

#include <algorithm>

// A partner as the server tells it, whose number is 70000 and the base partner's id.
static Value partner(int fatherid, int position) {
    return Record{{"fatherid", fatherid}, {"id", 70000 + fatherid}, {"level", 10},
                  {"realm", 0},           {"quality", 1},           {"exps", 0},
                  {"position", position}};
}

class Lineup : public testing::Test {
protected:
    // In the town with these partners.
    void enter(int level, const Value& partners) {
        player.server.answer("2.4", Record{{"partners", partners}});
        // The server agrees with every move.
        player.server.answer("2.11", Record{{"message", 1}});
        player.enterTown(Record{{"guideString", "99:1"}, {"needGuide", 0}, {"level", level}});
    }
    void openLineUp() {
        player.tap("btnEmbattle");
        player.pass(0.5);
    }
    // Where somebody stands, as everybody else in the game sees it.
    static int placeOf(int fatherid) { return model<ModelRole>().getCharacter(70000 + fatherid)->position; }
    Vec2 middleOf(const std::string& widget) const {
        const Node& node = player.look(widget);
        return node.toScreen()({node.getSize().width / 2, node.getSize().height / 2});
    }
    Vec2 middleOf(int place) const { return middleOf("Panel_" + std::to_string(place)); }
    // His row, once the list has scrolled there.
    Vec2 rowOf(int fatherid) {
        dynamic_cast<ListView&>(player.look("ScrollListView")).scrollTo(100);
        player.pass(0.1);
        Node* row = session().get<GuideManager>().getInstance("game.views.embattle.EmbattleListRole",
                                                              "config.fatherid", fatherid);
        return row ? row->toScreen()({100, 45}) : Vec2();
    }
    void drag(Vec2 from, Vec2 to) {
        player.drag(from, to);
        player.pass(0.5);
    }
    // The moves that the server has heard of since the last call: "70004>2".
    std::string takeMoves() {
        std::string moves;
        const auto received = player.server.received("2.11");
        for (; heard < received.size(); heard++)
            moves +=
                received[heard].fields["partnerId"].text() + ">" + received[heard].fields["position"].text();
        return moves;
    }

    Player player;
    size_t heard = 0;
};

TEST_F(Lineup, TakesPartnersWhereTheyAreDropped) {
    // Six places are open, and five partners may stand there.
    enter(24, List{partner(1, 1), partner(2, 2), partner(3, 3), partner(4, 4), partner(5, 0), partner(8, 0),
                   partner(12, 0)});
    openLineUp();
    EXPECT_EQ(player.read("labelNum"), "4/5");

    drag(rowOf(5), middleOf(6));
    EXPECT_EQ(takeMoves(), "70005>6");
    EXPECT_EQ(player.read("labelNum"), "5/5");
    // A sixth finds no room, but may take somebody's place.
    drag(rowOf(8), middleOf(5));
    EXPECT_EQ(takeMoves(), "");
    EXPECT_TRUE(player.reads("上阵人数已达最大值"));
    drag(rowOf(8), middleOf(6));
    EXPECT_EQ(takeMoves(), "70008>6");
    EXPECT_EQ(placeOf(5), 0);

    // Those who stand there change places, move, and leave.
    drag(middleOf(1), middleOf(2));
    EXPECT_EQ(takeMoves(), "70001>2");
    EXPECT_EQ(placeOf(2), 1);
    drag(middleOf(2), middleOf(5));
    EXPECT_EQ(takeMoves(), "70001>5");
    drag(middleOf(5), middleOf("ScrollListView"));
    EXPECT_EQ(takeMoves(), "70001>0");
    // A tap confirms where somebody stands.
    player.tap(middleOf(3));
    EXPECT_EQ(takeMoves(), "70003>3");
    // Over a closed place, back over his own row, or up and down with the list nobody means anything.
    drag(middleOf(3), middleOf(9));
    drag(rowOf(12), rowOf(12) + Vec2{40, 5});
    drag(rowOf(12), rowOf(12) + Vec2{10, 200});
    // Who stands in the line-up can't be dragged out of the list.
    drag(rowOf(4), middleOf(5));
    EXPECT_EQ(takeMoves(), "");
    EXPECT_EQ(placeOf(3), 3);

    // Whoever doesn't want to know whose turn comes when isn't told the next time either.
    EXPECT_TRUE(player.reads("四手"));
    player.tap("checkBoxIndexMask");
    player.tap("btnClose");
    player.pass(0.5);
    openLineUp();
    EXPECT_FALSE(player.reads("一手"));
}

TEST_F(Lineup, PutsEverybodyBackWhenTheServerDoesNotAgree) {
    enter(24, List{partner(1, 1), partner(4, 0)});
    openLineUp();
    // The last one stays.
    drag(middleOf(1), middleOf("ScrollListView"));
    EXPECT_TRUE(player.reads("至少应有1个伙伴上阵"));
    EXPECT_EQ(takeMoves(), "");

    player.server.refuse("2.11", 2);
    drag(rowOf(4), middleOf(1));
    EXPECT_EQ(takeMoves(), "70004>1");
    EXPECT_EQ(placeOf(1), 1);
    EXPECT_EQ(player.read("labelNum"), "1/5");

    // No answer comes while he is dragged on, and the drag goes on all the same.
    player.server.hold("2.11");
    drag(rowOf(4), middleOf(2));
    EXPECT_EQ(player.read("labelNum"), "2/5");
    engine().stage.touchBegan(middleOf(1));
    player.server.release("2.11");
    player.pass(1);
    EXPECT_EQ(player.read("labelNum"), "2/5");
    player.server.answer("2.11", Record{{"message", 1}});
    engine().stage.touchMoved(middleOf(3));
    engine().stage.touchEnded(middleOf(3));
    player.pass(1);
    EXPECT_EQ(placeOf(1), 3);
    EXPECT_EQ(placeOf(4), 0);
    EXPECT_EQ(player.read("labelNum"), "1/5");

    // A touch that the system takes away means nothing.
    takeMoves();
    engine().stage.touchBegan(middleOf(3));
    engine().stage.touchMoved(middleOf(2));
    engine().stage.touchCancelled();
    player.pass(1);
    EXPECT_EQ(takeMoves(), "");
}

TEST_F(Lineup, FollowsTheGuide) {
    enter(1, List{partner(1, 1), partner(4, 0)});
    openLineUp();
    session().get<EmbattleGuideData>() = {.baseId = 4, .targetName = "layCells2"};
    EXPECT_EQ(dynamic_cast<EmbattleView*>(session().get<GuideManager>().getInstance(EmbattleView::moduleName))
                  ->guideTarget("layCells2"),
              &player.look("Panel_2"));
    drag(rowOf(4), middleOf(1));
    EXPECT_EQ(takeMoves(), "");
    drag(rowOf(4), middleOf(2));
    EXPECT_EQ(takeMoves(), "70004>2");
    // A tap on somebody else doesn't take him away.
    player.tap(middleOf(1));
    EXPECT_EQ(takeMoves(), "");
}

TEST_F(Lineup, LightsBonds) {
    enter(30, List{partner(12, 1), partner(8, 0)});
    openLineUp();
    EXPECT_EQ(player.read("btnBonds"), "已点亮羁绊数：0个");
    drag(rowOf(8), middleOf(2));
    EXPECT_TRUE(player.reads("的羁绊"));
    EXPECT_EQ(player.read("btnBonds"), "已点亮羁绊数：2个");
    player.pass(5);
    EXPECT_FALSE(player.reads("的羁绊"));
    player.tap("btnBonds");
    const std::string bond = PartnerTables::getCharacterData(12).name + "： 医者与病号  攻击+7%";
    EXPECT_TRUE(player.reads(bond));
    player.tap("btnBonds");
    player.pass(0.1);
    EXPECT_FALSE(player.reads(bond));
}

TEST_F(Lineup, OverviewGoesFromOneToTheNext) {
    enter(12, List{partner(1, 1), partner(4, 3), partner(102, 0)});
    openLineUp();
    player.tap("btnOverview");
    player.pass(2);
    auto inFront = [&] { return player.look("selected").getParent()->find<Text>("labName")->getText(); };
    auto nameOf = [](int fatherid) { return PartnerTables::getCharacterData(fatherid).name; };
    // Both have five stars, so the higher number comes first; the last is in front. One place is free, and
    // the next opens later.
    EXPECT_EQ(inFront(), nameOf(1));
    EXPECT_TRUE(player.sees("btnAdd"));
    EXPECT_TRUE(player.reads("Lv18开启"));
    player.tap("rightBtnLayer");
    player.pass(1);
    EXPECT_EQ(inFront(), nameOf(4));
    // To the left comes the next; beyond the last there is nobody.
    for (const char* expected : {"沈青禾", "沈青禾"}) {
        player.drag({500, 360}, {100, 360});
        player.pass(1);
        EXPECT_EQ(inFront(), expected);
    }
    player.tap(nameOf(4));
    player.pass(1);
    EXPECT_EQ(inFront(), nameOf(4));
    player.drag({950, 280}, {950, 430});
    player.pass(1);
    EXPECT_EQ(inFront(), nameOf(1));
    // Whoever slides off a partner means nobody.
    player.drag({860, 493}, {735, 493});
    player.pass(1);
    EXPECT_EQ(inFront(), nameOf(1));

    // Somebody else joins in the line-up, and stands here when it closes.
    player.tap("btnAdd");
    player.pass(1);
    drag(rowOf(102), middleOf(2));
    player.tap("btnClose");
    player.pass(2);
    EXPECT_TRUE(player.reads(nameOf(102)));
    EXPECT_FALSE(player.sees("btnAdd"));
    player.tap("btnCulture");
    player.pass(1);
    EXPECT_EQ(viewsManager().getCurrentModuleName().module, "game.views.characters.CharacterView");
}

// Nobody stands there, or more than there are places for.
TEST_F(Lineup, OverviewTakesAnyLineUp) {
    const Value nobody = List{partner(4, 0)},
                many = List{partner(1, 1), partner(4, 2), partner(8, 3), partner(12, 4)};
    enter(1, nobody);
    for (const Value& partners : {nobody, many}) {
        player.server.answer("2.4", Record{{"partners", partners}});
        model<ModelRole>().reqListMercenary({});
        player.pass(0.5);
        auto* view = open<EmbattleMainView>();
        player.pass(2);
        for (const char* arrow : {"leftBtnLayer", "rightBtnLayer"}) {
            EXPECT_EQ(player.sees(arrow), partners.size() == many.size());
            if (player.sees(arrow)) player.tap(arrow);
        }
        player.drag({950, 280}, {950, 430});
        player.drag({500, 360}, {100, 360});
        player.pass(2);
        EXPECT_EQ(player.sees("selected"), partners.size() == many.size());
        // The town's buttons lie below, out of sight.
        constexpr Vec2 CHAT{39, 54};
        player.tap(CHAT);
        player.pass(1);
        EXPECT_EQ(viewsManager().getCurrentModuleName().module, EmbattleMainView::moduleName);
        view->close();
        player.pass(0.5);
    }
}

TEST_F(Lineup, SpecialLineUpIsItsOwn) {
    enter(12, List{partner(1, 1), partner(4, 2), partner(8, 0), partner(12, 0)});
    std::function<void(std::vector<LineUpMember>)> late;
    SpecialEmbattleView::show({.candidates = [&](auto take) { late = take; }});
    std::function<void(bool)> answered;
    std::string moves;
    bool hasBegun = false;
    SpecialEmbattleView::show({.candidates =
                                   [](auto take) {
                                       take({{.id = 70012, .fatherid = 12, .level = 10},
                                             {.id = 70008, .fatherid = 8, .level = 10},
                                             {.id = 70001, .fatherid = 1, .level = 10, .canJoin = false}});
                                   },
                               .change =
                                   [&](double id, int place, auto heard) {
                                       moves += Value(id).text() + ">" + std::to_string(place);
                                       answered = heard;
                                   },
                               .fight = [&](auto) { hasBegun = true; },
                               .tips = "上阵伙伴限制"});
    // What the first one still hears isn't shown here.
    late({{.id = 70004, .fatherid = 4, .level = 10, .position = 1}});
    player.pass(1);
    EXPECT_TRUE(player.reads("上阵伙伴限制"));
    EXPECT_EQ(player.read("labelNum0"), "3/4");
    EXPECT_EQ(player.read("labelNum1"), "0/3");
    player.tap("btnFight");
    EXPECT_TRUE(player.reads("当前无伙伴上阵!"));

    // The list has three in a row, by their stars and numbers: 1, 8, 12.
    const Vec2 list = middleOf("scrollList"), second = list + Vec2{0, 140}, third = second + Vec2{138, 0};
    drag(second - Vec2{138, 0}, middleOf(1));
    EXPECT_EQ(moves, "");
    drag(second, middleOf(1));
    EXPECT_EQ(moves, "70008>1");
    EXPECT_EQ(player.read("labelNum1"), "1/3");
    answered(false);
    player.pass(0.5);
    EXPECT_EQ(player.read("labelNum1"), "0/3");
    drag(second, middleOf(1));
    answered(true);
    player.pass(0.5);
    // Now he stands first in the list.
    drag(third, middleOf(3));
    answered(true);
    player.pass(0.5);
    EXPECT_TRUE(player.reads("的羁绊"));
    moves.clear();
    player.tap(middleOf(1));
    EXPECT_EQ(moves, "") << "a tap asks nothing";
    drag(middleOf(1), list);
    EXPECT_EQ(moves, "70008>0");
    player.tap("btnFight");
    EXPECT_TRUE(hasBegun);
    // The player's own line-up is as it was.
    EXPECT_EQ(placeOf(8), 0);
    EXPECT_EQ(placeOf(4), 2);
}

// Those who stand nowhere are told of in more ways than one.
TEST_F(Lineup, SpecialLineUpListsTheBestFirst) {
    enter(12, List{});
    model<ModelEmbattle>().initBaseInfo({.candidates = [](auto take) {
        take({{.id = 1, .fatherid = 8, .position = -1},
              {.id = 2, .fatherid = 1, .position = 12},
              {.id = 3, .fatherid = 4, .position = 10},
              {.id = 4, .fatherid = 12, .position = 3}});
    }});
    std::vector<int> order;
    for (const LineUpMember& member : model<ModelEmbattle>().listCharacters())
        order.push_back(member.fatherid);
    auto isBetter = [](int one, int other) {
        const auto rank = [](int id) { return std::pair(-PartnerTables::getCharacterData(id).stars, id); };
        return rank(one) < rank(other);
    };
    EXPECT_EQ(order.front(), 12);
    EXPECT_TRUE(std::is_sorted(order.begin() + 1, order.end(), isBetter));
}

// However steep the way is, and however often the server refuses.
TEST_F(Lineup, EverybodyCanBeDraggedToEveryPlace) {
    enter(60, List{partner(1, 1)});
    std::vector<LineUpMember> members;
    for (int id : {1, 2, 3, 4, 5, 8, 12, 13, 14})
        members.push_back({.id = 70000 + id, .fatherid = id, .level = 10});
    int moves = 0;
    SpecialEmbattleView::show({.candidates = [&](auto take) { take(members); },
                               .change =
                                   [&](double, int, auto answered) {
                                       moves++;
                                       answered(false);
                                   }});
    player.pass(1);
    auto& list = dynamic_cast<ListView&>(player.look("scrollList"));
    for (int who = 0; who < 9; who++)
        for (int place = 1; place <= 9; place++) {
            const Rect cell = list.placeOf(who);
            const int before = moves;
            drag(list.getContent().toScreen()({cell.x + cell.width / 2, cell.y + cell.height / 2}),
                 middleOf(place));
            EXPECT_EQ(moves, before + 1) << who << " to " << place;
        }
}

// A trial's team, as the server keeps it.
struct TrialTeam : Model {
    SpecialLineUp lineUp(int trial, int difficulty) {
        return {.candidates =
                    [=, this](auto take) {
                        send("18.1", Record{{"baseKey", trial}}, [=](const Value& answer) {
                            std::vector<LineUpMember> members;
                            for (const Value& one : answer["allows"].items())
                                members.push_back({.id = one["heroKey"].id(),
                                                   .fatherid = one["fatherId"].integer(),
                                                   .level = one["level"].integer(),
                                                   .position = one["position"].integer()});
                            take(members);
                        });
                    },
                .change =
                    [=, this](double id, int place, auto answered) {
                        send(
                            "18.2", Record{{"baseKey", trial}, {"heroKey", id}, {"position", place}},
                            [=](const Value& answer) { answered(succeeded(answer)); },
                            [=] { answered(false); });
                    },
                .fight =
                    [=](auto) {
                        requestFight({.service = "18.3",
                                      .fields = Record{{"baseKey", trial}, {"level", difficulty}},
                                      .cause = FIGHT_REASON_YINXIONGSHILIAN});
                    }};
    }
};

TEST_F(Lineup, TrialIsFoughtByItsOwnTeam) {
    player.enterTown(Player::VETERAN);
    auto& team = session().get<TrialTeam>();
    // Women only.
    SpecialEmbattleView::show(team.lineUp(3, 1));
    player.pass(1);
    EXPECT_FALSE(model<ModelEmbattle>().listCharacters().empty());
    for (const LineUpMember& member : model<ModelEmbattle>().listCharacters())
        EXPECT_EQ(PartnerTables::getCharacterData(member.fatherid).row["sexType"], 2);
    const Vec2 first = middleOf("scrollList") + Vec2{-138, 140};
    drag(first, middleOf(1));
    player.tap("btnBack");
    player.pass(1);
    SpecialEmbattleView::show(team.lineUp(3, 1));
    player.pass(1);
    EXPECT_EQ(player.read("labelNum1"), "1/5");
    player.tap("btnFight");
    player.passUntil("the battle begins",
                     [] { return viewsManager().getCurrentSceneName() == "FightScene"; });
}

TEST_F(Lineup, PreviewShowsPartnersAndNpcTeams) {
    player.enterTown(Player::VETERAN);
    CompetitionRoomBattlePreView::show(
        Record{{"formations", List{"1:4:30:5", "9:2:28:0", "5:2", "0:3:1:1",
                                   Record{{"position", 5}, {"fatherId", 7}, {"level", 3}, {"quality", 2}}}}});
    player.pass(1);
    EXPECT_TRUE(player.reads("Lv30"));
    player.tap(Vec2{540, 360});
    player.pass(1);
    EXPECT_TRUE(player.reads("Lv28"));
    player.tap(Vec2{60, 360});
    player.pass(1);
    EXPECT_FALSE(player.reads("Lv28"));
    CompetitionRoomBattlePreView::showTeam(1);
    player.pass(1);
}
