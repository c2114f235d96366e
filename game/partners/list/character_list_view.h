#pragma once

#include "game/common/tabs.h"
#include "game/stage/base_view.h"

#include <set>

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
    // Shows all partners from the top in a moment, whichever tab is open.
    void showAll();
    // Shows the list anew in a moment, once for whatever comes until then.
    void listChanges();

    Tabs tabs;
    // Those in the list whose shards aren't enough yet.
    std::set<int> incomplete;
    ActionHandle changing;
};
