#include "game/rewards/first_pay.h"

#include "game/account/model_user.h"
#include "game/common/skeleton_animation.h"
#include "game/data/table_meta_helper.h"
#include "game/items/prop_item.h"
#include "game/session/def_modules.h"
#include "game/text/texts.h"

#include <algorithm>

static constexpr float PITCH = 111;

void ModelFirstPay::getReward_REQ(Done done) {
    auto taken = [this](const Value&) {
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
    Widget& place = getWidget("awards");
    // Smaller when there are many.
    const float width = place.getSize().width, count = static_cast<float>(awards.size());
    const float step = std::min(PITCH, width / std::max(count, 1.0f));
    float x = (width - step * (count - 1)) / 2;
    for (const Value& award : awards.items()) {
        auto cell = PropItem::ofAward(award, PropItem::Named::Yes);
        // The partner in it stands beside.
        if (award[0] == "3") getWidget("figure").add<SkeletonAnimation>(cell->config)->setAnimation();
        cell->setAnchor(0.5f, 0);
        cell->setScale(step / PITCH);
        cell->setPosition(x, 0);
        place.addChild(std::move(cell));
        x += step;
    }
    setHandle("btnOperate", [this] { operate(); });
    setHandle("btnClose", [this] { close(); });
    listen(Event::PAY_DATA_UPDATE, [this] { updateState(); });
    updateState();
}

void FirstPay::updateState() {
    const auto state = model<ModelUser>().getFirstPayRewardState();
    setVisible("btnOperate", state != ModelUser::RewardTaken);
    setVisible("stamp", state == ModelUser::RewardTaken);
    setText("btnOperate", state == ModelUser::RewardWaits ? "领取" : "充值");
}

void FirstPay::operate() {
    if (model<ModelUser>().getFirstPayRewardState() == ModelUser::NothingBought)
        return goToModule(MODULE_PAY);
    model<ModelFirstPay>().getReward_REQ(untilAnswered("btnOperate"));
}
