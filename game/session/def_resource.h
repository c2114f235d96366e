#pragma once

// The codes of what a role owns in amounts, shared with the server and the data tables.
constexpr int RESOURCE_CHONG_ZHI_BI = 1; // diamonds
constexpr int RESOURCE_YOU_XI_BI = 2;    // gold
constexpr int RESOURCE_TI_LI = 5;        // stamina
constexpr int RESOURCE_SUI_PIAN = 6;     // fragments
constexpr int RESOURCE_RONG_YU = 7;      // honour
constexpr int RESOURCE_SKILL_POINT = 8;
constexpr int RESOURCE_GONG_XUN = 9; // merit
constexpr int RESOURCE_JING_LI = 11; // energy
constexpr int RESOURCE_GUILDEXP = 12;
constexpr int RESOURCE_GUILD = 13;              // sect contribution
constexpr int RESOURCE_ZHEN_QI = 14;            // true energy, for arts
constexpr int RESOURCE_EQUIPMENT_JL_POINT = 15; // refining points, held by each divine equipment
