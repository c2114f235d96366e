/*
 * Lets the player leave his name in one of three ways, and shows a name that was left until its
 * time is over. The view checks the VIP level, sends the kind chosen with the companion's key, and
 * closes without waiting for the answer. The item is built from a mark of the model: its kind
 * picks wording and colour, its time feeds a countdown.
 */
#include "game/harem/capture/harem_capture_sign.h"

#include "game/account/model_user.h"
#include "game/common/countdown.h"
#include "game/harem/harem_rules.h"
#include "game/harem/questions.h"
#include "game/stage/alert_view.h"
#include "game/text/game_color.h"

#include <algorithm>
#include <cmath>

static constexpr int KINDS[] = {1, 2, 3};

// --- What to leave

HaremCaptureSign::HaremCaptureSign(Value given) : BaseView(moduleName, std::move(given)) {
    loadSheet("harem0");
    loadLayout("haremCaptureSign");
    setHandle("outside", [this] { close(); });
    for (int kind : KINDS) {
        const std::string button = "btnSign" + std::to_string(kind);
        // A kind without a level in the rules is offered to everybody and names no VIP level on
        // its button.
        const Value level = HaremRules::markLevel(kind);
        setText(button, level.isNothing() ? "留下大名" : "VIP" + level.text() + "专属留名");
        setHandle(button, [this, kind] { leave(kind); });
    }
}

void HaremCaptureSign::leave(int kind) {
    const Value level = HaremRules::markLevel(kind);
    if (model<ModelUser>().getVipLevel() < level.integer())
        return AlertView::showMessage("VIP" + level.text() + "开启专属留名");
    model<ModelCapture>().reqCaptureSignFight(config["beautyKey"].id(), kind);
    close();
}

// --- What was left

HaremCaptureSignItem::HaremCaptureSignItem(const ModelCapture::Mark& mark, bool isOwnHome)
    : Cell("haremCaptureSignItem", {}) {
    struct Words {
        const char *before, *after, *color;
    };
    static constexpr Words WORDS[] = {{"", "来过，\n茶很香。", "#2a5a9a"},
                                      {"清风明月，到此一游。\n——", "", "#7a3a9a"},
                                      {"满城灯火，最念此处。\n——", "", "#a8621a"}};
    // Kinds count from 1 and the table from 0. A kind outside 1 to 3 takes the nearest row, so 0
    // reads like 1 and 7 like 3, and the index stays within the table.
    const Words& words = WORDS[std::clamp(mark.markType, 1, 3) - 1];
    setText("words", words.before + mark.markName + words.after);
    getWidget("words").setColor(HEX2RGB(words.color));
    // The mark's time is in milliseconds, the end in seconds: a mark of 90500 with 30 minutes to
    // stay ends at 90 + 1800 = 1890.
    const double end = std::floor(mark.markTime / 1000) + HaremRules::markMinutes() * 60;
    setVisible("time", end > model<ModelUser>().getServerTime());
    countDown(getWidget("time"), end, TimeUtil::formatHourTime, [this] { setVisible("time", false); });
    if (!isOwnHome) return;
    // The key is copied, so the question and its answer don't depend on the mark passed in.
    setHandle([key = mark.noteKey] { askToClearMark([key] { model<ModelCapture>().clearSignData(key); }); });
}
