/*
 * Draws nine places on a panel and sets the figures of a given line-up on them. `show` takes a
 * config with "formations", which the constructor reads through readFormations. showTeam first
 * turns an NPC team's row into the same form with formationsOf, so both ways meet in one reader.
 */
#include "game/lineup/competition_room_battle_pre_view.h"

#include "game/data/table_meta_helper.h"
#include "game/text/texts.h"

static constexpr Size PANEL{535, 544};
static constexpr float SLOT = 133, SLOT_STEP = 171;

CompetitionRoomBattlePreView::CompetitionRoomBattlePreView(Value given)
    : BaseView(moduleName, std::move(given)) {
    setSize(PANEL);
    add<Sprite>("res/img/battlecommon/buzhen-tu-dikuang2.png")
        ->setPosition(PANEL.width / 2, PANEL.height / 2);
    // Three columns from the right, each from the top.
    auto middleOf = [](int place) {
        // Place 1 is at the top right, at (438.5, 443.5), and 2 lies below it. Place 5 is second
        // in both directions, at (267.5, 272.5).
        return Vec2{372 - SLOT_STEP * static_cast<float>((place - 1) / 3) + SLOT / 2,
                    377 - SLOT_STEP * static_cast<float>((place - 1) % 3) + SLOT / 2};
    };
    for (int place = 1; place <= 9; place++)
        add<Sprite>("res/img/battlecommon/place.png")->setPosition(middleOf(place));
    for (const LineUpMember& member : readFormations(config)) {
        auto* figure = add<EmbattleRole>(member);
        figure->setAnchor(0.5f, 0.5f);
        figure->setPosition(middleOf(member.position));
    }
}

void CompetitionRoomBattlePreView::show(Value config) {
    createWithMask<CompetitionRoomBattlePreView>(std::move(config), {.popup = true, .outsideCloses = true});
}

void CompetitionRoomBattlePreView::showTeam(const Value& key) {
    show(Record{{"formations", formationsOf(TableMetaHelper::getRow(DIC_INSTANCE_NPC, key))}});
}

std::vector<LineUpMember> CompetitionRoomBattlePreView::readFormations(const Value& config) {
    std::vector<LineUpMember> members;
    for (const Value& entry : config["formations"].items()) {
        // A record is known by its "position"; anything else is split as text. Both end in the
        // same order, so "1:12:30:5" is partner 12 at level 30 and quality 5 on place 1.
        const bool isRecord = !entry["position"].isNothing();
        const Value fields =
            isRecord ? List{entry["position"], entry["fatherId"], entry["level"], entry["quality"]}
                     : splitText(entry, ':');
        const LineUpMember member{.fatherid = fields[1].integer(),
                                  .level = fields[2].integer(),
                                  .quality = fields[3].integer(),
                                  .position = fields[0].integer(),
                                  .isNpc = config["isnpc"] == 1};
        // What names no place, or isn't whole, can't be shown.
        if (member.isPlaced() && fields[3].isNumeric()) members.push_back(member);
    }
    return members;
}

// The leader comes first, then the others. "301:4:20:5" becomes NPC 301 with quality 4 and level
// 20 on place 5; records with names spare readFormations this different order.
Value CompetitionRoomBattlePreView::formationsOf(const Value& team) {
    Value formations = List();
    // The row names each by NPC, quality, level and place.
    for (const char* column : {"leader", "baseNpcs"})
        for (const Value& npc : splitText(team[column], '#').items()) {
            const Value fields = splitText(npc, ':');
            const Value level =
                fields[2].isYes() ? fields[2] : TableMetaHelper::getRow(DIC_BASE_NPC, fields[0])["level"];
            formations.add(Record{
                {"position", fields[3]}, {"fatherId", fields[0]}, {"level", level}, {"quality", fields[1]}});
        }
    return formations;
}
