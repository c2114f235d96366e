/*
 * Connects divine equipment to the rest of the game. It first describes the requests and their
 * fields, then registers the push for new pieces, the loading at the start of the game, the
 * window, the guide and the tab in the partner's window. The work itself is done by ModelEquipment
 * and the views.
 */
#include "game/equipment/equipment_view.h"
#include "game/equipment/model_equipment.h"
#include "game/equipment/property_tab.h"
#include "game/link/service_meta.h"
#include "game/session/rooms.h"
#include "game/stage/guide_manager.h"

#include <algorithm>

static void addServices() {
    using ServiceMeta::add;
    const std::vector<AnswerField> piece = {"panoplyKey", "fatherKey", "level",    "stage",
                                            "combat",     "vitality",  "ownerKey", "attributes"};
    // Growth answers carry the message and then the same fields as a record of the list, so
    // ModelEquipment can read both with one method.
    std::vector<AnswerField> grown = {"message"};
    std::ranges::copy(piece, std::back_inserter(grown));
    add("7.2", "查询神装", {}, {"message", listOf("panoplys", piece)});
    add("7.3", "精炼神装", {"panoplyKey", "baseOutfitKey", "count"}, grown);
    add("7.4", "强化神装", {"panoplyKey", "count"}, grown);
    // recoverEquipment_REQ sends 0 in the places that aren't used.
    add("7.5", "分解神装",
        {"panoplyKey1", "panoplyKey2", "panoplyKey3", "panoplyKey4", "panoplyKey5", "panoplyKey6"},
        {"message", "breaks"});
    add("7.6", "穿戴神装", {"ownerKey", "panoplyKey"}, {"message"});
    add("7.7", "卸下神装", {"panoplyKey", "ownerKey"}, {"message"});
    add("7.8", "合成神装", {"fatherKey"}, {"message"});
    add("7.100", "获得神装", {}, {"message", listOf("panoplys", piece)});
}

void installEquipment(Rooms& rooms) {
    addServices();
    // The answer to 7.8 carries no equipment, and newEquipment_REQ adds none by itself. What
    // arrives here is entered into the model, which then tells the views.
    rooms.onPush("7.100", [](const Value& push) {
        if (succeeded(push)) model<ModelEquipment>().addNewEquipmentInstance(push["panoplys"]);
    });
    rooms.onEnterGame(DataTurn::DivineEquipment, MODULE_EQUIPMENT_SPECIAL,
                      [] { model<ModelEquipment>().getEquipmentInfo_REQ(); });
    rooms.add({.number = MODULE_EQUIPMENT_SPECIAL,
               .open = [] { createWithMask<EquipmentView>({}, {.opacity = 204, .keepShown = true}); },
               .button = "btnEquipment"});
    rooms.offer(OpeningGuide{MODULE_EQUIPMENT_SPECIAL, 321, true});
    rooms.offer(PartnerWindow::Tab{5, "属性", PartnerWindow::tab<CharacterTabPropertyView>,
                                   MODULE_EQUIPMENT_SPECIAL});
}
