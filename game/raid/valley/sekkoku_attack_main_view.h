#pragma once

#include "game/stage/base_view.h"

class SekkokuAttackMap;
struct RaidFriend;

// The snow valley: the player's own, or that of a friend whom he may help.
class SekkokuAttackMainView : public BaseView {
public:
    static constexpr const char* moduleName = "game.views.sekkokuAttack.SekkokuAttackMainView";
    // A friend is named by his "friendKey".
    explicit SekkokuAttackMainView(Value config = {});
    static void visit(const RaidFriend& host);

protected:
    void onCleanup() override;

private:
    bool isFriends() const { return config.has("friendKey"); }
    void layOutMaps();

    std::vector<SekkokuAttackMap*> maps;
};
