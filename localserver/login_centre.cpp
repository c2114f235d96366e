/*
 * Answers the game client over HTTP on the loopback address, with registration, the server list,
 * update packs and a notice page. `start` adds the pages, binds the port on the caller's thread
 * and then listens on a thread of its own, which `stop` ends. Pages run on pool threads while
 * other code calls the public methods, so what they share lies behind one lock. That lock is
 * recursive because a page already holds it when it calls `ticketFor`. A login turns a checked
 * password into a ticket, which `accountOf` later turns back into the account.
 */
#include "localserver/login_centre.h"

#include "engine/base/error.h"
#include "engine/base/files.h"
#include "engine/base/json.h"

#include <algorithm>
#include <crypt.h>
#include <cstring>
#include <filesystem>
#include <httplib.h>
#include <random>

namespace fs = std::filesystem;

static constexpr const char* HOST = "127.0.0.1";
static constexpr size_t MOST_REMEMBERED = 1000;

// Gives 32 hexadecimal digits. 16 divides the range of `random_device`, so the remainder favours
// no digit.
static std::string randomTicket() {
    std::random_device random;
    std::string ticket;
    for (int i = 0; i < 32; i++) ticket += "0123456789abcdef"[random() % 16];
    return ticket;
}

// What is kept of a password. `salt` is the kept text that it is compared with, or a new one.
static std::string locked(const std::string& password, const std::string& salt = {}) {
    // `crypt_r` works in this buffer and returns a pointer into it. It has to be zeroed first, and
    // being local it is shared with no other thread; the result is copied into the returned string
    // before it goes.
    crypt_data data{};
    char fresh[CRYPT_GENSALT_OUTPUT_SIZE];
    // "$6$" picks SHA-512, 0 its usual cost, and the null pointer lets the library fetch the
    // random bytes itself.
    crypt_gensalt_rn("$6$", 0, nullptr, 0, fresh, sizeof fresh);
    // A kept text begins with its own method and salt, so hashing the right password with it as
    // salt gives the very same text again. `listed` relies on that.
    return crypt_r(password.c_str(), salt.empty() ? fresh : salt.c_str(), &data);
}

// At most nine digits, so 999999999 is the largest and `std::stoi` can neither overflow nor throw
// on what passes here.
static bool isVersion(const std::string& name) {
    return !name.empty() && name.size() < 10 &&
           std::all_of(name.begin(), name.end(), [](char c) { return c >= '0' && c <= '9'; });
}

LoginCentre::LoginCentre() = default;

LoginCentre::~LoginCentre() {
    stop();
}

// Binding happens before the thread exists, so a taken port throws to the caller. The wait at the
// end means that clients can connect once this returns, and that a `stop` right after it finds a
// running server.
void LoginCentre::start(int wantedPort, int newGamePort) {
    server = std::make_unique<httplib::Server>();
    // Otherwise stopping waits for clients that keep their connection.
    server->set_keep_alive_max_count(1);
    // Who connects and says nothing, or only half of it, keeps nobody waiting for long.
    server->new_task_queue = [] { return new httplib::ThreadPool(32); };
    constexpr time_t LONGEST_SILENCE = 10;
    server->set_keep_alive_timeout(LONGEST_SILENCE);
    server->set_read_timeout(LONGEST_SILENCE);
    // What a program left behind that has ended keeps nobody out, and one that is there does.
    server->set_socket_options([](auto socket) {
        const int yes = 1;
        setsockopt(socket, SOL_SOCKET, SO_REUSEADDR, &yes, sizeof yes);
    });
    // The pages have to be there before the thread listens, since httplib reads its list of
    // handlers without a lock.
    addPages();
    if (wantedPort == 0)
        port = server->bind_to_any_port(HOST);
    else if (server->bind_to_port(HOST, wantedPort))
        port = wantedPort;
    else
        throw Error("port " + std::to_string(wantedPort) +
                    " is taken by another program; end that one first");
    // Written before the thread starts, so the pages see it without a lock.
    gamePort = newGamePort;
    thread = std::thread([this] { server->listen_after_bind(); });
    while (!server->is_running()) std::this_thread::yield();
}

void LoginCentre::stop() {
    // Nothing to end if it never started or was stopped already, so the destructor may call this
    // again.
    if (!thread.joinable()) return;
    // Has to come first: a page that is held back waits on a pool thread, and the join below would
    // wait for it forever.
    release();
    server->stop();
    thread.join();
}

std::string LoginCentre::getAddress() const {
    return std::string("http://") + HOST + ":" + std::to_string(port) + "/";
}

void LoginCentre::addAccount(const std::string& name, const std::string& password) {
    std::lock_guard guard(lock);
    // Hashed with a new salt each time, so the same password added twice leaves two different
    // texts.
    passwords.set(name, locked(password));
}

Value LoginCentre::getAccounts() const {
    std::lock_guard guard(lock);
    return passwords.copy();
}

// Takes what `getAccounts` gave. The texts are stored as they come, so they have to be hashed
// already.
void LoginCentre::addAccounts(const Value& accounts) {
    std::lock_guard guard(lock);
    passwords.merge(accounts);
}

Value LoginCentre::ticketFor(const std::string& account) {
    std::lock_guard guard(lock);
    return Record{{"uniqueKey", tickets[account] = randomTicket()}, {"playerKey", account}};
}

// Tickets are kept by account, so this walks through them all. A ticket that a newer login
// replaced finds nobody.
std::string LoginCentre::accountOf(std::string_view ticket) const {
    std::lock_guard guard(lock);
    for (auto& [account, known] : tickets)
        if (known == ticket) return account;
    return "";
}

void LoginCentre::setPacks(std::string folder) {
    std::lock_guard guard(lock);
    packs = std::move(folder);
}

void LoginCentre::breakPack(std::string name) {
    std::lock_guard guard(lock);
    breaking = std::move(name);
}

void LoginCentre::spoil(std::optional<Page> page) {
    std::lock_guard guard(lock);
    spoilt = std::move(page);
}

void LoginCentre::hold() {
    std::lock_guard guard(lock);
    holding = true;
}

void LoginCentre::release() {
    std::lock_guard guard(lock);
    holding = false;
    released.notify_all();
}

bool LoginCentre::isHolding() const {
    std::lock_guard guard(lock);
    return holding;
}

std::vector<LoginCentre::Request> LoginCentre::received() const {
    std::lock_guard guard(lock);
    return {requests.begin(), requests.end()};
}

void LoginCentre::addPages() {
    // Wraps a method as a page for posted forms. The handler outlives this function, so it keeps
    // its own copy of `page`; null stands for an empty answer.
    auto answer = [this](const char* path, Value (LoginCentre::*page)(const Value&)) {
        server->Post(path, [=, this](const httplib::Request& request, httplib::Response& response) {
            Value fields = Record();
            for (auto& [name, value] : request.params) fields.set(name, value);
            std::unique_lock guard(lock);
            // Noted before the answer is held back, so `received` shows a request that is still
            // waiting.
            requests.push_back({request.path, fields});
            if (requests.size() > MOST_REMEMBERED) requests.pop_front();
            // Worked out before the wait, so a held or spoilt registration has still made its
            // account.
            Page answer{.body = page ? writeJson((this->*page)(fields)) : ""};
            // Waiting gives the lock up one level only. It is held just once here, so other pages
            // and `release` can get in meanwhile.
            released.wait(guard, [this] { return !holding; });
            if (spoilt) answer = *spoilt;
            response.status = answer.status;
            if (!answer.breaksOff) return response.set_content(answer.body, "text/plain; charset=utf-8");
            // Promises one byte more than the body and then sends none, so the client sees the
            // connection end early even when the body is empty.
            response.set_content_provider(answer.body.size() + 1, "text/plain",
                                          [](size_t, size_t, httplib::DataSink&) { return false; });
        });
    };
    answer("/zq_center/reg.do", &LoginCentre::registered);
    answer("/zq_center/servers.do", &LoginCentre::listed);
    answer("/zq_center/versions.do", &LoginCentre::offered);
    answer("/zq_center/log.do", nullptr);

    server->Get("/plus/list.php", [](const httplib::Request&, httplib::Response& response) {
        Files files;
        files.setSearchPaths({SOURCE_FOLDER});
        response.set_content(files.require("localserver/notice.html"), "text/html; charset=utf-8");
    });
    // The pattern takes "10013.zip" and "10013.a.zip" but no slash, so the name is that of a file
    // directly in the pack folder.
    server->Get(R"(/packs/(\d+(?:\.\w+)?\.zip))",
                [this](const httplib::Request& request, httplib::Response& response) {
                    std::lock_guard guard(lock);
                    Files files;
                    files.setSearchPaths({packs + "/"});
                    const std::string name = request.matches[1];
                    // Shared with the provider below, which runs after this handler has returned
                    // and its lock is gone. A missing pack and an empty one both end as 404.
                    auto pack = std::make_shared<std::string>(files.read(name).value_or(""));
                    if (packs.empty() || pack->empty()) {
                        response.status = 404;
                        return;
                    }
                    const bool breaks = name == breaking;
                    if (breaks) breaking.clear();
                    // Of 1001 bytes a broken download sends 501, while the promised length stays
                    // 1001. `breaking` is cleared by then, so the next try gets the whole pack.
                    const size_t end = breaks ? (pack->size() + 1) / 2 : pack->size();
                    response.set_content_provider(
                        pack->size(), "application/zip",
                        [pack, end](size_t from, size_t length, httplib::DataSink& sink) {
                            if (from >= end) return false;
                            return sink.write(pack->data() + from, std::min(length, end - from));
                        });
                });
}

Value LoginCentre::registered(const Value& fields) {
    const std::string account = fields["account"].text(), password = fields["passWord"].text();
    const bool readable = std::all_of(account.begin(), account.end(), [](char c) {
        return static_cast<unsigned char>(c) >= 0x80 || std::isalnum(c) || std::strchr("_-.@", c);
    });
    // Later checks overrule earlier ones: an empty name counts as readable but still ends as "4".
    // An account is made only if "1" is left.
    const char* message = "1";
    if (passwords.has(account)) message = "2";
    if (!readable) message = "3";
    if (account.empty() || password.empty()) message = "4";
    if (*message == '1') passwords.set(account, locked(password));
    return Record{{"message", message}};
}

Value LoginCentre::listed(const Value& fields) {
    std::string account = fields["account"].text();
    const std::string known = passwords[account].text();
    // An unknown account has no kept text and is turned away before anything is hashed.
    bool welcome = !known.empty() && locked(fields["passWord"].text(), known) == known;
    if (!fields.has("account")) {
        // The other channels vouch for their players themselves; there is none to ask on this machine. So
        // theirs are accounts apart, by a mark that no registered name has.
        for (const char* name : {"userId", "sid", "access_token", "authtoken"})
            if (account.empty()) account = fields[name].text();
        welcome = !account.empty();
        account = "channel:" + account;
    }
    if (!welcome) return Record{{"message", "fail"}};
    auto server = [this](int key, const char* name) {
        return Record{{"serverKey", key},
                      {"serverName", name},
                      {"serverUrl", HOST},
                      {"socketPort", gamePort},
                      {"serverStatus", !isMaintained(key)}};
    };
    return Record{{"message", "success"},
                  {"servers", List{server(1, "一区 云起"), server(2, "二区 听雨"), server(3, "三区 望月")}},
                  {"player", ticketFor(account)}};
}

Value LoginCentre::offered(const Value& fields) {
    // "10013.zip", or "10013.a.zip" and "10013.b.zip".
    std::vector<std::tuple<int, std::string, size_t>> found;
    // With an error code the iterator of a missing or unset folder is simply empty instead of
    // throwing, so no files are offered.
    std::error_code error;
    for (auto& entry : fs::directory_iterator(packs, error)) {
        const std::string name = entry.path().filename(), version = name.substr(0, name.find('.'));
        // For a client at 10012 both "10013.a.zip" and "10013.b.zip" count, but "10012.zip" does
        // not. `isVersion` has to come before `std::stoi`, which throws on other names.
        if (entry.path().extension() == ".zip" && isVersion(version) &&
            std::stoi(version) > fields["cver"].integer())
            found.emplace_back(std::stoi(version), name, entry.file_size());
    }
    // Sorts by number first and then by name, so 9999 comes before 10013, which names alone would
    // turn round.
    std::ranges::sort(found);
    Value files = List();
    for (auto& [version, name, size] : found) files.add(List{name, size});
    return Record{{"message", "success"}, {"files", files}, {"directory", getAddress() + "packs"}};
}
