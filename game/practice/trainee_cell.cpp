/*
 * Shows a partner's face, name and progress. The constructor sets what depends on his base data
 * alone, and show sets what changes, so the same cell can be brought up to date again and again.
 */
#include "game/practice/trainee_cell.h"

#include "engine/widgets/bar.h"
#include "game/common/head_item.h"
#include "game/partners/looks.h"

static constexpr float HEAD = 112;

TraineeCell::TraineeCell(std::string moduleName, const Trainee& trainee) : BaseView(std::move(moduleName)) {
    loadLayout("practicePartner");
    setAnchor(0, 0);
    setPosition(0, 0);
    const BasePartner& base = trainee.getBase();
    head = getWidget("head").add<HeadItem>(base.row);
    head->setScale(HEAD / HeadItem::SIDE);
    head->setStarNum(base.stars);
    setPicture("imgElement", PartnerLooks::elementGlyph(base.category));
    setPicture("iconType", PartnerLooks::typeIcon(base.type));
    // Comes last because show uses head.
    show(trainee);
}

void TraineeCell::show(const Trainee& trainee) {
    shown = trainee;
    PartnerLooks::showName(getWidget("labelName"), trainee.getBase(), trainee.quality);
    head->setQuality(trainee.quality);
    head->setLevel(trainee.level);
    const bool canGain = TraineeLevels::canGain(trainee);
    const TraineeLevels::Progress progress = TraineeLevels::getRelativeExp(trainee);
    setVisible("barExp", canGain);
    setVisible("labelFull", !canGain);
    setText("labelExp", shortNumber(progress.myExp) + "/" + shortNumber(progress.needExp));
    // needExp can be 0 or less when the table has no row for the level; the lower bound of 1 keeps
    // the division sound.
    getWidget<Bar>("barExp").setPercent(
        static_cast<float>(100 * progress.myExp / std::max(1., progress.needExp)));
}
