#pragma once

#include "game/stage/base_view.h"

// A partner who has risen in quality: before and after, and what the step has brought. Its config is the news
// that ROLE_EQUIP_CHANGE tells with "qualityUp". Any touch closes it.
class EquipUpQualityView : public BaseView {
public:
    static constexpr const char* moduleName = "game.views.equip.EquipUpQualityView";
    static void open(const Value& news);
    explicit EquipUpQualityView(Value news);
};
