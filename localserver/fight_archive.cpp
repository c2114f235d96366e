/*
 * Keeps reports of fights in memory under new ids and plays them again for 9.0. keepReport
 * numbers, packs and stores a report and drops the oldest beyond 500, so an id may be forgotten
 * later; isReportKept tells whether it is still there. One lock guards the map, the queue of ids
 * and the counter.
 */
#include "localserver/fight_archive.h"

#include "engine/base/clock.h"
#include "engine/net/amf3.h"
#include "engine/net/deflate.h"
#include "localserver/local_server.h"

#include <deque>
#include <map>
#include <mutex>

// The last few hundred reports by their ids, packed: few are seen again.
static constexpr size_t MOST_REPORTS = 500;
struct Archive {
    std::mutex lock;
    std::map<std::string, std::string> reports;
    std::deque<std::string> inOrder;
    // Players keep ids longer than the server runs, so none comes twice.
    int64_t last = static_cast<int64_t>(wallClock());
};
static Archive& archive() {
    static Archive kept;
    return kept;
}

std::string keepReport(Value report) {
    std::lock_guard guard(archive().lock);
    const std::string id = "1-1-" + report["fightCause"].text() + "-" + std::to_string(++archive().last);
    // Set before packing, so that the report names its own id when it is played again.
    report.set("reportId", id);
    archive().reports[id] = deflated(Amf3::encode(report));
    archive().inOrder.push_back(id);
    if (archive().inOrder.size() > MOST_REPORTS) {
        archive().reports.erase(archive().inOrder.front());
        archive().inOrder.pop_front();
    }
    return id;
}

bool isReportKept(const std::string& id) {
    std::lock_guard guard(archive().lock);
    return archive().reports.contains(id);
}

void serveBattle(LocalServer& server) {
    server.on("9.0", [](Role& role, const Value& fields) {
        constexpr int UNKNOWN = 3;
        std::lock_guard guard(archive().lock);
        auto found = archive().reports.find(fields["reportId"].text());
        // An id that has made room or was never given gets a message instead of a report.
        if (found == archive().reports.end()) return Record{{"message", UNKNOWN}};
        constexpr size_t LARGEST = 10'000'000;
        role.push("9.100", Amf3::decode(inflated(found->second, LARGEST)));
        return Record();
    });
}
