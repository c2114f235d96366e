/*
 * Runs a short game in which bubbles fly up and are tapped for what is in them. The constructor
 * turns the point's row into prizes and bombs and starts the clock; then the assistant's gestures
 * lead, through goOn() or directly, to throwFlowers() and showPop(). popList holds the bubbles
 * that can still be tapped, and onTheirWay counts those caught but not yet in the bag. The game
 * ends in finish(), reached from the clock, from a landing or from a tap, and it takes effect
 * once.
 */
#include "game/dungeons/copy_bubble.h"

#include "engine/engine.h"
#include "engine/sound/audio.h"
#include "game/common/skeleton_animation.h"
#include "game/common/typewriter.h"
#include "game/dungeons/model_copy.h"
#include "game/items/model_award_type.h"
#include "game/stage/effect_mgr.h"
#include "game/text/texts.h"

#include <algorithm>

// Whoever plays for the first time is greeted, and has more time.
static constexpr int LAST_GREETED = 7;
static constexpr double GREETED_TIME = 20, TIME = 10;
static constexpr float DESIGN_WIDTH = 1080, BUBBLE = 120;
static constexpr const char* FLOWERS = "res/sound/smallAssistant/flower.mp3";
static constexpr const char* PETAL = "res/animations/common/effect_harem_flower/petal-";
static constexpr const char* BURST = "res/sound/skill/ball2.mp3";

void CopyBubble::play(const CopyPoint& point, std::function<void()> over) {
    openOverMask(std::make_shared<CopyBubble>(point, std::move(over)),
                 {.opacity = 150, .popup = true, .keepShown = true, .noPopEffect = true});
}

CopyBubble::CopyBubble(const CopyPoint& shown, std::function<void()> over)
    : BaseView(moduleName, Record{{"id", shown.id}}),
      point(shown.id),
      over(std::move(over)),
      bombs(std::max(0, shown.row["zhaDan"].integer())) {
    loadLayout("copyBubble");
    // One entry for each piece: an award of type 1, key 5 and count 3 becomes three bubbles with
    // {1, 5}.
    for (const Value& award : awardSplit(shown.row["flowerOutputs"]).items())
        for (int i = 0; i < award[2].integer(); i++) prizes.push_back(List{award[0], award[1]});
    assistant = getWidget("assistant").add<SkeletonAnimation>(Record{{"anim", "harem_roravedar"}})->animation;
    assistant->setSkin("skin_weixiao");
    assistant->onComplete = [this](const std::string& gesture) { goOn(gesture); };
    raise(Event::ENABLED_MAIN_BUTTON);
    const bool isGreeted = point <= LAST_GREETED;
    // The clock starts with the view, so the greeting uses up part of the longer time.
    after(isGreeted ? GREETED_TIME : TIME, [this] { finish(); });
    if (isGreeted) {
        greet();
    } else {
        getLayout().play("enter");
        throwFlowers();
    }
}

float CopyBubble::between(float least, float most) {
    return std::uniform_real_distribution<float>(least, most)(random);
}

// --- The small assistant

void CopyBubble::say(const char* words) {
    auto& text = getWidget<Text>("words");
    text.setText("");
    model<Typewriter>().showContentController(text, words);
}

// She comes into the middle, and steps aside before she throws.
void CopyBubble::greet() {
    engine().audio->playSound(FLOWERS);
    getLayout().play("greet");
    say("hi,小满又来啦，这次有礼物送给你噢");
    // The second gesture waits for the first. The end of each one reaches goOn() through
    // onComplete, which brings the next words.
    assistant->play("weixiao_sajiao", false);
    assistant->queue("shangxin_paishou2", false);
}

// The names are those of gestures that have just ended. The loop started last, anim_1, has no
// branch here, so the chain stops with it.
void CopyBubble::goOn(const std::string& gesture) {
    if (gesture == "weixiao_sajiao") {
        say("准备好了么？嘿嘿");
    } else if (gesture == "shangxin_paishou2") {
        getLayout().play("aside");
        say("礼物飞咯");
        throwFlowers();
    } else if (gesture == "weixiao_sahua") {
        assistant->play("anim_1", true);
    }
}

void CopyBubble::throwFlowers() {
    assistant->play("weixiao_sahua", false);
    // The bubbles appear 1.2 seconds into the gesture, without waiting for its end.
    after(1.2, [this] { showPop(); });
}

// --- What flies

void CopyBubble::showPop() {
    setVisible("hint", true);
    for (const Value& prize : prizes) addBubble(prize);
    for (int i = 0; i < bombs; i++) addBubble({});
    // As many petals as bubbles, bombs included: 5 prizes and 2 bombs bring 7 petals. The letter
    // runs from a to d, since 3.99 is cut to 3 at most.
    for (size_t i = 0; i < prizes.size() + static_cast<size_t>(bombs); i++) {
        const auto letter = static_cast<char>('a' + static_cast<int>(between(0, 3.99f)));
        addFlying(std::make_shared<Sprite>(std::string(PETAL) + letter + ".png"), true);
    }
    // Without bubbles there is nothing to tap, and the game ends at once instead of waiting for a
    // petal or the clock.
    if (popList.empty()) finish();
}

// Everything bursts up from the left edge, and sinks slowly. Bubbles stay within reach.
Node* CopyBubble::addFlying(std::shared_ptr<Node> thing, bool isPetal) {
    const float spread = getSize().width / DESIGN_WIDTH, aside = between(0, 800), up = between(100, 600);
    // The further aside, the quicker: 1.2 seconds at 0, 0.7 at 400, and never less than 0.2.
    const double rise = 1.2 - aside / 800;
    Node* node = thing.get();
    node->setPosition(0, 450);
    node->setScale(isPetal ? 0.7f : 0.1f);
    const Vec2 top{(200 + aside) * spread, 700 + up};
    const Vec2 bottom = isPetal ? Vec2{(100 + 2 * aside) * spread, -100}
                                : Vec2{(100 + 1.15f * aside) * spread, between(-10, 90)};
    const double sinking = (isPetal ? 6 : 5) + between(0, 3);
    // What nobody taps takes itself out of the list when it lands, and the last one ends the game.
    // Petals aren't in popList, so for them nothing is erased.
    node->run(sequence(moveTo(rise, top), moveTo(sinking, bottom), call([this, node] {
                           std::erase_if(popList, [&](const Bubble& bubble) { return bubble.node == node; });
                           node->remove();
                           if (popList.empty()) finish();
                       })));
    if (isPetal) {
        node->run(forever(rotateBy(2 + between(0, 3), 360)));
        // From 480 aside on, 1.2 - aside / 400 would be zero or less, so the duration is held at 0
        // and the petal has its full size at once.
        node->run(sequence(delay(0.25), scaleTo(std::max(0., 1.2 - aside / 400), 1),
                           scaleTo(15, 0.6f + between(0, 0.6f))));
    } else {
        node->run(
            sequence(delay(0.25), scaleTo(rise, 0.6f + between(0, 0.3f)), scaleTo(15 - aside / 150, 1)));
    }
    getWidget("sky").addChild(std::move(thing));
    return node;
}

void CopyBubble::addBubble(const Value& award) {
    auto bubble = std::make_shared<Widget>("res/img/harem/yingdao-paopao.png");
    bubble->setName(award.isNothing() ? "bomb" : "bubble");
    bubble->setAnchor(0.5f, 0.5f);
    constexpr Vec2 MIDDLE{BUBBLE / 2, BUBBLE / 2};
    constexpr float ICON = 76;
    std::string picture =
        award.isNothing() ? "res/icon/zhadan.png" : ModelAwardType::getSmallPicture(award[0], award[1]);
    // No bubble is empty.
    if (picture.empty()) picture = "res/icon/" + ModelAwardType::getAward(award[0], award[1])["icon"].text();
    auto* thing = bubble->add<Widget>(picture);
    thing->setAnchor(0.5f, 0.5f);
    thing->keepShapes();
    thing->setSize({ICON, ICON});
    thing->setPosition(MIDDLE);
    // The handler belongs to the bubble itself, so it holds a plain pointer; a shared one would
    // keep the bubble alive for good.
    bubble->setTouchHandlers({.ended = [this, node = bubble.get()] { onPop(*node); }});
    // Has to come before addFlying(), which takes the shared pointer over.
    popList.push_back({bubble.get(), award});
    addFlying(std::move(bubble), false);
}

// --- A tap

void CopyBubble::onPop(Node& node) {
    auto found = std::ranges::find(popList, &node, &Bubble::node);
    // A bubble that was tapped or swept away before is no longer in the list, so a second tap does
    // nothing. Nor does one after the end.
    if (found == popList.end() || isOver) return;
    // Copied, because erasing makes the iterator invalid and collect() still needs the award.
    const Bubble bubble = *found;
    popList.erase(found);
    // This also drops the step that would have removed the node on landing, so both branches below
    // remove it themselves.
    node.stopActions();
    if (bubble.award.isNothing())
        misZhaDan(node);
    else
        collect(bubble);
}

// It counts at once, and flies to the bag.
void CopyBubble::collect(const Bubble& bubble) {
    // Two catches of type 1 and key 5 give "1:5" the count 2. As it counts before the flight, the
    // clock can't take away what was caught.
    collected[bubble.award[0].text() + ":" + bubble.award[1].text()]++;
    const Vec2 bag{getSize().width - 178, 60};
    onTheirWay++;
    bubble.node->run(sequence(moveTo(0.3, bag), fadeOut(0.2), call([this, node = bubble.node] {
                                  node->remove();
                                  onTheirWay--;
                                  if (popList.empty() && onTheirWay == 0) finish();
                              })));
    // The bag reacts just before the bubble reaches it at 0.3 seconds.
    after(0.26, [] { raise(Event::SHOW_BAG_EFFECT); });
}

void CopyBubble::misZhaDan(Node& bomb) {
    constexpr float REACH = 245;
    engine().audio->playSound(BURST);
    EffectMgr::playOnce(getWidget("sky"), "lianji4_guangqiubaodian", "fight/comboEx/")
        ->setPosition(bomb.getPosition());
    auto vanish = [](Node& node) {
        node.stopActions();
        node.run(sequence(fadeOut(0.2), removeSelf()));
    };
    // Whatever is near leaves the list without being counted. Other bombs go too, but don't burst
    // in turn. The tapped bomb was already taken out by onPop(), so it is faded separately.
    std::erase_if(popList, [&](const Bubble& bubble) {
        const bool isNear = (bubble.node->getPosition() - bomb.getPosition()).length() < REACH;
        if (isNear) vanish(*bubble.node);
        return isNear;
    });
    vanish(bomb);
    // Waits until the fading of 0.2 seconds is over. If a caught bubble is still flying, its own
    // last step ends the game instead.
    after(0.3, [this] {
        if (popList.empty() && onTheirWay == 0) finish();
    });
}

// --- The end

void CopyBubble::finish() {
    // The clock, a landing and a tap can all lead here; the first one wins.
    if (std::exchange(isOver, true)) return;
    std::string awards;
    // Gives "type:key:count" joined by "#", such as "1:5:2#3:7:1". With nothing caught, the model
    // isn't told.
    for (auto& [thing, count] : collected)
        awards += (awards.empty() ? "" : "#") + thing + ":" + std::to_string(count);
    if (!awards.empty()) model<ModelCopy>().setFlowerData(point, awards);
    raise(Event::RESUME_MAIN_BUTTON);
    // Copied first, since closing may let go of this view and its members with it. Nothing of the
    // view is used after close().
    const auto done = over;
    close();
    if (done) done();
}
