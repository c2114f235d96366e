#pragma once

#include "game/arts/art.h"
#include "game/common/tabs.h"
#include "game/stage/base_view.h"

class Pages;
class PropItem;

// Where an art grows: by true qi from level to level, by its own pieces from stage to stage. The window shows
// the art, and what it does now and a step further; how it gets there is a page of its own.
class XinfaGrowView : public BaseView {
public:
    static constexpr const char* moduleName = "game.views.xinfa.XinfaGrowView";
    enum Tab { LEVEL = 1, STEP };
    static void open(int64_t wakeKey, Tab tab = LEVEL);
    XinfaGrowView(int64_t wakeKey, Tab tab);

    // Valid until the server tells of new arts; nothing when it is gone.
    const Art* getArt() const;

    // A step of the art in words. The further one is left out at the top.
    struct Effect {
        std::string title, details;
        bool isHeldBack = false;
    };
    // The art as it is now, and what it does.
    void showEffects(const std::string& level, const Effect& now, const std::optional<Effect>& next);
    // The art has risen: light runs over it, and its new level leaps forward.
    void celebrate(const std::string& effect);

private:
    void showArt();
    void showEffect(const std::string& name, const Effect& effect);

    int64_t wakeKey;
    // Where it is carried, if it is: what comes there takes its place.
    ArtSlot slot;
    Tabs tabs;
    Pages* pages;
    PropItem* cell;
};

// What stands behind one of its tabs.
class XinfaGrowPanel : public BaseView {
public:
    // Shows the window's art as it is now.
    virtual void refresh() = 0;

protected:
    XinfaGrowPanel(const char* moduleName, XinfaGrowView& window, const std::string& layout);
    void onEnter() override;

    XinfaGrowView& window;
};
