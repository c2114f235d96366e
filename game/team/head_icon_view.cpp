/*
 * Lets the player look through the faces and wear one. The constructor asks ModelHeadIcons for the
 * list, and its answer selects the face in use and draws everything. From then on `selected`
 * decides what both the list and the detail layer show, so each change to it is followed by
 * showIcons() and showSelected(). Wearing a face goes through the model, whose event brings the
 * redraw.
 */
#include "game/team/head_icon_view.h"

#include "engine/widgets/list_view.h"
#include "game/common/head_item.h"
#include "game/stage/alert_view.h"
#include "game/stage/shader_util.h"

#include <algorithm>

static constexpr Color MET{0, 255, 9}, MISSING{249, 151, 9};
static constexpr float BESIDE_TEXT = 8;

// In the widget that stands for it.
static Node* addFace(Widget& place, int baseKey) {
    Node* face = place.addChild(HeadItem::ofPlayer(baseKey));
    // Scales by width alone: a place half as wide as HeadItem::SIDE gives 0.5.
    face->setScale(place.getSize().width / HeadItem::SIDE);
    return face;
}

HeadIconView::HeadIconView(Value given) : BaseView(moduleName, std::move(given)) {
    loadLayout("headIcon");
    setHandle("btnClose", [this] { close(); });
    setHandle("btnUse", [this] { useIcon(); });
    // Nothing is selected yet, so this hides the detail layer and btnUse until the list comes.
    showSelected();
    listen(model<ModelHeadIcons>(), ModelHeadIcons::HEAD_ICON_INFO_DATA_READY, [this] {
        const auto& icons = model<ModelHeadIcons>().headIconInfo;
        auto used = std::ranges::find_if(icons, &HeadIcon::isInUse);
        // A copy, because the model clears its list at the next answer and a pointer into it would
        // dangle. Without a face in use, the empty HeadIcon with key 0 stands for no selection.
        selected = used == icons.end() ? HeadIcon() : *used;
        showIcons();
        showSelected();
    });
    // No new list is needed here: isInUse() compares with the user's current avatar, so drawing
    // again moves the mark.
    listen(Event::HEAD_ICON_USE_SUCCESS, [this] {
        showIcons();
        showSelected();
    });
    model<ModelHeadIcons>().getHeadIconInfo_REQ();
}

void HeadIconView::showIcons() {
    const auto& icons = model<ModelHeadIcons>().headIconInfo;
    const auto locked = std::ranges::count_if(icons, &HeadIcon::isLocked);
    setText("labelCurrent",
            std::to_string(icons.size() - static_cast<size_t>(locked)) + "/" + std::to_string(icons.size()));
    fillList("layerScroll", icons, [this](Cell& cell, const HeadIcon& icon) { showIcon(cell, icon); });
}

void HeadIconView::showIcon(Cell& cell, const HeadIcon& icon) {
    Node* face = addFace(cell.getWidget("face"), icon.baseKey);
    if (icon.isLocked()) ShaderUtil::doGrays(*face);
    cell.setVisible("locked", icon.isLocked());
    cell.setVisible("used", icon.isInUse());
    cell.setVisible("chosen", icon.baseKey == selected.baseKey);
    cell.setHandle([this, icon] { select(icon); });
}

void HeadIconView::select(const HeadIcon& icon) {
    if (icon.baseKey == selected.baseKey) return;
    // Must be set before showIcons(), since showIcon() compares each key with it to mark the
    // chosen cell.
    selected = icon;
    showIcons();
    showSelected();
}

void HeadIconView::showSelected() {
    const bool isAny = selected.baseKey != 0, isLocked = selected.isLocked();
    setVisible("layerSelected", isAny);
    setVisible("btnUse", isAny && !selected.isInUse());
    if (!isAny) return;
    Widget& place = getWidget("selectedFace");
    // Otherwise the face selected before would stay under the new one.
    place.removeChildren();
    addFace(place, selected.baseKey);
    setVisible("imgLocked", isLocked);
    setVisible("imgUnlocked", !isLocked);
    // Conditions without words are left out of the list only; isLocked() still counts them.
    std::vector<HeadIcon::Condition> told;
    std::ranges::copy_if(selected.conditions, std::back_inserter(told),
                         [](const HeadIcon::Condition& condition) { return !condition.text.empty(); });
    setVisible("labelConditions", selected.hasConditions);
    fillList("listConditions", told, [](Cell& cell, const HeadIcon::Condition& condition) {
        cell.setText("labelText", condition.text);
        // Progress is capped at the goal: 12 reached of 10 needed reads "(10/10)".
        cell.setText("labelReached", "(" + std::to_string(std::min(condition.reached, condition.needed)) +
                                         "/" + std::to_string(condition.needed) + ")");
        Widget &text = cell.getWidget("labelText"), &reached = cell.getWidget("labelReached");
        reached.setColor(condition.isMet() ? MET : MISSING);
        // Puts the count right behind the words, so both texts must be set first. Half its own
        // width is added because its position is its middle: words at 20 and 100 wide, with a
        // count 40 wide, give 20 + 100 + 8 + 20 = 148.
        reached.setPosition(text.boundingBox().x + text.getSize().width + BESIDE_TEXT +
                                reached.getSize().width / 2,
                            reached.getPosition().y);
    });
}

void HeadIconView::useIcon() {
    // The button is also visible for a locked face, so the lock is checked here and no request
    // goes out.
    if (selected.isLocked()) return AlertView::showMessage("该头像未解锁!");
    model<ModelHeadIcons>().useHeadIcon_REQ(selected.baseKey, untilAnswered("btnUse"));
}
