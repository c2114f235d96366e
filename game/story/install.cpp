#include "game/link/service_meta.h"
#include "game/start/rooms.h"

void installStory(Rooms&) {
    using ServiceMeta::add;
    add("2.8", "查询故事进度", {}, {"message", "story", "storyStatus", "talkIndex"});
}
