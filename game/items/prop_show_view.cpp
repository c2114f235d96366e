/*
 * Presents awards over a darkened screen, one view after the other, and calls the caller back when
 * his has gone. Both entrances lead through showInTurn, which drops what has no table row and
 * queues the call if a view is open, to showNow, which opens the view. The queue lives in the
 * session, and the end of each show starts the next. Within the view a timer brings in the things
 * one by one; a tap brings in the rest at once, and a tap after that closes it.
 */
#include "game/items/prop_show_view.h"

#include "engine/engine.h"
#include "engine/sound/audio.h"
#include "engine/widgets/scroll_view.h"
#include "game/account/reward_gate.h"
#include "game/items/item_quality.h"
#include "game/items/model_award_type.h"
#include "game/items/prop_item.h"
#include "game/stage/effect_mgr.h"
#include "game/stage/loading_view.h"
#include "game/stage/views_manager.h"
#include "game/text/texts.h"

#include <algorithm>
#include <deque>

static constexpr Size ITEM{156, 162};
static constexpr size_t COLUMNS = 4;
static constexpr float COLUMN = 182, ROW = 183, FIRST_ROW = 89;
static constexpr double BETWEEN = 0.1, GROWING = 0.1, SCROLLING = 0.2;
static constexpr float DARKNESS = 153, TAP_SLIDES = 10;
static constexpr float PRECIOUS = 5;
static constexpr float STAMP_TILT = -12;
static constexpr const char* OPEN_SOUND = "res/sound/normalSound/lingqujiangli.mp3";
static constexpr const char* SOUND = "res/sound/normalSound/daojuchuxian.mp3";
static constexpr const char* PRECIOUS_SOUND = "res/sound/normalSound/zhenpinchuxian.mp3";

// --- One thing

class PropShowItem : public Node {
public:
    explicit PropShowItem(const Value& award) : cell(PropItem::ofAward(award)) {
        cell->setName(cell->config["name"].text());
        setSize(ITEM);
        setAnchor(0.5f, 0.5f);
        auto* frame = add<Widget>("#propShow/huodedaojuzhanshi_iconzongkuang.png");
        frame->setSize(ITEM);
        frame->setPosition(ITEM.width / 2, ITEM.height / 2);
        // Sets the lower left corner so that the cell's middle comes to (78, 104), halfway across
        // the frame's 156.
        cell->setPosition(78 - PropItem::SIDE / 2, 104 - PropItem::SIDE / 2);
        addChild(cell);
    }

    // Springs up in a flash of its colour.
    void arrive() {
        setScale(0.1f);
        run(eased(ease::backOut(), scaleTo(GROWING, 1)));
        auto* flash = add<Sprite>("#common/glow.png");
        // The cell's position is its corner; half a side more gives its middle.
        flash->setPosition(cell->getPosition() + Vec2{PropItem::SIDE / 2, PropItem::SIDE / 2});
        flash->setColor(ItemQuality::getQualityColor(cell->config["quality"]));
        flash->setBlend(Blend::Additive);
        // Swells for 0.15 seconds, shrinks and fades for 0.4, then removes itself, so nothing has
        // to keep track of it.
        flash->run(sequence(scaleTo(0.15, 1.7f), together(scaleTo(0.4, 1), fadeOut(0.4)), removeSelf()));
    }
    bool isPrecious() const {
        // Either mark is enough: a quality of 5 or 5 stars.
        return cell->config["quality"].number() >= PRECIOUS || cell->config["stars"].number() >= PRECIOUS;
    }

    std::shared_ptr<PropItem> cell;
};

// --- Opening

namespace {
// What is shown one after the other.
struct Shows {
    // Calls of showNow held back while a view is open, the oldest first.
    std::deque<std::function<void()>> waiting;
    Weak<PropShowView> open;
};
} // namespace

static void showNow(const Value& awards, bool hasGot, std::function<void()> over) {
    auto ended = session().lifetime().guard([over = std::move(over)] {
        raise(Event::PROSHOWCLOSE);
        if (over) over();
        auto& shows = session().get<Shows>();
        // Looked at only after `over`, which may itself have opened a show. Then the queue waits
        // for the end of that one.
        if (shows.open || shows.waiting.empty()) return;
        auto next = std::move(shows.waiting.front());
        // Taken off before it is called, so that it can't be found in the queue again.
        shows.waiting.pop_front();
        next();
    });
    // The end goes through a timer even when nothing was shown, so `over` doesn't run inside the
    // call that asked for the show.
    auto endSoon = [ended] { session().timers.after(0, ended); };
    const bool isSceneThere = !viewsManager().getCurrentModuleName().module.empty();
    // With nothing to show, or no scene to show it on, the caller is still called back and the
    // queue still moves on.
    if (awards.empty() || !isSceneThere) return endSoon();
    session().get<RewardGate>().waitForPlayer();
    auto view = std::make_shared<PropShowView>(awards, hasGot);
    session().get<Shows>().open = view.get();
    view->events.bind(StackedNode::GONE, [endSoon] {
        // Must be cleared before the end is handled, which starts the next show only if none is
        // open.
        session().get<Shows>().open = nullptr;
        endSoon();
    });
    openOverMask(std::move(view), {.opacity = DARKNESS, .popup = true});
}

static void showInTurn(const Value& awards, bool hasGot, std::function<void()> over) {
    Value shown = List();
    // A list is taken as it is; anything else goes through sumAwards first. An award without a row
    // would make an empty cell, so it is left out.
    for (const Value& award : (awards.isList() ? awards : sumAwards(awards)).items())
        if (!ModelAwardType::getAward(award[0], award[1]).isNothing()) shown.add(award);
    afterLoading([=, over = std::move(over)] {
        auto& shows = session().get<Shows>();
        // Asked when loading is over, not when the show was requested, since another may have
        // opened in between.
        if (shows.open)
            shows.waiting.push_back([=] { showNow(shown, hasGot, over); });
        else
            showNow(shown, hasGot, over);
    });
}

void PropShowView::show(const Value& awards, std::function<void()> over) {
    showInTurn(awards, false, std::move(over));
}

void PropShowView::showClaimed(const Value& awards, std::function<void()> over) {
    showInTurn(awards, true, std::move(over));
}

// --- The view

PropShowView::PropShowView(const Value& awards, bool hasGot) : BaseView(moduleName), hasGot(hasGot) {
    // Wherever he goes meanwhile, the player sees it first.
    manners.opensSilently = manners.staysAbove = true;
    loadSheet("propShow0");
    loadLayout("propShow");
    // The things are all made now but not yet put into the view; `waiting` keeps them until arrive
    // adds each in turn.
    for (const Value& award : awards.items()) waiting.push_back(std::make_shared<PropShowItem>(award));
    arrange();
    for (const char* sound : {OPEN_SOUND, SOUND, PRECIOUS_SOUND}) ownSound(sound);
    engine().audio->playSound(OPEN_SOUND);
    // Takes every touch on the screen. One that has scrolled isn't a tap.
    listenToTouches({.began = [](const Touch&) { return true; },
                     .ended =
                         [this](const Touch& touch) {
                             if ((touch.point - touch.start).length() <= TAP_SLIDES) tapped();
                         }});
}

// Up to four stand in one row in the middle, more in rows of four from the top; what is below the second row
// is scrolled to.
void PropShowView::arrange() {
    auto& area = getWidget<ScrollView>("layerProps");
    // Rounded up: 5 things make (5 + 3) / 4 = 2 rows. `count` is at least 1, because showNow opens
    // no view for an empty list; with 0 the subtraction in `width` would wrap round.
    const size_t count = waiting.size(), rows = (count + COLUMNS - 1) / COLUMNS;
    const Size seen = area.getSize();
    // The width runs from the middle of the first column to that of the last: 3 things give 2 *
    // 182 = 364.
    const float height = std::max(seen.height, ROW * static_cast<float>(rows)),
                width = COLUMN * static_cast<float>(std::min(count, COLUMNS) - 1);
    area.setContentSize({seen.width, height});
    // Three things thus start 182 left of the middle. In a grid, the sixth (i = 5) stands one
    // column to the right and one row down from the first.
    const Vec2 first{(seen.width - width) / 2, rows == 1 ? height / 2 : height - FIRST_ROW};
    for (size_t i = 0; i < count; i++)
        waiting[i]->setPosition(
            first + Vec2{COLUMN * static_cast<float>(i % COLUMNS), -ROW * static_cast<float>(i / COLUMNS)});
    // A tap in there is meant for the whole; a drag isn't.
    area.setSwallowTouches(false);
    area.setScrollHandler([this] { showMore(); });
    setHandle("moreAbove", [this] { turn(-1); });
    setHandle("moreBelow", [this] { turn(1); });

    const Vec2 middle = area.getPosition();
    const float half = rows == 1 ? ROW / 2 + 20 : seen.height / 2 + 10;
    Widget &band = getWidget("bg"), &title = getWidget("title");
    // The ends of the band, which fade, lie beyond the screen.
    constexpr float LINE = 34, ENDS = 1.32f;
    // Two LINEs are added above and below the things; title and closing hint sit in the middle of
    // these margins. One row gives half = 111.5 and a band 359 high.
    band.setSize({ENDS * engine().stage.getSize().width, 2 * (half + 2 * LINE)});
    title.setPosition(middle + Vec2{0, half + LINE});
    getWidget("labelClose").setPosition(middle - Vec2{0, half + LINE});
    // Claimed awards get another title and go without the rays below.
    if (hasGot) return title.setPicture("#propShow/title_claimed.png");
    getWidget("light").setPosition(title.getPosition());
    auto rays = EffectMgr::getEffect("choukazhuanchang_1", true);
    rays->setScale(1.6f);
    getWidget("light").addChild(std::move(rays));
}

void PropShowView::onEnterEffectEnd() {
    // A tap during the opening has already brought in everything; a timer started now would read
    // past the end of `waiting`.
    if (isComplete) return;
    arriving = every(BETWEEN, [this] {
        // Must come before arrive, which moves `arrived` on: until then it is the index of the
        // thing about to appear.
        engine().audio->playSound(waiting[arrived]->isPrecious() ? PRECIOUS_SOUND : SOUND);
        arrive();
    });
}

void PropShowView::arrive() {
    auto& area = getWidget<ScrollView>("layerProps");
    auto item = waiting[arrived++];
    area.getContent().addChild(item);
    item->arrive();
    const auto rows = static_cast<float>((arrived + COLUMNS - 1) / COLUMNS);
    const float hidden = area.getContent().getSize().height - area.getSize().height,
                above = ROW * rows - area.getSize().height;
    // Scrolls just far enough to show the newest row. With 366 visible and 4 rows, 732, the ninth
    // thing gives above = 183 of hidden = 366, so 50 percent. `hidden` can't be 0 here, since the
    // content is at least as high as the rows begun.
    if (above > 0) area.scrollTo(100 * above / hidden, SCROLLING);
    if (arrived == waiting.size()) finish();
}

// The first rows have flown past: he reads from the top, and sees where there is more.
void PropShowView::finish() {
    // Set before showMore, which shows no arrows until everything has arrived.
    isComplete = true;
    arriving.stop();
    getWidget<ScrollView>("layerProps").scrollTo(0, SCROLLING);
    showMore();
    for (auto& item : waiting) item->cell->setTipsEnabled(false);
    getWidget("labelClose").setVisible(true);
    if (!hasGot) return;
    auto* stamp = add<Sprite>("#propShow/daojuzhanshi_yilingqu.png");
    stamp->setPosition(getWidget("layerProps").getPosition());
    stamp->setRotation(STAMP_TILT);
    // Starts at double size and shrinks to its own, as if pressed on.
    stamp->setScale(2);
    stamp->run(scaleTo(GROWING, 1));
}

void PropShowView::showMore() {
    const auto& area = getWidget<ScrollView>("layerProps");
    const bool scrolls = isComplete && area.getContent().getSize().height > area.getSize().height;
    // Percent 0 is the top and 100 the bottom; being within 1 of an end counts as being there.
    setVisible("moreAbove", scrolls && area.getPercent().y > 1);
    setVisible("moreBelow", scrolls && area.getPercent().y < 99);
}

// On to those that are out of sight.
void PropShowView::turn(int way) {
    auto& area = getWidget<ScrollView>("layerProps");
    const float seen = area.getSize().height, hidden = area.getContent().getSize().height - seen;
    // One turn moves by the visible height, expressed as a share of the hidden one: 366 seen and
    // 732 hidden make 50 percent. The arrows are shown only if something is hidden, which keeps
    // the divisor above 0.
    area.scrollTo(std::clamp(area.getPercent().y + 100 * static_cast<float>(way) * seen / hidden, 0.f, 100.f),
                  SCROLLING);
}

void PropShowView::tapped() {
    if (isComplete) return close();
    // One sound stands for all that are left, as arrive plays none itself. The loop ends when the
    // last arrival calls finish.
    engine().audio->playSound(PRECIOUS_SOUND);
    while (!isComplete) arrive();
}
