#pragma once

#include "engine/base/value.h"

#include <map>
#include <string>
#include <string_view>
#include <vector>

// One value of an answer: a plain name, or a list whose elements have values of their own.
struct AnswerField {
    AnswerField(const char* name) : key(name) {}
    AnswerField(std::string_view key, std::vector<AnswerField> meta)
        : key(key), isList(true), meta(std::move(meta)) {}
    bool operator==(const AnswerField&) const = default;

    Value key;
    bool isList = false;
    std::vector<AnswerField> meta;
};

inline AnswerField listOf(std::string_view key, std::vector<AnswerField> meta) {
    return {key, std::move(meta)};
}

// One request or push: its numbers, and its fields in the order in which the server reads and writes them.
struct Service {
    bool operator==(const Service&) const = default;

    std::string service, event;
    // "2.1", as requests name it, and "2__1", as answers and pushes are told apart.
    std::string name, identifier;
    std::string desc;
    std::vector<std::string> ins;
    std::vector<AnswerField> outs;
    // A result code besides 1 that is no refusal: what was asked for had been done already.
    int alsoDone = 1;
    bool isDone(const Value& code) const { return code == 1 || code == alsoDone; }
};

// The server exchanges lists without names; this table gives every service its field names. Each room hands
// over its own at the start:
//
//     ServiceMeta::add("2.1", "创建角色", {"name", "sex"},
//                      {"message", listOf("roles", {"id", "name", "level"})});
//
// Events from 100 on are pushes and have no request fields.
namespace ServiceMeta {

// Fails with an Error when another room described the same service differently.
void add(const std::string& name, std::string desc, std::vector<std::string> ins,
         std::vector<AnswerField> outs, int alsoDone = 1);
// The entry of "2.1", or nullptr.
const Service* find(std::string_view name);

} // namespace ServiceMeta
