#pragma once

#include "game/draws/door.h"
#include "game/draws/model_pop_card.h"
#include "game/stage/base_view.h"

#include <optional>

// Two doors: behind one the normal draws, behind the other the supreme ones. What comes out of them lies in
// the same window, with a button to draw again.
class PopCardsView : public BaseView {
public:
    static constexpr const char* moduleName = "game.views.popCards.PopCardsView";
    // Opens with what the server has said, and asks anew.
    static void show();
    explicit PopCardsView(Value config = {});

    Node* guideTarget(std::string_view name) override;

private:
    void updateView();
    void showFreeDraw();
    void showTicketOrPrice(const char* ticket, const char* money, const char* cost);
    void showAgain();
    void shine(const char* words);

    void drawCards(ModelPopCard::Kind kind, int count);
    void drawAgain();
    void reveal();
    void goback();
    void enabelBotton(bool enabled);

    void onCleanup() override;

    std::optional<Door> normal, supreme;
    Weak<Node> cards, shining;
    // Results are shown in place of the doors; buttons wait for a draw or its reveal; it was asked for there;
    // nobody knows what has become of it.
    bool showsCards = false, isDrawing = false, isMore = false, isLost = false;
};
