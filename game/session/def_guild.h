#pragma once

// What happened in a sect, as the server numbers it in the sect's log ("doType").
constexpr int ORGANIZE_LOG_CREATE = 1;
constexpr int ORGANIZE_LOG_JOIN = 2;
constexpr int ORGANIZE_LOG_REMOVE = 3;
constexpr int ORGANIZE_LOG_QUIT = 4;
constexpr int ORGANIZE_LOG_CFIRST = 5;  // a new leader
constexpr int ORGANIZE_LOG_UOFFICE = 6; // raised to an office
constexpr int ORGANIZE_LOG_COFFICE = 7; // resigned from one
constexpr int ORGANIZE_LOG_ROFFICE = 8; // removed from one
constexpr int ORGANIZE_LOG_EXP = 9;     // the sect's experience has grown
