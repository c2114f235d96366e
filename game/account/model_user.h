#pragma once

#include "game/account/recovery.h"
#include "game/account/since.h"
#include "game/link/model.h"
#include "game/session/config.h"
#include "game/session/def_resource.h"

// The player's account and its role: the road from the login centre to the chosen game server, and back there
// after a lost connection; then what the server tells of the role that plays.
class ModelUser : public Model {
public:
    // Raised when the player is back at the login: the game server couldn't be reached, didn't let him in, or
    // said nothing. He has been told why and may try again.
    static constexpr const char* LOGIN_FAILED = "LOGIN_FAILED";
    // Raised with the account's roles whenever the game server has told them.
    static constexpr const char* ROLES_TOLD = "ROLES_TOLD";

    ModelUser();

    // --- The login centre

    // What became of a question: refused means that the account isn't welcome, not reached that another try
    // is worth it.
    enum class Outcome { Success, Refused, NotReached };
    using Listed = std::function<void(Outcome outcome, const Value& serverList)>;
    // Asks for the servers, and with them for the ticket to one. A new question takes the place of a pending
    // one. The account that is remembered on this device gets the list at hand at once.
    void getServerList(Listed callback, Value account = config().USER_ID, Value token = config().TOKEN);
    // The list received last; empty without a login.
    const Value& getServers() const { return _serverList; }

    // Registers with the login centre, which the player is told of when it refuses.
    void registAccount(const std::string& account, const std::string& password,
                       std::function<void(bool failed)> callback);

    // The channel has logged the player in.
    bool isLogined = false;

    // --- The game server

    // Connects to a server of the list, logs in and enters the game, or raises LOGIN_FAILED.
    void loginGameServer(const Value& server);
    // Logs in on the connection that stands, and enters with the role: after connecting, and again when a
    // lost connection is back.
    void doReconnectRequest();
    // Creates a role and enters the game with it. ROLES_TOLD follows: without any, it wasn't allowed.
    void createRole(const std::string& name, int sex);
    // Enters the game with the first of the account's roles; without any, the player creates one.
    void setRoleList(const Value& roles);
    // Says why it isn't going on, and lets the player log in once more.
    void offerAnotherTry(const std::string& reason = NO_ANSWER);
    static constexpr const char* NO_ANSWER = "服务器没有回应，请再试一次~";

    // --- The role that plays. What isn't there reads as 0, and writing it is ignored.

    // Takes over how the game server describes the role that enters: the answer to 2.2.
    void takeRole(const Value& entered);
    bool isRole() const { return !roleValues.isNothing(); }
    double getId() const { return getRoleValue("id").number(); }
    int getLevel() const { return getRoleValue("level").integer(); }
    int getVipLevel() const { return getUserValue("vipLv").integer(); }
    std::string getName() const { return getRoleValue("name").text(); }
    int getAvatar() const { return getRoleValue("avatar").integer(); }
    double getCombat() const { return getRoleValue("combat").number(); }
    // The number of the role's sect; 0 without one.
    int getSect() const { return getRoleValue("agencyKey").integer(); }
    // "vipLv", "payCount", ... of the account; "name", "level", "combat", "storyIndex", ... of the role.
    Value getUserValue(std::string_view key) const;
    // The account's value as it is; nothing where it has none.
    Value getValue(std::string_view key) const { return userValues[key]; }
    void setUserValue(std::string_view key, const Value& value);
    Value getRoleValue(std::string_view key) const;
    void setRoleValue(std::string_view key, const Value& value);

    // How much the role has of a resource, by its code: getRoleResource(RESOURCE_TI_LI).
    double getRoleResource(const Value& code) const;
    void setRoleResource(const Value& code, double amount);
    // Up to where stamina, energy and skill points refill by themselves, and when they do.
    double getPhysicalMax() const { return paceOf(RESOURCE_TI_LI).max; }
    double getJingliMax() const { return paceOf(RESOURCE_JING_LI).max; }
    double getSkillPointMax() const { return paceOf(RESOURCE_SKILL_POINT).max; }
    Recovery::Pace paceOf(int code) const;
    Recovery getRecovery(int code) const;
    // Takes a push of changed amounts and tells everybody: NOTIFY_RESOURCE_UPDATE with the push.
    void onResourceChange(const Value& push);

    // Whether the server has opened that module for the role.
    bool isModuleOpen(const Value& moduleId) const;
    // Opens more of them and tells which are new: NOTIFY_MODULE_OPEN with a list of numbers.
    void setModuleOpenState(const Value& modules);
    // The team level that opens a module, or -1 when it isn't opened by a level.
    int getLevelModuleOpen(const Value& moduleId) const;
    // The module that was opened by a level last and the next ones, four at most, as the news of a new level
    // shows them: records with "dic" ("id", "level", "name", "icon"), and "isOpened" for the opened one.
    Value getModuleOpenData() const;

    // The server's clock in whole seconds, and in whole milliseconds, as the server gives its own times. It
    // runs on between heartbeats, also while the device sleeps; before the first it is the device's.
    double getServerTime() const;
    double getServerMilliseconds() const;
    // Sets it, in milliseconds. When a new day has begun, all rooms ask for their data anew.
    void setServerTime(double time);
    // When the player began his day, in milliseconds.
    double timeLogin = 0;
    // When the role was created, in seconds.
    double getCreateTime() const;

    // What the first purchase has brought: nothing was bought yet, or its reward is taken, or waits.
    enum FirstPay { NothingBought, RewardTaken, RewardWaits };
    FirstPay getFirstPayRewardState() const;
    // Signs in for today, once at a time: DAY_SIGN_SUC with "responseData".
    void sendSign();
    // Takes the reward for one of the first seven days of logging in, unless another reward is being taken:
    // GET_LOGIN_PRIZE_SUC with "baseId", the day.
    void sendLoginPrize(int day);
    // Asks what the player has signed, taken and bought today, which only the role's own record tells. For
    // requests whose answer was lost; who shows any of it is told.
    void lookAgain(std::function<void()> told = {});
    // Redeems a gift code. What it brings comes by push.
    void useGiftCode(const std::string& giftCode);
    // Looks up another player's line-up. CompetitionRoomBattlePreView takes the answer as it is; it may also
    // be a refusal.
    void serchRoleBattle(const Value& roleKey, Answered answered);

    // Sends an error report to the log service.
    void log(std::string_view text);

private:
    void catchUp() override { lookAgain(); }
    void findRoles();
    void forgetTicket();
    void renewTicket(const Value& server);
    void connect(const Value& server);
    void refused();
    void startAnew();

    Value _serverList = List();
    // Whom list and ticket belong to.
    Value listedAccount, listedToken;
    // Number the questions, so that only the newest is answered.
    int lastListing = 0, lastRegistration = 0;
    // The game server's answer to the login, and the role that has entered.
    Value userValues = Record();
    Value roleValues;
    // By the resource's code.
    std::map<int, Recovery> recoveries;
    // The server's time as it was told last, and since when the role is as the server described it.
    double serverTime = 0;
    Since toldTime, toldRole;
};
