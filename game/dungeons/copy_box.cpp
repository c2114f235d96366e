/*
 * Shows a row of chapter cards, sorted by id, with the stars gained and the box they lead to.
 * showCard() fills in what stays the same, and showBox() what changes, again whenever the model
 * reports an award or new data. The same events, and scrolling, call showPages(), which sets the
 * arrows and their glow. A card's buttons ask the model for the award, or tell it which chapter to
 * go to and close the view.
 */
#include "game/dungeons/copy_box.h"

#include "engine/widgets/list_view.h"
#include "game/data/table_meta_helper.h"
#include "game/dungeons/model_copy.h"
#include "game/items/prop_item.h"
#include "game/stage/effect_mgr.h"
#include "game/text/texts.h"

#include <algorithm>

static constexpr float CARD = 169;
static constexpr int PAGE = 5;

// The button owns the effect; the pointer returned serves to show and hide it later. For the left
// arrow it is mirrored.
static Node* addHint(Widget& button, bool isLeft) {
    auto hint = EffectMgr::getEffect("jiantou_huadong", true);
    hint->setPosition(button.getSize().width / 2, button.getSize().height / 2);
    if (isLeft) hint->setScale(-1, 1);
    return button.addChild(std::move(hint));
}

CopyBox::CopyBox(Value given) : BaseView(moduleName, std::move(given)), dungeon(model<ModelCopy>().shown()) {
    loadSheet("dungeon0");
    loadLayout("copyBox");
    setHandle("btnClose", [this] { close(); });
    setHandle("arrowsLeft", [this] { turn(-1); });
    setHandle("arrowsRight", [this] { turn(1); });
    getWidget("arrowsLeft").setFlipped(true);
    leftEff = addHint(getWidget("arrowsLeft"), true);
    rightEff = addHint(getWidget("arrowsRight"), false);

    // Sorting works on a copy, so the dungeon's own list keeps its order. The copy ends with the
    // constructor.
    std::vector<CopyChapter> chapters = dungeon.chapters;
    std::ranges::sort(chapters, {}, &CopyChapter::id);
    // A few stand in the middle.
    Widget& room = getWidget("ScrollView");
    const float width = static_cast<float>(chapters.size()) * CARD;
    if (width < room.getSize().width) room.setSize({width, room.getSize().height});
    cards = &fillList("ScrollView", chapters,
                      [this](Cell& card, const CopyChapter& chapter) { showCard(card, chapter); });
    cards->setScrollHandler([this] { showPages(); });
    cards->scrollTo(100);
    listen(model<ModelCopy>(), ModelCopy::COPYBOXGETAWARDBACK, [this] { showPages(); });
    listen(Event::COPY_DATA_BACK, [this] { showPages(); });
    showPages();
}

void CopyBox::showCard(Cell& card, const CopyChapter& chapter) {
    const Value row = TableMetaHelper::getRow(DIC_COPY_SECTION, chapter.id);
    card.setText("labelChapter", "第" + std::to_string(dungeon.ordinal(chapter.id)) + "章");
    card.setText("labelName", row["name"]);
    // The first of them stands lowest.
    Value awards = awardSplit(row["fulls"]);
    std::ranges::reverse(awards.list());
    card.fillList("awards", awards, [](const Value& award) { return PropItem::ofAward(award); });
    // The handlers of a card copy the id rather than hold on to the chapter, which need not
    // outlive this call.
    card.setHandle("btnGet", [&card, id = chapter.id] {
        model<ModelCopy>().reqAwardData(id, card.untilAnswered("btnGet"));
    });
    card.setHandle("btnGo", [this, id = chapter.id] {
        model<ModelCopy>().events.trigger(ModelCopy::GOTO_THE_MAP, Record{{"chapter", id}});
        close();
    });
    auto show = [this, &card, id = chapter.id] { showBox(card, id); };
    card.listen(model<ModelCopy>(), ModelCopy::COPYBOXGETAWARDBACK, show);
    card.listen(Event::COPY_DATA_BACK, show);
    showBox(card, chapter.id);
}

void CopyBox::showBox(Cell& card, int id) {
    // Looked up again each time, so that the card shows the present stars and claim. Where the
    // chapter can't be found, the card stays as it was.
    const CopyChapter* chapter = dungeon.findChapter(id);
    if (!chapter) return;
    const bool isWaiting = Dungeon::isWaiting(*chapter);
    const Value needed = TableMetaHelper::getRow(DIC_COPY_SECTION, id)["maxStart"];
    const bool isFull = chapter->stars >= needed.integer();
    card.setText("labelStars", std::to_string(chapter->stars) + "/" + needed.text());
    card.setVisible("full", isFull);
    card.setVisible("btnGet", isWaiting);
    card.setVisible("btnGo", !isWaiting && !chapter->isClaimed);
    card.setVisible("hasGet", chapter->isClaimed);
}

// --- Pages

void CopyBox::turn(int pages) {
    const Vec2 at = cards->getContent().getPosition();
    // The content moves against the direction of the arrow: a page to the right takes 5 * 169 =
    // 845 off its x.
    cards->moveContent({at.x - static_cast<float>(pages * PAGE) * CARD, at.y}, 0.5);
}

// The arrows lead to what is out of sight, and glow where a box waits there.
void CopyBox::showPages() {
    const float left = -cards->getContent().getPosition().x, right = left + cards->getSize().width,
                end = cards->getContent().getSize().width;
    // A card counts as in sight when at least about half of it shows. With left at 338 and a list
    // 845 wide, first is 422.5 / 169, cut to 2, and last is 1098.5 / 169, cut to 6.
    const auto first = static_cast<int>((left + CARD / 2) / CARD),
               last = static_cast<int>((right - CARD / 2) / CARD);
    auto waits = [&](auto isThere) {
        return std::ranges::any_of(dungeon.chapters, [&](const CopyChapter& chapter) {
            // The number of smaller ids is the place of the chapter's card in the sorted row,
            // whatever order dungeon.chapters has.
            const auto before = std::ranges::count_if(
                dungeon.chapters, [&](const CopyChapter& other) { return other.id < chapter.id; });
            return isThere(before) && Dungeon::isWaiting(chapter);
        });
    };
    // One unit of slack, so that a rounding error at either end doesn't bring up an arrow.
    setVisible("arrowsLeft", left > 1);
    setVisible("arrowsRight", right < end - 1);
    leftEff->setVisible(waits([&](auto place) { return place < first; }));
    rightEff->setVisible(waits([&](auto place) { return place > last; }));
}
