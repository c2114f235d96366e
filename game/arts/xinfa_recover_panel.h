#pragma once

#include "game/arts/art_cell.h"

#include <vector>

class PropItem;

// Takes grown arts back to their beginning, for most of what went into them. ModelXinfa holds the choice.
class XinfaRecoverPanel : public BaseView {
public:
    static constexpr const char* moduleName = "game.views.xinfa.tabs.XinfaRecoverPanel";
    XinfaRecoverPanel();

    void show();
    // Forgets the choice.
    void hide();

private:
    void updateUI();

    std::vector<PropItem*> cells;
};

// The window where the arts for that are chosen. What was ticked counts when it is confirmed.
class XinfaRecoverChooseView : public BaseView {
public:
    static constexpr const char* moduleName = "game.views.xinfa.XinfaRecoverChooseView";
    static void open(std::function<void()> chosen);
    explicit XinfaRecoverChooseView(std::function<void()> chosen);

private:
    void showArts();
};

class XinfaRecoverItem : public ArtCell {
public:
    static constexpr const char* moduleName = "game.views.xinfa.renderer.XinfaRecoverItem";
    explicit XinfaRecoverItem(const Art& art);
};
