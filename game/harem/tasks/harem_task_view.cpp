/*
 * Shows one request of a companion, either the current one or the one after it, and runs a
 * callback once the window is confirmed. `showCurrent` and `offerNext` differ only in the flag
 * they pass to the shared `open`; `showInTown` builds on the first and follows it with a question.
 */
#include "game/harem/tasks/harem_task_view.h"

#include "game/common/long_text.h"
#include "game/harem/model_harem.h"
#include "game/harem/tasks/harem_goto.h"
#include "game/items/prop_item.h"
#include "game/session/def_modules.h"
#include "game/text/game_color.h"
#include "game/text/texts.h"

static void open(int beautyKey, bool isOffered, std::function<void()> closed) {
    openOverMask(std::make_shared<HaremTaskView>(beautyKey, isOffered, std::move(closed)),
                 {.popup = true, .noPopEffect = true});
}

void HaremTaskView::showCurrent(int beautyKey, std::function<void()> closed) {
    ::open(beautyKey, false, std::move(closed));
}

void HaremTaskView::offerNext(int beautyKey, std::function<void()> closed) {
    ::open(beautyKey, true, std::move(closed));
}

void HaremTaskView::showInTown(std::function<void()> go) {
    const Girl* girl = model<ModelHarem>().getTaskGirl();
    if (!girl) return;
    // What is done already is told to her.
    if (girl->taskIsCom()) go = [] { goToModule(MODULE_HAREM); };
    showCurrent(girl->beautyKey, [go = std::move(go)] {
        // The second field of each answer is the id that comes back, so only "1" goes there and
        // "2" does nothing.
        HaremGoto::show("现在就去,1,1#等会再去,2,2", [go](const std::string& id) {
            if (id == "1") go();
        });
    });
}

HaremTaskView::HaremTaskView(int beautyKey, bool isOffered, std::function<void()> closed)
    : BaseView(moduleName) {
    loadLayout("haremTaskView");
    const Girl& girl = model<ModelHarem>().girlAt(beautyKey);
    // Requests are numbered in a row: with `taskKey` 3 the current one is 3 and the offered one 4.
    const Value task = girl.getTask(girl.taskKey + (isOffered ? 1 : 0));
    setText("name", task["name"]);
    setText("taskObj", task["taskObj"]);
    setVisible("done", !isOffered && girl.taskIsCom());
    auto words = std::make_shared<RichText>(TextStyle{.size = 24, .outlineWidth = 2});
    words->addText(task["des"].text(), HEX2RGB("#e5d996"));
    showLongText(*this, "des", words);
    fillList("awards", sumAwards(task["something"]),
             [](const Value& award) { return PropItem::ofAward(award); });
    setHandle("btnOk", [this, beautyKey, isOffered, closed] {
        // Asked again at the tap, because she may have got a request since the window opened; then
        // no second one is sent.
        if (isOffered && !model<ModelHarem>().girlAt(beautyKey).hasTask())
            model<ModelHarem>().reqHaremTask(beautyKey);
        // Copied first, since closing may destroy this handler and its captures.
        const auto go = closed;
        close();
        if (go) go();
    });
}
