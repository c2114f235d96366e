/*
 * Keeps passwords in the desktop's key ring without making the game thread wait long for it. get
 * and set work on a copy in memory and put a job in a queue; one worker thread takes the jobs in
 * order, calls libsecret with the lock released and writes the outcome back. Both sides share one
 * locked state and one condition variable, which signals new jobs, answers, closing and the
 * worker's end. A text counts as kept only once the key ring has given it or taken it.
 */
#include "engine/host/credentials.h"

#include "engine/base/log.h"

#include <libsecret/secret.h>

#include <chrono>
#include <condition_variable>
#include <deque>
#include <mutex>
#include <optional>
#include <set>
#include <thread>

using namespace std::chrono_literals;

// The service may be asking for the key ring's password right now: the game goes on without an answer, and at
// the end unfinished writes are given a moment.
static constexpr auto LONGEST_WAIT = 300ms;
static constexpr auto LONGEST_END = 1s;

// Built on first use. The braces zero the whole struct, so the attribute list ends after "key", as
// libsecret needs to find its end.
static const SecretSchema& schema() {
    static const SecretSchema made = [] {
        SecretSchema schema{};
        schema.name = "zq.Credentials";
        schema.attributes[0] = {"key", SECRET_SCHEMA_ATTRIBUTE_STRING};
        return schema;
    }();
    return made;
}

namespace {

// The desktop's secret service. It answers over D-Bus whenever it likes, so a thread of its own speaks with
// it.
class SystemCredentials : public Credentials {
public:
    SystemCredentials() : shared(std::make_shared<Shared>()), thread(work, shared) {}

    // Closing doesn't drop queued jobs: the worker leaves its loop only when the queue is empty.
    // It gets a second for that; then the running call is cancelled, and 300 ms more are given for
    // it to return.
    ~SystemCredentials() override {
        std::unique_lock guard(shared->lock);
        shared->closing = true;
        shared->changed.notify_all();
        auto over = [this] { return shared->over; };
        if (!shared->changed.wait_for(guard, LONGEST_END, over)) {
            g_cancellable_cancel(shared->cancel);
            shared->changed.wait_for(guard, LONGEST_WAIT, over);
        }
        // A worker that is still stuck is let go, since join would hold up the end of the client
        // for as long as the service is silent. It can go on because it holds its own pointer to
        // the shared state.
        shared->over ? guard.unlock(), thread.join() : thread.detach();
    }

    // Waits at most 300 ms, and only the first time a key is asked for. If the service answers
    // after two seconds, this call gives "" and a call made after that gives the text, since the
    // worker still files it in known.
    std::string get(const std::string& key) override {
        std::unique_lock guard(shared->lock);
        // insert comes first so that the key is marked as asked even when set has already made it
        // known. That way each key is read from the storage once at most.
        if (shared->asked.insert(key).second && !shared->known.contains(key)) {
            shared->jobs.push_back({key, std::nullopt});
            shared->changed.notify_all();
            shared->changed.wait_for(guard, LONGEST_WAIT, [&] { return shared->known.contains(key); });
        }
        auto found = shared->known.find(key);
        return found == shared->known.end() ? std::string() : found->second;
    }

    // The new text can be read at once, before the key ring has it. The key leaves kept here and
    // comes back only when the worker has stored this very text, so isKept is false in between.
    void set(const std::string& key, const std::string& text) override {
        std::lock_guard guard(shared->lock);
        shared->known[key] = text;
        shared->kept.erase(key);
        shared->jobs.push_back({key, text});
        shared->changed.notify_all();
    }

    bool isKept(const std::string& key) override {
        std::lock_guard guard(shared->lock);
        return shared->kept.contains(key);
    }

private:
    // Something to read, or to write.
    struct Job {
        std::string key;
        // Nothing means read, an empty text means clear the key, and any other text is stored.
        std::optional<std::string> text;
    };
    // Owned by the object and by the worker together, so it lasts until the later of the two is
    // done. The lock guards all of it but cancel, which is set once and used without the lock.
    struct Shared {
        ~Shared() { g_object_unref(cancel); }
        std::mutex lock;
        std::condition_variable changed;
        std::deque<Job> jobs;
        std::map<std::string, std::string> known;
        // Keys that get has been called with, whether or not an answer has come.
        std::set<std::string> asked;
        // What lies in the storage as it is known here.
        std::set<std::string> kept;
        // closing is set by the destructor to ask for the end; over is the worker's reply that it
        // touches nothing more.
        bool closing = false, over = false;
        GCancellable* cancel = g_cancellable_new();
    };

    // Runs on the worker thread. It takes the shared state by value, because the object may be
    // gone before it returns.
    static void work(std::shared_ptr<Shared> shared) {
        std::unique_lock guard(shared->lock);
        while (true) {
            shared->changed.wait(guard, [&] { return shared->closing || !shared->jobs.empty(); });
            // The wait ends with an empty queue only when closing is set, so this is the one way
            // out, and writes queued before the end still get their turn.
            if (shared->jobs.empty()) break;
            Job job = std::move(shared->jobs.front());
            shared->jobs.pop_front();
            // The key ring may take as long as it likes, for instance while it asks for its
            // password. With the lock held, get and set would stand still for that time.
            guard.unlock();
            const std::string stored = perform(job, shared->cancel);
            guard.lock();
            // What was written meanwhile is newer.
            if (!job.text) shared->known.try_emplace(job.key, stored);
            // A write that was overtaken doesn't count: if "a" was stored while set already put
            // "b" in known, the two differ and the key stays out of kept until "b" is stored too.
            // Failed calls and cleared keys give "" and never count.
            if (!stored.empty() && shared->known[job.key] == stored) shared->kept.insert(job.key);
            shared->changed.notify_all();
        }
        shared->over = true;
        shared->changed.notify_all();
    }

    // Gives what lies in the storage then.
    static std::string perform(const Job& job, GCancellable* cancel) {
        GError* error = nullptr;
        std::string found;
        const char* key = job.key.c_str();
        if (!job.text) {
            // A null without an error means that the key ring has no such entry; found then stays
            // empty, as it does after a failure. The text belongs to libsecret's allocator and has
            // to go back through its own free function.
            if (char* text = secret_password_lookup_sync(&schema(), cancel, &error, "key", key, nullptr)) {
                found = text;
                secret_password_free(text);
            }
        } else if (job.text->empty()) {
            secret_password_clear_sync(&schema(), cancel, &error, "key", key, nullptr);
        } else {
            // found is filled only on success, so that a refused write doesn't look kept to the
            // worker.
            if (secret_password_store_sync(&schema(), SECRET_COLLECTION_DEFAULT, "云起", job.text->c_str(),
                                           cancel, &error, "key", key, nullptr))
                found = *job.text;
        }
        if (error) {
            logOnce(std::string("passwords are forgotten when the client ends: ") + error->message);
            g_error_free(error);
        }
        return found;
    }

    // Has to be declared before thread: members are made in this order, and the thread is started
    // with a copy of this pointer.
    std::shared_ptr<Shared> shared;
    std::thread thread;
};

} // namespace

std::unique_ptr<Credentials> Credentials::make() {
    return std::make_unique<SystemCredentials>();
}
