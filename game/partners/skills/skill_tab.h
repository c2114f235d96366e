#pragma once

#include "game/partners/details/partner_window.h"

class CharacterDetailSkillItem;

// A partner's skills, and the points that raise them: how many there are, when the next one comes, and how to
// get more at once.
class CharacterTabSkillView : public PartnerTab {
public:
    static constexpr const char* moduleName = "game.views.characters.tabs.CharacterTabSkillView";
    explicit CharacterTabSkillView(PartnerWindow& window);
    void refresh() override;

private:
    void showPoints();

    std::vector<CharacterDetailSkillItem*> items;
};
