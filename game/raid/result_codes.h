#pragma once

// What the server answers when there was nothing left to do: somebody holds or explores the stronghold
// already, which its record tells; another friend was faster; the income has been claimed.
namespace RaidResult {
inline constexpr int ALREADY = 2, HELPED_ALREADY = 400004, CLAIMED_ALREADY = 122006;
}
