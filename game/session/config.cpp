/*
 * Holds the one set of settings, made with its defaults at the first call and shared by all
 * callers.
 */
#include "game/session/config.h"

Config& config() {
    static Config values;
    return values;
}
