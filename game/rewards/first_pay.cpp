/*
 * Shows the gift for a first purchase and hands it out. The window keeps no state: updateState()
 * and operate() both read it from ModelUser. When the gift is taken, the model changes that state
 * and raises PAY_DATA_UPDATE, on which the window draws itself anew.
 */
#include "game/rewards/first_pay.h"

#include "game/account/model_user.h"
#include "game/common/skeleton_animation.h"
#include "game/data/table_meta_helper.h"
#include "game/items/claims.h"
#include "game/items/model_award_type.h"
#include "game/session/def_modules.h"
#include "game/text/texts.h"

void ModelFirstPay::getReward_REQ(Done done) {
    auto taken = [this](const Value&) {
        // The value must be set before the news is raised, because updateState() reads the state
        // as soon as it hears it.
        home.get<ModelUser>().setRoleValue("firstPay", 1);
        raise(Event::PAY_DATA_UPDATE);
    };
    ask("20.6", {}, taken, std::move(done));
}

void ModelFirstPay::findOut() {
    home.get<ModelUser>().lookAgain();
}

FirstPay::FirstPay(Value config) : BaseView(moduleName, std::move(config)) {
    loadLayout("firstPay");
    const Value awards = sumAwards(TableMetaHelper::getSystemByKey("FIRST_PAY_SOMETHING"));
    constexpr float STEP = 111;
    showNamedAwards(getWidget("awards"), awards, STEP);
    // The partner in it stands beside.
    for (const Value& award : awards.items())
        if (const Value partner = ModelAwardType::getAward(award[0], award[1]); award[0] == "3")
            getWidget("figure").add<SkeletonAnimation>(partner)->setAnimation();
    setHandle("btnOperate", [this] { operate(); });
    setHandle("btnClose", [this] { close(); });
    listen(Event::PAY_DATA_UPDATE, [this] { updateState(); });
    updateState();
}

void FirstPay::updateState() {
    const auto state = model<ModelUser>().getFirstPayRewardState();
    // Before the purchase the button leads to it, afterwards to the gift. Once that is taken, the
    // stamp stands there instead.
    setVisible("btnOperate", state != ModelUser::RewardTaken);
    setVisible("stamp", state == ModelUser::RewardTaken);
    setText("btnOperate", state == ModelUser::RewardWaits ? "领取" : "充值");
}

void FirstPay::operate() {
    if (model<ModelUser>().getFirstPayRewardState() == ModelUser::NothingBought)
        return goToModule(MODULE_PAY);
    // With the gift taken the button is hidden, so this is reached while it waits.
    model<ModelFirstPay>().getReward_REQ(untilAnswered("btnOperate"));
}
