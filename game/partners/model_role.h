#pragma once

#include "game/link/model.h"

#include <map>

// The player's partners, as the server lists them.
class ModelRole : public Model {
public:
    // Raised when the list has come.
    static constexpr const char* CHARACTER_LIST_DATA_READY = "CHARACTER_LIST_DATA_READY";

    // Asks for the list. `answered` follows the server's answer, whatever it is; `unanswered` hears in its
    // place that there will be none. A new request takes the place of a pending one.
    void reqListMercenary(std::function<void()> answered, std::function<void()> unanswered = {});

    // Whether something waits for the player in a module, as its room said last by SHOW_RED_CIRCLE.
    void setModuleOperateState(int module, bool waits) { moduleOperateStates[module] = waits; }
    bool getModuleOperateState(int module) const {
        auto found = moduleOperateStates.find(module);
        return found != moduleOperateStates.end() && found->second;
    }

    // Every partner's record, the leader's included. The equipment in it is in the order of its slots.
    Value listCharacters = List();

private:
    std::function<void()> callbackGameDataCache, callbackUnanswered;
    std::map<int, bool> moduleOperateStates;
};
