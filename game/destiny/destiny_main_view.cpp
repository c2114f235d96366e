/*
 * Runs the screen of the star map: it shows the next star's reward and cost, the sum of what was
 * gained, and sends the request to light a star. The map tells the view through a callback when
 * its page changes or comes to rest, and the model tells it by event when a star was lit. Both
 * paths end in controlLightButton, which decides alone whether the button works.
 */
#include "game/destiny/destiny_main_view.h"

#include "engine/scene/sprite.h"
#include "game/data/table_meta_helper.h"
#include "game/destiny/destiny_map.h"
#include "game/items/fastget_view.h"
#include "game/items/model_prop.h"
#include "game/stage/display.h"
#include "game/stage/effect_mgr.h"
#include "game/stage/texture_loader.h"
#include "game/stage/views_manager.h"

#include <algorithm>

static constexpr size_t SHOWN_ADDITIONS = 4;
static constexpr const char* BACKDROP = "res/scene/tianming_beijingtu.jpg";

// Its pictures are read first, so that no frame waits for them.
void DestinyMainView::show() {
    session().get<TextureLoader>().loadArmature({preloadImage(BACKDROP), preloadSheet("ui/Destiny0")}, [] {
        // A map that is already open is brought back instead of opening a second one.
        if (!viewsManager().returnTo(moduleName)) popup<DestinyMainView>();
    });
}

DestinyMainView::DestinyMainView(Value config) : BaseView(moduleName, std::move(config)) {
    loadSheet("Destiny0");
    // Added before the layout, so that the backdrop lies beneath it.
    auto* scene = add<Sprite>(BACKDROP);
    loadLayout("DestinyMainUI");
    ownSound("res/sound/normalSound/tianming.mp3");
    scene->setPosition(getSize().width / 2, getSize().height / 2);
    // The larger ratio fills the view without gaps, and the picture may stick out on one axis. For
    // a view of 640 by 1200 and a picture of 640 by 960, the scale is 1.25, not 1.
    scene->setScale(
        std::max(getSize().width / scene->getSize().width, getSize().height / scene->getSize().height));
    setHandle("btnClose", [this] { close(); });
    getWidget("btnLight").countEachTap();
    setHandle("btnLight", [this] { light(); });
    setHandle("btnMore", [this] {
        // Looked up at the tap, since the next star changes while the view is open.
        if (const DestinyStar* next = model<ModelDestiny>().getNextLightingDic75())
            FastgetView::show(TableMetaHelper::getPropData(next->costItem), this);
    });
    for (auto [button, by] : {std::pair{"leftBtnLayer", -1}, {"rightBtnLayer", 1}}) {
        setHandle(button, [this, by] { map->turn(by); });
        // The factor -1 mirrors the same animation, so that the left arrow points the other way.
        EffectMgr::playForever(getWidget(button), "jiantou_huadong")->setScale(static_cast<float>(by), 1);
    }

    const auto& destiny = model<ModelDestiny>();
    // The callback uses `map`, which has no value until add returns. The map may therefore not
    // call it from its constructor.
    map = getWidget("layRoles").add<DestinyMainCellMap>(destiny.getNextLightingBaseIdIndex(), [this] {
        controlLightButton();
    });
    listen(model<ModelDestiny>(), ModelDestiny::DESTINY_LIGHT_STAR, [this] {
        map->upateAfterLighted();
        showReward();
    });
    listen(Event::NOTIFY_PROP_UPDATE, [this] { showReward(); });
    showReward();
}

void DestinyMainView::onCleanup() {
    model<ModelDestiny>().updateRed();
    model<ModelDestiny>().noticeEnterButton();
    BaseView::onCleanup();
}

// Safe to call at any time, as it derives everything from the models. Without a next star the
// whole part about reward and cost is hidden.
void DestinyMainView::showReward() {
    showAdditions();
    const DestinyStar* next = model<ModelDestiny>().getNextLightingDic75();
    for (const char* name : {"lab_max_title_1", "reward", "cost", "btnMore", "btnLight"})
        setVisible(name, next);
    setText("labRightTitle", !next                                       ? "星辰已全部点亮！"
                             : next->fateType == DestinyStar::Attributes ? "当前属性"
                                                                         : "当前");
    if (next) {
        std::string reward = next->rewardTips;
        if (next->fateType == DestinyStar::Attributes) {
            reward.clear();
            // The list "3:16#26:0.4" reads "防御+16  免伤+0.4%".
            for (const Property& property : readProperties(next->something))
                reward += (reward.empty() ? "" : "  ") + property.name + property.getText();
        }
        setText("reward", reward);
        const int held = model<ModelProp>().getPropNum(next->costItem);
        setText("cost", "消耗" + TableMetaHelper::getPropData(next->costItem)["name"].text() + ": " +
                            std::to_string(held) + "/" + std::to_string(next->costCount));
        const bool isEnough = held >= next->costCount;
        getWidget("cost").setColor(isEnough ? Color{159, 230, 168} : Color{255, 110, 90});
        // Has to come after the loop above, which shows btnMore whenever there is a next star.
        // With 3 held of 5 needed, the cost ends in "3/5" and the button stays.
        setVisible("btnMore", !isEnough);
    }
    controlLightButton();
}

// There is room for four of them; more show none.
void DestinyMainView::showAdditions() {
    const auto additions = model<ModelDestiny>().getDestinyAddtion();
    for (size_t i = 0; i < SHOWN_ADDITIONS; i++) {
        // Two additions fill the first two places and clear the others, so no old text remains.
        // Five clear all four.
        const bool isShown = i < additions.size() && additions.size() <= SHOWN_ADDITIONS;
        setText("lab_title_" + std::to_string(i + 1), isShown ? additions[i].name : "");
        setText("lab_value_" + std::to_string(i + 1), isShown ? additions[i].getText() : "");
    }
}

// The star can be lit only while no request is under way, the model reports that one can be, and
// the page of the next star is the one shown.
void DestinyMainView::controlLightButton() {
    const auto& destiny = model<ModelDestiny>();
    setVisible("leftBtnLayer", map->has(map->getPage() - 1));
    setVisible("rightBtnLayer", map->has(map->getPage() + 1));
    display::setBtnEnabled(getWidget("btnLight"), !isLighting && destiny.isPromptRedPoint() &&
                                                      map->getPage() == destiny.getNextLightingBaseIdIndex());
}

void DestinyMainView::light() {
    static constexpr double COOLDOWN = 0.5;
    isLighting = true;
    controlLightButton();
    // The guard ties the answer to the life of the view, so an answer that arrives after closing
    // touches nothing.
    model<ModelDestiny>().strongSkyfate_RQE(lifetime().guard([this] {
        after(COOLDOWN, [this] {
            isLighting = false;
            controlLightButton();
        });
    }));
}
