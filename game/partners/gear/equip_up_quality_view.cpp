/*
 * Shows one partner's head, name and stars at the old and the new quality, with his combat value
 * before and after and the properties gained. The numbers of the step come from the news given as
 * config, the rest from the partner that ModelRole holds and from the tables. Everything is filled
 * once, in the constructor, and nothing listens for later changes.
 */
#include "game/partners/gear/equip_up_quality_view.h"

#include "engine/engine.h"
#include "engine/sound/audio.h"
#include "game/data/properties.h"
#include "game/partners/looks.h"
#include "game/partners/model_role.h"
#include "game/stage/display.h"

static constexpr const char* SOUND = "res/sound/normalSound/pinzhitisheng.mp3";
static constexpr float STAR = 25;

void EquipUpQualityView::open(const Value& news) {
    createWithMask<EquipUpQualityView>(news, {.opacity = 200, .popup = true});
}

EquipUpQualityView::EquipUpQualityView(Value news) : BaseView(moduleName, std::move(news)) {
    loadLayout("equipUpQualityUI");
    ownSound(SOUND);
    engine().audio->playSound(SOUND);
    listenToTouches({.began = [](const Touch&) { return true; }, .ended = [this](const Touch&) { close(); }});
    const Partner* partner = model<ModelRole>().getCharacter(config["instanceId"].id());
    // The sound and the touch handler are set up before this, so a window whose partner isn't
    // found can still be closed.
    if (!partner) return;

    const BasePartner& base = *partner->base;
    const int before = config["qualityOld"].integer(), after = config["quality"].integer();
    for (auto [side, quality] : {std::pair<std::string, int>{"Before", before}, {"After", after}}) {
        getWidget("imgRole" + side).setFrame(engine().pictures.get("res/head/" + base.icon).square());
        // Who hasn't risen yet has no frame.
        setVisible("imgQuality" + side, quality > 1);
        setPicture("imgQuality" + side, "#" + PartnerTables::getQualityImg(quality, 2));
        PartnerLooks::showName(getWidget("labelName" + side), base, quality);
        Widget& stars = getWidget("stars" + side);
        auto row = display::getStar(base.stars);
        // Centres the row: three stars in a widget 200 wide start at (200 - 75) / 2 = 62.5.
        row->setPosition((stars.getSize().width - STAR * static_cast<float>(base.stars)) / 2, 0);
        stars.addChild(std::move(row));
    }
    setText("combatBefore", config["combatOld"]);
    setText("combatAfter", config["combat"]);

    // The row of the quality he leaves holds what the step adds: for a rise from 3 to 4 it is row
    // 3. Without a row the list gets an empty text.
    const QualityGear* step = PartnerTables::getCharacterQualityInfo(base.id, before);
    fillList("listAdditions", readProperties(step ? step->additions : ""),
             [partner](Cell& cell, const Property& addition) {
                 cell.setText("labelProperty",
                              addition.name + ":" + std::to_string(partner->get(addition.varName)));
                 cell.setText("labelRaise", addition.getText());
             });
}
