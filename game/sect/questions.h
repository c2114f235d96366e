#pragma once

#include "game/common/consumption_tips.h"

// What the sect asks before an office changes hands or somebody leaves.

// "是否将宗门成员" 小满, and on a line of its own "提升为副门主?"
inline void askAboutMember(std::string who, std::string name, std::string what,
                           std::function<void()> confirmed) {
    ConsumptionTips::ask({{"是否将宗门" + who, color::_e5d996},
                          {std::move(name), color::_f9970a},
                          {"\n" + std::move(what), color::_e5d996}},
                         std::move(confirmed));
}
// A member becomes a deputy, and a deputy the head of the sect.
inline void askToPromote(std::string name, bool isDeputy, std::function<void()> confirmed) {
    askAboutMember("成员", std::move(name), isDeputy ? "提升为门主?" : "提升为副门主?", std::move(confirmed));
}
// Only deputies can be demoted.
inline void askToDemote(std::string name, std::function<void()> confirmed) {
    askAboutMember("副门主", std::move(name), "降职为成员?", std::move(confirmed));
}
inline void askToExpel(std::string name, std::function<void()> confirmed) {
    askAboutMember("成员", std::move(name), "移除宗门?", std::move(confirmed));
}

inline void askToLeaveSect(std::function<void()> confirmed) {
    ConsumptionTips::ask(
        {{"确定退出宗门么？\n", color::_1ae032}, {"退出宗门后，\n12小时才能再次再入宗门", color::_f1e881}},
        std::move(confirmed));
}
