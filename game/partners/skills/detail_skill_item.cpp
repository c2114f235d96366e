/*
 * Draws one skill of a partner as a card and starts the raising of it. show() copies the skill but
 * only points to the partner, then fills the texts, the art and the price from the tables. raise()
 * works on that kept state, so show() has to come first and the partner has to outlive the card.
 * The title and details that show() formats also feed the tooltip, which hangs at the top of the
 * stage and not in the card.
 */
#include "game/partners/skills/detail_skill_item.h"

#include "game/account/model_user.h"
#include "game/arts/xinfa_equip_item.h"
#include "game/common/count_chooser.h"
#include "game/data/table_meta_helper.h"
#include "game/items/model_prop.h"
#include "game/partners/looks.h"
#include "game/partners/model_role.h"
#include "game/stage/alert_view.h"
#include "game/stage/interaction.h"
#include "game/stage/views_manager.h"
#include "game/start/app.h"
#include "game/text/texts.h"

static constexpr int POWER_SKILL = 2, SKILL_BOOK = 7108;
static constexpr size_t SHOWN_BYTES = 48;

CharacterDetailSkillItem::CharacterDetailSkillItem() : BaseView(moduleName) {
    loadLayout("partnerSkill");
    art = getWidget("art").add<XinfaEquipItem>();
    art->setPosition(0, 0);
    setHandle("btnRaise", [this] { raise(); });
    setHandle(
        "card", [this] { hideToolTip(); }, [this] { showToolTip(); }, {}, [this] { hideToolTip(); });
}

// How strong a skill is. Power skills strike as often as the partner can.
static double strengthOf(const Value& row, int level, const Partner& partner) {
    // Growth counts from level 0: base 100, growth 20 and level 3 give 160. A power skill with 2
    // combos of its own, for a partner with 3, then counts 160 * 5 = 800.
    const double value = row["baseValue"].number() + level * row["growthValue"].number();
    const double combos = row["comboNum"].number();
    return row["skillType"] == POWER_SKILL && combos > 0 ? value * (partner.maxCombos + combos) : value;
}

void CharacterDetailSkillItem::show(const Partner& whose, const PartnerSkill& shown) {
    // Compared before `skill` is overwritten below. The same id at another level is a rise and
    // gets the animation; another id is just a card used for a different skill.
    const bool hasRisen = skill.id == shown.id && skill.level != shown.level;
    const bool isNew = skill.id != shown.id;
    partner = &whose;
    skill = shown;
    const Value row = TableMetaHelper::getRow(DIC_FIGHT_SKILL, skill.fatherKey);
    getLayout().setVisible(!row.isNothing());
    // Only for a new id, or each refresh of the same skill would bring the message again.
    if (row.isNothing() && isNew)
        AlertView::showMessage("技能基础id:" + std::to_string(skill.fatherKey) +
                               ", 对应的技能字典数据不存在");
    const double strength = strengthOf(row, skill.level, whose);
    title = formatWithParamsEx(row["titleDetails"], strength);
    details = formatWithParamsEx(row["details"], strength);
    setText("labelTitle", "Lv" + std::to_string(skill.level) + " " + title);
    // The limit counts bytes, and a Chinese character takes three in UTF-8, so 48 bytes hold
    // sixteen of them. The tooltip gets the full text.
    setText("labelDetails", PartnerLooks::beginningOf(details, SHOWN_BYTES, "..."));
    // Two places for each kind of skill, of which the first is shown.
    const int type = row["skillType"].integer();
    // The first places are 1, 3 and 5: type 2 gives 2 * 2 - 1 = 3, type 3 gives 5, and everything
    // else falls to 1.
    art->show({whose.fatherid, type == 2 || type == 3 ? 2 * type - 1 : 1});

    const SkillStep* step = PartnerTables::getSkillStep(skill.fatherKey, skill.level, whose.base->stars);
    const bool isTop = !step || step->cost.num == 0;
    setVisible("iconCoin", !isTop);
    setText("labelCost", isTop ? Value("满级") : Value(step->cost.num));
    if (!hasRisen) return;
    Widget& risen = getWidget("labelTitle");
    // A second rise may come while the first still plays. Both scales are absolute targets, so the
    // title ends at size 1 wherever the first was cut off.
    risen.stopActions();
    risen.run(sequence(scaleTo(0.2, 1.1f), scaleTo(0.5, 1)));
}

void CharacterDetailSkillItem::raise() {
    interaction::cooldown(&getWidget("btnRaise"));
    const auto& user = model<ModelUser>();
    // Looked up anew from the level last shown. The level on the card changes only when show() is
    // called again, not by sending the request.
    const SkillStep* step = PartnerTables::getSkillStep(skill.fatherKey, skill.level, partner->base->stars);
    if (!step) return AlertView::showMessage("技能已经升到顶级!");
    if (step->heroLevel > partner->level) return AlertView::showMessage("请先提升伙伴等级!");
    if (step->teamLevel > user.getLevel())
        return AlertView::showMessage(std::to_string(step->teamLevel) + "级可以升级被动技能");
    if (user.getRoleResource(RESOURCE_SKILL_POINT) > 0)
        return model<ModelRole>().uplevelSkill_REQ(skill.id, partner->id);

    // Without points, the books the player holds are offered, up to all of them; without books,
    // the sale of points.
    const int books = model<ModelProp>().getPropNum(SKILL_BOOK);
    if (books <= 0) return buyPoints();
    CountChooser::choose({.purpose = CountChooser::Purpose::Use,
                          .thing = TableMetaHelper::getPropData(SKILL_BOOK),
                          .most = static_cast<double>(books),
                          .chosen = [](int count, CountChooser::Answer answer) {
                              // Captures nothing of the card, so the answer may come after the
                              // card is gone.
                              model<ModelProp>().useSomething_REQ(SKILL_BOOK, count, std::move(answer));
                          }});
}

void CharacterDetailSkillItem::buyPoints() {
    // Where no sale is offered, nothing happens.
    if (auto* sale = app().rooms.offered<SkillPointSale>()) sale->ask();
}

// --- Everything about the skill, as long as it is pressed

namespace {
class SkillToolTipView : public Cell {
public:
    SkillToolTipView(const std::string& title, const std::string& details) : Cell("skillToolTip", {}) {
        static constexpr float RIM = 18;
        setText("labelTitle", title);
        setText("labelDetails", details);
        const Size heading = getWidget("labelTitle").getSize(), text = getWidget("labelDetails").getSize();
        // Three rims: below the title, between the texts, and above the details. With heights 30
        // and 90 that makes 30 + 90 + 54 = 174, the centres lying at 33 and 111. The texts must be
        // set before they are measured.
        getLayout().setSize({getSize().width, heading.height + text.height + 3 * RIM});
        setSize(getLayout().getSize());
        // What it does at this level stands below.
        for (auto [name, y] : {std::pair{"labelTitle", RIM + heading.height / 2},
                               {"labelDetails", 2 * RIM + heading.height + text.height / 2}})
            getWidget(name).setPosition(getWidget(name).getPosition().x, y);
    }
};
} // namespace

void CharacterDetailSkillItem::showToolTip() {
    hideToolTip();
    auto shown = std::make_shared<SkillToolTipView>(title, details);
    // Beside the skill, at its height.
    const Vec2 beside = toScreen()({0, getSize().height / 2});
    // The middle of its right edge meets the left edge of the card, so it opens to the left.
    shown->setAnchor(1, 0.5f);
    shown->setPosition(beside);
    // Taken before the move, which leaves `shown` empty. The card keeps only a weak hold and never
    // owns the tooltip.
    toolTip = shown.get();
    viewsManager().addToTop(std::move(shown));
}

void CharacterDetailSkillItem::hideToolTip() {
    if (toolTip) toolTip->remove();
}

// The tooltip is no child of the card and would not go with it, for instance when the window
// closes during a press.
void CharacterDetailSkillItem::onCleanup() {
    hideToolTip();
    BaseView::onCleanup();
}
