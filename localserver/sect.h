#pragma once

#include "engine/base/value.h"

#include <string>

class LocalServer;
class Role;

// The sects of this server. All roles share them, so they lie in LocalServer::shared(). They begin as
// sects.json says. A sect has the fields of the answers to 23.0 and 23.12, and "members", "applies", "bosses"
// and "news".
namespace Sects {

enum Office { LEADER = 1, DEPUTY, MEMBER };
constexpr int NAME_TAKEN = 123003, NOT_ALLOWED = 123004, OPEN_ALREADY = 123007, SECT_TOO_LOW = 123017;

// All of them, as they are today.
Value all(LocalServer& server);
// The role's own, and his place in it. Without one they refuse.
Value of(LocalServer& server, Role& role);
Value memberOf(const Value& sect, const Value& roleKey);

Value leaderOf(const Value& sect);
// A member, or somebody who wants to be one, with the fields of 23.20.
Value describe(LocalServer& server, const Value& member);
std::string nameOf(LocalServer& server, const Value& member);

// Who has got in somewhere waits nowhere else.
void withdrawApplications(LocalServer& server, const Value& roleKey);
// In and out. Where nobody leads any more, the highest of the others does. What a player has done for today
// he has done, whichever sect he comes back to.
void join(LocalServer& server, Value sect, const Value& applicant);
void leave(LocalServer& server, Value sect, const Value& member);
// Its news get another line, of a kind of game/session/def_guild.h.
void log(LocalServer& server, Value sect, int kind, const std::string& operater,
         const std::string& targeter = "", const Value& extra = "");

// The level that it takes to found a sect, and what that costs; what another name costs.
Value configured(int field);
// What the tables have for its level.
int memberCap(const Value& sect);
// The sect gains experience, and perhaps a level, and its members hear of it.
void gain(LocalServer& server, Value sect, double exps);
// The member has done something for it.
void contribute(Role& role, Value member, double amount);

} // namespace Sects

// The officers, the sacrifice, the campaign and the chat have files of their own.
void forgetSectTalk(Role& role);
void beginCampaignDay(Value sect);
void openCampaign(Value sect, double now);
void serveSectOfficers(LocalServer& server);
void serveSacrifice(LocalServer& server);
void serveSectBosses(LocalServer& server);
