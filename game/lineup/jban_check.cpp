/*
 * Finds the bonds that a newcomer completes and announces them one after another in the middle of
 * the screen. One check() boils a team down to base ids for the other, which groups the bonds by
 * their partners and gives each a node with its own timed sequence. From then on the nodes run by
 * themselves; the session keeps references to them so that clear(), and the next check(), can end
 * them early.
 */
#include "game/lineup/jban_check.h"

#include "engine/engine.h"
#include "engine/scene/label.h"
#include "engine/scene/nine_slice.h"
#include "game/data/table_meta_helper.h"
#include "game/lineup/model_embattle.h"
#include "game/partners/partner_tables.h"
#include "game/stage/views_manager.h"
#include "game/text/texts.h"

#include <algorithm>
#include <map>
#include <set>

namespace JBanCheck {

static constexpr double EACH = 0.9, BETWEEN_GROUPS = 0.5;
static constexpr float BAND = 36, FLIGHT = 250;
static constexpr Color NAMES{249, 151, 10, 255}, GAINS{26, 224, 50, 255}, WHITE{255, 255, 255, 255};

// The announcements on their way.
struct Announcements {
    // Weak, since an announcement removes itself at its end and clear() may come later.
    std::vector<Weak<Node>> nodes;
};

// The bonds for which everybody is there.
static std::vector<const Bond*> complete(const std::vector<int>& baseIds) {
    const std::set<int> there(baseIds.begin(), baseIds.end());
    std::vector<const Bond*> bonds;
    // The owner is there by himself, so just the others need checking. A bond without others is
    // passed over, as all_of holds for an empty list.
    for (int owner : baseIds)
        for (const Bond& bond : PartnerTables::getBonds(owner))
            if (!bond.otherKeys.empty() &&
                std::ranges::all_of(bond.otherKeys, [&](int key) { return there.contains(key); }))
                bonds.push_back(&bond);
    return bonds;
}

// Words side by side on a dark band, standing by their middle.
struct Words {
    std::string text;
    Color color;
};
// The backing goes in first to lie beneath the words but is sized last, when their widths are
// known: words 100 and 60 wide start at 0 and 100, and the backing becomes 168 by 40.
static std::shared_ptr<Node> band(const std::vector<Words>& words) {
    auto line = std::make_shared<Node>();
    auto* back = line->add<NineSlice>("#common/buzhen_heisetoumingdi.png");
    float x = 0;
    for (const Words& part : words) {
        auto* label = line->add<Label>(part.text, TextStyle{.size = 26, .outlineWidth = 1});
        label->setColor(part.color);
        label->setAnchor(0, 0.5f);
        label->setPosition(x, BAND / 2);
        x += label->getSize().width;
    }
    line->setSize({x, BAND});
    line->setAnchor(0.5f, 0.5f);
    back->setSize({x + 8, BAND + 4});
    back->setPosition(x / 2, BAND / 2);
    return line;
}

static std::shared_ptr<Node> announcement(const Bond& bond) {
    auto node = std::make_shared<Node>();
    const std::string& owner = PartnerTables::getCharacterData(bond.owerKey).name;
    node->addChild(band({{"[" + (owner.empty() ? "找不到基础伙伴数据" : owner) + "]", NAMES},
                         {"的羁绊", WHITE},
                         {"[" + bond.jointName + "]", NAMES},
                         {"被激活", WHITE}}));
    std::vector<Words> gains;
    // '#' parts the gains, ':' their property, amount and kind. An amount of 15 reads "+15%" with
    // kind 1 and "+15" with kind 0; unknown properties and other kinds are left out.
    for (const Value& gain : splitText(bond.additions, '#').items()) {
        const Value fields = splitText(gain, ':');
        const Value property = TableMetaHelper::getProperty(fields[0]);
        const int kind = fields[2].integer();
        if (property.isNothing() || (kind != 0 && kind != 1)) continue;
        gains.push_back(
            {" " + property["displayName"].text() + "+" + fields[1].text() + (kind ? "% " : " "), GAINS});
    }
    if (!gains.empty()) node->addChild(band(gains))->setPosition(0, -BAND - 8);
    return node;
}

void clear() {
    for (auto& node : std::exchange(session().get<Announcements>().nodes, {}))
        if (node) node->remove();
}

void check(int newcomer, const std::vector<int>& others) {
    clear();
    std::vector<int> all{newcomer};
    // The newcomer goes in once even if the others name him too; twice, he would bring his bonds
    // twice.
    std::ranges::copy_if(others, std::back_inserter(all), [=](int other) { return other != newcomer; });
    // Bonds between the same partners belong together: the figures flash once for all of them.
    std::map<std::set<int>, std::vector<const Bond*>> groups;
    for (const Bond* bond : complete(all)) {
        std::set<int> members(bond->otherKeys.begin(), bond->otherKeys.end());
        members.insert(bond->owerKey);
        // Owner 1 with partner 2 and owner 2 with partner 1 share the key {1, 2}.
        if (members.contains(newcomer)) groups[members].push_back(bond);
    }

    const Size screen = engine().stage.getSize();
    double begin = 0;
    for (const auto& [members, bonds] : groups) {
        for (const Bond* bond : bonds) {
            auto node = announcement(*bond);
            node->setPosition(screen.width / 2, screen.height / 2);
            node->setOpacity(0);
            // Copies the members, as the groups are gone when this runs.
            auto tellFigures = [members, newcomer, isFirst = bond == bonds.front()] {
                if (!isFirst) return;
                for (int member : members)
                    model<ModelEmbattle>().events.trigger(
                        ModelEmbattle::JIBAN_VALID_CHARACTER_IN_EMBATTLE,
                        Record{{"baseId", member}, {"trigger", member == newcomer}});
            };
            // Takes 1.7 seconds from `begin`. Two bonds in the first group and one in the second
            // begin at 0, 0.9 and 2.3; the first rises from 0.9 on, which clears the middle before
            // the second fades in at 1.2.
            node->run(sequence(delay(begin), call(tellFigures), delay(0.3), fadeIn(0.1), delay(0.5),
                               together(moveBy(0.8, {0, FLIGHT}), sequence(delay(0.7), fadeOut(0.1))),
                               removeSelf()));
            session().get<Announcements>().nodes.push_back(node.get());
            viewsManager().addToTop(std::move(node));
            begin += EACH;
        }
        begin += BETWEEN_GROUPS;
    }
}

void check(int64_t newcomer, const std::vector<LineUpMember>& team) {
    // Stays 0 if the newcomer isn't in the team or has no place; then running announcements go on
    // undisturbed.
    int joined = 0;
    std::vector<int> others;
    for (const LineUpMember& member : team)
        if (member.id == newcomer)
            joined = member.isPlaced() ? member.fatherid : 0;
        else if (member.isPlaced())
            others.push_back(member.fatherid);
    if (joined) check(joined, others);
}

} // namespace JBanCheck
