#include "game/harem/capture/harem_capture_sign.h"

#include "game/account/model_user.h"
#include "game/common/alert_view.h"
#include "game/common/countdown.h"
#include "game/harem/harem_rules.h"
#include "game/harem/questions.h"

#include <cmath>

static constexpr int KINDS[] = {1, 2, 3};

// --- What to leave

HaremCaptureSign::HaremCaptureSign(Value given) : BaseView(moduleName, std::move(given)) {
    loadSheet("harem0");
    loadLayout("haremCaptureSign");
    setHandle("outside", [this] { close(); });
    for (int kind : KINDS) {
        const std::string button = "btnSign" + std::to_string(kind);
        const Value level = HaremRules::markLevel(kind);
        setText(button, level.isNothing() ? "留下大名" : "VIP" + level.text() + "专属留名");
        setHandle(button, [this, kind] { leave(kind); });
    }
}

void HaremCaptureSign::leave(int kind) {
    const Value level = HaremRules::markLevel(kind);
    if (model<ModelUser>().getVipLevel() < level.integer())
        return AlertView::showMessage("VIP" + level.text() + "开启专属留名");
    model<ModelCapture>().reqCaptureSignFight(config["beautyKey"].number(), kind);
    close();
}

// --- What was left

HaremCaptureSignItem::HaremCaptureSignItem(const ModelCapture::Mark& mark, bool isOwnHome)
    : Cell("haremCaptureSignItem", {}) {
    for (int kind : KINDS) setVisible("kind" + std::to_string(kind), kind == mark.markType);
    setText("name" + std::to_string(mark.markType), mark.markName);
    const double end = std::floor(mark.markTime / 1000) + HaremRules::markMinutes() * 60;
    setVisible("time", end > model<ModelUser>().getServerTime());
    countDown(getWidget("time"), end, TimeUtil::formatHourTime, [this] { setVisible("time", false); });
    if (!isOwnHome) return;
    setHandle([key = mark.noteKey] { askToClearMark([key] { model<ModelCapture>().clearSignData(key); }); });
}
