#pragma once

#include "game/stage/base_view.h"

// Two answers to choose from. They are written as in the tables: "现在就去,1#等会再去,2", each a text and its
// id.
class HaremGoto : public BaseView {
public:
    static constexpr const char* moduleName = "game.views.harem.HaremGoto";
    static void show(const std::string& text, std::function<void(const std::string& id)> chosen);

    HaremGoto(const std::string& text, std::function<void(const std::string& id)> chosen);
};
