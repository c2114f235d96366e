#pragma once

#include "engine/base/value.h"

#include <string>

// What the login centre calls this package's channel.
std::string channelLabel();

// The login centre's pages with everything they are told, in the form of this package's channel. They hold
// passwords and tokens: no log may see them.
std::string serverListAddress(const Value& account, const Value& token);
std::string registrationAddress(const std::string& account, const std::string& password);
std::string errorReportAddress(const std::string& uploader, std::string_view text);
