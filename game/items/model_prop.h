#pragma once

#include "game/link/model.h"

// The things that the player carries, as the server counts them. One kind may lie in several stacks.
class ModelProp : public Model {
public:
    // Raised with a list of the stacks that changed: records with "seq", "baseId", "instanceId" and "num".
    static constexpr const char* UPDATE_PROP_INFO = "UPDATE_PROP_INFO";

    // Asks for everything that the player carries.
    void reqRolePropData();
    // Takes over changed stacks, each a text "seq:baseId:instanceId:num", and tells everybody:
    // NOTIFY_PROP_UPDATE with "changes".
    void updateRolePropData(const Value& changes);

    // How many of a thing the player has, over all stacks.
    double getPropNum(const Value& baseId) const;

private:
    Value rolePropData = List();
};
