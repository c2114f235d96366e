/*
 * Opens a small window over a mask with the VIP level that was passed as "vipLv". The pay button
 * closes it before going to the recharge, so that the hint does not stay behind.
 */
#include "game/rewards/sign_tips_view.h"

#include "game/common/skeleton_animation.h"
#include "game/session/def_modules.h"

void SignTipsView::show(int vipLevel) {
    createWithMask<SignTipsView>(Record{{"vipLv", vipLevel}},
                                 {.opacity = 190, .popup = true, .outsideCloses = true});
}

SignTipsView::SignTipsView(Value given) : BaseView(moduleName, std::move(given)) {
    loadLayout("signTips");
    setText("digitsVip", config["vipLv"]);
    getWidget("figure").add<SkeletonAnimation>(Record{{"anim", "harem_chumengyao"}})->setAnimation();
    setHandle("touch", [this] { close(); });
    setHandle("btnPay", [this] {
        close();
        goToModule(MODULE_PAY);
    });
}
