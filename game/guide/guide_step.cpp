/*
 * Turns the rows of the guide table into steps and keeps them with the session as two lists, one
 * for the main line and one for the branches. Each is sorted by guide and then by number, and
 * ModelGuide relies on that: it takes the element behind a step as the one that comes next.
 */
#include "game/guide/guide_step.h"

#include "game/data/table_meta_helper.h"
#include "game/session/session.h"
#include "game/text/texts.h"

#include <algorithm>
#include <tuple>

static Vec2 place(const Value& text) {
    const Value numbers = splitText(text, ',');
    return {static_cast<float>(numbers[0].number()), static_cast<float>(numbers[1].number())};
}

GuideStep::GuideStep(const Value& row)
    : guide(row["guideId"].integer()),
      seq(row["seq"].integer()),
      isBranch(row["guideType"] == 1),
      root(row["root"].text()),
      delay(row["delayNext"].number()),
      trigger(splitText(row["conditionTrigger"], ',')),
      skip(splitText(row["conditionSkip"], ',')),
      recovery(row["recovery"].text()) {
    const Value views = splitText(row["path"], '#'), nodes = splitText(row["target"], '#'),
                fields = splitText(row["key"], '#'), values = splitText(row["value"], '#');
    // The views alone decide how many targets there are: "A#B" makes two and so a drag, "A" one
    // and so a tap.
    for (int i = 0; i < static_cast<int>(views.size()); i++)
        targets.push_back({views[i].text(), nodes[i].text(), fields[i].text(), values[i].text()});
    // Both tell which one is to be tapped.
    if (targets.size() == 1) {
        // With key "a#b" and value "1#2", the single target has a and 1 from above, and gets b and
        // 2 here.
        targets[0].otherField = fields[1].text();
        targets[0].otherValue = values[1].text();
    }

    const bool hasBox = row["flag"] == 1 || row["flag"] == 2;
    // Without these the words stay empty, and GuideView hides their box.
    if (!hasBox || !row.has("pos")) return;
    const Value places = splitText(row["pos"], '#');
    words = row["details"].text();
    wordsAt = place(places[0]);
    hasSpeaker = row["flag"] == 2;
    speakerAt = place(places[1]);
}

GuideStep GuideStep::wayOut(const std::string& root, const char* target) {
    // No guideId is given, so guide is 0, by which isWayOut() knows it.
    return GuideStep(Record{{"root", root}, {"path", root}, {"target", target}});
}

static std::vector<GuideStep> load(bool branches) {
    std::vector<GuideStep> steps;
    for (const Value::Entry& row : TableMetaHelper::getData(DIC_GUIDE).fields())
        if (GuideStep step(row.value); step.isBranch == branches) steps.push_back(std::move(step));
    std::ranges::sort(steps, {}, [](const GuideStep& step) { return std::tuple(step.guide, step.seq); });
    return steps;
}

// Read anew with each session: an update may have brought others.
struct GuideSteps {
    std::vector<GuideStep> main = load(false), branch = load(true);
};

const std::vector<GuideStep>& GuideStep::all(bool branches) {
    const auto& steps = session().get<GuideSteps>();
    return branches ? steps.branch : steps.main;
}
