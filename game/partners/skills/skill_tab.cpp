/*
 * Lists the skills of the window's partner as cards, ordered by type, above which stands the state
 * of the skill points. refresh() can run any number of times: it shows the points anew, adds cards
 * only when there are too few, and hands each skill to a card. Cards are kept in `items` and
 * reused, never removed.
 */
#include "game/partners/skills/skill_tab.h"

#include "game/account/model_user.h"
#include "game/common/countdown.h"
#include "game/data/table_meta_helper.h"
#include "game/partners/skills/detail_skill_item.h"

#include <algorithm>

CharacterTabSkillView::CharacterTabSkillView(PartnerWindow& window)
    : PartnerTab(moduleName, window, "partnerSkills") {
    setHandle("btnBuyPoints", [] { CharacterDetailSkillItem::buyPoints(); });
}

static int typeOf(const PartnerSkill& skill) {
    return TableMetaHelper::getRow(DIC_FIGHT_SKILL, skill.fatherKey)["skillType"].integer();
}

void CharacterTabSkillView::refresh() {
    showPoints();
    const Partner& partner = *getPartner().data;
    // A copy, so that sorting for display leaves the partner's own order alone. Skills of one type
    // keep that order among themselves.
    std::vector<PartnerSkill> skills = partner.skills;
    std::ranges::stable_sort(skills, {}, typeOf);
    Widget& place = getWidget("skills");
    while (items.size() < skills.size()) {
        auto* item = items.emplace_back(place.add<CharacterDetailSkillItem>());
        const float step = item->getSize().height + 6;
        // `items` already counts the new card. In a place 500 high with cards of 100, the step is
        // 106: the first stands at 400, the second at 294, which leaves 6 between them.
        item->setPosition(0, place.getSize().height - step * static_cast<float>(items.size()) + 6);
    }
    for (size_t i = 0; i < items.size(); i++) {
        // Cards left over from a partner with more skills are hidden and keep their old content.
        items[i]->setVisible(i < skills.size());
        if (i < skills.size()) items[i]->show(partner, skills[i]);
    }
}

void CharacterTabSkillView::showPoints() {
    const auto& user = model<ModelUser>();
    const double points = user.getRoleResource(RESOURCE_SKILL_POINT);
    const bool isFull = points >= user.getSkillPointMax(), isEmpty = points <= 0;
    const double left = user.getRecovery(RESOURCE_SKILL_POINT).untilNext(user.getServerTime());
    setVisible("btnBuyPoints", isEmpty);
    setVisible("labelNext", !isFull);
    setText("labelPoints", isEmpty ? "后获得 1 技能点" : "剩余技能点数: " + numberToString(points));
    // Without points the time comes first.
    Widget &time = getWidget("labelNext"), &text = getWidget("labelPoints");
    countDown(time, isFull ? 0 : user.getServerTime() + left, [isEmpty](double seconds) {
        const std::string shown = TimeUtil::formatTime(seconds);
        return isEmpty ? shown : "(" + shown + ")";
    });
    Widget &first = isEmpty ? time : text, &second = isEmpty ? text : time;
    // Anchors may differ, so each x is worked out from the left edge: a first label 60 wide with
    // anchor 0.5 goes to 44 and starts at 14. The second then starts at 14 + 60 + 8 = 82. Widths
    // depend on the texts, so this comes after them.
    first.setPosition(first.getSize().width * first.getAnchor().x + 14, first.getPosition().y);
    second.setPosition(first.boundingBox().x + first.getSize().width + 8 +
                           second.getSize().width * second.getAnchor().x,
                       second.getPosition().y);
}
