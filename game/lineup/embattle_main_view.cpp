/*
 * Shows the placed partners as a row of large pages, with a wheel of small cells to choose from.
 * Arrows and swipes don't move the pages to their goal themselves: they select on the wheel, whose
 * callback slideTo sets the chosen page and starts the slide. The finger moves the pages directly
 * through arrange, which writes the position they share. The partners, the pages and the wheel's
 * cells are rebuilt together in initSocketCells, so that one index fits them all.
 */
#include "game/lineup/embattle_main_view.h"

#include "game/account/model_user.h"
#include "game/lineup/embattle_main_cell.h"
#include "game/lineup/embattle_view.h"
#include "game/lineup/partner_order.h"
#include "game/partners/details/character_view.h"
#include "game/partners/line_up_rules.h"
#include "game/stage/effect_mgr.h"
#include "game/stage/texture_loader.h"
#include "game/stage/views_manager.h"

#include <algorithm>
#include <cmath>

static constexpr const char* BACKDROP = "res/scene/buzhen_beijing.jpg";
// The distance between two neighbouring pages. Positions are counted in pages, so 1 stands for 700
// units.
static constexpr float PITCH = 700;
// How much of the way to the next page the finger has to go, and how far the pages come in from the left.
static constexpr float SWIPE = 0.4f, COMES_FROM = 580 / PITCH;
static constexpr double SLIDE = 0.5;
// The figures come one after the other, so that nothing stands still.
static constexpr double FIGURE_AFTER = 0.1;

EmbattleMainView::EmbattleMainView(Value config) : BaseView(moduleName, std::move(config)) {
    loadSheet("embattle0");
    auto* scene = add<Sprite>(BACKDROP);
    loadLayout("embattleMain");
    scene->setPosition(getSize().width / 2, getSize().height / 2);
    // The larger ratio fills the view both ways: an 800 by 600 picture in a view of 1000 by 600
    // gets 1.25, not 1, and is cut off above and below.
    scene->setScale(
        std::max(getSize().width / scene->getSize().width, getSize().height / scene->getSize().height));
    Node& cellLayer = getWidget("cellLayer");
    wheel = cellLayer.add<LineUpWheel>(cellLayer.getSize(), [this](int partner) { slideTo(partner); });

    setHandle("btnBack", [this] { close(); });
    setHandle("btnEmbattle", [this] { editLineUp(); });
    // With an empty line-up chosen is 0 and yet no valid index, hence the check.
    setHandle("btnCulture", [this] {
        if (!partners.empty()) CharacterView::show(*partners[static_cast<size_t>(chosen)]);
    });
    addArrow("leftBtnLayer", -1);
    addArrow("rightBtnLayer", 1);
    // The wheel loses its selection while the finger leads the pages. Both ways for a touch to
    // finish go through swipe, which selects again; without that the pages would stay between two
    // places.
    getWidget("mainPartnerLayer")
        .listenToTouches({.began =
                              [this](const Touch& touch) {
                                  if (!getWidget("mainPartnerLayer").containsPoint(touch.point)) return false;
                                  wheel->unselect();
                                  return true;
                              },
                          .moved =
                              [this](const Touch& touch) {
                                  sliding.stop();
                                  // Each step adds to where the pages are now: 70 units to the
                                  // left raise shown by 0.1.
                                  arrange(shown - touch.moved().x / PITCH);
                              },
                          .ended = [this](const Touch& touch) { swipe(touch); },
                          .cancelled = [this](const Touch& touch) { swipe(touch); }});

    auto& role = model<ModelRole>();
    // The pages are first built when this news comes, not in the constructor. So the view listens
    // before it asks for the list.
    listen(role, ModelRole::CHARACTER_LIST_DATA_READY, [this] { initSocketCells(); });
    listen(Event::NOTIFY_TROOPS_LEVEL_UPDATE, [this] { initSocketCells(); });
    role.getListMercenary_REQ();
}

void EmbattleMainView::show(std::function<void()> opens) {
    session().get<TextureLoader>().loadArmature({preloadImage(BACKDROP)}, [opens = std::move(opens)] {
        if (opens) opens();
        if (!viewsManager().returnTo(moduleName)) open<EmbattleMainView>();
    });
}

void EmbattleMainView::addArrow(const char* name, int by) {
    // One effect serves both arrows: a scale of -1 mirrors it for the left one.
    EffectMgr::playForever(getWidget(name), "jiantou_huadong")->setScale(static_cast<float>(by), 1);
    // The second handler takes the selection off the wheel, and the tap or the last handler puts
    // one back. With a single partner step selects nothing, so the selection must not be taken off
    // then.
    setHandle(
        name, [this, by] { step(by); },
        [this] {
            if (partners.size() > 1) wheel->unselect();
        },
        {}, [this] { wheel->select(chosen); });
}

// The partners in the line-up, the places that are free, and the next to open.
void EmbattleMainView::initSocketCells() {
    // One more cell than may be filled, as long as the limit can still rise: 3 of 6 gives four
    // cells, 6 of 6 gives six.
    const auto [now, most] = LineUpRules::getBattleCountByRoleLv(model<ModelUser>().getLevel());
    const size_t places = static_cast<size_t>(now) + (now < most);
    // Has to be read while chosen still belongs to the old partners. 0 stands for nobody.
    const int64_t before = partners.empty() ? 0 : partners[static_cast<size_t>(chosen)]->id;
    partners = partnersInOrder();
    std::erase_if(partners, [](const Partner* partner) { return !partner->isPlaced(); });
    if (partners.size() > places) partners.resize(places);

    using Cell = EmbattlePreviewCell;
    // Placed ones come first, so cell i and page i show the same partner. With two placed, three
    // allowed and six at most, there follow one free cell and one locked.
    std::vector<std::shared_ptr<Cell>> cells;
    for (const Partner* partner : partners) cells.push_back(std::make_shared<Cell>(Cell::Placed, partner));
    while (cells.size() < places)
        cells.push_back(cells.size() < static_cast<size_t>(now)
                            ? std::make_shared<Cell>(Cell::Free, nullptr, [this] { editLineUp(); })
                            : std::make_shared<Cell>(Cell::Locked, nullptr));

    for (EmbattleMainCell* page : std::exchange(pages, {})) page->remove();
    for (const Partner* partner : partners)
        pages.push_back(getWidget("mainPartnerLayer").add<EmbattleMainCell>(*partner));
    // Whoever is looked at stays in sight.
    const auto kept = std::ranges::find(partners, before, &Partner::id);
    const bool isKept = kept != partners.end();
    // A new team opens on its third page, or on its last if it has fewer: five partners give index
    // 2, two give 1, none gives 0.
    chosen = isKept ? static_cast<int>(kept - partners.begin())
                    : std::clamp(static_cast<int>(partners.size()) - 1, 0, 2);
    for (int i = 0; i < static_cast<int>(pages.size()); i++) {
        EmbattleMainCell* page = pages[static_cast<size_t>(i)];
        page->after(FIGURE_AFTER * std::abs(i - chosen), [page] { page->showFigure(); });
    }
    for (const char* arrow : {"leftBtnLayer", "rightBtnLayer"}) setVisible(arrow, partners.size() > 1);
    // A new team is laid out about 0.83 of a page too far on, which puts the chosen page 580 units
    // left of the middle. The pages stand there before the wheel gets its cells, because slideTo
    // starts from shown.
    arrange(static_cast<float>(chosen) + (isKept ? 0 : COMES_FROM));
    wheel->setCells(std::move(cells), chosen);
}

void EmbattleMainView::editLineUp() {
    // Emptying partners first makes initSocketCells forget who was looked at, so it takes the
    // branch for a new team even if the same partner is still there.
    EmbattleView::show(lifetime().guard([this] {
        // Another team comes in from the side again.
        partners.clear();
        initSocketCells();
    }));
}

// --- From one to the next

void EmbattleMainView::step(int by) {
    const int count = static_cast<int>(partners.size());
    // The arrows go round in a circle. Adding count keeps the sum from turning negative: from page
    // 0 of 4 one step left is (0 - 1 + 4) % 4 = 3.
    if (count > 1) wheel->select((chosen + by + count) % count);
}

// One page at a time, however far the finger goes.
void EmbattleMainView::swipe(const Touch& touch) {
    const float way = touch.point.x - touch.start.x;
    // The finger has to go more than 0.4 * 700 = 280 units. Unlike the arrows a swipe stops at the
    // ends: beyond the first or last page the old one is selected again.
    const int next = std::abs(way) <= SWIPE * PITCH ? chosen : way < 0 ? chosen + 1 : chosen - 1;
    const bool isThere = next >= 0 && next < static_cast<int>(pages.size());
    wheel->select(isThere ? next : chosen);
}

// The old slide is stopped before a new one starts, as both would write shown. The way is measured
// from where the pages are at the moment, which may be between two of them.
void EmbattleMainView::slideTo(int page) {
    chosen = page;
    const float from = shown, way = static_cast<float>(page) - shown;
    sliding.stop();
    if (way == 0) return;
    // This easing overshoots, so progress passes 1 for a moment and the pages swing a little
    // beyond their goal before they come to rest.
    sliding = run(eased(ease::backOut(), tween(SLIDE, {}, [this, from, way](Node&, float progress) {
                            arrange(from + way * progress);
                        })));
}

// Whoever isn't in the middle fades away.
void EmbattleMainView::arrange(float atPage) {
    // For shown = 0.75 page 1 is 0.25 aside: 175 units right of the middle, at about three
    // quarters of full opacity. From a whole page aside it is hidden altogether.
    shown = atPage;
    const Size room = getWidget("mainPartnerLayer").getSize();
    for (size_t i = 0; i < pages.size(); i++) {
        const float aside = static_cast<float>(i) - shown;
        pages[i]->setPosition((room.width - pages[i]->getSize().width) / 2 + aside * PITCH, 0);
        pages[i]->setOpacity(255 * std::clamp(1 - std::abs(aside), 0.f, 1.f));
        pages[i]->setVisible(std::abs(aside) < 1);
    }
}

void EmbattleMainView::onCleanup() {
    BaseView::onCleanup();
    model<ModelRole>().updateBattleTipData();
}
