/*
 * Builds the large page of one partner in two steps. The constructor fills in what is cheap: sign,
 * stars and realm, the last of them again at each property update. The figure waits for
 * showFigure, which loads a picture sheet and adds the animation once that has arrived. The page
 * keeps only a reference, so the partner has to outlive it.
 */
#include "game/lineup/embattle_main_cell.h"

#include "engine/engine.h"
#include "game/common/skeleton_animation.h"
#include "game/partners/looks.h"
#include "game/partners/partner_tables.h"
#include "game/stage/display.h"

static constexpr float LARGE_STAR = 36, STAR_GAP = 5;
// So that the feet stand above the strip with the stars.
static constexpr float FIGURE = 0.88f;

EmbattleMainCell::EmbattleMainCell(const Partner& partner) : BaseView(moduleName), partner(partner) {
    loadLayout("embattleMainCell");
    const BasePartner& base = *partner.base;
    setPicture("imgElement", PartnerLooks::elementSign(base.category));
    Node& starLayer = getWidget("starLayer");
    // A row of n stars has n - 1 gaps: five take 41 * 5 - 5 = 200, and half of what the layer has
    // left goes on each side.
    const float width = (LARGE_STAR + STAR_GAP) * static_cast<float>(base.stars) - STAR_GAP;
    starLayer.addChild(display::getStar(base.stars, STAR_GAP, "#common/star.png", {LARGE_STAR, LARGE_STAR}))
        ->setPosition((starLayer.getSize().width - width) / 2, (starLayer.getSize().height - LARGE_STAR) / 2);

    // The background follows the icon's visibility, so it has to be read after PartnerLooks has
    // set it.
    auto showRealm = [this] {
        PartnerLooks::showRealm(*this, this->partner.realm, this->partner.base->stars);
        setVisible("imgBg", getWidget("iconRealm").isVisible());
    };
    showRealm();
    listen(Event::NOTIFY_CHARACTER_PROPERTY_UPDATE, showRealm);
}

void EmbattleMainCell::showFigure() {
    const BasePartner& base = *partner.base;
    engine().pictures.load(MotionFiles::sheetOf(base.anim),
                           lifetime().guard([this, &base](const TexturePtr&) {
                               Node& layer = getWidget("partnerLayer");
                               auto* figure = layer.add<SkeletonAnimation>(base.row, true);
                               figure->setPosition(layer.getSize().width / 2, layer.getSize().height);
                               figure->setScale(FIGURE);
                               figure->setAnimation();
                           }));
}
