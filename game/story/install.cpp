/*
 * Wires the story into the running game. The first block declares, for each service the story
 * uses, the fields it sends and those it reads from the answer. The second ties the story's models
 * to entering the game, to red points, to its button in the rooms and to one push from the server.
 */
#include "game/items/prop_show_view.h"
#include "game/link/service_meta.h"
#include "game/session/rooms.h"
#include "game/stage/views_manager.h"
#include "game/story/intimacy.h"
#include "game/story/model_story.h"
#include "game/story/story_book_view.h"

void installStory(Rooms& rooms) {
    using ServiceMeta::add;
    add("2.8", "查询故事进度", {}, {"message", "story", "storyStatus", "talkIndex"});
    add("2.9", "剧情结算", {}, {"message", "story", "outputs", "storyStatus"});
    add("2.12", "剧情战斗", {}, {"message", "story", "storyStatus"});
    // The last argument is the refusal that Intimacy::tell() takes as a change of heart, not as a
    // failure.
    add("10.4", "剧情增加亲密度", {"beautyKey", "intimate", "talkIndex"}, {"message"}, Intimacy::WON_BEFORE);

    rooms.onEnterGame(DataTurn::Story, [] { model<ModelStory>().reqStoryInfo(); });
    rooms.onRefreshRedPoints(RedPointTurn::Destiny, [] { model<ModelStory>().updateRed(); });
    rooms.add({.number = MODULE_STORY,
               .open = [] { open<StoryBookView>(); },
               .button = "btnStory",
               .redPoint = "btnStoryRed"});
    // Who has left the book before its chapter was settled hears all the same what that has brought.
    rooms.listenInTown(Event::STORY_RESULTBACK, [](const Value&) {
        // An open book is left out here. The model fills resultAwards before it raises the event.
        if (!viewsManager().isOpen(StoryBookView::moduleName))
            PropShowView::show(model<ModelStory>().resultAwards, [] { raise(Event::SHOW_LEVEL_UP); });
    });
    rooms.onPush("10.101", [](const Value& push) { model<Intimacy>().onChange(push); });
}
