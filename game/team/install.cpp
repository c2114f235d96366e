/*
 * Describes the two face messages by the field names that ModelHeadIcons sends and reads, and ties
 * layerHead to the player's card.
 */
#include "game/link/service_meta.h"
#include "game/session/rooms.h"
#include "game/team/team_info_view.h"

void installTeam(Rooms& rooms) {
    ServiceMeta::add("2.15", "查询头像列表", {},
                     {"message", listOf("avatarDetails", {"baseKey", "conditions"})});
    ServiceMeta::add("2.16", "使用头像", {"avatarKey"}, {"message", "avatar"});
    rooms.add({.open = [] { popup<TeamInfoView>(); }, .button = "layerHead"});
}
