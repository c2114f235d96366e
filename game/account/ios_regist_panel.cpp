/*
 * Obtains an account and password that the login centre accepts, then calls back. At most one of
 * three layers is visible: the countdown to the automatic login, the login form or the
 * registration form. Automatic, typed and guest logins all meet in login, where asking for the
 * server list doubles as the password check. The pair under test lies in tempAccount and tempPwd
 * until finish copies it into the configuration.
 */
#include "game/account/ios_regist_panel.h"

#include "engine/base/utf8.h"
#include "engine/widgets/button.h"
#include "engine/widgets/input.h"
#include "game/account/model_login.h"
#include "game/account/user_service_protocol_view.h"
#include "game/session/user_default_util.h"
#include "game/stage/alert_view.h"

// In seconds, one for each tick of the timer.
static constexpr int COUNTDOWN = 3;
// The first length, in characters, that the login centre doesn't take.
static constexpr size_t TOO_LONG = 25;

// Counts characters, not bytes: a Chinese character takes three bytes in UTF-8 but counts once. 24
// characters pass, 25 don't.
static bool isTooLong(const std::string& text) {
    return charactersOf(text).size() >= TOO_LONG;
}

IOSRegistPanel::IOSRegistPanel(std::function<void()> succeeded)
    : BaseView(moduleName), callback(std::move(succeeded)) {
    loadLayout("login_account");
    setHandle("btnLogin", [this] { onLogin(); });
    setHandle("btnGuest", [this] { onGuest(); });
    setHandle("btnToRegist", [this] { showRegistPanel(); });
    setHandle("btnRegist", [this] { onRegist(); });
    setHandle("btnBack", [this] { showLoginPanel(); });
    // The countdown has to stop first, or its last tick would hide the form and log in with the
    // remembered account after all.
    setHandle("btnSwitch", [this] {
        handlerCountdown.stop();
        showLoginPanel();
    });
    // The return key moves on to the password while that is empty, and logs in once both can be
    // sent.
    getWidget<Input>("inputAccount").setReturnHandler([this] {
        auto& pwd = getWidget<Input>("inputPwd");
        pwd.getText().empty() ? pwd.startWriting() : onLogin();
    });
    getWidget<Input>("inputPwd").setReturnHandler([this] { onLogin(); });
    getWidget<Input>("inputPwdR2").setReturnHandler([this] { onRegist(); });
    setHandle("linkProtocol", [] { popup<UserServiceProtocolView>(); });
}

void IOSRegistPanel::onEnter() {
    BaseView::onEnter();
    checkAccount();
}

// Shows the named layer and hides the others. An empty name matches none, which hides all three.
void IOSRegistPanel::showOnly(std::string_view layer) {
    for (const char* name : {"layerAuto", "layerLogin", "layerRegist"})
        getWidget(name).setVisible(name == layer);
}

// Goes past checkAccount on purpose of the flow: a player who comes back gets the form, not
// another countdown with the stored account.
void IOSRegistPanel::show() {
    showLoginPanel();
    setVisible(true);
}

// --- The remembered account

void IOSRegistPanel::checkAccount() {
    const std::string account = UserDefaultUtil::getStringForKey("account"),
                      pwd = UserDefaultUtil::getStringForKey("pwd");
    // The automatic login needs both parts; with either one missing the form is shown.
    if (!account.empty() && !pwd.empty()) return delayLogin(account, pwd);
    // Where no password can be kept, the name needn't be written again.
    tempAccount = account;
    showLoginPanel();
}

void IOSRegistPanel::delayLogin(const std::string& account, const std::string& pwd) {
    showOnly("layerAuto");
    getWidget<Text>("labelAuto").setText("账号" + account + "登陆中...");
    auto showSeconds = [this](int left) {
        getWidget<Button>("btnSwitch").getTitle().setText("切换(" + std::to_string(left) + ")");
    };
    showSeconds(COUNTDOWN);
    // The lambda keeps its own count. From 3, the ticks show 2 and 1, and the third one logs in,
    // three seconds after the start.
    handlerCountdown = every(1, [=, this, left = COUNTDOWN]() mutable {
        if (--left > 0) return showSeconds(left);
        handlerCountdown.stop();
        // No layer is visible while the request is under way, so nothing can be pressed that would
        // start another.
        showOnly("");
        // If nobody can be reached, the countdown starts over, and so on until an answer comes or
        // the player switches. A refusal leads to the form instead.
        login(account, pwd, [=, this] { delayLogin(account, pwd); });
    });
}

// --- Login

void IOSRegistPanel::showLoginPanel() {
    showOnly("layerLogin");
    // The account is filled in the first time only, so that later visits keep what the player has
    // written.
    if (!std::exchange(loginPanelShown, true)) getWidget<Input>("inputAccount").setText(tempAccount);
}

void IOSRegistPanel::onLogin() {
    const std::string &account = getWidget<Input>("inputAccount").getText(),
                      &pwd = getWidget<Input>("inputPwd").getText();
    if (account.empty()) return AlertView::showMessage("账号不能为空~");
    if (isTooLong(account)) return AlertView::showMessage("账号长度超出限制~");
    if (pwd.empty()) return AlertView::showMessage("密码不能为空~");
    if (isTooLong(pwd)) return AlertView::showMessage("密码长度超出限制~");
    login(account, pwd, [this] { showLoginPanel(); });
}

void IOSRegistPanel::onGuest() {
    // The leading :: picks the global function, since the view has a member called config as well.
    // The fields are filled too, so the form shows the guest account if the login fails.
    getWidget<Input>("inputAccount").setText(::config().GUEST_ACCOUNT);
    getWidget<Input>("inputPwd").setText(::config().GUEST_PASSWORD);
    login(::config().GUEST_ACCOUNT, ::config().GUEST_PASSWORD, [this] { showLoginPanel(); });
}

// The server list comes only to who knows the password. `unreached` follows where nobody could say whether he
// does.
void IOSRegistPanel::login(const std::string& account, const std::string& pwd,
                           const std::function<void()>& unreached) {
    // Kept before the request is sent, because finish takes the pair from here and not from the
    // fields.
    tempAccount = account;
    tempPwd = pwd;
    auto answered = [=, this](ModelLogin::Outcome outcome, const Value&) {
        if (outcome == ModelLogin::Outcome::Success) return finish();
        const bool isRefused = outcome == ModelLogin::Outcome::Refused;
        AlertView::showMessage(isRefused ? "请检查账号密码是否正确~" : "您的网络不太给力哦~");
        isRefused ? showLoginPanel() : unreached();
    };
    model<ModelLogin>().getServerList(lifetime().guard(answered), account, pwd);
}

// --- Registration

void IOSRegistPanel::showRegistPanel() {
    showOnly("layerRegist");
    // Starts empty on each visit, so nothing is left of an earlier attempt.
    for (const char* name : {"inputAccountR", "inputPwdR1", "inputPwdR2"}) getWidget<Input>(name).setText("");
}

void IOSRegistPanel::onRegist() {
    const std::string &account = getWidget<Input>("inputAccountR").getText(),
                      &pwd = getWidget<Input>("inputPwdR1").getText(),
                      &again = getWidget<Input>("inputPwdR2").getText();
    if (account.empty()) return AlertView::showMessage("账号不能为空~");
    if (isTooLong(account)) return AlertView::showMessage("账号长度超出限制~");
    if (pwd.empty() || again.empty()) return AlertView::showMessage("密码或确认密码不能为空~");
    if (isTooLong(pwd)) return AlertView::showMessage("密码长度超出限制~");
    // Both entries must agree, as the player may not notice a slip in the one he chose.
    if (pwd != again) return AlertView::showMessage("两次输入密码不同~");
    tempAccount = account;
    tempPwd = pwd;
    model<ModelLogin>().registAccount(account, pwd,
                                      lifetime().guard([this](bool failed) { onRegistCallback(failed); }));
}

// After a failure the form stays open with its fields as they were, ready for another try.
void IOSRegistPanel::onRegistCallback(bool failed) {
    if (!failed) finish();
}

// The configuration is written before the callback, so whoever is called finds the new account
// there.
void IOSRegistPanel::finish() {
    ::config().USER_ID = tempAccount;
    ::config().TOKEN = tempPwd;
    callback();
}
