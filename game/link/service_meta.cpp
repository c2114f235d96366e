/*
 * Holds the descriptions of the services in one map, which add fills and find reads by names like
 * "2.1".
 */
#include "game/link/service_meta.h"

#include "engine/base/error.h"

static std::map<std::string, Service, std::less<>>& table() {
    // Created at the first call, so it exists however early a service is added. The transparent
    // std::less<> lets find search by string_view.
    static std::map<std::string, Service, std::less<>> services;
    return services;
}

void ServiceMeta::add(const std::string& name, std::string desc, std::vector<std::string> ins,
                      std::vector<AnswerField> outs, int alsoDone) {
    size_t point = name.find('.');
    if (point == std::string::npos) throw Error("a service is named like \"2.1\", not \"" + name + "\"");
    std::string service = name.substr(0, point), event = name.substr(point + 1);
    Service made{service,        event,           name,    service + "__" + event, std::move(desc),
                 std::move(ins), std::move(outs), alsoDone};
    // emplace keeps an existing entry, so adding the same description again changes nothing, and
    // only a differing one fails.
    auto [found, isNew] = table().emplace(name, made);
    if (!isNew && found->second != made) throw Error("service " + name + " is described twice");
}

// The pointer stays valid while more services are added, because a std::map doesn't move its
// entries.
const Service* ServiceMeta::find(std::string_view name) {
    auto found = table().find(name);
    return found == table().end() ? nullptr : &found->second;
}
