/*
 * Writes lines to standard error and collects them until takeLog() fetches them. One lock guards
 * the collected text, the mute switch and the lines that logOnce() has seen, so several threads
 * can log at once.
 */
#include "engine/base/log.h"

#include <cstdio>
#include <mutex>
#include <set>
#include <utility>

static std::mutex lock;
static std::string kept;
static bool isMuted = false;
// What tests can take back is bounded, so that a long game doesn't collect its log in memory.
static constexpr size_t MOST_KEPT = 64 * 1024;

static void write(std::string_view mark, std::string_view line) {
    std::lock_guard guard(lock);
    // Checked before adding, so the last line may go beyond the limit; the next one then drops all
    // that was kept.
    if (kept.size() > MOST_KEPT) kept.clear();
    kept.append(mark).append(line).append("\n");
    if (!isMuted)
        std::fprintf(stderr, "%.*s%.*s\n", int(mark.size()), mark.data(), int(line.size()), line.data());
}

void logInfo(std::string_view line) {
    write("", line);
}
void logError(std::string_view line) {
    write("error: ", line);
}

void logOnce(std::string_view line) {
    static std::set<std::string, std::less<>> seen;
    {
        // The block lets go of the lock before write() takes it again, as a std::mutex can't be
        // locked twice by one thread.
        std::lock_guard guard(lock);
        if (!seen.emplace(line).second) return;
    }
    write("", line);
}

std::string takeLog() {
    std::lock_guard guard(lock);
    return std::exchange(kept, {});
}

void muteLog(bool muted) {
    std::lock_guard guard(lock);
    isMuted = muted;
}
