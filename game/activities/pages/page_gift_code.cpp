#include "engine/widgets/input.h"
#include "game/account/model_user.h"
#include "game/activities/pages/pages.h"
#include "game/stage/alert_view.h"

PageGiftCode::PageGiftCode() : BaseView(moduleName) {
    loadLayout("activityCode");
    setHandle("btnChange", [this] {
        const std::string code = getWidget<Input>("inputCode").getText();
        code.empty() ? AlertView::showMessage("礼品码不能为空!") : model<ModelUser>().useGiftCode(code);
    });
}
