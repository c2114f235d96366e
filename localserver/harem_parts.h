#pragma once

#include "localserver/local_server.h"

// What the companions' server is made of besides harem.cpp: the question game, visits between homes, and what
// visitors write there.
void serveQuestions(LocalServer& server);
void serveVisits(LocalServer& server);
void serveMarks(LocalServer& server);
// Whether the player has paid for a question game that isn't over: questions or cards wait for him.
bool isGameWaiting(Role& role);
// What somebody who has played for long has seen of that: a guest, a companion who is away, a mark.
void beginVisits(LocalServer& server, Role& role);
// A field of the parameter that rules visits, counted from 1.
Value visitConfig(int place);
// Tells of presents when the player has seen how he came by them.
void showLater(Role& role, const std::string& awards);
// The stamina of an evening at that level of intimacy.
double staminaOf(const Value& level);

// Whose companion that is, by the number by which others know her. There is no role behind that of one of the
// cast's, nor behind her number at home.
struct Host {
    Role* role = nullptr;
    Value girl;
};
double companionNumber(Role& role, const Value& girl);
Host hostOf(LocalServer& server, const Value& number);

// Writes a visitor's name on the wall; `type` is one of the three ways. Takes her number, or that at home.
void addMark(LocalServer& server, Role& role, const Value& beautyKey, const Value& type, const Value& name);
