/*
 * Shows a side's summed hit points as stacked layers that empty from the top one down. The
 * constructor makes as many layers as the side's maximum earns; refresh() then asks getLevel()
 * which of them is in use and how full it is, and sets all layers, the mask, the marker and the
 * texts from that. Nothing is told what was lost: refresh() finds it by comparing a layer's old
 * percentage with the new one, and flash() shows the difference.
 */
#include "game/battle/fight_progress_bar.h"

#include "game/battle/model_fight.h"
#include "game/battle/tuning.h"

#include <algorithm>
#include <cmath>

static constexpr float HEIGHT = 24;
// From the bottom up.
static constexpr const char* LAYERS[] = {
    "#fight/zhandou-zongxuetiao-hong.png", "#fight/zhandou-zongxuetiao-huang.png",
    "#fight/zhandou-zongxuetiao-zi.png", "#fight/zhandou-zongxuetiao-cheng.png"};
// The layers, the darkness over the one below, the light at the end, what is written.
static constexpr int ORDER_MASK = 5, ORDER_CURRENT = 6, ORDER_MARKER = 7, ORDER_TEXT = 8;

static TextStyle written(float size) {
    return {.size = size, .color = {255, 225, 255}, .outline = {18, 16, 15, 255}, .outlineWidth = 2};
}

FightProgressBar::FightProgressBar(float width, Camp camp) : camp(camp), bars(add<Node>()) {
    setSize({width, HEIGHT});
    setAnchor(0, 0.5f);
    bars->setSize(getSize());
    bars->setAnchor(0.5f, 0.5f);
    bars->setPosition(width / 2, HEIGHT / 2);
    // Mirrors the layers and their lights together. The labels are children of the bar itself and
    // so stay readable.
    if (camp == Camp::Right) bars->setScale(-1, 1);

    const double total = model<ModelFight>().totalHPMax[camp];
    // One layer for each threshold that the maximum reaches. A side without hit points gets none,
    // which getLevel() has to allow for.
    for (size_t i = 0; i < std::size(LAYERS); i++)
        if (total > 0 && total >= hpLayerCountConfig[i]) {
            layers.push_back(bars->add<Bar>("", LAYERS[i]));
            layers.back()->setAnchor(0, 0);
            layers.back()->setSize(getSize());
            layers.back()->setPercent(100);
        }
    mask = bars->add<NineSlice>("#fight/zhandou-zongxuetiao-heisezhezhao.png", getSize());
    mask->setAnchor(0, 0);
    mask->setOpacity(100);
    mask->setOrder(ORDER_MASK);
    marker = bars->add<Sprite>("#fight/zhandou-zongxuetiao-guang.png");
    marker->setOrder(ORDER_MARKER);

    layerCount = add<Label>("", written(20));
    layerCount->setOrder(ORDER_TEXT);
    hitPoints = add<Label>("", written(20));
    hitPoints->setPosition(width / 2, HEIGHT / 2);
    hitPoints->setOrder(ORDER_TEXT);
    refresh();
}

FightProgressBar::Level FightProgressBar::getLevel() const {
    const auto& fight = model<ModelFight>();
    const double now = fight.curTotalHP[camp];
    if (now <= 0 || layers.empty()) return {};
    // With 3000 at most on 3 layers a share is 1000. 1500 left gives layer 2 at 50 percent;
    // exactly 2000 gives layer 2 at 100, not layer 3 at 0. Rounding up keeps a last hit point
    // visible.
    const double share = fight.totalHPMax[camp] / static_cast<double>(layers.size());
    const int layer =
        std::clamp(static_cast<int>(std::ceil(now / share)), 1, static_cast<int>(layers.size()));
    return {layer, static_cast<float>(std::ceil((now - (layer - 1) * share) * 100 / share))};
}

void FightProgressBar::refresh() {
    // An unfinished flash goes first. It had hidden the marker, which is set afresh below.
    if (lost) lost->remove();
    const Level level = getLevel();
    marker->setVisible(level.layer > 0);
    marker->setPosition(getSize().width * level.percent / 100, HEIGHT / 2);
    for (int i = 1; i <= static_cast<int>(layers.size()); i++) {
        Bar& layer = *layers[static_cast<size_t>(i) - 1];
        // Read before the new value is set, as the loss is the difference. When a blow reaches
        // from layer 3 into layer 2, the flash runs in layer 2, from 100 down.
        const float before = layer.getPercent();
        layer.setOrder(i == level.layer ? ORDER_CURRENT : 0);
        layer.setPercent(i < level.layer ? 100 : i > level.layer ? 0 : level.percent);
        if (i == level.layer && level.percent < before) flash(before, level.percent);
    }
    // The layer below shows darkened where this one is lost.
    mask->setVisible(level.layer > 1);

    const auto& fight = model<ModelFight>();
    layerCount->setText("x" + std::to_string(level.layer));
    // Measured after the text is set, since half the label's width keeps it 12 from the edge
    // however long it is.
    const float edge = 12 + layerCount->getSize().width / 2;
    layerCount->setPosition(camp == Camp::Left ? edge : getSize().width - edge, HEIGHT / 2);
    hitPoints->setText(numberToString(fight.curTotalHP[camp]) + "/" + numberToString(fight.totalHPMax[camp]));
}

void FightProgressBar::flash(float from, float to) {
    marker->setVisible(false);
    auto* light = bars->add<Sprite>("#fight/ssdd_00004_00000.png");
    light->setAnchor(0, 0);
    // A fall from 80 to 50 percent on a bar 200 wide gives a light 60 wide that starts at 100.
    // Anchored at its left, it shrinks towards the new end.
    light->setSize({getSize().width * (from - to) / 100, HEIGHT});
    light->setPosition(getSize().width * to / 100, 0);
    light->setOrder(ORDER_MARKER);
    light->run(sequence(eased(ease::out(0.25f), scaleTo(timeHPReduceEffect, 0, 1)),
                        call([this] { marker->setVisible(true); }), removeSelf()));
    lost = light;
}
