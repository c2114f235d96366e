#include "game/items/model_prop.h"

#include "game/data/table_meta_helper.h"
#include "game/text/texts.h"

#include <algorithm>

// A partner's shards lie in this part of the bag.
static constexpr int SHARDS = 2;

static Value readStack(const Value& text) {
    const Value fields = splitText(text, ':');
    return Record{{"seq", fields[0].number()},
                  {"baseId", fields[1].number()},
                  {"instanceId", fields[2].number()},
                  {"num", fields[3].number()}};
}

void ModelProp::reqRolePropData() {
    send("11.0", {}, [this](const Value& answer) {
        if (!succeeded(answer)) return;
        rolePropData = List();
        for (const Value& text : answer["objects"].items()) rolePropData.add(readStack(text));
    });
}

void ModelProp::updateRolePropData(const Value& changes) {
    Value changed = List();
    for (const Value& text : changes.items()) {
        const Value stack = readStack(text);
        std::erase_if(rolePropData.list(), [&](const Value& held) { return held["seq"] == stack["seq"]; });
        if (stack["num"].number() > 0) rolePropData.add(stack);
        changed.add(stack);

        const Value row = TableMetaHelper::getPropData(stack["baseId"]);
        if (row["bag_type"] == SHARDS && !row["peopleId"].isNothing())
            raise(Event::NOTIFY_CHARACTER_NUM_PIECE_UPDATE, !row["peopleId"].isNothing());
    }
    if (!changed.empty()) raise(UPDATE_PROP_INFO, changed);
    raise(Event::NOTIFY_PROP_UPDATE, Record{{"changes", changed}});
}

double ModelProp::getPropNum(const Value& baseId) const {
    double sum = 0;
    for (const Value& stack : rolePropData.items())
        if (stack["baseId"] == baseId) sum += stack["num"].number();
    return sum;
}
