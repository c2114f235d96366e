#include "game/story/story_result.h"

#include "engine/widgets/bar.h"
#include "game/account/team_progress.h"
#include "game/common/head_item.h"
#include "game/items/prop_item.h"
#include "game/partners/model_role.h"
#include "game/session/def_resource.h"
#include "game/story/model_story.h"
#include "game/text/texts.h"

#include <algorithm>

static constexpr double CLOSES_AFTER = 1.5, APPEARING = 0.3;
static constexpr size_t PARTNERS = 5;
static constexpr int RESOURCE = 1, THINGS = 1000;
static constexpr float STEP = 138;

StoryResult::StoryResult(const std::string& awards, std::function<void()> closed) : BaseView(moduleName) {
    loadLayout("storyResult");
    getLayout().play("open");
    setVisible("gains", !awards.empty());
    if (!awards.empty()) {
        std::string experience;
        std::vector<Value> things;
        for (const Value& award : sumAwards(awards).items()) {
            const bool isResource = award[0] == RESOURCE,
                       isCoins = isResource && award[1] == RESOURCE_YOU_XI_BI;
            if (isCoins) setText("moneyLabel", award[2]);
            if (isResource && award[1] == RESOURCE_PARTNER_EXP) experience = award[2].text();
            if (isCoins || award[1].number() >= THINGS) things.push_back(award);
        }
        showTeam();
        showPartners(experience);
        showAwards(things);
    }
    after(CLOSES_AFTER, [this, closed = std::move(closed)] {
        setHandle("Panel_up", [this, closed] {
            model<ModelStory>().events.trigger(ModelStory::STORYRESULT_CLOSE);
            raise(Event::SHOW_LEVEL_UP);
            close();
            closed();
        });
    });
}

// As it stood before the gain: a new level is celebrated behind this window.
void StoryResult::showTeam() {
    const auto& progress = model<ModelStory>();
    const TeamProgress before = teamProgress(progress.levelBefore, progress.expsBefore);
    setText("lvLabel", progress.levelBefore);
    setText("expLabel", before.getText());
    getWidget<Bar>("progressBar").setPercent(before.getPercent());
}

void StoryResult::showPartners(const std::string& experience) {
    auto partners = model<ModelRole>().getCharacterInEmbattle();
    partners.resize(std::min(partners.size(), PARTNERS));
    std::vector<std::shared_ptr<Node>> slots;
    for (const auto& partner : partners) {
        auto slot = std::make_shared<Cell>("storyResultPartner", Size{STEP, 0});
        auto head = std::make_shared<HeadItem>(partner.base->row);
        head->setQuality(partner.quality);
        head->setLevel("Lv" + std::to_string(partner.level));
        head->setStarNum(partner.base->stars);
        head->setScale(0.7f);
        slot->getWidget("head").addChild(std::move(head));
        slot->getWidget<Bar>("bar").setPercent(static_cast<float>(partner.expCurrOfLevel) * 100 /
                                               static_cast<float>(std::max(1, partner.expTotalOfLevel)));
        slot->setText("text", experience.empty() ? "" : "+" + experience);
        const double begins = 0.9 + APPEARING * static_cast<double>(slots.size());
        slot->getWidget("text").run(sequence(delay(begins), moveBy(0.3, {0, 40}), delay(0.3), fadeOut(0.3)));
        slots.push_back(std::move(slot));
    }
    lineUp("rolePanel", slots);
}

void StoryResult::showAwards(const std::vector<Value>& awards) {
    std::vector<std::shared_ptr<Node>> cells;
    for (const Value& award : awards) cells.push_back(PropItem::ofAward(award, PropItem::Named::Yes));
    lineUp("Panel_img", cells);
}

void StoryResult::lineUp(const char* name, const std::vector<std::shared_ptr<Node>>& things) {
    Widget& panel = getWidget(name);
    const float room = panel.getSize().width, needed = STEP * static_cast<float>(things.size());
    float x = (room - needed) / 2;
    panel.setScale(std::min(1.f, room / std::max(1.f, needed)));
    for (const auto& thing : things) {
        thing->setAnchor(0, 0);
        thing->setPosition(x + (STEP - thing->getSize().width) / 2, 0);
        x += STEP;
        thing->setOpacity(0);
        thing->run(sequence(delay(turn), fadeIn(APPEARING)));
        turn += APPEARING;
        panel.addChild(thing);
    }
}
