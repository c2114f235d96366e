/*
 * Checks partners from the server's pushes up to the windows that show them. Most tests of the
 * first fixture begin with enter, which pushes hand-made records, and then question the models,
 * rules and tables directly. The second fixture builds on it and works as a player does, tapping
 * buttons and reading labels. The server's answers can be scripted, refused, or held and released,
 * and the game gets time to react when the player passes it. So a check straight after a call or
 * tap sees the state before the answer, and one after a pass sees what the answer made of it.
 */
#include "game/account/model_user.h"
#include "game/items/model_prop.h"
#include "game/partners/line_up_rules.h"
#include "game/partners/model_role.h"
#include "game/partners/partner_list.h"
#include "game/session/def_modules.h"
#include "game/session/red_point.h"
#include "game/stage/guide_manager.h"
#include "tests/support/player.h"

#include <gtest/gtest.h>

#include <algorithm>

using Tip = ModelRole::Tip;

// Each string is a piece's id and its state: "1101:5" is read as Gear{1101, 5}. Both lists name
// the same six pieces and differ in the state alone.
static const Value ALL_WORN = List{"1101:1", "1104:1", "1108:1", "1110:1", "1120:1", "1124:1"};
static const Value NOTHING_TO_WEAR = List{"1101:5", "1104:5", "1108:5", "1110:5", "1120:5", "1124:5"};

// A partner as the server tells it, whose number is 70000 and the base partner's id.
static Value partner(int fatherid, const Value& fields = Record()) {
    Value record =
        Record{{"fatherid", fatherid}, {"id", 70000 + fatherid}, {"level", 1}, {"realm", 0},
               {"quality", 1},         {"position", 0},          {"exps", 0},  {"equips", NOTHING_TO_WEAR}};
    // Merged last, so that a test's fields win over the defaults: partner(2, {level: 5}) is number
    // 70002 at level 5 and otherwise plain.
    record.merge(fields);
    return record;
}

class Partners : public testing::Test {
protected:
    // In the town, with nothing in the bag, and these partners, whom the server doesn't train by itself.
    void enter(const Value& partners) {
        // Both answers are laid down before the player enters, so that the list and the bag start
        // empty and the push below is what brings the partners.
        player.server.answer("2.4", Record{{"partners", List()}});
        player.server.answer("11.0", Record{{"objects", List()}});
        player.enterTown(Record{{"guideString", "99:1"}, {"needGuide", 0}, {"level", 30}});
        push("2.108", Record{{"partners", partners}});
    }
    void push(const char* service, const Value& record) {
        player.server.push(service, record);
        // Gives the game a moment to take the push in, so that callers can check the outcome on
        // their next line.
        player.pass(0.1);
    }
    // The pointer is followed unchecked, so ask only for a partner who has been entered or pushed
    // before.
    const Partner& one(int fatherid) { return *model<ModelRole>().getCharacter(70000 + fatherid); }
    std::vector<Tip> tipsOf(int fatherid) { return model<ModelRole>().getCharacterTipData(70000 + fatherid); }
    static std::vector<int> idsOf(const std::vector<PartnerEntry>& entries) {
        std::vector<int> ids;
        for (const PartnerEntry& entry : entries) ids.push_back(entry.id);
        return ids;
    }

    Player player;
};

TEST_F(Partners, FollowThePushes) {
    enter(List{partner(1, Record{{"hp", 100}, {"equips", List{"1124:5", "999:1", "1101:5"}}})});
    // The pieces were sent as 1124, 999, 1101 and are kept sorted by id. The check of equips[1]
    // further down depends on this order.
    EXPECT_EQ(one(1).equips, (std::vector<Gear>{{999, 1}, {1101, 5}, {1124, 5}}));

    Value heard = List();
    // The listeners below hold a reference to heard. Because life is declared after it, life is
    // also destroyed before it.
    const Lifetime life;
    auto& hub = session().get<MessagerCenter>();
    for (Event event : {Event::NOTIFY_CHARACTER_PROPERTY_UPDATE, Event::NOTIFY_CHARACTER_EXPS_UPDATE,
                        Event::ROLE_EQUIP_CHANGE, Event::NOTIFY_CHARACTER_NEW})
        hub.listen(event, life, [&](const Value& payload) { heard.add(payload); });

    // Nobody has the id 5. That change must vanish without an event, which is why just one payload
    // is heard.
    push("2.100", Record{{"changes", List{Record{{"id", 70001}, {"hp", 120}, {"realm", 11}},
                                          Record{{"id", 5}, {"hp", 1}}}},
                         {"changeType", 7}});
    EXPECT_EQ(one(1).hp, 120);
    EXPECT_EQ(one(1).realm, 11);
    ASSERT_EQ(heard.size(), 1u);
    EXPECT_EQ(heard[0]["id"], 70001);
    // Listeners get the difference and not the new value: 120 - 100 = 20.
    EXPECT_EQ(heard[0]["changes"]["hp"], 20);
    EXPECT_EQ(heard[0]["changeType"], 7);

    push("2.104",
         Record{{"changes", List{Record{{"heroKey", 70001}, {"level", 3}, {"exps", 200}, {"change", 35}}}}});
    EXPECT_EQ(one(1).level, 3);
    // Here the server's own figure is handed on, whereas the gain in hp above was worked out from
    // the old value.
    EXPECT_EQ(heard[1]["changes"][0]["change"], 35);

    // The same pieces in another order are no news.
    for (const Value& equips : {List{"1124:5", "1101:5", "999:1"}, List{"1124:5", "1101:2", "999:1"}})
        push("2.106", Record{{"changes", List{Record{{"heroKey", 70001}, {"equips", equips}}}}});
    // Two events came before. Of the two pushes of equips just one adds a third, namely the one
    // that turns 1101 from state 5 into 2.
    ASSERT_EQ(heard.size(), 3u);
    EXPECT_EQ(heard[2]["instanceId"], 70001);
    // Sorted by id the pieces are 999, 1101, 1124, so index 1 is the changed 1101.
    EXPECT_EQ(one(1).equips[1].state, Gear::InBag);

    // Told twice, there once.
    for (int time = 0; time < 2; time++) push("2.108", Record{{"partners", List{partner(4)}}});
    EXPECT_EQ(heard[3]["partners"][0]["fatherId"], 4);
    // Partners 1 and 4. A second push of a known partner must not add him again.
    EXPECT_EQ(model<ModelRole>().listCharacters().size(), 2u);
    EXPECT_TRUE(PartnerList::entryOf(one(4)).have);
}

TEST_F(Partners, AreListedByPlaceStarsLevelAndId) {
    enter(List{partner(3), partner(1), partner(2, Record{{"level", 5}}), partner(9, Record{{"position", 5}}),
               partner(8, Record{{"position", 2}})});
    // 8 and 9 stand in the line-up at places 2 and 5 and go first. Of those without a place, 2
    // leads with level 5, and 1 and 3, both at level 1, follow by id.
    const std::vector<int> owned{8, 9, 2, 1, 3};
    auto& list = model<PartnerList>();
    EXPECT_EQ(idsOf(list.filterCharacterList().a), owned);

    // Whom shards can make comes first, the last of them on top; on the tab of shards, too.
    const auto missing = idsOf(list.filterCharacterList().b);
    const int first = missing[0], second = missing[1];
    // Gives exactly as many shards as the table asks for, so this also checks that the bare
    // minimum is enough.
    for (int id : {first, second}) {
        const Shard* shard = PartnerTables::getCharacterPieceDic(id);
        player.server.give("2:" + std::to_string(shard->id) + ":" + std::to_string(shard->needCount));
    }
    player.pass(0.1);
    EXPECT_TRUE(model<ModelRole>().hasNewPiece);
    auto sides = list.filterCharacterList();
    // Partners who can be made move from the second side to the top of the first, although the
    // player does not have them yet. Hence have is false for the entry at the top.
    EXPECT_EQ(idsOf({sides.a.begin(), sides.a.begin() + 3}), (std::vector{second, first, 8}));
    EXPECT_FALSE(sides.a[0].have);

    // Paging goes round among those whom the player has.
    auto next = list.getCharacterViewConfig(PartnerList::entryOf(one(8)), PartnerList::Previous);
    // The round is 8, 9, 2, 1, 3. Going back from 8 wraps to 3 and skips the two makeable partners
    // listed above 8; going on from 3 leads to 8 again.
    EXPECT_EQ(next.id, 3);
    EXPECT_EQ(list.getCharacterViewConfig(next, PartnerList::Next).id, 8);

    sides = list.filterCharacterList(PartnerList::Shards);
    EXPECT_TRUE(sides.a.empty());
    EXPECT_TRUE(sides.b[0].numPiece > 0 && sides.b[1].numPiece > 0);
    // The flag was up when the shards arrived. It is down now that the tab of shards has been
    // listed.
    EXPECT_FALSE(model<ModelRole>().hasNewPiece);
    for (const PartnerEntry& entry : list.filterCharacterList(PartnerList::Attack).a)
        EXPECT_EQ(entry.dicData->type, BasePartner::Attack);
    // Behind the closed list the way leads past everybody.
    list.listClosed();
    EXPECT_EQ(list.getCharacterViewConfig(PartnerList::entryOf(one(8)), PartnerList::Next).id, 9);
}

TEST_F(Partners, SayWhatCanBeDoneForThem) {
    const Value skill = List{Record{{"id", 1}, {"fatherKey", 11}, {"level", 1}}};
    // One case each: 1 has nothing to wear, 2 has a piece in state 6 for an empty slot, 3 wears
    // everything, 4 does too but gets no tip at quality 11. 5 and 6 are prepared for the realm and
    // the skill below.
    enter(List{partner(1), partner(2, Record{{"equips", List{"1101:1", "1104:1", "1108:6"}}}),
               partner(3, Record{{"equips", ALL_WORN}}),
               partner(4, Record{{"equips", ALL_WORN}, {"quality", 11}}), partner(5, Record{{"level", 3}}),
               partner(6, Record{{"skills", skill}, {"level", 2}})});
    auto& role = model<ModelRole>();
    EXPECT_EQ(tipsOf(1), std::vector<Tip>());
    EXPECT_EQ(tipsOf(2), std::vector{Tip::FillSlot});
    EXPECT_EQ(tipsOf(3), std::vector{Tip::RaiseQuality});
    EXPECT_EQ(tipsOf(4), std::vector<Tip>());
    EXPECT_TRUE(getModuleOperateState(MODULE_CHARACTER_LIST));

    // The costs are read from the tables, so the checks below hold when the numbers there change.
    // The first need is an item and the second an amount of money.
    const Realm* next = PartnerTables::getCharacterJJBaseInfoNext(0, one(5).base->stars);
    const SkillStep* step = PartnerTables::getSkillStep(11, 1, one(6).base->stars);
    auto& user = model<ModelUser>();
    // One coin short, with the item in full supply: the tip must stay away until the very last
    // coin is there.
    user.setRoleResource(RESOURCE_YOU_XI_BI, next->needs[1].num - 1);
    player.server.give("2:" + std::to_string(next->needs[0].id) + ":" + std::to_string(next->needs[0].num));
    player.pass(0.1);
    role.updateCharacterTipData();
    EXPECT_EQ(tipsOf(5), std::vector<Tip>());
    user.setRoleResource(RESOURCE_YOU_XI_BI, next->needs[1].num);
    // Tips are worked out anew by this call, so it follows each change of a resource before the
    // tips are read.
    role.updateCharacterTipData();
    EXPECT_EQ(tipsOf(5), std::vector{Tip::RaiseRealm});

    // Sets the money to just what the skill step costs, so that the skill point alone decides:
    // with 0 points there is no tip, with 1 there is.
    user.setRoleResource(RESOURCE_YOU_XI_BI, step->cost.num);
    user.setRoleResource(RESOURCE_SKILL_POINT, 0);
    role.updateCharacterTipData();
    EXPECT_EQ(tipsOf(6), std::vector<Tip>());
    user.setRoleResource(RESOURCE_SKILL_POINT, 1);
    role.updateCharacterTipData();
    EXPECT_EQ(tipsOf(6), std::vector{Tip::RaiseSkill});
}

TEST_F(Partners, MoveInTheLineUpAndBackWhenRefused) {
    enter(List{partner(1, Record{{"position", 1}}), partner(2), partner(3)});
    auto& role = model<ModelRole>();
    // The places of partners 1, 2 and 3 in this order, read afresh at each call; 0 means out of
    // the line-up.
    auto places = [&] { return std::vector{one(1).position, one(2).position, one(3).position}; };
    std::vector<bool> heard;
    auto move = [&](int fatherid, int place) {
        role.upEmbattle_REQ(70000 + fatherid, place, [&](bool moved) { heard.push_back(moved); });
    };
    player.server.answer("2.11", Record());
    player.server.hold("2.11");
    move(2, 1);
    // The move shows while the answer is still held. Partner 2 takes place 1, and partner 1, who
    // stood there, drops to 0.
    EXPECT_EQ(places(), (std::vector{0, 1, 0}));
    player.server.release("2.11");
    player.pass(0.1);
    EXPECT_EQ(places(), (std::vector{0, 1, 0}));

    // After a refusal the server is asked how they stand.
    player.server.answer(
        "2.4", Record{{"partners", List{partner(1), partner(2, Record{{"position", 1}}), partner(3)}}});
    player.server.refuse("2.11", 3);
    move(3, 1);
    move(1, 4);
    // Both moves are shown at once, on top of each other: 3 pushes 2 out of place 1, then 1 goes
    // to the empty place 4.
    EXPECT_EQ(places(), (std::vector{4, 0, 1}));
    player.pass(0.2);
    // These are the places from the list the server sent, with partner 2 at place 1, and not an
    // undoing of the single moves.
    EXPECT_EQ(places(), (std::vector{0, 1, 0}));
    EXPECT_EQ(heard, (std::vector{true, false, false}));
}

TEST_F(Partners, StandWhereTheyWerePut) {
    player.enterTown();
    auto& role = model<ModelRole>();
    const Partner& first = *role.listCharacters().at(0);
    // Picks a place other than the present one, so that the move is a real change wherever the
    // partner stands at first.
    const int place = first.position == 2 ? 1 : 2;
    role.upEmbattle_REQ(first.id, place);
    player.pass(0.1);
    bool hasCome = false;
    role.reqListMercenary([&] { hasCome = true; });
    player.passUntil("the list has come again", [&] { return hasCome; });
    // The reference was taken before the list came again, so the model has to update the partner
    // in place and not replace the object.
    EXPECT_EQ(first.position, place);
}

TEST_F(Partners, LightTheirBonds) {
    enter(List{partner(12, Record{{"position", 1}}), partner(1, Record{{"position", 7}}),
               partner(8, Record{{"position", 2}}), partner(4)});
    const auto bonds = LineUpRules::getPartnerOnBattleJBDic();
    // Bonds come in the order of their owners' places, 12 at place 1 and 8 at place 2. Partner 1
    // at place 7 owns none that is lit, and 4 is not in the line-up.
    ASSERT_EQ(bonds.size(), 2u);
    EXPECT_EQ(bonds[0]->owerKey, 12);
    EXPECT_EQ(bonds[1]->owerKey, 8);
}

TEST_F(Partners, KnowTheTables) {
    enter(List{partner(1, Record{{"level", 3}, {"exps", 200}, {"position", 1}})});
    struct Rule {
        // For a player's level: how many may fight now, and the level at which one more may. At 11
        // it is 2 and the next comes at 12; a next of 0 means that all five are open.
        int level, now, next;
    };
    for (auto [level, now, next] :
         {Rule{0, 2, 12}, {11, 2, 12}, {12, 3, 18}, {21, 4, 22}, {22, 5, 0}, {100, 5, 0}}) {
        EXPECT_EQ(LineUpRules::getBattleCountByRoleLv(level).now, now) << level;
        EXPECT_EQ(LineUpRules::getBattleCountByRoleLv(level).most, 5) << level;
        // Without a further opening the optional is empty, and the default Opening supplies the 0
        // that the table above expects.
        EXPECT_EQ(LineUpRules::getNextOpenLevel(level).value_or(LineUpRules::Opening{}).level, next) << level;
    }
    const auto places = LineUpRules::getBgCellsDataList(12);
    // There are nine places to stand on though at most five partners fight, so the number of open
    // places and the number of fighters are separate questions.
    ASSERT_EQ(places.size(), 9u);
    EXPECT_TRUE(places[2].isOpen);
    EXPECT_FALSE(places[3].isOpen);
    EXPECT_EQ(places[8].openLV, 35);

    using namespace PartnerTables;
    // Realm numbers have gaps: 0 is followed by 11 and 16 by 21. Ask the table for the next one
    // and never add 1.
    EXPECT_EQ(getCharacterJJBaseInfoNext(16, 5)->fKey, 21);
    EXPECT_EQ(getCharacterJJNextInfo(1, 0)->reamIndex, 11);
    EXPECT_EQ(getCharacterJJNextUnlockInfo(1, 12)->reamIndex, 14);
    EXPECT_EQ(getCharacterQualityInfo(1).size(), 10u);
    EXPECT_EQ(getCharacterQualityInfo(1, 1)->equips.front(), 1101);
    // A level beyond the table gives null, which callers have to check for.
    EXPECT_EQ(getUplevelConfig(1, 1000, 3), nullptr);
    EXPECT_EQ(getQualityImg(6, 2), "common/common_pinzhi_lanse2.png");
    EXPECT_EQ(getCharacterData(1001).name, "金算盘钱满贯");

    const int stars = one(1).base->stars, before = *getLevelEnd(2, stars);
    const auto fighter = model<ModelRole>().getCharacterInEmbattle().at(0);
    // A partner's exps count from the very beginning. For the bar of level 3 the end of level 2 is
    // taken off both numbers, the 200 he has and the end of level 3.
    EXPECT_EQ(fighter.expTotalOfLevel, *getLevelEnd(3, stars) - before);
    EXPECT_EQ(fighter.expCurrOfLevel, 200 - before);
}

// --- The windows

class PartnerWindows : public Partners {
protected:
    // A new player in the list of partners. The first is 沈青禾.
    void openList(const std::string& awards) {
        player.enterTown();
        // Awards are written kind:id:count and joined by #, so "2:7102:30" gives thirty of item
        // 7102.
        player.server.give(awards);
        player.pass(0.5);
        player.tap("btnCharacter");
        player.pass(1);
    }
    // From the list into that tab of the first partner.
    void openTab(const char* tab) {
        player.tap("沈青禾");
        player.pass(1);
        player.tap(tab);
        player.pass(0.5);
    }
    // Counts all requests for a service so far, not those since the last check, so the expected
    // numbers in a test add up.
    size_t asked(const char* service) { return player.server.received(service).size(); }
    static const Partner& first() { return *model<ModelRole>().listCharacters().at(0); }
};

// Experience for the partners, what the first realm costs, and gold.
static constexpr const char* FOR_A_REALM = "1:3:600#2:7102:30#1:2:9000";

TEST_F(PartnerWindows, GoOnAfterARefusal) {
    openList(FOR_A_REALM);
    openTab("c_label_2");
    // Held and needed: the awards brought 30, and the first realm takes 21.
    EXPECT_EQ(player.read("labelCost1"), "30/21");

    player.server.refuse("2.6", 3);
    for (size_t time = 1; time <= 2; time++) {
        player.tap("btnRaise");
        player.pass(0.5);
        // Each tap must send a request of its own. A button left locked by the first refusal would
        // keep the count at 1.
        EXPECT_EQ(asked("2.6"), time);
    }
    EXPECT_EQ(first().realm, 0);

    // Whoever leaves and comes back while the server thinks about it may try again afterwards, too.
    player.server.hold("2.6");
    player.tap("btnRaise");
    player.tap("btnBack");
    player.pass(0.5);
    openTab("c_label_2");
    player.tap("btnRaise");
    player.server.release("2.6");
    player.pass(0.5);
    // Two taps were made but only one request went out: opening the window anew does not unlock
    // the button while the first request is under way.
    EXPECT_EQ(asked("2.6"), 3u);
    player.tap("btnRaise");
    player.pass(0.5);
    EXPECT_EQ(asked("2.6"), 4u);
}

TEST_F(PartnerWindows, ShowPartnersInCellsThatGrowUnderTheFinger) {
    openList("");
    Node& card = *player.look("沈青禾").getParent();
    // Touches are given in screen coordinates, so the middle of the card is converted from the
    // card's own.
    const Vec2 middle = card.toScreen()({card.getSize().width / 2, card.getSize().height / 2});
    engine().stage.touchBegan(middle);
    player.pass(0.15);
    EXPECT_FLOAT_EQ(card.getScaleX(), 1.1f);
    // Beside it the finger leaves everything as it was.
    engine().stage.touchEnded({middle.x, middle.y - 90});
    player.pass(0.5);
    EXPECT_EQ(card.getScaleX(), 1);
    // The list is still there, so lifting the finger outside the card did not count as a tap on
    // it.
    EXPECT_TRUE(player.sees("layerScroll"));
}

TEST_F(PartnerWindows, AreFoundByTheTutorialHoweverItNamesThem) {
    openList("2:5002:80");
    // Looks a view up by its class name, a path of fields divided by dots, and the value as text,
    // even where the field is a number.
    auto isFound = [](const char* view, const char* field, const char* value) {
        return session().get<GuideManager>().getInstance(view, field, value) != nullptr;
    };
    constexpr const char *CARD = "game.views.characters.CharacterItem",
                         *SLOT = "game.views.characters.CharacterDetailEquipItem";
    EXPECT_TRUE(isFound(CARD, "config.id", "1"));
    EXPECT_TRUE(isFound(CARD, "config.data.position", "1"));
    // Holds thanks to the 80 shards given above, which are just enough to make a partner.
    EXPECT_TRUE(isFound(CARD, "canCompound", "1"));
    EXPECT_FALSE(isFound(CARD, "config.id", "4711"));
    openTab("c_label_1");
    EXPECT_TRUE(isFound(SLOT, "equipId", "1101"));
    EXPECT_TRUE(isFound(SLOT, "config.data.id", "1"));
}

TEST_F(PartnerWindows, ShowANewRealmAtOnce) {
    openList(FOR_A_REALM);
    openTab("c_label_2");
    player.server.hold("2.6");
    player.tap("btnRaise");
    player.tap("btnRaise");
    player.server.release("2.6");
    player.pass(1);
    // The second tap fell while the answer was held and must not pay for the realm twice.
    EXPECT_EQ(asked("2.6"), 1u);
    EXPECT_EQ(first().realm, 11);
    // Only one second has passed, so this tap must leave the announcement open. The next one comes
    // after two and a half and closes it.
    player.tap("touch");
    player.pass(1.5);
    EXPECT_TRUE(player.reads("需达到黄阶初期巅峰")) << "it may be closed after two seconds only";
    player.tap("touch");
    player.pass(0.5);
    EXPECT_FALSE(player.sees("touch"));
    // 30 - 21 = 9 are left, and the following realm needs 42.
    EXPECT_EQ(player.read("labelCost1"), "9/42");
    player.tap("btnRaise");
    EXPECT_TRUE(player.reads("伙伴等级不足!"));
}

TEST_F(PartnerWindows, DressAPartnerUntilHisQualityRises) {
    // Five of the six pieces. 1124 is kept back, so that wearing all leaves one slot empty.
    openList("1:3:600#2:1101:1#2:1104:1#2:1108:1#2:1110:1#2:1120:1");
    player.tap("沈青禾");
    player.pass(1);
    player.tap("btnWearAll");
    player.pass(1);
    EXPECT_EQ(std::ranges::count(first().equips, Gear::Worn, &Gear::state), 5);
    player.tap("btnWearAll");
    EXPECT_TRUE(player.reads("无丹药满足条件"));
    player.server.give("2:1124:1");
    player.pass(0.5);
    EXPECT_TRUE(player.reads("可服用"));
    player.tap("btnWearAll");
    player.pass(1);
    player.tap("btnQuality");
    player.pass(1);
    EXPECT_EQ(first().quality, 2);
    // Raising the quality uses up the six worn pieces, and the slots start empty again.
    EXPECT_EQ(std::ranges::count(first().equips, Gear::Worn, &Gear::state), 0);
    EXPECT_EQ(player.read("labelName"), "沈青禾 +1");
}

TEST_F(PartnerWindows, MakeAPartnerOfHisShards) {
    openList("2:5002:79");
    EXPECT_TRUE(player.reads("79/80"));
    // One shard short of 80, the card shows the count but does not offer to make the partner.
    EXPECT_FALSE(player.reads("点击合成伙伴"));
    player.server.give("2:5002:1");
    player.pass(0.5);
    player.server.hold("2.7");
    player.tap("点击合成伙伴");
    player.tap("点击合成伙伴");
    player.server.release("2.7");
    player.pass(3);
    // Two quick taps, one request: otherwise the shards could be asked for twice.
    EXPECT_EQ(asked("2.7"), 1u);
    player.tap("touch");
    player.pass(0.5);
    EXPECT_FALSE(player.reads("点击合成伙伴"));
    player.tap("陆惊鸿");
    player.pass(1);
    EXPECT_TRUE(player.sees("c_label_3")) << "she is one of his now";
}

TEST_F(PartnerWindows, RaiseASkillAsLongAsThereArePoints) {
    openList("1:3:3000#1:2:90000");
    openTab("c_label_3");
    // Read and not assumed, since the new player's points come from the server; later checks count
    // down from here.
    const double points = model<ModelUser>().getRoleResource(RESOURCE_SKILL_POINT);
    player.tap("btnRaise");
    player.pass(0.5);
    EXPECT_EQ(model<ModelUser>().getRoleResource(RESOURCE_SKILL_POINT), points - 1);
    EXPECT_EQ(player.read("labelPoints"), "剩余技能点数: " + numberToString(points - 1));
    // Three taps a second count, each of them, while the server takes its time.
    player.server.hold("6.1");
    for (int tap = 0; tap < 3; tap++) {
        player.tap("btnRaise");
        player.pass(0.33);
    }
    player.server.release("6.1");
    player.pass(0.5);
    // One point for the first tap and three for those made while the answer was held. Unlike a new
    // realm, a skill may be raised again before the server has replied.
    EXPECT_EQ(model<ModelUser>().getRoleResource(RESOURCE_SKILL_POINT), points - 4);
    player.server.give("1:8:-100");
    player.pass(0.5);
    EXPECT_EQ(player.read("labelPoints"), "后获得 1 技能点");
    player.tap("btnRaise");
    player.pass(0.5);
    EXPECT_TRUE(player.reads("技能点?")) << "he is asked whether he buys some";
}

TEST_F(PartnerWindows, HaveNoArrowsBesideALonePartner) {
    enter(List{partner(1, Record{{"position", 1}})});
    player.tap("btnCharacter");
    player.pass(1);
    player.tap("沈青禾");
    player.pass(1);
    // With a single partner, paging would lead back to himself.
    for (const char* arrow : {"btnLeft", "btnRight"}) EXPECT_FALSE(player.sees(arrow));
}

TEST_F(PartnerWindows, LeadFromOneToTheNext) {
    enter(List{partner(1, Record{{"position", 1}}), partner(2, Record{{"position", 2}}),
               partner(3, Record{{"position", 3}})});
    player.tap("btnCharacter");
    player.pass(1);
    player.tap("沈青禾");
    player.pass(1);
    auto shown = [&] { return player.read("labelName"); };
    player.tap("btnLeft");
    player.tap("btnLeft");
    player.pass(0.5);
    // The round is 1, 2, 3, so left of the first comes the third. Had both taps counted, the
    // second partner would be shown.
    EXPECT_EQ(shown(), "叶知秋") << "two quick taps lead on once, and the round has no end";
    player.tap("btnRight");
    player.pass(0.5);
    EXPECT_EQ(shown(), "沈青禾");

    struct Drag {
        float by;
        double seconds;
        const char* then;
    };
    // Each drag starts from the partner the last one left. A quick 60 is enough to turn the page;
    // over three seconds 250 is too little and 290 suffices. Dragging left leads to the next,
    // right to the previous one.
    for (auto [by, seconds, then] : {Drag{-60, 0.1, "陆惊鸿"},
                                     {60, 0.1, "沈青禾"},
                                     {-250, 3, "沈青禾"},
                                     {290, 3, "叶知秋"},
                                     {-290, 3, "沈青禾"}}) {
        // Starts on the side the finger moves away from, to leave room for the longest drag: 380 -
        // 290 = 90 and 100 + 290 = 390.
        const float from = by < 0 ? 380 : 100;
        player.drag({from, 300}, {from + by, 300}, seconds);
        player.pass(0.5);
        EXPECT_EQ(shown(), then) << by;
    }
}
