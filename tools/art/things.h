#pragma once

#include <map>
#include <string>

// The things that icons show, by name. A new thing is one more line there.
const std::map<std::string, std::string>& things();
