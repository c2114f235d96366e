/*
 * Checks the typed gift code and hands it to ModelUser, from the button or the input's return key
 * alike; an empty one only brings a message.
 */
#include "engine/widgets/input.h"
#include "game/account/model_user.h"
#include "game/activities/pages/pages.h"
#include "game/stage/alert_view.h"

PageGiftCode::PageGiftCode() : BaseView(moduleName) {
    loadLayout("activityCode");
    auto& input = getWidget<Input>("inputCode");
    const auto change = [&input] {
        const std::string code = input.getText();
        code.empty() ? AlertView::showMessage("礼品码不能为空!") : model<ModelUser>().useGiftCode(code);
    };
    input.setReturnHandler(change);
    setHandle("btnChange", change);
}
