#pragma once

#include "engine/scene/clip_node.h"

#include <functional>
#include <memory>
#include <vector>

// The pages of a window, of which one is there at a time. Each is a view or another node of its own: made
// when it is first chosen, kept until the window closes, and told by its onEnter and onExit when it comes and
// goes. They stand in the lower left corner of the panel that they are added to. With Tabs:
//
//     pages = getWidget("layerRight").add<Pages>(Pages::Makers{
//         [this] { return std::make_shared<GearPage>(partner); },
//         [this] { return std::make_shared<RealmPage>(partner); }});
//     tabs.set(*this, {"btnGear", "btnRealm"}, [this](int tab) { pages->show(tab); });
class Pages : public ClipNode {
public:
    using Makers = std::vector<std::function<std::shared_ptr<Node>()>>;
    // Pages that slide come from below when they stand behind the one before, and from above otherwise. What
    // of them is outside their place meanwhile can't be seen.
    explicit Pages(Makers makers, bool slides = false);

    // Shows a page, counted from 1. The one that is there stays as it is.
    void show(int page);
    int getShown() const { return shown; }
    // That page, if it has been made.
    Node* getPage(int page) const { return pages.at(static_cast<size_t>(page - 1)).node.get(); }

protected:
    void onCleanup() override;
    void drawContent(Renderer& renderer) override;
    bool hides(Vec2 screenPoint) const override { return isSliding() && ClipNode::hides(screenPoint); }

private:
    struct Page {
        std::function<std::shared_ptr<Node>()> make;
        std::shared_ptr<Node> node{};
        ActionHandle sliding{};
    };
    bool isSliding() const;
    void slideIn(Page& page, float from);
    void slideOut(Page& page, float to);

    std::vector<Page> pages;
    const bool slides;
    int shown = 0;
};
