#pragma once

#include "game/common/price.h"
#include "game/stage/base_view.h"
#include "game/text/game_color.h"

#include <functional>
#include <string>
#include <vector>

// Asks whether the player really wants something that costs him, or that can't be undone. The question is a
// line of pieces: words, prices, and words in a colour, all shown as they are, so that a player's name is
// never taken for anything else. "\n" begins a new line.
//
//     ConsumptionTips::ask({"是否花费", price, "重置?"}, lifetime().guard([this] { reset(); }));
//     ConsumptionTips::ask({"确定删除好友", {friendName, color::_f9970a}, "？"}, …);
//
// The words of each room's questions stand in its questions.h.
class ConsumptionTips : public BaseView {
public:
    static constexpr const char* moduleName = "game.views.common.ConsumptionTips";

    struct Piece {
        Piece(const char* words) : text(words) {}
        Piece(std::string words, Color color = {}) : text(std::move(words)), color(color) {}
        Piece(std::string words, std::string_view color) : Piece(std::move(words), HEX2RGB(color)) {}
        // The currency's picture and the amount.
        Piece(const Price& price, std::string_view color = color::_f9970a);

        bool operator==(const Piece&) const = default;

        std::string text, picture{};
        Color color{};
    };
    using Question = std::vector<Piece>;

    // "Yes" calls back, once; "no" only closes.
    static ConsumptionTips* ask(const Question& question, std::function<void()> confirmed);
    // The same for a price that may change while the player reads, because an earlier answer was late or a
    // new day has begun. When he says yes the question is written again: where it reads otherwise by then he
    // is asked anew, and without words there is nothing left to pay for.
    //
    //     ConsumptionTips::ask([] { return Question{"是否花费", nextPrice(), "重置?"}; }, …);
    using Wording = std::function<Question()>;
    static ConsumptionTips* ask(const Wording& wording, std::function<void()> confirmed);

    ConsumptionTips(const Question& question, std::function<void()> confirmed);
};
