/*
 * Strips bold tags from a reply's body and reads the rest as JSON.
 */
#include "game/start/page_answer.h"

#include "engine/base/json.h"

static void removeAll(std::string& text, std::string_view part) {
    for (size_t at = 0; (at = text.find(part, at)) != std::string::npos;) text.erase(at, part.size());
}

Value readPage(const HttpAnswer& answer) {
    if (!answer.ok()) return {};
    std::string text = answer.body;
    removeAll(text, "<b>");
    // The closing tag is matched with its slash escaped, as JSON text may write it.
    removeAll(text, "<\\/b>");
    return readJsonOrNothing(text);
}
