/*
 * Runs the callbacks that the game has registered by name, and decides which addresses may go to a
 * browser.
 */
#include "engine/host/host.h"

#include "engine/base/error.h"
#include "engine/base/log.h"

#include <algorithm>

void Host::raise(const std::string& callback, const Value& arguments) {
    auto found = callbacks.find(callback);
    if (found == callbacks.end()) return logError("the host calls " + callback + ", which doesn't exist");
    // It may be replaced while it runs.
    auto run = found->second;
    guarded(callback, [&] { run(arguments); });
}

bool isWebAddress(const std::string& url) {
    std::string start = url.substr(0, 8);
    std::transform(start.begin(), start.end(), start.begin(),
                   [](unsigned char c) { return std::tolower(c); });
    bool web = start.starts_with("http://") || start == "https://";
    // Spaces, line breaks and control characters are refused. The unsigned type lets bytes above
    // 127 pass, which could be negative as plain char.
    return web && std::all_of(url.begin(), url.end(), [](unsigned char c) { return c > ' ' && c != 127; });
}
