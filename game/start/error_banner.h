#pragma once

#include <functional>
#include <string>

// Whoever sends error reports to the log service.
struct ErrorReporter {
    std::function<void(const std::string& banner)> report;
};

// Makes every error that nobody caught known to developers: printed everywhere; on Android sent to the log
// service, and on a build for developers shown on screen until it is touched.
void showErrors();
