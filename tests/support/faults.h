#pragma once

#include <string_view>

// A test fails by every fault that the game lived through meanwhile: an error in a callback, a missing
// picture. One that means to cause it says so: expectFault("picture missing: res/none.png"). It fails when
// none of the faults so far holds that text.
void expectFault(std::string_view text);
// Whatever went wrong so far was meant.
void expectAnyFaults();
