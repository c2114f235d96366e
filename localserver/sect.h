#pragma once

#include "engine/base/value.h"

class LocalServer;
class Role;

// The sects of this server. All roles share them, so they lie in LocalServer::shared(). They begin as
// sects.json says. A sect has the fields of the answers to 23.0 and 23.12, and "members", "applies", "bosses"
// and "news".
namespace Sects {

// All of them, as they are today.
Value all(LocalServer& server);
// The role's own, and his place in it. Without one they refuse.
Value of(LocalServer& server, Role& role);
Value memberOf(const Value& sect, const Value& roleKey);

// What the tables have for its level.
int memberCap(const Value& sect);
// The sect gains experience, and perhaps a level, and its members hear of it.
void gain(LocalServer& server, Value sect, double exps);
// The member has done something for it.
void contribute(Role& role, Value member, double amount);

} // namespace Sects

// The sacrifice and the campaign have files of their own.
void beginCampaignDay(Value sect, double now);
void serveSacrifice(LocalServer& server);
void serveSectBosses(LocalServer& server);
