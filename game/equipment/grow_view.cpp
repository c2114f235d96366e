/*
 * Shows one piece of equipment and lets the player enhance or refine it. Each tab works out its
 * own level, limit and gains and hands them to showProgress, which draws the part that both have
 * in common. A tap only sends a request: the model writes the answer into the same Equipment that
 * this window refers to, then raises a notice that leads back to updateUI. Changes of gold, bag or
 * team level redraw the window as well, since they decide what can be afforded or opened.
 */
#include "game/equipment/grow_view.h"

#include "engine/widgets/bar.h"
#include "engine/widgets/list_view.h"
#include "game/account/model_user.h"
#include "game/data/table_meta_helper.h"
#include "game/equipment/equipment_cell.h"
#include "game/equipment/model_equipment.h"
#include "game/items/fastget_view.h"
#include "game/items/item_quality.h"
#include "game/items/prop_item.h"
#include "game/partners/details/character_view.h"
#include "game/partners/details/gains.h"
#include "game/partners/model_role.h"
#include "game/stage/alert_view.h"
#include "game/stage/effect_mgr.h"
#include "game/stage/views_manager.h"
#include "game/text/texts.h"

#include <cmath>
#include <ranges>

// The order matters: the first stone belongs to the widget "stone1", and showRefining finds the
// number in the bag by the same index.
static constexpr int STONES[] = {7127, 7128, 7129, 7130};
static constexpr size_t SHOWN_GAINS = 2;
static constexpr int SEVERAL = 5;
static constexpr double COUNTS = 0.4;
static constexpr Color RED{238, 19, 18}, ORANGE{249, 151, 9}, GREEN{25, 225, 49};

static std::string outOf(int level, int most) {
    return std::to_string(level) + "/" + std::to_string(most);
}

static int teamLevel() {
    return model<ModelUser>().getLevel();
}

void EquipmentGrowView::show(const Equipment& equipment, Tab tab) {
    openOverMask(std::make_shared<EquipmentGrowView>(equipment, tab), {.opacity = 204, .keepShown = true});
}

// The shown strength starts at the real one, so the first drawing sets the digits at once instead
// of counting up.
EquipmentGrowView::EquipmentGrowView(const Equipment& equipment, Tab tab)
    : BaseView(moduleName), equipment(equipment), combat(equipment.combat) {
    loadLayout("equipmentGrow");
    cell = getWidget("cell").add<PropItem>();
    // The cell and the stones must exist before the tabs are set, because the tabs' callback runs
    // updateUI, which writes into both.
    addStones();
    setHandle("btnClose", [this] { close(); });
    setHandle("btnQH", [this] { enhance(1); });
    setHandle("btnQHFive", [this] { enhance(SEVERAL); });
    tabs.set(
        *this, {"btnEnhance", "btnRefine"}, [this](int) { updateUI(); }, tab);

    listen(model<ModelEquipment>(),
           {ModelEquipment::EQUIPMENT_QIANG_HUA_NOTIFY, ModelEquipment::EQUIPMENT_JING_LIAN_NOTIFY},
           [this](const Value& news) {
               // Redrawn after a failure too, and for any piece; the celebration is only for a
               // success with this one.
               updateUI();
               if (news["success"].isYes() && news["panoplyKey"] == this->equipment.panoplyKey) celebrate();
           });
    listen(model<ModelEquipment>(), ModelEquipment::EQUIPMENT_ADDED_NOTIFY, [this] { updateUI(); });
    listen({Event::NOTIFY_RESOURCE_UPDATE, Event::NOTIFY_PROP_UPDATE, Event::NOTIFY_TROOPS_LEVEL_UPDATE},
           [this] { updateUI(); });
    // His own window says so itself.
    listen(Event::NOTIFY_CHARACTER_PROPERTY_UPDATE, [this](const Value& news) {
        // The notice names a partner by his own id, while equipment knows its wearer by the base
        // partner, so he has to be looked up first. Nothing is shown when there is no wearer or
        // the strength stays the same.
        const Partner* wearer = model<ModelRole>().getCharacterByBaseId(this->equipment.ownerKey);
        const int change = news["changes"]["combat"].integer();
        if (wearer && news["id"] == wearer->id && change && !viewsManager().isOpen(CharacterView::moduleName))
            showCombatChange(wearer->combat, change, OVER_WINDOW);
    });
}

void EquipmentGrowView::updateUI() {
    const EquipmentKind& kind = *equipment.kind;
    setText("labelUsed", whoWears(equipment));
    cell->setConfig(kind.row);
    setText("labelName", kind.name);
    getWidget("labelName").setColor(ItemQuality::getQualityColor(kind.quality));
    setText("labelAptitude", EquipmentTables::equipmentQualityConfig(kind.quality));
    showCombat();
    const bool isEnhancing = tabs.getChosen() == Enhance;
    setVisible("enhancing", isEnhancing);
    setVisible("refining", !isEnhancing);
    isEnhancing ? showEnhancing() : showRefining();
}

void EquipmentGrowView::showCombat() {
    Widget& digits = getWidget("digitsCombat");
    // Nothing to count: the digits are written directly.
    if (combat == equipment.combat) return digits.setText(std::to_string(combat));
    // Stops a count that is still running, or two would write into the same digits. The new one
    // starts from the figure now on show, so it doesn't jump: if 1100 is reached on the way from
    // 1000 to 1200 and the goal becomes 1300, it goes on from 1100 to 1300.
    counting.stop();
    counting = digits.run(tween(
        COUNTS, [](Node&) {},
        [this, &digits, from = combat, to = equipment.combat](Node&, float progress) {
            combat = static_cast<int>(std::lround(std::lerp(from, to, progress)));
            digits.setText(std::to_string(combat));
        }));
}

void EquipmentGrowView::showProgress(const Progress& progress) {
    const int level = progress.level, most = progress.most;
    setText("labelTitle", progress.title);
    setText("labelNow", outOf(level, most));
    // `most` is what the team level opens, `isLast` means that the table has no further level. At
    // level 4 of 10 this says "5/10" in green; at level 10 of 10 with more in the table, "11/10"
    // in red.
    setText("labelNext", progress.isLast ? "已满级" : outOf(level + 1, most));
    getWidget("labelNext").setColor(level < most ? GREEN : RED);
    setText("labelEffect", progress.effect);
    auto shown = progress.gains | std::views::take(SHOWN_GAINS);
    fillList("listGains", shown, [level](Cell& row, const Property& gain) {
        row.setText("labelProperty", gain.name + ":");
        // The first level brings no gain, so level 3 has twice the gain now and three times with
        // the next one.
        row.setText("labelNow", (gain * (level - 1)).getText());
        row.setText("labelNext", (gain * level).getText());
    });
}

void EquipmentGrowView::celebrate() {
    EffectMgr::playOnce(*cell, "hecheng_b");
    // Both labels swell to a quarter more and must end at scale 1, or they would stay large.
    for (const char* name : {"labelNow", "digitsCombat"})
        getWidget(name).run(sequence(scaleTo(0.1, 1.25f), scaleTo(0.15, 1)));
}

// --- Enhancing

void EquipmentGrowView::showEnhancing() {
    const int quality = equipment.kind->quality, stage = equipment.stage,
              most = EquipmentTables::getEquipmentCurStepMax(quality, teamLevel());
    // Either can be null: `step` when the table has no such stage, `next` behind the last one.
    // `next` doesn't depend on the team level, so it tells the end of the table from a level that
    // is merely closed.
    const EnhanceStep *step = EquipmentTables::getEquipmentStepBaseData(stage, quality),
                      *next = EquipmentTables::getEquipmentStepBaseData(stage + 1, quality);
    showProgress({"强化等级:", "强化效果", stage, most, !next, equipment.kind->stageString});
    if (step) setText("labelCost", step->cost);
    const double gold = model<ModelUser>().getRoleResource(RESOURCE_YOU_XI_BI);
    // Red warns that the gold is short; the button's handler doesn't check this itself.
    getWidget("labelCost").setColor(step && step->cost > gold ? RED : ORANGE);
    setVisible("cost", next);
}

void EquipmentGrowView::enhance(int count) {
    const int quality = equipment.kind->quality;
    // Asks whether one more level is open, not whether `count` are: at stage 8 with 10 open, a
    // count of 5 is sent unchanged.
    if (equipment.stage < EquipmentTables::getEquipmentCurStepMax(quality, teamLevel()))
        return model<ModelEquipment>().levelup_REQ(equipment.panoplyKey, count);
    // Not even one level is open. Either the table ends here, or the next level needs a higher
    // team level, which the message then names.
    const EnhanceStep* next = EquipmentTables::getEquipmentStepBaseData(equipment.stage + 1, quality);
    if (!next) return AlertView::showMessage("已强化至最高等级");
    FastgetView::showForLevel("需要队伍等级" + std::to_string(next->teamlevel) + "级", this);
}

// --- Refining

void EquipmentGrowView::addStones() {
    for (int id : STONES) {
        // Taken before the push below, so the first stone gets number 1, to match the layout's
        // names.
        const std::string number = std::to_string(stones.size() + 1);
        const Value row = TableMetaHelper::getPropData(id);
        stones.push_back(getWidget("stone" + number).add<PropItem>(row));
        // The experience is the third part between colons: "1:2:50" would show 50.
        setText("labelExperience" + number, "经验+" + splitText(row["converts"], ':')[2].text());
        setHandle("btnStone" + number, [this, id, row] {
            // Counted at the tap rather than when the window opens, since stones are used up and
            // won meanwhile. With none left, the tap leads to where they can be had.
            if (model<ModelProp>().getPropNum(id) > 0)
                model<ModelEquipment>().stepup_REQ(equipment.panoplyKey, id);
            else
                FastgetView::show(row, this);
        });
    }
}

void EquipmentGrowView::showRefining() {
    const int quality = equipment.kind->quality, level = equipment.level,
              most = EquipmentTables::getEquipmentCurLevelMax(quality, teamLevel());
    const RefineStep *step = EquipmentTables::getEquipmentLevelBaseData(level, quality),
                     *before = EquipmentTables::getEquipmentLevelBaseData(level - 1, quality),
                     *next = EquipmentTables::getEquipmentLevelBaseData(level + 1, quality);
    showProgress({"精炼等级:", "升阶效果", level, most, !next, equipment.kind->levelString});
    setText("labelStep", "精炼等级:" + std::to_string(level) + "阶");
    // The table and the equipment both hold the experience of all levels together, so what the
    // levels before took is subtracted. If the level before ends at 100 and this one at 300, a
    // vitality of 150 shows as 50/200 and fills a quarter of the bar. Without a row before this
    // level, nothing is subtracted.
    const int behind = before ? before->vitality : 0, experience = equipment.vitality - behind,
              span = step ? step->vitality - behind : 0;
    setText("labelProgress", outOf(experience, span));
    // A span of 0, as when the level has no row, shows a full bar and avoids a division by zero.
    getWidget<Bar>("barProgress")
        .setPercent(span > 0 ? 100.f * static_cast<float>(experience) / static_cast<float>(span) : 100);
    for (size_t i = 0; i < stones.size(); i++)
        stones[i]->setNumString("x" + std::to_string(model<ModelProp>().getPropNum(STONES[i])));
}
