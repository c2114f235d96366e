/*
 * Turns failures into reports. An Error notes its call stack when it is made, and what nobody
 * caught goes with message and trace to the handler, or to the log without one. Such errors and
 * missing things also gather in one list behind a lock until somebody takes them.
 */
#include "engine/base/error.h"

#include "engine/base/log.h"

#include <algorithm>
#include <atomic>
#include <cxxabi.h>
#include <memory>
#include <mutex>
#include <utility>
#if __has_include(<execinfo.h>)
#include <dlfcn.h>
#include <execinfo.h>
#define ZQ_HAS_TRACE 1
#endif

static ErrorHandler currentHandler;

Error::Error(const std::string& message) : std::runtime_error(message) {
#ifdef ZQ_HAS_TRACE
    // Room for 24 calls; backtrace tells how many it filled and the second resize cuts the rest,
    // so a stack of 9 leaves 9.
    calls.resize(24);
    calls.resize(static_cast<size_t>(backtrace(calls.data(), static_cast<int>(calls.size()))));
#endif
}

std::string Error::trace() const {
    std::string lines;
#ifdef ZQ_HAS_TRACE
    for (void* call : calls) {
        Dl_info info;
        if (!dladdr(call, &info) || !info.dli_sname) continue;
        int status = 0;
        std::unique_ptr<char, void (*)(void*)> name(
            abi::__cxa_demangle(info.dli_sname, nullptr, nullptr, &status), std::free);
        lines += std::string("  ") + (status == 0 ? name.get() : info.dli_sname) + "\n";
    }
#endif
    return lines;
}

static std::mutex faultsLock;
static std::vector<std::string> faults;
// In a long game nobody takes them.
static constexpr size_t MOST_FAULTS = 50;

static void keepFault(const std::string& fault) {
    std::lock_guard guard(faultsLock);
    // A text that already waits is dropped, and so is a 51st, until the list is taken.
    if (faults.size() < MOST_FAULTS && std::ranges::find(faults, fault) == faults.end())
        faults.push_back(fault);
}

std::vector<std::string> takeFaults() {
    std::lock_guard guard(faultsLock);
    return std::exchange(faults, {});
}

void reportMissing(std::string_view what) {
    logOnce(what);
    keepFault(std::string(what));
}

void setErrorHandler(ErrorHandler handler) {
    currentHandler = std::move(handler);
}

void reportCurrentError(std::string_view what) noexcept {
    std::string message = "unknown error", trace;
    try {
        // Throws the exception in flight once more to sort it by type. This works only inside a
        // catch block: with none in flight the program terminates.
        throw;
    } catch (const Error& error) {
        message = error.what();
        trace = error.trace();
    } catch (const std::exception& error) {
        message = error.what();
    } catch (...) {
    }
    try {
        keepFault(std::string(what) + ": " + message + "\n" + trace);
        // A handler that fails itself must not be asked about its own failure.
        static std::atomic<bool> reporting = false;
        // exchange sets the flag and tells what it was: a report that comes while the handler is
        // busy, also from another thread, is only logged.
        if (!currentHandler || reporting.exchange(true)) return logError(std::string(what) + ": " + message);
        try {
            currentHandler(std::string(what), message, trace);
        } catch (...) {
        }
        reporting = false;
    } catch (...) {
    }
}
