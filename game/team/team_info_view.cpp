/*
 * Draws the player's card from the user and partner models. One refresh() writes every field anew;
 * it runs once at the start, then each second for the countdowns, and at once when the face or a
 * resource changes. The view keeps nothing but the pointer to its head, so all values come fresh
 * from the models.
 */
#include "game/team/team_info_view.h"

#include "engine/widgets/bar.h"
#include "engine/widgets/digits.h"
#include "game/account/team_progress.h"
#include "game/common/head_item.h"
#include "game/data/table_meta_helper.h"
#include "game/partners/looks.h"
#include "game/partners/model_role.h"
#include "game/team/head_icon_view.h"
#include "game/text/texts.h"
#include "game/text/time_util.h"

// What refills by itself, with the widgets that tell of it.
struct Refilling {
    int resource;
    const char *amount, *next, *full;
};
// Each row ties a resource to its three labels, in the order amount, time to the next point, time
// until full. showRecoveries() walks the table, so another resource needs only another row here.
static constexpr Refilling REFILLING[] = {
    {RESOURCE_TI_LI, "labelPhysical", "labelRecoverOne", "labelRecoverAll"},
    {RESOURCE_JING_LI, "labelJingli", "labelJingliRecoverOne", "labelJingliRecoverAll"},
    {RESOURCE_SKILL_POINT, "labelSkill", "labelSkillRecoverOne", "labelSkillRecoverAll"}};
static constexpr double SECOND = 1;
static constexpr float VIP_GAP = -6;

TeamInfoView::TeamInfoView(Value given) : BaseView(moduleName, std::move(given)) {
    loadLayout("teamInfo");
    Widget& place = getWidget("imgHead");
    // Created before the first refresh(), which uses the pointer without a check.
    head = place.add<HeadItem>();
    head->setScale(place.getSize().width / HeadItem::SIDE);
    setHandle("btnClose", [this] { close(); });
    setHandle("btnChange", [] { popup<HeadIconView>(); });
    refresh();
    every(SECOND, [this] { refresh(); });
    listen({Event::HEAD_ICON_USE_SUCCESS, Event::NOTIFY_RESOURCE_UPDATE}, [this] { refresh(); });
}

void TeamInfoView::refresh() {
    const auto& user = model<ModelUser>();
    // The avatar key is the id of a row in the same table from which ModelHeadIcons takes the
    // conditions' words.
    head->setConfig(TableMetaHelper::getRow(DIC_HEAD_ICON, user.getAvatar()));
    setText("labelName", user.getName());
    setText("labelLevel", user.getLevel());
    getWidget<Digits>("labelVip").setNumber(std::to_string(user.getVipLevel()), VIP_GAP);
    setText("labelCombat", user.getCombat());
    // Partners owned out of all base characters in the tables.
    setText("labelNum", std::to_string(model<ModelRole>().listCharacters().size()) + "/" +
                            std::to_string(PartnerTables::listBaseCharacters().size()));
    showExperience();
    showRealm();
    showRecoveries();
}

void TeamInfoView::showExperience() {
    const TeamProgress progress = teamProgress();
    setText("labelExp", progress.getText());
    getWidget<Bar>("progressExp").setPercent(progress.getPercent());
}

void TeamInfoView::showRealm() {
    // Null when there is no realm to show; both pictures then get an empty name and labelNoRealm
    // appears.
    const Realm* realm = model<ModelRole>().getRealmMax();
    setVisible("labelNoRealm", !realm);
    PartnerLooks::showIcon(getWidget("imgRealm"), realm ? realm->icon : "");
    PartnerLooks::showIcon(getWidget("imgRealmName"), realm ? realm->iconName : "");
}

void TeamInfoView::showRecoveries() {
    const auto& user = model<ModelUser>();
    // Read once, so that all rows count down from the same moment.
    const double now = user.getServerTime();
    for (const Refilling& one : REFILLING) {
        const double amount = user.getRoleResource(one.resource);
        const Recovery::Pace pace = user.paceOf(one.resource);
        // The amount may stand at or above the maximum. Then nothing refills, and an empty
        // Recovery is used instead of the user's.
        const Recovery recovery = amount < pace.max ? user.getRecovery(one.resource) : Recovery();
        setText(one.amount, numStringFormat(amount) + "/" + numberToString(pace.max));
        setText(one.next, TimeUtil::formatHourTime(recovery.untilNext(now)));
        setText(one.full, TimeUtil::formatHourTime(recovery.untilFull(now, amount, pace)));
    }
}
