/*
 * Builds the window around one partner: the figure on the left, and a button and a page for each
 * entry in kinds. The member partner is what all parts share: the figure panel's callback replaces
 * it, refresh renews it from the player's own partners, and the tabs read it through getPartner.
 * News goes through refreshSoon, which gathers it into one refresh of the signs and of the page in
 * front.
 */
#include "game/partners/details/partner_window.h"

#include "engine/scene/sprite.h"
#include "game/account/doors.h"
#include "game/account/model_user.h"
#include "game/items/fastget_view.h"
#include "game/partners/details/figure_panel.h"
#include "game/partners/looks.h"
#include "game/partners/model_role.h"
#include "game/stage/alert_view.h"
#include "game/stage/effect_mgr.h"
#include "game/stage/interaction.h"

#include <algorithm>

static constexpr double REFRESHES_AFTER = 1. / 30;
static constexpr float STAR_GAP = 2;
// What changes something that one of the tabs shows.
static constexpr Event NEWS[] = {Event::NOTIFY_CHARACTER_PROPERTY_UPDATE,
                                 Event::NOTIFY_CHARACTER_EXPS_UPDATE,
                                 Event::ROLE_EQUIP_CHANGE,
                                 Event::NOTIFY_RESOURCE_UPDATE,
                                 Event::NOTIFY_PROP_UPDATE,
                                 Event::REQ_EMBATTLE_BACK,
                                 Event::SWEEP_BACK,
                                 Event::RECOVER_SUCCESS,
                                 Event::NOTIFY_MODULE_OPEN,
                                 Event::NOTIFY_TROOPS_LEVEL_UPDATE};

PartnerWindow::PartnerWindow(std::string moduleName, const PartnerEntry& first, std::vector<Tab> kinds)
    : BaseView(std::move(moduleName)), partner(first), kinds(std::move(kinds)) {
    auto* scene = add<Sprite>("res/scene/huoban_beijingtu.jpg");
    loadLayout("partner");
    for (const char* grown : {"chuanzhuangbei", "jinengshengji"})
        ownSound(std::string("res/sound/normalSound/") + grown);
    PartnerLooks::fillView(*scene, *this);

    figure = getWidget("layerLeft").add<FigurePanel>(first, [this](const PartnerEntry& next) {
        // Set before refresh, which reads it, as do the tabs. The panel doesn't call this while it
        // is being built, when there are no pages yet.
        partner = next;
        refresh();
    });
    setHandle("btnBack", [this] { close(); });
    for (auto [button, direction] :
         {std::pair{"btnLeft", PartnerList::Previous}, {"btnRight", PartnerList::Next}}) {
        setHandle(button, [this, button, direction] {
            interaction::cooldown(&getWidget(button));
            figure->turn(direction);
        });
        // One animation serves both arrows; the negative scale mirrors it for the left one.
        EffectMgr::playForever(getWidget(button), "jiantou_huadong")
            ->setScale(direction == PartnerList::Previous ? -1.f : 1.f, 1);
    }
    // Works on the member kinds. In this constructor the name means the parameter, which has been
    // moved from.
    addTabs();

    for (Event event : NEWS) listen(event, [this] { refreshSoon(); });
    listen(model<ModelRole>(), {ModelRole::CHARACTER_LIST_DATA_READY, ModelRole::SKILL_UP_LEVEL_SUCCESS},
           [this] { refreshSoon(); });
}

void PartnerWindow::addTabs() {
    Pages::Makers makers;
    std::vector<std::string> names;
    for (const Tab& kind : kinds) {
        makers.push_back([this, make = kind.make] { return make(*this); });
        // The button goes by the tab's number, the page by its place in the list: tabs numbered 2
        // and 5 use c_label_2 and c_label_5 but are places 1 and 2.
        names.push_back("c_label_" + std::to_string(kind.number));
    }
    pages = getWidget("pages").add<Pages>(std::move(makers), true);
    for (Node* place = nullptr; const std::string& name : names) {
        // One below the other, whichever there are.
        Widget& button = getWidget(name);
        button.setVisible(true);
        // names runs parallel to kinds, so the distance from its first element is the index of the
        // kind.
        button.setText(kinds[static_cast<size_t>(&name - names.data())].word);
        // The first button keeps its place from the layout. If the box of the one before begins at
        // y 400, a button 60 high is put at 370.
        if (place)
            button.setPosition(button.getPosition().x, place->boundingBox().y - button.getSize().height / 2);
        place = &button;
    }
    tabs.set(*this, names, [this](int chosen) {
        // A choice made before the window runs isn't passed on; onEnter shows whatever is chosen
        // by then.
        if (isRunning()) pages->show(chosen);
    });
    for (int place = 0; const Tab& kind : kinds) {
        // Places count from 1, and tabs without a module count too, so this comes before the
        // check.
        place++;
        if (!kind.module) continue;
        setHandle("c_label_" + std::to_string(kind.number), [this, place, module = kind.module] {
            auto& user = model<ModelUser>();
            if (user.isModuleOpen(module)) return tabs.choose(place);
            const std::string words = whenOpen(module, "队伍等级{0}级开放");
            // Only a level can be raised.
            if (user.getLevelModuleOpen(module) <= 0) return AlertView::showMessage(words);
            FastgetView::showForLevel(words, this);
        });
    }
}

void PartnerWindow::onEnter() {
    BaseView::onEnter();
    // Comes before refresh, which looks for the page that is shown.
    pages->show(tabs.getChosen());
    figure->breathe();
    refresh();
}

void PartnerWindow::refreshSoon() {
    // Each call starts the wait again: news at 0, 10 and 20 milliseconds leads to one refresh,
    // about 53 milliseconds after the first.
    refreshing.stop();
    refreshing = after(REFRESHES_AFTER, [this] { refresh(); });
}

void PartnerWindow::refresh() {
    // Whoever was missing may have come.
    if (const Partner* owned = model<ModelRole>().getCharacterByBaseId(partner.id))
        partner = PartnerList::entryOf(*owned);
    showSigns();
    // The arrows would lead back to him.
    const bool isAlone =
        model<PartnerList>().getCharacterViewConfig(partner, PartnerList::Next).id == partner.id;
    for (const char* arrow : {"btnLeft", "btnRight"}) setVisible(arrow, !isAlone);
    // Pages count from 1, so the first one is taken while none is shown. Where the cast yields
    // null, nothing is refreshed.
    if (auto* shown = dynamic_cast<PartnerTab*>(pages->getPage(std::max(pages->getShown(), 1))))
        shown->refresh();
}

void PartnerWindow::showSigns() {
    const BasePartner& base = *partner.dicData;
    // Null for a partner whom the player doesn't have: quality and level then come from his base
    // data, and his strength is hidden.
    const Partner* owned = partner.data;
    const int quality = owned ? owned->quality : base.quality;
    PartnerLooks::showName(getWidget("labelName"), base, quality);
    setText("labelLevel", owned ? owned->level : base.row["level"]);
    setVisible("layerCombat", owned);
    setText("labelCombat", owned ? owned->combat : 0);
    constexpr int NO_REALM = -1;
    PartnerLooks::showRealm(*this, owned ? owned->realm : NO_REALM, base.stars);
    setPicture("imgElement", PartnerLooks::elementSign(base.category));

    Widget& stars = getWidget("stars");
    // The stars are built anew only when their number differs, not at every refresh.
    if (static_cast<int>(stars.getChildren().size()) == base.stars) return;
    stars.removeChildren();
    for (int i = 0; i < base.stars; i++) {
        constexpr Size STAR{38, 36};
        auto* star = stars.add<Sprite>("#common/common_icon_xiaoxingxing2.png");
        star->setSize(STAR);
        const float step = STAR.width + STAR_GAP;
        // Centres the row with a step of 40: four stars stand at -60, -20, 20 and 60 from the
        // middle.
        star->setPosition(stars.getSize().width / 2 +
                              step * (static_cast<float>(i) - static_cast<float>(base.stars - 1) / 2),
                          stars.getSize().height / 2);
    }
}

void PartnerWindow::setRedPoint(int number, bool shown) {
    // Callers name the tab by its number, which is turned into its place here. A number that this
    // window doesn't have is passed over.
    auto found = std::ranges::find(kinds, number, &Tab::number);
    if (found != kinds.end()) tabs.setRedVisible(static_cast<int>(found - kinds.begin()) + 1, shown);
}

Value PartnerWindow::guideField(std::string_view path) const {
    return path == "config.id" ? Value(partner.id) : Value();
}

// --- Tabs

PartnerTab::PartnerTab(std::string moduleName, PartnerWindow& window, const std::string& layout)
    : BaseView(std::move(moduleName)), window(window) {
    loadLayout(layout);
}

// The window refreshes only the page in front, so a tab catches up whenever it enters. The
// constructor couldn't do it, as refresh is still pure virtual there.
void PartnerTab::onEnter() {
    BaseView::onEnter();
    refresh();
}
