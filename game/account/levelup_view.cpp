/*
 * Shows a new team level as three rows of numbers before and after, with a line of modules below
 * and a fanfare. The old numbers aren't delivered; they are worked out backwards from the new ones
 * and the game's tables.
 */
#include "game/account/levelup_view.h"

#include "engine/engine.h"
#include "engine/sound/audio.h"
#include "engine/widgets/digits.h"
#include "engine/widgets/text.h"
#include "game/account/model_user.h"
#include "game/data/table_meta_helper.h"

static constexpr const char* FANFARE = "res/sound/normalSound/duiwushengji.mp3";
static constexpr float DIGIT_GAP = -6;
static constexpr Size ITEM{100, 134};
static constexpr float BETWEEN_ITEMS = 49, ABOVE_FOOT = 25;

// A module with the level that opens it.
class LevelupOpenItem : public Widget {
public:
    explicit LevelupOpenItem(const Value& entry) {
        setSize(ITEM);
        auto* ground = add<Widget>("#levelup/duiwushengji_yuanxingdikuang.png");
        ground->setPosition(ITEM.width / 2, 34 + ground->getSize().height / 2);
        const std::string icon = "#levelup/" + entry["dic"]["icon"].text();
        // A picture without a texture isn't there, and a general icon takes its place.
        const bool isDrawn = engine().pictures.find(icon).texture != nullptr;
        add<Widget>(isDrawn ? icon : "#levelup/duiwushengji_icon1.png")->setPosition(ground->getPosition());
        if (entry["isOpened"].isYes())
            add<Widget>("#levelup/duiwushengji_yikaiqi.png")->setPosition(20, ITEM.height - 12);
        TextStyle style = Text::PLAIN;
        style.size = 22;
        auto* level = add<Text>(entry["dic"]["level"].text() + "级开启", style);
        level->setPosition(ITEM.width / 2, 16);
    }
};

LevelupView::LevelupView(Value given) : BaseView(moduleName, std::move(given)) {
    manners.isNews = true;
    loadSheet("levelup0");
    loadLayout("levelup");
    setHandle("btnClose", [this] { close(); });

    const Value level = config["level"], max = config["maxPhysical"];
    const double stamina = model<ModelUser>().getRoleResource(RESOURCE_TI_LI);
    // Takes the rise to be one level, so a push with level 12 shows 11 and 12.
    compare("Level", level.number() - 1, level.number());
    // The stamina held by the model counts as the value after the gain. If it is 50 and the table
    // grants 10, the row shows 40 and 50.
    compare("Physical", stamina - TableMetaHelper::getSystemByKey("ADDPHYSICAL_ONCELV_VALUE").number(),
            stamina);
    // The new level's row in the table says by how much the maximum has grown.
    compare("Max", max.number() - TableMetaHelper::getRow(DIC_TEAMLEVEL, level)["physical"].number(),
            max.number());
    showModules();
    ownSound(FANFARE);
    engine().audio->playSound(FANFARE);
}

void LevelupView::compare(const std::string& row, double before, double after) {
    // There are no digits for less than nothing.
    getWidget<Digits>("digits" + row + "Before").setNumber(numberToString(std::max(0.0, before)), DIGIT_GAP);
    getWidget<Digits>("digits" + row + "After").setNumber(numberToString(after), DIGIT_GAP);
}

void LevelupView::showModules() {
    const Value modules = model<ModelUser>().getModuleOpenData();
    const float step = ITEM.width + BETWEEN_ITEMS;
    // Centres the line. Each module takes a step of 149, but the last one has no gap behind it, so
    // 49 is added back. Three modules in a width of 960 start at (960 - 447 + 49) / 2 = 281.
    float x = (getSize().width - static_cast<float>(modules.size()) * step + BETWEEN_ITEMS) / 2;
    for (const Value& module : modules.items()) {
        auto* item = add<LevelupOpenItem>(module);
        // Makes x the left edge of the item, as the calculation above assumes.
        item->setAnchor(0, 0);
        item->setPosition(x, ABOVE_FOOT);
        x += step;
    }
}
