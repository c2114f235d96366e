#pragma once

// Lights or puts out the red points that lead to a module, by its number in game/session/def_modules.h: a
// model says so whenever that may have changed, and everybody hears SHOW_RED_CIRCLE.
//
//     showRedPoint(MODULE_EMAIL, std::ranges::any_of(mails, isUnread));
void showRedPoint(int module, bool isShown);

// Whether something waits in a module, as its room said last.
bool getModuleOperateState(int module);
