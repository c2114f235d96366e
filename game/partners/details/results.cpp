/*
 * Presents a partner who was just made or raised in a window that opens through a flash. Both
 * static show functions go through flashAndOpen, which clears the tutorial and hands flash the
 * function that opens the window. The constructors then fill their layout from the partner tables
 * and end with closeByTap, so a tap does nothing until the delay is over. The realm window also
 * announces its end in onCleanup.
 */
#include "game/partners/details/results.h"

#include "engine/engine.h"
#include "engine/sound/audio.h"
#include "game/common/flash.h"
#include "game/common/skeleton_animation.h"
#include "game/data/table_meta_helper.h"
#include "game/partners/details/gains.h"
#include "game/partners/looks.h"
#include "game/stage/display.h"

static constexpr const char* SOUND = "res/sound/normalSound/jingjietisheng.mp3";
static constexpr double CLOSES_AFTER = 2;

// The tutorial makes room for it.
static void flashAndOpen(std::function<void()> open) {
    auto& guide = session().get<GuideManager>();
    guide.clearGuideDelay();
    guide.clearGuide();
    flash(std::move(open));
}

static void closeByTap(BaseView& view) {
    // The touch handler is only set once the delay is over, together with the label that tells of
    // it, so a tap left over from the screen before can't close the window unread.
    view.after(CLOSES_AFTER, [&view] {
        view.setVisible("labelClose", true);
        view.setHandle("touch", [&view] { view.close(); });
    });
}

// --- A new partner

void CharacterGotView::show(int baseId) {
    flashAndOpen([baseId] { openOverMask(std::make_shared<CharacterGotView>(baseId), {.popup = true}); });
}

CharacterGotView::CharacterGotView(int baseId) : BaseView(moduleName) {
    loadLayout("partnerGot");
    PartnerLooks::fillView(getWidget("scene"), *this);
    const BasePartner& base = PartnerTables::getCharacterData(baseId);
    auto* figure = getWidget("figure").add<SkeletonAnimation>(base.row);
    figure->setScale(2);
    figure->setAnimation();
    setText("labelName", base.name);
    Widget& stars = getWidget("stars");
    auto row = display::getStar(base.stars, 2, "#common/common_icon_xiaoxingxing2.png", {38, 36});
    // A star takes 38 and the gap 2, hence 40 for each. Five stars in a widget 240 wide start at
    // (240 - 200) / 2 = 20. Change the 40 along with the size or the gap.
    row->setPosition((stars.getSize().width - 40 * static_cast<float>(base.stars)) / 2, 0);
    stars.addChild(std::move(row));
    const Value shard = TableMetaHelper::getRow(DIC_PROP_PARTNER, baseId, "peopleId");
    setText("labelStory", PartnerLooks::beginningOf(shard["details"].text(), 128, "") + "......");
    closeByTap(*this);
}

// --- A new realm

void CharacterJJUplevelSuccessView::show(const ModelRole::RealmStep& step) {
    // The step is captured by copy, as the caller's reference may be gone when the window opens.
    flashAndOpen([step] {
        openOverMask(std::make_shared<CharacterJJUplevelSuccessView>(step), {.opacity = 200, .popup = true});
    });
}

CharacterJJUplevelSuccessView::CharacterJJUplevelSuccessView(const ModelRole::RealmStep& step)
    : BaseView(moduleName) {
    loadSheet("charactersDetail0");
    loadLayout("realmRaised");
    hideGains();
    setText("digitsBefore", step.combatBefore);
    setText("digitsAfter", step.combatAfter);
    // Without the partner the realms and the talent stay unfilled, but the strength, the sound and
    // the closing still work.
    if (const Partner* partner = model<ModelRole>().getCharacter(step.id)) {
        for (auto [side, realm] : {std::pair{"Before", step.before}, {"After", step.after}})
            PartnerLooks::showRealm(*this, realm, partner->base->stars, side);
        // The first realm has no sign.
        const Realm* before = PartnerTables::getCharacterJJBaseInfo(step.before, partner->base->stars);
        // The name stands in only for a missing icon. A realm that isn't in the tables leaves the
        // label empty too.
        setText("labelBefore", before && before->icon.empty() ? before->name : "");
        showTalent(*partner, step.after);
    }
    getWidget("light").run(forever(rotateBy(20, 360)));
    getLayout().play("open");
    ownSound(SOUND);
    engine().audio->playSound(SOUND);
    closeByTap(*this);
}

// The talent that the realm has brought, or the realm that brings the next.
void CharacterJJUplevelSuccessView::showTalent(const Partner& partner, int realm) {
    // Takes the first entry at or above the realm, so it relies on the table being in ascending
    // order. With realm 3 and talents at 2, 4 and 6, the 2 is skipped and the text names realm 4
    // as the one to reach. When no entry is left, the label keeps what the layout gave it.
    Widget& text = getWidget("labelTalent");
    for (const RealmGrowth* growth : PartnerTables::getCharacterJJUnlockInfo(partner.fatherid)) {
        if (growth->reamIndex < realm) continue;
        const bool isNew = growth->reamIndex == realm;
        const Realm* next = PartnerTables::getCharacterJJBaseInfo(growth->reamIndex, partner.base->stars);
        text.setText(isNew ? growth->unlockDetails : "需达到" + (next ? next->name : ""));
        text.setColor(isNew ? Color{25, 225, 49} : Color{249, 151, 9});
        return;
    }
}

void CharacterJJUplevelSuccessView::onCleanup() {
    // Triggered before the base class cleans up, so those who listen run while this part of the
    // window is still whole.
    model<ModelRole>().events.trigger(ModelRole::ROLE_JJ_UPLEVEL_VIEW_EXIT);
    BaseView::onCleanup();
}
