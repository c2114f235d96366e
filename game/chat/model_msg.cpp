#include "game/chat/model_msg.h"

ModelMsg ModelMsg::received(const Value& sent, int id) {
    return {.id = id,
            .msgType = static_cast<Channel>(sent["messageType"].integer()),
            .content = sent["messageContent"].text(),
            .date = sent["messageDate"].text(),
            .roleId = sent["roleKey"].id(),
            .roleCombat = sent["roleCombat"].number(),
            .roleName = sent["roleName"].text(),
            .roleAvatar = sent["roleAvatar"].integer(),
            .roleLevel = sent["roleLevel"].integer()};
}

// The address, ".ch" and a caption if there is one, then ".time" and the length in milliseconds.
std::optional<Voice> ModelMsg::getVoice() const {
    constexpr std::string_view CAPTION = ".ch", LENGTH = ".time";
    const size_t length = content.find(LENGTH), caption = content.find(CAPTION);
    if (!content.starts_with("http://") || length == content.npos) return {};
    const std::string milliseconds = content.substr(length + LENGTH.size());
    if (milliseconds.empty() || milliseconds.find_first_not_of("0123456789") != content.npos) return {};
    Voice voice{.address = content.substr(0, caption), .seconds = Value(milliseconds).number() / 1000};
    if (caption < length)
        voice.caption = content.substr(caption + CAPTION.size(), length - caption - CAPTION.size());
    return voice;
}

// The date ends in hours, minutes and seconds, two digits each.
std::string ModelMsg::getTime() const {
    return date.size() < 8 ? "" : date.substr(date.size() - 8, 5);
}
