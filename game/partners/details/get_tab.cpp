/*
 * Shows how many shards of the window's partner the player holds and lists where more come from.
 * Each refresh renews the count, while the shard and its sources are set anew only for another
 * partner than the one in listed.
 */
#include "game/partners/details/get_tab.h"

#include "engine/widgets/list_view.h"
#include "game/data/table_meta_helper.h"
#include "game/items/prop_item.h"
#include "game/items/source_cell.h"
#include "game/partners/model_role.h"
#include "game/text/texts.h"

CharacterTabGetView::CharacterTabGetView(PartnerWindow& window)
    : PartnerTab(moduleName, window, "partnerSources"), shard(getWidget("cell").add<PropItem>()) {
    shard->setTipsEnabled(true);
    // How far a finger that taps may move.
    getWidget<ListView>("listSources").setTapDistance(40);
}

void CharacterTabGetView::refresh() {
    setText("labelCount", countShards());
    // Without this, every piece of news would throw the list back to its top while the player
    // scrolls.
    if (listed == getPartner().id) return;
    listed = getPartner().id;
    const Value row = TableMetaHelper::getRow(DIC_PROP_PARTNER, listed, "peopleId");
    shard->setVisible(!row.isNothing());
    if (!row.isNothing()) shard->setConfig(row);
    fillList<SourceCell>("listSources", Source::of(row), [this](SourceCell& cell, const Source& source) {
        cell.show(source, [this] { window.close(); });
    }).scrollTo(0);
}

std::string CharacterTabGetView::countShards() const {
    const int held = model<ModelRole>().getCharacterPieceNum(getPartner().id);
    const Partner* partner = getPartner().data;
    const Realm* next =
        partner ? PartnerTables::getCharacterJJBaseInfoNext(partner->realm, partner->base->stars) : nullptr;
    // Nothing left to collect for, so the number stands alone; otherwise it reads like 5/20.
    if (partner && (!next || next->needScraps == 0)) return "拥有" + std::to_string(held) + "个";
    const Shard* row = PartnerTables::getCharacterPieceDic(getPartner().id);
    return numStringFormat(held) + "/" +
           std::to_string(partner ? next->needScraps
                          : row   ? row->needCount
                                  : 0);
}
