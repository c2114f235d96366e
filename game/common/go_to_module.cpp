#include "game/common/go_to_module.h"

#include "game/account/doors.h"
#include "game/stage/alert_view.h"

void goToModule(const Value& module, const std::function<void()>& leave) {
    if (!canEnter(module)) return AlertView::showMessage("模块未开放");
    leave();
    goToModule(module);
}
