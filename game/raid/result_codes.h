#pragma once

#include "engine/base/value.h"

// What the server answers when there was nothing left to do: somebody holds or explores the stronghold
// already, which its record tells; another friend was faster; the income has been claimed.
namespace RaidResult {
inline constexpr int ALREADY = 2, HELPED_ALREADY = 400004, CLAIMED_ALREADY = 122006;
}

// How the server has answered in the valley. `Late` is when it had been done before. Without an answer nobody
// knows, and the valley is asked for again.
enum class RaidReply { Agreed, Late, Refused, None };

// `late` is the code that says so.
inline RaidReply raidReplyOf(const Value& answer, int late) {
    const Value code = answer["message"];
    return code.isNothing() ? RaidReply::None
           : code == 1      ? RaidReply::Agreed
           : code == late   ? RaidReply::Late
                            : RaidReply::Refused;
}
