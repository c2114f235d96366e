#pragma once

#include "game/account/doors.h"
#include "game/dungeons/chapter_map.h"
#include "game/stage/base_view.h"

class CloudCurtain;

// The dungeons' screen: the map of the kind on show, and the ways to the others and to the chapters' boxes.
class CopyView : public BaseView {
public:
    static constexpr const char* moduleName = DUNGEON_MAP;
    explicit CopyView(Value config = {});

protected:
    void onCleanup() override;

private:
    struct Kind {
        DungeonKind kind;
        // What it looks like while it is on show, and else.
        const char *chosen, *other;
        int module;
    };
    static const Kind KINDS[3];

    void choose(const Kind& to);
    void switchTo(DungeonKind kind);
    void openWhenReady(ChapterMap& shown);
    void setTouchable(bool on);
    void showFrame();
    void showChapter();
    void showEliteFights();
    ChapterMap& mapOf(DungeonKind kind);

    std::map<DungeonKind, ChapterMap*> copyList;
    CloudCurtain* effClound;
    ActionHandle waiting;
};
