#pragma once

// What the server counts of each player, and activities, the carnival and tasks set as a goal: the
// "actionType" or "conditionType" of their rows, whose "someKey" is the key here.
namespace counted {
constexpr int PURCHASES = 101; // key: the resource
constexpr int REQUESTS = 200;  // key: 17002 for the service 17.2
constexpr int VIP_LEVEL = 210;
constexpr int RECHARGED = 220; // key: 1 for the diamonds, 0 for how often
constexpr int TEAM_LEVEL = 321;
constexpr int STORIES = 322;
constexpr int DUNGEON_POINT = 331; // the last one
constexpr int DUNGEON_STARS = 332;
constexpr int DUNGEON_FIGHTS = 333; // won; key: 0 for all, 1 for normal points, 2 for elite ones
constexpr int PARTNER_LEVELS = 346; // gained
constexpr int INTIMACY = 352;       // the level of the companion whose face it unlocks
constexpr int HIDDEN_FAMILY = 380;  // the last stage
constexpr int ELITE_STARS = 390;
constexpr int HERO_TRIAL = 400; // key: the trial; the difficulty
constexpr int RANK = 430;       // key: the ranking
constexpr int DRAWS = 500;      // key: 1 for supreme ones
} // namespace counted
