/*
 * Makes the one shared Config at the first call.
 */
#include "game/start/config.h"

Config& config() {
    static Config values;
    return values;
}
