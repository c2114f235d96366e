#pragma once

#include "engine/base/value.h"

#include <functional>
#include <string>

// The role that plays, as the channels want to know it: "id", "name", "level", "coins", "vipLv".
struct RoleDescription {
    std::function<Value()> describe;
};

// How the game and the device's native side speak with each other: the channels' login, payment and exit,
// voice chat, the notice page.
namespace NativeBridge {
// Whom the game calls, with callHost.
constexpr const char* ACTIVITY = "com.quillbeck.p5193.AppActivity"; // static methods, on Android
constexpr const char* CHANNEL = "Channel";     // class methods with named arguments, on iOS
constexpr const char* AGGREGATOR = "Chanel";   // the object that unites many channels
constexpr const char* ANALYTICS = "Analytics"; // who logs in, which level: on Android
void callHost(const char* target, const std::string& method, const Value& arguments = List{});

// True on the platform of that name: "android", "ios", "windows", "linux".
bool isPlatform(std::string_view name);
// Whether the player can buy something for money here.
bool takesPayment();

// Defines what the native side may call; once, at the start. The login scene answers
// "globalOnMainSceneNoticeClosed" by setting that callback itself.
void install();

// What a channel is told of the role that plays, when "createRole", "enterServer" or "levelUp" has happened.
std::string roleReport(const std::string& event);
} // namespace NativeBridge
