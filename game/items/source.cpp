/*
 * Turns the "source" text of a table row into places where the thing can be had, and leads the
 * player there. Source::of matches each entry against PLACES, placeFor words it for the kind of
 * thing, and an entry for dungeon points fans out into one record per point. Afterwards a nonzero
 * point decides the path in isOpen, getRest and go: points ask the DungeonPoints that a room
 * offers, other places ask the module checks.
 */
#include "game/items/source.h"

#include "engine/base/random.h"
#include "game/account/doors.h"
#include "game/account/model_user.h"
#include "game/data/table_meta_helper.h"
#include "game/items/item_kind.h"
#include "game/stage/alert_view.h"
#include "game/start/app.h"
#include "game/text/texts.h"

#include <algorithm>

namespace {

constexpr int DUNGEON_POINT = 1;

// `path` is the number that opens an entry in a row's text; `module` is where the place leads, and
// several paths may share one.
struct Place {
    int path, module;
    const char *name, *icon;
    // Why one goes there for experience, for a partner's shards, and for everything else, which may be named.
    const char *experience = "", *shards = "", *others = "";
};

constexpr Place PLACES[] = {
    {DUNGEON_POINT, MODULE_COPY, "普通副本", "putongfuben"},
    {2, MODULE_CARD, "寻宝", "xunbao", "", "通过寻宝可以获取"},
    {3, MODULE_SHOP, "主城商店", "zhuchengshangdian", "有概率刷新经验丹", "有概率刷新伙伴星墨石",
     "有概率刷出{0}"},
    {4, MODULE_ARENA, "竞技场", "jijingchangshangdian", "可以在荣誉商店中兑换", "可以在荣誉商店中兑换",
     "可以在荣誉商店中兑换"},
    {5, MODULE_HIDDENFAMILY, "隐藏世家", "yincangshijia", "可以在功勋商店中兑换", "可以在功勋商店中兑换"},
    {6, MODULE_COPY_ELITE, "精英副本", "jingyingfuben", "", "", "每个精英据点都会有掉落"},
    {7, MODULE_STORY, "剧情", "juqing", "", "", "每章剧情都会有掉落"},
    {8, MODULE_DAILY, "日常挑战", "richangtiaozhan", "通过经验丹挑战可以获得", "", "通过{0}挑战可以获得"},
    {9, MODULE_SEKKOKU, "天堑攻防", "tiandiangongfang", "探索和防守据点可以获得", "伙伴探索可以获得星墨石"},
    {10, MODULE_COPY, "普通副本", "putongfuben", "挑战副本关卡可以获得", "挑战副本关卡可以获得",
     "挑战副本关卡可以获得"},
    {11, MODULE_COPY, "英雄副本", "jingyingfuben", "", "", "每个英雄据点都会有掉落"},
    {12, MODULE_HAREM, "探险", "xunbao", "", "", "探险有几率获得"},
    {13, MODULE_HERO_TRIAL, "英雄试炼", "yingxiongshilian", "", "", "在试炼中获胜有几率获得"},
    {14, MODULE_TASK, "任务", "richangtiaozhan", "", "", "完成每天的任务可以获得"}};

// {0} in `others` becomes the thing's name; the texts for shards and experience are taken as they
// stand.
Source placeFor(const Place& place, const Value& thing) {
    const ItemKind kind = itemKindOf(thing);
    return {.name = place.name,
            .picture = std::string("res/img/getpathicon/1/huodetujing_icon_") + place.icon + ".png",
            .detail = kind == ItemKind::Shard        ? place.shards
                      : kind == ItemKind::Experience ? place.experience
                                                     : formatWithParamsEx(place.others, thing["name"]),
            .module = place.module};
}

// Null while no room offers it, so callers test it first.
const DungeonPoints* dungeons() {
    return app().rooms.offered<DungeonPoints>();
}

} // namespace

std::vector<Source> Source::of(const Value& row) {
    std::vector<Source> sources;
    for (const Value& entry : splitText(row["source"], '#').items()) {
        const Value fields = splitText(entry, ':');
        auto place = std::ranges::find(PLACES, fields[0].integer(), &Place::path);
        // An entry whose number isn't in PLACES is dropped silently.
        if (place == std::end(PLACES)) continue;
        const Source source = placeFor(*place, row);
        if (place->path != DUNGEON_POINT) {
            sources.push_back(source);
            continue;
        }
        // One record for each point: "1:2-14,13-101" gives chapter 2 with point 14 and chapter 13
        // with point 101, both copied from the same place. A point without a table row is left
        // out.
        for (const Value& pair : splitText(fields[1], ',').items()) {
            const Value numbers = splitText(pair, '-');
            const Value point = TableMetaHelper::getRow(DIC_COPY_POINT, numbers[1]);
            if (point.isNothing()) continue;
            sources.push_back(source);
            sources.back().chapter = numbers[0].integer();
            sources.back().point = numbers[1].integer();
            // The place's own name moves to `kind`, since `name` now tells chapter and point.
            sources.back().kind = source.name;
            sources.back().name = "第" + numbers[0].text() + "章 " + point["name"].text();
            sources.back().scene =
                "#bag/iconToget/huoban_" +
                TableMetaHelper::getRow(DIC_COPY_SECTION, point["duplicate"])["map"].text() + "_" +
                std::to_string(randomWhole(1, 3)) + ".png";
        }
    }
    return sources;
}

// Walks down from the last cleared point to the first row that has a name and no limit. Point 14
// of chapter 2 gives "1:2-14#14#6", which Source::of can read. Without such a point it is
// "10#14#6", where 10 leads to the dungeons as a whole.
std::string Source::ofExperience() {
    constexpr const char* OTHERS = "#14#6";
    for (int id = dungeons() ? dungeons()->last() : 0; id > 0; id--)
        if (const Value point = TableMetaHelper::getRow(DIC_COPY_POINT, id);
            point.has("name") && !point["limits"].isYes())
            return "1:" + point["duplicate"].text() + "-" + std::to_string(id) + OTHERS;
    return std::string("10") + OTHERS;
}

bool Source::isOpen() const {
    if (!point) return canEnter(module);
    return dungeons() && dungeons()->last() >= point;
}

Source::Rest Source::getRest() const {
    if (!point) return {};
    const auto found = dungeons() ? dungeons()->find(point) : std::nullopt;
    if (!found || !found->limits) return {"不限"};
    // With 3 fights left of 5 this reads "3/5"; a count below zero reads as 0 and is over as well.
    return {std::to_string(std::max(0, found->fights)) + "/" + std::to_string(found->limits),
            found->fights <= 0};
}

void Source::go(const std::function<void()>& leave) const {
    if (point) {
        if (!dungeons() || !dungeons()->find(point)) return AlertView::showMessage("副本数据异常!");
        return dungeons()->challenge(point);
    }
    if (!canEnter(module)) {
        const auto& user = model<ModelUser>();
        // A module that counts as open and yet can't be entered gets the message without a level.
        const int level = user.isModuleOpen(module) ? 0 : user.getLevelModuleOpen(module);
        return AlertView::showMessage(level > 0 ? "队伍等级" + std::to_string(level) + "级开放" : "尚未开放");
    }
    // Whoever leaves takes this record along.
    const int goal = module == MODULE_COPY_ELITE ? MODULE_COPY : module;
    // Nothing below may read a member, so the goal is worked out beforehand.
    leave();
    goToModule(goal);
}
