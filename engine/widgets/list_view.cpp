#include "engine/widgets/list_view.h"

#include "engine/base/error.h"

#include <algorithm>
#include <string_view>
#include <unordered_map>
#include <utility>

// A thumb rolls this far while it taps, about two millimetres on a phone.
static constexpr float SLIP = 25;

// Items are made when they are this near to the visible part, so that none is missing while the list flies
// by.
static constexpr float AHEAD = 80;

// So many items stay once they are made. Of more than that those go that lie further away than so many
// lengths of the list.
static constexpr size_t MOST_KEPT = 100;
static constexpr float FAR = 2;

// How long a list takes to close up.
static constexpr double CLOSING = 0.25;

// Holds the items that fade away; nobody can tap them any more.
class ListView::Leaving : public Node {
protected:
    bool hides(Vec2) const override { return true; }
};

ListView::ListView(Direction direction) : ScrollView(direction), leaving(add<Leaving>()) {
    setTapDistance(SLIP);
}

void ListView::setSize(Size to) {
    ScrollView::setSize(to);
    arrange();
}

void ListView::setSpacing(float newBetween, float newEnds) {
    between = newBetween;
    ends = newEnds;
    arrange();
}

void ListView::setLanes(int count) {
    lanes = std::max(count, 1);
    arrange();
}

void ListView::insertItem(int at, std::shared_ptr<Node> item) {
    Size size = item->getSize();
    getContent().addChild(item);
    made++;
    items.insert(items.begin() + std::clamp(at, 0, getItemCount()), {{0, 0, size.width, size.height}, item});
    arrange();
}

void ListView::setItems(int count, Maker newMaker, std::vector<std::string> keys) {
    const auto asked = maker = std::make_shared<Maker>(std::move(newMaker));
    const auto before = std::exchange(items, {});
    const Vec2 contentBefore = getContent().getPosition();
    made = 0;
    const bool closesUp = isRunning() && !keys.empty();
    for (const Item& item : before)
        if (item.node && closesUp)
            leaving->addChild(item.node->detach());
        else if (item.node)
            item.node->remove();

    keys.resize(static_cast<size_t>(count));
    items.reserve(keys.size());
    for (int i = 0; i < count; i++)
        items.push_back({{}, nullptr, i, std::move(keys[static_cast<size_t>(i)])});
    if (count > 0) guarded("making an item of " + getName(), [&] { make(items[0]); });
    if (maker != asked) return;
    const Size first = count > 0 && items[0].node ? items[0].node->getSize() : Size();
    // Cells of a kind that was here before are taken to be as large as those were.
    auto sizeOf = [](const Item& item) { return Size{item.place.width, item.place.height}; };
    const bool isKnown = std::ranges::find(before, first, sizeOf) != before.end();
    for (size_t i = 0; i < items.size(); i++) {
        const Size size = isKnown && i < before.size() ? sizeOf(before[i]) : first;
        items[i].place = {0, 0, size.width, size.height};
    }
    arrange();
    if (closesUp) closeUp(before, contentBefore);
}

// The items of before go, or lead those with their keys to where these stand now.
void ListView::closeUp(const std::vector<Item>& before, Vec2 contentBefore) {
    const Vec2 scrolled = contentBefore - getContent().getPosition();
    std::unordered_map<std::string_view, Item*> known;
    for (Item& item : items) {
        known.try_emplace(item.key, &item);
        item.isMoving = true;
    }
    for (const Item& old : before) {
        const auto found = known.find(old.key);
        Item* now = found == known.end() ? nullptr : found->second;
        if (now) {
            now->from = Vec2{old.place.x - now->place.x, old.place.y - now->place.y} + old.from * remaining +
                        scrolled;
            now->isMoving = now->from.length() > 1;
        }
        if (!old.node) continue;
        if (now && now->node) {
            old.node->remove();
        } else {
            old.node->setPosition(old.node->getPosition() + contentBefore);
            old.node->run(sequence(fadeOut(CLOSING), removeSelf()));
        }
    }
    auto comeNearer = [this](float left) {
        remaining = left;
        for (Item& item : items) putInPlace(item);
    };
    comeNearer(1);
    closing.stop();
    closing = run(eased(ease::sineInOut(),
                        tween(CLOSING, {}, [=](Node&, float progress) { comeNearer(1 - progress); })));
}

Size ListView::getLaneSize() const {
    const Size size = getSize();
    auto lane = [this](float all) { return (all - between * (lanes - 1)) / lanes; };
    return getDirection() == Direction::Horizontal ? Size{0, lane(size.height)} : Size{lane(size.width), 0};
}

Node* ListView::getItem(int at) {
    if (at < 0 || at >= getItemCount()) return nullptr;
    if (!items[at].node) make(items[at]);
    return items[at].node.get();
}

void ListView::showItem(int at, double seconds) {
    const Rect place = placeOf(at);
    showInMiddle({place.x + place.width / 2, place.y + place.height / 2}, seconds);
}

TouchWatcher::Row ListView::rowOf(const Node& inside) const {
    const Node* row = &inside;
    while (row && row->getParent() != &getContent()) row = row->getParent();
    const auto item = std::ranges::find_if(items, [=](auto& one) { return row && one.node.get() == row; });
    if (item == items.end()) return {};
    return {item->key.empty() ? std::to_string(item->number) : item->key, item->isMoving && remaining > 0};
}

void ListView::putInPlace(Item& item) {
    if (!item.node) return;
    const Rect& at = item.place;
    const Vec2 anchor = item.node->getAnchor();
    item.node->setPosition(Vec2{at.x + anchor.x * at.width, at.y + anchor.y * at.height} +
                           item.from * remaining);
}

void ListView::make(Item& item) {
    // The maker may fill the list anew.
    auto asked = maker;
    int number = item.number;
    auto node = (*asked)(number);
    auto still = std::find_if(items.begin(), items.end(), [=](auto& one) { return one.number == number; });
    if (!node) throw Error("item " + std::to_string(number) + " of the list " + getName() + " is nothing");
    if (asked != maker || still == items.end()) return;
    still->node = node;
    made++;
    getContent().addChild(node);
    putInPlace(*still);
}

// Puts every item into its place: rows from the top, or columns from the left. One that is seen stays where
// it is on the screen, whatever has grown before it.
void ListView::arrange(const Item* seen) {
    bool down = getDirection() != Direction::Horizontal;
    const float start = !seen  ? 0
                        : down ? getContent().getSize().height - seen->place.y - seen->place.height
                               : seen->place.x;
    for (Item& item : items)
        if (item.node) {
            item.place.width = item.node->getSize().width;
            item.place.height = item.node->getSize().height;
        }
    float along = ends, longest = 0;
    for (size_t i = 0; i < items.size(); i += lanes) {
        size_t end = std::min(items.size(), i + lanes);
        float across = 0, thickest = 0;
        for (size_t k = i; k < end; k++) {
            Rect& at = items[k].place;
            (down ? at.x : at.y) = across;
            (down ? at.y : at.x) = along;
            across += (down ? at.width : at.height) + between;
            thickest = std::max(thickest, down ? at.height : at.width);
        }
        longest = std::max(longest, across - between);
        along += thickest + (end < items.size() ? between : 0);
    }
    along += ends;
    Size all = down ? Size{longest, along} : Size{along, longest};
    if (seen) shift(down ? Vec2{0, seen->place.y - start} : Vec2{start - seen->place.x, 0});
    // The first item stands at the top; until here its distance from there was counted.
    float top = std::max(all.height, getSize().height);
    for (Item& item : items) {
        item.place.y = top - item.place.y - item.place.height;
        putInPlace(item);
    }
    setContentSize(all);
    onScroll();
}

static bool touches(const Rect& place, const Rect& seen, Size around) {
    return place.x < seen.x + seen.width + around.width && place.x + place.width > seen.x - around.width &&
           place.y < seen.y + seen.height + around.height && place.y + place.height > seen.y - around.height;
}

// Only what the maker can make anew.
void ListView::dropFar(const Rect& seen) {
    if (made <= MOST_KEPT) return;
    const Size around{FAR * seen.width, FAR * seen.height};
    std::vector<std::shared_ptr<Node>> far;
    for (Item& item : items)
        if (item.node && item.number >= 0 && !touches(item.place, seen, around))
            far.push_back(std::exchange(item.node, nullptr));
    made -= far.size();
    for (auto& node : far) node->remove();
}

static bool fits(const Node& node, const Rect& place) {
    return node.getSize() == Size{place.width, place.height};
}

bool ListView::isOutdated() const {
    return std::ranges::any_of(items, [](auto& item) { return item.node && !fits(*item.node, item.place); });
}

void ListView::onScroll() {
    if (getContent().getChildren().size() != made) {
        std::erase_if(items,
                      [this](Item& item) { return item.node && item.node->getParent() != &getContent(); });
        made = getContent().getChildren().size();
        return arrange();
    }
    Rect seen = visiblePart();
    for (size_t i = 0; i < items.size(); i++)
        if (!items[i].node && touches(items[i].place, seen, {AHEAD, AHEAD}))
            guarded("making an item of " + getName(), [&] { make(items[i]); });
    dropFar(seen);
    if (!isOutdated()) return;
    const auto first = std::ranges::find_if(items, [&](auto& item) { return touches(item.place, seen, {}); });
    arrange(first == items.end() ? nullptr : &*first);
}
