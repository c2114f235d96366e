#pragma once

#include "game/stage/base_view.h"

#include <functional>

struct RaidPartner;

// Who is to explore: the partners of the valley, those with nothing to do first.
class SekkokuAttackSelectView : public BaseView {
public:
    static constexpr const char* moduleName = "game.views.sekkokuAttack.SekkokuAttackSelectView";
    // The one who was chosen, by the server's number.
    using Chosen = std::function<void(int64_t heroKey)>;
    explicit SekkokuAttackSelectView(Chosen chosen);
    static SekkokuAttackSelectView* show(Chosen chosen);

private:
    void showPartner(Cell& cell, const RaidPartner& partner);

    const Chosen chosen;
};
