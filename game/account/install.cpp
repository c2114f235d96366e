#include "game/account/developer_login_scene.h"
#include "game/account/login_scene.h"
#include "game/link/service_meta.h"
#include "game/start/rooms.h"

void installAccount(Rooms& rooms) {
    addBasicServices();
    rooms.addScene("LoginScene", [](const Value& given) -> std::shared_ptr<Scene> {
        if (config().SDK_NAME == "nosdk") return std::make_shared<DeveloperLoginScene>(given);
        return std::make_shared<LoginScene>(given);
    });
    ServiceMeta::add("2.101", "资源变化", {},
                     {"message", listOf("changes", {"code", "cvalue"}), "changeType"});
    rooms.onPush("2.101", [](const Value& push) { model<ModelUser>().onResourceChange(push); });
    rooms.reportError = [](const std::string& banner) { model<ModelUser>().log(banner); };
}
