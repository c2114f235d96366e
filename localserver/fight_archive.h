#pragma once

#include "engine/base/value.h"

#include <string>

// Keeps the report of a fight, so that whoever names its id can see it again, and returns that id. The oldest
// make room for new ones.
std::string keepReport(Value report);
bool isReportKept(const std::string& id);
