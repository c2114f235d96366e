#pragma once

#include <functional>

// Starts the SDK of the channel that this package was built for, and calls back once, when it is ready. Some
// answer late, and some need no start.
void startSdk(std::function<void()> ready);
