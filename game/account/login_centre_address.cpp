/*
 * Composes the addresses for fetching the server list, registering an account and reporting an
 * error. Each joins a base from the configuration with a query; for the server list, platform and
 * channel decide which fields identify the player.
 */
#include "game/account/login_centre_address.h"

#include "engine/net/http.h"
#include "game/session/config.h"
#include "game/start/native_bridge.h"

// The channel's name stands in where no label is configured.
std::string channelLabel() {
    return config().SDK_LABEL.empty() ? config().SDK_NAME : config().SDK_LABEL;
}

// What the login centre wants to know of a player, which depends on who vouches for the account.
static Value identityOf(const Value& account, const Value& token) {
    const std::string& sdk = config().SDK_NAME;
    const bool android = NativeBridge::isPlatform("android"), aggregator = android && sdk == "qb";
    if (android && (sdk == "uc" || sdk == "huashuo"))
        return Record{{"sid", account}, {"channelLabel", channelLabel()}};
    if (android && sdk == "huawei") return Record{{"access_token", token}, {"channelLabel", channelLabel()}};
    if (android && sdk == "vivo") return Record{{"authtoken", token}, {"channelLabel", channelLabel()}};
    if (!android && sdk == "ios")
        return Record{{"account", account}, {"passWord", token}, {"channelLabel", channelLabel()}};
    // Changes the configuration as a side effect: on Android, channels that get this far, except
    // "qb", have CHANNEL_LABEL replaced by LOGIN_CHANNEL.
    if (android && !aggregator) config().CHANNEL_LABEL = config().LOGIN_CHANNEL;
    return Record{{"userId", account},
                  {"channelID", config().CHANNEL_ID},
                  {"channelLabel", aggregator ? config().CHANNEL_LABEL : config().LOGIN_CHANNEL},
                  {"token", token},
                  {"productCode", config().PRODUCT_CODE}};
}

std::string serverListAddress(const Value& account, const Value& token) {
    // The device's model is encoded already.
    return config().HTTP_LOGIN_SERIVCE + "servers.do?" + urlQuery(identityOf(account, token)) +
           "&model=" + config().DEVICE_MODEL;
}

std::string registrationAddress(const std::string& account, const std::string& password) {
    return config().HTTP_REGIST_SERIVCE + "?" +
           urlQuery(Record{{"account", account}, {"passWord", password}, {"channelCode", channelLabel()}});
}

static std::string base64(std::string_view bytes) {
    static constexpr char LETTERS[] = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";
    std::string text;
    // Three bytes make 24 bits, which give four letters of six bits each. Bytes beyond the end
    // count as zero.
    for (size_t i = 0; i < bytes.size(); i += 3) {
        uint32_t three = 0;
        for (size_t j = i; j < i + 3; j++)
            three = three << 8 | (j < bytes.size() ? static_cast<unsigned char>(bytes[j]) : 0);
        for (int shift = 18; shift >= 0; shift -= 6) text += LETTERS[three >> shift & 63];
    }
    // Letters that stem from missing bytes alone become "=". "Hi" lacks one byte, so "SGkA" turns
    // into "SGk=". The outer remainder keeps full groups and empty input at 0.
    const size_t missing = (3 - bytes.size() % 3) % 3;
    text.replace(text.size() - missing, missing, missing, '=');
    return text;
}

std::string errorReportAddress(const std::string& uploader, std::string_view text) {
    return config().HTTP_LOG_SERIVCE + "log.do?" +
           urlQuery(Record{{"uid", uploader}, {"message", base64(text)}});
}
