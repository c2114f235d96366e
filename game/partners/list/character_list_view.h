#pragma once

#include "game/common/tabs.h"
#include "game/stage/base_view.h"

// Everybody in two columns: whom the player has, after those whom he can make; below, those who are still
// missing. Tabs show one kind of partner, or the shards.
class CharacterListView : public BaseView {
public:
    static constexpr const char* moduleName = "game.views.characters.CharacterListView";
    explicit CharacterListView(Value config = {});

protected:
    void onCleanup() override;

private:
    void showList(bool fromTop);
    void showNewPieces();
    // Shows the list anew in a moment, once for whatever comes until then.
    void listChanges();

    Tabs tabs;
    ActionHandle changing;
};
