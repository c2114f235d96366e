#include "game/exploration/model_exporle.h"

#include "engine/base/random.h"
#include "game/account/model_user.h"
#include "game/battle/fights.h"
#include "game/data/table_meta_helper.h"
#include "game/harem/model_harem.h"
#include "game/text/texts.h"

#include <algorithm>

// The resets among the rights of a VIP level.
static constexpr int RESETS = 8;

ModelExporle::ModelExporle() {
    listen(Event::FIGHT_END, [this](const Value& end) {
        const bool isHere = end["fightCause"] == FIGHT_REASON_EXPLORE && !end["isReplay"].isYes();
        if (isHere && end["endType"] == 1) finishStep(end["asker"], true);
    });
}

Area* ModelExporle::find(int id) {
    auto found = std::ranges::find(areas, id, &Area::id);
    return found == areas.end() ? nullptr : &*found;
}

const Area* ModelExporle::getExporleDataById(int id) const {
    return const_cast<ModelExporle*>(this)->find(id);
}

bool ModelExporle::isOpen(const Area& area) const {
    return area.id <= getTheNewExploreId() && model<ModelUser>().getLevel() >= area.getNeededLevel();
}

int ModelExporle::getResetsLeft(const Area& area) const {
    return std::max(0, TableMetaHelper::getVipNum(RESETS, model<ModelUser>().getVipLevel()) - area.rcount);
}

ExploreEvent ModelExporle::getEvent(int area, ExploreEvent::Kind kind) const {
    return {kind, TableMetaHelper::getExploreEvent(area).find("eventKey", kind)};
}

ExploreEvent ModelExporle::pickEvent(int area) const {
    const ExploreEvent cards = getEvent(area, ExploreEvent::Cards);
    return randomWhole(1, 10) == 5 && !cards.row.isNothing() ? cards : getEvent(area, ExploreEvent::Find);
}

// --- Requests

void ModelExporle::reqExporleData() {
    send("25.0", Record{{"beautyKey", model<ModelHarem>().curGirlId}}, [this](const Value& answer) {
        if (!succeeded(answer)) return;
        take(answer);
        raise(EXPLORE_UPDATE_VIEW);
    });
}

void ModelExporle::take(const Value& answer) {
    areas.clear();
    for (const Value::Entry& entry : TableMetaHelper::getData(DIC_EXPLORE).fields()) {
        const Value today = answer["explores"].find("baseKey", entry.value["id"]);
        areas.push_back({.id = entry.value["id"].integer(),
                         .row = entry.value,
                         .value = std::clamp(today["value"].integer(), 0, Area::STEPS),
                         .rcount = today["rcount"].integer()});
    }
    std::ranges::sort(areas, {}, &Area::id);
    timesTold++;
    if (answer.has("completes")) completes.clear();
    for (const Value& id : answer["completes"].items()) completes.insert(id.integer());
}

void ModelExporle::reqIntoExporle(int area, Done done) {
    entered = 0;
    ask(
        "25.1", Record{{"baseKey", area}}, [this, area](const Value&) { entered = area; }, std::move(done));
}

// What a lost answer has brought is handed out to whoever enters anew. Cards that are known wait for him, but
// for one that was just being turned.
void ModelExporle::findOut() {
    if (entered && (!cards || isUnderWay("25.3"))) send("25.1", Record{{"baseKey", entered}});
    catchUp();
}

void ModelExporle::reqExporle(int area, const ExploreEvent& event, Found found) {
    ask(
        "25.2", Record{{"eventKey", event.kind}},
        [this, area, event, found](const Value& answer) {
            if (event.kind == ExploreEvent::Cards) cards = {event, answer["something"]};
            finishStep(nextStep(area), false);
            found(answer["something"]);
        },
        [found](bool hasSucceeded) {
            if (!hasSucceeded) found({});
        });
}

void ModelExporle::reqFight(int area, ExploreEvent::Kind event, Done accepted) {
    Value step = nextStep(area);
    requestFight({.service = "25.2",
                  .fields = Record{{"eventKey", event}},
                  .cause = FIGHT_REASON_EXPLORE,
                  .asker = step,
                  .answered =
                      [this, step, accepted](const Value& answer) mutable {
                          // It is fought already: whoever tells of the areas from now on has counted it.
                          if (succeeded(answer)) step.set("timesTold", timesTold);
                          accepted(succeeded(answer));
                      },
                  .lookAgain = [this] { reqExporleData(); },
                  .isWon = [this, step] { return hasEnded(step); }});
}

void ModelExporle::reqSExporle(Found turned) {
    askFor("25.3", {}, [this, turned](const Value& answer) {
        // Without an answer it may have been turned all the same.
        if (cards && (succeeded(answer) || answer.isNothing())) cards->isFree = false;
        // Whatever else it lists, only the first was won.
        turned(succeeded(answer) ? splitText(answer["something"], '#')[0] : Value());
    });
}

void ModelExporle::reqExporleReset(int id, Done done) {
    ask(
        "25.4", Record{{"baseKey", id}},
        [this, id](const Value&) {
            Area* area = find(id);
            if (!area) return;
            area->value = 0;
            area->rcount++;
            raise(EXPLORE_RESET_BACK, Record{{"baseKey", id}});
        },
        std::move(done));
}

// --- Steps

// What only who is about to make a step knows: whether it ends the area, and for the first time.
Value ModelExporle::nextStep(int id) const {
    const Area* area = getExporleDataById(id);
    return Record{{"baseKey", id},
                  {"isLast", area && area->isLastStepNext()},
                  {"isFirst", !completes.contains(id)},
                  {"timesTold", timesTold}};
}

void ModelExporle::finishStep(const Value& step, bool isFight) {
    const int id = step["baseKey"].integer();
    Area* area = find(id);
    if (!area) return;
    if (step["timesTold"] == timesTold && !area->isDone()) area->value++;
    if (step["isLast"].isYes()) completes.insert(id);
    raise(EXPLORE_EXPLORE_EVENT, Record{{"baseKey", id}, {"isFight", isFight}});
    if (step["isLast"].isYes())
        raise(EXPLORE_OPEN_EVENT,
              Record{{"baseKey", id}, {"isFirst", step["isFirst"]}, {"isFight", isFight}});
}

// Whether the areas tell that this was the last step there. A new day has forgotten it, unless it was the
// first time.
bool ModelExporle::hasEnded(const Value& step) const {
    const Area* area = getExporleDataById(step["baseKey"].integer());
    return area && step["isLast"].isYes() &&
           (area->isDone() || (step["isFirst"].isYes() && completes.contains(area->id)));
}
