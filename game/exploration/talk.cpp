/*
 * Plays one conversation of a speaker, picked at random, beside her animated figure. The
 * constructor picks the lines and builds the widgets; after that a deferred call and each tap run
 * next(), which counts in said how far the talk has come and calls over when no line is left.
 */
#include "game/exploration/talk.h"

#include "engine/base/random.h"
#include "game/common/skeleton_animation.h"
#include "game/common/typewriter.h"
#include "game/data/table_meta_helper.h"

// One of the conversations that the speaker knows.
static std::vector<Value> pickLines(int speaker) {
    const Value groups = TableMetaHelper::getExploreDuiBai(speaker);
    if (groups.empty()) return {};
    // Both ends can be drawn: three groups give 0, 1 or 2. Without the check above, no groups
    // would give the range 0 to -1.
    const auto lines = groups[randomWhole(0, static_cast<int>(groups.size()) - 1)].items();
    return {lines.begin(), lines.end()};
}

Talk::Talk(const std::string& anim, int speaker, Size room, std::function<void()> over)
    : Cell("exploreTalk", room), lines(pickLines(speaker)), over(std::move(over)) {
    figure = getWidget("role_panel").add<SkeletonAnimation>(Record{{"anim", anim}});
    figure->setAnimation();
    words = getWidget("label").add<RichTextEX>(Value(), 24, getWidget("label").getSize());
    setHandle("touch", [this] { next(); });
    // Whoever has nothing to say holds nobody up.
    after(0, [this] { next(); });
}

void Talk::next() {
    auto& typewriter = model<Typewriter>();
    // A tap while a line is still being typed only completes it. The typewriter is shared, so
    // before the first line its state says nothing about this talk.
    if (said > 0 && typewriter.isShowContent()) return typewriter.showAllRichContent();
    if (said == lines.size()) return over();
    const Value& line = lines[said++];
    if (line.has("skin")) figure->animation->play(line["skin"].text(), true);
    typewriter.showRichTextContent(*words, line["content"].text());
}
