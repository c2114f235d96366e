#include "game/story/intimacy.h"

#include "game/story/model_story.h"

// What was lost with a line is told again when the server has said how far the story is.
Intimacy::Intimacy() {
    listen(Event::STORY_INFOBACK, [this] { tell(); });
}

void Intimacy::updateIntimacy(const StoryLine::Intimacy& won, int line, std::function<void()> failed) {
    home.get<ModelStory>().id = line;
    untold[line] = {Record{{"beautyKey", won.heroine}, {"intimate", won.change}, {"talkIndex", line}},
                    std::move(failed)};
    tell();
}

// In the order of the story: behind a later line the server no longer counts an earlier one, and each only
// once.
void Intimacy::tell() {
    for (const auto& [line, heart] : std::map(untold)) {
        if (isUnderWay("10.4", heart.fields)) continue;
        askFor("10.4", heart.fields, [this, line](const Value& answer) {
            // Whoever waited for it goes on, also when it is told once more.
            const auto failed = std::exchange(untold[line].failed, {});
            if (!answer.isNothing()) untold.erase(line);
            if (answer["message"] == WON_BEFORE) return raise(SYSTEM_INTIMACYCHANGE);
            if (!succeeded(answer) && failed) failed();
        });
    }
}

void Intimacy::onChange(const Value& push) {
    if (!succeeded(push)) return;
    level = push["level"].integer(level);
    intimate = push["intimate"].integer(intimate);
    change = push["change"].integer(change);
    raise(SYSTEM_INTIMACYCHANGE);
}
