#pragma once

#include "engine/widgets/button.h"
#include "game/stage/base_view.h"

#include <vector>

// A frame for windows that are put together in code. None of ours is now: they have a layout, and their frame
// from there. This one has a title, ornaments in its corners, an inner panel, a close button and a column of
// tabs at its right edge, each if it is wanted. A window adds its content first, then the close button and
// the tabs:
//
//     ArchiveView::ArchiveView(Value config)
//         : WindowsView(moduleName, config, {.size = {840, 600}, .tabs = {"战报", "战绩"}}) {
//         showInsideBg();
//         addCloseBtn();
//         addTab();
//     }
class WindowsView : public BaseView {
public:
    struct Look {
        Size size{790, 590};
        // What stands on the tabs, from the top: words, or the name of a picture ("#Guild/tab_hall.png").
        std::vector<std::string> tabs{};
        std::string_view chosenColor = "#f9970a", otherColor = "#60553b";
        // A picture in the middle of the frame.
        std::string picture{};
        std::string insidePicture = "#common/youjian_dikuang_1.png";
    };
    WindowsView(std::string moduleName, Value config, Look look);

    // The title's picture, another backing for it, and how far it moves from where it is.
    void setTitalImg(std::string_view picture, std::string_view backing = {}, Vec2 shift = {});
    void hideTitleBg();
    // The title of everything about sects: larger, and above the frame.
    void showGuildTitle();
    void showCorner(bool shown);

    // Moves the frame. What was placed beside it stays, so this comes before the close button and the tabs.
    void setOffsetX(float by) { frame->setPosition(frame->getPosition() + Vec2{by, 0}); }
    void setOffsetY(float by) { frame->setPosition(frame->getPosition() + Vec2{0, by}); }

    // The panel inside the frame, hidden at first: centred again when it is given a size, then moved.
    void showInsideBg(Size size = {}, Vec2 shift = {}, std::string_view picture = {});
    void hideInsideBg() { inside->setVisible(false); }

    // For a window without a layout: it is as large as its frame and tabs, in the middle of the screen.
    void setMiddle();

    void addCloseBtn();
    void showClose(bool shown) { closeButton->setVisible(shown); }

    // Adds the tabs and chooses one, counted from 1.
    void addTab(int chosen = 1);
    int getTab() const { return chosenTab; }
    // The red point of a tab, and whether it can be chosen.
    void setTabRedVisible(int tab, bool visible);
    void setTabEnabled(int tab, bool enabled);

protected:
    // A tab has been chosen, also the first one.
    virtual void onTab(int) {}

    // The frame, and what stands in it.
    NineSlice* frame;

private:
    struct Tab {
        Button *other, *chosen;
    };
    Button* addTabButton(const std::string& label, int number, bool chosen);
    void choose(int tab);

    const Look look;
    float tabWidth;
    NineSlice* inside;
    Sprite *titleBacking, *title, *ornaments[2], *corners[4];
    Button* closeButton = nullptr;
    std::vector<Tab> tabs;
    int chosenTab = 0;
};
