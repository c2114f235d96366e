#pragma once

#include "game/harem/home/companion.h"
#include "game/harem/home/gift_panel.h"
#include "game/harem/model_capture.h"
#include "game/harem/model_harem.h"
#include "game/stage/base_view.h"

#include <optional>

// A companion's home, and everything that the player does there. Takes her "beautyKey". When he has won
// somebody else's companion he visits her here, too, and comes back the same way.
class HaremHome : public BaseView {
public:
    static constexpr const char* moduleName = "game.views.harem.HaremHome";
    explicit HaremHome(Value config);

protected:
    void onEnter() override;
    void onCleanup() override;

private:
    const Girl& girl() const;
    Companion* addGirl(const Value& whose, bool isGuest);
    void showRow();
    void setHandles();
    void listenToNews();

    // Where the player is: with his own companion, or where he visits.
    void visit(const ModelCapture::Visit& where);
    void goback();
    void showUiByType();
    Companion& shownGirl() const { return visiting ? *guest : *own; }
    int64_t addressed() const { return visiting ? visiting->beautyKey : girl().id; }

    void followHer();
    void checkModules();
    void openModule(int module, const std::function<void()>& open);
    void openDefence();
    void openCapture();
    void openSign();

    void onIntimateSceneBtn();
    void setRed();
    void showSign();
    void checkTask();
    void talkOfTask();
    void showTask();

    const int beautyKey;
    // Her row of DIC_HAREM, and that of the place where she lives.
    const Value row, scene;
    std::optional<ModelCapture::Visit> visiting;
    RichTextEX* words;
    Companion *own, *guest = nullptr;
    std::optional<GiftPanel> gifts;
    bool hasGreeted = false;
};
