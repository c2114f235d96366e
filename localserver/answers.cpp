/*
 * Loads the local server's canned answers: readAnswers() parses each file of the answers folder as
 * JSON, lets withMoments() turn its relative times into real ones, and merges the results into one
 * Value.
 */
#include "engine/base/files.h"
#include "engine/base/json.h"
#include "localserver/local_server.h"

#include <filesystem>

// Puts the moment that a text like "now-2h" stands for in its place: activities run and mails are new
// whenever the server starts.
static Value withMoments(const Value& value, double now) {
    if (value.isList()) {
        Value list = List();
        for (const Value& item : value.items()) list.add(withMoments(item, now));
        return list;
    }
    if (value.isRecord()) {
        Value record = Record();
        for (const Value::Entry& field : value.fields())
            record.append(field.key, withMoments(field.value, now));
        return record;
    }
    // A bare "now" keeps the amount 0, and without a unit minutes are meant. "now-2h" gives now -
    // 2 * 60000 * 60, which is 7200000 milliseconds ago.
    if (!value.view().starts_with("now")) return value;
    constexpr double MINUTE = 60000;
    double amount = 0;
    char unit = 'm';
    std::sscanf(value.text().c_str(), "now%lf%c", &amount, &unit);
    return now + amount * MINUTE * (unit == 'd' ? 24 * 60 : unit == 'h' ? 60 : 1);
}

Value LocalServer::readAnswers() {
    Value answers;
    Files files;
    for (auto& file : std::filesystem::directory_iterator(SOURCE_FOLDER "localserver/answers")) {
        const std::string path = file.path();
        answers.merge(withMoments(readJson(files.require(path), path), realNow()));
    }
    return answers;
}
