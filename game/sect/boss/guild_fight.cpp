/*
 * Holds three windows: the list of all chapters, the choice of tomorrow's chapter, and the rules.
 * The first two draw their cells through showChapter and gateOf, and refresh when ModelGuildBoss
 * changes. A choice stays in the window as "chosen" until its close button calls settle, which
 * sends it to the server. The fight itself opens from the list in GuildFightObj.
 */
#include "game/sect/boss/guild_fight.h"

#include "engine/widgets/bar.h"
#include "engine/widgets/check_box.h"
#include "engine/widgets/list_view.h"
#include "game/common/head_item.h"
#include "game/common/long_text.h"
#include "game/data/table_meta_helper.h"
#include "game/sect/boss/guild_fight_obj.h"
#include "game/sect/model_guild.h"
#include "game/stage/alert_view.h"
#include "game/stage/rich_text_ex.h"
#include "game/text/game_color.h"

#include <utility>

static constexpr std::string_view OPEN = "#f3ead6", CLOSED = "#a89a78", TOO_LOW = "#e87a5a";

// What all cells of "guildFightItem" have in common.
static void showChapter(Cell& cell, const BossChapter& chapter, const std::string& info,
                        std::string_view color) {
    Widget& place = cell.getWidget("head");
    // The head is scaled from its own side length to the width of its place.
    place.add<HeadItem>(ModelGuildBoss::getFace(chapter.id))
        ->setScale(place.getSize().width / HeadItem::SIDE);
    cell.setText("fightNameLabel", chapter.name);
    cell.setText("infoLabel", info);
    cell.getWidget("infoLabel").setColor(HEX2RGB(color));
}

// What keeps a chapter closed that takes a higher sect, or nothing.
static std::string gateOf(const BossChapter& chapter) {
    const Sect* sect = model<ModelGuild>().getSect();
    // A sect of level 3 before a chapter that takes 5 gets the text, while one of level 5 passes.
    // A player without a sect gets none.
    const bool isTooLow = sect && sect->level < chapter.sectLevel;
    return isTooLow ? "宗门等级" + std::to_string(chapter.sectLevel) + "开放" : "";
}

static void showGate(Cell& cell, const std::string& text) {
    cell.setText("LabelTo", text);
    cell.getWidget("LabelTo").setColor(HEX2RGB(TOO_LOW));
}

// --- All chapters

GuildFight::GuildFight(Value given) : BaseView(moduleName, std::move(given)) {
    loadSheet("guild0");
    loadSheet("guildFight0");
    loadLayout("guildFight");
    setHandle("btnClose", [this] { close(); });
    setHandle("btnRule", [] { popup<GuildFightRule>(); });
    setHandle("btnFightObj", [] { popup<GuildSetFightObj>(); });
    listen(model<ModelGuildBoss>(), ModelGuildBoss::CHANGES, [this] { refresh(); });
    // Data that is there already is drawn at once, and the request below brings newer.
    if (model<ModelGuildBoss>().isKnown()) refresh();
    model<ModelGuildBoss>().reqGuildFightData();
}

void GuildFight::refresh() {
    const auto& campaign = model<ModelGuildBoss>();
    const auto& chapters = campaign.getChapters();
    ListView& list = fillList("ScrollView", chapters, show);
    const BossChapter* now = campaign.getChapter(campaign.getToday());
    // Scrolls only when today's chapter differs from the one last scrolled to, so that later
    // refreshes leave the player's place in the list alone. The subtraction gives the index
    // because getChapter points into the same vector, which must stay so.
    if (now && std::exchange(today, now->id) != now->id)
        list.showItem(static_cast<int>(now - chapters.data()));
}

void GuildFight::show(Cell& cell, const BossChapter& chapter) {
    const auto& campaign = model<ModelGuildBoss>();
    const bool isOpen = campaign.isOpen(chapter.id);
    // The order decides which reason is told: an unbeaten chapter before this one comes first, and
    // only when that is done does the leader's choice count.
    if (isOpen)
        showChapter(cell, chapter, "每次挑战可以获得宗门贡献奖励", OPEN);
    else if (!campaign.checkBossIsOver(chapter.before))
        showChapter(cell, chapter, "需要先通关" + campaign.getChapter(chapter.before)->name, CLOSED);
    else
        showChapter(cell, chapter, "门主没有将此设为挑战目标", CLOSED);

    // An open chapter gets an empty text, so that no gate is shown.
    showGate(cell, isOpen ? "" : gateOf(chapter));
    const double left = campaign.getPercent(chapter.id);
    // The label cuts off the fraction while the bar keeps it: 45.9 reads as 45%.
    cell.setText("progressLabel", std::to_string(static_cast<int>(left)) + "%");
    cell.getWidget<Bar>("ProgressBar").setPercent(static_cast<float>(left));
    cell.setVisible("ProgressBar", isOpen && !campaign.getBosses(chapter.id).empty());
    cell.setVisible("btnGotoFight", isOpen);
    cell.setVisible("frameLight", chapter.id == campaign.getToday());
    // The box belongs to the choice of tomorrow's chapter, which uses the same kind of cell.
    cell.setVisible("CheckBox", false);
    cell.setHandle("btnGotoFight", [id = chapter.id] { GuildFightObj::show(id); });
}

// --- Tomorrow's

GuildSetFightObj::GuildSetFightObj(Value given) : BaseView(moduleName, std::move(given)) {
    loadSheet("guild0");
    loadSheet("guildFight0");
    loadLayout("guildSetFightObj");
    // settle is called from here alone, so the choice is sent once, on closing, however often the
    // ticks were changed before.
    setHandle("btnClose", [this] {
        settle();
        close();
    });
    listen(model<ModelGuildBoss>(), ModelGuildBoss::CHANGES, [this] { refresh(); });
    // Its level and his office count as well.
    listen(model<ModelGuild>(), ModelGuild::GUILD_DATA_BACK, [this] { refresh(); });
    refresh();
    model<ModelGuildBoss>().reqGuildFightData();
    model<ModelGuild>().reqGuildData();
}

void GuildSetFightObj::refresh() {
    const auto& campaign = model<ModelGuildBoss>();
    const int highest = campaign.getHighest();
    setText("Label_3", "历史最高章节：" + std::to_string(highest + 1) + "章");
    std::vector<BossChapter> offered;
    // With a highest of 4 the label says 5, and chapters 5 and 4 are offered in that order. An id
    // without a chapter is left out, as when the last one has been beaten.
    for (int id : {highest + 1, highest})
        if (const BossChapter* chapter = campaign.getChapter(id)) offered.push_back(*chapter);
    fillList("ScrollView", offered, [this](Cell& cell, const BossChapter& chapter) { show(cell, chapter); });
}

void GuildSetFightObj::show(Cell& cell, const BossChapter& chapter) {
    const bool isHighest = chapter.id == model<ModelGuildBoss>().getHighest();
    showChapter(cell, chapter, isHighest ? "明日征战重置为历史最高章节前一章" : "明日征战重置为历史最高章节",
                "#f1e881");
    for (const char* other : {"ProgressBar", "btnGotoFight", "frameLight"}) cell.setVisible(other, false);
    auto& box = cell.getWidget<CheckBox>("CheckBox");
    const std::string gate = gateOf(chapter);
    // A gated chapter shows the level it takes instead of a box, so it cannot be ticked.
    box.setVisible(gate.empty());
    showGate(cell, gate);
    if (gate.empty()) {
        cell.setText("LabelTo", "明日挑战");
        cell.getWidget("LabelTo").setColor(HEX2RGB("#fffddb"));
    }
    // Before a choice is made the tick shows what the server has set for tomorrow, and afterwards
    // what was chosen here.
    box.setChecked(chapter.id == chosen.value_or(model<ModelGuildBoss>().getTomorrow()));
    box.setChangeHandler([this, id = chapter.id](bool isTicked) { choose(id, isTicked); });
}

void GuildSetFightObj::choose(int chapter, bool isTicked) {
    const Sect* sect = model<ModelGuild>().getSect();
    if (sect && sect->office == Office::Leader)
        chosen = isTicked ? chapter : 0;
    else
        AlertView::showMessage("门主才能设置挑战目标");
    // Also after a refusal: the box has changed under the finger, and drawing anew puts the old
    // tick back.
    refresh();
}

void GuildSetFightObj::settle() {
    // No choice and an unticked one both come to 0 and send nothing, so unticking leaves the
    // server's setting as it is. Choosing what is set already sends nothing either.
    if (const int chapter = chosen.value_or(0); chapter && chapter != model<ModelGuildBoss>().getTomorrow())
        model<ModelGuildBoss>().reqSetBossData(chapter);
}

// --- The rules

GuildFightRule::GuildFightRule(Value given) : BaseView(moduleName, std::move(given)) {
    constexpr int RULES = 4003;
    loadSheet("guild0");
    loadLayout("guildFightRule");
    setHandle("btnClose", [this] { close(); });
    // As it is written: it has no mark-up.
    auto rules = std::make_shared<RichTextEX>();
    rules->addText(TableMetaHelper::getRow(DIC_ARENA_DATA, RULES)["content"].text(), HEX2RGB(color::_e5d996));
    // The text is moved away here, so its words must be added before.
    showLongText(*this, "scroll", std::move(rules));
}
