#pragma once

#include "engine/base/value.h"

#include <optional>

// What the server answers when there was nothing left to do: somebody holds or explores the stronghold
// already, which its record tells; another friend was faster.
namespace RaidResult {
inline constexpr int ALREADY = 2, HELPED_ALREADY = 400004;
}

// How the server has answered in the valley. `Late` is when it had been done before. Without an answer nobody
// knows, and the valley is asked for again.
enum class RaidReply { Agreed, Late, Refused, None };

// `late` is the code that says so, if there is one.
inline RaidReply raidReplyOf(const Value& answer, std::optional<int> late = {}) {
    const Value code = answer["message"];
    return code.isNothing()        ? RaidReply::None
           : code == 1             ? RaidReply::Agreed
           : late && code == *late ? RaidReply::Late
                                   : RaidReply::Refused;
}
