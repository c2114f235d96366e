/*
 * Makes a group of layout buttons in which one is chosen. set() collects them and points their
 * handlers at choose(), which updates the look of all and then calls the callback. The first
 * choice takes the same path, so the callback already runs inside set().
 */
#include "game/common/tabs.h"

#include "engine/widgets/button.h"
#include "game/stage/display.h"

void Tabs::set(LayoutOwner& view, const std::vector<std::string>& names, std::function<void(int)> callback,
               int first) {
    onTab = std::move(callback);
    buttons.clear();
    for (const std::string& name : names) {
        auto& button = view.getWidget<Button>(name);
        buttons.push_back(&button);
        // Taken after the button was added, so the count starts at 1.
        const int number = static_cast<int>(buttons.size());
        view.setHandle(name, [this, number] { choose(number); });
        // What waited behind it before waits no more.
        if (Node* point = button.find("red")) point->setVisible(false);
        // It says the same, unless the layout has given it words of its own.
        if (auto* look = button.find<Button>("chosen"); look && look->getTitle().getText().empty())
            look->getTitle().setText(button.getTitle().getText());
    }
    choose(first);
}

void Tabs::choose(int tab) {
    chosen = tab;
    for (int number = 1; Widget * button : buttons) {
        const bool isChosen = number++ == tab;
        button->setTouchEnabled(!isChosen);
        // The bool serves as the order: 1 for the chosen tab, 0 for the others.
        button->setOrder(isChosen);
        if (Node* look = button->find("chosen")) look->setVisible(isChosen);
    }
    // Comes last, so that the callback finds getChosen() and the buttons up to date.
    onTab(tab);
}

void Tabs::setRedVisible(int tab, bool visible) {
    static constexpr float INSIDE = 12;
    // at() throws for a number outside the tabs, also for 0, which wraps around to a huge index.
    Widget& button = *buttons.at(static_cast<size_t>(tab - 1));
    Node* point = button.find("red");
    if (!point) {
        point =
            display::addRedPoint(button, {button.getSize().width - INSIDE, button.getSize().height - INSIDE});
        point->setOrder(1);
    }
    point->setVisible(visible);
}
