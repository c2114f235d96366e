#pragma once

#include <functional>
#include <string>

// The way from one home to another: the screen goes dark with these words on it, and light again. `arrived`
// is called when nothing can be seen.
void travel(const std::string& words, std::function<void()> arrived);
