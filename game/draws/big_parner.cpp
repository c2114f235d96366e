/*
 * Fills the layout for one partner: an animated figure before turning light, the row of stars, the
 * name and a description that is looked up by the partner's id.
 */
#include "game/draws/big_parner.h"

#include "game/common/skeleton_animation.h"
#include "game/data/table_meta_helper.h"
#include "game/stage/effect_mgr.h"

static constexpr int MOST_STARS = 5;
static constexpr float FIGURE = 0.78f, RAYS = 2.2f;

BigParner::BigParner(const BasePartner& partner) : BaseView(moduleName) {
    loadLayout("BigParner");
    setAnchor(0.5f, 0);
    auto* figure = getWidget("figure").add<SkeletonAnimation>(partner.row);
    figure->setScale(FIGURE);
    figure->setAnimation();
    auto rays = EffectMgr::getEffect("choukazhuanchang_1", true);
    rays->setScale(RAYS);
    getWidget("light").addChild(std::move(rays));

    Widget& stars = getWidget("stars");
    const float unused = 1 - static_cast<float>(partner.stars) / MOST_STARS;
    // Centres the stars that stay visible. With 3 of 5, unused is 0.4, and the row moves right by
    // a fifth of its width.
    stars.setPosition(stars.getPosition() + Vec2{stars.getSize().width * unused / 2, 0});
    for (int star = 1; star <= MOST_STARS; star++)
        setVisible("star" + std::to_string(star), star <= partner.stars);
    setText("tipsNameLabel", partner.name);
    setText("contentLabel", TableMetaHelper::getRow(DIC_PROP_PARTNER, partner.id, "peopleId")["details"]);
}
