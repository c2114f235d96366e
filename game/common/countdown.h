#pragma once

#include "engine/widgets/widget.h"
#include "game/text/time_util.h"

#include <functional>
#include <string>

// Lets a widget's text count down to a moment of the server's clock, in seconds, and tells when it has come:
//
//     countDown(getWidget("labelRest"), raid["endTime"].number(), TimeUtil::formatHourTime, [this] { ask();
//     });
//
// A new count replaces the one before, a moment of 0 ends it. A moment that is over already shows no time
// left and calls nobody.
using TimeFormat = std::function<std::string(double seconds)>;
void countDown(Widget& text, double moment, TimeFormat format = TimeUtil::formatHourTime,
               std::function<void()> ended = {});
