#pragma once

#include "engine/host/host.h"

#include <string>
#include <vector>

// A native side for tests: it remembers every call and does nothing. raise() plays what it would call back.
class RecordingHost : public Host {
public:
    struct Call {
        std::string target, method;
        Value arguments;
    };
    std::vector<Call> calls;
    std::vector<std::string> pages, videos;
    // It has a player for films, as phones do.
    bool playsVideos = false;

    void call(const std::string& target, const std::string& method, const Value& arguments) override {
        calls.push_back({target, method, arguments.copy()});
    }
    bool openWebPage(const std::string& url) override {
        if (!isWebAddress(url)) return false;
        pages.push_back(url);
        return true;
    }
    bool playVideo(const std::string& file) override {
        if (playsVideos) videos.push_back(file);
        return playsVideos;
    }
    // The last call of that method, or nothing.
    const Call* last(std::string_view method) const {
        for (size_t i = calls.size(); i-- > 0;)
            if (calls[i].method == method) return &calls[i];
        return nullptr;
    }
};
