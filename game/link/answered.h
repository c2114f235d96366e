#pragma once

#include "engine/base/value.h"

#include <functional>

// What follows a request: the server's answer, also a refusal, or the news that there will be none.
using Answered = std::function<void(const Value& answer)>;
using Unanswered = std::function<void()>;

// The server did what was asked.
inline bool succeeded(const Value& answer) {
    return answer["message"] == 1;
}
