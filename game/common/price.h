#pragma once

#include "engine/base/value.h"

#include <string>

// What something costs: an amount of a resource, by its code in game/session/def_resource.h, or of a thing.
struct Price {
    int currency = 0;
    double amount = 0;
    // The type of award that `currency` belongs to: "1" a resource, "2" a thing.
    std::string type = "1";

    // As the tables write it: "1:50", or an award text "1:1:50".
    static Price of(const Value& text);
    // A system parameter that lists prices: inParameter("CONTEST_CONFIG_STRING", 3) is its third entry.
    // Nothing costs anything behind the last one.
    static Price inParameter(std::string_view key, int place, char separator = '#');

    Price operator*(int count) const { return {currency, amount * count, type}; }
    bool operator==(const Price&) const = default;

    // "钻石", and the picture that stands beside the amount; "" for a resource that has none.
    std::string getName() const;
    std::string getIcon() const;
    // How much of it the player has, and whether he can pay.
    double getOwned() const;
    bool isCovered() const { return getOwned() >= amount; }
    // Tells him that he lacks it, in the words of a client tip where "{0}" is its name: "您的{0}不足".
    void sayLacking(std::string_view tip) const;
};

// What somebody is told who buys more of the same before the server has answered.
inline constexpr const char* STILL_BUYING = "上一笔购买还在处理，请稍候~";

// What the next reset costs when each costs a step more than the one before: "20:5" is 20, 25, 30 ...
double getResetPrice(const Value& baseAndStep, int resetsMade);
