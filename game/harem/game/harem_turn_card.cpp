/*
 * Shows what the cards are worth, shuffles them and lets the player pick one, though the server
 * has already decided the result. Numbers are laid on the cards first, then the table deals, and
 * its callback opens the one chance to choose. The card with the granted multiplier is moved under
 * the player's finger and turned, the others follow, and showResult() brings it to the middle.
 * After that the view closes by itself and calls back.
 */
#include "game/harem/game/harem_turn_card.h"

#include "game/data/table_meta_helper.h"
#include "game/harem/backdrop.h"
#include "game/harem/game/hostess.h"
#include "game/harem/harem_rules.h"
#include "game/stage/digit_pictures.h"

static constexpr const char *TIMES = "res/ui/common/number/common_shuzi_9.png",
                            *POINT = "res/ui/common/number/common_dian_9.png",
                            *AMOUNT = "res/ui/common/number/common-shuzi-8.png";
// They are shuffled at once: what each was worth shows in the end.
static constexpr double OPEN = 0.7;
static constexpr CardTable::Pace QUICK{.glideStep = 0.01, .turned = 0.45};
// What she says.
static constexpr int BEFORE = 1, AFTER = 2;

// Cards count from 0 and widgets from 1: card 0 belongs to "Panel_1".
static std::string part(const char* name, int card) {
    return name + std::to_string(card + 1);
}

// Puts a number into the middle of a panel.
static void showNumber(Node& panel, std::shared_ptr<Node> number, float scale) {
    // The width is measured from the glyphs, as the right edge of the one that reaches farthest. A
    // number 100 wide at scale 0.8 in a panel of 200 starts at (200 - 80) / 2 = 60.
    float width = 0;
    for (auto& glyph : number->getChildren())
        width = std::max(width, glyph->getPosition().x + glyph->getSize().width);
    number->setScale(scale);
    number->setPosition((panel.getSize().width - width * scale) / 2, 0);
    panel.addChild(std::move(number));
}

// It is laid out before the table takes its cards.
HaremTurnCard::HaremTurnCard(int beautyKey, const ModelHarem::Cards& cards, std::function<void()> over)
    : BaseView(moduleName),
      over(std::move(over)),
      table(*this, (loadSheet("haremGame0"), loadLayout("haremTurnCard"),
                    CardTable::find(*this, "Panel_", "img", "imbg"))) {
    showBackdrop(getWidget("bg"), "res/img/harem/hougongchouka_beijing.jpg");
    girl = Hostess::stand(getWidget("rolePanel"), beautyKey);
    setText("contentLabel", TableMetaHelper::getFanPaiDuiBai(BEFORE));
    for (const char* name : {"lightbg1", "lightBg", "resultPanel"}) getWidget(name).setOpacity(0);
    showNumbers(cards);
    for (int i = 0; i < CardTable::COUNT; i++) {
        // The places are noted before the deal starts moving the cards, as showResult() needs the
        // original one of the second card.
        places[static_cast<size_t>(i)] = table[i].card->getPosition();
        setHandle(part("Panel_", i), [this, i] { choose(i); });
    }
    table.deal(OPEN, QUICK, [this] { mayPick = true; });
}

void HaremTurnCard::showNumbers(const ModelHarem::Cards& cards) {
    const double base = HaremRules::QUESTIONS * HaremRules::answerReward();
    // Counting down makes the first of several equal cards the selected one: with 2, 3, 2 and a
    // granted 2, card 2 is taken and then replaced by card 0.
    for (int i = CardTable::COUNT; i-- > 0;) {
        const double times = cards.doubles.at(static_cast<size_t>(i));
        if (times == cards.selected) selected = i;
        showNumber(getWidget(part("times", i)), getFloatNum(TIMES, times, -6, POINT), 0.8f);
        showNumber(getWidget(part("amount", i)), getFontNum(AMOUNT, times * base, -14), 0.7f);
    }
    showNumber(getWidget("result"), getFontNum(AMOUNT, cards.selected * base, -10), 1);
}

void HaremTurnCard::choose(int card) {
    // Taps before the end of the deal are ignored, and the first valid one closes the choice for
    // good.
    if (!std::exchange(mayPick, false)) return;
    // The right one lies where the player has touched.
    const Vec2 touched = table[card].card->getPosition();
    // The two cards change places, so any touch reveals the granted multiplier. If the selected
    // card itself was touched, nothing moves.
    table[card].card->setPosition(table[selected].card->getPosition());
    table[selected].card->setPosition(touched);
    table.turn(selected);
    // The others turn half a second later, so the player sees his own card first and then what the
    // rest were worth.
    after(0.5, [this] {
        for (int i = 0; i < CardTable::COUNT; i++)
            if (i != selected) table.turn(i);
    });
    after(1, [this] { showResult(); });
}

void HaremTurnCard::showResult() {
    Hostess::rejoice(*girl);
    setText("contentLabel", TableMetaHelper::getFanPaiDuiBai(AFTER));
    for (const char* name : {"lightbg1", "lightBg", "resultPanel"}) getWidget(name).run(fadeIn(0.5));
    for (int i = 0; i < CardTable::COUNT; i++)
        table[i].card->run(i == selected ? moveTo(0.5, places[1]) : fadeOut(0.5));
    // The turning light also serves as the clock: after its 3 seconds the view closes without a
    // tap. The callback is copied before closing, since the member belongs to the view.
    getWidget("lightbg1").run(sequence(rotateTo(3, 300), call([this] {
                                           const auto ended = over;
                                           close();
                                           ended();
                                       })));
}
