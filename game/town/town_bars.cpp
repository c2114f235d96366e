/*
 * Takes the town's two bars out of the scene's layout, hangs them over the views and shows in them
 * what the rule of the module on top asks for. Elements shown are packed leftwards from a right
 * edge, so a hidden one leaves no gap. The row of offers stays behind in the layout and follows
 * another rule: its order is the one in which the buttons came, kept in `offered` from one refresh
 * to the next.
 */
#include "game/town/town_bars.h"

#include "engine/engine.h"
#include "game/account/model_user.h"
#include "game/stage/base_scene.h"
#include "game/stage/views_manager.h"
#include "game/start/app.h"

#include <algorithm>

// The elements that screens name by number, in the order in which they are placed.
struct BarElement {
    int index;
    const char* name;
    // Stays where the layout puts it.
    bool fixed = false;
};
static constexpr BarElement RESOURCES[] = {
    {1, "bg_stone"}, {2, "bg_gold"}, {3, "bg_power"}, {4, "bg_jingli"}, {5, "bg_combat"}};
// Elements 9 and 8 keep the layout's place and take no room in the packing, so 7, though last
// here, follows directly on 6.
static constexpr BarElement ENTRIES[] = {{1, "Image_10"},      {2, "Image_1"},       {3, "Image_2"},
                                         {4, "Image_3"},       {5, "Image_4"},       {6, "Image_5"},
                                         {9, "Image_8", true}, {8, "Image_7", true}, {7, "Image_6"}};
static constexpr int STORY = 1;

static constexpr float RESOURCE_RIGHT = 551, RESOURCE_GAP = 209, RESOURCE_MARGIN = 125;
static constexpr float ENTRY_RIGHT = 610, ENTRY_GAP = 110;
// The story's button is larger than the others.
static constexpr float STORY_EXTRA = 12;
static constexpr float OFFER_GAP = 90;

// detach() hands over ownership of both bars, while `offers` is a plain pointer into the scene's
// layout and is good only as long as that lives.
TownBars::TownBars(BaseScene& scene)
    : resources(scene.getWidget("layerTopResource").detach()),
      entries(scene.getWidget("layerBottom").detach()),
      offers(&scene.getWidget("layerTop")),
      layoutFoot(scene.getLayout().getPosition().y) {
    refreshOffers();
}

void TownBars::hang() {
    const Size screen = engine().stage.getSize();
    for (auto& [bar, margin] : {std::pair(resources, RESOURCE_MARGIN), {entries, 0.f}}) {
        // The box is read before the anchor changes below, while it still tells where the layout
        // had put the bar. On a screen 1200 wide, a resource bar of 600 gets x = 1200 - 600 - 125
        // = 475.
        bar->setPosition(screen.width - bar->getSize().width - margin, layoutFoot + bar->boundingBox().y);
        bar->setAnchor(0, 0);
        viewsManager().addUI(bar);
    }
}

Node* TownBars::find(std::string_view name) const {
    Node* found = resources->find(name);
    return found ? found : entries->find(name);
}

// --- What the screen on top asks for

void TownBars::refresh(const std::string& moduleName) {
    if (!resources->getParent() || viewsManager().getCurrentSceneName() != "MainScene") return;
    auto rule = app().rooms.bars.find(moduleName);
    // A module without a rule hides both bars; a rule with one empty list hides only the bar of
    // that list.
    if (rule == app().rooms.bars.end()) {
        resources->setVisible(false);
        entries->setVisible(false);
        return;
    }
    refreshResources(rule->second.resource);
    refreshEntries(rule->second.bottomEntry);
}

// The table decides the order, not the list: {3, 1} puts bg_stone at 551 and bg_power at 342. Each
// name in the table must be in the layout, since the node is dereferenced at once.
void TownBars::refreshResources(const std::vector<int>& shown) {
    float x = RESOURCE_RIGHT;
    for (const BarElement& element : RESOURCES) {
        Node& node = *resources->find(element.name);
        const bool isShown = std::ranges::find(shown, element.index) != shown.end();
        node.setVisible(isShown);
        if (!isShown) continue;
        node.setPosition(x, node.getPosition().y);
        x -= RESOURCE_GAP;
    }
    resources->setVisible(!shown.empty());
}

// The module behind the button that stands on an element.
static const Module* moduleOn(const Node& element) {
    for (auto& child : element.getChildren())
        if (const Module* module = app().rooms.behind(child->getName())) return module;
    return nullptr;
}

void TownBars::refreshEntries(const std::vector<int>& shown) {
    float x = ENTRY_RIGHT;
    for (const BarElement& element : ENTRIES) {
        Node& node = *entries->find(element.name);
        const Module* module = moduleOn(node);
        // Being asked for isn't enough: a room must be behind the button, and if its module has a
        // number, it must be open for this player.
        const bool isShown = std::ranges::find(shown, element.index) != shown.end() && module &&
                             (!module->number || model<ModelUser>().isModuleOpen(module->number));
        node.setVisible(isShown);
        if (!isShown || element.fixed) continue;
        node.setPosition(x, node.getPosition().y);
        // With 1, 2 and 3 shown, x is 610, then 610 - 122 = 488, then 378.
        x -= ENTRY_GAP + (element.index == STORY ? STORY_EXTRA : 0);
    }
    entries->setVisible(!shown.empty());
}

// --- What comes and goes

void TownBars::refreshOffers() {
    for (auto& button : offers->getChildren()) {
        const Module* module = app().rooms.behind(button->getName());
        // A module without an `offered` condition is on offer whenever its room is there.
        const bool isOffered = module && (!module->offered || module->offered());
        auto place = std::ranges::find(offered, button.get());
        // A button that is in the row already keeps its place. Only one of these two steps can
        // run, so `place` isn't used after push_back() has made it invalid.
        if (isOffered && place == offered.end()) offered.push_back(button.get());
        if (!isOffered && place != offered.end()) offered.erase(place);
        button->setVisible(isOffered);
    }
    float x = 0;
    for (Node* button : offered) {
        // The step is the same whatever the width: two buttons 80 wide get x 40 and 130.
        button->setPosition(x + button->getSize().width / 2, button->getPosition().y);
        x += OFFER_GAP;
    }
}
