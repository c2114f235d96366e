#pragma once

#include "engine/base/value.h"

#include <map>
#include <string>
#include <string_view>

class Files;

// The texts of the layouts and the styles that all share, each read once.
class LayoutFiles {
public:
    explicit LayoutFiles(const Files& files) : files(files) {}

    // What res/ui/NAME.json says. Fails with an Error when it is missing or damaged. One that an update has
    // brought has to be of use for this program, which must be able to build it and finds all in it that its
    // own has; otherwise an older one takes its place.
    Value get(std::string_view name);
    // One style with everything that it takes over from others. Fails with an Error for an unknown name.
    Value style(std::string_view name);
    // Reads everything anew from now on: newer files have come.
    void forget();

private:
    void check(std::string_view name, const Value& newer, const Value& own);

    const Files& files;
    std::map<std::string, Value, std::less<>> layouts, styles;
};
