#include "game/harem/game/harem_turn_card.h"

#include "engine/base/random.h"
#include "game/data/table_meta_helper.h"
#include "game/harem/harem_rules.h"
#include "game/stage/digit_pictures.h"
#include "game/stage/skeleton_manager.h"

#include <cmath>

static constexpr const char *TIMES = "res/ui/common/number/common_shuzi_9.png",
                            *POINT = "res/ui/common/number/common_dian_9.png",
                            *AMOUNT = "res/ui/common/number/common-shuzi-8.png";
static constexpr int BEFORE = 1, AFTER = 2;
static constexpr float CALM = 0.5f, HEAD = 610, START = -500;
static constexpr double FANNED = 0.7, SHUFFLES = 1.15, SHUFFLED = 4.15, TICK = 0.15;
// How far each card swings before its other side shows.
static constexpr float SWINGS[] = {73, 110, 130};
static constexpr double SWING = 0.2;

// Puts a number into the middle of a panel.
static void showNumber(Node& panel, std::shared_ptr<Node> number, float scale) {
    float width = 0;
    for (auto& glyph : number->getChildren())
        width = std::max(width, glyph->getPosition().x + glyph->getSize().width);
    number->setScale(scale);
    number->setPosition((panel.getSize().width - width * scale) / 2, 0);
    panel.addChild(std::move(number));
}

HaremTurnCard::HaremTurnCard(int beautyKey, const ModelHarem::Cards& drawn, std::function<void()> over)
    : BaseView(moduleName), over(std::move(over)) {
    loadSheet("haremGame0");
    loadLayout("haremTurnCard");
    showGirl(beautyKey);
    const double base = HaremRules::QUESTIONS * HaremRules::answerReward();
    for (size_t i = COUNT; i-- > 0;) {
        const std::string number = std::to_string(i + 1);
        const double times = i < drawn.doubles.size() ? drawn.doubles[i] : 1;
        if (times == drawn.selected) selected = i;
        cards[i] = &getWidget("Panel_" + number);
        places[i] = cards[i]->getPosition();
        cards[i]->setPosition(START, places[i].y);
        showNumber(getWidget("times" + number), getFloatNum(TIMES, times, -6, POINT), 0.8f);
        showNumber(getWidget("amount" + number), getFontNum(AMOUNT, times * base, -14), 0.7f);
        setVisible("imbg" + number, false);
    }
    showNumber(getWidget("result"), getFontNum(AMOUNT, drawn.selected * base, -10), 1);
    for (const char* name : {"lightbg1", "lightBg", "resultPanel"}) getWidget(name).setOpacity(0);

    fanOut();
    for (size_t i = 0; i < COUNT; i++)
        after(FANNED + TICK * static_cast<double>(i + 1), [this, i] { turn(i); });
    after(SHUFFLES, [this] { shuffle(); });
    after(SHUFFLED, [this] { goHome(); });
}

void HaremTurnCard::showGirl(int beautyKey) {
    auto figure =
        SkeletonManager::getSkeletonByName(TableMetaHelper::getRow(DIC_HAREM, beautyKey)["animition"].text());
    girl = figure.get();
    getWidget("rolePanel").addChild(std::move(figure));
    girl->setPosition(0, HEAD - girl->getBonePosition("zhxd").y);
    girl->setSkin("skin_zhengchang");
    girl->setTimeScale(CALM);
    girl->play("anim_2", true);
    setText("contentLabel", TableMetaHelper::getFanPaiDuiBai(BEFORE));
}

// --- The cards move

void HaremTurnCard::fanOut() {
    for (Widget* card : cards) card->run(moveTo(0.2, places[0]));
    after(0.2, [this] {
        moving = eachFrame([this](double seconds) {
            // Every hundredth of a second a fifth of what is left.
            const float part = 1 - static_cast<float>(std::pow(0.8, seconds * 100));
            for (size_t i = 1; i < COUNT; i++) {
                const float gap = places[i].x - places[i - 1].x,
                            left = cards[i - 1]->getPosition().x + gap - cards[i]->getPosition().x;
                cards[i]->setPosition(cards[i]->getPosition() + Vec2{left * part, 0});
            }
        });
    });
    after(FANNED, [this] { moving.stop(); });
}

void HaremTurnCard::shuffle() {
    moving = every(TICK, [this, tick = 0]() mutable {
        tick++;
        for (size_t i = 0; i < COUNT; i++) {
            const size_t place = tick <= 6 ? (i + 1) % COUNT : static_cast<size_t>(randomWhole(0, COUNT - 1));
            // It begins slowly.
            if (tick > 5) cards[i]->stopActions();
            cards[i]->run(moveTo(tick <= 5 ? 15 : TICK, places[place]));
        }
    });
}

void HaremTurnCard::goHome() {
    moving.stop();
    for (size_t i = 0; i < COUNT; i++) {
        cards[i]->stopActions();
        cards[i]->run(moveTo(0.3, places[i]));
    }
    after(0.3, [this] {
        for (size_t i = 0; i < COUNT; i++) cards[i]->setTouchHandlers({.ended = [this, i] { choose(i); }});
    });
}

// Swings its side away, and the other one in.
void HaremTurnCard::turn(size_t card) {
    const std::string number = std::to_string(card + 1);
    Node *face = &getWidget("img" + number), *back = &getWidget("imbg" + number);
    if (back->isVisible()) std::swap(face, back);
    const float swing = SWINGS[card];
    face->run(sequence(orbitBy(SWING, 0, swing), call([face, back, swing] {
                           face->setVisible(false);
                           face->setOrbit(0);
                           back->setVisible(true);
                           back->run(sequence(orbitBy(SWING * 180 / swing, 180, 180),
                                              call([back] { back->setOrbit(0); })));
                       })));
}

// --- The player chooses

void HaremTurnCard::choose(size_t card) {
    for (Widget* one : cards) one->setTouchEnabled(false);
    if (card != selected) {
        const Vec2 touched = cards[card]->getPosition();
        cards[card]->setPosition(cards[selected]->getPosition());
        cards[selected]->setPosition(touched);
    }
    turn(selected);
    after(0.5, [this] {
        for (size_t i = 0; i < COUNT; i++)
            if (i != selected) turn(i);
    });
    after(1, [this] { showResult(); });
}

void HaremTurnCard::showResult() {
    girl->setSkin("skin_kaixin");
    girl->setTimeScale(1);
    girl->play("anim_3", false);
    girl->onComplete = [this](const std::string&) {
        girl->onComplete = {};
        girl->setTimeScale(CALM);
        girl->play("anim_1", true);
    };
    setText("contentLabel", TableMetaHelper::getFanPaiDuiBai(AFTER));
    for (const char* name : {"lightbg1", "lightBg", "resultPanel"}) getWidget(name).run(fadeIn(0.5));
    for (size_t i = 0; i < COUNT; i++) cards[i]->run(i == selected ? moveTo(0.5, places[1]) : fadeOut(0.5));
    getWidget("lightbg1").run(sequence(rotateTo(3, 300), call([this] {
                                           const auto ended = over;
                                           close();
                                           ended();
                                       })));
}
