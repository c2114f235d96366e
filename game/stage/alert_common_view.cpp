/*
 * Builds a box with an icon, an amount and texts from one config record. Both alert() and
 * confirm() fill that record through showBox(), and the constructor reads it back by the same
 * keys. The caller gets the box itself and can bind to its events to learn which button was
 * pressed.
 */
#include "game/stage/alert_common_view.h"

#include "engine/widgets/layout.h"
#include "engine/widgets/text.h"

static constexpr Color BLACK_OUTLINE{0, 0, 0, 255};

AlertCommonView::AlertCommonView(Value given) : BaseView(moduleName, std::move(given)) {
    loadLayout("alertCommon");
    // Makes the handler for one button. The inner lambda copies event, because the parameter is
    // gone by the time of the press.
    auto answer = [this](News event) {
        return [this, event] {
            events.trigger(event, Record{{"name", event.name}, {"data", config["data"]}});
            close();
        };
    };
    setHandle("btnConfirm", answer(ALERTCOMMON_EVENT_CONFIRM));
    setHandle("btnCancel", answer(ALERTCOMMON_EVENT_CANCEL));

    // Only the outline is changed; the rest of each style stays as the layout has it.
    for (auto [name, field] :
         {std::pair{"labTitle", "title"}, {"labPayCount", "payCount"}, {"labelMsg", "msg"}}) {
        auto& text = getWidget<Text>(name);
        TextStyle style = text.getStyle();
        style.outline = BLACK_OUTLINE;
        style.outlineWidth = 2;
        text.setStyle(style);
        text.setText(config[field].text());
    }
    getWidget("imgIcon").setPicture(config["imgUrl"].text());
    // They arrange the buttons.
    getLayout().play(config["hasTwoButton"].isYes() ? "Animation0" : "Animation1");
}

// A key renamed here must be renamed in the constructor too.
static AlertCommonView* showBox(const std::string& imgUrl, const Value& payCount, const std::string& title,
                                const std::string& msg, const Value& data, bool hasTwoButton) {
    return popup<AlertCommonView>(Record{{"imgUrl", imgUrl},
                                         {"payCount", payCount},
                                         {"title", title},
                                         {"msg", msg},
                                         {"data", data},
                                         {"hasTwoButton", hasTwoButton}});
}

// Passes no data, so the event of its button carries an empty "data".
AlertCommonView* AlertCommonView::alert(const std::string& imgUrl, const Value& payCount,
                                        const std::string& title, const std::string& msg) {
    return showBox(imgUrl, payCount, title, msg, {}, false);
}

AlertCommonView* AlertCommonView::confirm(const std::string& imgUrl, const Value& payCount,
                                          const std::string& title, const std::string& msg,
                                          const Value& data) {
    return showBox(imgUrl, payCount, title, msg, data, true);
}
