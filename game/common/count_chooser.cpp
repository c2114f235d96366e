#include "game/common/count_chooser.h"

#include "game/data/table_meta_helper.h"
#include "game/items/item_quality.h"
#include "game/items/prop_item.h"
#include "game/stage/alert_view.h"
#include "game/stage/display.h"

#include <algorithm>

static constexpr float COIN = 36;
// A button that is held steps so often, after so many steps' time, and by one more after every so many.
static constexpr double STEP = 0.05;
static constexpr int WAITS = 8, FASTER = 16;
// So long after a purchase that failed the player is told, when the server's own words have been read.
static constexpr double FAILURE_WAITS = 1;

static const char* wordsFor(CountChooser::Purpose purpose) {
    switch (purpose) {
    case CountChooser::Purpose::Buy:
        return "购买";
    case CountChooser::Purpose::Sell:
        return "出售";
    default:
        return "使用";
    }
}

CountChooser* CountChooser::choose(Choice choice) {
    // A purchase is left by its button; whoever sells or uses something may as well tap beside the window.
    const bool outsideCloses = choice.purpose != Purpose::Buy;
    auto view = std::make_shared<CountChooser>(std::move(choice));
    openOverMask(view, {.popup = true, .outsideCloses = outsideCloses});
    return view.get();
}

static int mostOf(const CountChooser::Choice& choice) {
    double most = choice.most;
    if (choice.purpose == CountChooser::Purpose::Buy && choice.price.amount > 0)
        most = std::min(most, choice.money.value_or(choice.price.getOwned()) / choice.price.amount);
    return static_cast<int>(std::clamp(most, 0., double{std::numeric_limits<int>::max()}));
}

CountChooser::CompetitionRoomShopSettlementView(Choice given)
    : BaseView(moduleName), choice(std::move(given)), most(mostOf(choice)) {
    loadLayout("CompetitionRoomShopSettlement");
    const char* words = wordsFor(choice.purpose);
    setText("labTitle", words);
    setText("btnBuy", words);

    Widget& place = getWidget("layGood");
    auto* cell = place.add<PropItem>(choice.thing);
    cell->setNumString(choice.count);
    cell->setTipsEnabled(true);
    ItemQuality::showName(getWidget("labName"), choice.thing);

    const bool hasPrice = choice.price.currency != 0;
    setVisible("labPrice", hasPrice);
    setVisible("layMoney", hasPrice);
    if (!hasPrice)
        setText("labTotal", "拥有:" + std::to_string(most));
    else
        setText("labTotal", choice.purpose == Purpose::Sell ? "获得" : "总价");
    if (const std::string icon = choice.price.getIcon(); !icon.empty()) {
        setPicture("layMoney", icon);
        getWidget("layMoney").setSize({COIN, COIN});
    }

    setStep("btnJian", -1);
    setStep("btnJia", 1);
    setHandle("btnMax", [this] { setCount(most); });
    setHandle("btnCancel", [this] { close(); });
    setHandle("btnBuy", [this] { confirm(); });
    setCount(1);
}

// A tap is one step. Whoever holds the button goes on, ever faster: half of a large stack is soon counted.
void CountChooser::setStep(const char* button, int by) {
    auto hold = [this, by] {
        stepped = -WAITS;
        stepping = every(STEP, [this, by] {
            if (++stepped > 0) setCount(std::max(1, count + by * (1 + stepped / FASTER)));
            if (count == (by < 0 ? 1 : most)) stepping.stop();
        });
    };
    auto release = [this, by] {
        stepping.stop();
        if (stepped <= 0) setCount(count + by);
    };
    setHandle(button, release, hold, {}, [this] { stepping.stop(); });
}

void CountChooser::setCount(int to) {
    count = std::min(to, most);
    setText("labNum", count);
    // Who can't pay for one still reads what one costs, and of what where no picture tells.
    const Price total = choice.price * std::max(count, 1);
    setText("labPrice", shortNumber(total.amount) + (total.getIcon().empty() ? total.getName() : ""));
    display::setBtnEnabled(getWidget("btnJian"), count > 1);
    display::setBtnEnabled(getWidget("btnJia"), count < most);
    display::setBtnEnabled(getWidget("btnMax"), count < most);
}

void CountChooser::confirm() {
    if (most < 1) {
        if (choice.purpose == Purpose::Buy) choice.price.sayLacking("Mall_CantBuyAnyOne_OnMall");
        return close();
    }
    choice.chosen(count, untilAnswered("btnBuy", [this](bool isDone) { answer(isDone); }));
}

void CountChooser::answer(bool isDone) {
    if (isDone) return close();
    if (choice.purpose != Purpose::Buy) return;
    session().timers.after(FAILURE_WAITS, [] {
        AlertView::showMessage(TableMetaHelper::getClientByKey("Mall_FailBuy_OnMall").text());
    });
}
