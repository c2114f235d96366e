#pragma once

#include <functional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

// Something went wrong that a developer has to mend: says what failed and on what, and remembers where.
class Error : public std::runtime_error {
public:
    explicit Error(const std::string& message);
    // The calls that led here, a line each; "" where the platform can't tell.
    std::string trace() const;

private:
    std::vector<void*> calls;
};

// Who hears of errors that nobody caught: (what failed, the message, the trace). Without one they are logged.
using ErrorHandler =
    std::function<void(const std::string& what, const std::string& message, const std::string& trace)>;
void setErrorHandler(ErrorHandler handler);

// Reports the exception being handled right now. `what` names the callback that failed.
void reportCurrentError(std::string_view what) noexcept;

// A picture, a sheet, a sound … isn't there, and the game goes on without it. Logged once in a run.
void reportMissing(std::string_view what);

// What the game lived through and a developer has to mend: uncaught errors and missing things, each once
// since the last call. Tests, look and tour fail by them.
std::vector<std::string> takeFaults();

// The one guard around every callback that the engine makes: an error is reported and the game goes on.
template <class F>
void guarded(std::string_view what, F&& callback) noexcept {
    try {
        callback();
    } catch (...) {
        reportCurrentError(what);
    }
}
