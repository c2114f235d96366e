/*
 * Draws the rows for the player's arts and for pieces of arts. An art's row keeps the number and
 * looks the art up on each refresh, while the unfolded state lives in the row alone and is lost
 * with it. A piece's row is drawn once from what its constructor is given and listens to nothing,
 * so new amounts need a new row.
 */
#include "game/arts/xinfa_item.h"

#include "game/arts/xinfa_grow_view.h"
#include "game/data/table_meta_helper.h"
#include "game/items/fastget_view.h"
#include "game/items/prop_show_view.h"
#include "game/text/game_color.h"
#include "game/text/texts.h"

XinfaItem::XinfaItem(const Art& art) : ArtCell(moduleName), wakeKey(art.wakeKey) {
    auto unfold = [this] {
        isUnfolded = !isUnfolded;
        refresh();
    };
    setVisible("btnOperate", true);
    setHandle("btnOperate", unfold);
    setHandle("card", unfold);
    setHandle("btnLevelup", [this] { XinfaGrowView::open(wakeKey, XinfaGrowView::LEVEL); });
    setHandle("btnStepup", [this] { XinfaGrowView::open(wakeKey, XinfaGrowView::STEP); });
    listen(model<ModelXinfa>(), {ModelXinfa::XIN_FA_LEVEL_UP_NOTIFY, ModelXinfa::XIN_FA_STEP_UP_NOTIFY},
           [this](const Value& news) {
               // Every row hears the news of all arts and answers only to its own number.
               if (news["wakeKey"] == wakeKey) refresh();
           });
    refresh();
}

void XinfaItem::refresh() {
    const Art* art = model<ModelXinfa>().getXinfaInstance(wakeKey);
    if (!art) return;
    show(*art);
    // The row is looked up even when nobody carries the art, but its name is read only for one in
    // use.
    const Value wearer = TableMetaHelper::getRow(DIC_BASE_PARTNER, art->ownerKey);
    setText("labelNote", art->isUsed() ? wearer["name"].text() + "使用中" : "");
    setVisible("labelEffect", !isUnfolded);
    setVisible("growth", isUnfolded);
    getWidget("iconOperate").setRotation(isUnfolded ? -90 : 90);
}

XinfaPieceItem::XinfaPieceItem(const ModelXinfa::Piece& piece, BaseView& window) : ArtCell(moduleName) {
    const int artId = piece.row["fatherKey"].integer();
    // Without a table entry for the art the row still shows its amount and button.
    if (const BaseArt* art = ArtTables::getXinfaBaseData(artId)) show(*art, piece.row);
    setText("labelNote", "数量:" + numStringFormat(piece.item.num) + "/" + std::to_string(piece.needed));
    getWidget("labelNote").setColor(HEX2RGB(piece.isEnough() ? color::_1ae032 : color::_f1e881));
    // Just enough will do: 20 of 20 shows btnCompose, 19 of 20 btnMore. Both get their handlers
    // below, but only the one that is shown can be tapped.
    const char* button = piece.isEnough() ? "btnCompose" : "btnMore";
    setVisible(button, true);
    setHandle("btnCompose", [artId] {
        // The callback takes the number and not the row, since the list may have been filled anew
        // before the answer comes. Art 12 is then shown as "4:12:1".
        model<ModelXinfa>().newXinfa_REQ(artId, [artId](bool succeeded) {
            if (succeeded) PropShowView::show("4:" + std::to_string(artId) + ":1");
        });
    });
    setHandle("btnMore", [row = piece.row, &window] { FastgetView::show(row, &window); });
}
