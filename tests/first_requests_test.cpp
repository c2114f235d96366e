/*
 * Questions the local server as the game does and holds its answers against the service
 * descriptions, the game's tables and the player's own model. A test first brings a role into
 * town, sometimes an advanced one, since what the server answers depends on that role. Questions
 * then go through one helper that sends and lets time pass until the answer is there. The last
 * test needs no role and looks up the descriptions of pushes alone.
 */
#include "game/account/model_user.h"
#include "game/data/table_meta_helper.h"
#include "game/link/model.h"
#include "game/link/service_helper.h"
#include "game/text/texts.h"
#include "tests/support/player.h"

#include <gtest/gtest.h>

#include <map>

class FirstRequests : public testing::Test {
protected:
    // Makes send public, so that the fixture can call it from outside a model.
    struct Asking : Model {
        using Model::send;
    };

    // Turns a callback into a returned value by letting the player's time run until the answer is
    // stored. An answer that is itself nothing can't be told from one still on its way. The
    // callback writes to a local variable, so it must not be called after the return.
    Value ask(const std::string& service, const Value& fields = {}) {
        Value heard;
        model<Asking>().send(service, fields, [&](const Value& answer) { heard = answer; });
        player.passUntil(service + " is answered", [&] { return !heard.isNothing(); });
        return heard;
    }

    // Names every field of the service that the answer lacks.
    static void expectFields(const std::string& where, const Value& record,
                             const std::vector<AnswerField>& fields) {
        // Goes down through nested lists and lengthens the name on the way, so a failure tells the
        // whole path, such as "2.4.partners.skills". An empty list passes, for it has no element
        // whose fields could be looked at.
        for (const AnswerField& field : fields) {
            const std::string name = where + "." + field.key.text();
            const Value value = record[field.key.view()];
            // Another server needn't say when there is nothing.
            EXPECT_FALSE(value.isNothing() && !std::getenv("ZQ_OTHER_SERVER")) << name;
            if (field.isList)
                for (const Value& element : value.items()) expectFields(name, element, field.meta);
        }
    }

    // The values under a path like "partners.skills.fatherKey", through all lists on the way. ":1" at its end
    // takes that field of each text.
    static std::vector<Value> valuesIn(const Value& record, const std::string& path) {
        // "partners.equips:0" becomes the path "partners.equips" and the position 0. Without a
        // colon ways[1] is nothing, and the values stay as they are.
        const Value ways = splitText(path, ':');
        std::vector<Value> found{record};
        for (const Value& name : splitText(ways[0], '.').items()) {
            // Each name replaces the values found so far by what lies under them, with lists
            // flattened: two partners with three skills each give six values. A missing field
            // still adds a value, namely nothing, which the caller then fails to find in its
            // table.
            std::vector<Value> next;
            for (const Value& one : found) {
                const Value value = one[name.view()];
                if (value.isList())
                    next.insert(next.end(), value.items().begin(), value.items().end());
                else
                    next.push_back(value);
            }
            found = std::move(next);
        }
        if (!ways[1].isNothing())
            for (Value& one : found) one = splitText(one, ':')[ways[1].integer()];
        return found;
    }

    Player player;
};

// In place of a table's number: any item, and a text of awards.
static constexpr int ITEM = -1, AWARDS = -2;

// An award is split into kind, key and amount. The key must be known for its kind and the amount
// above zero; one bad award in any stage makes the whole text fail.
static bool exists(int table, const Value& named) {
    if (table == ITEM) return !TableMetaHelper::getPropData(named).isNothing();
    if (table != AWARDS) return !TableMetaHelper::getRow(table, named).isNothing();
    for (const Value& stage : splitText(named, ',').items())
        for (const Value& award : awardSplit(stage).items())
            if (TableMetaHelper::getPropData(award[1], "id", award[0]).isNothing() || award[2].number() <= 0)
                return false;
    return true;
}

TEST_F(FirstRequests, EveryAnswerIsWholeAndNamesWhatTheTablesHave) {
    // A row holds the service, the paths with the table each must be found in, and the fields to
    // send. A service without paths is still checked for its message and its described fields.
    // 16.0 stands here twice because its answer is checked differently for each mallType.
    const struct {
        const char* service;
        std::vector<std::pair<const char*, int>> named;
        Value fields = {};
    } requests[] = {
        {"2.4",
         {{"partners.fatherid", DIC_BASE_PARTNER},
          {"partners.quality", DIC_PARTNER_QUALITY},
          {"partners.equips:0", DIC_PROP_EQUIPMENT},
          {"partners.skills.fatherKey", DIC_FIGHT_SKILL}}},
        {"2.8", {{"story", DIC_SECTION_DETAIL}}},
        {"3.2", {{"caches.roleAvatar", DIC_HEAD_ICON}}},
        {"3.4", {{"inboxs.attach", AWARDS}}},
        {"7.2", {{"panoplys.fatherKey", DIC_EQUIPMENT_BASE}}},
        {"8.2", {{"duplicates.duplicate", DIC_COPY_SECTION}, {"duplicates.items.baseKey", DIC_COPY_POINT}}},
        {"8.7", {{"elites.duplicate", DIC_COPY_SECTION}, {"elites.items.baseKey", DIC_COPY_ELITE}}},
        {"8.8", {{"difficults.duplicate", DIC_COPY_SECTION}, {"difficults.items.baseKey", DIC_COPY_HERO}}},
        {"10.0",
         {{"beautys.beautyKey", DIC_HAREM},
          {"beautys.intimateLv", DIC_INTIMACY},
          {"ticketPrice:0", DIC_AWARD}}},
        {"10.14", {{"objects.fatherKey", DIC_HAREM}}},
        {"11.0", {{"objects:1", ITEM}}},
        {"12.0", {}},
        {"14.0", {{"details.siteKey", DIC_PARTNER_PRACTICE}}},
        {"15.0", {}},
        {"16.0",
         {{"mallOutfits.baseMallKey", DIC_MALL_OUTFIT_CONFIG}, {"mallOutfits.fatherKey", ITEM}},
         Record{{"mallType", 1}}},
        {"16.0", {{"mallOutfits.fatherKey", ITEM}, {"depleteCount:1", ITEM}}, Record{{"mallType", 3}}},
        {"17.1", {}},
        {"17.4", {{"systems.baseKey", DIC_TASK}}},
        {"18.0", {{"details.baseKey", DIC_HERO_TRIAL}}},
        {"19.3", {{"gifts.something", AWARDS}}},
        {"20.0", {}},
        {"20.3", {}},
        {"20.4", {{"dynamics.something", AWARDS}}},
        {"20.8", {{"converts.fromSomething", AWARDS}, {"converts.toSomething", AWARDS}}},
        {"21.0",
         {{"friends.avatar", DIC_HEAD_ICON},
          {"applys.avatar", DIC_HEAD_ICON},
          {"handsels.something", AWARDS}}},
        {"22.0", {}},
        {"22.8", {{"friends.avatar", DIC_HEAD_ICON}}},
        {"23.0", {{"level", DIC_GUILDGROW}}},
        {"23.12",
         {{"firstKey", DIC_GUILDBOSS_SECTION},
          {"secondKey", DIC_GUILDBOSS_SECTION},
          {"monsters.monsterKey", DIC_GUILDBOSS},
          {"monsters.receives.soemthing", AWARDS},
          {"harmdetails.avatar", DIC_HEAD_ICON}}},
        {"23.17", {}},
        {"24.0", {{"awakes.fatherKey", DIC_XIN_FA_BASE}}},
    };
    // A sect's bosses have been there by then.
    player.passUntilHour(12);
    // The role is far enough along for the lists below to have entries. With an empty one the
    // check of its values would have nothing to look at, which is why emptiness counts as a
    // failure of its own.
    player.enterTown(Record{{"level", 40}, {"storyIndex", 12}, {"duplicateIndex", 10}, {"agencyKey", 501}});
    for (auto& [service, named, fields] : requests) {
        SCOPED_TRACE(service);
        const Value answer = ask(service, fields);
        EXPECT_EQ(answer["message"], 1);
        expectFields(service, answer, ServiceHelper::getMeta(service).outs);
        for (auto& [path, table] : named) {
            const std::vector<Value> values = valuesIn(answer, path);
            EXPECT_FALSE(values.empty()) << path;
            for (const Value& value : values)
                EXPECT_TRUE(exists(table, value)) << path << ": " << value.text();
        }
    }
}

// The same fact told by different services must be the same: the first partner's combat is the
// role's, and his id leads both lists of peoples.
TEST_F(FirstRequests, ANewPlayersAnswersAgree) {
    player.enterTown();
    auto& user = model<ModelUser>();
    const Value partner = ask("2.4")["partners"][0];
    EXPECT_EQ(partner["combat"], user.getRoleValue("combat"));
    EXPECT_EQ(ask("22.0")["peoples"][0]["heroKey"], partner["id"]);
    EXPECT_EQ(splitText(ask("10.0")["peoples"][0], ':')[0], partner["id"]);
    // A stack is a text whose second part is the item's key and whose fourth is the amount held.
    // The second stack is expected to be the draw tickets that 15.0 counts.
    const Value item = splitText(ask("11.0")["objects"][1], ':'), drawTicket = 7103;
    EXPECT_EQ(item[1], drawTicket);
    EXPECT_EQ(item[3], ask("15.0")["tickets"]);
    EXPECT_TRUE(ask("8.2")["duplicates"].empty());
}

TEST_F(FirstRequests, WhatTheServerGivesIsThereAtTheNextQuestion) {
    player.enterTown();
    const double gold = model<ModelUser>().getRoleResource(RESOURCE_YOU_XI_BI);
    // Gifts are joined by "#", each as kind, key and amount: the first one adds 800 to the
    // resource read above, the others add to stacks of items.
    player.server.give("1:2:800#2:7001:2#2:7002:4");
    player.server.give("2:7106:1", -1);
    player.pass(0.1);
    EXPECT_EQ(model<ModelUser>().getRoleResource(RESOURCE_YOU_XI_BI), gold + 800);
    std::map<int, double> held;
    // Kept in a variable because the loop runs over a reference to its items, which a temporary
    // would not keep alive.
    const Value objects = ask("11.0")["objects"];
    for (const Value& stack : objects.items())
        held[splitText(stack, ':')[1].integer()] = splitText(stack, ':')[3].number();
    // The whole map is compared, so a stack too many fails as well. No 7106 may be left after the
    // gift with -1, not even a stack of zero.
    EXPECT_EQ(held, (std::map<int, double>{
                        {1101, 1}, {1120, 1}, {5001, 10}, {7000, 5}, {7001, 5}, {7002, 4}, {7103, 2}}));
}

TEST_F(FirstRequests, TheAnswersKnowHowFarARoleHasCome) {
    // The progress set here must come back from three services: story 5 from 2.8, point 10 as
    // lastItem from 8.2, and level 12 and point 10 again as the values of two tasks.
    player.enterTown(Record{{"level", 12}, {"storyIndex", 5}, {"duplicateIndex", 10}});
    EXPECT_EQ(ask("2.8")["story"], 5);
    const Value dungeon = ask("8.2");
    EXPECT_EQ(dungeon["lastItem"], 10);
    EXPECT_EQ(dungeon["duplicates"].size(), 2u);
    std::map<int, double> counted;
    const Value tasks = ask("17.4")["systems"];
    for (const Value& task : tasks.items()) counted[task["baseKey"].integer()] = task["value"].number();
    constexpr int FIGHTS = 1, TEAM_LEVEL = 201, STARS = 202, LAST_POINT = 203;
    // A task missing from the answer would read as 0 here too, since the map makes an entry for an
    // unknown key.
    EXPECT_EQ(counted[FIGHTS], 0);
    EXPECT_EQ(counted[TEAM_LEVEL], 12);
    EXPECT_EQ(counted[STARS], 8 * 3);
    EXPECT_EQ(counted[LAST_POINT], 10);
}

TEST(Pushes, EveryOneIsDescribed) {
    // No player is made in this test, so it installs the rooms itself before looking anything up.
    installRooms();
    for (const char* push :
         {"1.100",  "2.100",  "2.101",  "2.102",  "2.103",  "2.104",  "2.105",  "2.106",  "2.107",  "2.108",
          "3.100",  "3.102",  "3.103",  "5.100",  "5.101",  "7.100",  "8.100",  "9.100",  "10.100", "10.101",
          "10.102", "11.100", "11.101", "12.100", "12.101", "14.100", "17.100", "17.101", "20.100", "21.100",
          "21.101", "21.102", "22.100", "23.100", "23.101", "23.102", "23.103", "24.100"})
        EXPECT_TRUE(ServiceMeta::find(push)) << push;
}
