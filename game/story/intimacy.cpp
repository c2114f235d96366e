#include "game/story/intimacy.h"

#include "game/data/table_meta_helper.h"
#include "game/story/model_story.h"

void Intimacy::updateIntimacy(const StoryLine::Intimacy& won, int line, std::function<void()> failed) {
    home.get<ModelStory>().id = line;
    const Value heroine = TableMetaHelper::getRow(DIC_HAREM, won.character, "storyNpcId");
    askFor("10.4", Record{{"beautyKey", heroine["id"]}, {"intimate", won.change}, {"talkIndex", line}},
           [this, failed](const Value& answer) {
               if (answer["message"] == WON_BEFORE) return raise(SYSTEM_INTIMACYCHANGE);
               if (!succeeded(answer) && failed) failed();
           });
}

void Intimacy::onChange(const Value& push) {
    if (!succeeded(push)) return;
    level = push["level"].integer(level);
    intimate = push["intimate"].integer(intimate);
    change = push["change"].integer(change);
    raise(SYSTEM_INTIMACYCHANGE);
}
