/*
 * Plays the question windows, prices, the count chooser, the shop cell, pages, figures and growing
 * log rows inside a running game. A test opens a window or adds a piece to the scene, lets game
 * time pass, taps buttons by name and compares what can be read with what the callbacks were told.
 * Windows need time to come and go, so the waits between a tap and an expectation are part of the
 * tests. Where the server takes part, its answers are refused, held back or set beforehand. Many
 * expected texts and numbers rest on the shipped tables and on the fixture's balance.
 */
#include "game/account/model_user.h"
#include "game/arena/questions.h"
#include "game/common/consumption_tips.h"
#include "game/common/count_chooser.h"
#include "game/common/head_item.h"
#include "game/common/long_text.h"
#include "game/common/pages.h"
#include "game/common/person.h"
#include "game/common/skeleton_animation.h"
#include "game/common/tabs.h"
#include "game/data/table_meta_helper.h"
#include "game/dungeons/questions.h"
#include "game/exchanges/questions.h"
#include "game/exploration/questions.h"
#include "game/friends/questions.h"
#include "game/harem/questions.h"
#include "game/items/model_prop.h"
#include "game/practice/questions.h"
#include "game/raid/questions.h"
#include "game/sect/questions.h"
#include "game/shops/goods_cell.h"
#include "game/shops/model_mall.h"
#include "game/shops/questions.h"
#include "game/stage/rich_text_ex.h"
#include "game/trials/questions.h"
#include "tests/support/player.h"

#include <gtest/gtest.h>

// The small windows and pieces that many rooms share, in a town where the player owns 120 diamonds.
namespace {
// The balance is part of many expectations below: 120 covers the dearest question at 100, and two
// pieces at 50 but not a third. It is set after enterTown(), so that the tests start from this sum
// whatever the town began with.
class CommonTest : public testing::Test {
protected:
    CommonTest() {
        player.enterTown();
        model<ModelUser>().setRoleResource(RESOURCE_CHONG_ZHI_BI, 120);
    }
    // Lets a window pop in.
    void settle() { player.pass(0.5); }
    Player player;
};
} // namespace

TEST_F(CommonTest, AQuestionIsAnsweredOnce) {
    int confirmed = 0;
    // The name holds `*` and `#`, which mark up rich text. Given as a piece of its own, with its
    // colour beside it, it must be shown letter by letter.
    const std::string name = "*小#f9970a";
    auto ask = [&] {
        ConsumptionTips::ask(
            {"是否花费", Price{RESOURCE_CHONG_ZHI_BI, 50}, "请", {name, color::_1ae032}, "喝茶?"},
            [&] { confirmed++; });
        settle();
    };
    ask();
    EXPECT_TRUE(player.reads("是否花费50请" + name + "喝茶?"));
    player.tap("btnCancel");
    EXPECT_EQ(confirmed, 0);
    // Cancelling has to take the window away as well as leave the counter alone.
    player.pass(0.1);
    EXPECT_FALSE(player.sees("btnConfirm"));

    ask();
    // The point is worked out before the first tap, because the button may be gone by the second.
    // Both taps then hit the same place on the screen, and only one may count.
    const Vec2 button = player.look("btnConfirm").toScreen()({80, 32});
    player.tap(button);
    player.tap(button);
    EXPECT_EQ(confirmed, 1);
}

// An earlier answer may come while the player reads what the next time costs.
TEST_F(CommonTest, NobodyPaysMoreThanHeHasRead) {
    int price = 20, confirmed = 0;
    // The wording is a function, so that it can be asked for again when the player confirms: a
    // changed price is shown anew, and an empty question ends the matter.
    auto wording = [&]() -> ConsumptionTips::Question {
        if (!price) return {};
        return {"是否花费", Price{RESOURCE_CHONG_ZHI_BI, static_cast<double>(price)}, "重置?"};
    };
    ConsumptionTips::ask(wording, [&] { confirmed++; });
    settle();
    // The window still says 20 when the price rises to 40. This tap must show the new price
    // instead of paying, and only the next one, made with 40 on the screen, confirms.
    price = 40;
    player.tap("btnConfirm");
    settle();
    EXPECT_EQ(confirmed, 0);
    EXPECT_TRUE(player.reads("是否花费40重置?"));
    player.tap("btnConfirm");
    settle();
    EXPECT_EQ(confirmed, 1);

    // Or there is nothing left to pay for.
    ConsumptionTips::ask(wording, [&] { confirmed++; });
    settle();
    // From here on the wording comes back empty. The window closes and the count stays at 1, so
    // the tap isn't taken as consent to something that costs nothing.
    price = 0;
    player.tap("btnConfirm");
    settle();
    EXPECT_EQ(confirmed, 1);
    EXPECT_FALSE(player.sees("btnConfirm"));
}

TEST_F(CommonTest, PricesAreReadFromTheTables) {
    // A price is written as type:amount or type:key:amount: "1:50" is 50 of currency 1, and
    // "1:11:5" is 5 of currency 11. An empty text, or entry 6 of CHALLENGE_RESETS_STRING, gives
    // currency 0 and amount 0 instead of an error. The last parameter is split at `|`, so that
    // separator is passed along.
    const struct {
        Price price;
        int currency;
        double amount;
    } prices[] = {{Price::of("1:50"), 1, 50},
                  {Price::of("1:11:5"), 11, 5},
                  {Price::of({}), 0, 0},
                  {Price::inParameter("CONTEST_CONFIG_STRING", 3), 1, 28},
                  {Price::inParameter("CHALLENGE_RESETS_STRING", 5), 1, 200},
                  {Price::inParameter("CHALLENGE_RESETS_STRING", 6), 0, 0},
                  {Price::inParameter("BEAUTY_SEIZE_CONFIG", 6, '|'), 1, 100}};
    for (auto& [price, currency, amount] : prices) {
        EXPECT_EQ(price.currency, currency);
        EXPECT_EQ(price.amount, amount);
    }
    // Multiplying changes the amount alone: 3 pieces taken twice are 6, while name, icon and owned
    // number still belong to item 7002.
    const Price elixirs = Price::of("2:7002:3") * 2;
    EXPECT_EQ(elixirs.amount, 6);
    EXPECT_EQ(elixirs.getName(), TableMetaHelper::getRow(DIC_PROP_COST, 7002)["name"].text());
    EXPECT_EQ(elixirs.getIcon(), "res/icon/item_7002.jpg") << "a thing without a small picture";
    EXPECT_EQ(Price::of("2:5001:80").getIcon(), "res/head/partner_1.png") << "the shards of a partner";
    EXPECT_EQ(elixirs.getOwned(), model<ModelProp>().getPropNum(7002));
    EXPECT_EQ(Price::of("1:3:5").getIcon(), "") << "a resource without one";
    // The first number is the base, and the second is added for each earlier reset: 20 + 2 * 5 =
    // 30.
    EXPECT_EQ(getResetPrice("20:5", 0), 20);
    EXPECT_EQ(getResetPrice("20:5", 2), 30);
}

TEST_F(CommonTest, RoomsAskWithTheirPrices) {
    int confirmed = 0;
    auto confirm = [&] { confirmed++; };
    const Value point = TableMetaHelper::getRow(DIC_COPY_POINT, 1);
    // The questions take the number of resets as a function, so a fixed count has to be wrapped.
    auto times = [](int resets) { return [resets] { return resets; }; };
    // Each row opens a question and gives the text it must show. The callback only counts and
    // spends nothing, so the same balance serves one row after the other.
    const struct {
        std::function<void()> ask;
        const char* reads;
    } questions[] = {
        {[&] { askForSkillPoints(confirm); }, "是否花费20兑换10技能点?"},
        {[&] { askForChallenge(confirm); }, "是否花费28购买1次挑战次数?"},
        {[&] { askToEndCooling(confirm); }, "是否花费50消除冷却时间?"},
        {[&] { askForDailyAttempt(1, confirm); }, "是否花费50购买挑战次数1次?\n今日可购买次数还剩(0/1)"},
        {[&] { askToResetHiddenFamily(times(2), true, confirm); }, "是否花费100重置?"},
        {[&] { askToResetPoint(point, times(2), confirm); }, "是否花费30重置副本扫荡次数？"},
        {[&] { askToEndCapturePause(confirm); }, "是否花费100清除冷却时间？"},
        {[&] { askToClearMark(confirm); }, "是否花费30钻石清除留名？"},
        {[&] { askToResetArea(TableMetaHelper::getRow(DIC_EXPLORE, 1), times(0), confirm); },
         "是否花费20重置探险进度？"},
        {[&] {
             askToUpgradeSlot(2, {1, 88}, 600, 780, {}, confirm);
         },
         "是否花费88升级训练位2\n每小时获得经验600 → 780"},
        {[&] { askToPromote("小满", false, confirm); }, "是否将宗门成员小满\n提升为副门主?"},
        {[&] {
             // The price is meant per hour: 2 of currency 11 for 12 hours make the 24 in the text.
             askToExplore("中级探索", 12, {11, 2}, confirm);
         },
         "中级探索12小时,需花费24?"},
        {[&] {
             // The record brings the keys and the price of 25. The name and the x5 in the expected
             // text aren't in it, so they have to come from the tables.
             askToBuy(*Goods::of(Record{{"baseMallKey", 3}, {"fatherKey", 7002}, {"priceString", "1:25"}}),
                      confirm);
         },
         "是否花费25购买九转金丹x5"}};
    int asked = 0;
    for (auto& [ask, text] : questions) {
        ask();
        settle();
        EXPECT_TRUE(player.reads(text)) << text;
        player.tap("btnConfirm");
        // The running total demands exactly one confirmation for each row.
        EXPECT_EQ(confirmed, ++asked) << text;
        // Lets the window leave, since the next question has a button of the same name.
        player.pass(0.1);
    }

    // What can't be paid, or is over for today, isn't asked; what is free is done at once.
    askToResetHiddenFamily(times(0), false, confirm);
    // No window and no tap here: the call itself has already confirmed.
    EXPECT_EQ(confirmed, ++asked);
    askToResetHiddenFamily(times(5), true, confirm);
    player.pass(0.1);
    EXPECT_TRUE(player.reads("今日次数已用完"));
    // The condition "210:2" isn't met by this player and turns into a hint that names the VIP
    // level needed.
    askForAnotherCard(Record{{"condition", "210:2"}, {"pay", "1:1:20"}}, confirm);
    player.pass(0.1);
    EXPECT_TRUE(player.reads("VIP等级需达到2"));
    // One diamond short of the 28 that a challenge costs, so the refusal comes in place of the
    // window.
    model<ModelUser>().setRoleResource(RESOURCE_CHONG_ZHI_BI, 27);
    askForChallenge(confirm);
    player.pass(0.1);
    EXPECT_TRUE(player.reads("您的钻石不足"));
    EXPECT_FALSE(player.sees("btnConfirm"));
    // This question is shown even to somebody who can't pay. The balance is checked at the tap,
    // with a slightly different wording, and the callback must not run.
    askToResetHiddenFamily(times(1), true, confirm);
    settle();
    player.tap("btnConfirm");
    EXPECT_TRUE(player.reads("你的钻石不足"));
    EXPECT_EQ(confirmed, asked);
}

TEST_F(CommonTest, ThePlayerChoosesHowMany) {
    std::vector<int> chosen;
    // The chooser hands over the count together with a function that takes the outcome. Keeping
    // that function here lets the test decide when and how a purchase ends.
    CountChooser::Answer answer;
    CountChooser::Choice choice{.thing = TableMetaHelper::getRow(DIC_PROP_COST, 7101),
                                .count = "x5",
                                .price = {RESOURCE_CHONG_ZHI_BI, 50},
                                .chosen = [&](int count, CountChooser::Answer then) {
                                    chosen.push_back(count);
                                    answer = std::move(then);
                                }};
    CountChooser::choose(choice);
    settle();
    // With 120 diamonds at 50 each the count stays between 1 and 2: minus does nothing at 1, the
    // second plus does nothing at 2, and two pieces cost 100.
    player.tap("btnJian");
    EXPECT_EQ(player.read("labNum"), "1");
    player.tap("btnJia");
    player.tap("btnJia");
    EXPECT_EQ(player.read("labNum"), "2");
    EXPECT_EQ(player.read("labPrice"), "100");

    // The second tap is swallowed while the first purchase waits for its answer, so there is a
    // single entry of 2.
    player.tap("btnBuy");
    player.tap("btnBuy");
    EXPECT_EQ(chosen, std::vector{2});
    // A failure is told to the player, and the window stays open with a button that works again;
    // success closes it.
    answer(false);
    player.pass(1.2);
    EXPECT_TRUE(player.reads("购买失败,请重试"));
    player.tap("btnBuy");
    EXPECT_EQ(chosen.size(), 2);
    answer(true);
    player.pass(0.1);
    EXPECT_FALSE(player.sees("btnBuy"));
    // An answer that comes after the window has gone is welcome, too.
    answer(true);

    // One short of a single piece. The count falls to 0, yet the label goes on showing the price
    // of one, and buying ends in a hint without `chosen` being called.
    choice.money = 49;
    CountChooser::choose(choice);
    settle();
    EXPECT_EQ(player.read("labNum"), "0");
    EXPECT_EQ(player.read("labPrice"), "50");
    player.tap("btnBuy");
    EXPECT_EQ(chosen.size(), 2);
    EXPECT_TRUE(player.reads("您的钻石不足"));

    choice.price = {RESOURCE_SKILL_POINT, 50};
    CountChooser::choose(choice);
    settle();
    // The currency's name follows the number in place of an icon.
    EXPECT_EQ(player.read("labPrice"), "50技能点") << "which has no picture";
}

TEST_F(CommonTest, AShopSellsWhatIsLeft) {
    const int key = 203, item = 7108;
    auto record = [&](int limit, int bought) {
        return Record{
            {"baseMallKey", key}, {"fatherKey", item}, {"limitCount", limit}, {"haveCount", bought}};
    };
    // A mall key that the tables don't know gives no goods at all, so the result has to be tested
    // before it is used.
    EXPECT_FALSE(Goods::of(Record{{"baseMallKey", 99999}, {"fatherKey", item}}));
    auto goods = Goods::of(record(2, 1));
    // Limit and price are overwritten before the cell is made. With 1 of 3 bought, 2 are left,
    // while 120 diamonds would pay for 12 at 10 each, so it is the limit that bounds btnMax.
    goods->limit = 3;
    goods->price = {RESOURCE_CHONG_ZHI_BI, 10};
    // The cell knows nothing of the mall. It is given a function that sells, and this one passes
    // `answer` on to the request, which is how the window learns the outcome.
    auto* cell =
        engine().stage.getScene()->add<GoodsCell>(goods, [](const Goods& sold, int count, auto answer) {
            model<ModelMall>().getbuyMallOutfit_REQ(sold.key, count, answer);
        });
    cell->setOrder(9);
    cell->setPosition(100, 100);
    EXPECT_EQ(player.read("labRate"), "1/3");

    // Three attempts from one window: the first is refused, the second hears nothing for 13
    // seconds, the third is answered. After the first two the window must still be there with a
    // working button.
    player.server.refuse("16.1", 101);
    player.tap("cellLayer");
    settle();
    player.tap("btnMax");
    player.tap("btnBuy");
    player.pass(0.5);
    EXPECT_EQ(player.read("labRate"), "1/3");
    player.server.hold("16.1");
    player.tap("btnBuy");
    player.pass(13);
    player.server.release("16.1");
    player.pass(1);
    player.server.answer("16.1", Record());
    player.tap("btnBuy");
    player.pass(0.5);
    EXPECT_FALSE(player.sees("btnBuy"));
    // The last request asks for the 2 that were left, and 1 + 2 makes 3/3. A cell that is sold out
    // no longer opens the window.
    EXPECT_EQ(player.server.received("16.1").back().fields["buyNnum"], 2);
    EXPECT_EQ(player.read("labRate"), "3/3");
    player.tap("cellLayer");
    EXPECT_FALSE(player.sees("btnBuy"));
}

TEST_F(CommonTest, EveryShopHasItsOwnNews) {
    auto& mall = model<ModelMall>();
    std::string news;
    // `name` is captured by value, because the loop variable is gone by the time the event comes.
    for (News name :
         {ModelMall::OPEN_ARENA_MALL, ModelMall::OPEN_HIDEFAMILY_MALL, ModelMall::OPEN_MAINSCENE_MALL,
          ModelMall::REFRESH_ARENA_MALL, ModelMall::REFRESH_HIDEFAMILY_MALL})
        mall.events.bind(name, [&news, name] { news += std::string(name.name) + " "; });
    player.server.answer("16.2", Record());
    // Four shops are opened but only three names are expected, so one of these types brings none
    // of the bound events.
    for (int type : {1, 2, 3, 4}) mall.getOpen_REQ(type);
    player.pass(1);
    for (int type : {1, 3}) mall.refresh_REQ(type);
    player.pass(1);
    EXPECT_EQ(news, "OPEN_ARENA_MALL OPEN_HIDEFAMILY_MALL OPEN_MAINSCENE_MALL REFRESH_ARENA_MALL "
                    "REFRESH_HIDEFAMILY_MALL ");
}

TEST_F(CommonTest, APageIsMadeOnceAndKnowsWhenItIsThere) {
    std::string news;
    // Notes its comings and goings: + for entering, - for leaving, ! for the cleanup at the end.
    // It keeps a reference to `news`, which must outlive the page.
    struct Page : Node {
        Page(std::string name, std::string& news) : name(std::move(name)), news(news) { setSize({300, 200}); }
        void onEnter() override { news += "+" + name; }
        void onExit() override { news += "-" + name; }
        void onCleanup() override { news += "!" + name; }
        std::string name, &news;
    };
    // Gives a maker and not a page, so that Pages can put off the making until a page is first
    // shown.
    auto page = [&](const char* name) {
        return [&news, name] { return std::make_shared<Page>(name, news); };
    };
    for (bool slides : {false, true}) {
        news.clear();
        auto* pages =
            engine().stage.getScene()->add<Pages>(Pages::Makers{page("a"), page("b"), page("c")}, slides);
        // Pages are counted from 1. Showing 2 a second time must leave no trace, and going back to
        // 1 must bring the same page in again.
        for (int number : {1, 2, 2, 1}) {
            pages->show(number);
            player.pass(0.5);
        }
        // Page 3 was never shown and therefore never made.
        EXPECT_EQ(pages->getPage(3), nullptr);
        EXPECT_EQ(pages->getPage(1)->getPosition().y, 0);
        pages->remove();
        // Without sliding the old page leaves before the new one enters, -a+b. With sliding both
        // are there for a while, +b-a. The `!` marks stand at the end because a page that is
        // merely hidden is kept until remove().
        EXPECT_EQ(news, slides ? "+a+b-a+a-b-a!b!a" : "+a-a+b-b+a-a!b!a");
    }
}

TEST_F(CommonTest, AFigureHangsByItsHead) {
    Node& scene = *engine().stage.getScene();
    float x = 150;
    for (int partner : {1, 6}) {
        auto* figure = scene.add<SkeletonAnimation>(TableMetaHelper::getRow(DIC_BASE_PARTNER, partner), true);
        figure->setOrder(9);
        figure->setPosition(x, 600);
        // The bone's place is converted from the animation's coordinates to the figure's. Zero
        // means that the figure's own position is the place of this bone, for either partner.
        const Vec2 head = figure->animation->toParent()(figure->animation->getBonePosition("zhxd"));
        EXPECT_NEAR(head.x, 0, 0.01);
        EXPECT_NEAR(head.y, 0, 0.01);
        figure->setAnimation();
        figure->setTapEnabled(true);
        // The body hangs down from the height of 600, so a tap 200 lower hits it. The figure
        // answers with ch1 and is back at npc_daiji within 5 seconds.
        player.tap(Vec2{x, 400});
        EXPECT_EQ(figure->animation->getAnimation(), "ch1");
        player.pass(5);
        EXPECT_EQ(figure->animation->getAnimation(), "npc_daiji");
        x += 300;
    }
    // Nothing is expected of the two heads; it is enough that building and drawing them with these
    // settings goes through.
    auto* head = scene.add<HeadItem>(TableMetaHelper::getRow(DIC_BASE_PARTNER, 1));
    head->setOrder(9);
    head->setPosition(700, 400);
    head->setQuality(8);
    head->setLevel(35);
    head->setStarNum(4);
    auto other = HeadItem::ofPlayer(1);
    other->setPosition(860, 400);
    other->setLevel(7);
    other->loadEffect(5);
    scene.addChild(other, 9);
    player.pass(0.3);
}

TEST_F(CommonTest, ALogIsAsHighAsItsTexts) {
    Cell cell(Record{{"size", List{300, 60}},
                     {"children",
                      List{Record{{"name", "text"}, {"size", List{200, 24}}, {"left", 10}, {"top", 10}},
                           Record{{"name", "time"}, {"size", List{60, 24}}, {"right", 10}, {"top", 10}},
                           Record{{"name", "below"}, {"size", List{60, 16}}, {"left", 10}, {"bottom", 4}}}}},
              {300, 0});
    // Heights count upwards from the bottom edge, so the distance from the top has to be worked
    // out. That distance must stay the same when the cell grows.
    auto fromTop = [&](const char* name) {
        return cell.getSize().height - cell.getWidget(name).getPosition().y;
    };
    const float time = fromTop("time");
    growWithText(cell, "text", newRichText("短", 20));
    EXPECT_EQ(cell.getSize().height, 60);
    // 31 characters of size 20 in a width of 200 take about four lines, which no longer fit into a
    // height of 60.
    growWithText(cell, "text",
                 newRichText("山谷里的雪下了整整三天三夜，谁也没有看见那只白色的狐狸从哪里来", 20));
    EXPECT_GT(cell.getSize().height, 90);
    EXPECT_EQ(fromTop("time"), time);
    // What hangs at the bottom keeps its 4 from the lower edge, and the text keeps its 10 from the
    // upper one.
    EXPECT_EQ(cell.getWidget("below").boundingBox().y, 4);
    EXPECT_EQ(cell.getWidget("text").boundingBox().y + cell.getWidget("text").getSize().height,
              cell.getSize().height - 10);
}

TEST_F(CommonTest, SomebodyElseIsHereOrHasBeenAwayForAWhile) {
    // No absence given means present. Otherwise the time is rounded down to its largest unit: 3
    // hours and 5 seconds read as 3 hours.
    EXPECT_EQ(presenceOf({}), "在线");
    EXPECT_EQ(presenceOf({.away = 3 * 3600 + 5}), "离线3小时");
    // The clocks of two machines differ.
    EXPECT_EQ(presenceOf({.away = -7}), "离线0秒");
    Cell row(Record{{"style", "person"}}, {400, 0});
    showPerson(row, {.avatar = 1, .name = "顾长风", .level = 17});
    EXPECT_EQ(row.getWidget("head").getChildren().size(), 1u);
}
