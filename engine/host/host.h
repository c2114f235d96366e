#pragma once

#include "engine/base/value.h"

#include <functional>
#include <map>
#include <string>

// The device's native side: what it offers is called by name, and it calls the game back by name.
class Host {
public:
    virtual ~Host() = default;

    // Calls a method of one of its classes or objects. The arguments are a list, or a record where it takes
    // named ones. They may hold secrets, which no host writes to a log.
    virtual void call(const std::string& target, const std::string& method,
                      const Value& arguments = List{}) = 0;
    // Shows a web page outside the game. False when the address is no http or https one, or can't be shown.
    virtual bool openWebPage(const std::string& url) = 0;

    // Plays a film over the game, which nobody can pause, and calls "videoEnded" behind it. False where there
    // is no player for it.
    virtual bool playVideo(const std::string& file) = 0;

    // What the native side may call, with a list of arguments.
    std::map<std::string, std::function<void(const Value& arguments)>> callbacks;
    // Called by the native side, on the game thread: runs a callback. One that doesn't exist is logged.
    void raise(const std::string& callback, const Value& arguments = List{});
};

// Whether a browser may be given that address: http or https, and nothing in it but what an address is made
// of.
bool isWebAddress(const std::string& url);
