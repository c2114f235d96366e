#pragma once

#include "game/dungeons/dungeon.h"
#include "game/stage/base_view.h"

class ListView;

// The boxes that chapters give for all their stars: a card for each chapter, the newest at the right.
class CopyBox : public BaseView {
public:
    static constexpr const char* moduleName = "game.views.copy.CopyBox";
    explicit CopyBox(Value config = {});

private:
    void showCard(Cell& card, const CopyChapter& chapter);
    void showBox(Cell& card, int chapter);
    void turn(int pages);
    void showPages();

    const Dungeon& dungeon;
    ListView* cards;
    Node *leftEff, *rightEff;
};
