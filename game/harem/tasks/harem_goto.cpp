/*
 * Splits a text into answers, puts them on an upper and a lower button, and hands the id of the
 * tapped one to the callback once the window has closed.
 */
#include "game/harem/tasks/harem_goto.h"

#include "game/common/choice.h"
#include "game/text/texts.h"

#include <algorithm>

void HaremGoto::show(const std::string& text, std::function<void(const std::string& id)> chosen) {
    openOverMask(std::make_shared<HaremGoto>(text, std::move(chosen)),
                 {.opacity = 240, .popup = true, .noPopEffect = true});
}

HaremGoto::HaremGoto(const std::string& text, std::function<void(const std::string& id)> chosen)
    : BaseView(moduleName) {
    loadLayout("haremGoto");
    const Value choices = splitText(text, '#');
    for (int i = 0; i < std::max(2, static_cast<int>(choices.size())); i++) {
        const Value fields = splitText(choices[i], ',');
        if (!fields.empty()) setText(i ? "labelDown" : "labelUp", fields[0]);
        setHandle(i ? "btnDown" : "btnUp", [this, chosen, id = fields[1].text()] {
            // Closing may destroy this handler with all it has captured, so the callback and the
            // id are copied to the stack first and nothing of the view is used afterwards.
            const auto choose = chosen;
            const std::string chosenId = id;
            close();
            choose(chosenId);
        });
        offerChoice(getWidget(i ? "btnDown" : "btnUp"));
    }
}
