/*
 * Ties the dungeons to the rest of the game: it describes their services, offers the map as a
 * room, steers the tutorial, shows what follows a fight and asks for the data when the game is
 * entered. installDungeons registers all of it, mostly as callbacks. Those read ModelCopy when
 * they are called and not when they are registered, so they go by the progress of that moment.
 */
#include "game/account/level_news.h"
#include "game/account/model_user.h"
#include "game/battle/fights.h"
#include "game/dungeons/challenge.h"
#include "game/dungeons/copy_bubble.h"
#include "game/dungeons/copy_item.h"
#include "game/dungeons/copy_view.h"
#include "game/dungeons/model_copy.h"
#include "game/dungeons/sweep.h"
#include "game/items/first_clear_award.h"
#include "game/items/source.h"
#include "game/link/service_meta.h"
#include "game/session/rooms.h"
#include "game/stage/guide_manager.h"
#include "game/stage/texture_loader.h"
#include "game/stage/views_manager.h"

static void addServices() {
    using ServiceMeta::add;
    // The names are a prefix, first or risk, and an ending, as PointFame::take puts them together.
    // A name changed here has to change there.
    const std::vector<AnswerField> famous = {"firstName", "firstCombat", "firstReportKey",
                                             "riskName",  "riskCombat",  "riskReportKey"};
    // Takes the list by value, so the six fields are added to a copy of what the caller gave.
    auto withFamous = [&](std::vector<AnswerField> fields) {
        fields.insert(fields.end(), famous.begin(), famous.end());
        return fields;
    };
    // Gives the shape that Dungeon::take walks through: chapters with their stars and claimed box,
    // and in each the items with the points' progress.
    auto chapters = [&](std::string_view key, std::vector<AnswerField> point) {
        return listOf(key, {"duplicate", "total", "receive", listOf("items", withFamous(std::move(point)))});
    };
    add("8.2", "查询普通副本", {},
        {"message", chapters("duplicates", {"baseKey", "maxStar", "fights", "resets"}), "story", "lastItem",
         "maxreset"});
    add("8.3", "挑战副本", {"baseItemId"}, {"message", "star", "fights", "story"});
    add("8.4", "扫荡副本", {"baseItemId", "count"}, {"message", "results", "fights"});
    add("8.5", "领取章节宝箱", {"duplicateId"}, {"message", "something"});
    add("8.6", "重置副本次数", {"baseItemId"}, {"message"});
    add("8.7", "查询精英副本", {},
        {"message", chapters("elites", {"baseKey", "maxStar", "fights", "resets"}), "lastElite", "totalCount",
         "maxCount"});
    // Hero points carry difficult in place of maxStar and resets, which is why takeProgress reads
    // them apart.
    add("8.8", "查询英雄副本", {},
        {"message", chapters("difficults", {"baseKey", "difficult", "fights"}), "lastIndex", "totalCount",
         "maxCount"});
    add("8.9", "挑战英雄副本", {"baseKey", "difficult"}, {"message", "story", "difficult", "fights"});
    add("8.10", "查询首杀与险胜", {"baseKey"}, withFamous({"message"}));
    // Asks for nothing, as the server sends it on its own; installDungeons passes it on as a push.
    add("8.100", "首杀与险胜变化", {}, withFamous({"message", "duplicateType", "duplicateKey"}));
    add("19.2", "撒花奖励", {"flowerType", "itemKey", "flowerString"}, {"message"});
}

// After the first victory over a point flowers rain, or what its first conqueror is given is shown.
static bool showAfterFight(const Value& end, const std::function<void()>& closed) {
    // True means that something will be shown and that closed has been handed on to it. On false
    // closed is left untouched.
    const Value asker = end["asker"];
    // Whether the point was the newest is read from the asker, because after Dungeon::clear the
    // model no longer calls it so.
    if (!(end["fightCause"] == FIGHT_REASON_FUBEN) || !(end["endType"] == 1) || !asker["isNewest"].isYes())
        return false;
    const CopyPoint* point = model<ModelCopy>().getCopyPointDataByCopyPointId(asker["point"].integer());
    if (!point) return false;
    const std::string awards = point->row["firstString"].text();
    if (!point->hasFlowers() && awards.empty()) return false;
    // Before the flowers the next point jumps out of the ground. Nobody taps it and is off to another fight
    // meanwhile.
    const double wait = point->hasFlowers() ? 1 : 0.1;
    Node& layer = viewsManager().getSystemLayer();
    // Takes every touch that reaches it during the wait, and removes itself after the same time.
    auto* cover = layer.add<Node>();
    cover->listenToTouches({.began = [](const Touch&) { return true; }});
    cover->run(sequence(delay(wait), removeSelf()));
    // Keeps a copy of the point, since an answer that arrives during the wait can replace the list
    // that the pointer leads into. A point with both flowers and awards shows the flowers here.
    layer.after(wait, [shown = *point, awards, closed] {
        if (shown.hasFlowers()) return CopyBubble::play(shown, closed);
        popup<HaremExporleFirstAward>(Record{{"awards", awards}})->events.bind(StackedNode::GONE, closed);
    });
    return true;
}

// A hero point has no stars, whatever the report says.
static void showResult(const FightReport& report) {
    const int point = report.asker["point"].integer();
    const bool isHero = ModelCopy::kindOfPoint(point) == DungeonKind::Hero;
    // nullopt gives no number of its own, while a hero point gets a fixed 0.
    showChallengeResult(report, {.stars = isHero ? std::optional(0) : std::nullopt});
}

// What others know of the dungeons: places where things can be had.
static DungeonPoints points() {
    // last is about the Normal dungeon alone and includes a chest that was passed. find hands out
    // copied numbers, so nobody outside holds a pointer into the model.
    return {.last = [] { return model<ModelCopy>().get(DungeonKind::Normal).lastPoint; },
            .find = [](int id) -> std::optional<DungeonPoints::Point> {
                const CopyPoint* point = model<ModelCopy>().getCopyPointDataByCopyPointId(id);
                if (!point) return {};
                return DungeonPoints::Point{.fights = point->fights, .limits = point->limits};
            },
            .challenge = [](int id) { Challenge::show(id); }};
}

// Its pictures are read first, so that no frame waits for them.
static void openMap() {
    session().get<TextureLoader>().loadArmature({preloadSheet("ui/dungeon0"), preloadSheet("ui/copyUi0")},
                                                [] {
                                                    // A map that is already open is returned to; a new
                                                    // one is made only where that fails.
                                                    if (!viewsManager().returnTo(CopyView::moduleName))
                                                        open<CopyView>();
                                                });
}

// The tutorial shows how a point is won for the first time. Where it names none, it means the chest that the
// player has just reached.
static bool findPoint(GuideTarget& target) {
    const Dungeon& dungeon = model<ModelCopy>().get(DungeonKind::Normal);
    // With lastFight 4 a step for point 5 still fits and one for point 4 no longer does. lastPoint
    // wouldn't do, because it also counts a passed chest.
    if (!target.field.empty()) return dungeon.lastFight() < Value(target.value).integer();
    const CopyPoint* chest = dungeon.nearBox();
    // Writes the chest's id into the target, so that the tutorial looks for this one item. With no
    // chest near, the target stays as it was and the step doesn't fit.
    if (chest) target = {target.view, target.node, "config.id", std::to_string(chest->id)};
    return chest;
}

void installDungeons(Rooms& rooms) {
    addServices();
    rooms.offer(GuidedWork{CopyItem::moduleName, findPoint});
    // Only the step on btnChallenge is bound to progress: it fits until the first Normal fight is
    // won, as lastFight is 0 up to then. Steps on other nodes fit at any time.
    rooms.offer(GuidedWork{Challenge::moduleName, [](GuideTarget& target) {
                               return target.node != "btnChallenge" ||
                                      model<ModelCopy>().get(DungeonKind::Normal).lastFight() < 1;
                           }});
    rooms.add({.number = MODULE_COPY, .open = openMap, .building = 5, .redPoint = "hao_5"});
    // Both open the same map, which starts with the Normal kind; the player changes over from
    // there.
    for (int module : {MODULE_COPY_ELITE, MODULE_COPY_HERO}) rooms.add({.number = module, .open = openMap});
    rooms.offer(OpeningGuide{MODULE_COPY_ELITE, 315});
    rooms.offer(OpeningGuide{MODULE_COPY_HERO, 319});
    // Practice, bag, line-up, partners and arts can be reached from the map.
    rooms.showBars(CopyView::moduleName, {.bottomEntry = {3, 5, 6, 7, 9}});
    rooms.offer(points());
    // The same cause that showAfterFight checks, so result and aftermath belong to the same
    // fights.
    rooms.offer(FightKind{.cause = FIGHT_REASON_FUBEN, .showResult = showResult});
    rooms.offer(AfterFight{showAfterFight});
    rooms.listenInTown(Event::SWEEP_BACK, [](const Value& swept) {
        createWithMask<Sweep>(swept, {.opacity = 200, .popup = true});
    });
    // Normal names no module, just as choose lets it through without asking whether it is open.
    // The other two name theirs.
    rooms.onEnterGame(DataTurn::Dungeon, [] { model<ModelCopy>().reqCopyData(DungeonKind::Normal); });
    rooms.onEnterGame(DataTurn::EliteDungeon, MODULE_COPY_ELITE,
                      [] { model<ModelCopy>().reqCopyData(DungeonKind::Elite); });
    rooms.onEnterGame(DataTurn::HeroDungeon, MODULE_COPY_HERO,
                      [] { model<ModelCopy>().reqCopyData(DungeonKind::Hero); });
    rooms.onRefreshRedPoints(RedPointTurn::Dungeon, [] { model<ModelCopy>().updateRed(); });
    rooms.onPush("8.100", [](const Value& push) { model<ModelCopy>().updateCopyData(push); });
}
