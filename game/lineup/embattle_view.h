#pragma once

#include "game/lineup/formation_board.h"
#include "game/stage/base_view.h"

#include <map>

class EmbattleJBView;

// The player's own line-up: who stands in it, and where.
class EmbattleView : public BaseView {
public:
    static constexpr const char* moduleName = "game.views.embattle.EmbattleView";
    // `changed` hears of it when somebody else stands there than before the window opened.
    explicit EmbattleView(std::function<void()> changed = {});
    // Opens it as a window.
    static void show(std::function<void()> changed = {});

    // The places are "layCells1" to "layCells9".
    Node* guideTarget(std::string_view name) override;

protected:
    void onCleanup() override;

private:
    void listenToNews();
    void showPartners();
    void fillRows(std::vector<LineUpMember> members);
    void showEdges();
    void showHint();
    void move(const LineUpMember& member, int place);
    void toggleBonds();
    void closeBonds();
    void leave();

    std::function<void()> changed;
    FormationBoard* board;
    std::vector<LineUpMember> rows;
    Weak<EmbattleJBView> bonds;
    // Who stood where, by the server's number.
    const std::map<int64_t, int> placesAtFirst;
};
