/*
 * Stages the close-up in two parts: the constructor builds every layer once, and play() moves them
 * along a fixed timeline. All places are written for a fighter of the left side in a 1080 by 720
 * box set on the middle of the screen; a negative horizontal scale on the whole node turns them
 * round for the right side. Sizes taken from the real screen are used just for what must cover it.
 * play() calls showName() on its way, which creates the name that play() later throws out.
 */
#include "game/battle/motion/fight_effect.h"

#include "engine/base/random.h"
#include "engine/motion/frame_animation.h"
#include "engine/scene/color_layer.h"
#include "engine/scene/sprite.h"
#include "game/battle/tuning.h"
#include "game/stage/digit_pictures.h"
#include "game/text/texts.h"

#include <algorithm>

static constexpr Size DESIGN{1080, 720};
static constexpr Vec2 CENTRE{DESIGN.width / 2, DESIGN.height / 2};
static constexpr Color BANDS[] = {{252, 179, 98}, {18, 196, 222}, {153, 98, 252}};

// The name as a skill's row gives it: file, number of characters, colour.
struct NameImage {
    std::string file = "jinengzi_taishanyading.png";
    int glyphs = 4, color = 2;
    explicit NameImage(const std::string& text) {
        const Value parts = splitText(text, '#');
        // With fewer than two parts the defaults stay together, so a file is not paired with a
        // foreign number of characters.
        if (parts.size() < 2) return;
        file = parts[0].text();
        // At most 6, because showName() cuts its text from the six characters "012345".
        glyphs = std::clamp(parts[1].integer(), 1, 6);
        // From 1 to 3, since colour minus one is the index into BANDS: "x.png#9#5" gives 6
        // characters and colour 3, the last band.
        color = std::clamp(parts[2].integer(2), 1, 3);
    }
};

FightEffect::FightEffect(const Fighter& fighter, const std::string& nameImage, Size screen)
    : isLeft(fighter.camp == Camp::Left), nameImage(nameImage) {
    setSize(DESIGN);
    setAnchor(0.5f, 0.5f);
    setPosition(screen.width / 2, screen.height / 2);
    setScale(isLeft ? 1 : -1, 1);

    band = add<ColorLayer>(BANDS[NameImage(nameImage).color - 1], screen);
    band->setAnchor(0.5f, 0.5f);
    band->setPosition(CENTRE);
    const Vec2 middle{screen.width / 2, screen.height / 2};
    for (const char* light : {"F_dazhaoguangxian", "F_dazhaoguangxian_0"}) {
        auto* lines = band->add<FrameAnimation>(std::string("commonFight/") + light);
        // Scaled by width alone, and not at all for a picture without width, which would divide by
        // zero.
        if (lines->getSize().width > 0) lines->setScale(screen.width / lines->getSize().width);
        lines->setPosition(middle);
        lines->play(light, light == std::string_view("F_dazhaoguangxian"));
    }

    const std::string anim = fighter.anim.empty() ? "harem_danxue" : fighter.anim;
    afterimage = makeFigure(anim);
    figure = makeFigure(anim);
    // Measured at scale 1. play() subtracts it from its heights, so that tall and short figures
    // have their heads at the same level.
    head = figure->getBonePosition("zhxd").y;
    afterimage->setPosition(-500, 0);

    auto bar = [&](float turn, Vec2 at, float anchor) {
        auto* made = add<Sprite>("#fight/jineng_zhezhao_xieqie3.png");
        made->setColor({0, 0, 0});
        made->setAnchor(0.5f, anchor);
        // A turn of -1 negates both scales, which is half a turn, so one picture serves for both
        // bars. On a screen 1620 wide the width grows by 1.5; a narrower one than the design
        // leaves it at 1.
        made->setScale(turn * std::max(1.f, screen.width / DESIGN.width) / uiMaskScale, turn / uiMaskScale);
        made->setPosition(at);
        // Behind its slanted edge it is black as far as the screen goes.
        constexpr float SEAM = 1;
        made->add<ColorLayer>(Color{0, 0, 0}, made->getSize())->setPosition(0, SEAM - made->getSize().height);
        return made;
    };
    upperBar = bar(-1, CENTRE, 0.5f);
    lowerBar = bar(1, {CENTRE.x, 0}, 0);
    flash = add<ColorLayer>(Color{}, screen);
    flash->setAnchor(0.5f, 0.5f);
    flash->setPosition(CENTRE);
    flash->setOpacity(0);
    // The name is added later, in showName(); this order keeps the flash above it.
    flash->setOrder(1);
}

Skeleton* FightEffect::makeFigure(const std::string& anim) {
    auto* made = add<Skeleton>(anim);
    const bool isNpc = anim.starts_with("npc");
    if (!isNpc) made->setSkin(normalSkin);
    made->play(isNpc ? "npc_daiji" : "anim_1", true);
    made->setScale(-1, 1);
    return made;
}

// Movements are started without waiting, and the pauses alone keep time. The flash starts after
// 1.9 seconds and takes 0.7, so it is full at 2.6, just when the script ends.
Script FightEffect::play() {
    // The bars open, and the figure rushes in.
    upperBar->run(moveTo(0.4, {CENTRE.x, 790}));
    lowerBar->run(moveTo(0.4, {CENTRE.x, -430}));
    figure->setPosition(480, 490 - 2 * head);
    figure->setScale(-2, 2);
    // Size and place change together: the head sinks evenly from 490 to 450 while the figure
    // shrinks from double size to its own.
    figure->run(together(scaleTo(0.4, -1, 1), moveTo(0.4, {560, 450 - head})));
    co_await 0.4;

    afterimage->setPosition(560, 450 - head);
    afterimage->run(sequence(delay(0.6), together(fadeOut(0.6), scaleTo(0.6, -2, 2))));
    showName();
    co_await 0.2;

    // It stands, drops a little, and is gone.
    figure->run(sequence(moveTo(1, {570, 450 - head}), moveTo(0.1, {560, 340 - head}),
                         together(moveTo(0.6, {1200, 1400}), scaleTo(0.3, -2, 2))));
    // As long as the first two steps of the figure, 1 and 0.1, so the bars part as it leaps away.
    co_await 1.1;
    upperBar->run(moveTo(0.6, {CENTRE.x, 1160}));
    lowerBar->run(moveTo(0.6, {CENTRE.x, -800}));
    co_await 0.2;
    flash->run(fadeTo(0.7, 255));
    co_await 0.2;
    name->run(together(scaleTo(0.5, 2), moveTo(0.5, {-500, -100}), fadeOut(0.5)));
    co_await 0.5;
}

void FightEffect::showName() {
    const NameImage image(nameImage);
    auto made = getFontNum("res/img/fight/" + image.file,
                           image.glyphs < 3 ? "0" : std::string("012345", static_cast<size_t>(image.glyphs)),
                           0, image.glyphs);
    name = addChild(made);
    for (size_t i = 0; i < made->glyphs.size(); i++) {
        Sprite* glyph = made->glyphs[i];
        // On the right side everything is mirrored, but the name is read as always.
        const auto place = static_cast<float>(isLeft ? i : made->glyphs.size() - 1 - i);
        // For the right side the sign undoes the mirroring of each character, and place undoes
        // that of their order: of four, the first goes to x 740, which is seen at 340, left of the
        // others.
        const float at = static_cast<float>(i), side = isLeft ? 1 : -1;
        // Below his face, also while it strikes in.
        constexpr float LARGE = 2.5f, LOWEST = 170;
        auto height = [] { return LOWEST + static_cast<float>(randomWhole(0, 100)); };
        glyph->setAnchor(0.5f, 0.5f);
        glyph->setPosition(140 + place * 140, LOWEST + 40);
        glyph->setScale(0.01f * side, 0.01f);
        // Each character starts 0.2 seconds after the one before. A sixth one is done 1.6 seconds
        // after showName() began, shortly before play() sends the name away.
        glyph->run(
            sequence(delay(0.2 * (at + 1)),
                     together(moveTo(0.2, {290 + place * 150, height()}), scaleTo(0.2, LARGE * side, LARGE)),
                     together(moveTo(0.2, {290 + place * 150, height()}), scaleTo(0.2, side, 1))));
    }
}
