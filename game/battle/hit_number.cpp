/*
 * Builds the picture of a hit's number and then moves it. popNum and healingNum put sign and
 * digits into a node whose size is that of its main line; the lines of the elements hang below
 * that size. doDamageEffect uses the size to place the number in the field, and the children's
 * boxes to keep the numbers of one blow apart. For that it records each number in the caller's
 * group, so the numbers of a blow have to pass through it one after the other with the same group.
 */
#include "game/battle/hit_number.h"

#include "engine/base/random.h"
#include "engine/scene/sprite.h"
#include "engine/widgets/digits.h"

#include <algorithm>
#include <cmath>

struct NumberLook {
    const char *strip, *sign;
    float gap;
};
static constexpr NumberLook REDUCE{"res/ui/common/number/common-shuzi-4.png",
                                   "#fight/zhandou-tu-jianhao1.png", -10},
    ADD{"res/ui/common/number/common-shuzi-5.png", "#fight/zhandou-tu-jiahao.png", -10},
    CRIT{"res/ui/common/number/common-shuzi-6.png", "#fight/zhandou-tu-jianhao2.png", -10},
    ELEMENT{"res/ui/common/number/zhandou-shuzi-huangse2.png", "#fight/zhandou-tu-jianhao3.png", -10};
// Picked by the index in fiveValue, so the order here has to be that of the report.
static constexpr const char* ELEMENTS[] = {"#fight/zhandou-tu-jin.png", "#fight/zhandou-tu-mu.png",
                                           "#fight/zhandou-tu-shui.png", "#fight/zhandou-tu-huo.png",
                                           "#fight/zhandou-tu-tu.png"};

// Sign and digits side by side, from that point on; gives how far they reach.
static float write(Node& to, const NumberLook& look, double value, Vec2 from, float height = 0) {
    auto* sign = to.add<Sprite>(look.sign);
    auto* digits = to.add<Digits>(look.strip);
    // Plus or minus comes from the sign's picture alone: -37.6 is written as 38.
    digits->setNumber(numberToString(std::round(std::abs(value))), look.gap);
    // Only the digits are fitted to a given height. The sign keeps its own size, and a height of 0
    // leaves both as they are.
    const float scale = height > 0 ? height / digits->getSize().height : 1;
    sign->setAnchor(0, 0.5f);
    sign->setPosition(from);
    digits->setAnchor(0, 0.5f);
    digits->setScale(scale);
    digits->setPosition(from + Vec2{sign->getSize().width, 0});
    return from.x + sign->getSize().width + digits->getSize().width * scale;
}

static std::shared_ptr<Node> numberNode() {
    auto number = std::make_shared<Node>();
    // Place and scale go out from the middle, which the half sizes in doDamageEffect count on.
    number->setAnchor(0.5f, 0.5f);
    return number;
}

static std::shared_ptr<Node> plainNum(const NumberLook& look, double value) {
    constexpr float HEIGHT = 48;
    auto number = numberNode();
    number->setSize({write(*number, look, value, {0, HEIGHT / 2}), HEIGHT});
    return number;
}

static std::shared_ptr<Node> pictureNum(const char* picture) {
    auto number = std::make_shared<Sprite>(picture);
    number->setAnchor(0.5f, 0.5f);
    return number;
}

std::shared_ptr<Node> healingNum(double amount) {
    return plainNum(ADD, amount);
}

std::shared_ptr<Node> popNum(const Hit& hit, bool heals) {
    std::shared_ptr<Node> number;
    switch (hit.effectType) {
    case Hit::Kind::Common:
        number = plainNum(heals && hit.effectValue >= 0 ? ADD : REDUCE, hit.effectValue);
        break;
    case Hit::Kind::Dodge:
        number = pictureNum("#fight/zhandou-tu-weimingzhong.png");
        break;
    case Hit::Kind::Crit: {
        number = numberNode();
        auto* word = number->add<Sprite>("#fight/zhandou-tu-baojidi.png");
        word->setAnchor(0, 0);
        const Size size = word->getSize();
        number->setSize({write(*number, CRIT, hit.effectValue, {size.width, size.height / 2}), size.height});
        break;
    }
    default:
        // The caller has to check for this before it places the number.
        return nullptr;
    }
    // What each element adds, each in a line of its own.
    constexpr float LINE = 34, DIGITS = 34;
    for (size_t i = 0; i < hit.fiveValue.size() && i < std::size(ELEMENTS); i++) {
        if (hit.fiveValue[i] == 0) continue;
        // The second element stands at -34 * 1.5 = -51. One that adds nothing leaves its line
        // empty, so the others keep their height.
        const float y = -LINE * (static_cast<float>(i) + 0.5f);
        auto* element = number->add<Sprite>(ELEMENTS[i]);
        element->setAnchor(0, 0.5f);
        element->setPosition(0, y);
        write(*number, ELEMENT, hit.fiveValue[i], {element->getSize().width + 2, y}, DIGITS);
    }
    return number;
}

// What it covers where it is, with the lines below it.
static std::vector<Rect> coveredBy(const Node& number) {
    std::vector<Rect> covered = {number.boundingBox()};
    const Transform place = number.toParent();
    for (const auto& part : number.getChildren()) {
        // A child's box is in the number's own space. Its corners go through the number's
        // transform, so place and scale must be set before this is called.
        const Rect box = part->boundingBox();
        const Vec2 from = place({box.x, box.y}), to = place({box.x + box.width, box.y + box.height});
        covered.push_back({from.x, from.y, to.x - from.x, to.y - from.y});
    }
    return covered;
}

// Whether one covers the other, both as they stand and as they fade.
static bool cover(const MovingNumber& a, const MovingNumber& b) {
    auto meet = [&](Vec2 way) {
        return std::ranges::any_of(a.parts, [&](const Rect& one) {
            return std::ranges::any_of(b.parts, [&](const Rect& other) {
                const float x = other.x + way.x, y = other.y + way.y;
                return one.x < x + other.width && x < one.x + one.width && one.y < y + other.height &&
                       y < one.y + one.height;
            });
        });
    };
    // Only the difference of the two ways counts: with a standing at {30, 64} and b at {0, 64},
    // b's boxes are moved by -30 sideways.
    return meet(b.standing - a.standing) || meet(b.fading - a.fading);
}

// How far up or down it has to begin to cover no other number of its blow. Without room for that it stays.
static float wayAside(const MovingNumber& number, float up, float down,
                      const std::vector<MovingNumber>& others) {
    constexpr float STEP = 8;
    auto isFree = [&](float way) {
        return std::ranges::none_of(others, [&](const MovingNumber& other) {
            return cover({number.parts, number.standing + Vec2{0, way}, number.fading + Vec2{0, way}}, other);
        });
    };
    // Tries 0, 8 up, 8 down, 16 up and so on, so the nearest free place wins. A negative `down`
    // rules that direction out.
    for (float way = 0; way <= std::max(up, down); way += STEP) {
        if (way <= up && isFree(way)) return way;
        if (way <= down && isFree(-way)) return -way;
    }
    return 0;
}

void doDamageEffect(Node& number, Vec2 from, const Rect& field, bool isCrit,
                    std::vector<MovingNumber>* group) {
    constexpr float RISE = 64, SWING = 30;
    // In a group a crit grows to 0.65 * 1.3 = 0.845, any other number to 0.975.
    const float size = group ? 0.65f : 1, largest = size * (isCrit ? 1.3f : 1.5f);
    const Size half{number.getSize().width * largest / 2, number.getSize().height * largest / 2};
    const float left = field.x + half.width, right = field.x + field.width - half.width - SWING;
    // In a field too narrow for the number, right falls below left. clamp needs its bounds in
    // order, so the number then stands at left.
    from.x = std::clamp(from.x, left, std::max(left, right));
    const float highest = field.y + field.height - half.height - RISE;
    from.y = std::min(from.y, highest);
    const float swing = randomWhole(0, 1) == 1 ? SWING : 0;
    const Vec2 standing{swing, RISE},
        fading = isCrit ? Vec2{0, static_cast<float>(randomWhole(80, 130))} : Vec2{-swing, RISE};
    number.setPosition(from);
    // Measured at the largest scale, so that the room found is enough when the number has grown.
    // The scale it starts with is set after that.
    number.setScale(largest);
    if (group) {
        from.y += wayAside({coveredBy(number), standing, fading}, highest - from.y,
                           from.y - field.y - half.height, *group);
        number.setPosition(from);
        // Measured again at the final place, for the next number of this blow to avoid.
        group->push_back({coveredBy(number), standing, fading});
    }
    number.setScale(isCrit ? 0.2f : size);
    Action in = together(scaleTo(0.2, largest), moveTo(0.2, from + standing));
    // The targets are absolute, so `from` must be final by now. A crit climbs on while it fades;
    // another number with a swing drifts from 30 right of its start to 30 left of it.
    Action out = isCrit ? together(moveTo(0.2, from + fading), fadeOut(0.4), scaleTo(0.2, size))
                        : together(moveTo(0.5, from + fading), fadeOut(0.5), scaleTo(0.5, size));
    number.run(sequence(std::move(in), delay(0.3), std::move(out), removeSelf()));
}
