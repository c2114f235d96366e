/*
 * Builds the window of a won battle in one pass of the constructor. The field turn is a clock in
 * seconds which stars, partners and awards share: they take their delay from it and push it on, so
 * the order of the calls is the order in which things appear. The awards are searched for
 * partnerExp before setParners runs, because that prints it below the heads. The team's bar has
 * its own timer, and onCleanup stops its movement.
 */
#include "game/battle/result/challenge_win.h"

#include "engine/engine.h"
#include "engine/sound/audio.h"
#include "engine/widgets/bar.h"
#include "engine/widgets/text.h"
#include "game/account/model_user.h"
#include "game/account/team_progress.h"
#include "game/battle/hit_number.h"
#include "game/battle/model_fight.h"
#include "game/battle/result/victory.h"
#include "game/common/head_item.h"
#include "game/data/table_meta_helper.h"
#include "game/items/claims.h"
#include "game/items/model_award_type.h"
#include "game/partners/model_role.h"
#include "game/session/def_resource.h"
#include "game/stage/progress_bar_util.h"
#include "game/stage/shader_util.h"
#include "game/text/texts.h"

#include <algorithm>

static constexpr const char* SOUND = "res/sound/normalSound/shengli.mp3";
// When a tap may close the window, and when the title stands.
static constexpr double CLOSES_AFTER = 1.5, TITLE_STANDS = 0.5, STARS_BEGIN = 0.4;
static constexpr int PARTNERS = 5;
static constexpr float STEP = 116;

ChallengeWin::ChallengeWin(const FightReport& report, const ChallengeLines& lines) : BaseView(moduleName) {
    loadSheet("challenge0");
    loadLayout("challengeWin");
    setTeamExp(report.fightCause);
    // With three stars they start at 0.5, 0.6 and 0.7; five partners then follow from 0.7 on, 0.3
    // seconds apart, and the first award begins at 2.2.
    turn = STARS_BEGIN;
    showStars(lines.stars.value_or(report.start));
    // An award is a row of kind, id and amount. Without hasAwards the list is empty, so partnerExp
    // stays 0 and the coins are hidden.
    const Value awards = lines.hasAwards ? sumAwards(report.something) : List();
    bool hasCoins = false;
    for (const Value& award : awards.items()) {
        if (award[0] == 1 && award[1] == RESOURCE_PARTNER_EXP) partnerExp = award[2].number();
        hasCoins |= award[0] == 1 && award[1] == RESOURCE_YOU_XI_BI;
    }
    setParners(report, lines);
    setAward(awards);
    if (!hasCoins) hideCoins();
    showVictory(getWidget("emblem"));
    after(CLOSES_AFTER, [this] { setHandle("Panel_ui", [this] { close(); }); });
    ownSound(SOUND);
    engine().audio->playSound(SOUND);
}

void ChallengeWin::onCleanup() {
    BaseView::onCleanup();
    // The movement works on this window's bar and labels, so it must not go on without them.
    ProgressBarUtil::stop();
}

// What stands beside them moves into the middle.
void ChallengeWin::hideCoins() {
    Widget &team = getWidget("team"), &coins = getWidget("coins");
    coins.setVisible(false);
    team.setPosition(team.getPosition() + Vec2{coins.getSize().width / 2, 0});
}

// The node turns transparent at once, or it would be seen while it waits. The delay counts from
// the building of the window, not from the node before: with turn at 0.7 it fades in from 0.7 to
// 1.0, and the next one starts at 1.0.
void ChallengeWin::showInTurn(Node& node, double seconds) {
    node.setOpacity(0);
    node.run(sequence(delay(turn), fadeIn(seconds)));
    turn += seconds;
}

void ChallengeWin::showStars(int count) {
    getWidget("stars").setVisible(count > 0);
    for (int i = 1; i <= 3; i++) {
        Widget& star = getWidget("star" + std::to_string(i));
        star.setVisible(i <= count);
        if (i > count) continue;
        star.setOpacity(0);
        star.setScale(10);
        // The clock moves by 0.1 although a star takes 0.4 to land, so the stars overlap, and the
        // first partner begins while the last star is still shrinking into place.
        turn += 0.1;
        star.run(sequence(delay(turn), together(fadeIn(0.4), scaleTo(0.4, 1))));
    }
}

// --- The team

// The gain is counted where dungeons bring it; elsewhere the team stands as it is.
void ChallengeWin::setTeamExp(int cause) {
    const Value gain = cause == FIGHT_REASON_FUBEN ? model<ModelFight>().expChangeData : Value();
    const auto& user = model<ModelUser>();
    const auto ends = TableMetaHelper::getTeamValues();
    const double now = gain.isNothing() ? user.getRoleValue("exps").number() : gain["exps"].number();
    // The stored experience already contains the gain; the bar has to start from what the team had
    // before it.
    const double before = now - gain["change"].number();
    // The level before the battle is one more than the number of level ends already reached. With
    // ends of 100, 300 and 600, a team at 300 has passed two and stands at level 3; at 700 the
    // count gives 4, which is cut to the last level, 3.
    const auto reached = std::ranges::count_if(ends, [=](double end) { return end <= before; }) + 1;
    const int level =
        gain.isNothing() ? user.getLevel() : static_cast<int>(std::min(reached, std::ssize(ends)));
    const TeamProgress progress = teamProgress(level, before);
    auto& bar = getWidget<Bar>("progressBar");
    auto &levelLabel = getWidget<Text>("lvLabel"), &expLabel = getWidget<Text>("expLabel");
    levelLabel.setText(std::to_string(level));
    expLabel.setText(progress.getText());
    bar.setPercent(progress.getPercent());
    if (gain.isNothing() || progress.span == 0) return;
    // This runs after the function has returned, so the numbers and the level ends are copied,
    // while the bar and the labels are widgets of the window and are held by reference.
    after(TITLE_STANDS, [=, &bar, &expLabel, &levelLabel] {
        ProgressBarUtil::show(bar, now, gain["change"].number(), ends, &expLabel, &levelLabel);
    });
}

// --- The partners

void ChallengeWin::setParners(const FightReport& report, const ChallengeLines& lines) {
    std::vector<int> ids;
    for (const Fighter& fighter : report.fighters)
        if (fighter.camp == Camp::Left) ids.push_back(fighter.baseMemberId);
    auto partners = model<ModelRole>().getCharacterInEmbattleByBaseId(ids);
    if (partners.size() > PARTNERS) partners.resize(PARTNERS);

    Widget& panel = getWidget("rolePanel");
    // The row is centred: in a panel 600 wide, five partners start at 300 - 116 * 4 / 2 = 68 and
    // end at 532, and a single one stands at 300.
    float x = panel.getSize().width / 2 - STEP * (static_cast<float>(partners.size()) - 1) / 2;
    for (const auto& partner : partners) {
        constexpr float HEAD = 92, BAR = 96;
        auto* slot = panel.add<Node>();
        slot->setPosition(x, 0);
        x += STEP;
        auto head = std::make_shared<HeadItem>(TableMetaHelper::getRow(DIC_BASE_PARTNER, partner.fatherid));
        head->setQuality(partner.quality);
        head->setLevel("Lv" + std::to_string(partner.level));
        head->setStarNum(head->config["stars"].integer());
        head->setScale(HEAD / HeadItem::SIDE);
        head->setPosition(-HEAD / 2, 50);

        // The caller may supply text, percentage and isOut for a partner. Otherwise the line shows
        // the gain and the share of the current level, such as 150 of 600 as 25; a level without a
        // total counts as full, which also avoids dividing by zero.
        ChallengeLines::PartnerLine line;
        if (lines.partnerLine)
            line = lines.partnerLine(partner.fatherid);
        else
            line = {partnerExp > 0 ? "EXP+" + numStringFormat(partnerExp, SEVEN_DIGITS) : "",
                    partner.expTotalOfLevel > 0 ? 100.f * static_cast<float>(partner.expCurrOfLevel) /
                                                      static_cast<float>(partner.expTotalOfLevel)
                                                : 100};
        if (line.isOut) ShaderUtil::doGrays(*head);
        slot->addChild(head);
        auto* bar = slot->add<Bar>("#common/bar.png",
                                   lines.partnerLine ? "#common/bar_red.png" : "#common/bar_jade.png", 3.f);
        bar->setSize({BAR, 18});
        bar->setPosition(0, 34);
        bar->setPercent(line.percent);
        TextStyle style = Text::PLAIN;
        style.size = 18;
        auto* text = slot->add<Text>(line.text, style);
        text->setColor(lines.partnerLine ? Color{0x1a, 0xe0, 0x32} : Color{0xff, 0xfd, 0xdb});
        text->setPosition(0, 13);
        if (partnerExp > 0 && !lines.partnerLine) {
            auto gained = healingNum(partnerExp);
            gained->setScale(0.5f);
            gained->setOpacity(0);
            gained->setPosition(0, 34);
            // The number follows its partner by 0.2 seconds: with turn at 0.7 it appears at 0.9,
            // rises until 1.2, and is faded out and removed at 1.8.
            gained->run(sequence(delay(turn + 0.2), together(fadeIn(0.1), moveBy(0.3, {0, 40})), delay(0.3),
                                 fadeOut(0.3), removeSelf()));
            slot->addChild(gained, 1);
        }
        // This stays last in the loop, because it moves turn on and the floating number above
        // needs the start of its own partner.
        showInTurn(*slot);
    }
}

// --- What was won

void ChallengeWin::setAward(const Value& awards) {
    constexpr int SHOWN_FROM = 1000;
    // Names have room beside each other.
    constexpr float AWARD_STEP = 138;
    Value shown = List();
    for (const Value& award : awards.items()) {
        const bool isResource = award[0] == 1;
        if (isResource && award[1] == RESOURCE_YOU_XI_BI)
            getWidget<Text>("moneyLabel").setText(award[2].text());
        // Partner experience already stands below the heads, so it doesn't appear among the things
        // won.
        if (isResource && award[1] == RESOURCE_PARTNER_EXP) continue;
        const Value row = ModelAwardType::getAward(award[0], award[1]);
        // These two resources are shown whatever the id of their row; the rest needs an id of at
        // least 1000, so 999 is left out.
        if (isResource && (award[1] == RESOURCE_YOU_XI_BI || award[1] == RESOURCE_RONG_YU))
            shown.add(award);
        else if (row["id"].number() >= SHOWN_FROM)
            shown.add(award);
    }
    Widget& strip = getWidget("Panel_img");
    showNamedAwards(strip, shown, AWARD_STEP);
    // The strip has to be filled first, since its children are what gets a turn.
    for (const auto& thing : strip.getChildren()) showInTurn(*thing);
}
