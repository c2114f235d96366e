/*
 * Fills the card's layout from one table row and closes it when the next touch ends. The
 * constructor writes name, level and count, then showPrice and showBody add their parts. closeUp
 * has to run last, because it judges by what they left in the level line and among the stars. The
 * first test in showBody that fits decides which body appears.
 */
#include "game/items/tips_view.h"

#include "engine/engine.h"
#include "engine/widgets/text.h"
#include "game/data/properties.h"
#include "game/data/table_meta_helper.h"
#include "game/items/item_quality.h"
#include "game/items/model_prop.h"
#include "game/items/prop_item.h"
#include "game/items/xinfa_details.h"
#include "game/stage/display.h"
#include "game/text/texts.h"

static constexpr Color WHITE{}, GREEN{26, 224, 50};
// Where attributes stand: two columns, or three when there are many.
static constexpr Vec2 FIRST_ADDITION{26, 72};
static constexpr float ADDITION_WIDTH = 146, ADDITION_HEIGHT = 34, ADDITION_GAP = 8;
// Up to four entries make two columns; a fifth switches to three.
static constexpr int FEW_ADDITIONS = 4;
static constexpr float LINE_GAP = 10;

// The row is moved away in the initializer, so the body must read `config` instead.
TipsView::TipsView(Value row) : BaseView(moduleName, std::move(row)) {
    loadLayout("tips");
    getWidget("cell").add<PropItem>(config);
    say("labelName", config["name"].text());
    getWidget("labelName").setColor(ItemQuality::getQualityColor(config["quality"]));
    say("labelLevel", config["level"].isNothing() ? "" : "需求等级:" + config["level"].text());
    if (!config["bag_type"].isNothing())
        say("labelCount", "拥有" + Value(model<ModelProp>().getPropNum(config["id"])).text() + "个");
    showPrice();
    showBody();
    closeUp();

    // Takes every touch on the screen, so that none reaches what lies below.
    listenToTouches({.began = [](const Touch&) { return true; }, .ended = [this](const Touch&) { close(); }});
}

void TipsView::say(std::string_view widget, const std::string& text) {
    getWidget<Text>(widget).setText(text);
}

// Without a line between them, name and price stand nearer to each other.
void TipsView::closeUp() {
    // A level text or any star fills the room between them, so then nothing moves.
    if (!getWidget<Text>("labelLevel").getText().empty() || !getWidget("stars").getChildren().empty()) return;
    auto lift = [this](const char* widget, float by) {
        getWidget(widget).setPosition(getWidget(widget).getPosition() + Vec2{0, by});
    };
    // y grows upwards: the name sinks by 10 and the price row rises by 10, which brings them 20
    // nearer.
    lift("labelName", -LINE_GAP);
    for (const char* widget : {"iconPrice", "labelPrice", "labelCount", "labelNoSale"})
        lift(widget, LINE_GAP);
}

void TipsView::showPrice() {
    // The first two parts look up the currency, the third is the number shown.
    const Value price = splitText(config["priceString"], ':');
    getWidget("labelNoSale").setVisible(price.empty());
    // Hidden first, as both ways out below leave before a picture is chosen.
    getWidget("iconPrice").setVisible(false);
    if (price.empty()) return;
    say("labelPrice", price[2].text());
    const Value currency = TableMetaHelper::getPropData(price[1], "id", price[0]);
    const int id = currency["id"].integer();
    // Only the ids 1 and 2 have a picture here; any other price keeps its number without one.
    if (price[0] != 1 || id < 1 || id > 2) return;
    getWidget("iconPrice").setPicture(id == 1 ? "#common/common_baoshi.png" : "#common/money.png");
    getWidget("iconPrice").setVisible(true);
}

void TipsView::showBody() {
    // A head picture under the name of the row's icon marks a thing that belongs to a partner.
    const bool isPartner = engine().pictures.find("res/head/" + config["icon"].text()).texture != nullptr;
    if (isPartner && !config["peopleId"].isNothing()) {
        // The id is looked for among the partners first, then among the NPCs.
        Value partner = TableMetaHelper::getData(DIC_BASE_PARTNER)[config["peopleId"].text()];
        if (partner.isNothing()) partner = TableMetaHelper::getData(DIC_BASE_NPC)[config["peopleId"].text()];
        const std::string name = partner["name"].text();
        say("labelBody", "收集" + config["needCount"].text() + "个星墨石，可召唤" + name + "。同时也是" +
                             name + "进阶所需材料。");
        showStars(partner["stars"]);
    } else if (isPartner) {
        // Overwrites the level that the constructor has written.
        say("labelLevel", "");
        say("labelBody", TableMetaHelper::getRow(DIC_PROP_PARTNER, config["id"], "peopleId")["des"].text());
        showStars(config["stars"]);
    } else if (itemKindOf(config) == ItemKind::Equipment) {
        // Equipment is tested before "attributes", so its additions win when a row has both.
        showAdditions(config["additions"]);
    } else if (config["isXinfa"] == 1) {
        // Described as it is at level 1 and step 1, whatever the player has reached.
        say("labelBody", getXinfaDetails(config["id"], 1, 1));
    } else if (!config["attributes"].isNothing()) {
        showAdditions(config["attributes"]);
    } else {
        say("labelBody", config["details"].text());
    }
}

// Stars added here also keep closeUp from moving name and price.
void TipsView::showStars(const Value& count) {
    getWidget("stars").addChild(display::getStar(count.integer()));
}

// Lays the entries out row by row. Of five, the last has index 4: three columns put it in column 1
// of row 1, at x 26 + 146 = 172 and y 72 - 34 = 38.
void TipsView::showAdditions(const Value& text) {
    const Value additions = splitText(text, '#');
    const int columns = additions.size() <= FEW_ADDITIONS ? 2 : 3;
    for (int i = 0; const Value& entry : additions.items()) {
        const Vec2 at = FIRST_ADDITION + Vec2{ADDITION_WIDTH * static_cast<float>(i % columns),
                                              -ADDITION_HEIGHT * static_cast<float>(i / columns)};
        // Counted before the skip below, so what follows an unknown entry doesn't slide into its
        // cell.
        i++;
        // Its place stays empty when nobody knows the property.
        const std::vector<Property> known = readProperties(entry);
        if (known.empty()) continue;
        const Property& addition = known[0];
        // Returns the right edge of the words; the value starts from there, so the gap is the same
        // after short and long names.
        auto write = [&](const std::string& words, Color color, float x) {
            auto* text = add<Text>(words);
            text->setColor(color);
            text->setAnchor(0, 0.5f);
            text->setPosition(x, at.y);
            return x + text->getSize().width;
        };
        const float end = write(addition.name + ":", WHITE, at.x);
        write(addition.getText(), GREEN, end + ADDITION_GAP);
    }
}
