/*
 * Holds two jobs of the link to the server against the plainest code that does the same: decoding
 * a packed answer with 500 partners, and telling an event to 50 listeners. Both decoders start
 * from the same packed bytes and the same list of fields, and end with named records. Both ways of
 * telling add the same number to a sum, so the difference is the price of the engine's own
 * machinery.
 */
#include "engine/net/amf3.h"
#include "engine/net/deflate.h"
#include "game/link/service_helper.h"
#include "game/session/messager_center.h"
#include "game/session/rooms.h"

#include <benchmark/benchmark.h>
#include <nlohmann/json.hpp>
#include <zlib.h>

// --- An answer with 500 partners

static const std::string& answerWithPartners() {
    // Built at the first call and kept, so later calls cost next to nothing and both sides unpack
    // the same bytes.
    static const std::string packed = [] {
        Value partners = List();
        for (int i = 0; i < 500; i++) {
            Value partner = List();
            // The numbers run from 0 to 499 * 37 + 21 * 1001 = 39484, so the answer holds integers
            // of one, two and three bytes.
            for (int field = 0; field < 22; field++) partner.add(i * 37 + field * 1001);
            partner.add(List{Value(List{i, 101, 5}), List{i + 1, 102, 3}});
            partners.add(partner);
        }
        // The partners lie in the third item of the outer list, which is why the plain side goes
        // on with answer[2].
        return deflated(Amf3::encode(List{"2", "108", List{1, partners, 1001}}));
    }();
    return packed;
}

// Its fields; both sides read them from here.
static const std::vector<AnswerField>& partnerFields() {
    // The description of the answer is there only once the rooms are installed; the second look
    // relies on that.
    if (!ServiceMeta::find("2.108")) installRooms();
    return ServiceMeta::find("2.108")->outs;
}

static void decodePartners(benchmark::State& state) {
    // Called for its effect: the rooms are installed before the clock runs.
    partnerFields();
    for (auto _ : state) {
        auto answer = ServiceHelper::parseOut(Amf3::decode(inflated(answerWithPartners(), 1 << 24)));
        benchmark::DoNotOptimize(answer.data);
    }
}
BENCHMARK(decodePartners)->Unit(benchmark::kMicrosecond);

// The plainest way to the same records: zlib, one function that turns the bytes into the JSON library's
// values, and one that gives the fields their names.
namespace {
using nlohmann::json;

// Reads forward only: at points to the next unread byte, and each method leaves it behind what it
// has read. The bytes belong to the caller.
struct PlainReader {
    const unsigned char* at;

    // Seven bits a byte, the highest bit telling that more follow; a fourth byte gives all its
    // eight, which makes 29. The bytes 0x87 0x69 give 7 * 128 + 105 = 1001. No sign is restored,
    // which suits the answer above, as it has no negative numbers.
    unsigned integer() {
        unsigned value = 0;
        for (int i = 0; i < 3; i++) {
            value = value << 7 | (*at & 0x7f);
            if (!(*at++ & 0x80)) return value;
        }
        return value << 8 | *at++;
    }
    json value() {
        // 4 is an integer and 6 a text; whatever else comes is read as a list, the only other kind
        // in this answer.
        const int kind = *at++;
        if (kind == 4) return integer();
        // The lowest bit says that the content follows here and is no part of the length: 1001
        // stands for 500 items.
        unsigned length = integer() >> 1;
        if (kind == 6) {
            std::string text(reinterpret_cast<const char*>(at), length);
            at += length;
            return text;
        }
        // No item has a name.
        at++;
        json list = json::array();
        for (; length > 0; length--) list.push_back(value());
        return list;
    }
};

// Values and fields are matched by their order, and the shorter of the two ends the loop. A list
// field calls this again for each element with the fields of its own; an empty list leaves its
// name with null.
json named(const json& values, const std::vector<AnswerField>& fields) {
    json record;
    for (size_t i = 0; i < fields.size() && i < values.size(); i++) {
        json& field = record[fields[i].key.text()];
        if (!fields[i].isList)
            field = values[i];
        else
            for (const json& element : values[i]) field.push_back(named(element, fields[i].meta));
    }
    return record;
}
} // namespace

static void decodePartnersPlainly(benchmark::State& state) {
    const std::string& packed = answerWithPartners();
    const std::vector<AnswerField>& fields = partnerFields();
    for (auto _ : state) {
        std::vector<unsigned char> bytes(1 << 20);
        // Goes in as the room in the buffer and comes back as the length that zlib has written.
        uLongf size = bytes.size();
        uncompress(bytes.data(), &size, reinterpret_cast<const Bytef*>(packed.data()), packed.size());
        json answer = PlainReader{bytes.data()}.value();
        benchmark::DoNotOptimize(named(answer[2], fields));
    }
}
BENCHMARK(decodePartnersPlainly)->Unit(benchmark::kMicrosecond);

// --- An event with 50 listeners

static void tellFiftyListeners(benchmark::State& state) {
    MessagerCenter hub;
    Lifetime life;
    double sum = 0;
    // Every listener adds 1, so each event raises the sum by 50.
    for (int i = 0; i < 50; i++)
        hub.listen(Event::NOTIFY_RESOURCE_UPDATE, life, [&](const Value& change) { sum += change.number(); });
    const Value change = 1;
    for (auto _ : state) hub.send(Event::NOTIFY_RESOURCE_UPDATE, change);
    benchmark::DoNotOptimize(sum);
}
BENCHMARK(tellFiftyListeners);

// The plainest way: functions in a row, each called as long as its owner is there.
static void tellFiftyListenersPlainly(benchmark::State& state) {
    std::vector<std::pair<std::weak_ptr<void>, std::function<void(const Value&)>>> listeners;
    // Lives until the end, so no listener expires and each pass pays for 50 checks and 50 calls.
    auto owner = std::make_shared<char>();
    double sum = 0;
    for (int i = 0; i < 50; i++)
        listeners.emplace_back(owner, [&](const Value& change) { sum += change.number(); });
    const Value change = 1;
    for (auto _ : state)
        for (auto& [watch, callback] : listeners)
            if (!watch.expired()) callback(change);
    // Keeps the compiler from dropping the additions as unused.
    benchmark::DoNotOptimize(sum);
}
BENCHMARK(tellFiftyListenersPlainly);
