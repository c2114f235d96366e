#pragma once

#include "game/harem/girl.h"
#include "game/stage/base_view.h"
#include "game/stage/rich_text_ex.h"

#include <vector>

// A companion asks for something, or gives thanks for what was done, and may then ask for the next thing.
// Takes her "beautyKey".
class HaremTask : public BaseView {
public:
    static constexpr const char* moduleName = "game.views.harem.HaremTask";
    explicit HaremTask(Value config);

private:
    const Girl& girl() const;
    void updateDialogs(const Value& group);
    void onTap();
    void popDialog();
    void finish();
    void checkNextTask();

    const int beautyKey;
    RichTextEX* words;
    std::vector<Value> lines;
    size_t next = 0;
    // She has been told that it is done, and hasn't answered yet.
    bool isTelling = false;
};
