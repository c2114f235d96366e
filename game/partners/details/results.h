#pragma once

#include "game/partners/model_role.h"
#include "game/stage/base_view.h"

// What follows when the player has made or raised a partner: a flash over everything, and under it a window
// that presents him. A tap closes it after two seconds.

// A partner who was made of his shards.
class CharacterGotView : public BaseView {
public:
    static constexpr const char* moduleName = "game.views.characters.CharacterGotView";
    static void show(int baseId);

    explicit CharacterGotView(int baseId);
};

// A partner who has reached a new realm: what it was and is, his strength, and the talent that came or comes
// next. Says ROLE_JJ_UPLEVEL_VIEW_EXIT when it closes.
class CharacterJJUplevelSuccessView : public BaseView {
public:
    static constexpr const char* moduleName = "game.views.characters.CharacterJJUplevelSuccessView";
    static void show(const ModelRole::RealmStep& step);

    explicit CharacterJJUplevelSuccessView(const ModelRole::RealmStep& step);

private:
    void showTalent(const Partner& partner, int realm);
    void onCleanup() override;
};
