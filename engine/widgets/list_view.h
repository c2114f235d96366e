#pragma once

#include "engine/base/value.h"
#include "engine/widgets/scroll_view.h"

#include <string>
#include <vector>

// Items one below the other, or one beside the other in a list that scrolls sideways; with several lanes they
// fill row after row. An item that grows or shrinks moves those behind it. Views fill their lists with
// LayoutOwner::fillList, from records and the layout of a cell.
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
    // Items leave the list by removing themselves.
    void insertItem(int at, std::shared_ptr<Node> item);
    // Replaces all items and stays where the player is. Each is made when it comes into view; until then it
    // counts as large as the one that was there before, or as the first, and what is in sight keeps its place
    // then. In a long list those go again that the player has left far behind, and are made anew when he
    // comes back. The maker lives as long as these items. By its key, if each has one, the list knows an item
    // again: one that is gone fades away, the others glide to where they stand now.
    void setItems(int count, Maker maker, std::vector<std::string> keys = {});
    void clear() { setItems(0, {}); }

    // The layout of its cells, as its own layout says it: a description, or a file's name.
    void setCell(Value layout) { cell = std::move(layout); }
    const Value& getCell() const { return cell; }
    // How much room an item has across the list; along it there is no limit, which is 0.
    Size getLaneSize() const;

    int getItemCount() const { return static_cast<int>(items.size()); }
    // The item at that place, made now if it hasn't been yet; nothing outside the list.
    Node* getItem(int at);
    // Where that item stands in the content, made or not.
    Rect placeOf(int at) const { return items.at(at).place; }
    // Brings an item into the middle of the list, as far as that reaches.
    void showItem(int at, double seconds = 0);

    Row rowOf(const Node& inside) const override;

protected:
    void onScroll() override;
    bool isOutdated() const override;

private:
    struct Item {
        Rect place;
        std::shared_ptr<Node> node;
        // Its number for the maker, which stays when others come and go.
        int number = -1;
        std::string key{};
        // Where it comes from, as seen from its place, and whether the list closes up around it as it does.
        Vec2 from{};
        bool isMoving = false;
    };
    class Leaving;
    void putInPlace(Item& item);
    void closeUp(const std::vector<Item>& before, Vec2 contentBefore);
    void arrange(const Item* seen = nullptr);
    void make(Item& item);
    void dropFar(const Rect& seen);

    std::vector<Item> items;
    std::shared_ptr<Maker> maker;
    Value cell;
    float between = 0, ends = 0;
    int lanes = 1;
    size_t made = 0;
    // What fades away, and how much of their way the others still have to go: from 1 to 0.
    Node* leaving;
    ActionHandle closing;
    float remaining = 0;
};
