#pragma once

#include "engine/base/value.h"

#include <functional>

// Leads the player from a row of a window to where it is done: `leave` closes the window, and the module
// opens. One that isn't open yet is told of, and he stays.
void goToModule(const Value& module, const std::function<void()>& leave);
// The same for rows that go by what the tables ask for a module (ModelTask::checkModelOpen), whatever the
// server has opened.
void goToModule(const Value& module, const std::function<void()>& leave, bool isOpen);
