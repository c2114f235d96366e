/*
 * Floats numbers above all views: a line for each property that has risen, and a strength that
 * counts from its old value to the new one. The nodes go to the top of the views manager and
 * remove themselves when their actions end. Running, kept in the session, remembers them weakly;
 * through it hideGains finds what is still on its way, and showCombatChange finds a change that it
 * has to take in.
 */
#include "game/partners/details/gains.h"

#include "engine/engine.h"
#include "engine/scene/sprite.h"
#include "game/data/table_meta_helper.h"
#include "game/session/session.h"
#include "game/stage/digit_pictures.h"
#include "game/stage/views_manager.h"

#include <algorithm>
#include <cmath>

static constexpr const char *GREEN = "res/ui/common/number/common-shuzi-5.png",
                            *RED = "res/ui/common/number/common-shuzi-4.png",
                            *STRENGTH = "res/ui/common/number/huoban_shuzi_zhandouli.png",
                            *PLUS = "res/ui/common/number/zhandou-tu-jiahao.png",
                            *MINUS = "res/ui/common/number/zhandou-tu-jianhao1.png";
static constexpr float DIGIT_GAP = -6, GAP = 8;
// So high that lines don't run into each other on their way.
static constexpr float LINE_HEIGHT = 40;
static constexpr std::string_view NOT_SHOWN[] = {"stunt", "power", "minCombos", "maxCombos"};

// What is on its way.
namespace {
struct Running {
    // Weak, because the nodes end by themselves; an empty pointer means that one has finished.
    Weak<Node> change;
    std::vector<Weak<Node>> lines;
};
} // namespace

// --- Properties

static std::shared_ptr<Node> gainLine(const Value& property, double gain) {
    auto line = std::make_shared<Node>();
    float x = 0;
    auto put = [&](std::shared_ptr<Node> part) {
        // Brings every part to the same height: a picture of 60 by 80 is scaled by 0.5 and takes
        // 30 units, plus the gap.
        const float scale = LINE_HEIGHT / part->getSize().height;
        part->setAnchor(0, 0);
        part->setScale(scale);
        part->setPosition(x, 0);
        x += part->getSize().width * scale + GAP;
        line->addChild(std::move(part));
    };
    put(std::make_shared<Sprite>("#common/property/" + property["imgText"].text()));
    put(getFloatNum(GREEN, "." + numberToString(gain), DIGIT_GAP, PLUS));
    // The last part has left a gap behind it that doesn't belong to the line.
    line->setSize({x - GAP, LINE_HEIGHT});
    line->setAnchor(0.5f, 0.5f);
    return line;
}

void floatGains(const Value& changes) {
    const Size screen = engine().stage.getSize();
    constexpr float ASIDE = 250;
    const Vec2 middle{screen.width / 2 - ASIDE, screen.height / 2};
    auto& lines = session().get<Running>().lines;
    // Forgets the lines that have finished, so that the list doesn't grow with every call.
    std::erase_if(lines, [](const Weak<Node>& line) { return !line; });
    for (int i = 0; const Value::Entry& change : changes.fields()) {
        const double gain = change.value.number();
        // What is passed over doesn't count in i, so it leaves no pause between the lines.
        if (gain <= 0 || std::ranges::find(NOT_SHOWN, change.name()) != std::end(NOT_SHOWN)) continue;
        const Value property = TableMetaHelper::getProperty(change.name(), "varName");
        if (property["displayName"].isNothing()) continue;
        auto line = gainLine(property, gain);
        line->setPosition(middle - Vec2{0, 100});
        line->setOpacity(0);
        // Each further line stops 4 units lower: the third, with i = 2, at 92 above the middle.
        const Vec2 risen = middle + Vec2{0, 100 - 4 * static_cast<float>(i)};
        // The first line covers 200 units in half a second, thus 40 in the 0.1 seconds before the
        // next one starts, which is just LINE_HEIGHT.
        line->run(sequence(delay(0.1 * i++), together(moveTo(0.5, risen), fadeIn(0.5)),
                           eased(ease::out(0.25f), together(moveBy(0.1, {0, 20}), fadeOut(0.1))),
                           removeSelf()));
        lines.push_back(line.get());
        viewsManager().addToTop(std::move(line));
    }
}

// --- Strength

namespace {

// Stays hidden for half a second, then shows the old number, the middle and the new number in
// quick steps, and removes itself 1.5 seconds later. From 100 to 151 the player sees 100, 126 and
// 151.
class CombatChange : public Node {
public:
    CombatChange(int before, int after, float height)
        : before(before), after(after), hasRoomAbove(height < OVER_WINDOW) {
        auto* plate = add<Sprite>("#common/huoban_zitu_zhandouli.png");
        const Size size = plate->getSize(), screen = engine().stage.getSize();
        plate->setPosition(-size.width / 2, 0);
        number = add<NumberUitl>(STRENGTH);
        number->setNum(before, DIGIT_GAP);
        // All of it ends in the middle of the screen.
        const Node& last = *number->getChildren().back();
        // Taken from the last digit of the old number, so setNum has to come first.
        end = last.getPosition().x + last.getSize().width;
        constexpr float DESIGN_HEIGHT = 720;
        // Half of what the screen has beyond 720 is added: on a screen 800 high, a height of 150
        // becomes 190.
        setPosition(screen.width / 2 - end, height + (screen.height - DESIGN_HEIGHT) / 2);
        setVisible(false);
        run(sequence(delay(0.5), show(), delay(0.05), call([this] { number->setNum(middle(), DIGIT_GAP); }),
                     delay(0.05), call([this] { showGain(); }), delay(1.5), removeSelf()));
    }

    const int before;
    int after;

private:
    const bool hasRoomAbove;
    // Of the number.
    float end = 0;

    // Half of the way, rounded up.
    int middle() const { return static_cast<int>(std::ceil((before + static_cast<double>(after)) / 2)); }
    void showGain() {
        number->setNum(after, DIGIT_GAP);
        // No difference at all counts as a gain of 0.
        const bool isGain = after >= before;
        Node* gain =
            addChild(getFloatNum(isGain ? GREEN : RED, "." + std::to_string(std::abs(after - before)),
                                 DIGIT_GAP, isGain ? PLUS : MINUS));
        gain->setOpacity(0);
        // Low on the screen the difference rises above the number; at OVER_WINDOW or higher it
        // fades in beside it, without moving.
        if (hasRoomAbove) {
            gain->setPosition(-gain->getSize().width, 0);
            gain->run(together(moveBy(1, {0, 52}), fadeIn(0.5)));
        } else {
            gain->setPosition(end + GAP, -gain->getSize().height / 2);
            gain->run(fadeIn(0.5));
        }
    }

    NumberUitl* number;
};

} // namespace

void showCombatChange(int combat, int change, float height) {
    auto& running = session().get<Running>().change;
    int before = combat - change;
    if (running) {
        // A change still on its way passes on its starting value: if 100 to 120 is running and 150
        // comes with a change of 30, the new one counts from 100 to 150 and shows 50. The cast
        // holds because only this function sets change, always to a CombatChange.
        before = static_cast<CombatChange&>(*running).before;
        running->remove();
    }
    auto shown = std::make_shared<CombatChange>(before, combat, height);
    running = shown.get();
    viewsManager().addToTop(std::move(shown));
}

void hideGains() {
    auto& running = session().get<Running>();
    if (running.change) running.change->remove();
    // The list is emptied first; lines that have ended meanwhile are skipped.
    for (auto& line : std::exchange(running.lines, {}))
        if (line) line->remove();
}
