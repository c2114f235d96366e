/*
 * Builds the help text once, for the VIP level the player has at that moment, in one style and
 * colour, and has it shown as long text in the layout's "rules" widget.
 */
#include "game/arena/competition_room_helper_view.h"

#include "game/account/model_user.h"
#include "game/arena/arena_rules.h"
#include "game/common/long_text.h"
#include "game/text/game_color.h"

CompetitionRoomHelperView::CompetitionRoomHelperView(Value given) : BaseView(moduleName, std::move(given)) {
    loadLayout("CompetitionRoomHelper");
    setHandle("btnClose", [this] { close(); });
    auto rules = std::make_shared<RichText>(TextStyle{.size = 24, .outlineWidth = 2, .lineSpace = 20});
    rules->addText(ArenaRules::getCompetitionHelp(model<ModelUser>().getVipLevel()), HEX2RGB("#e5d996"));
    showLongText(*this, "rules", rules);
}
