/*
 * Lays out the counted blocks behind texts, lists and records. A Value holds a pointer to the
 * common base and its kind tells which block it is, so asText(), asList() and asRecord() check
 * nothing: the caller must have tested the kind.
 */
#pragma once

#include "engine/base/value.h"

#include <atomic>
#include <cstdlib>
#include <cstring>
#include <memory>
#include <unordered_map>
#include <vector>

// What the copies of a Value share. Only value.cpp and json.cpp look in here.
struct Value::Shared {
    // Starts at 1 for the Value that makes the block.
    std::atomic<uint32_t> refs{1};
};

struct Value::SharedText : Shared {
    uint32_t length = 0;

    static SharedText* make(std::string_view text) {
        // The characters lie right behind the head in the same allocation, without a closing zero.
        // As malloc made it, free() must end it, not delete.
        void* place = std::malloc(sizeof(SharedText) + text.size());
        auto* made = new (place) SharedText;
        made->length = static_cast<uint32_t>(text.size());
        if (!text.empty()) std::memcpy(static_cast<void*>(made + 1), text.data(), text.size());
        return made;
    }
    static void free(SharedText* text) { std::free(text); }
    std::string_view view() const { return {reinterpret_cast<const char*>(this + 1), length}; }
};

struct Value::SharedList : Shared {
    std::vector<Value> items;
};

struct Value::SharedRecord : Shared {
    std::vector<Entry> fields;

    Entry* find(std::string_view name) {
        if (fields.size() <= LOOKS_ALONG) {
            for (Entry& field : fields)
                if (field.name() == name) return &field;
            return nullptr;
        }
        // Only fields added since the last search are indexed. emplace() keeps the first of two
        // equal names, as the walk above does.
        for (; indexed < fields.size(); indexed++) places.emplace(fields[indexed].name(), indexed);
        auto found = places.find(name);
        return found == places.end() ? nullptr : &fields[found->second];
    }
    void remove(Entry* entry) {
        // Later fields move up by one, so the index starts over. It is cleared before the erase,
        // as its keys point into the names.
        places.clear();
        indexed = 0;
        fields.erase(fields.begin() + (entry - fields.data()));
    }

private:
    // Up to here a walk along the fields is faster than an index; a table of rows by key is far above it.
    static constexpr size_t LOOKS_ALONG = 32;
    std::unordered_map<std::string_view, size_t> places;
    size_t indexed = 0;
};

inline Value::SharedText& Value::asText() const {
    return static_cast<SharedText&>(*shared);
}
inline Value::SharedList& Value::asList() const {
    return static_cast<SharedList&>(*shared);
}
inline Value::SharedRecord& Value::asRecord() const {
    return static_cast<SharedRecord&>(*shared);
}
