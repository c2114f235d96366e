/*
 * Plays the results of a sweep as a list that scrolls from round to round, then stamps it and
 * offers the way back. The cell template is enlarged before the list is filled, so that all rounds
 * share one height. Timers move `passed` on, and showRound() uses it to time the awards of each
 * cell.
 */
#include "game/dungeons/sweep.h"

#include "engine/engine.h"
#include "engine/sound/audio.h"
#include "engine/widgets/list_view.h"
#include "game/dungeons/drops.h"
#include "game/items/prop_item.h"
#include "game/text/texts.h"

#include <algorithm>

static constexpr const char* SOUND = "res/sound/normalSound/saodanggaizhang.mp3";
static constexpr int COLUMNS = 4;
static constexpr float STEP_X = 109, STEP_Y = 144;

Sweep::Sweep(Value given) : BaseView(moduleName, std::move(given)) {
    loadSheet("dungeon0");
    loadLayout("sweep");
    ownSound(SOUND);
    const Value results = config["results"];
    const int rounds = static_cast<int>(results.size());
    makeRoom(results);
    auto& list = fillList("ScrollView", results, [this](Cell& cell, const Value& awards, int number) {
        showRound(cell, awards, number);
    });
    // Starts at 1 because the first round is in sight already; so a single round never reaches the
    // division by rounds - 1. With 5 rounds the list scrolls to 25, 50, 75 and 100.
    for (int round = 1; round < rounds; round++)
        after(round, [this, &list, round, rounds] {
            passed = round;
            list.scrollTo(100.f * static_cast<float>(round) / static_cast<float>(rounds - 1), 0.3);
        });
    after(rounds * 0.9, [this] { complete(); });
    setHandle("back", [this] { close(); });
}

// A second row, if any round has brought that much.
void Sweep::makeRoom(const Value& results) {
    const auto rounds = results.items();
    if (std::ranges::none_of(
            rounds, [](const Value& awards) { return Drops::of(sumAwards(awards)).things.size() > COLUMNS; }))
        return;
    auto& list = getWidget<ListView>("ScrollView");
    Value cell = list.getCell().copy();
    // One row more is added for all cells alike, on a copy of the template. More than 4 things in
    // any single round are enough.
    cell.set("size", List{cell["size"][0], cell["size"][1].number() + STEP_Y});
    list.setCell(std::move(cell));
}

void Sweep::onCleanup() {
    BaseView::onCleanup();
    // A new level is celebrated behind the results that brought it.
    raise(Event::SHOW_LEVEL_UP);
}

void Sweep::showRound(Cell& cell, const Value& awards, int number) {
    const Drops drops = Drops::of(sumAwards(awards));
    cell.setText("round", "第" + std::to_string(number + 1) + "轮扫荡");
    cell.setVisible("coins", drops.coins > 0);
    cell.setText("moneyLabel", drops.coins);
    cell.setVisible("exp", drops.teamExp > 0);
    cell.setText("expLabel", drops.teamExp);
    Widget& things = cell.getWidget("things");
    // Heights count upwards, so the first row sits at the top and the next one 144 below it.
    const float top = things.getSize().height - PropItem::SIDE;
    // Those that are in sight before their turn wait for it.
    const double turn = std::max(0., number * 1.2 - passed);
    int i = 0;
    for (const Value& award : drops.things.items()) {
        auto thing = PropItem::ofAward(award, PropItem::Named::Yes);
        // The sixth thing has i = 5: column 1, row 1, thus 109 to the right and one row down.
        thing->setPosition(static_cast<float>(i % COLUMNS) * STEP_X,
                           top - static_cast<float>(i / COLUMNS) * STEP_Y);
        thing->setOpacity(0);
        thing->run(sequence(delay(turn + 0.2 * i), fadeIn(0.3)));
        things.addChild(std::move(thing));
        i++;
    }
}

void Sweep::complete() {
    Widget& stamp = getWidget("sweepComplete");
    stamp.setVisible(true);
    stamp.setOpacity(0);
    // The stamp comes down from ten times its size to its own while it fades in.
    stamp.setScale(10);
    stamp.run(together(scaleTo(0.2, 1), fadeIn(0.2)));
    Widget& button = getWidget("back");
    button.setVisible(true);
    button.setScale(0.01f);
    button.run(sequence(scaleTo(0.3, 1.3f), scaleTo(0.2, 1)));
    engine().audio->playSound(SOUND);
}
