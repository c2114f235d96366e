#pragma once

#include "engine/base/value.h"

#include <string>

// Texts kept by key across launches, in one small file that all windows of the game share: each writes only
// what it sets. No secrets: those go to the Credentials of the host.
class Settings {
public:
    // Reads the file; a missing or damaged one starts empty.
    explicit Settings(std::string path);

    // The text under that key, or "".
    std::string get(std::string_view key) const { return values[key].text(); }
    // Keeps a text; an empty one clears the key.
    void set(std::string_view key, std::string_view text);
    // Takes over what other windows have written since.
    void reread();

private:
    std::string path;
    Value values;
};
