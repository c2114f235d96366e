#pragma once

#include <functional>

// A white flash over the whole screen with rays behind it, out of which something new steps. `bright` follows
// when nothing else can be seen, and a moment later both are gone.
void flash(std::function<void()> bright = {});
