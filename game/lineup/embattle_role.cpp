/*
 * Draws a line-up member as a square of layered pictures, from a copy of his data that doesn't
 * change afterwards. Whoever has new data builds a new figure; only the turn tag can be changed in
 * place, and the flashes come from events. The order in which the parts are added matters, as
 * later ones lie over earlier ones. inList wraps the same figure for a list, with its grey and its
 * cover.
 */
#include "game/lineup/embattle_role.h"

#include "engine/scene/color_layer.h"
#include "engine/widgets/bar.h"
#include "game/common/head_item.h"
#include "game/data/table_meta_helper.h"
#include "game/lineup/model_embattle.h"
#include "game/partners/looks.h"
#include "game/partners/partner_tables.h"
#include "game/stage/display.h"
#include "game/stage/effect_mgr.h"
#include "game/stage/shader_util.h"

#include <algorithm>
#include <array>

static constexpr float MIDDLE = EmbattleRole::SIDE / 2, STAR = 25, STRIP = 30, SIGN = 32, INSET = 5,
                       HEALTH = 14;
static const TextStyle LETTERS{.size = 24, .outlineWidth = 2}, LEVEL{.size = 19, .outlineWidth = 2};

static Sprite* layer(Node& parent, std::string_view picture, Size size, Vec2 at) {
    auto* sprite = parent.add<Sprite>(picture);
    sprite->setSize(size);
    sprite->setPosition(at);
    return sprite;
}

// Over his stars; who has fallen says so.
static void showHealth(Node& role, int percent) {
    auto* bar = role.add<Bar>("#common/bar.png", "#common/bar_red.png", 2.f);
    bar->setSize({EmbattleRole::SIDE, HEALTH});
    bar->setPosition(MIDDLE, STRIP + HEALTH / 2 - 2);
    bar->setPercent(static_cast<float>(percent));
    if (percent == 0)
        layer(role, "#common/badge_red.png", {84, 34}, {MIDDLE, MIDDLE + 16})
            ->add<Label>("阵亡", LETTERS)
            ->setPosition(42, 17);
}

EmbattleRole::EmbattleRole(const LineUpMember& member) : member(member) {
    setSize({SIDE, SIDE});
    // The number in fatherid is looked up in one of two tables, depending on isNpc. Both rows are
    // read for the same columns below.
    const Value row = member.isNpc ? TableMetaHelper::getRow(DIC_BASE_NPC, member.fatherid)
                                   : PartnerTables::getCharacterData(member.fatherid).row;
    auto* head = add<HeadItem>(row);
    // Without a quality the head stays as the row has made it.
    if (member.quality > 0) head->setQuality(member.quality);

    layer(*this, "#common/buzhen-tu-dikuang1.png", {SIDE, STRIP}, {MIDDLE, STRIP / 2});
    const int stars = row["stars"].integer();
    auto* light = addChild(display::getStar(stars));
    // Centres the row at 25 for each star: four stars begin at 64 - 50 = 14.
    light->setPosition(MIDDLE - STAR * static_cast<float>(stars) / 2, (STRIP - STAR) / 2);

    auto* level = add<Label>("Lv" + std::to_string(member.level), LEVEL);
    level->setAnchor(1, 0);
    // Makes room for the health bar: the level sits at 28 without one and at 38 with it. What
    // counts is whether health is given, so somebody at 0 percent has his level raised too.
    level->setPosition(SIDE - INSET, STRIP - 2 + (member.health ? HEALTH - 4 : 0));

    const Vec2 corner{INSET + SIGN / 2, SIDE - INSET - SIGN / 2};
    layer(*this, "#common/wuxing_tu_dikuang.png", {SIGN, SIGN}, corner);
    // Category 0 leaves the ground of the sign empty.
    if (const int category = row["category"].integer())
        layer(*this, PartnerLooks::elementGlyph(category), {SIGN - 8, SIGN - 8}, corner);

    if (member.health) showHealth(*this, *member.health);
    // Without a picture the pointer stays null, and inList goes by that.
    if (member.mark.empty()) return;
    mark = add<Sprite>(member.mark);
    mark->setAnchor(1, 1);
    mark->setPosition(SIDE, SIDE);
}

std::shared_ptr<EmbattleRole> EmbattleRole::inList(const LineUpMember& member) {
    auto cell = std::make_shared<EmbattleRole>(member);
    if (!member.canJoin) ShaderUtil::doGrays(*cell);
    // The mark keeps its colours on a grey figure. This has to follow doGrays, which would grey it
    // again.
    if (cell->mark) ShaderUtil::undoGrays(*cell->mark);
    if (!member.isPlaced()) return cell;
    // Added last, so that the shade lies over the whole figure and the tick over the shade.
    cell->add<ColorLayer>(Color{0, 0, 0, 100}, Size{SIDE, SIDE});
    cell->add<Sprite>("#commonEmbattle/zhuangbei-icon-gou1.png")->setPosition(MIDDLE, MIDDLE);
    return cell;
}

void EmbattleRole::followBonds() {
    // The news goes to all figures that follow bonds, so each compares the number with its own.
    // The trigger chooses between the green and the red effect.
    model<ModelEmbattle>().events.bind(ModelEmbattle::JIBAN_VALID_CHARACTER_IN_EMBATTLE, lifetime(),
                                       [this](const Value& news) {
                                           if (news["baseId"] == this->member.fatherid)
                                               flash(news["trigger"].isYes());
                                       });
}

void EmbattleRole::showAttackIndex(int index) {
    // The board calls this whenever it settles, mostly with the same number, and then the tag
    // stays. Otherwise the old tag goes first, so 0 simply leaves none.
    if (index == std::exchange(attackIndex, index)) return;
    if (tag) std::exchange(tag, nullptr)->remove();
    if (index <= 0) return;
    static constexpr std::array TURNS{"一手", "二手", "三手", "四手", "五手", "六手", "七手", "八手", "九手"};
    tag = layer(*this, "res/img/battlecommon/buzhen-biaoqiandi-jishou.png", {60, 34}, {SIDE - 18, SIDE - 5});
    // Turn 1 reads entry 0. Beyond nine the last words are repeated: 12 becomes 9 and reads entry
    // 8. Since 0 and less have returned above, the subtraction can't go below zero.
    auto* words = tag->add<Label>(TURNS.at(std::min<size_t>(index, TURNS.size()) - 1), LETTERS);
    words->setPosition(27, 17);
}

void EmbattleRole::flash(bool hasTriggered) {
    EffectMgr::playOnce(*this, hasTriggered ? "Buff_greeneffect" : "Buff_redeffect")
        ->setPosition(MIDDLE + 5, MIDDLE + 10);
}
