#include "engine/net/amf3.h"
#include "engine/net/deflate.h"
#include "game/link/messager_center.h"
#include "game/link/service_helper.h"

#include <benchmark/benchmark.h>
#include <zlib.h>

// --- An answer with 500 partners

static const std::string& answerWithPartners() {
    static const std::string packed = [] {
        Value partners = List();
        for (int i = 0; i < 500; i++) {
            Value partner = List();
            for (int field = 0; field < 22; field++) partner.add(i * 37 + field * 1001);
            partner.add(List{List{i, 101, 5}, List{i + 1, 102, 3}});
            partners.add(partner);
        }
        return deflated(Amf3::encode(List{"90", "100", List{1, partners, 1001}}));
    }();
    return packed;
}

static void decodePartners(benchmark::State& state) {
    ServiceMeta::add("90.100", "", {},
                     {"message",
                      listOf("partners", {"fatherid",
                                          "id",
                                          "leader",
                                          "level",
                                          "realm",
                                          "hp",
                                          "attack",
                                          "defense",
                                          "power",
                                          "stunt",
                                          "crit",
                                          "tenacity",
                                          "hedge",
                                          "accuracy",
                                          "quality",
                                          "fives",
                                          "exps",
                                          "combat",
                                          "position",
                                          "minCombos",
                                          "maxCombos",
                                          "equips",
                                          listOf("skills", {"id", "fatherKey", "level"})}),
                      "changeType"});
    for (auto _ : state) {
        auto answer = ServiceHelper::parseOut(Amf3::decode(inflated(answerWithPartners(), 1 << 24)));
        benchmark::DoNotOptimize(answer.data);
    }
}
BENCHMARK(decodePartners)->Unit(benchmark::kMicrosecond);

// What any reader has to do at least: unpack with zlib, and look at every number once.
static void walkPartnersPlainly(benchmark::State& state) {
    for (auto _ : state) {
        std::string bytes(1 << 20, '\0');
        uLongf size = bytes.size();
        uncompress(reinterpret_cast<Bytef*>(bytes.data()), &size,
                   reinterpret_cast<const Bytef*>(answerWithPartners().data()), answerWithPartners().size());
        const char* at = bytes.data();
        const char* end = at + size;
        unsigned sum = 0;
        auto integer = [&] {
            unsigned value = 0;
            for (int i = 0; i < 3; i++) {
                value = value << 7 | (*at & 0x7f);
                if (!(*at++ & 0x80)) return value;
            }
            return value << 8 | static_cast<unsigned char>(*at++);
        };
        while (at < end) {
            switch (*at++) {
            case 4:
                sum += integer();
                break;
            case 6:
                at += integer() >> 1;
                break;
            default:
                integer();
                at++;
            }
        }
        benchmark::DoNotOptimize(sum);
    }
}
BENCHMARK(walkPartnersPlainly)->Unit(benchmark::kMicrosecond);

// --- An event with 50 listeners

static void tellFiftyListeners(benchmark::State& state) {
    MessagerCenter hub;
    Lifetime life;
    double sum = 0;
    for (int i = 0; i < 50; i++)
        hub.listen(Event::NOTIFY_RESOURCE_UPDATE, life, [&](const Value& change) { sum += change.number(); });
    const Value change = 1;
    for (auto _ : state) hub.send(Event::NOTIFY_RESOURCE_UPDATE, change);
    benchmark::DoNotOptimize(sum);
}
BENCHMARK(tellFiftyListeners);

static void callFiftyFunctionsPlainly(benchmark::State& state) {
    std::vector<std::function<void(const Value&)>> functions;
    double sum = 0;
    for (int i = 0; i < 50; i++) functions.push_back([&](const Value& change) { sum += change.number(); });
    const Value change = 1;
    for (auto _ : state)
        for (auto& function : functions) function(change);
    benchmark::DoNotOptimize(sum);
}
BENCHMARK(callFiftyFunctionsPlainly);
