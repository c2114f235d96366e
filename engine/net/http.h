#pragma once

#include "engine/base/lifetime.h"
#include "engine/base/value.h"

#include <functional>
#include <memory>
#include <string>
#include <vector>

// What became of a request. Status 0: the transfer itself failed, and `error` says why.
struct HttpAnswer {
    int status = 0;
    std::string body;
    std::string error;
    // The device took no more of a download.
    bool isFull = false;
    bool ok() const { return status >= 200 && status <= 206; }
};

// Requests over HTTP and HTTPS that never make the game wait. Each is answered exactly once, in poll(); one
// whose owner is gone ends without an answer. Certificates are verified.
class Http {
public:
    using Callback = std::function<void(const HttpAnswer&)>;
    // How many bytes of the whole are there; the whole is 0 while it isn't known.
    using Progress = std::function<void(double received, double whole)>;

    Http();
    ~Http();
    Http(const Http&) = delete;

    // How many times as long as asked an answer may take, for a machine that is busy with other things.
    double patience = 1;

    void get(const std::string& url, const Lifetime& owner, Callback callback, double timeout = 5);
    // Posts an empty body: what is sent stands in the address.
    void post(const std::string& url, const Lifetime& owner, Callback callback, double timeout = 5);
    // Fetches a file of so many bytes; one that brings more ends there, as no such file. What arrived before
    // a break waits in `path`.part, and the next download of the same path goes on from there.
    void download(const std::string& url, const std::string& path, double size, const Lifetime& owner,
                  Progress progress, Callback callback);

    // Called once a frame: moves bytes and calls back.
    void poll();
    // Whether any request still waits for its answer.
    bool busy() const { return !transfers.empty(); }

private:
    struct Transfer;
    Transfer& start(const std::string& url, const Lifetime& owner, Callback callback);
    void askPage(void* handle, double timeout);

    void* multi;
    // The hosts that are asked past any proxy.
    const std::string direct;
    std::vector<std::unique_ptr<Transfer>> transfers;
};

// A text as it may stand in an address.
std::string urlEncode(std::string_view text);
// The fields of a record as "name=value&name=value", encoded.
std::string urlQuery(const Value& fields);
