#pragma once

#include "game/arts/art_cell.h"
#include "game/arts/model_xinfa.h"

class PropItem;

// The place for an art beside one of a partner's skills: what he carries there, or a point that says that
// something fits. A tap lets the art grow, or chooses one.
class XinfaEquipItem : public BaseView {
public:
    static constexpr const char* moduleName = "game.views.xinfa.renderer.XinfaEquipItem";
    XinfaEquipItem();

    void show(const ArtSlot& shown);

private:
    void refresh();
    void open() const;

    ArtSlot slot;
    PropItem* cell;
};

// The arts that may go into a slot, of which the player chooses one.
class XinfaEquipChooseView : public BaseView {
public:
    static constexpr const char* moduleName = "game.views.xinfa.XinfaEquipChooseView";
    // `isChange`: in place of the one that is there.
    static void open(const ArtSlot& slot, bool isChange = false);
    XinfaEquipChooseView(const ArtSlot& slot, bool isChange);

    void equipXinfa(int64_t wakeKey);

private:
    void showFitting();

    const ArtSlot slot;
    const bool isChange;
};

class XinfaEquipPickItem : public ArtCell {
public:
    static constexpr const char* moduleName = "game.views.xinfa.renderer.XinfaEquipPickItem";
    XinfaEquipPickItem(const Art& art, XinfaEquipChooseView& window);
};
