#pragma once

#include "engine/base/value.h"

#include <string>

// The program's settings, and what the login learns about the player. Set once at the start; a logout leaves
// them as they are. One package is built for each distribution channel, which is told by SDK_NAME.
struct Config {
    // Addresses of the login centre, its registration, the log service and the notice page.
    std::string HTTP_LOGIN_SERIVCE = "http://127.0.0.1:8600/zq_center/";
    std::string HTTP_REGIST_SERIVCE = "http://127.0.0.1:8600/zq_center/reg.do";
    std::string HTTP_LOG_SERIVCE = "http://127.0.0.1:8600/zq_center/";
    std::string HTTP_NOTICE_URL = "http://127.0.0.1:8600/plus/list.php?tid=6";

    // "qb", "uc", "huawei", "huashuo", "vivo", "ios" (account and password at the login centre) or "nosdk"
    // (for developers).
    std::string SDK_NAME = "ios";
    // What the login centre calls that channel, where it has another name there.
    std::string SDK_LABEL;
    std::string LOGIN_CHANNEL = "zq";
    std::string CHANNEL_LABEL_TOLVO = "tolvo";
    std::string GUEST_ACCOUNT = "guest";
    std::string GUEST_PASSWORD = "8888";

    // Who is logged in, as the channel says it (account name and password in the account channel).
    Value USER_ID = 0;
    Value TOKEN = 1;
    Value CHANNEL_ID = 0;
    Value PRODUCT_CODE = 1;
    Value CHANNEL_USER_ID = 0;
    std::string CHANNEL_LABEL;
    // Encoded for use in an address.
    std::string DEVICE_MODEL = "WP";

    // The login centre's ticket for the game server, and the chosen server.
    std::string HTTP_LOGIN_ACCOUNT;
    std::string HTTP_LOGIN_SESSIONID;
    Value SERVER_CONFIG = Record();
    std::string GAME_SERVER_HOST;
    int GAME_SERVER_PORT = 443;
    // How many hours their day begins before that of UTC.
    int SERVER_TIME_ZONE = 8;

    // The version of this package, and the newest one installed over it.
    int APP_VERSION = 10012;
    int CUR_VERSION = 0;

    // 0 none, 1 every battle may be skipped, 2 the log tells what rooms tell each other.
    int DEBUG = 0;
    // Shows how fast the game is drawn, and tells the log how much its pictures take, each so many seconds.
    bool DEBUG_FPS = false;
    bool DEBUG_MEM = false;
    double DEBUG_MEM_INTERVAL = 10;
    bool DEBUG_NET = false;
    bool DEBUG_ENABLE_HEART_BEAT = true;

    // Textures beyond this many megabytes are cleaned up when a view closes.
    double SIZE_TEXTURE_CLEAN = 150;
};

Config& config();

// The size every screen is laid out for.
constexpr float CONFIG_SCREEN_ORIGINAL_WIDTH = 1080;
constexpr float CONFIG_SCREEN_ORIGINAL_HEIGHT = 720;
