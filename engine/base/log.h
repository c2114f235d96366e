#pragma once

#include <string>
#include <string_view>

// The log is for developers: a line each on standard error. Secrets never go here.
void logInfo(std::string_view line);
void logError(std::string_view line);
// The same line is written only once in a run (a missing picture is asked for every frame).
void logOnce(std::string_view line);

// Tests read what was logged: the lines since the last call.
std::string takeLog();
// Keeps the lines off standard error; they can still be taken.
void muteLog(bool muted);
