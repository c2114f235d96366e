#include "localserver/fight_archive.h"

#include "engine/net/amf3.h"
#include "engine/net/deflate.h"
#include "localserver/local_server.h"

#include <map>
#include <mutex>

// Every report by its id, packed: they are many, and few are seen again.
struct Archive {
    std::mutex lock;
    std::map<std::string, std::string> reports;
};
static Archive& archive() {
    static Archive kept;
    return kept;
}

std::string keepReport(Value report) {
    std::lock_guard guard(archive().lock);
    const std::string id =
        "1-1-" + report["fightCause"].text() + "-" + std::to_string(archive().reports.size() + 1);
    report.set("reportId", id);
    archive().reports[id] = deflated(Amf3::encode(report));
    return id;
}

void serveBattle(LocalServer& server) {
    server.on("9.0", [](Role& role, const Value& fields) {
        constexpr int UNKNOWN = 3;
        std::lock_guard guard(archive().lock);
        auto found = archive().reports.find(fields["reportId"].text());
        if (found == archive().reports.end()) return Record{{"message", UNKNOWN}};
        constexpr size_t LARGEST = 10'000'000;
        role.push("9.100", Amf3::decode(inflated(found->second, LARGEST)));
        return Record();
    });
}
