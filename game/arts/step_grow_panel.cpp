/*
 * Shows the stage page of the grow window. refresh() reads the window's art, hands the window the
 * effect of its stage and of the next one, and works out in `needs` what the step costs.
 * showNeeds() draws that list and onOperate() decides by it, so a tap is judged by the amounts
 * last shown. News of props or resources runs refresh() again, which keeps the two in step.
 */
#include "game/arts/step_grow_panel.h"

#include "game/account/model_user.h"
#include "game/arts/model_xinfa.h"
#include "game/data/table_meta_helper.h"
#include "game/items/fastget_view.h"
#include "game/items/prop_item.h"
#include "game/text/texts.h"

#include <algorithm>

// The distance between the middles of two neighbouring cells.
static constexpr float STEP = 150;

XinfaStepGrowPanel::XinfaStepGrowPanel(XinfaGrowView& window)
    : XinfaGrowPanel(moduleName, window, "xinfaStep") {
    setHandle("btnOperate", [this] { onOperate(); });
    // While the outcome of a step is open, another tap could ask for a second one.
    restWhile({"btnOperate"}, model<ModelXinfa>(), [this] {
        const Art* art = this->window.getArt();
        return art && model<ModelXinfa>().isStageUnsure(art->wakeKey);
    });
    listen({Event::NOTIFY_PROP_UPDATE, Event::NOTIFY_RESOURCE_UPDATE}, [this] { refresh(); });
}

void XinfaStepGrowPanel::refresh() {
    const Art* art = window.getArt();
    // News can come while the page isn't on stage. It is skipped then, as onEnter() refreshes the
    // page anyway.
    if (!art || !isRunning()) return;
    auto effectAt = [&](int stage) {
        return XinfaGrowView::Effect{.title = "等阶:" + std::to_string(stage),
                                     .details = ArtTables::getXinfaStepDetails(*art->base, stage)};
    };
    // The table decides where the top is: an art at stage 3 is there when its quality has no row
    // for stage 4.
    const bool isTop = !ArtTables::getXinfaStepBaseData(art->stage + 1, art->base->quality);
    window.showEffects(std::to_string(art->stage) + "阶", effectAt(art->stage),
                       isTop ? std::nullopt : std::optional(effectAt(art->stage + 1)));
    setVisible("btnOperate", !isTop);
    setVisible("labelTop", isTop);
    needs = needsOf(*art);
    showNeeds();
}

std::vector<XinfaStepGrowPanel::Need> XinfaStepGrowPanel::needsOf(const Art& art) {
    // The row of the present stage holds the price of leaving it: the step from 2 to 3 is paid by
    // row 2.
    const auto stage = ArtTables::getXinfaStepBaseData(art.stage, art.base->quality);
    std::vector<Need> needs;
    if (!stage) return needs;
    const auto& props = model<ModelProp>();
    const Value piece = ArtTables::getXinfaPieceBaseData(art.base->id);
    if (stage->scrapCount > 0 && !piece.isNothing())
        needs.push_back({piece, static_cast<double>(props.getPropNum(piece["id"])),
                         static_cast<double>(stage->scrapCount)});
    // The text reads kind, id and count: "1:3:500" asks for 500 of resource 3. Kind 1 is counted
    // among the player's resources, every other kind in the bag.
    if (!stage->something.empty()) {
        const Value cost = splitText(stage->something, ':');
        const bool isResource = cost[0] == 1;
        needs.push_back({TableMetaHelper::getPropData(cost[1], "id", cost[0]),
                         isResource ? model<ModelUser>().getRoleResource(cost[1]) : props.getPropNum(cost[1]),
                         cost[2].number()});
    }
    return needs;
}

// Side by side in the middle. A tap on what is there shows its card.
void XinfaStepGrowPanel::showNeeds() {
    Widget& place = getWidget("needs");
    place.removeChildren();
    // With a width of 600 and three needs, x starts at (600 - 300) / 2 = 150 and goes on to 300
    // and 450. Without needs the start is meaningless, but the loop doesn't run.
    for (float x = (place.getSize().width - STEP * static_cast<float>(needs.size() - 1)) / 2;
         const Need& need : needs) {
        auto* cell = place.add<PropItem>(need.row);
        cell->setAnchor(0.5f, 1);
        cell->setPosition(x, place.getSize().height);
        cell->setNumString(numStringFormat(need.held) + "/" + numberToString(need.count));
        cell->setNumColor(need.isMet() ? Color{249, 151, 9} : Color{238, 19, 18});
        cell->setName(need.row["name"].text());
        // The handler keeps the row itself, since the next refresh replaces `needs`.
        if (need.isMet())
            cell->setTipsEnabled(true);
        else
            addNodeTouchEventListener(
                *cell, [this, row = need.row](const Touch&) { FastgetView::show(row, &window); });
        x += STEP;
    }
}

void XinfaStepGrowPanel::onOperate() {
    // The first need that isn't met stops the request and shows where to get it.
    auto missing = std::ranges::find_if_not(needs, &Need::isMet);
    if (missing != needs.end()) {
        FastgetView::show(missing->row, &window);
        return;
    }
    const Art* art = window.getArt();
    if (!art) return;
    // The answer can come after the page has gone, hence the guard. The refresh goes first, so
    // that the labels that leap already show the new stage.
    model<ModelXinfa>().stepup_REQ(art->wakeKey, lifetime().guard([this](bool hasRisen) {
        refresh();
        if (hasRisen) window.celebrate("effect_xinfashengjie");
    }));
}
