#include "game/common/go_to_module.h"

#include "game/account/doors.h"
#include "game/session/def_modules.h"
#include "game/stage/alert_view.h"
#include "game/start/native_bridge.h"

void goToModule(const Value& module, const std::function<void()>& leave) {
    if (!canEnter(module)) return AlertView::showMessage("模块未开放");
    leave();
    // Where nobody can pay, the presents in the hall count as that.
    const bool isPresent = module == MODULE_PAY && !NativeBridge::takesPayment();
    goToModule(isPresent ? Value(MODULE_REWARD_HALL) : module);
}
