#pragma once

#include <map>
#include <string>

// The things that icons show, by name. A new thing is one more line there.
const std::map<std::string, std::string>& things();

// And what elixirs are made of or named after.
std::map<std::string, std::string> emblems();
