#pragma once

#include "engine/widgets/text.h"

// A picture to press, with a title if it has one. It gives way a little under the finger, or grows.
class Button : public Widget {
public:
    explicit Button(std::string_view picture = {}, std::string_view title = {});

    void setSize(Size to) override;
    void setText(std::string_view to) override { getTitle().setText(to); }
    // The title, which stands in the middle; made at the first call.
    Text& getTitle();
    void setGrows(bool on) { grows = on; }

protected:
    void drawContent(Renderer& renderer) override;
    void onTouch(const Touch&, bool isOver) override { press(isOver); }
    void onTouchOver() override { press(false); }
    void onExit() override;

private:
    void press(bool on);

    Text* title = nullptr;
    bool pressed = false, grows = false;
    // How large it is with no finger on it.
    float rest = 1;
    ActionHandle growing;
};
