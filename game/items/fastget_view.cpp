#include "game/items/fastget_view.h"

#include "game/items/model_prop.h"
#include "game/items/prop_item.h"
#include "game/items/source_cell.h"

FastgetView* FastgetView::show(const Value& row, BaseView* caller) {
    auto view = std::make_shared<FastgetView>(row, caller);
    openOverMask(view, {.popup = true});
    return view.get();
}

FastgetView::FastgetView(Value row, BaseView* caller) : BaseView(moduleName, std::move(row)), caller(caller) {
    loadLayout("fastget");
    getWidget("cell").add<PropItem>(config)->setTipsEnabled(true);
    setText("labelName", config["name"]);
    const std::vector<Source> sources = Source::of(config);
    fillList<SourceCell>("listSources", sources, [this](SourceCell& cell, const Source& source) {
        cell.show(source, [this] { leave(); });
    });
    setText("labelNowhere", sources.empty() ? config["details"] : "");
    setHandle("btnClose", [this] { close(); });
    listen({Event::NOTIFY_PROP_UPDATE, Event::NOTIFY_CHARACTER_NUM_PIECE_UPDATE}, [this] { showCount(); });
    showCount();
}

void FastgetView::showCount() {
    setText("labelCount", model<ModelProp>().getPropNum(config["id"]));
}

void FastgetView::leave() {
    if (caller) caller->close();
    close();
}
