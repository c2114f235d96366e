#pragma once

#include "engine/sound/audio.h"
#include "game/arts/xinfa_grow_view.h"

class ProgressSprite;

// Pours an art full of true qi as long as the finger stays on the button; a full one rises for gold.
class XinfaLevelGrowPanel : public XinfaGrowPanel {
public:
    static constexpr const char* moduleName = "game.views.xinfa.tabs.XinfaLevelGrowPanel";
    explicit XinfaLevelGrowPanel(XinfaGrowView& window);
    void refresh() override;

private:
    void onOperateBegin();
    void onOperateEnd();
    void onOperateCancel();
    void injectZQ();
    void finishInject();
    void onInjectBack();
    void levelUp();

    void showRing(double filled, double held);
    void showGlow(bool on);
    void showCost();
    void addSpark();
    bool isFull() const { return filled == level.need; }
    bool canPay() const;

    ProgressSprite *ring, *glow;
    // How the level that is shown is filled, and whether another follows.
    ArtTables::Level level;
    double filled = 0;
    bool isTop = false;

    // What flows while the finger stays: out of `held`, so much a moment, up to `amount`.
    struct Flow {
        double held = 0, amount = 0, step = 0, moved = 0;
    } flow;
    ActionHandle flowing;
    // From the first drop until the server has answered: the ring shows what the finger did.
    bool isPouring = false;
    // It rises as long as the flow can last.
    Audio::Sound tune = 0;
};
