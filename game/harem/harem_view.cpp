/*
 * Shows the companions in a row that the player drags, and keeps one of them focused. The model's
 * list becomes figures in showGirls; a drag moves the strip through follow and ends in showGirl,
 * which lets chooseGirl pick, focus mark her and the strip slide her to the middle. Each change of
 * focus or news from the models ends in setLockView, which fills the panels from the model's
 * present data. The figures belong to the strip, so figures and focused must be reset whenever its
 * children are removed.
 */
#include "game/harem/harem_view.h"

#include "engine/scene/progress_sprite.h"
#include "game/account/model_user.h"
#include "game/common/countdown.h"
#include "game/common/keep_looking.h"
#include "game/common/town_music.h"
#include "game/harem/backdrop.h"
#include "game/harem/home/harem_home.h"
#include "game/harem/model_capture.h"
#include "game/harem/model_harem.h"
#include "game/harem/show_unlock.h"
#include "game/stage/effect_mgr.h"
#include "game/stage/interaction.h"
#include "game/stage/views_manager.h"
#include "game/story/model_story.h"
#include "game/text/texts.h"

#include <algorithm>
#include <cmath>

// From one to the next, and where the first one stands.
static constexpr float STEP = 400, FIRST = 530, HEIGHT = 25;
// The scale of those who aren't focused, and the distance from the middle within which a dragged
// figure grows.
static constexpr float ASIDE = 0.8f, REACH = 500;
// A finger that has moved the row further doesn't tap.
static constexpr float TAP_SLIDES = 40;
// Who is chosen stands right of this, as seen from the screen's middle.
static constexpr float SELECTION = -20;
static constexpr double BETWEEN_TAPS = 1;

HaremView::HaremView(Value given) : BaseView(moduleName, std::move(given)) {
    loadSheet("harem0");
    loadLayout("harem");
    showBackdrop(getWidget("bg"), "res/img/harem/bg1.jpg");
    // The row fills the screen and takes the touches, while the strip inside it is what moves, so
    // the touch area stays put during a drag.
    row = getWidget("layerGirls").add<Node>();
    row->setSize(getSize());
    strip = row->add<Node>();
    for (const char* name : {"panelLock", "panelBind", "nameImg", "hint"}) setVisible(name, false);
    setHandle("btnBack", [this] { close(); });
    setHandle("btnLock", [this] {
        if (const Girl* girl = focusedGirl(); girl && !girl->isUnlocked())
            model<ModelHarem>().reqUnlockGril(girl->beautyKey, untilAnswered("btnLock"));
    });
    setHandle("btnBindFight", [this] {
        const Girl* girl = focusedGirl();
        const auto* absence = girl ? model<ModelCapture>().searchBeCaptureGirl(girl->beautyKey) : nullptr;
        // She may have come back since the panel was drawn; then there is nobody to fight for and
        // the panel is drawn anew.
        if (!absence) return setLockView();
        model<ModelCapture>().reqTobeFight(*absence, untilAnswered("btnBindFight", [this](bool) {
            interaction::cooldown(&getWidget("btnBindFight"), BETWEEN_TAPS);
        }));
    });
    // A new list may rebuild the row; the other news leaves the figures alone and renews the
    // panels.
    listen(model<ModelHarem>(), ModelHarem::REQHAREMDATABACK, [this] { showGirls(); });
    listen(model<ModelHarem>(), ModelHarem::UNLOCKEDGIRL,
           [this](const Value& news) { celebrate(news["beautyKey"].integer()); });
    listen(model<ModelCapture>(), ModelCapture::CAPTURE_TOBEFIGHT_BACK, [this] { setLockView(); });
    listen(model<ModelHarem>(), ModelHarem::GIRL_UNLOCKABLE, [this] { setLockView(); });
    listenToDrags();
    // Who is away, also for the windows over this one.
    keepLooking(*this, [] { model<ModelHarem>().reqHaremData(); });
    viewsManager().clearCache();
}

void HaremView::onCleanup() {
    BaseView::onCleanup();
    // The companions' homes have their own music.
    engine().audio->stopMusic();
    // Over any other scene the music stays off here.
    if (viewsManager().getCurrentSceneName() == "MainScene") playTownMusic();
}

// Looks her up by key each time, so that no Girl is held while the model renews its list. Null
// when nobody is focused.
const Girl* HaremView::focusedGirl() const {
    return focused ? model<ModelHarem>().getGirl(focused->beautyKey) : nullptr;
}

// --- The row

void HaremView::showGirls() {
    // The same companions in the same order keep their figures, so a repeated answer doesn't
    // disturb a drag or an animation. An empty row always goes on to the rebuild.
    if (!figures.empty() && std::ranges::equal(figures, model<ModelHarem>().getGirls(), {},
                                               &HaremGirl::beautyKey, &Girl::beautyKey))
        return setLockView();
    // A list that comes again leaves the player where he is.
    const int before = focused ? focused->beautyKey : 0;
    // Cleared before the children go, as it points to one of them.
    focused = nullptr;
    figures.clear();
    strip->removeChildren();
    // The layout is 1080 wide. On a screen of 1280 the first one stands at 630, which is 10 left
    // of the middle, as on any other width.
    float x = FIRST + (getSize().width - 1080) / 2;
    for (const Girl& girl : model<ModelHarem>().getGirls()) {
        auto* figure = strip->add<HaremGirl>(girl);
        figure->setPosition(x, HEIGHT);
        figure->setScale(ASIDE);
        figures.push_back(figure);
        x += STEP;
    }
    auto same = std::ranges::find(figures, before, &HaremGirl::beautyKey);
    if (same != figures.end()) {
        // Jumps without a slide, so that she is in the middle at once. Whoever was focused and is
        // gone leaves the choice to showGirl below.
        strip->setPosition(strip->getPosition() - Vec2{middleOf(**same), 0});
        return focus(*same);
    }
    showLight();
    showGirl(NONE);
}

// As seen from the screen's middle.
float HaremView::middleOf(const HaremGirl& girl) const {
    // On a screen of 1280, a figure at 630 in a strip at -400 is at -410.
    return girl.getPosition().x + strip->getPosition().x - getSize().width / 2;
}

// The second handler begins a drag and the third follows it; the first and the last settle it. The
// first alone takes taps and brings the light back.
void HaremView::listenToDrags() {
    addNodeTouchEventListener(
        *row,
        [this](const Touch& touch) {
            const float moved = touch.point.x - touch.start.x;
            // Comes before showGirl, because enterHome tests the touch against the one who is
            // still focused.
            if (std::abs(strip->getPosition().x - begun) <= TAP_SLIDES) enterHome(touch.point);
            showGirl(moved > 0 ? RIGHT : LEFT);
            showLight();
        },
        [this](const Touch&) {
            // A slide that is still running would pull against the finger.
            strip->stopActions();
            // The drag counts on from where the strip really is; begun stays as the measure for a
            // tap.
            dragged = begun = strip->getPosition().x;
            revealing.stop();
            getWidget("layerLight").removeChildren();
        },
        [this](const Touch& touch) { follow(dragged += touch.moved().x); },
        [this](const Touch& touch) { showGirl(touch.point.x > touch.start.x ? RIGHT : LEFT); });
}

void HaremView::follow(float to) {
    // Also guards the clamp, whose lower bound would be 350 for an empty row, above the upper one.
    if (figures.empty()) return;
    // Five figures let the strip go from 150 down to -1650. There the last one stands 60 left of
    // the middle, and at the other end the first one 140 right of it.
    strip->setPosition(std::clamp(to, -(STEP * static_cast<float>(figures.size()) - 350), 150.f), 0);
    // The scale falls evenly with the distance: 1 in the middle, 0.9 at 250 and 0.8 at 500.
    // Figures further away keep theirs.
    for (HaremGirl* figure : figures)
        if (const float distance = std::abs(middleOf(*figure)); distance <= REACH)
            figure->setScale(ASIDE + (1 - ASIDE) * (REACH - distance) / REACH);
}

// After a drag the next one on the side that the finger has uncovered, and before any the one in the middle.
HaremGirl* HaremView::chooseGirl(Direction direction) const {
    // The figures are in order from left to right, so those left of the line come first and one
    // search finds the border.
    auto isLeft = [&](const HaremGirl* figure) { return middleOf(*figure) < SELECTION; };
    if (figures.empty()) return nullptr;
    // The focused one rests at 0. Moved right by 5, she is still right of -20, so her left
    // neighbour at -395 is chosen. At the row's start the first one stays.
    if (direction == RIGHT) {
        auto last = std::ranges::find_if_not(figures, isLeft);
        return last == figures.begin() ? figures.front() : *(last - 1);
    }
    // Moved left by 10, she is still the first one right of -20 and stays; moved by 30, she has
    // crossed it and her right neighbour follows. A touch without movement comes here too and
    // keeps her.
    if (direction == LEFT) {
        auto first = std::ranges::find_if_not(figures, isLeft);
        return first == figures.end() ? figures.back() : *first;
    }
    // Half a step to either side of -20, so from -220 to 180. Nobody may be there, and then nobody
    // is focused.
    auto near = std::ranges::find_if(
        figures, [&](const HaremGirl* figure) { return std::abs(middleOf(*figure) - SELECTION) < STEP / 2; });
    return near == figures.end() ? nullptr : *near;
}

void HaremView::showGirl(Direction direction) {
    focus(chooseGirl(direction));
    if (!focused) return;
    strip->stopActions();
    // The target takes off her present distance, so it is reckoned after the older slide has
    // stopped; she ends at 0.
    strip->run(eased(ease::sineIn(), moveTo(direction == LEFT ? 0.3 : 0.5,
                                            strip->getPosition() - Vec2{middleOf(*focused), 0})));
}

// Null is allowed: all of them shrink, and setLockView hides the panels.
void HaremView::focus(HaremGirl* girl) {
    for (HaremGirl* figure : figures) {
        if (figure != girl && figure->getIsShow()) figure->closeMoive();
        // Ends a scaling from an earlier focus before the new one starts.
        figure->stopActions();
        figure->run(scaleTo(0.3, figure == girl ? 1 : ASIDE));
    }
    // Set before focusedGirl is asked, which reads it.
    focused = girl;
    if (girl && !girl->getIsShow()) {
        const Girl* known = focusedGirl();
        // The guide may point at her if she is unlocked or can be unlocked.
        girl->showMoive(known && known->unlockStatus != Girl::LOCKED);
    }
    setLockView();
}

// Light falls onto whoever stands in the middle.
void HaremView::showLight() {
    Widget& layer = getWidget("layerLight");
    // The layer must hold nothing but these lights, since the reveal below casts each child to
    // ProgressSprite.
    layer.removeChildren();
    for (const char* picture : {"hougong-tu-diejia1", "hougong-tu-diejia2"}) {
        auto* light = layer.add<ProgressSprite>(std::string("res/img/dailchange/") + picture + ".png",
                                                ProgressSprite::Fill::FromTop);
        light->setAnchor(0.5f, 1);
        light->setPosition(layer.getSize().width / 2, layer.getSize().height);
        light->setPercent(0);
        light->setBlend(Blend::Brighten);
    }
    // A reveal from before would go on beside the new one.
    revealing.stop();
    // Uncovers the lights from the top, quickly at first: 2, 34, then 65.68 units, with a step
    // that shrinks by a hundredth each frame. The sum stays below 3202, so a layer must be lower
    // than that for the reveal to end.
    revealing = eachFrame([this, &layer, shown = 2.f, step = 32.f](double) mutable {
        const float whole = layer.getSize().height;
        for (auto& light : layer.getChildren())
            static_cast<ProgressSprite&>(*light).setPercent(shown * 100 / whole);
        if (shown >= whole) return revealing.stop();
        shown += step;
        step *= 0.99f;
    });
}

// --- Whoever stands in the middle

void HaremView::setLockView() {
    // Starts from what the focused one's state allows, with panelBind hidden until showAbsence
    // finds her away.
    const Girl* girl = focusedGirl();
    setVisible("nameImg", girl);
    setVisible("panelLock", girl && !girl->isUnlocked());
    setVisible("panelBind", false);
    setVisible("hint", girl && girl->isUnlocked());
    if (!girl) return;
    setPicture("nameImg", "res/img/queenname/" + girl->row["nameImg2"].text() + ".png");
    girl->isUnlocked() ? showAbsence(*girl) : showConditions(*girl);
}

void HaremView::showAbsence(const Girl& girl) {
    const auto* absence = model<ModelCapture>().searchBeCaptureGirl(girl.beautyKey);
    setVisible("panelBind", absence);
    setVisible("hint", !absence);
    if (!absence) return;
    // Takes a copy of the host's name, as the words are made again while the countdown runs.
    auto words = [host = absence->complyName](double seconds) {
        return "正在" + host + "家做客，" + std::to_string(ModelCapture::Stay::toMinutes(seconds)) +
               "分钟后回来";
    };
    // At the end of the stay the panels are decided anew, so the hint returns once the model no
    // longer lists her as away.
    countDown(getWidget("labelBind"), absence->stay.getEnd(), words, [this] { setLockView(); });
}

void HaremView::showConditions(const Girl& girl) {
    const bool isReady = girl.unlockStatus == Girl::UNLOCKABLE;
    setVisible("heart", !isReady);
    Widget& button = getWidget("btnLock");
    // Found by its name, the glow isn't added twice when the panel is refreshed, and it goes when
    // the focus moves to somebody who isn't ready.
    Node* glow = button.find("glow");
    if (glow && !isReady) glow->remove();
    if (isReady && !glow) {
        auto effect = EffectMgr::getEffect("hougongjiesuo_1", true);
        effect->setName("glow");
        effect->setPosition(button.getSize().width / 2, button.getSize().height / 2);
        button.addChild(std::move(effect), -1);
    }

    // Conditions of other kinds are the server's affair.
    constexpr int BY_STORY = 1, BY_VIP = 4;
    setVisible("rowStory", false);
    setVisible("rowVip", false);
    // "1:120#4:3" asks for story 120 and VIP level 3. At story 90 the first row shows (90/120)
    // without a tick.
    const Value conditions = splitText(girl.row["conditions"], '#');
    // Counts all conditions, also those that get no row below.
    setVisible("lockLabel", conditions.size() > 1);
    for (const Value& condition : conditions.items()) {
        const Value fields = splitText(condition, ':');
        const bool isStory = fields[0] == BY_STORY;
        if (!isStory && !(fields[0] == BY_VIP)) continue;
        const int needed = fields[1].integer(),
                  reached = isStory ? model<ModelStory>().story : model<ModelUser>().getVipLevel();
        const std::string goal = std::to_string(needed),
                          progress = "(" + std::to_string(reached) + "/" + goal + ")";
        setVisible(isStory ? "rowStory" : "rowVip", true);
        setVisible(isStory ? "tickStory" : "tickVip", reached >= needed);
        setText(isStory ? "labelStory" : "labelVip",
                isStory ? "达到第" + goal + "节剧情" + progress : "VIP等级达到" + goal + progress);
    }
}

void HaremView::celebrate(int beautyKey) {
    // The panels change first, so that she is already unlocked beneath the celebration.
    setLockView();
    ShowUnlock::show(beautyKey, *this);
}

// --- Into her home

// Who can be met is met first. The guide leads into the home of somebody who is away, too.
void HaremView::enterHome(Vec2 point) {
    const Girl* girl = focusedGirl();
    // A girl was found, so focused isn't null here.
    if (!girl || !focused->containsPoint(point)) return;
    // This tap only asks the server; her home opens with a later one.
    if (girl->unlockStatus == Girl::UNLOCKABLE)
        return model<ModelHarem>().reqUnlockGril(girl->beautyKey, untilAnswered("btnLock"));
    if (!girl->isUnlocked()) return;
    const bool isAway = model<ModelCapture>().searchBeCaptureGirl(girl->beautyKey),
               isGuided = static_cast<bool>(session().get<GuideManager>().currentGuideView);
    if (isAway && !isGuided) return;
    model<ModelHarem>().curGirlId = girl->beautyKey;
    open<HaremHome>(Record{{"beautyKey", girl->beautyKey}});
}
