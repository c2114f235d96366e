/*
 * Shows the VIP level with its progress, the privileges of one level at a time, and the offers of
 * diamonds. The constructor fills both panels once, and showMode merely changes which of them is
 * seen. Browsing moves vipIndex, from which showPrivileges reads its text. A tap on an offer goes
 * through buy to startPayment, and PAY_DATA_UPDATE later takes the first-purchase mark off where
 * it no longer holds.
 */
#include "game/rewards/vip_view.h"

#include "engine/widgets/bar.h"
#include "engine/widgets/list_view.h"
#include "game/account/model_user.h"
#include "game/common/long_text.h"
#include "game/data/table_meta_helper.h"
#include "game/items/prop_item.h"
#include "game/rewards/payment.h"
#include "game/stage/rich_text_ex.h"
#include "game/stage/views_manager.h"
#include "game/text/texts.h"

#include <algorithm>

static constexpr int TOP_LEVEL = 12;
static constexpr double FADE = 0.2, BETWEEN_PAYMENTS = 2;
// How far a finger that taps an offer may move: then the list has moved by 10.
static constexpr float TAP_MOVES = 22;

static Value levelRow(int level) {
    return TableMetaHelper::getRow(DIC_VIPINFO, level);
}

// How many levels have privileges: all but the first, which is 0.
static int countLevels() {
    // A table of 13 rows gives 12. The lower bound of 1 keeps the remainder in browse from
    // dividing by zero when the table is empty.
    return std::max(1, static_cast<int>(TableMetaHelper::getData(DIC_VIPINFO).size()) - 1);
}

void VipView::show(Mode mode, bool popup) {
    // A view that is open already is returned to as it stands, and mode and popup then go unused.
    if (viewsManager().returnTo(moduleName)) return;
    createWithMask<VipView>(Record{{"vType", mode}}, {.opacity = 220, .popup = popup});
}

VipView::VipView(Value given) : BaseView(moduleName, std::move(given)) {
    loadSheet("vip0");
    loadLayout("vip");
    showHeader();
    // Begins with the level after the player's own: at level 3 it is 4, and at the last one it
    // stays there.
    vipIndex = std::min(model<ModelUser>().getVipLevel() + 1, countLevels());
    setText("digitsPrivileges", vipIndex);
    showPrivileges();
    showOffers();
    // Any other value, or none, begins with the privileges.
    showMode(config["vType"] == Offers ? Offers : Privileges);
    setHandle("btnClose", [this] { close(); });
    setHandle("btnPay", [this] { showMode(Offers); });
    setHandle("btnSpecil", [this] { showMode(Privileges); });
    setHandle("btnLeft", [this] { browse(-1); });
    setHandle("btnRight", [this] { browse(1); });
}

void VipView::showMode(Mode mode) {
    for (const char* name : {"renderPanel", "btnSpecil"}) setVisible(name, mode == Offers);
    for (const char* name : {"vipPanel", "btnPay"}) setVisible(name, mode == Privileges);
    setVisible("mask_up", false);
}

// --- The level

void VipView::showHeader() {
    const auto& user = model<ModelUser>();
    const int level = user.getVipLevel();
    // A row's "exp" is the total at which its level ends, so the bar counts from the end of the
    // row before. If rows 1 and 2 hold 100 and 300, a player of level 2 with 150 has gained 50 of
    // 200: the bar stands at 25 percent and 150 are missing.
    const double begin = level > 0 ? levelRow(level - 1)["exp"].number() : 0,
                 span = levelRow(level)["exp"].number() - begin,
                 gained = user.getUserValue("vipExp").number() - begin;
    setText("digitsLevel", level);
    setText("barLabel", numberToString(gained) + "/" + numberToString(span));
    getWidget<Bar>("ProgressBar").setPercent(static_cast<float>(gained * 100 / span));
    setVisible("Image_30", level < TOP_LEVEL);
    const std::string next = "再充值*res/icon/item_baoshi_noframe.png#img*" + numberToString(span - gained) +
                             "，即可成为尊贵*VIP" + std::to_string(level + 1) + "#e7ef16";
    showLine(getWidget("sentence"),
             std::make_shared<RichTextEX>(level < TOP_LEVEL ? next : "当前您是顶级VIP会员#e7ef16"));
}

// --- The privileges

void VipView::browse(int by) {
    // Counts from 0 for the remainder and back to 1 after it. With 12 levels, 12 and a step on
    // give 1, and 1 and a step back give 12. Adding the count first keeps the left side from going
    // below zero, where % would give a negative result.
    vipIndex = (vipIndex - 1 + by + countLevels()) % countLevels() + 1;
    setText("digitsPrivileges", vipIndex);
    Widget& text = getWidget("vipLabel");
    // A quick second tap breaks off the fade that still runs. The text changes while it is faded
    // out, and reads vipIndex only then, so it fits the number shown.
    text.stopActions();
    text.run(sequence(fadeOut(FADE), call([this] { showPrivileges(); }), fadeIn(FADE)));
}

void VipView::showPrivileges() {
    constexpr Color WORDS{0xf3, 0xea, 0xd6};
    auto text = std::make_shared<RichText>(TextStyle{.size = 24, .outlineWidth = 2, .lineSpace = 10});
    text->addText(levelRow(vipIndex)["des"].text(), WORDS);
    showLongText(*this, "vipLabel", std::move(text));
}

// --- The offers

// Whether an offer's first purchase, which brings more, is still to come.
static bool isFirst(const Value& offer) {
    // Holds the amounts already bought, parted by colons: after "6:30" the offers of 6 and of 30
    // are no longer first. Offers are told apart by price alone.
    const Value bought = splitText(model<ModelUser>().getRoleValue("firstString"), ':');
    return std::ranges::none_of(
        bought.items(), [&](const Value& money) { return money.number() == offer["money"].number(); });
}

void VipView::showOffers() {
    std::vector<Value> offers;
    for (const Value::Entry& row : TableMetaHelper::getData(DIC_VIPPAY).fields()) offers.push_back(row.value);
    // The order of the table's fields is not relied on.
    std::ranges::sort(offers, {}, [](const Value& offer) { return offer["id"].number(); });
    auto& list = fillList("renderPanel", offers, [this](Cell& cell, const Value& offer) {
        cell.getWidget("thing").add<PropItem>(offer);
        cell.setText("digitsDiamonds", offer["zuanShi"]);
        cell.setText("labelDetails", offer["des"]);
        cell.setText("labelMoney", offer["money"].text() + "元");
        cell.setVisible("imageFirst", isFirst(offer));
        // The offer is copied, because the vector it stands in ends with showOffers while the cell
        // lives on.
        cell.listen(Event::PAY_DATA_UPDATE, [&cell, offer] {
            if (!isFirst(offer)) cell.setVisible("imageFirst", false);
        });
        cell.setHandle([this, offer] { buy(offer); });
    });
    list.setTapDistance(TAP_MOVES);
    list.setScrollHandler([this, &list] { setVisible("mask_up", list.getPercent().y > 0); });
}

void VipView::buy(const Value& offer) {
    // exchange sets the flag and gives its old value, so further taps are dropped until the timer
    // clears it. The two seconds run from the tap, not from the end of the payment.
    if (std::exchange(isPaying, true)) return;
    after(BETWEEN_PAYMENTS, [this] { isPaying = false; });
    startPayment(offer);
}
