/*
 * Shows a thing, how many of it the player has, and a list of its sources. The count is read again
 * at each of the listed events, so it stays right while the window is open. Choosing a source goes
 * through `leave`, which closes the caller's view along with this one.
 */
#include "game/items/fastget_view.h"

#include "game/account/team_progress.h"
#include "game/data/table_meta_helper.h"
#include "game/items/model_prop.h"
#include "game/items/prop_item.h"
#include "game/items/source_cell.h"
#include "game/session/def_resource.h"
#include "game/stage/alert_view.h"

FastgetView* FastgetView::show(const Value& row, BaseView* caller) {
    auto view = std::make_shared<FastgetView>(row, caller);
    openOverMask(view, {.popup = true});
    // The stage keeps the window alive, so this plain pointer is good only while it is open.
    return view.get();
}

void FastgetView::showForLevel(const std::string& message, BaseView* caller) {
    // A copy, so that the source set here doesn't end up in the table's own row.
    Value row = TableMetaHelper::getRow(DIC_AWARD, RESOURCE_TEAM_EXP).copy();
    row.set("source", Source::ofExperience());
    show(row, caller);
    AlertView::showMessage(message);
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
    listen({Event::NOTIFY_PROP_UPDATE, Event::NOTIFY_CHARACTER_NUM_PIECE_UPDATE,
            Event::NOTIFY_RESOURCE_UPDATE, Event::FIGHT_END, Event::SWEEP_BACK},
           [this] { showCount(); });
    showCount();
}

// Resources aren't in the bag, and experience counts towards the next level.
void FastgetView::showCount() {
    // Ids below this are resources kept with the user, the others are counted in the bag: 999 is
    // asked of `ModelUser`, 1000 of `ModelProp`.
    constexpr int FIRST_ITEM = 1000;
    const Value id = config["id"];
    if (id == RESOURCE_TEAM_EXP)
        setText("labelCount", teamProgress().getText());
    else
        setText("labelCount", id.integer() < FIRST_ITEM ? model<ModelUser>().getRoleResource(id)
                                                        : model<ModelProp>().getPropNum(id));
}

void FastgetView::leave() {
    // The caller is held weakly and may be gone by now. This window closes last, since nothing of
    // it may be used after that.
    if (caller) caller->close();
    close();
}
