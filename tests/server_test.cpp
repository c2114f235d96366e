/*
 * Runs the local server inside the test process and plays against it, mostly through the same
 * models and windows that a player's client uses. A request goes out through a client model, the
 * test's clock is moved on until the answer is back, and then either the server's role or the
 * client's copy of it is checked. Because the two sides are separate, a change made directly on
 * the server needs a moment to pass before the client shows it. Later tests stop servers and read
 * their folders again, or speak to the ports with bare sockets, where real time has to be waited
 * for.
 */
#include "engine/base/files.h"
#include "engine/net/tcp_client.h"
#include "game/account/model_user.h"
#include "game/activities/model_activity.h"
#include "game/data/tables.h"
#include "game/link/model.h"
#include "game/link/socket_controller.h"
#include "game/partners/model_role.h"
#include "game/session/def_modules.h"
#include "game/text/texts.h"
#include "localserver/arena_ladder.h"
#include "localserver/growth.h"
#include "tests/support/faults.h"
#include "tests/support/other_player.h"
#include "tests/support/player.h"

#include <gtest/gtest.h>

#include <arpa/inet.h>
#include <cmath>
#include <filesystem>
#include <list>
#include <map>
#include <set>
#include <sys/socket.h>
#include <thread>
#include <unistd.h>

// gtest builds this fixture anew for each test, so each starts with a player and a server of its
// own. role() reads what the server holds and amount() what the client believes; comparing the two
// is how a test notices a push that went missing.
class ServerTest : public testing::Test {
protected:
    // The using line makes send public here, so that a test can ask a service for which no model
    // has a method.
    struct Asking : Model {
        using Model::send;
    };

    // Makes a call out of an asynchronous request: the callback fills a local value, and time
    // passes until that value is something. It has to wait before returning, since the callback
    // writes into this very call's variable.
    Value ask(const std::string& service, const Value& fields = {}) {
        Value heard;
        model<Asking>().send(service, fields, [&](const Value& answer) { heard = answer; });
        player.passUntil(service + " is answered", [&] { return !heard.isNothing(); });
        return heard;
    }
    Role& role() { return player.server.role(); }
    // This is the client's number. After a change made on the server itself it stays old until the
    // player has passed some time.
    static double amount(int resource) { return model<ModelUser>().getRoleResource(resource); }

    Player player;
};

// The cost has two parts, 300 of resource 2 and 4 of item 7000, and the player starts with 5 of
// that item. The first payment leaves 1, so the second fails at the item and must not have taken
// the gold that stands before it.
TEST_F(ServerTest, ACostIsTakenWholeOrNotAtAll) {
    player.enterTown();
    const Value cost = "1:2:300#2:7000:4";
    // Puts a handler of the test's own behind 5.2, with the number of payments taken from the
    // request. Its empty record reaches the client with the message DONE, and a refusal thrown by
    // pay arrives as a message too.
    player.server.on("5.2", [=](Role& role, const Value& fields) {
        role.pay(cost, fields["giftCode"].number());
        return Record();
    });
    const double gold = amount(RESOURCE_YOU_XI_BI);
    EXPECT_EQ(ask("5.2", Record{{"giftCode", 1}})["message"], DONE);
    EXPECT_EQ(amount(RESOURCE_YOU_XI_BI), gold - 300);
    EXPECT_EQ(role().itemCount(7000), 1);
    EXPECT_EQ(ask("5.2", Record{{"giftCode", 1}})["message"], TOO_LITTLE);
    // A thousand payments need 300000 gold. Gold comes first in the cost, so the message is
    // TOO_LITTLE plus the number of that resource, while an item that is short is reported by
    // TOO_LITTLE alone.
    EXPECT_EQ(ask("5.2", Record{{"giftCode", 1000}})["message"], TOO_LITTLE + RESOURCE_YOU_XI_BI);
    EXPECT_EQ(amount(RESOURCE_YOU_XI_BI), gold - 300);
}

// A count comes from the client and gets multiplied with prices and goods. With -1 a price of 300
// would become a gift of 300, so pay itself refuses it as well, whatever a service has checked
// before.
TEST_F(ServerTest, CountsAreWholeAndAboveNothing) {
    player.enterTown();
    for (const Value& count : {Value(-5), Value(1.99), Value(0), Value("two"), Value(std::nan(""))})
        EXPECT_EQ(ask("11.3", Record{{"baseOutfitId", 7000}, {"count", count}})["message"], WRONG);
    // The five from the start are still there, so none of the refused requests took a part of
    // them.
    EXPECT_EQ(role().itemCount(7000), 5);
    EXPECT_THROW(role().pay("1:2:300", -1), Refusal);
}

// LEAST is the smallest 32-bit integer. It has no positive counterpart in that type, so negating
// it or subtracting one would overflow; a lookup has to refuse it like any other unknown key.
TEST_F(ServerTest, NumbersThatNothingHasAreRefused) {
    player.enterTown();
    constexpr double LEAST = -2147483648;
    EXPECT_EQ(ask("8.10", Record{{"baseKey", LEAST}})["message"], WRONG);
    EXPECT_EQ(ask("20.5", Record{{"baseKey", 1}, {"rIndrx", LEAST}})["message"], WRONG);
    // This service has a message of its own for a player who doesn't exist.
    EXPECT_EQ(ask("2.19", Record{{"roleKey", LEAST}})["message"], 121001);
}

// Alternatives are separated by $ and end with their weight. Here the weights are 3000, 1000 and
// 0, so of 400 draws about 300 bring one piece, 100 bring two, and the third alternative doesn't
// come.
TEST_F(ServerTest, OneOfSeveralAlternativesComesDrawnEachTime) {
    player.enterTown();
    std::map<std::string, int> came;
    for (int i = 0; i < 400; i++) came[role().give("1:2:1#2:7102:1:3000$2:7102:2:1000$2:7001:1:0")]++;
    EXPECT_EQ(came.size(), 2u);
    // The spread of such a count is the root of 400 * 0.75 * 0.25, about 8.7. A tolerance of 45 is
    // more than five times that, so chance alone hardly ever fails the test.
    EXPECT_NEAR(came["1:2:1#2:7102:1"], 300, 45);
    EXPECT_NEAR(came["1:2:1#2:7102:2"], 100, 45);
    // Each of many has its own luck.
    const Value many = sumAwards(role().give("2:7103:1:5000#2:7102:1:3000$2:7102:2:1000", 400));
    // A part without alternatives has its weight out of ten thousand: 5000 is one half, so 400
    // tries bring about 200. The alternatives bring 1 * 0.75 + 2 * 0.25 = 1.25 pieces a try, so
    // about 500.
    EXPECT_NEAR(many[0][2].number(), 200, 45);
    EXPECT_NEAR(many[1][2].number(), 500, 45);
}

// So a window that shows an answer can say what was before.
TEST_F(ServerTest, NewsFollowTheAnswerThatBringsThem) {
    player.enterTown();
    std::string heard;
    // The listener and the answer's callback write into the same string, which makes their order
    // visible.
    model<SocketController>().socket.listenServiceEvent("2.101", [&](const Value&) { heard += "news "; });
    model<Asking>().send("11.3", Record{{"baseOutfitId", 7000}}, [&](const Value&) { heard += "answer "; });
    player.pass(0.5);
    EXPECT_EQ(heard, "answer news ");
}

// One award names several kinds of things, and the string of pushes fixes both their order and
// that each is sent once. The last part has a weight of 0 and must bring nothing.
TEST_F(ServerTest, AnAwardBringsWhateverItNames) {
    player.enterTown();
    std::string pushed;
    // The lambda takes push by value, because the loop's variable is gone by the time the event
    // comes.
    for (const char* push : {"2.101", "2.108", "7.100", "11.100", "11.101", "24.100"})
        model<SocketController>().socket.listenServiceEvent(
            push, [&, push](const Value&) { pushed += std::string(push) + " "; });
    // give changes the role and returns the text of what really came; show takes that text, not
    // the one that was asked for.
    role().show(role().give("1:2:800#2:7001:2#3:2:1#4:1001:1#5:1001:1#2:7002:5:0"));
    player.pass(0.1);
    EXPECT_EQ(pushed, "2.101 11.100 2.108 24.100 7.100 11.101 ");
    EXPECT_EQ(role().partner(2)["level"], 1);
    EXPECT_GT(role().partner(2)["combat"].number(), 1000);
    EXPECT_EQ(role().itemCount(7002), 0);
    // Partner 2 is there already, so a second one is turned into 50 of item 5002, and the returned
    // text says so.
    EXPECT_EQ(role().give("3:2:1"), "2:5002:50");
    EXPECT_EQ(role().itemCount(5002), 50);
}

// 211 points lift the player from level 1 to 10. Each of the 9 levels gained brings 25 stamina,
// 225 together, so the levels must be rewarded singly even if one award jumps over several.
TEST_F(ServerTest, ExperienceMakesLevelsAndTheseOpenModules) {
    player.enterTown();
    auto& user = model<ModelUser>();
    EXPECT_FALSE(user.isModuleOpen(MODULE_ARENA));
    const double stamina = amount(RESOURCE_TI_LI);
    player.server.give("1:10:211");
    player.pass(0.1);
    EXPECT_EQ(user.getLevel(), 10);
    EXPECT_EQ(amount(RESOURCE_TI_LI), stamina + 9 * 25);
    EXPECT_TRUE(user.isModuleOpen(MODULE_ARENA));
    EXPECT_FALSE(user.isModuleOpen(MODULE_HAREM));
    // This module also depends on the story, which a level alone doesn't fulfil. The index is set
    // directly here, so the check for modules to open has to be called afterwards.
    role().set("storyIndex", 2);
    role().openModules();
    player.pass(0.1);
    EXPECT_TRUE(user.isModuleOpen(MODULE_HAREM));
}

// The hero stands alone in the line-up at first, so the role's strength equals his. A million of
// resource 3 is far more than he can use, and he stops at level 8 until the team itself rises.
TEST_F(ServerTest, PartnersGrowAsFarAsTheTeamLets) {
    player.enterTown();
    const double combat = role().partner(1)["combat"].number();
    EXPECT_EQ(role()["combat"], combat);
    player.server.give("1:3:1000000");
    player.pass(0.1);
    EXPECT_EQ(role().partner(1)["level"], 8);
    // Who was full rises with the team.
    player.server.give("1:10:211");
    // No time has to pass before this check, as role() reads the server's own state.
    EXPECT_EQ(role().partner(1)["level"], 9);
    // Merges the given fields into the partner and counts his strength anew. The client must then
    // show the same number as the server.
    role().partnerChanged(1, Record{{"realm", 11}, {"quality", 2}});
    player.pass(0.1);
    EXPECT_GT(role().partner(1)["combat"].number(), combat);
    EXPECT_EQ(model<ModelUser>().getRoleValue("combat"), role().partner(1)["combat"]);
}

// A slot of gear reads as the item and its state, such as 1301:4. Two herbs alone bring state 4
// and the recipes state 6, and in both cases the change of an item has to refresh the slots
// without anybody asking for it.
TEST_F(ServerTest, APillCanBeMadeAsSoonAsNothingIsMissing) {
    constexpr int PILL = 1301, HERB = 1201, RECIPE = 8301, WITH_IT = 7;
    player.enterTown();
    role().partnerChanged(1, Record{{"quality", WITH_IT}, {"level", 28}});
    // Looks the partner up again at each call, since his slots are written anew, and demands
    // exactly one slot with that text.
    auto reads = [&](const std::string& slot) {
        return std::ranges::count(role().partner(1)["equips"].items(), Value(slot)) == 1;
    };
    role().changeItem(HERB, 2);
    EXPECT_TRUE(reads(std::to_string(PILL) + ":4"));
    role().changeItem(RECIPE, 5);
    EXPECT_TRUE(reads(std::to_string(PILL) + ":6"));
}

// Whatever a growth window promises is there in a fight, and in the strength that is shown.
TEST_F(ServerTest, WhatGrowthPromisesCounts) {
    player.enterTown(Record{{"level", 20}});
    role().give("3:12:1#3:8:1#5:1001:1#1:2:900000");
    // These values are no snapshots: they share the role's records, so later changes on the server
    // are read through them. That is why the numbers to compare with are kept as a pair in before.
    const Value hero = role().partner(1), healer = role().partner(12);
    role().partnerChanged(1, Record{{"level", 20}});
    // The first number is the attack, the second the strength that is shown. Most steps below
    // check both, because a bonus could reach one and miss the other.
    auto values = [&](const Value& partner) {
        return std::pair(partner["attack"].number(), partner["combat"].number());
    };

    // The common skill raises the strength alone, the passive one what it names.
    auto before = values(hero);
    // The price of both lessons is covered by the 900000 gold given above.
    ask("6.1", Record{{"cId", hero["id"]}, {"skillKey", hero["skills"][0]["id"]}});
    EXPECT_EQ(values(hero).first, before.first);
    EXPECT_GT(values(hero).second, before.second);
    before = values(hero);
    ask("6.1", Record{{"cId", hero["id"]}, {"skillKey", hero["skills"][2]["id"]}});
    // Exactly 9 more, measured from the values after the first skill, so the two lessons can't be
    // mistaken for each other.
    EXPECT_EQ(values(hero).first, before.first + 9);

    // A companion's friendship helps those in the line-up.
    before = values(hero);
    const auto other = values(healer);
    // Written straight into the server's data, so nothing notices it until refreshPartners counts
    // again. The healer isn't in the line-up yet, and his values have to stay the same.
    role().own("10.0")["beautys"].find("beautyKey", 2).set("intimateLv", 6);
    role().refreshPartners();
    EXPECT_EQ(values(hero).first, before.first + 30);
    EXPECT_EQ(values(healer), other);

    // A bond makes both stronger as soon as they stand there together.
    ask("2.11", Record{{"partnerId", healer["id"]}, {"position", 5}});
    // Taken when the healer already stands in the line-up. Otherwise what he gains by joining
    // would be mixed up with what the bond brings when partner 8 follows.
    const double alone = healer["combat"].number();
    ask("2.11", Record{{"partnerId", role().partner(8)["id"]}, {"position", 8}});
    EXPECT_GT(healer["combat"].number(), alone);

    // Percentages of divine equipment.
    Value piece = role().own("7.2")["panoplys"][0];
    ask("7.6", Record{{"ownerKey", 1}, {"panoplyKey", piece["panoplyKey"]}});
    // Replaces whatever was rolled for this piece by known attributes. The piece is shared with
    // the role's data, so partnerChanged below counts with them.
    piece.set("attributes", "3:16#26:2.5");
    before = values(hero);
    role().partnerChanged(1);
    EXPECT_GT(values(hero).second, before.second);
    // Attribute 26 must arrive as guard in a fight, and with its fraction: 2.5 must not become 2.
    EXPECT_EQ(partnersInLineUp(List{hero}, "", 1).fighters[0].guard, 2.5);
}

// The loop asks before it raises anything. So the face is refused once with no friendship at all
// and once with the wrong companion at 7, and is given only after the right one has got there too.
TEST_F(ServerTest, ACompanionsFaceIsWonWithHerAlone) {
    constexpr int FACE = 17, HERS = 11, ANOTHERS = 2, NEAR = 7;
    player.enterTown();
    for (int companion : {ANOTHERS, HERS}) {
        EXPECT_NE(ask("2.16", Record{{"avatarKey", FACE}})["message"], DONE);
        role().own("10.0")["beautys"].find("beautyKey", companion).set("intimateLv", NEAR);
    }
    EXPECT_EQ(ask("2.16", Record{{"avatarKey", FACE}})["message"], DONE);
}

// Each is told beside the realm that brings it.
TEST(Growth, EveryTalentMakesSomebodyStrongerAndIsKnownInFights) {
    for (const Value::Entry& entry : LocalServer::table(DIC_UP_JINGJIE).fields()) {
        const Value row = entry.value;
        // Rows without extraString bring no talent, so there is nothing to compare for them.
        if (!row.has("extraString")) continue;
        EXPECT_GT(strengthOf(row["extraString"]), 0) << row["unlockDetails"].text();
        Value partner = grownPartner(row["baseId"], 60);
        // Puts the partner at a realm, counts his attributes anew for it and lets him line up
        // alone. Both calls change the same partner, but each returns a fighter copied out of its
        // own line-up, so the later call doesn't touch the earlier result.
        auto fighter = [&](const Value& realm) {
            partner.merge(Record{{"realm", realm}, {"position", 1}});
            partner.merge(attributesOf(partner));
            return partnersInLineUp(List{partner}, "", 1).fighters[0];
        };
        const Combatant after = fighter(row["reamIndex"]), before = fighter(row["reamIndex"].integer() - 1);
        // Which of these values a talent raises differs from row to row. Their sum grows whichever
        // it is, and a talent that fights ignore leaves it unchanged.
        auto others = [](const Combatant& one) {
            return one.power + one.moreHits + one.harm + one.guard + one.healing + one.toCrit + one.toResist +
                   one.toDodge + one.toHit + one.toHealWell + one.leftBehind + one.toBreakArmour;
        };
        EXPECT_GT(others(after), others(before)) << row["unlockDetails"].text();
    }
}

// Two recharges of 300 are 600, but 900 diamonds are expected: 300 come on top. The reward for the
// first payment must be waiting, not taken already.
TEST_F(ServerTest, ARechargeRaisesTheVipLevel) {
    player.enterTown();
    auto& user = model<ModelUser>();
    const double diamonds = amount(RESOURCE_CHONG_ZHI_BI);
    player.server.give("1:16:300", 1);
    player.server.give("1:16:300", 1);
    player.pass(0.1);
    EXPECT_EQ(amount(RESOURCE_CHONG_ZHI_BI), diamonds + 900);
    EXPECT_EQ(user.getVipLevel(), 2);
    EXPECT_EQ(user.getFirstPayRewardState(), ModelUser::RewardWaits);
    EXPECT_EQ(user.getRoleValue("firstString"), "30");
}

// From 60 the player spends 10 and has 50. One point comes back every 360 seconds, so 3 * 360 and
// one second more make 53.
TEST_F(ServerTest, WhatWasSpentComesBackWithTime) {
    player.enterTown();
    role().change(RESOURCE_TI_LI, -10);
    player.server.pass(3 * 360 + 1);
    player.pass(0.1);
    EXPECT_EQ(amount(RESOURCE_TI_LI), 53);
    // A whole day would be worth 240 points, but the refill ends at 60.
    player.server.pass(24 * 3600);
    player.pass(0.1);
    EXPECT_EQ(amount(RESOURCE_TI_LI), 60);
}

// The clock jumps a whole day in one step, yet each thing that was due must find the clock at its
// own time. The first cup comes after 1 minute, the second after 2, and the new day last.
TEST_F(ServerTest, WhatIsDueHappensAtItsTime) {
    player.enterTown();
    std::string happened;
    player.server.onTime("tea", [&](Role& role, const Value& cups) {
        // The server's clock counts milliseconds, so 60000 of them are a minute, while later()
        // takes seconds.
        const double minutes = (player.server.now() - role.own("tea")["boiled"].number()) / 60000;
        happened += cups.text() + " after " + numberToString(minutes) + ", ";
        // The handler books its own successor while the jump is still going on. With one cup left
        // it books nothing more, and the chain ends.
        if (cups.number() > 1) role.later(60, "tea", cups.number() - 1);
    });
    player.server.onNewDay([&](Role&) { happened += "good morning"; });
    role().own("tea").set("boiled", player.server.now());
    role().later(60, "tea", 2);
    player.pass(1);
    EXPECT_EQ(happened, "");
    player.server.pass(24 * 3600);
    EXPECT_EQ(happened, "2 after 1, 1 after 2, good morning");
    EXPECT_EQ(role()["createDays"], 2);
}

TEST_F(ServerTest, TasksAndActivitiesHearWhatThePlayerDid) {
    player.enterTown(Record{{"level", 12}});
    std::set<std::string> told;
    for (const char* push : {"17.100", "20.100"})
        model<SocketController>().socket.listenServiceEvent(push, [&](const Value& progress) {
            // A change is either a record, noted here as its key and value, or a plain text that
            // is noted as it stands.
            for (const Value& one : progress["changes"].items())
                told.insert(one.isRecord() ? one["baseKey"].text() + ":" + one["value"].text() : one.text());
        });
    player.pass(1);
    ask("16.3", Record{{"someType", 1}, {"someKey", RESOURCE_TI_LI}, {"buyCount", 2}});
    // Counts a fight directly, without one being played, since only the counting and its news
    // matter here.
    role().count(DUNGEON_FIGHTS);
    player.pass(1.1);
    constexpr const char *TASK = "1:1", *CARNIVAL = "2:2", *TODAY = "1019:1";
    for (const char* progress : {TASK, CARNIVAL, TODAY}) EXPECT_TRUE(told.contains(progress)) << progress;
    // A service is counted under one number: 16.3 becomes 16 * 1000 + 3. The single request above
    // bought 2 and so counts twice.
    EXPECT_EQ(role().countedToday(REQUESTS, 16003), 2) << "two at once are two";
}

// One normal and two elite fights are won. Each counts for its own kind and also for kind 0, which
// stands for all, hence 3, 1 and 2.
TEST_F(ServerTest, VictoriesCountByTheirDungeonAndLevelsAsTheyAreGained) {
    player.enterTown(Player::VETERAN);
    constexpr int NORMAL_POINT = 1, ELITE_POINT = 5000;
    for (int point : {NORMAL_POINT, ELITE_POINT, ELITE_POINT + 1})
        EXPECT_EQ(ask("8.3", Record{{"baseItemId", point}})["message"], DONE);
    constexpr int ALL = 0, NORMAL = 1, ELITE = 2;
    for (auto [kind, won] : {std::pair{ALL, 3}, {NORMAL, 1}, {ELITE, 2}})
        EXPECT_EQ(role().countedToday(DUNGEON_FIGHTS, kind), won) << kind;

    const Value partner = role().own("2.4")["partners"].items().back();
    // Both are kept as plain numbers, because the partner's record changes along with the role.
    const double before = partner["level"].number(), counted = role().counted(PARTNER_LEVELS);
    role().partnerLearns(partner["id"], 1e6);
    const double gained = role().partner(partner["id"])["level"].number() - before;
    // Without this, a partner who gained no level would let the next line pass with nothing
    // counted.
    EXPECT_GT(gained, 0);
    EXPECT_EQ(role().counted(PARTNER_LEVELS), counted + gained);
}

// The others of this world come from a fixed cast. Each needs a picture that the tables know and
// partners of real strength, and whoever looks one up must see as many partners as his line-up
// has.
TEST_F(ServerTest, OthersAreWhoTheirLineUpSays) {
    const Value& cast = LocalServer::cast();
    EXPECT_GE(cast.size(), 20u);
    for (const Value& other : cast.items()) {
        EXPECT_FALSE(LocalServer::row(DIC_HEAD_ICON, other["avatar"]).isNothing()) << other["name"].text();
        for (const Value& partner : other["partners"].items()) EXPECT_GT(partner["combat"].number(), 1000);
    }
    player.enterTown();
    EXPECT_EQ(ask("2.19", Record{{"roleKey", cast[0]["key"]}})["formations"].size(),
              cast[0]["partners"].size());
}

// Whose first try came through without his knowing reads why there is no second one.
TEST_F(ServerTest, WhoAsksAgainReadsWhatHasBecomeOfIt) {
    player.enterTown(Player::VETERAN);
    role().set("duplicateIndex", 20);
    // Requests that can succeed once at most before their reason is used up. Keys such as those of
    // gear or gifts are taken from the veteran's own things, so that the refusal isn't about
    // something he doesn't have.
    const struct {
        const char* service;
        Value fields;
    } cases[] = {{"2.13", {}},
                 {"2.14", Record{{"sevenIndex", 1}}},
                 {"7.5", Record{{"panoplyKey1", role().own("7.2")["panoplys"].items().back()["panoplyKey"]}}},
                 {"17.5", Record{{"baseKey", 201}, {"section", 1}}},
                 {"19.4", Record{{"giftKey", role().own("19.3")["gifts"][0]["giftKey"]}}},
                 {"20.1", {}},
                 {"20.2", Record{{"welfareIndex", 1}}},
                 {"20.5", Record{{"baseKey", 1009}, {"rIndrx", 1}}},
                 {"20.6", {}},
                 {"20.7", Record{{"packageKey", 1}}},
                 {"24.3", Record{{"awakeKey", role().own("24.0")["awakes"][0]["wakeKey"]}}},
                 {"25.3", {}},
                 {"25.4", Record{{"baseKey", 1}}}};
    for (auto& [service, fields] : cases) {
        SCOPED_TRACE(service);
        Value message = DONE;
        // Asks again while it still succeeds, three times at most. If the third try is still DONE,
        // the checks below see that message and fail.
        for (int tries = 0; tries < 3 && message == DONE; tries++) message = ask(service, fields)["message"];
        // The plain FAILED would tell him nothing. The message has to be a number of its own with
        // a row in the table of texts, which is what he reads.
        EXPECT_GT(message.integer(), FAILED);
        EXPECT_FALSE(LocalServer::row(DIC_SYSTEM_OPERATE_MESSAGE, message).isNothing());
    }
}

// Guards the veteran that other tests start from: if a module stays shut or a bag is too small, it
// shows here and not as a riddle elsewhere.
TEST_F(ServerTest, AVeteranHasSomethingOfEverything) {
    player.enterTown(Player::VETERAN);
    for (const Value::Entry& row : LocalServer::table(DIC_MODULES).fields())
        EXPECT_TRUE(model<ModelUser>().isModuleOpen(row.key)) << row.key.text();
    const Value partners = ask("2.4")["partners"];
    EXPECT_EQ(partners.size(), LocalServer::table(DIC_BASE_PARTNER).size());
    // At the highest quality there is no more gear.
    EXPECT_EQ(partners[0]["equips"].size(), 0u);
    EXPECT_EQ(partners[5]["equips"].size(), 6u);
    EXPECT_GT(ask("11.0")["objects"].size(), 200u);
    EXPECT_GT(ask("24.0")["awakes"].size(), 20u);
    EXPECT_GT(ask("7.2")["panoplys"].size(), 20u);
    EXPECT_EQ(role()["combat"], model<ModelUser>().getRoleValue("combat"));
}

// The first server must be stopped before a second one reads the same folder. The new one is asked
// without being started, since reading the folder is enough to know its roles.
TEST_F(ServerTest, EverythingIsThereAtTheNextStart) {
    const std::string folder = std::filesystem::temp_directory_path() / "players" / "";
    player.server.keepIn(folder);
    player.enterTown();
    player.server.give("1:2:800#3:2:1");
    ask("2.17", Record{{"guideString", "7:1"}});
    player.server.stop();
    LocalServer next;
    next.keepIn(folder);
    EXPECT_EQ(next.role(Player::ACCOUNT)["guideString"], "7:1");
    // The 50000 a new player starts with and the 800 given.
    EXPECT_EQ(next.role(Player::ACCOUNT).amount(RESOURCE_YOU_XI_BI), 50800);
    EXPECT_FALSE(next.role(Player::ACCOUNT).partner(2).isNothing());
    EXPECT_TRUE(next.centre.getAccounts().has(Player::ACCOUNT));
    std::filesystem::remove_all(folder);
}

// A directory stands where the new file would be written, so saving fails until it is removed. The
// player has to be told meanwhile, and nothing he did may be lost.
TEST_F(ServerTest, WhoseProgressCantBeKeptReadsSoUntilItIs) {
    const std::string folder = newFolder() + "/", obstacle = folder + "localserver.json.new";
    std::filesystem::create_directory(obstacle);
    player.server.keepIn(folder);
    player.enterTown();
    player.server.give("1:2:800");
    ask("2.17", Record{{"guideString", "7:1"}});
    player.pass(2);
    EXPECT_TRUE(player.reads("游戏进度暂时没能保存"));
    std::filesystem::remove(obstacle);
    // The first server isn't stopped here: it has to try again by itself, and the second one finds
    // what that try has written.
    player.pass(1.1);
    LocalServer next;
    next.keepIn(folder);
    EXPECT_EQ(next.role(Player::ACCOUNT)["guideString"], "7:1");
    std::filesystem::remove_all(folder);
}

// A file that can't be parsed must neither keep the server from starting nor be overwritten. It
// stays under another name beside the new one.
TEST_F(ServerTest, WhatCantBeReadIsKeptAside) {
    const std::string folder = std::filesystem::temp_directory_path() / "damaged" / "";
    const std::string damaged = R"({"roles":{"小满":{"2.2":{"level":nan)";
    std::filesystem::create_directories(folder);
    writeFile(folder + "localserver.json", damaged);
    player.server.keepIn(folder);
    player.enterTown();
    // What a client says never makes it unreadable.
    ask("2.17", Record{{"guideString", std::nan("")}});
    player.server.stop();
    // Compares what the files contain, so the name under which the damaged one is kept doesn't
    // matter. Two different contents are expected: the old text and the new progress.
    std::set<std::string> kept;
    for (auto& entry : std::filesystem::directory_iterator(folder))
        kept.insert(Files().read(entry.path().string()).value_or(""));
    EXPECT_EQ(kept.size(), 2u);
    EXPECT_TRUE(kept.contains(damaged));
    LocalServer next;
    next.keepIn(folder);
    // The file written after the NaN was sent can be read again, or the role would be missing.
    EXPECT_TRUE(next.hasRole(Player::ACCOUNT));

    // Valid as a file, but one role in it is a text instead of a record. That one is left out and
    // the other is still loaded.
    writeFile(folder + "localserver.json", R"({"roles":{"小满":"gone","阿月":{"2.2":{"id":10002}}}})");
    LocalServer another;
    another.keepIn(folder);
    EXPECT_TRUE(another.hasRole("阿月"));
    EXPECT_FALSE(another.hasRole("小满"));
    std::filesystem::remove_all(folder);
}

// The create screen offers any family name with any given one, and lets nobody write a longer name.
TEST(LocalServerTest, NoTwoPlayersHaveTheSameName) {
    std::vector<std::string> offered;
    const Value parts = LocalServer::table(DIC_NAME_RANDOM);
    for (const Value::Entry& family : parts.fields())
        for (const Value::Entry& given : parts.fields())
            for (const char* sex : {"manName", "womanName"})
                if (family.value.has("surName"))
                    offered.push_back(family.value["surName"].text() + given.value[sex].text());
    std::set<std::string> names(offered.begin(), offered.end());
    // A set drops what is equal, so a smaller size means that two combinations gave the same name.
    EXPECT_EQ(names.size(), offered.size());
    // Each checked name joins the set, so the cast, the partners and the ladder are compared with
    // the offered names and also with one another.
    auto expectNew = [&](const std::string& name) {
        EXPECT_LE(findStrLen(name, 2.0 / 3), 6) << name;
        EXPECT_TRUE(names.insert(name).second) << name;
    };
    for (const Value& other : LocalServer::cast().items()) expectNew(other["name"].text());
    for (const Value::Entry& partner : LocalServer::table(DIC_BASE_PARTNER).fields())
        expectNew(partner.value["name"].text());
    // Only holders with a key above 30000 are checked. Anybody named before must not come again
    // here, as the second time would count as a clash.
    for (int rank = 1; rank <= ArenaLadder::last(); rank++)
        if (const Value& holder = ArenaLadder::holder(rank); holder["key"].number() > 30000)
            expectNew(holder["name"].text());
}

// The limit lies between six and seven characters. The good name comes last, because with it the
// role is created and the service has done its work.
TEST_F(ServerTest, ANewNameIsShortEnoughAndNobodyElses) {
    player.server.addRole("别人", Record{{"name", "阿月"}});
    // Stops before a role exists; enterTown would have created one already.
    player.enterServer();
    player.pass(3);
    const std::pair<const char*, int> names[] = {
        {"阿月", 102001}, {"林晚", 102001}, {"一二三四五六七", 102002}, {" ", 11}, {"一二三四五六", 1}};
    for (auto& [name, code] : names)
        EXPECT_EQ(ask("2.1", Record{{"name", name}, {"sex", 1}})["message"], code) << name;
}

// The earlier one is told, and what happens to the account is no longer his to see.
TEST_F(ServerTest, AnAccountIsPlayedInOneWindow) {
    player.enterTown();
    OtherPlayer window(player.server, Player::ACCOUNT);
    player.pass(0.5);
    EXPECT_TRUE(player.reads("账号在其他地方登录"));
    const double before = amount(RESOURCE_YOU_XI_BI);
    player.server.give("1:2:800");
    // Long enough for a client that reconnects by itself to do so. There must be two logins in the
    // end, his own and the other window's.
    player.pass(12);
    EXPECT_EQ(amount(RESOURCE_YOU_XI_BI), before);
    EXPECT_FALSE(window.heard("2.101").isNothing());
    EXPECT_EQ(player.server.received("1.1").size(), 2u) << "he doesn't take it back by himself";
}

// Waits on the real clock, two seconds at most.
static void waitFor(TcpClient& line, TcpClient::State state) {
    // Running out of tries isn't reported, so a caller who depends on the state has to check it
    // afterwards.
    for (int tries = 0; tries < 2000 && line.poll() != state; tries++)
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
}

static void connect(TcpClient& line, int port) {
    line.connect("127.0.0.1", port);
    waitFor(line, TcpClient::State::Connected);
}

// Idle connections fill both doors: 300 at the game's port that say nothing, and 20 at the login
// centre. A real player must still get in. The list keeps each client where it is while more are
// added.
TEST(LocalServerTest, AFloodOfConnectionsKeepsNobodyOut) {
    Player player;
    std::list<TcpClient> idle;
    for (int i = 0; i < 300; i++) {
        connect(idle.emplace_back(), player.server.getGamePort());
        player.server.settle();
    }
    for (int i = 0; i < 20; i++) {
        connect(idle.emplace_back(), player.server.centre.getPort());
        // The request's head is never finished by an empty line, so the centre has to wait for the
        // rest.
        idle.back().send("POST /zq_center/servers.do HTTP/1.1\r\n");
    }
    player.enterTown();
}

// Another program's socket and its port.
static std::pair<int, int> listenWith(int option) {
    const int other = socket(AF_INET, SOCK_STREAM, 0), yes = 1;
    setsockopt(other, SOL_SOCKET, option, &yes, sizeof yes);
    // No port is named, so bind lets the system choose a free one, and getsockname reads which it
    // was. The caller has to close the socket.
    sockaddr_in address{.sin_family = AF_INET, .sin_addr = {htonl(INADDR_LOOPBACK)}};
    socklen_t size = sizeof address;
    // Both calls return 0 or -1, so the sum is 0 only if both succeeded.
    EXPECT_EQ(bind(other, reinterpret_cast<sockaddr*>(&address), size) + listen(other, 1), 0);
    getsockname(other, reinterpret_cast<sockaddr*>(&address), &size);
    return {other, ntohs(address.sin_port)};
}

TEST(LocalServerTest, APortIsTakenAsLongAsAProgramListensThere) {
    LoginCentre centre;
    // With this option a second socket that sets it too could listen on the same port. The centre
    // has to fail instead of sharing its players with another program.
    const auto [sharing, itsPort] = listenWith(SO_REUSEPORT);
    EXPECT_THROW(centre.start(itsPort, 0), Error);
    close(sharing);

    // Whoever ends a connection first leaves something of it behind for a minute.
    const auto [ending, port] = listenWith(SO_REUSEADDR);
    TcpClient line;
    connect(line, port);
    // The listening side closes first, so the remains of the connection stay with its port. Once
    // the listener is closed too, nobody listens there, and the centre must be able to start in
    // spite of them.
    close(accept(ending, nullptr, nullptr));
    waitFor(line, TcpClient::State::Closed);
    close(ending);
    EXPECT_NO_THROW(centre.start(port, 0));
}

TEST(LocalServerTest, AFrameOfAWrongLengthEndsTheConnection) {
    LocalServer server;
    server.start();
    TcpClient line;
    connect(line, server.getGamePort());
    // In network order these four bytes are 4294967280, or -16 if read with a sign. Neither can be
    // the length of a frame.
    line.send("\xff\xff\xff\xf0");
    waitFor(line, TcpClient::State::Closed);
    EXPECT_EQ(line.getState(), TcpClient::State::Closed);
    // Its thread may still be telling what was wrong.
    server.stop();
    expectFault("a frame claims");
}

// He types the name of an account that exists. Through a channel he must end up with an account of
// his own, which shows by the screen for creating a role.
TEST(LocalServerTest, AChannelsPlayerOpensNobodyElsesAccount) {
    Player player;
    player.server.addRole("老江湖", Record{{"name", "老江湖"}});
    config().SDK_NAME = "nosdk";
    player.start();
    player.write("name_TextField", "老江湖");
    player.tap("btnServer");
    player.tap("二区 听雨");
    player.tap("btnLogin");
    player.pass(0.5);
    EXPECT_TRUE(player.sees("btnName")) << "he has no role yet";
}

// --- What only other screens ask for

TEST_F(ServerTest, PartnersAndPlayersCanBeLookedAt) {
    player.enterTown();
    auto& partners = model<ModelRole>();
    int lists = 0;
    // The handler is bound to this lifetime and ends with it.
    Lifetime life;
    partners.events.bind(ModelRole::CHARACTER_LIST_DATA_READY, life, [&] { lists++; });
    partners.getListMercenary_REQ();
    EXPECT_EQ(lists, 1) << "at once, where there is one";
    // The one request is from entering the game; the list was answered from what the client
    // already had.
    EXPECT_EQ(player.server.received("2.4").size(), 1u);

    // Starts with a text, so that an answer of nothing can be told from no answer at all.
    Value hero, nobody = "not asked", other;
    const double id = partners.listCharacters().front()->id;
    partners.lookMercenary_REQ(id, [&](const Value& answer) { hero = answer; });
    partners.lookMercenary_REQ(7, [&](const Value& answer) { nobody = answer; });
    partners.lookRole_REQ(20012, [&](const Value& answer) { other = answer; });
    role().recharge(60);
    player.pass(0.5);
    EXPECT_EQ(hero["id"], id);
    EXPECT_TRUE(nobody.isNothing());
    EXPECT_EQ(other["name"], "燕七");
    EXPECT_GT(model<ModelActivity>().globalPays, 0);
}
