#pragma once

#include "game/stage/base_view.h"

// A box with an icon, an amount and a title: what something costs or brings. Nothing opens it now: prices are
// asked for with ConsumptionTips.
class AlertCommonView : public BaseView {
public:
    static constexpr const char* moduleName = "game.views.AlertCommonView";
    // What its buttons trigger on its events, with "data" as given, just before it closes.
    static constexpr News ALERTCOMMON_EVENT_CONFIRM{"ALERTCOMMON_EVENT_CONFIRM"};
    static constexpr News ALERTCOMMON_EVENT_CANCEL{"ALERTCOMMON_EVENT_CANCEL"};

    // Takes "imgUrl", "payCount", "title", "msg", "data" and "hasTwoButton".
    explicit AlertCommonView(Value config);

    static AlertCommonView* alert(const std::string& imgUrl, const Value& payCount, const std::string& title,
                                  const std::string& msg);
    static AlertCommonView* confirm(const std::string& imgUrl, const Value& payCount,
                                    const std::string& title, const std::string& msg, const Value& data = {});
};

using AlertCommon = AlertCommonView;
