#pragma once

#include "engine/widgets/scroll_view.h"

// Items one below the other, or one beside the other in a list that scrolls sideways; with several lanes they
// fill row after row. An item that grows or shrinks moves those behind it. A long list names its items first
// and makes each when it comes into view:
//   list->setItems(friends.size(), {640, 96}, [&](int i) { return std::make_shared<FriendCell>(friends[i]);
//   });
class ListView : public ScrollView {
public:
    using Maker = std::function<std::shared_ptr<Node>(int)>;
    explicit ListView(Direction direction = Direction::Vertical);
    void setSize(Size to) override;

    // The space between items, and at both ends of the list.
    void setSpacing(float between, float ends = 0);
    // How many items stand side by side.
    void setLanes(int count);

    void addItem(std::shared_ptr<Node> item) { insertItem(getItemCount(), std::move(item)); }
    void insertItem(int at, std::shared_ptr<Node> item);
    // Items that remove themselves leave the list just so.
    void removeItem(int at);
    // Replaces all items by new ones of one size and goes to the start. Each is made once, when it comes into
    // view; the maker lives as long as these items.
    void setItems(int count, Size each, Maker maker);
    // What those items show has changed: makes them anew, as many as there are now, and stays where it is.
    void refreshItems(int count);
    void clear() { setItems(0, {}, {}); }

    int getItemCount() const { return static_cast<int>(items.size()); }
    // The item at that place, made now if it hasn't been yet; nothing outside the list.
    Node* getItem(int at);
    // Where that item stands in the content, made or not.
    Rect placeOf(int at) const { return items.at(at).place; }

protected:
    void onScroll() override;
    bool isOutdated() const override;

private:
    struct Item {
        Rect place;
        std::shared_ptr<Node> node;
        // The node's own size when it was put there.
        Size size{};
        // Its number for the maker, which stays when others come and go.
        int number = -1;
    };
    void arrange();
    void make(Item& item);

    std::vector<Item> items;
    std::shared_ptr<Maker> maker;
    Size each;
    float between = 0, ends = 0;
    int lanes = 1;
    size_t made = 0;
};
