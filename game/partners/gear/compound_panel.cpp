/*
 * Shows how one thing is come by and lets the player make it. The last entry of the trail is the
 * thing on show: go() changes the trail and showPage() draws from it, either the recipe or the
 * list of sources. compound() sends the request and sets the compounding flag, which holds back
 * go() and the redrawing on new props until finish() clears it. A success passes through
 * celebrate() first, while a refusal or a timeout goes straight to finish().
 */
#include "game/partners/gear/compound_panel.h"

#include "engine/engine.h"
#include "engine/sound/audio.h"
#include "engine/widgets/list_view.h"
#include "game/data/table_meta_helper.h"
#include "game/items/item_quality.h"
#include "game/items/model_prop.h"
#include "game/items/prop_item.h"
#include "game/items/source_cell.h"
#include "game/stage/alert_view.h"
#include "game/stage/display.h"
#include "game/stage/effect_mgr.h"
#include "game/text/game_color.h"
#include "game/text/texts.h"

#include <algorithm>

static constexpr float SMALL = 72, BETWEEN = 106;
// What nobody answers doesn't hold the player for longer.
static constexpr double LONGEST = 20;
static constexpr double FLIGHT = 0.3;

CompoundPanel::CompoundPanel(int item, std::function<void()> leave)
    : BaseView(moduleName), leave(std::move(leave)) {
    loadLayout("compound");
    setHandle("btnCompound", [this] { compound(); });
    // Takes the last entry but one, so the trail must hold at least two things.
    setHandle("btnBack", [this] { go(trail[trail.size() - 2]); });
    // While something is being made, a redraw would remove the very cells that celebrate()
    // animates. It draws the page itself at its end.
    listen(Event::NOTIFY_PROP_UPDATE, [this] {
        if (!compounding) showPage();
    });
    go(item);
}

// Both names lead to the first source whose btnGo is shown: one gives the whole cell, the other
// its button. Null when no source can be entered now.
Node* CompoundPanel::guideTarget(std::string_view name) {
    if (name != "itemForGuide" && name != "labelToGet") return BaseView::guideTarget(name);
    auto& list = getWidget<ListView>("listSources");
    for (int i = 0; i < list.getItemCount(); i++)
        if (Node* place = list.getItem(i), *button = place->find("btnGo"); button->isShown())
            return name == "itemForGuide" ? place : button;
    return nullptr;
}

// On to another thing, or back to one that led here.
void CompoundPanel::go(int item) {
    if (compounding) return;
    // A thing already in the trail cuts off itself and all behind it before it is added again.
    // From A, B, C a step to B leaves A, B, so no thing stands there twice. The item comes by
    // value, since btnBack passes an entry of this same trail.
    auto known = std::ranges::find(trail, item);
    if (known != trail.end()) trail.erase(known, trail.end());
    trail.push_back(item);
    showPage();
    getWidget<ListView>("listSources").scrollTo(0);
}

static PropItem* addThing(Node& place, const Value& row, float side) {
    auto* thing = place.add<PropItem>(row);
    thing->setScale(side / PropItem::SIDE);
    return thing;
}

void CompoundPanel::showPage() {
    const Value row = TableMetaHelper::getPropData(trail.back());
    fillList("listTrail", trail, [this](Cell& cell, int item, int place) {
        addThing(cell.getWidget("thing"), TableMetaHelper::getPropData(item), SMALL);
        cell.setVisible("arrow", place > 0);
        cell.setVisible("chosen", item == trail.back());
        cell.setHandle([this, item] { go(item); });
    }).scrollTo(100);
    setText("labelName",
            row["name"].text() + "(拥有" + std::to_string(model<ModelProp>().getPropNum(row["id"])) + "个)");
    getWidget("labelName").setColor(ItemQuality::getQualityColor(row["quality"]));

    // Read anew on each page, as compound() checks the amounts in this list and not the labels. An
    // empty recipe means that the thing can't be made, only fetched.
    recipe = Material::of(row);
    setVisible("recipe", !recipe.empty());
    setVisible("sources", recipe.empty());
    if (!recipe.empty()) return showRecipe(row);
    setVisible("btnBack", trail.size() > 1);
    const std::vector<Source> sources = Source::of(row);
    fillList<SourceCell>("listSources", sources,
                         [this](SourceCell& cell, const Source& source) { cell.show(source, leave); });
    setText("labelNowhere", sources.empty() ? row["details"] : "");
}

// The materials stand side by side below what they make.
void CompoundPanel::showRecipe(const Value& row) {
    Widget &result = getWidget("result"), &materials = getWidget("materials");
    result.removeChildren();
    materials.removeChildren();
    addThing(result, row, result.getSize().width)->setClickEffectEnabled(true);
    // The distance from the first centre to the last; the recipe must not be empty here, or size()
    // - 1 would wrap around. Three materials give 212, so in a widget 400 wide they stand at 94,
    // 200 and 306, and the branch above them is 216 wide.
    const float width = BETWEEN * static_cast<float>(recipe.size() - 1);
    float x = (materials.getSize().width - width) / 2;
    getWidget("branch").setSize({width + 4, 4});
    for (const Material& material : recipe) {
        auto* cell = materials.add<Cell>("material", Size());
        cell->setAnchor(0.5f, 0);
        cell->setPosition(x, 0);
        x += BETWEEN;
        auto* thing = addThing(cell->getWidget("thing"), TableMetaHelper::getPropData(material.id), SMALL);
        thing->setNumString("x" + std::to_string(material.held));
        thing->setClickEffectEnabled(true);
        cell->setText("labelCount", numStringFormat(material.held) + "/" + std::to_string(material.needed));
        cell->getWidget("labelCount")
            .setColor(HEX2RGB(material.isEnough() ? color::_1ae032 : color::_ed1212));
        // Keeps the id alone, since go() replaces the recipe that the material belongs to.
        cell->setHandle([this, id = material.id] { go(id); });
    }
    setText("labelCost", row["fuses"].integer());
}

// --- Making it

void CompoundPanel::compound() {
    if (!std::ranges::all_of(recipe, &Material::isEnough))
        return AlertView::showMessage("需求的合成材料不足!");
    compounding = true;
    display::setBtnEnabled(getWidget("btnCompound"), false);
    // Started before the request goes out, so that the button and the trail come free again even
    // if no answer arrives.
    patience = after(LONGEST, [this] { finish(); });
    model<ModelProp>().compoundProp_REQ(trail.back(),
                                        lifetime().guard([this, item = trail.back()](bool succeeded) {
                                            // An answer can come after the timeout, when the
                                            // player may have gone on to another thing. It must
                                            // not start a celebration there.
                                            if (!compounding || item != trail.back()) return;
                                            if (succeeded)
                                                celebrate();
                                            else
                                                finish();
                                        }));
}

// Light leaves the materials and meets in what they make.
void CompoundPanel::celebrate() {
    engine().audio->playSound("res/sound/normalSound/guoshihecheng.mp3");
    Widget &result = getWidget("result"), &materials = getWidget("materials");
    // The sparks are children of the materials widget, so the centre of the result has to be
    // turned into its coordinates by way of the screen.
    const Vec2 goal =
        materials.fromScreen(result.toScreen()({result.getSize().width / 2, result.getSize().height / 2}));
    // Goes through a copy, because the loop adds sparks to the same children.
    for (const auto& cell : std::vector(materials.getChildren().begin(), materials.getChildren().end())) {
        EffectMgr::playOnce(*cell->find("thing"), "hecheng_a");
        auto* spark = materials.add<Sprite>("#common/glow.png");
        spark->setBlend(Blend::Additive);
        spark->setScale(0.6f);
        spark->setPosition(cell->getPosition() + Vec2{0, cell->getSize().height / 2});
        // Waits 0.3 seconds and flies for 0.3, so the spark arrives at 0.6, just when the effect
        // on the result starts. The page moves on at 1.2.
        spark->run(sequence(delay(FLIGHT), eased(ease::in(2), moveTo(FLIGHT, goal)), removeSelf()));
    }
    after(2 * FLIGHT, [&result] { EffectMgr::playOnce(result, "hecheng_b"); });
    after(4 * FLIGHT, [this] {
        // Has to come before go(), which does nothing while compounding is set.
        finish();
        // What was made for something else leads back there.
        if (trail.size() > 1)
            go(trail[trail.size() - 2]);
        else
            showPage();
    });
}

// Stops the timer as well, or it would cut short a later attempt.
void CompoundPanel::finish() {
    patience.stop();
    compounding = false;
    display::setBtnEnabled(getWidget("btnCompound"), true);
}
