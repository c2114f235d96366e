#pragma once

#include <functional>
#include <map>
#include <string>

// What the game has and nothing in it opens, by the class's name: a window opens as other screens would open
// it, a control stands alone above the town. `look XinfaAdditionView FILE.png` shows one, and windows_test
// opens them all.
const std::map<std::string, std::function<void()>>& unopened();
