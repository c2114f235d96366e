#pragma once

#include "engine/host/host.h"

// The native side of a desktop, which has no channel, no payment, no voice chat and no player for films: it
// shows web pages in the browser and knows what machine this is. Every other call is logged once and does
// nothing.
class DesktopHost : public Host {
public:
    void call(const std::string& target, const std::string& method, const Value& arguments) override;
    bool openWebPage(const std::string& url) override;
    bool playVideo(const std::string&) override { return false; }
};
