/*
 * Starts a purchase through the native host and returns without waiting for its outcome.
 * startPayment shows a message where the bridge takes no payment, and otherwise hands the offer to
 * the Android or the iOS way. On Android the channel's name picks the call and the order and units
 * of its arguments. On iOS the buyer's data goes first and the payment follows.
 */
#include "game/rewards/payment.h"

#include "engine/net/http.h"
#include "game/account/login_centre_address.h"
#include "game/session/config.h"
#include "game/stage/alert_view.h"
#include "game/stage/connect_state_view.h"
#include "game/start/native_bridge.h"

#include <cstdio>

static constexpr const char* GOODS = "钻石";
static constexpr int FEN_PER_YUAN = 100;

// Where the channel reports that the money has come.
static std::string notificationAddress() {
    return config().HTTP_LOGIN_SERIVCE + "pay.do?" + urlQuery(Record{{"channelLabel", channelLabel()}});
}

// "6.00"
static std::string inCents(double money) {
    char text[32];
    // snprintf cuts off what does not fit into the buffer instead of writing past it.
    std::snprintf(text, sizeof text, "%.2f", money);
    return text;
}

static void payOnAndroid(const std::string& channel, const Value& offer) {
    const Value server = config().SERVER_CONFIG["serverKey"].text();
    const Value money = offer["money"], diamonds = offer["zuanShi"];
    // An offer of 6 yuan gives 600 fen.
    const double fen = money.number() * FEN_PER_YUAN;
    const std::string buyer = server.text() + ":" + config().USER_ID.key(),
                      bought = std::string(GOODS) + "x" + diamonds.text();
    auto pay = [](Value arguments) { NativeBridge::callHost(NativeBridge::ACTIVITY, "pay", arguments); };

    // This channel takes the fen as a number and goes to AGGREGATOR, while those below go to
    // ACTIVITY. A channel without a branch here makes no call.
    if (channel == "qb")
        NativeBridge::callHost(
            NativeBridge::AGGREGATOR, "pay",
            List{fen, GOODS, diamonds.number(), buyer, config().HTTP_LOGIN_SERIVCE + "pay.do"});
    if (channel == "uc") pay(List{money.text(), server, config().HTTP_LOGIN_SERIVCE});
    if (channel == "huawei") pay(List{inCents(money.number()), GOODS, bought, notificationAddress(), buyer});
    if (channel == "huashuo") pay(List{money.text(), GOODS, "1", diamonds.number(), notificationAddress()});
    // The same fen as above, but as text.
    if (channel == "vivo") pay(List{numberToString(fen), GOODS, bought, server, notificationAddress()});
}

static void payOnIos(const Value& offer) {
    NativeBridge::callHost(NativeBridge::CHANNEL, "submit",
                           Record{{"channelKey", config().USER_ID},
                                  {"money", offer["money"].number()},
                                  {"serverKey", config().SERVER_CONFIG["serverKey"].id()}});
    NativeBridge::callHost(NativeBridge::CHANNEL, "initPay", Record{{"pid", offer["id"].number()}});
    showConnectState();
}

void startPayment(const Value& offer) {
    const std::string& channel = config().SDK_NAME;
    if (!NativeBridge::takesPayment()) return AlertView::showMessage("支付功能仅在真机上有用!");
    // Whatever is not Android takes the iOS way.
    NativeBridge::isPlatform("android") ? payOnAndroid(channel, offer) : payOnIos(offer);
}
