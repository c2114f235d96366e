/*
 * Turns table rows into the lines of a story. A field that says nothing is kept apart from a 0 by
 * isFilled, and the nested columns are cut at '#' into entries and then at ',' into fields.
 * storyLines picks the rows of one group, builds a line from each and puts them in the order of
 * seq.
 */
#include "game/story/story_line.h"

#include "game/data/table_meta_helper.h"
#include "game/text/texts.h"

#include <algorithm>

// A column may be missing or empty where it says nothing.
static bool isFilled(const Value& field) {
    return !field.isNothing() && !field.text().empty();
}

// Empty and 0 must not be mixed up: speaker 0 is the narrator and sign 0 ends the story, while an
// empty field leaves either open.
static std::optional<int> numberIn(const Value& field) {
    if (!isFilled(field)) return {};
    return field.integer();
}

static std::vector<int> numbersIn(const Value& field) {
    std::vector<int> numbers;
    if (!isFilled(field)) return numbers;
    for (const Value& one : splitText(field, ',').items()) numbers.push_back(one.integer());
    return numbers;
}

StoryLine::StoryLine(const Value& row)
    : id(row["id"].integer()),
      group(row["group"].integer()),
      seq(row["seq"].integer()),
      content(row["content"].text()),
      box(row["winType"].integer()),
      speaker(numberIn(row["roleId"])),
      place(row["rolePos"].integer()),
      scene(row["scene"].integer()),
      sign(numberIn(row["sign"])),
      leaving(numbersIn(row["roleRemoved"])),
      zoom(numberIn(row["roleBig"])),
      shake(numberIn(row["shake"])),
      mood(row["mood"].integer()),
      face(row["face"].text()),
      sound(row["sound"].text()),
      move(numbersIn(row["move"])),
      event(numberIn(row["event"])),
      eventParam(row["eventParam"].text()) {
    if (isFilled(row["stepTo"]))
        for (const Value& choice : splitText(row["stepTo"], '#').items()) {
            // "Yes,12,0#No,13,0" becomes {"Yes", "12", "0"} and {"No", "13", "0"}. The numbers
            // stay text here.
            std::vector<std::string> fields;
            for (const Value& field : splitText(choice, ',').items()) fields.push_back(field.text());
            choices.push_back(std::move(fields));
        }
    if (isFilled(row["roleAdd"]))
        for (const Value& entry : splitText(row["roleAdd"], '#').items()) {
            const Value fields = splitText(entry, ',');
            entries.push_back({fields[0].integer(), fields[1].integer(), fields[2].integer()});
        }
    // "7" alone makes no action, "7,2" leaves the place open, and "7,2,1" fills it.
    if (const auto fields = numbersIn(row["action"]); fields.size() > 1)
        action = Action{fields[0], fields[1], fields.size() > 2 ? std::optional(fields[2]) : std::nullopt};
    if (isFilled(row["intimates"])) {
        const Value fields = splitText(row["intimates"], ',');
        // The row is found by its storyNpcId, not by its key. Without a match the line has no
        // intimacy.
        const Value heroine = TableMetaHelper::getRow(DIC_HAREM, fields[0].integer(), "storyNpcId");
        if (!heroine.isNothing())
            intimacy =
                Intimacy{heroine["id"].integer(), fields[0].integer(), fields[1].integer(), fields[2].text()};
    }
}

std::string StoryLine::contentWithName() const {
    return (speaker && *speaker != NARRATOR ? storyName(*speaker) + "：" : "") + content;
}

std::vector<StoryLine> storyLines(int group) {
    std::vector<StoryLine> lines;
    for (const Value& row : TableMetaHelper::filterRows(DIC_DUIBAI, group, "group").items())
        lines.emplace_back(row);
    // Lines with the same seq may come out in either order, as this sort is not stable.
    std::ranges::sort(lines, {}, &StoryLine::seq);
    return lines;
}

std::string storyName(int character) {
    return TableMetaHelper::getRow(DIC_DUIBAINPC, character)["name"].text();
}
