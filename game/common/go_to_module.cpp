#include "game/common/go_to_module.h"

#include "game/account/model_user.h"
#include "game/stage/alert_view.h"
#include "game/start/app.h"

void goToModule(const Value& module, const std::function<void()>& leave) {
    if (!model<ModelUser>().isModuleOpen(module) || !app().rooms.find(module.integer()))
        return AlertView::showMessage("模块未开放");
    leave();
    raise(Event::MODULE_GOTO, Record{{"moduleId", module}});
}
