#include "game/account/create_scene.h"
#include "game/account/developer_login_scene.h"
#include "game/account/login_scene.h"
#include "game/account/pushes.h"
#include "game/link/service_meta.h"
#include "game/start/rooms.h"

void installAccount(Rooms& rooms) {
    addBasicServices();
    rooms.addScene("LoginScene", [](const Value& given) -> std::shared_ptr<Scene> {
        if (config().SDK_NAME == "nosdk") return std::make_shared<DeveloperLoginScene>(given);
        return std::make_shared<LoginScene>(given);
    });
    ServiceMeta::add("2.13", "每日签到", {}, {"message", "signs", "signStatus"});
    ServiceMeta::add("2.14", "领取七日登录奖励", {"sevenIndex"}, {"message", "sevenDays"});
    ServiceMeta::add("2.19", "查看玩家阵容", {"roleKey"},
                     {"message", listOf("formations", {"fatherId", "position", "level", "quality"})});
    ServiceMeta::add("2.17", "保存引导进度", {"guideString"}, {"message"});
    ServiceMeta::add("5.2", "兑换礼包码", {"giftCode"}, {"message"});
    listenToAccountPushes(rooms);
    rooms.addScene<CreateScene>("CreateScene");
    rooms.describeRole = []() -> Value {
        auto& user = model<ModelUser>();
        return Record{{"id", user.getRoleValue("id")},
                      {"name", user.getRoleValue("name")},
                      {"level", user.getRoleValue("level")},
                      {"coins", user.getRoleResource(RESOURCE_YOU_XI_BI)},
                      {"vipLv", user.getUserValue("vipLv")}};
    };
    rooms.reportError = [](const std::string& banner) { model<ModelUser>().log(banner); };
}
