#include "game/common/go_to_module.h"

#include "game/account/doors.h"
#include "game/stage/alert_view.h"
#include "game/start/app.h"

void goToModule(const Value& module, const std::function<void()>& leave) {
    goToModule(module, leave, canEnter(module));
}

void goToModule(const Value& module, const std::function<void()>& leave, bool isOpen) {
    const Module* room = app().rooms.find(module.integer());
    if (!isOpen || !room || !room->open) return AlertView::showMessage("模块未开放");
    leave();
    goToModule(module);
}
