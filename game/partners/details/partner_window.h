#pragma once

#include "game/common/pages.h"
#include "game/common/tabs.h"
#include "game/partners/partner_list.h"
#include "game/stage/base_view.h"

class FigurePanel;
class PartnerTab;

// The window of one partner: his figure on the left, which leads on to the next one, and tabs on the right.
// Its tabs know nothing of each other. Whatever the server tells, all of it shows a moment later.
class PartnerWindow : public BaseView {
public:
    // A tab's number, by which the tutorial knows its button (c_label_2), its word, and what it shows. One
    // that needs a module opens with it. Another room may add one to the window of those whom the player has:
    // rooms.offer(PartnerWindow::Tab{...}).
    struct Tab {
        int number;
        const char* word;
        std::shared_ptr<PartnerTab> (*make)(PartnerWindow& window);
        int module = 0;
    };
    template <class T>
    static std::shared_ptr<PartnerTab> tab(PartnerWindow& window) {
        return std::make_shared<T>(window);
    }

    // Who is shown.
    const PartnerEntry& getPartner() const { return partner; }

    Value guideField(std::string_view path) const override;

protected:
    PartnerWindow(std::string moduleName, const PartnerEntry& first, std::vector<Tab> tabs);
    void onEnter() override;

    // Shows everything as it is now.
    virtual void refresh();
    // Does so at the next moment, once for all that comes until then.
    void refreshSoon();
    void setRedPoint(int number, bool shown);

private:
    void addTabs();
    void showSigns();

    PartnerEntry partner;
    const std::vector<Tab> kinds;
    Tabs tabs;
    Pages* pages = nullptr;
    FigurePanel* figure;
    ActionHandle refreshing;
};

// What stands behind one of its tabs.
class PartnerTab : public BaseView {
public:
    // Shows the window's partner as he is now.
    virtual void refresh() = 0;

protected:
    PartnerTab(std::string moduleName, PartnerWindow& window, const std::string& layout);
    void onEnter() override;

    const PartnerEntry& getPartner() const { return window.getPartner(); }

    PartnerWindow& window;
};
