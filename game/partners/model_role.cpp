#include "game/partners/model_role.h"

#include "game/text/texts.h"

#include <algorithm>

// Each piece is "slot:state".
static Value inSlotOrder(const Value& equips) {
    std::vector<std::pair<double, Value>> bySlot;
    for (const Value& piece : equips.items()) bySlot.emplace_back(splitText(piece, ':')[0].number(), piece);
    std::ranges::stable_sort(bySlot, {}, &std::pair<double, Value>::first);
    Value sorted = List();
    for (auto& [slot, piece] : bySlot) sorted.add(piece);
    return sorted;
}

void ModelRole::reqListMercenary(std::function<void()> answered, std::function<void()> unanswered) {
    callbackGameDataCache = std::move(answered);
    callbackUnanswered = std::move(unanswered);
    send(
        "2.4", {},
        [this](const Value& answer) {
            if (succeeded(answer)) {
                listCharacters = answer["partners"].isList() ? answer["partners"] : List();
                for (Value partner : listCharacters.items())
                    partner.set("equips", inSlotOrder(partner["equips"]));
                raise(CHARACTER_LIST_DATA_READY);
            }
            callbackUnanswered = {};
            if (auto callback = std::exchange(callbackGameDataCache, {})) callback();
        },
        [this] {
            callbackGameDataCache = {};
            if (auto callback = std::exchange(callbackUnanswered, {})) callback();
        });
}
