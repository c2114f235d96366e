#pragma once

#include "game/link/messager_center.h"
#include "game/start/session.h"

// Lights or puts out the red points that lead to a module, by its number in game/start/def_modules.h: a model
// says so whenever that may have changed.
//
//     showRedPoint(MODULE_EMAIL, std::ranges::any_of(mails, isUnread));
inline void showRedPoint(int module, bool isShown) {
    session().get<MessagerCenter>().send(Event::SHOW_RED_CIRCLE,
                                         Record{{"moudle", module}, {"isShow", isShown}});
}
