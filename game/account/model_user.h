#pragma once

#include "game/account/recovery.h"
#include "game/account/since.h"
#include "game/link/model.h"
#include "game/session/def_resource.h"

// The role that plays, as the game server tells of it, and the account that it belongs to.
class ModelUser : public Model {
public:
    // Raised when the server has described the role anew.
    static constexpr News ROLE_TOLD{"ROLE_TOLD"};

    // --- The role that plays. What isn't there reads as 0, and writing it is ignored; writing nothing leaves
    // what was there.

    // Takes over what the game server says of the account, the answer to its login, and which roles it has.
    // The first of them will play.
    void takeAccount(const Value& answer);
    void takeRoles(const Value& roles);
    // Takes over how it describes the role that enters: the answer to 2.2.
    void takeRole(const Value& entered);
    bool isRole() const { return !roleValues.isNothing(); }
    int64_t getId() const { return getRoleValue("id").id(); }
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
    // runs on between heartbeats, also while the device sleeps. The first comes right behind the login: only
    // before that it is the device's.
    double getServerTime() const;
    double getServerMilliseconds() const;
    // Sets it, in milliseconds. When a new day has begun, the role's record and all rooms' data are asked for
    // anew: what the day brings only the server knows.
    void setServerTime(double time);
    // When the role was described on entering, or the last day began, in milliseconds; 0 while it enters.
    double timeLogin = 0;
    // The role's days as the server counts them: another number means another day.
    int getDay() const { return getRoleValue("createDays").integer(); }
    // When the role was created, in seconds.
    double getCreateTime() const;

    // What the first purchase has brought: nothing was bought yet, or its reward is taken, or waits.
    enum FirstPay { NothingBought, RewardTaken, RewardWaits };
    FirstPay getFirstPayRewardState() const;
    // Signs in for today, once at a time: DAY_SIGN_SUC with "responseData".
    void sendSign(Done done = {});
    // Takes the reward for one of the first seven days of logging in, unless another reward is being taken:
    // GET_LOGIN_PRIZE_SUC with "baseId", the day.
    void sendLoginPrize(int day, Done done = {});
    // Asks what the player has signed, taken and bought today, and the like, which only the role's own record
    // tells. The server takes this for an entering role: so it is for requests whose answer was lost (see
    // Model::findOut) and for what nothing else can tell. Who shows any of it is told; `heard` follows, also
    // when the server didn't say.
    void lookAgain(std::function<void()> heard = {});
    // Redeems a gift code. What it brings comes by push.
    void useGiftCode(const std::string& giftCode);
    // Looks up another player's line-up. CompetitionRoomBattlePreView takes the answer as it is; it may also
    // be a refusal.
    void serchRoleBattle(const Value& roleKey, Answered answered);

private:
    void findOut() override { lookAgain(); }
    void beginDay();
    void takeRecord(const Value& record);
    void forgetPurchases(const Value& record);

    // The game server's answer to the login, and the role that has entered.
    Value userValues = Record();
    Value roleValues;
    // By the resource's code.
    std::map<int, Recovery> recoveries;
    // The server's time as it was told last, and since when the role is as the server described it.
    double serverTime = 0;
    Since toldTime, toldRole;
};
