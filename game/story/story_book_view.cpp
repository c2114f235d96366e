/*
 * Shows the chapters of one part as spreads of two pages, and turns them by drag or by themselves.
 * choose() makes a flat list of pages from the chapter table, updateBook() builds the sheets of
 * one spread from it, and beginTurn(), turnBy() and endTurn() move those sheets until updateBook()
 * builds them anew. Chapters are handed to StoryView; when the window of a result closes, the book
 * goes on to the next chapter. A running story or turn holds back the rebuilding that fresh
 * progress would cause.
 */
#include "game/story/story_book_view.h"

#include "engine/engine.h"
#include "engine/scene/color_layer.h"
#include "engine/sound/audio.h"
#include "game/account/model_user.h"
#include "game/data/table_meta_helper.h"
#include "game/destiny/destiny_entrance_button.h"
#include "game/items/prop_item.h"
#include "game/session/def_resource.h"
#include "game/stage/alert_view.h"
#include "game/stage/interaction.h"
#include "game/stage/views_manager.h"
#include "game/story/model_story.h"
#include "game/story/story_result.h"
#include "game/story/story_view.h"
#include "game/text/texts.h"

#include <algorithm>

static constexpr const char* TURN_SOUND = "res/sound/normalSound/juqingfanye.mp3";
static constexpr const char* PARTS[] = {"A", "B", "C", "D"};
static constexpr float WIDTH = StoryPage::SIZE.width;
// A page follows the finger five times as fast.
static constexpr float EAGERNESS = 5;
static constexpr double TURNING = 0.07;

StoryBookView::StoryBookView(Value given) : BaseView(moduleName, std::move(given)) {
    loadSheet("storybook0");
    loadLayout("storybook");
    ownSound(TURN_SOUND);
    spread = &getWidget("spread");
    setHandle("Button_Back", [this] { close(); });
    for (const char* letter : PARTS) {
        setHandle(std::string("Button_") + letter, [this, letter] {
            // Before the first choose() there is no part to leave. A tap on the open part would
            // only rebuild it and lose the page he is reading.
            if (part.empty() || part == letter) return;
            hasTurned = true;
            choose(letter);
        });
        setVisible(std::string("Button_") + letter, false);
    }
    getWidget("btnTianming").add<DestinyEntranceButton>()->setPosition(0, 0);
    listenToDrags();
    listen(Event::STORY_INFOBACK, [this] { follow(); });
    listen(Event::STORY_RESULTBACK, [this](const Value& result) { showResult(result["isReplay"].isYes()); });
    // It opens with what is known, and follows what the server says now.
    if (model<ModelStory>().storyStatus != ModelStory::UNKNOWN) getForpage();
    model<ModelStory>().reqStoryInfo();
}

// --- What it shows

static std::string partOf(int chapter) {
    return TableMetaHelper::getRow(DIC_SECTION_DETAIL, chapter)["section_id"].text();
}

// Behind the last chapter the server may count on.
static int newestChapter() {
    // Past the end the count has no row in the table and so no section: with 40 chapters, a count
    // of 41 gives 40.
    const int story = model<ModelStory>().story;
    return partOf(story).empty() ? story - 1 : story;
}

// Chapter and status are compared as a pair, so follow() also notices a new status within the same
// chapter.
static std::pair<int, int> progressNow() {
    const auto& progress = model<ModelStory>();
    return {progress.story, progress.storyStatus};
}

// Opens at the newest chapter.
void StoryBookView::getForpage() {
    // Behind a story it stays where it is until that is over.
    if (story || isMove) return;
    // The book leads again from here: until the player turns or picks a tab, new progress may move
    // it.
    hasTurned = false;
    choose(partOf(newestChapter()));
}

// The server has said how far the player is. Whoever reads another page meanwhile stays there.
void StoryBookView::follow() {
    // Rebuilding throws the sheets away, so it waits for the end of a story or a turn, and is
    // spared when the pages already show this progress.
    if (story || isMove || shown == progressNow()) return;
    if (hasTurned) return updateBook(currentPage);
    getForpage();
}

// Opens a part at the page where the newest chapter begins, or at page 1 if that chapter belongs
// to another part.
void StoryBookView::choose(const std::string& letter) {
    part = letter;
    pages.clear();
    std::vector<Value> chapters =
        TableMetaHelper::filterRows(DIC_SECTION_DETAIL, letter, "section_id").list();
    std::ranges::sort(chapters, {}, [](const Value& chapter) { return chapter["id"].number(); });
    int newest = 1;
    for (const Value& chapter : chapters) {
        // Taken before the chapter adds its own pages, so it is the number of its first one:
        // behind three pages it begins at 4.
        if (chapter["id"] == newestChapter()) newest = static_cast<int>(pages.size()) + 1;
        if (chapter["pages"] == 2) {
            pages.push_back({chapter, StoryPage::FIRST});
            pages.push_back({chapter, StoryPage::SECOND});
        } else {
            pages.push_back({chapter, StoryPage::ONLY});
        }
    }
    const std::string last = partOf(newestChapter());
    for (const char* one : PARTS) {
        Widget& tab = getWidget(std::string("Button_") + one);
        // Parts are compared by their letters: if the newest chapter is in B, the tabs A and B are
        // shown, and C and D are not.
        tab.setVisible(one <= last);
        // The tab of what is shown stands out.
        tab.run(moveTo(0.3, {one == part ? 62.f : 80.f, tab.getPosition().y}));
    }
    updateBook(newest);
}

// Pages count from 1, the vector from 0. A number outside the list gives empty content, which
// updateBook() relies on for the right side when the last page stands alone.
StoryPage::Content StoryBookView::contentOf(int page) const {
    return page >= 1 && page <= static_cast<int>(pages.size()) ? pages[static_cast<size_t>(page) - 1]
                                                               : StoryPage::Content();
}

StoryBookView::Sheet::Sheet(const StoryPage::Content& content, bool isLeft)
    : ClipNode(StoryPage::SIZE), page(add<StoryPage>(content, isLeft)) {
    page->setAnchor(0, 0);
    page->setPosition(0, 0);
}

// The clip moves right by `from` and the page inside it back by as much, so the page itself stays
// at `x`. With x 0, from 100 and to 400, the clip stands at 100 and is 300 wide. A range that ends
// before it begins shows nothing.
void StoryBookView::Sheet::show(float x, float from, float to) {
    setPosition(x + from, 0);
    setSize({std::max(0.f, to - from), StoryPage::SIZE.height});
    page->setPosition(-from, 0);
}

StoryBookView::Sheet* StoryBookView::addSheet(int page, bool isLeft) {
    auto* sheet = spread->add<Sheet>(contentOf(page), isLeft);
    sheet->show(isLeft ? 0 : WIDTH, 0, WIDTH);
    sheet->page->onInto = [this](const Value& chapter) { intoStory(chapter); };
    sheet->page->onReplay = [this](const Value& chapter) { play(chapter, true); };
    return sheet;
}

void StoryBookView::updateBook(int page) {
    shown = progressNow();
    // A turn that runs by itself ends with a call for two pages further on, which must not reach
    // the spread that is built here.
    byItself.stop();
    // This takes away the sheets that left, right and turning point to, so all three are set anew
    // below.
    spread->removeChildren();
    turning = nullptr;
    isMove = false;
    const int last = static_cast<int>(pages.size());
    // Pages 3 and 4 both give 3, the left page of their spread. The upper bound is at least 1
    // because clamp needs ordered bounds even for an empty list.
    currentPage = std::clamp((page - 1) / 2 * 2 + 1, 1, std::max(1, last));
    // The outer pages of the neighbouring spreads go in first, to lie beneath the open ones and
    // come into sight as a page turns. At page 3 these are 1 on the left and 6 on the right.
    if (currentPage > 1) addSheet(currentPage - 2, true);
    if (currentPage + 2 <= last) addSheet(currentPage + 3, false);
    left = addSheet(currentPage, true);
    right = addSheet(currentPage + 1, false);
}

// --- Turning

bool StoryBookView::beginTurn(bool forward) {
    if (isMove || !right) return false;
    const bool isLast = currentPage + 1 >= static_cast<int>(pages.size());
    // Forward needs a further spread and a right page whose status comes before CURRENT, so nobody
    // leafs past the chapter he is at.
    if (forward ? isLast || right->page->status >= StoryPage::CURRENT
                : currentPage == 1 || left->page->status == StoryPage::AHEAD)
        return false;
    isMove = true;
    isDragged = false;
    isForward = forward;
    // The back of the page that turns: from page 3 it is 5 going forward, as a left page, and 2
    // going back, as a right one.
    turning = addSheet(forward ? currentPage + 2 : currentPage - 1, forward);
    // addSheet() shows the sheet in full, so it is narrowed to nothing before the finger moves.
    turnBy(0);
    return true;
}

// The page is folded over: its back shows a strip as wide as what it has laid free.
void StoryBookView::turnBy(float by) {
    // Another finger has opened something else.
    if (!turning) return;
    by = std::clamp(by, 0.f, WIDTH);
    // With pages 400 wide and `by` at 100, the right page keeps 400 to 600, its back covers 600 to
    // 700, and the page beneath is free from 700 to 800. At 400 the back has become the whole left
    // page. Going back is the mirror image.
    if (isForward) {
        right->show(WIDTH, 0, WIDTH - 2 * by);
        turning->show(2 * (WIDTH - by), 0, by);
    } else {
        left->show(0, by, WIDTH);
        turning->show(2 * by - WIDTH, WIDTH - by, WIDTH);
    }
}

void StoryBookView::endTurn(bool isDone) {
    if (!turning) return;
    hasTurned = true;
    // A turn that is given up adds 0 and builds the same spread again. It still counts as the
    // player's choice, so follow() keeps him there.
    updateBook(currentPage + (isDone ? isForward ? 2 : -2 : 0));
    engine().audio->playSound(TURN_SOUND);
}

void StoryBookView::listenToDrags() {
    Widget& ground = getWidget("Image_Bg");
    // The way along the turn, positive whichever direction that is: going forward, a finger from
    // 600 to 500 gives 100.
    auto gone = [this](const Touch& touch) {
        return (touch.point.x - touch.start.x) * (isForward ? -1.f : 1.f);
    };
    ground.listenToTouches({.began =
                                [this](const Touch& touch) {
                                    return beginTurn(touch.point.x > engine().stage.getSize().width / 2);
                                },
                            .moved =
                                [this, gone](const Touch& touch) {
                                    isDragged = true;
                                    turnBy(gone(touch) * EAGERNESS);
                                },
                            .ended =
                                [this, gone](const Touch& touch) {
                                    // A touch that never moved has still set isMove and added a
                                    // sheet; rebuilding undoes both.
                                    if (!isDragged) return updateBook(currentPage);
                                    // Back where it began, a page still goes on, but not back.
                                    endTurn(isForward ? gone(touch) >= 0 : gone(touch) > 0);
                                },
                            .cancelled = [this](const Touch&) { updateBook(currentPage); }});
}

// Behind a chapter the book goes on to the next by itself, unless that begins beside it.
void StoryBookView::likeTurnPage() {
    // Only the open part is searched. If the chapter was its last, getForpage() opens the part of
    // the newest chapter instead.
    const auto next = std::ranges::find_if(
        pages, [&](const StoryPage::Content& page) { return page.chapter["id"] == lastChapter + 1; });
    if (next == pages.end()) return getForpage();
    // beginTurn() asks the sheets for their status, so they are built from the present progress
    // first.
    updateBook(currentPage);
    // The index is one less than the page number. At page 3, index 3 is page 4, already in sight,
    // while index 4 is page 5 and needs the turn.
    if (next - pages.begin() <= currentPage || !beginTurn(true)) return;
    engine().audio->playSound(TURN_SOUND);
    byItself = run(sequence(tween(TURNING, {}, [this](Node&, float progress) { turnBy(WIDTH * progress); }),
                            call([this] { updateBook(currentPage + 2); })));
}

// --- Chapters

void StoryBookView::intoStory(const Value& chapter) {
    auto& progress = model<ModelStory>();
    if (isMove) return;
    if (progress.isReadyForResult()) {
        progress.reqStoryInfo();
        return AlertView::showMessage("上一节还在结算，请稍候");
    }
    if (model<ModelUser>().getRoleResource(RESOURCE_TI_LI) < chapter["power"].number()) {
        AlertView::showMessage("体力不足");
        return raise(Event::NO_ENOUGH_PHYSICAL);
    }
    // Set before either way out, because likeTurnPage() looks for the chapter behind this one, and
    // a fight already won never gets to play().
    lastChapter = chapter["id"].integer();
    // Its fight is won already.
    if (progress.storyStatus == ModelStory::WON && chapter.has("monster")) return progress.reqStoryResult();
    play(chapter, false);
}

void StoryBookView::play(const Value& chapter, bool isReplay) {
    if (isMove) return;
    lastChapter = chapter["id"].integer();
    const bool isFight = !isReplay && model<ModelStory>().inFightStory.has_value();
    interaction::cooldown(&getWidget("Button_Back"), isFight ? 0.5 : 4);
    story = StoryView::play({.group = chapter["dialogId"].integer(),
                             .chapter = lastChapter,
                             .isReplay = isReplay,
                             .ended = lifetime().guard([this] {
                                 // Emptied first, since getForpage() does nothing while a story is
                                 // there.
                                 story = {};
                                 // Behind a result the page is turned.
                                 if (!result) getForpage();
                             })});
}

void StoryBookView::showResult(bool isReplay) {
    const std::string awards = isReplay ? "" : model<ModelStory>().resultAwards;
    auto window = std::make_shared<StoryResult>(awards, lifetime().guard([this, awards] {
        result = {};
        for (const Value& award : sumAwards(awards).items())
            if (award[1] == StoryPage::DESTINY_STONE) showTianMinMov(award);
        likeTurnPage();
    }));
    // Taken before the move, which leaves `window` empty.
    result = window.get();
    openOverMask(std::move(window), {.opacity = 200, .popup = true});
}

// The stone that a chapter brought flies to where it is used.
void StoryBookView::showTianMinMov(const Value& stone) {
    const Size screen = engine().stage.getSize();
    auto dark = std::make_shared<ColorLayer>(Color{0, 0, 0, 170}, screen);
    dark->listenToTouches({});
    // Timed to the stone: it grows for 1.5 and rests for 0.3, so at 1.8 the dark fades as the
    // stone flies off, and both are removed at 2.8.
    dark->run(sequence(delay(1.8), fadeOut(0.5), delay(0.5), removeSelf()));
    auto cell = PropItem::ofAward(stone);
    const Widget& button = getWidget("btnTianming");
    // The stone is added to the top and not to this view, so its goal, the middle of the button,
    // is needed in screen coordinates.
    const Vec2 to = button.toScreen()({button.getSize().width / 2, button.getSize().height / 2});
    cell->setAnchor(0.5f, 0.5f);
    cell->setPosition(screen.width / 2, screen.height / 2);
    cell->setScale(0.01f);
    cell->setOpacity(0);
    cell->run(sequence(together(scaleTo(1.5, 1), fadeIn(1.5), rotateTo(1.5, 360 * 15)), delay(0.3),
                       eased(ease::sineIn(), moveTo(0.2, to)), fadeOut(0.8), removeSelf()));
    // The dark goes first, so that the stone flies above it.
    viewsManager().addToTop(std::move(dark));
    viewsManager().addToTop(std::move(cell));
}
