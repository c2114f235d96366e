#pragma once

// What a role owns in amounts, and what awards of type 1 bring, as the server and the tables number it.
// Names, pictures and how fast it comes back stand in table 29 (res/data/29.json); a new one is a row there,
// and a line here where code has to name it.
constexpr int RESOURCE_CHONG_ZHI_BI = 1; // diamonds
constexpr int RESOURCE_YOU_XI_BI = 2;    // gold
constexpr int RESOURCE_TI_LI = 5;        // stamina
constexpr int RESOURCE_SUI_PIAN = 6;     // intimacy with companions
constexpr int RESOURCE_RONG_YU = 7;      // honour
constexpr int RESOURCE_SKILL_POINT = 8;
constexpr int RESOURCE_GONG_XUN = 9; // merit
constexpr int RESOURCE_JING_LI = 11; // energy
constexpr int RESOURCE_GUILDEXP = 12;
constexpr int RESOURCE_GUILD = 13;              // sect contribution
constexpr int RESOURCE_ZHEN_QI = 14;            // true energy, for arts
constexpr int RESOURCE_EQUIPMENT_JL_POINT = 15; // refining points, held by each divine equipment

// These are only given: the role has no amount of them, for they turn into something else at once.
constexpr int RESOURCE_PARTNER_EXP = 3; // the line-up's partners learn
constexpr int RESOURCE_VIP_EXP = 4;
constexpr int RESOURCE_TEAM_EXP = 10;
constexpr int RESOURCE_PAYMENT = 16; // counts as bought: as many diamonds, and the VIP level rises
