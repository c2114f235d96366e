#pragma once

#include "game/common/tabs.h"
#include "game/harem/model_capture.h"
#include "game/stage/base_view.h"

// Visits between homes: whose companions the player can challenge, who is his guest, and who has called on
// him.
class HaremCapture : public BaseView {
public:
    static constexpr const char* moduleName = "game.views.harem.HaremCapture";
    // `arrived` is called when the player enters somebody else's home.
    explicit HaremCapture(std::function<void(const ModelCapture::Visit& visit)> arrived);

private:
    enum Page { RIVALS = 1, GUESTS, LOG };
    void showPage(int page);
    void showRed();

    void showRivals();
    void showCoolTime();
    void showGuests();
    void showLog();
    void challenge(Cell& cell, const ModelCapture::Rival& rival);
    void enter(const ModelCapture::Visit& visit);

    const std::function<void(const ModelCapture::Visit& visit)> arrived;
    Tabs tabs;
    bool isChallenging = false;
};
