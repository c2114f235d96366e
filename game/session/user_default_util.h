#pragma once

#include <string>
#include <string_view>

// What the client remembers across launches, as texts by key. The password lies in the device's protected
// storage.
namespace UserDefaultUtil {
// The text under that key, or "".
std::string getStringForKey(std::string_view key);
// Keeps a text; an empty one clears the key.
void setStringForKey(std::string_view key, std::string_view text);
bool getBoolForKey(std::string_view key);
void setBoolForKey(std::string_view key, bool flag);
} // namespace UserDefaultUtil
