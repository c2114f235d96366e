#include "game/chat/model_msg.h"

static constexpr int PRIVATE = 1;
static constexpr int MAN = 1;

ModelMsg ModelMsg::received(const Value& sent, int id) {
    ModelMsg message;
    message.merge(Record{{"id", id},
                         {"isRead", false},
                         {"msgType", sent["messageType"]},
                         {"msgContent", sent["messageContent"]},
                         {"msgDate", sent["messageDate"]},
                         {"roleId", sent["roleKey"]},
                         {"roleName", sent["roleName"]},
                         {"roleSex", sent["roleSex"]},
                         {"roleCombat", sent["roleCombat"]},
                         {"roleAvatar", sent["roleAvatar"]},
                         {"roleLevel", sent["roleLevel"]}});
    return message;
}

ModelMsg ModelMsg::partner(const Value& person, int id) {
    ModelMsg partner;
    partner.merge(Record{{"id", id},
                         {"isRead", false},
                         {"msgType", PRIVATE},
                         {"roleId", person["roleKey"]},
                         {"roleName", person["name"]},
                         {"roleSex", MAN},
                         {"roleCombat", person["combat"]},
                         {"roleAvatar", person["avatar"]},
                         {"roleLevel", person["level"]}});
    return partner;
}

bool ModelMsg::isVoice() const {
    return get("msgContent").view().starts_with("http://");
}

// The date ends in hours, minutes and seconds, two digits each.
std::string ModelMsg::time() const {
    std::string date = get("msgDate").text();
    return date.size() < 8 ? "" : date.substr(date.size() - 8, 5);
}
