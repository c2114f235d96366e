#pragma once

#include "engine/base/value.h"

#include <string>

// Texts kept by key across launches, in one small file that all windows of the game share. Each writes only
// what it sets, and keeps to what it has read or set itself: the others may belong to other players. No
// secrets: those go to the Credentials of the host.
class Settings {
public:
    // Reads the file; a missing or damaged one starts empty.
    explicit Settings(std::string path);

    // The text under that key, or "".
    std::string get(std::string_view key) const { return values[key].text(); }
    // Keeps a text; an empty one clears the key. Where the file can't be written it holds until the end.
    void set(std::string_view key, std::string_view text);
    // Takes over what another window has written under that key since.
    void reread(std::string_view key);

private:
    std::string path;
    Value values;
    // What was set and isn't in the file yet, with "" for what was cleared.
    Value unwritten = Record();
};
