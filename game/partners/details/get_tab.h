#pragma once

#include "game/partners/details/partner_window.h"

class PropItem;

// Where a partner's shards come from, and how many there are of those that he needs: to come at all, or for
// his next realm.
class CharacterTabGetView : public PartnerTab {
public:
    static constexpr const char* moduleName = "game.views.characters.tabs.CharacterTabGetView";
    explicit CharacterTabGetView(PartnerWindow& window);
    void refresh() override;

private:
    std::string countShards() const;

    PropItem* shard;
    // Whose sources are listed.
    int listed = 0;
};
