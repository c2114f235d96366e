#include "game/common/pages.h"

#include <algorithm>

static constexpr double SLIDE = 0.3;

Pages::Pages(Makers makers, bool slides) : ClipNode({}), slides(slides) {
    for (auto& make : makers) pages.push_back({std::move(make)});
}

void Pages::show(int number) {
    if (number == shown) return;
    Page* before = shown ? &pages[static_cast<size_t>(shown - 1)] : nullptr;
    Page& page = pages.at(static_cast<size_t>(number - 1));
    const bool isLater = before && number > shown;
    shown = number;
    if (!page.node) page.node = page.make();

    if (before && slides)
        slideOut(*before, isLater ? 1 : -1);
    else if (before)
        before->node->detach();
    page.sliding.stop();
    page.node->setPosition(0, 0);
    page.node->setOpacity(255);
    if (page.node->getParent() != this) addChild(page.node);
    if (slides) slideIn(page, isLater ? -1 : 1);
}

bool Pages::isSliding() const {
    return std::ranges::any_of(pages, [](const Page& page) { return page.sliding.isRunning(); });
}

// Once it is at rest, its lights may shine beyond its edge.
void Pages::drawContent(Renderer& renderer) {
    isSliding() ? ClipNode::drawContent(renderer) : Node::drawContent(renderer);
}

// How far is counted in the page's own height.
void Pages::slideIn(Page& page, float from) {
    setSize(page.node->getSize());
    page.node->setPosition(0, from * page.node->getSize().height);
    page.node->setOpacity(0);
    page.sliding =
        page.node->run(together(eased(ease::in(0.25f), moveTo(SLIDE, {0, 0})), fadeTo(SLIDE, 255)));
}

void Pages::slideOut(Page& page, float to) {
    page.sliding.stop();
    Node* leaving = page.node.get();
    page.sliding = leaving->run(
        sequence(together(eased(ease::in(0.25f), moveTo(SLIDE, {0, to * leaving->getSize().height})),
                          fadeTo(SLIDE, 0)),
                 call([leaving] { leaving->detach(); })));
}

// Those that aren't there are no children, but end as well.
void Pages::onCleanup() {
    for (Page& page : pages)
        if (page.node && !page.node->getParent()) page.node->cleanUp();
}
