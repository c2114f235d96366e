/*
 * Shows what a finished boss fight has brought. Damage and contribution come from the report; what
 * the kill itself gave is read from the boss's table row, and only after a win. The window plays
 * its sound on opening and can be closed by a tap a little later.
 */
#include "game/sect/boss/guild_fight_result.h"

#include "engine/engine.h"
#include "engine/sound/audio.h"
#include "game/battle/fights.h"
#include "game/battle/result/victory.h"
#include "game/data/table_meta_helper.h"
#include "game/items/model_award_type.h"
#include "game/session/def_resource.h"
#include "game/stage/rich_text_ex.h"
#include "game/text/game_color.h"
#include "game/text/texts.h"

static constexpr const char* SOUND = "res/sound/normalSound/shengli.mp3";
static constexpr double CLOSES_AFTER = 1.5;

void GuildFightResult::show(const FightReport& report) {
    openResult(std::make_shared<GuildFightResult>(report));
}

GuildFightResult::GuildFightResult(const FightReport& report) : BaseView(moduleName) {
    loadSheet("challenge0");
    loadLayout("guildFightResult");
    showVictory(getWidget("emblem"));
    // The second total is what the player's side has done.
    setText("hpLabel", numberToString(report.harmTotals[1].number()));
    setPicture("guildImg", "res/icon/common_icon_gongxian.png");
    for (const Value& award : sumAwards(report.something).items())
        if (award[0] == 1 && award[1] == RESOURCE_GUILD) setText("guildLabel", award[2]);
    setVisible("killPanel", false);
    // The id is the one that ModelGuildBoss::reqFightBossData put into the asker when it requested
    // the fight.
    if (report.isWon()) showKill(report.asker["boss"].integer());
    // Panel gets its handler only after 1.5 seconds, so a tap left over from the battle doesn't
    // close the result unread.
    after(CLOSES_AFTER, [this] { setHandle("Panel", [this] { close(); }); });
    ownSound(SOUND);
    engine().audio->playSound(SOUND);
}

// The sect's experience isn't the player's.
void GuildFightResult::showKill(int boss) {
    constexpr float LETTERS = 28, ICON = 44;
    auto gains = std::make_shared<RichTextEX>(Value(), LETTERS);
    const Value row = TableMetaHelper::getRow(DIC_GUILDBOSS, boss);
    for (const Value& award : sumAwards(row["extraSomething"]).items()) {
        if (award[0] == 1 && award[1] == RESOURCE_GUILDEXP) continue;
        gains->addPicture(ModelAwardType::getSmallPicture(award[0], award[1]), {}, ICON);
        gains->addText(" " + award[2].text() + "   ", HEX2RGB("#ffd767"));
    }
    // Counted after the loop: a row that gives nothing but the sect's experience leaves the line
    // empty, and the panel stays hidden.
    setVisible("killPanel", gains->count() > 0);
    showLine(getWidget("awards"), std::move(gains));
}
