/*
 * Shows what the next realm brings a partner and what it costs, and asks the server to raise him.
 * refresh hands over to showGrowth and showCosts; raise checks the costs again before it sends
 * anything. The member asked holds the id of the partner whose request is under way and locks the
 * button for him until the success view has closed or a reply comes without a step. The tab needs
 * a partner whom the player has, since it reads getPartner().data without a check.
 * CharacterJJDetails lists all his talents in a window of its own.
 */
#include "game/partners/details/realm_tab.h"

#include "game/account/model_user.h"
#include "game/data/properties.h"
#include "game/data/table_meta_helper.h"
#include "game/items/fastget_view.h"
#include "game/items/model_prop.h"
#include "game/items/prop_item.h"
#include "game/partners/details/results.h"
#include "game/stage/alert_view.h"
#include "game/text/texts.h"

static constexpr Color ENOUGH{0, 255, 0}, SHORT{255, 0, 0};

static constexpr float COSTS_APART = 152;

// Decided by the partner's own growth rows, not by the realms that name the costs.
static bool isAtTop(const Partner& partner) {
    return !PartnerTables::getCharacterJJNextInfo(partner.fatherid, partner.realm);
}

// The next realm, if it asks for anything: one that names no costs asks for no level either.
static const Realm* nextCostsOf(const Partner& partner) {
    const Realm* next = PartnerTables::getCharacterJJBaseInfoNext(partner.realm, partner.base->stars);
    // Null both at the top and for a realm without costs; callers tell these apart by isAtTop.
    // Otherwise there is at least one entry in needs, on which showCosts and raise rely.
    return next && !isAtTop(partner) && !next->needs.empty() ? next : nullptr;
}

static Value shardOf(const Partner& partner) {
    return TableMetaHelper::getRow(DIC_PROP_PARTNER, partner.fatherid, "peopleId");
}

CharacterTabJJView::CharacterTabJJView(PartnerWindow& window)
    : PartnerTab(moduleName, window, "partnerRealm") {
    // Widgets count from 1, things from 0.
    for (int place : {0, 1}) things[place] = getWidget("cell" + std::to_string(place + 1)).add<PropItem>();
    setHandle("btnTalents", [this] {
        openOverMask(std::make_shared<CharacterJJDetails>(*getPartner().data), {.popup = true});
    });
    setHandle("btnRaise", [this] { raise(); });
    // After a success asked stays set while the result is shown, and is cleared here when that
    // view closes.
    listen(model<ModelRole>(), ModelRole::ROLE_JJ_UPLEVEL_VIEW_EXIT, [this] { setAsked(0); });
}

void CharacterTabJJView::refresh() {
    const Partner& partner = *getPartner().data;
    showGrowth();
    const Realm* next = nextCostsOf(partner);
    setVisible("layerCosts", next);
    setVisible("labelTop", isAtTop(partner));
    setVisible("btnRaise", !isAtTop(partner));
    if (next) showCosts(*next);
    // Compares ids, so the button works for another partner to whom the player turns while a
    // request is under way.
    getWidget("btnRaise").setTouchEnabled(asked != partner.id);
}

void CharacterTabJJView::showGrowth() {
    const Partner& partner = *getPartner().data;
    const RealmGrowth* next = PartnerTables::getCharacterJJNextInfo(partner.fatherid, partner.realm);
    // At the top the present realm's properties are listed instead, without a gain beside them.
    const RealmGrowth* shown =
        next ? next : PartnerTables::getCharacterJJInfo(partner.fatherid, partner.realm);
    fillList("listGrowth", readProperties(shown ? shown->additions : ""),
             [&partner, isNext = next != nullptr](Cell& cell, const Property& addition) {
                 cell.setText("labelProperty", addition.name + ":");
                 cell.setText("labelValue", partner.get(addition.varName));
                 cell.setText("labelGain", isNext ? "+" + shortNumber(addition.value) : "");
             });

    // The talent of the present realm, where there is no further one.
    const RealmGrowth* talent = PartnerTables::getCharacterJJNextUnlockInfo(partner.fatherid, partner.realm);
    if (!next && shown && !shown->unlockDetails.empty()) talent = shown;
    // The talent comes from the partner's growth row, the realm's name from the table for his
    // stars; reamIndex joins the two.
    const Realm* realm =
        talent ? PartnerTables::getCharacterJJBaseInfo(talent->reamIndex, partner.base->stars) : nullptr;
    setText("labelUnlock", realm ? realm->name + " 解锁" : "");
    setText("labelTalent", talent ? talent->unlockDetails : "");
}

void CharacterTabJJView::showCosts(const Realm& next) {
    const Partner& partner = *getPartner().data;
    // The first need is the thing, the second, if there is one, the coins. Shards are counted
    // apart, in needScraps.
    const Cost& thing = next.needs[0];
    showCost(1, TableMetaHelper::getPropData(thing.id, "id", thing.type), thing.num);
    setVisible("cost2", next.needScraps > 0);
    if (next.needScraps > 0) showCost(2, shardOf(partner), next.needScraps);
    const float middle = getWidget("layerCosts").getSize().width / 2;
    // Alone, the thing stands in the middle; with shards beside it, 76 to the left. In a layer 400
    // wide that is 200 or 124.
    getWidget("cost1").setPosition(next.needScraps > 0 ? middle - COSTS_APART / 2 : middle,
                                   getWidget("cost1").getPosition().y);

    const bool isHighEnough = partner.level >= next.level;
    // The missing level and the coins are never shown together: the coins appear only once the
    // level is reached.
    setVisible("labelLevel", !isHighEnough);
    setText("labelLevel", "等级需求:" + std::to_string(next.level));
    setVisible("layerCoins", isHighEnough && next.needs.size() > 1);
    // Without a second need there is no price to read below.
    if (next.needs.size() < 2) return;
    setText("labelCoins", next.needs[1].num);
    getWidget("labelCoins")
        .setColor(model<ModelUser>().getRoleResource(RESOURCE_YOU_XI_BI) >= next.needs[1].num ? ENOUGH
                                                                                              : SHORT);
}

void CharacterTabJJView::showCost(int place, const Value& row, int needed) {
    const int held = model<ModelProp>().getPropNum(row["id"]);
    const std::string number = std::to_string(place);
    // The item is set up again only when it is another one; the count is renewed each time.
    if (!(things[place - 1]->config["id"] == row["id"])) things[place - 1]->setConfig(row);
    things[place - 1]->setNumString((place == 1 ? "x" : "X") + std::to_string(held));
    setText("labelCost" + number, numStringFormat(held) + "/" + std::to_string(needed));
    getWidget("labelCost" + number).setColor(held >= needed ? ENOUGH : SHORT);
    // With 3 held of 5 needed, the number turns red and the plus appears; with 5 it is green and
    // the plus is gone.
    setVisible("plus" + number, held < needed);
    // Set at every call with its own copy of the row, so a tap leads to what is shown now.
    setHandle("cost" + number, [this, row] { FastgetView::show(row, &window); });
}

// Judges by what the player has now.
void CharacterTabJJView::raise() {
    const Partner& partner = *getPartner().data;
    // A realm without costs skips all these checks and goes straight to the request. Otherwise the
    // first thing missing ends it with its message: level, then coins, then thing or shards.
    if (const Realm* next = nextCostsOf(partner)) {
        const std::vector<Cost>& needs = next->needs;
        if (partner.level < next->level) return AlertView::showMessage("伙伴等级不足!");
        if (needs.size() > 1 && model<ModelUser>().getRoleResource(RESOURCE_YOU_XI_BI) < needs[1].num)
            return AlertView::showMessage("金币不足!");
        if (model<ModelProp>().getPropNum(needs[0].id) < needs[0].num ||
            model<ModelRole>().getCharacterPieceNum(partner.fatherid) < next->needScraps)
            return AlertView::showMessage("升阶材料不足!");
    }

    // Locks the button before the request goes out, so a second tap can't send it again.
    setAsked(partner.id);
    // The id is copied and the tab held weakly, because the player may turn to another partner or
    // close the window before the reply comes.
    model<ModelRole>().upJingjie_REQ(
        partner.id, [tab = Weak(this), id = partner.id](const std::optional<ModelRole::RealmStep>& step) {
            // Shown even when the tab has gone.
            if (step) return CharacterJJUplevelSuccessView::show(*step);
            // Only the request that set the lock may release it; a late reply for another partner
            // leaves it alone.
            if (tab && tab->asked == id) tab->setAsked(0);
        });
}

void CharacterTabJJView::setAsked(int64_t id) {
    // 0 stands for no request. The refresh brings the button in line with it.
    asked = id;
    refresh();
}

// --- Talents

CharacterJJDetails::CharacterJJDetails(const Partner& partner) : BaseView(moduleName) {
    loadLayout("talents");
    setHandle("btnClose", [this] { close(); });
    fillList("list", PartnerTables::getCharacterJJUnlockInfo(partner.fatherid),
             [realm = partner.realm](Cell& cell, const RealmGrowth* growth) {
                 cell.setText("labelTalent", growth->unlockDetails);
                 // Talents up to the present realm are bright, later ones brown: at realm 3 those
                 // with reamIndex 3 or less are bright.
                 cell.getWidget("labelTalent")
                     .setColor(growth->reamIndex <= realm ? Color{231, 240, 22} : Color{165, 96, 52});
             });
}
