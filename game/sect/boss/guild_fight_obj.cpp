/*
 * Shows one chapter's bosses, which ModelGuildBoss keeps. The window itself holds just the chapter
 * and an index, and getBoss() looks the boss up anew for each use. Turning moves the index, slides
 * in the new figure and refreshes the labels; news from the model refreshes the labels alone, or
 * closes the window once the chapter is no longer open. The constructor draws what is already
 * known and then asks the server, whose answer comes back as such news.
 */
#include "game/sect/boss/guild_fight_obj.h"

#include "engine/widgets/bar.h"
#include "game/common/skeleton_animation.h"
#include "game/items/model_award_type.h"
#include "game/items/prop_item.h"
#include "game/sect/boss/guild_box.h"
#include "game/sect/boss/guild_export_rank.h"
#include "game/session/def_resource.h"
#include "game/start/app.h"
#include "game/text/texts.h"

#include <algorithm>

void GuildFightObj::show(int chapter) {
    openOverMask(std::make_shared<GuildFightObj>(chapter), {.opacity = 204, .popup = true});
}

GuildFightObj::GuildFightObj(int chapter) : BaseView(moduleName), chapter(chapter) {
    loadSheet("guildFight0");
    loadLayout("guildFightObj");
    setText("digits", chapter);
    setPicture("title", "res/img/guild/" + model<ModelGuildBoss>().getChapter(chapter)->title);
    setHandle("btnBack", [this] { close(); });
    setHandle("btnLeft", [this] { turn(-1); });
    setHandle("btnRight", [this] { turn(1); });
    setHandle("btnScore", [] { popup<GuildExportRank>(); });
    setHandle("btnEmbattle", [] { app().rooms.find(MODULE_EMBATTLE)->open(); });
    setHandle("btnChanglle", [this] { act(); });
    // On a new day the sect may fight elsewhere.
    listen(model<ModelGuildBoss>(), ModelGuildBoss::CHANGES,
           [this] { model<ModelGuildBoss>().isOpen(this->chapter) ? refresh() : closeWithWindows(); });
    // The number of daily fights is looked up by VIP level, so fightNumLabel goes up with it.
    listen(Event::VIP_LEVEL_UP, [this] { refresh(); });
    showFigure(0);
    refresh();
    model<ModelGuildBoss>().reqGuildFightData();
}

const GuildBoss* GuildFightObj::getBoss() const {
    const auto bosses = model<ModelGuildBoss>().getBosses(chapter);
    // The model drops and rebuilds its bosses, so the pointer is for use at once and isn't kept.
    // The remainder holds the index inside the list even if the list has become shorter.
    return bosses.empty() ? nullptr : bosses[static_cast<size_t>(shown) % bosses.size()];
}

// Behind the last comes the first.
void GuildFightObj::turn(int by) {
    const auto count = static_cast<int>(model<ModelGuildBoss>().getBosses(chapter).size());
    if (count == 0) return;
    // Adding count keeps the left side of % from going below 0: with five bosses, a step of -1
    // from 0 gives (0 - 1 + 5) % 5 = 4, the last one.
    shown = (shown + by + count) % count;
    showFigure(by);
    refresh();
}

// The next one comes from the side to which the player turns.
void GuildFightObj::showFigure(int by) {
    constexpr float BESIDE = 200, HEAD = 440, SCALE = 0.78f;
    constexpr double SLIDING = 0.1;
    const GuildBoss* boss = getBoss();
    Widget& place = getWidget("figures");
    place.removeChildren();
    if (!boss) return;
    auto* figure = place.add<SkeletonAnimation>(boss->npc);
    const Vec2 middle{place.getSize().width / 2, HEAD};
    figure->setScale(SCALE);
    // With by = 0, as on opening, the figure starts in the middle and stays there; with -1 it
    // starts 200 to the left.
    figure->setPosition(middle + Vec2{BESIDE * static_cast<float>(by), 0});
    figure->run(moveTo(SLIDING, middle));
    figure->setAnimation();
}

static std::string expsOf(const GuildBoss& boss) {
    // Remains "0" when the row has no award of this kind; the amounts of other awards are passed
    // over.
    std::string exps = "0";
    for (const Value& award : awardSplit(boss.row["extraSomething"]).items())
        if (award[0] == 1 && award[1] == RESOURCE_GUILDEXP) exps = award[2].text();
    return "击败后宗门经验+" + exps;
}

void GuildFightObj::refresh() {
    const GuildBoss* boss = getBoss();
    if (!boss) return;
    setText("npcNameLabel", boss->npc["name"]);
    const int element = boss->npc["category"].integer();
    setVisible("element", element > 0);
    if (element > 0) setPicture("element", "#common/wuxing_tu_" + std::to_string(element) + ".png");
    getWidget<Bar>("ProgressBar").setPercent(static_cast<float>(boss->hp * 100 / boss->maxHp));
    setText("expLabel", expsOf(*boss));
    setText("fightNumLabel", model<ModelGuildBoss>().getFightsLeft());
    // The last one stands at the top.
    Value awards = awardSplit(boss->row["boxSomething"]);
    std::ranges::reverse(awards.list());
    fillList("ScrollView", awards, [](Cell& cell, const Value& award) {
        cell.getWidget("thing").addChild(PropItem::ofAward(award));
        cell.setText("labelName", ModelAwardType::getAward(award[0], award[1])["name"]);
    });
    setVisible("hasFight", boss->isDown());
    setVisible("boxRed", boss->hasChest());
    setText("btnChanglle", boss->isDown() ? "宝箱" : "挑战");
}

void GuildFightObj::act() {
    const GuildBoss* boss = getBoss();
    if (!boss) return;
    // One button serves both cases, as its text in refresh() says. The boss is looked up at the
    // moment of the tap, so a boss who has fallen meanwhile leads to his chests and not to a
    // fight.
    if (boss->isDown()) return GuildBox::show(boss->id);
    model<ModelGuildBoss>().reqFightBossData(boss->id, untilAnswered("btnChanglle"));
}
