#pragma once

#include "engine/base/random.h"
#include "game/text/texts.h"
#include "localserver/role.h"

#include <vector>

// One of several things, each as likely as its weight, a whole number, says.
template <class WeightOf>
Value pickByWeight(const std::vector<Value>& things, WeightOf weightOf) {
    int left = 0;
    for (const Value& thing : things) left += weightOf(thing).integer();
    if (left <= 0) throw Refusal{FAILED};
    left = randomWhole(1, left);
    for (const Value& thing : things)
        if ((left -= weightOf(thing).integer()) <= 0) return thing;
    throw Refusal{FAILED};
}

// One award of a pool, "1:2:800:2500$2:7001:2:500": each has its weight behind it, which is left out.
inline std::string pickAward(const Value& pool) {
    const std::string award = pickByWeight(splitText(pool, '$').items(), [](const Value& text) {
                                  return splitText(text, ':')[3];
                              }).text();
    return award.substr(0, award.rfind(':'));
}

// Awards of which some may name the same thing, as one text that names each once.
inline std::string summed(const std::string& awards) {
    std::string all;
    for (const Value& award : sumAwards(awards).items())
        all += (all.empty() ? "" : "#") + award[0].text() + ":" + award[1].text() + ":" + award[2].text();
    return all;
}
