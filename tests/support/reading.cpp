#include "tests/support/reading.h"

#include "engine/base/json.h"
#include "engine/engine.h"
#include "engine/scene/label.h"
#include "engine/scene/progress_sprite.h"
#include "engine/scene/rich_text.h"
#include "engine/widgets/bar.h"
#include "engine/widgets/button.h"
#include "engine/widgets/check_box.h"
#include "engine/widgets/digits.h"
#include "engine/widgets/input.h"
#include "engine/widgets/list_view.h"
#include "game/common/head_item.h"
#include "game/items/prop_item.h"
#include "game/stage/digit_pictures.h"

#include <algorithm>
#include <cmath>
#include <filesystem>
#include <map>
#include <set>

namespace {

// Lines that belong together, and where the first of them begins on the screen.
struct Block {
    std::vector<std::string> lines;
    Vec2 at;
};
using Blocks = std::vector<Block>;

// Blocks that begin less than this apart in height are read from left to right.
constexpr float LINE = 16;
// What is shorter stands on one line.
constexpr size_t WIDTH = 110;
constexpr std::string_view STAR = "★", RED_POINT = "●", GAP = "  ";

// The names of all frames that sheets may hold.
std::set<std::string> frameNames() {
    std::set<std::string> names;
    for (const char* folder : {"plist", "ui"})
        for (auto& file : std::filesystem::directory_iterator(BUILD_FOLDER "art/res/" + std::string(folder)))
            if (file.path().extension() == ".json")
                for (const Value::Entry& frame :
                     readJson(Files().require(file.path().string()), file.path().string())["frames"].fields())
                    names.insert(frame.key.text());
    return names;
}

// The frame of a loaded sheet that shows this, or holds it as one of its glyphs; empty for a file.
std::string frameAround(const Frame& shown) {
    static const std::set<std::string> names = frameNames();
    for (const std::string& name : names) {
        const Frame known = engine().pictures.find("#" + name);
        const Rect &all = known.rect, &part = shown.rect;
        if (known.texture && known.texture == shown.texture && all.y == part.y && all.x <= part.x &&
            part.x + part.width <= all.x + all.width)
            return name;
    }
    return {};
}

// "star" for what shows "#common/star.png".
std::string nameOf(const Frame& frame) {
    return std::filesystem::path(frameAround(frame)).stem();
}

// The number that pictures of digits write.
std::string digitsOf(const FontNum& number) {
    std::string digits;
    for (const Sprite* glyph : number.glyphs) {
        const Frame& shown = glyph->getFrame();
        const std::string strip = frameAround(shown);
        const float start = strip.empty() ? 0 : engine().pictures.find("#" + strip).rect.x;
        digits += std::to_string(std::lround((shown.rect.x - start) / shown.rect.width));
    }
    return digits;
}

bool isGray(const Node& node) {
    auto* drawn = dynamic_cast<const Drawable*>(&node);
    return drawn && drawn->getEffect() && drawn->getEffect()->program == "gray";
}

// Five stars are "★★★★★", and the many clouds over a map "<cloud x9>".
void countPictures(Blocks& blocks) {
    std::map<std::string, int> counts;
    auto isPicture = [](const Block& block) {
        const std::string& line = block.lines[0];
        return line == STAR || (line[0] == '<' && line.find('>') == line.size() - 1);
    };
    for (const Block& block : blocks)
        if (isPicture(block)) counts[block.lines[0]]++;
    std::erase_if(blocks, [&](Block& block) {
        if (!isPicture(block)) return false;
        std::string& picture = block.lines[0];
        const int count = std::exchange(counts[picture], 0);
        if (picture == STAR)
            for (int i = 1; i < count; i++) picture += STAR;
        else if (count > 1)
            picture.insert(picture.size() - 1, " x" + std::to_string(count));
        return count == 0;
    });
}

// Puts blocks into the order of reading and gives all their lines.
std::vector<std::string> inOrder(Blocks& blocks) {
    std::ranges::stable_sort(blocks, std::greater(), [](const Block& block) { return block.at.y; });
    countPictures(blocks);
    std::vector<std::string> lines;
    for (auto begin = blocks.begin(); begin != blocks.end();) {
        auto end = std::find_if(begin, blocks.end(),
                                [&](const Block& block) { return begin->at.y - block.at.y >= LINE; });
        std::stable_sort(begin, end, [](auto& a, auto& b) { return a.at.x < b.at.x; });
        // Short ones share a line.
        bool isOpen = false;
        for (; begin != end; begin++) {
            const bool isSingle = begin->lines.size() == 1;
            if (isOpen && isSingle && lines.back().size() + begin->lines[0].size() < WIDTH)
                lines.back().append(GAP).append(begin->lines[0]);
            else
                lines.insert(lines.end(), begin->lines.begin(), begin->lines.end());
            isOpen = isSingle;
        }
    }
    return lines;
}

std::string joined(const std::vector<std::string>& lines, std::string_view between) {
    std::string text;
    for (const std::string& line : lines) text.append(text.empty() ? "" : between).append(line);
    return text;
}

// What a node says by itself.
std::string wordsOf(const Node& node) {
    if (auto* text = dynamic_cast<const Text*>(&node)) return text->getText();
    if (auto* label = dynamic_cast<const Label*>(&node)) return label->getText();
    if (auto* rich = dynamic_cast<const RichText*>(&node)) return rich->getText();
    if (auto* digits = dynamic_cast<const Digits*>(&node)) return digits->getNumber();
    if (auto* digits = dynamic_cast<const NumberUitl*>(&node)) return digits->number;
    if (auto* digits = dynamic_cast<const FontNum*>(&node)) return digitsOf(*digits);
    if (auto* input = dynamic_cast<const Input*>(&node)) return "_" + input->getText() + "_";
    if (auto* check = dynamic_cast<const CheckBox*>(&node)) return check->isChecked() ? "☑" : "☐";
    auto percent = [](float part) { return std::to_string(static_cast<int>(part)) + "%"; };
    if (auto* bar = dynamic_cast<const Bar*>(&node)) return percent(bar->getPercent());
    if (auto* disc = dynamic_cast<const ProgressSprite*>(&node)) return percent(disc->getPercent());
    return {};
}

// What a picture tells by itself. Those that the layout shows without a name are only there for the eye, and
// so are plates and rims.
std::string pictureOf(const Node& node) {
    auto* sprite = dynamic_cast<const Sprite*>(&node);
    if (!sprite || !sprite->getFrame().texture) return {};
    const bool isLaidOut = dynamic_cast<const Widget*>(&node);
    if (isLaidOut ? node.getName().empty() : typeid(node) == typeid(NineSlice)) return {};
    const std::string name = nameOf(sprite->getFrame());
    if (name == "zhujiemian_tu_tixing2") return std::string(RED_POINT);
    if (name.find("xingxing") != name.npos || name == "star") return std::string(STAR);
    if (name.starts_with("common_icon") || name.starts_with("common_pinzhi")) return {};
    if (!name.empty()) return "<" + name + ">";
    return isLaidOut ? "<" + node.getName() + ">" : "";
}

// A thing or a face, with what stands on it.
std::string cellOf(const BaseView& cell, const std::vector<std::string>& inside) {
    std::string name = cell.config["name"].text();
    if (name.empty()) name = std::filesystem::path(cell.config["icon"].text()).stem();
    for (const std::string& line : inside) name += " " + line;
    return "{" + name + "}";
}

// Tabs look the same here, whichever is chosen.
bool isTab(const Button& button) {
    return button.find<Button>("chosen");
}

void read(const Node& node, Blocks& blocks) {
    if (!node.isVisible() || node.getOpacity() < 1) return;
    const Size size = node.getSize();
    const Vec2 middle = node.toScreen()({size.width / 2, size.height / 2}),
               left = node.toScreen()({0, size.height / 2});
    Blocks below;
    // What pictures of digits write is one number.
    const bool isNumber = dynamic_cast<const FontNum*>(&node) || dynamic_cast<const NumberUitl*>(&node);
    for (auto& child : isNumber ? std::span<const std::shared_ptr<Node>>() : node.getChildren())
        // The chosen tab says the same again.
        if (child->getName() != "chosen" || !dynamic_cast<const Button*>(child.get())) read(*child, below);
    std::vector<std::string> inside = inOrder(below);

    auto say = [&](std::string text) {
        std::ranges::replace(text, '\n', ' ');
        if (text.empty() || !node.isPointVisible(middle)) return;
        if (isGray(node) && text[0] != '(') text = "(" + text + ")";
        blocks.push_back({{std::move(text)}, left});
    };
    if (dynamic_cast<const PropItem*>(&node) || dynamic_cast<const HeadItem*>(&node))
        return say(cellOf(dynamic_cast<const BaseView&>(node), inside));
    if (auto* button = dynamic_cast<const Button*>(&node)) {
        std::string text = joined(inside, " ");
        if (text.empty() || text == RED_POINT) text = node.getName() + text;
        return say(button->isTouchEnabled() || isTab(*button) ? "[" + text + "]" : text);
    }
    const Node* around = node.getParent() ? node.getParent()->getParent() : nullptr;
    if (dynamic_cast<const ListView*>(around)) return say(joined(inside, GAP));

    const std::string words = wordsOf(node);
    say(words.empty() && inside.empty() ? pictureOf(node) : words);
    if (inside.empty()) return;
    if (const std::string whole = joined(inside, GAP); whole.size() < WIDTH) inside = {whole};
    blocks.push_back({inside, below[0].at});
}

} // namespace

// The view or window on top, or the scene where there is none, and what lies on it: a prompt, a thing's card.
static std::vector<const Node*> onTop() {
    const Scene& scene = *engine().stage.getScene();
    const Size screen = engine().stage.getSize();
    std::vector<const Node*> views{&scene};
    for (auto& layer : scene.getChildren())
        for (auto& child : layer->getChildren()) {
            auto* view = dynamic_cast<const StackedNode*>(child.get());
            if (!view || !view->isVisible() || view->isCleanup) continue;
            const Size size = view->getSize();
            if (size.width * size.height * 4 > screen.width * screen.height) views.clear();
            // The scene itself holds all of them.
            if (views.empty() || views[0] != &scene) views.push_back(view);
        }
    return views;
}

const Node& topView() {
    return *onTop()[0];
}

std::vector<std::string> readScreen() {
    std::vector<std::string> lines;
    for (const Node* view : onTop()) {
        Blocks blocks;
        for (auto& child : view->getChildren()) read(*child, blocks);
        std::ranges::copy(inOrder(blocks), std::back_inserter(lines));
    }
    return lines;
}
