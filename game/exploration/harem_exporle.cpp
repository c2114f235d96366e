/*
 * Switches one window between two panels, the row of areas and the way through the chosen one. The
 * model holds the progress; its events redraw the areas, and the carousel's choice tells which
 * area the buttons act on. A step walks first, then either meets a foe or shows what the server's
 * answer brought, and goOn leaves the area once its last step is done. News of an area's end waits
 * in ended until onEnd uses it up. Answers and timers may come late, so they check the panel, the
 * area or the weak pointers before they act.
 */
#include "game/exploration/harem_exporle.h"

#include "engine/widgets/bar.h"
#include "game/account/model_user.h"
#include "game/battle/fights.h"
#include "game/common/pop_card_award.h"
#include "game/data/table_meta_helper.h"
#include "game/exploration/harem_exporle_card.h"
#include "game/exploration/harem_exporle_info.h"
#include "game/exploration/model_exporle.h"
#include "game/exploration/questions.h"
#include "game/harem/backdrop.h"
#include "game/harem/model_harem.h"
#include "game/items/first_clear_award.h"
#include "game/items/model_award_type.h"
#include "game/session/def_modules.h"
#include "game/stage/alert_view.h"
#include "game/stage/display.h"
#include "game/stage/effect_mgr.h"
#include "game/stage/interaction.h"
#include "game/stage/views_manager.h"

static constexpr const char* MIST = "res/img/map/exploreMo.jpg";
static constexpr double WALKING = 1.5, NEXT_STEP = 3, CARD_STAYS = 1.5;
static constexpr std::string_view ENOUGH = "#fa960a", TOO_LITTLE = color::_ed1212;

HaremExporle::HaremExporle(Value given) : BaseView(moduleName, std::move(given)) {
    loadSheet("haremExporle0");
    loadSheet("story0");
    loadLayout("haremExporle");
    showCover(MIST);
    Widget& room = getWidget("panel");
    carousel = room.add<AreaCarousel>(room.getSize());
    carousel->onChosen = [this] { updateView(); };
    carousel->onTap = [](int id) { HaremExporleInfo::show(*model<ModelExporle>().getExporleDataById(id)); };

    setHandle("btnBack", [this] { goBack(); });
    setHandle("intoBtn", [this] { enter(); });
    setHandle("btnExplore", [this] { step(); });
    listen(model<ModelExporle>(), ModelExporle::EXPLORE_UPDATE_VIEW, [this] {
        showAreas();
        // Whoever was in the way is beaten already.
        if (encounter && chosen() && !chosen()->isFightNext()) endEncounter();
    });
    listen(model<ModelExporle>(), ModelExporle::EXPLORE_RESET_BACK, [this] { showAreas(); });
    listen(Event::VIP_LEVEL_UP, [this] { updateView(); });
    listen(model<ModelExporle>(), ModelExporle::EXPLORE_EXPLORE_EVENT,
           [this](const Value& news) { onStep(news); });
    listen(model<ModelExporle>(), ModelExporle::EXPLORE_OPEN_EVENT, [this](const Value& news) {
        ended = news;
        // What the last step has brought is seen first.
        const bool isOnTheWay = panel == Panel::Way && news["baseKey"] == carousel->getChosen();
        // A won fight, or an area that isn't on the screen, has nothing left to show, so its end
        // is handled at once. Otherwise the find or the cards come first, and goOn reaches onEnd
        // through goBack.
        if (news["isFight"].isYes() || !isOnTheWay) onEnd();
    });
    // Who has lost may try again.
    listen(Event::FIGHT_END, [this](const Value& end) {
        if (encounter && end["fightCause"] == FIGHT_REASON_EXPLORE) encounter->offerAgain();
    });
    show(Panel::Areas);
    showAreas();
    model<ModelExporle>().reqExporleData();
}

void HaremExporle::onCleanup() {
    BaseView::onCleanup();
    // meet has hidden the UI. When the window closes in the middle of an encounter, endEncounter
    // doesn't run, so the UI must come back here.
    if (encounter) viewsManager().showUI();
}

void HaremExporle::show(Panel which) {
    panel = which;
    setVisible("panel_main", panel == Panel::Areas);
    setVisible("panel_exporle", panel == Panel::Way);
    updateView();
}

// Out of an area, and from the areas out of here.
void HaremExporle::goBack() {
    if (panel == Panel::Areas) return close();
    // leaveArea goes first: it sets the panel to Areas, so onEnd has no area left to leave and
    // only moves the carousel on.
    leaveArea();
    onEnd();
}

void HaremExporle::leaveArea() {
    // A walk that went on would put the area's map back over the mist and then start its meeting
    // or find among the areas.
    walking.stop();
    endEncounter();
    if (talk) talk->remove();
    if (card) card->remove();
    showCover(MIST);
    show(Panel::Areas);
}

// Behind an area's last step there is only the way back.
void HaremExporle::goOn() {
    // Finds and cards end here after each step. With 9 of 10 steps done nothing happens; with 10
    // the player is led out.
    if (panel == Panel::Way && chosen()->isDone()) goBack();
}

// --- The areas

const Area* HaremExporle::chosen() const {
    return model<ModelExporle>().getExporleDataById(carousel->getChosen());
}

void HaremExporle::showAreas() {
    const auto& exploration = model<ModelExporle>();
    // Without item 1 the carousel is still empty: the first time it opens at the newest area,
    // later it stays where the player has moved it.
    const bool isFirst = !carousel->find(1);
    carousel->show(isFirst ? exploration.getTheNewExploreId() : carousel->getChosen());
    updateView();
}

void HaremExporle::updateView() {
    const Area* area = chosen();
    setVisible("intoBtn", area);
    // While the model has no such area, the button is hidden and the texts stay as they are.
    if (!area) return;
    setText("nameLabel", area->row["name"]);
    setText("sceneLabel", area->row["name"]);
    setText("barLabel", std::to_string(area->getLeft()) + "%");
    setText("Label_93_0", "x" + area->row["deplete"].text());
    getWidget<Bar>("ProgressBar").setPercent(static_cast<float>(area->getLeft()));

    auto hint = [this](const std::string& text, std::string_view color) {
        setVisible("lvInfo", !text.empty());
        setText("lvInfoLabel", text);
        getWidget("lvInfoLabel").setColor(HEX2RGB(color));
    };
    // Too low a level hides the button and names the level instead: an area that needs 20 shows
    // "20级开启" to a player of level 18. For an explored area the same button resets, and the hint
    // tells how often that is left.
    const bool isStrong = model<ModelUser>().getLevel() >= area->getNeededLevel();
    setVisible("intoBtn", isStrong);
    setText("intoBtn", area->isDone() ? "重置" : "进入");
    if (!isStrong)
        hint(std::to_string(area->getNeededLevel()) + "级开启", TOO_LITTLE);
    else if (area->isDone())
        hint("今日可重置次数：" + std::to_string(model<ModelExporle>().getResetsLeft(*area)), ENOUGH);
    else
        hint("", ENOUGH);
}

void HaremExporle::enter() {
    // Cards that he has left wait in their area, where he still is.
    if (const auto& cards = model<ModelExporle>().cards) {
        // arrive works on the chosen area, so the carousel must first stand at the one the cards
        // belong to. He has entered it before, so no request is sent.
        carousel->show(cards->event.row["baseKey"].integer());
        return arrive();
    }
    const Area* area = chosen();
    if (!area) return;
    if (area->isDone()) return reset(*area);
    if (!model<ModelExporle>().isOpen(*area)) return AlertView::showMessage("请先探索完上一区域");

    model<ModelExporle>().reqIntoExporle(
        area->id, untilAnswered("intoBtn", [this, id = area->id](bool succeeded) {
            // By the time of the answer the player may have turned to another area, and arrive
            // would open that one.
            if (succeeded && panel == Panel::Areas && carousel->getChosen() == id) arrive();
        }));
}

void HaremExporle::reset(const Area& area) {
    // The id is captured, not the area, and the resets are looked up when asked for, so the
    // question doesn't work with an outdated count.
    askToResetArea(
        area.row, [id = area.id] { return model<ModelExporle>().getExporleDataById(id)->rcount; },
        lifetime().guard([this, id = area.id] {
            // A new day has opened it meanwhile.
            if (!model<ModelExporle>().getExporleDataById(id)->isDone()) return;
            model<ModelExporle>().reqExporleReset(id, untilAnswered("intoBtn"));
        }));
}

// --- The way through one

// At the beginning of an area the companion has something to say; cards that were left wait there, too.
void HaremExporle::arrive() {
    const Area& area = *chosen();
    showCover(area.getMap());
    show(Panel::Way);
    if (model<ModelExporle>().cards) return showCards();
    const Value girl = TableMetaHelper::getRow(DIC_HAREM, model<ModelHarem>().curGirlId);
    // The companion speaks only before the first step, and only if the player has one; who comes
    // back at step 4 goes straight on.
    if (area.value > 0 || girl.isNothing()) return;
    talkTo(girl["animition"].text(), girl["id"].integer(), {});
}

void HaremExporle::showCover(const std::string& picture) {
    for (const char* layer : {"bgBubbtom", "bgup"}) showBackdrop(getWidget(layer), picture);
    // The lower layer stays still while walk moves, enlarges and fades the upper one. All of that
    // has to be undone here, with the running actions stopped first, or they would go on changing
    // the fresh cover.
    Widget& cover = getWidget("bgup");
    cover.stopActions();
    cover.setOpacity(255);
    cover.setScale(1);
    cover.setPosition(getWidget("bgBubbtom").getPosition());
}

void HaremExporle::step() {
    const Area* area = chosen();
    // One thing at a time: a second step during a walk, an encounter or a talk would start another
    // walk over the first.
    if (!area || walking.isRunning() || encounter || talk) return;
    if (area->isDone()) return goBack();
    if (model<ModelUser>().getRoleResource(RESOURCE_JING_LI) < area->getCost())
        return AlertView::showMessage("精力不足");
    // A find that is still on view goes before the next step, and its pending goOn with it.
    if (card) card->remove();

    Widget& button = getWidget("btnExplore");
    // Picked once, so that the foe who is met and the request that follows belong to the same
    // event.
    const ExploreEvent event = model<ModelExporle>().pickEvent(area->id);
    // A fight sends no request for the step here: meet asks for the fight when the player takes up
    // the challenge.
    if (area->isFightNext()) {
        interaction::cooldown(&button, NEXT_STEP);
        return walk([this, event] { meet(event); });
    }
    // What it brings is shown when both have come: the player, and the answer. The next step waits for both.
    struct Outcome {
        bool isThere = false, isKnown = false;
        Value awards;
        int rests = 2;
    };
    auto outcome = std::make_shared<Outcome>();
    auto meetThere = [this, outcome, kind = event.kind, id = area->id] {
        // Both the walk and the answer call this, in either order, and only the later one gets
        // through. It shows nothing once the player has left the area.
        if (!outcome->isThere || !outcome->isKnown || panel != Panel::Way || carousel->getChosen() != id)
            return;
        if (outcome->awards.isNothing()) return goOn();
        kind == ExploreEvent::Cards ? showCards() : showFind(awardSplit(outcome->awards)[0]);
    };
    auto wake = [&button, outcome] {
        // The timer and the answer each take one off. If the answer comes after 1 second, 2
        // becomes 1, and the button wakes when the timer ends at 3; a slow answer wakes it itself.
        if (--outcome->rests == 0) display::setBtnEnabled(button, true);
    };
    button.setTouchEnabled(false);
    after(NEXT_STEP, wake);
    model<ModelExporle>().reqExporle(area->id, event,
                                     lifetime().guard([outcome, meetThere, wake](const Value& awards) {
                                         outcome->isKnown = true;
                                         outcome->awards = awards;
                                         wake();
                                         meetThere();
                                     }));
    walk([&button, outcome, meetThere] {
        outcome->isThere = true;
        // Until now the button only ignored touches. It is shown as disabled just when the player
        // has arrived and the answer is still missing.
        if (!outcome->isKnown) display::setBtnEnabled(button, false);
        meetThere();
    });
}

// The way comes nearer at each step, and what lies behind it appears.
void HaremExporle::walk(std::function<void()> arrived) {
    Widget& cover = getWidget("bgup");
    const Vec2 place = cover.getPosition();
    cover.run(scaleTo(1.6, 1.3f));
    // The parts add up to 0.3 + 0.3 + 0.2 + 0.3 + 0.4 = 1.5 seconds, the same as WALKING, so the
    // cover has faded just when showCover sets it up again. Change one and the other must follow.
    cover.run(sequence(moveTo(0.3, place - Vec2{0, 10}), moveTo(0.3, place + Vec2{0, 7}),
                       moveTo(0.2, place - Vec2{0, 7}), moveTo(0.3, place + Vec2{0, 7}), fadeOut(0.4)));
    walking = after(WALKING, [this, arrived = std::move(arrived)] {
        showCover(chosen()->getMap());
        arrived();
    });
}

void HaremExporle::showFind(const Value& award) {
    if (card) card->remove();
    auto* found = getWidget("finds").add<PopCardAward>(ModelAwardType::getAward(award[0], award[1]));
    card = found;
    found->setPosition(0, 0);
    found->setNumString(award[2]);
    found->setScale(0.01f);
    // The card leads on by itself: after 0.5 + 0.05 + 1.5 + 0.2 = 2.25 seconds it calls goOn,
    // which ends the visit if that was the last step.
    found->run(sequence(delay(0.5), eased(ease::backOut(), scaleTo(0.05, 1)), delay(CARD_STAYS), fadeOut(0.2),
                        call([this] { goOn(); }), removeSelf()));
    EffectMgr::playOnce(getWidget("finds"), "effect_tianming_jihuo")->setPosition(0, 0);
}

void HaremExporle::showCards() {
    const Value dealer = model<ModelExporle>().cards->event.getDealer();
    talkTo(dealer["anim"].text(), dealer["id"].integer(), [this] {
        auto table = std::make_shared<HaremExporleCard>();
        // goOn hangs on the table's closing, not on the end of the talk, so the last step's cards
        // can be turned before the area is left.
        table->events.bind(GONE, lifetime(), [this] { goOn(); });
        openOverMask(std::move(table), {.opacity = 240, .popup = true});
    });
}

void HaremExporle::onStep(const Value& news) {
    // The news may be about another area than the chosen one, so the item is found by the area it
    // names.
    if (HaremExporleItem* item = carousel->find(news["baseKey"].integer()))
        item->show(*model<ModelExporle>().getExporleDataById(item->id));
    updateView();
    if (news["isFight"].isYes()) endEncounter();
}

// The area is explored to its end, and the next one is open.
void HaremExporle::onEnd() {
    // Taking the news out empties ended, so a later goBack finds nothing and the end isn't
    // celebrated twice.
    const Value news = std::exchange(ended, {});
    if (news.isNothing()) return;
    // Who has gone on to another one meanwhile isn't called back.
    const bool isHere = news["baseKey"] == carousel->getChosen();
    // This comes before turnToNext, because it sets the carousel firmly on the chosen area and
    // would stop the glide.
    showAreas();
    if (isHere) {
        if (panel == Panel::Way) leaveArea();
        carousel->turnToNext();
    }
    // The newest way shines, if the player is strong enough for it.
    const auto& exploration = model<ModelExporle>();
    if (const Area* newest = exploration.getExporleDataById(exploration.getTheNewExploreId());
        newest && exploration.isOpen(*newest))
        carousel->find(newest->id)->showTheNew();
    if (!news["isFirst"].isYes()) return;
    after(0.3, [id = news["baseKey"].integer()] {
        popup<HaremExporleFirstAward>(
            Record{{"awards", model<ModelExporle>().getExporleDataById(id)->row["award"]}});
        if (id == 1)
            raise(Event::GUIDE_BRANCH_CHECK_MODULE_OPEN, Record{{"moduleId", MODULE_XIN_FA}, {"seq", 0}});
    });
}

// --- Who is met there

void HaremExporle::talkTo(const std::string& figure, int speaker, std::function<void()> over) {
    if (talk) talk->remove();
    // The way's panel is hidden during the talk. show brings it back before over runs, so whatever
    // over opens finds the way in place.
    setVisible("panel_exporle", false);
    auto* shown = getWidget("panel_duibai").add<Talk>(figure, speaker, getSize(), [this, over] {
        talk->remove();
        talk = {};
        show(Panel::Way);
        if (over) over();
    });
    talk = shown;
}

void HaremExporle::meet(const ExploreEvent& event) {
    const Area& area = *chosen();
    // What they say stands with the finds.
    const Value words = model<ModelExporle>().getEvent(area.id, ExploreEvent::Find).row;
    // Id and kind are copied, as the challenge may be made long after this method and its
    // references are gone. A refused request offers the fight again here; a lost fight does so
    // through FIGHT_END.
    auto challenge = [this, id = area.id, kind = event.kind] {
        model<ModelExporle>().reqFight(id, kind, lifetime().guard([this](bool isAccepted) {
            if (!isAccepted && encounter) encounter->offerAgain();
        }));
    };
    auto* met = getWidget("panel_duibai")
                    .add<Encounter>(event.getFoe(area),
                                    words[area.isLastStepNext() ? "endContent" : "midContent"].text(),
                                    getSize(), challenge);
    encounter = met;
    viewsManager().hideUI();
}

void HaremExporle::endEncounter() {
    // Several paths come here without knowing whether anybody is met. Returning early keeps showUI
    // paired with the hideUI in meet.
    if (!encounter) return;
    encounter->remove();
    encounter = {};
    viewsManager().showUI();
}
