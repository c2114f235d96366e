#include "engine/net/http.h"

#include "engine/base/error.h"

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <curl/curl.h>
#include <filesystem>

namespace fs = std::filesystem;

// A page or an answer is small; more than this is none.
static constexpr size_t LARGEST_BODY = 32 << 20;
// How long a download may wait for the connection, and how long it may stand still, in seconds.
static constexpr long CONNECTED_WITHIN = 3, STALL_TIME = 15;
// How much of a frame a fast download may use.
static constexpr std::chrono::milliseconds FRAME_SHARE(4);

struct Http::Transfer {
    CURL* handle = curl_easy_init();
    std::weak_ptr<void> owner;
    Callback callback;
    HttpAnswer answer;
    bool done = false;

    // Only for a download.
    Progress progress;
    std::string path;
    std::FILE* file = nullptr;
    // How much an earlier try had brought, how much there is by now, and how much there may be.
    double before = 0, kept = 0, size = 0;
    // How much was told as progress.
    double told = -1;

    ~Transfer() {
        curl_easy_cleanup(handle);
        if (file) std::fclose(file);
    }

    long status() const {
        long status = 0;
        curl_easy_getinfo(handle, CURLINFO_RESPONSE_CODE, &status);
        return status;
    }

    std::string partPath() const { return path + ".part"; }

    bool write(const char* bytes, size_t count) {
        if (!file) {
            if (answer.body.size() + count > LARGEST_BODY) return false;
            answer.body.append(bytes, count);
            return true;
        }
        // An error page is no part of the file.
        if (status() != 200 && status() != 206) return true;
        // A server that can't go on in the middle sends the whole file again.
        if (status() == 200 && before > 0) {
            before = kept = 0;
            file = std::freopen(partPath().c_str(), "wb", file);
        }
        kept += static_cast<double>(count);
        if (isTooLarge()) return false;
        answer.isFull = !file || std::fwrite(bytes, 1, count, file) != count;
        return !answer.isFull;
    }

    bool isTooLarge() const { return kept > size; }

    void tellProgress() {
        curl_off_t received = 0, whole = 0;
        curl_easy_getinfo(handle, CURLINFO_SIZE_DOWNLOAD_T, &received);
        curl_easy_getinfo(handle, CURLINFO_CONTENT_LENGTH_DOWNLOAD_T, &whole);
        if (!progress || static_cast<double>(received) == told || received == 0) return;
        told = static_cast<double>(received);
        progress(before + told, whole > 0 ? before + static_cast<double>(whole) : 0);
    }

    void finish(CURLcode result) {
        done = true;
        if (result == CURLE_OK)
            answer.status = static_cast<int>(status());
        else
            answer.error = curl_easy_strerror(result);
        if (path.empty()) return;
        bool written = file && std::fclose(std::exchange(file, nullptr)) == 0;
        std::error_code error;
        // A part that the server has no end to is no part of this file, and neither is one with more.
        if (isTooLarge()) answer.error = "more than " + numberToString(size) + " bytes";
        if (status() == 416 || isTooLarge()) fs::remove(partPath(), error);
        if (!answer.ok()) return;
        if (written) fs::rename(partPath(), path, error);
        if (!written || error) answer = {.error = "can't write " + path, .isFull = true};
    }
};

// What is asked past any proxy: this machine, and what its owner names to all programs.
static std::string withoutProxy() {
    const std::string here = "localhost,127.0.0.1,::1";
    for (const char* name : {"no_proxy", "NO_PROXY"})
        if (const char* named = std::getenv(name))
            // By itself the star means everything.
            return named == std::string_view("*") ? named : here + "," + named;
    return here;
}

Http::Http() : multi((curl_global_init(CURL_GLOBAL_DEFAULT), curl_multi_init())), direct(withoutProxy()) {}

Http::~Http() {
    for (auto& transfer : transfers) curl_multi_remove_handle(multi, transfer->handle);
    transfers.clear();
    curl_multi_cleanup(multi);
}

Http::Transfer& Http::start(const std::string& url, const Lifetime& owner, Callback callback) {
    auto& transfer = *transfers.emplace_back(std::make_unique<Transfer>());
    transfer.owner = owner.watch();
    transfer.callback = std::move(callback);
    CURL* handle = transfer.handle;
    curl_easy_setopt(handle, CURLOPT_URL, url.c_str());
    curl_easy_setopt(handle, CURLOPT_PRIVATE, &transfer);
    curl_easy_setopt(handle, CURLOPT_PROTOCOLS_STR, "http,https");
    curl_easy_setopt(handle, CURLOPT_REDIR_PROTOCOLS_STR, "http,https");
    curl_easy_setopt(handle, CURLOPT_NOPROXY, direct.c_str());
    curl_easy_setopt(handle, CURLOPT_NOSIGNAL, 1L);
    // A name server that says nothing is waited for by a thread; the end of the request doesn't wait for
    // that.
    curl_easy_setopt(handle, CURLOPT_QUICK_EXIT, 1L);
    curl_easy_setopt(handle, CURLOPT_FOLLOWLOCATION, 1L);
    curl_easy_setopt(handle, CURLOPT_MAXREDIRS, 5L);
    curl_easy_setopt(handle, CURLOPT_WRITEDATA, &transfer);
    curl_easy_setopt(
        handle, CURLOPT_WRITEFUNCTION, +[](char* bytes, size_t, size_t size, Transfer* transfer) {
            return transfer->write(bytes, size) ? size : 0;
        });
    return transfer;
}

void Http::askPage(void* handle, double timeout) {
    // In whatever way the server compresses it.
    curl_easy_setopt(handle, CURLOPT_ACCEPT_ENCODING, "");
    curl_easy_setopt(handle, CURLOPT_TIMEOUT_MS, static_cast<long>(timeout * patience * 1000));
    curl_multi_add_handle(multi, handle);
}

void Http::get(const std::string& url, const Lifetime& owner, Callback callback, double timeout) {
    askPage(start(url, owner, std::move(callback)).handle, timeout);
}

void Http::post(const std::string& url, const Lifetime& owner, Callback callback, double timeout) {
    CURL* handle = start(url, owner, std::move(callback)).handle;
    curl_easy_setopt(handle, CURLOPT_POST, 1L);
    curl_easy_setopt(handle, CURLOPT_POSTFIELDSIZE, 0L);
    curl_easy_setopt(handle, CURLOPT_POSTFIELDS, "");
    curl_easy_setopt(handle, CURLOPT_POSTREDIR, CURL_REDIR_POST_ALL);
    askPage(handle, timeout);
}

void Http::download(const std::string& url, const std::string& path, double size, const Lifetime& owner,
                    Progress progress, Callback callback) {
    Transfer& transfer = start(url, owner, std::move(callback));
    CURL* handle = transfer.handle;
    transfer.path = path;
    transfer.size = size;
    transfer.progress = std::move(progress);
    std::error_code ignored;
    fs::create_directories(fs::path(path).parent_path(), ignored);
    transfer.file = std::fopen(transfer.partPath().c_str(), "ab");
    if (!transfer.file) {
        transfer.answer = {.error = "can't write " + transfer.partPath(), .isFull = true};
        transfer.done = true;
        return;
    }
    const auto before = fs::file_size(transfer.partPath(), ignored);
    if (!ignored && before > 0) {
        transfer.before = transfer.kept = static_cast<double>(before);
        curl_easy_setopt(handle, CURLOPT_RANGE, (std::to_string(before) + "-").c_str());
    }
    curl_easy_setopt(handle, CURLOPT_BUFFERSIZE, 256L * 1024);
    curl_easy_setopt(handle, CURLOPT_CONNECTTIMEOUT, CONNECTED_WITHIN);
    curl_easy_setopt(handle, CURLOPT_LOW_SPEED_LIMIT, 1L);
    curl_easy_setopt(handle, CURLOPT_LOW_SPEED_TIME, STALL_TIME);
    curl_multi_add_handle(multi, handle);
}

void Http::poll() {
    if (transfers.empty()) return;
    std::erase_if(transfers, [this](auto& transfer) {
        if (!transfer->owner.expired()) return false;
        curl_multi_remove_handle(multi, transfer->handle);
        return true;
    });

    const auto until = std::chrono::steady_clock::now() + FRAME_SHARE;
    int ready = 0;
    do {
        int running;
        curl_multi_perform(multi, &running);
        curl_multi_wait(multi, nullptr, 0, 0, &ready);
    } while (ready > 0 && std::chrono::steady_clock::now() < until);
    int left;
    while (CURLMsg* message = curl_multi_info_read(multi, &left)) {
        if (message->msg != CURLMSG_DONE) continue;
        CURL* handle = message->easy_handle;
        CURLcode result = message->data.result;
        Transfer* transfer = nullptr;
        curl_easy_getinfo(handle, CURLINFO_PRIVATE, &transfer);
        transfer->finish(result);
        curl_multi_remove_handle(multi, handle);
    }

    // A callback may start requests and end owners, so the walk goes over lists of its own.
    std::vector<Transfer*> all;
    std::vector<std::unique_ptr<Transfer>> done;
    for (auto& transfer : transfers) {
        all.push_back(transfer.get());
        if (transfer->done) done.push_back(std::move(transfer));
    }
    std::erase(transfers, nullptr);
    for (Transfer* transfer : all)
        if (!transfer->owner.expired()) guarded("progress of a download", [&] { transfer->tellProgress(); });
    for (auto& transfer : done)
        if (!transfer->owner.expired())
            guarded("answer to a request", [&] { transfer->callback(transfer->answer); });
}

std::string urlEncode(std::string_view text) {
    static constexpr char DIGITS[] = "0123456789ABCDEF";
    std::string encoded;
    for (char c : text) {
        auto byte = static_cast<unsigned char>(c);
        if ((c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || (c >= '0' && c <= '9') ||
            std::string_view("-_.~").find(c) != std::string_view::npos)
            encoded += c;
        else
            encoded += {'%', DIGITS[byte >> 4], DIGITS[byte & 15]};
    }
    return encoded;
}

std::string urlQuery(const Value& fields) {
    std::string query;
    for (const Value::Entry& field : fields.fields())
        query += (query.empty() ? "" : "&") + urlEncode(field.name()) + "=" + urlEncode(field.value.text());
    return query;
}
