// Those who are on the stage of a story: how they come, speak, act and leave.
#include "engine/engine.h"
#include "engine/sound/audio.h"
#include "game/data/table_meta_helper.h"
#include "game/story/story_stage.h"
#include "game/text/texts.h"

#include <algorithm>
#include <array>

// Far enough to be out of sight.
static constexpr float OUTSIDE = 300, BELOW = -900;

// --- Coming and going

ShowGirl* StoryStage::getRole(int character) const {
    // Null for somebody who is not on the stage, which a story's line may well name.
    const auto found = girls.find(character);
    return found == girls.end() ? nullptr : found->second;
}

// Whatever is neither left nor middle counts as right. On a stage 1280 wide the places are 250,
// 640 and 1000.
float StoryStage::getPlaceX(int place) const {
    return place == PLACE_LEFT ? 250 : place == PLACE_MIDDLE ? middle.x : getSize().width - 280;
}

// Where she stands when her width is taken into account: 400 wide on a stage of 1280, at -100, 440
// or 880. Without a width there is only the plain place to go by.
Vec2 StoryStage::getHome(const ShowGirl& girl, int place) const {
    const float screen = getSize().width, width = girl.getSize().width;
    if (width == 0) return {getPlaceX(place), 0};
    return {place == PLACE_LEFT ? -100 : place == PLACE_MIDDLE ? middle.x - width / 2 : screen - width, 0};
}

ShowGirl& StoryStage::addRole(int character, int place) {
    // A character is on the stage once at most. Otherwise the old figure would stay among the
    // roles with nothing in girls leading to it.
    removeRole(character);
    ShowGirl* girl = girls[character] = roles->add<ShowGirl>(character, place);
    girl->setPosition(getPlaceX(place), 0);
    return *girl;
}

void StoryStage::removeRole(int character) {
    // The figure goes before its entry, which is the way to find it. Somebody who is not there is
    // passed over.
    if (ShowGirl* girl = getRole(character)) girl->remove();
    girls.erase(character);
}

void StoryStage::clear() {
    // The map only points at figures that hang under roles, so both are emptied together. The eye
    // then goes back, with a callback that does nothing because moveEye calls it in any case.
    girls.clear();
    roles->removeChildren();
    zoomed = false;
    look(FAR, [] {});
}

// Slides in from the nearer side.
static double slideIn(ShowGirl& girl, Vec2 to, float screen) {
    // A wide figure needs a longer way to be hidden: one 500 wide starts at -500, one 200 wide at
    // -300.
    const float outside = std::max(OUTSIDE, girl.getSize().width);
    girl.setPosition(girl.place == PLACE_RIGHT ? screen + outside : -outside, 0);
    girl.run(eased(ease::backOut(), moveTo(0.5, to)));
    return 0.5;
}

// Like all the entrances it returns how long it takes, here 0.2 + 0.1 + 0.1. The last parameter is
// there only so that all fit the table in addRoles.
static double jumpIn(ShowGirl& girl, Vec2 to, float) {
    girl.setPosition(-OUTSIDE, 720);
    girl.run(sequence(moveTo(0.2, to), rotateTo(0.1, 10), rotateTo(0.1, 0)));
    return 0.4;
}

// Runs in and brakes.
static double runIn(ShowGirl& girl, Vec2 to, float) {
    girl.setPosition(-OUTSIDE, 0);
    // She leans while she runs, and the last step sets her upright.
    girl.setRotation(-15);
    girl.run(sequence(moveTo(0.5, to), rotateTo(0.1, 0)));
    return 0.6;
}

// Comes nearer from flash to flash.
static double approach(ShowGirl& girl, Vec2 to, float) {
    // Mirrors the way for somebody on the right, so that she comes from the inner side in both
    // cases.
    const float side = girl.place == PLACE_RIGHT ? -1.f : 1.f;
    auto step = [&](float scale, Vec2 by) {
        return together(scaleTo(0.2, scale), moveTo(0.2, to + Vec2{by.x * side, by.y}));
    };
    girl.setPosition(to + Vec2{300, 300});
    girl.setScale(0.01f);
    // The steps begin at 0.2, 1.0 and 1.8, just when the flashes that addRoles starts at 0, 0.8
    // and 1.6 are brightest. The last one ends at her place in full size after 2 seconds.
    girl.run(sequence(delay(0.2), step(0.2f, {200, 300}), delay(0.6), step(0.4f, {150, 200}), delay(0.6),
                      step(1, {})));
    return 2;
}

// Calls done once, after the first entry has arrived, so the line must have at least one.
void StoryStage::addRoles(const StoryLine& line, Done done) {
    static constexpr int BY_CAR = 1, APPROACHING = 4;
    using Entrance = double (*)(ShowGirl&, Vec2, float);
    // The index is the entry's entrance. The second slideIn stands in for the car where the scene
    // has no path.
    static constexpr std::array<Entrance, 5> ENTRANCES = {slideIn, slideIn, jumpIn, runIn, approach};

    for (const StoryLine::Entry& entry : line.entries) {
        ShowGirl& girl = addRole(entry.character, entry.place);
        // Only the first is waited for.
        Done arrived = std::exchange(done, {});
        const Value path = TableMetaHelper::getRow(DIC_STARY_SCENE, scene)["path"];
        if (entry.entrance == BY_CAR && !path.text().empty()) {
            comeOutByCar(girl, std::move(arrived));
            continue;
        }
        // A negative number becomes a huge one here, so the one check below sends everything
        // unknown to slideIn. addRole has already put her at her place, which is why her position
        // serves as the goal.
        const auto kind = static_cast<size_t>(entry.entrance);
        const double takes =
            ENTRANCES[kind < ENTRANCES.size() ? kind : 0](girl, girl.getPosition(), getSize().width);
        if (entry.entrance == APPROACHING)
            for (double at : {0.0, 0.8, 1.6}) flash(at, 0.2, 0, 0.2);
        if (arrived) after(takes, std::move(arrived));
    }
}

void StoryStage::comeOutByCar(ShowGirl& girl, Done done) {
    // The way is drawn for the picture's middle, which stands in the screen's.
    static constexpr float DRAWN_FOR = 540;
    // In a stage 1280 wide, a stop "600:150" lies at 640 - 540 + 600 = 700, 150.
    std::vector<Vec2> stops;
    const Value path = TableMetaHelper::getRow(DIC_STARY_SCENE, scene)["path"];
    for (const Value& stop : splitText(path, '#').items()) {
        const Value point = splitText(stop, ':');
        stops.push_back({middle.x - DRAWN_FOR + static_cast<float>(point[0].number()),
                         static_cast<float>(point[1].number())});
    }
    auto* cart = places->add<Sprite>("res/img/storyicon/car.png");
    cart->setPosition(getSize().width + cart->getSize().width, 200);
    cart->setScale(0.2f);
    // Half a second for each stop, while the car grows for 1.5. A way of three stops ends just
    // when she gets out.
    std::vector<Action> way;
    for (Vec2 stop : stops) way.push_back(moveTo(0.5, stop));
    cart->run(sequenceOf(std::move(way)));
    cart->run(scaleTo(1.5, 1));
    if (car) car->remove();
    car = cart;
    engine().audio->playSound("res/sound/normalSound/shache.mp3");

    // Her goal has to be read before she is moved to the last stop. There is one, since addRoles
    // comes here only with a path.
    const Vec2 to = girl.getPosition();
    girl.setPosition(stops.back());
    girl.setScale(0.3f);
    girl.setVisible(false);
    girl.run(sequence(delay(1.5), show(), delay(0.3), together(scaleTo(0.8, 1), moveTo(0.8, to))));
    // She waits 1.5 and 0.3 seconds and then walks for 0.8, which makes 2.6.
    if (done) after(2.6, std::move(done));
}

// --- Speaking and acting

void StoryStage::rest() {
    for (auto& [character, girl] : girls) {
        // While the eye is on one speaker the others are faded out already, and nobody is turned
        // gray.
        if (!zoomed) girl->gray();
        girl->hideDialogue();
        girl->setOrder(0);
    }
}

void StoryStage::move(const StoryLine& line) {
    ShowGirl* girl = line.speaker ? getRole(*line.speaker) : nullptr;
    if (!girl || line.move.empty()) return;
    static constexpr int CHARACTERS = 10000;
    static constexpr float BESIDE = 300;
    // If she comes in with this very line, she may still be out of sight. Her step is then counted
    // from her place, and waits half a second for the entrance.
    const bool comes = !line.entries.empty() && line.entries[0].character == girl->character;
    const int to = line.move[0];
    // Three forms: "-80" is a step of 80 to the left, "10003,2" goes beside character 10003 who
    // stands at place 2, and a single number from CHARACTERS on leads home.
    Vec2 goal = getHome(*girl, line.place);
    if (line.move.size() > 1) {
        const ShowGirl* other = getRole(to);
        if (!other) return;
        // Stops on the side she comes from: from place 0 to somebody at 2, she ends 300 to the
        // left of her.
        goal.x = other->getPosition().x + (line.place > line.move[1] ? BESIDE : -BESIDE);
    } else if (to < CHARACTERS) {
        goal.x = (comes ? getPlaceX(line.place) : girl->getPosition().x) + static_cast<float>(to);
    }
    const bool isStep = line.move.size() == 1 && to < CHARACTERS;
    girl->run(sequence(delay(comes ? 0.5 : 0),
                       isStep ? moveTo(0.5, goal) : eased(ease::backOut(), moveTo(0.5, goal))));
}

void StoryStage::playAction(const StoryLine& line) {
    static constexpr int QUARREL = 2;
    if (!line.action) return;
    ShowGirl* other = getRole(line.action->character);
    ShowGirl* speaker = line.speaker ? getRole(*line.speaker) : nullptr;
    if (!other) return;
    if (line.action->effect != QUARREL) return other->showEffect(line.action->effect);
    // A quarrel is shown once, halfway between the two: from 250 to 1000 it lies 375 from the
    // speaker, and to the left it is negative.
    if (speaker) speaker->showEffect(QUARREL, (other->getPosition().x - speaker->getPosition().x) / 2);
}

// They are only lowered out of sight, not removed. Each keeps her x, so roleBack has nothing to
// remember but the height.
void StoryStage::roleOut(int except) {
    for (auto& [character, girl] : girls)
        if (character != except) girl->setPosition(girl->getPosition().x, BELOW);
}

void StoryStage::roleBack() {
    for (auto& [character, girl] : girls) girl->setPosition(girl->getPosition().x, 0);
}

// --- What flies

void StoryStage::throwAtPlayer(const std::string& thing, Done done) {
    auto* flying = lights->add<Sprite>(thing);
    flying->setPosition(middle + Vec2{-300, -100});
    flying->setScale(0.01f);
    flying->run(sequence(together(moveTo(1, middle + Vec2{35, 20}), scaleTo(1, 1), rotateTo(1, 730)),
                         call([this] {
                             auto* crack = roles->add<Sprite>("res/img/storyicon/lieping_boli.png");
                             crack->setPosition(middle);
                             crack->run(sequence(delay(0.5), removeSelf()));
                         }),
                         eased(ease::backOut(), moveTo(1, {middle.x + 35, -400})), removeSelf()));
    // The thing hits after 1 second and has dropped after 2. The crack is gone at 1.5, so the
    // stage is clear when the story goes on.
    after(2.5, std::move(done));
}

void StoryStage::throwAt(const StoryLine& line, const std::string& thing, Done done) {
    // Only the first and third fields are read here: who is hit, and at which place.
    const Value target = splitText(line.eventParam, ',');
    const int character = target[0].integer(), place = target[2].integer();
    struct Flight {
        Vec2 from, to, out;
    };
    // It comes from the far side and leaves past the target. At the left of a stage 1280 wide that
    // is from 1280 to 250 to -100; in the middle it rises straight and leaves to the right.
    const float x = getPlaceX(place), side = place == PLACE_LEFT ? -1.f : 1.f;
    const Flight flight{
        {place == PLACE_MIDDLE ? x : middle.x - side * 640, 300}, {x, 440}, {x + side * 350, -800}};
    auto* flying = lights->add<Sprite>(thing);
    flying->setPosition(flight.from);
    flying->setScale(10);
    // The one who is hit is looked up only at the hit, since she may have left during the flight.
    flying->run(sequence(together(moveTo(1, flight.to), scaleTo(1, 1), rotateTo(1, 1770)),
                         call([this, character, sways = line.place == PLACE_LEFT ? -50.f : 50.f] {
                             if (ShowGirl* girl = getRole(character))
                                 girl->run(sequence(rotateTo(0, sways), rotateTo(0.8, 0)));
                         }),
                         together(moveTo(0.7, flight.out), scaleTo(0.7, 0.1f)), removeSelf()));
    // The sway begins at 1 and lasts 0.8, a little longer than the thing takes to fly off.
    after(1.8, std::move(done));
}
