/*
 * Plays the tutorial one action per call, judging only by what is on the screen and which module
 * is on top. A pointing hand is followed before stories, battles and popups are considered. A
 * count of calls without progress decides when to try a way out.
 */
#include "tests/support/newcomer.h"

#include "game/guide/model_guide.h"
#include "game/stage/guide_manager.h"
#include "game/stage/views_manager.h"

std::string Newcomer::top() {
    return viewsManager().getCurrentModuleName().module;
}

std::string Newcomer::progress() {
    const std::string record = model<ModelGuide>().getRecord();
    return record.substr(0, record.find('#'));
}

Vec2 Newcomer::middleOf(const Node& node) {
    return node.toScreen()({node.getSize().width / 2, node.getSize().height / 2});
}

void Newcomer::followHand() {
    const Vec2 from = middleOf(look("guideLight"));
    const GuideStep* due = model<ModelGuide>().getCurrentGuide();
    const bool isStep = static_cast<bool>(model<GuideManager>().currentGuideView);
    // Only a drag step with its guide view up needs a second place; everything else is a tap where
    // the hand points.
    if (!due || !due->isDrag() || !isStep) return tap(from);
    const GuideTarget& place = due->targets[1];
    auto* view = dynamic_cast<Guided*>(model<GuideManager>().getInstance(place.view));
    drag(from, middleOf(*view->guideTarget(place.node)));
}

void Newcomer::goOn() {
    if (sees("btnConfirm")) return tap("btnConfirm");
    idle++;
    if (isPointing()) {
        idle = 0;
        return followHand();
    }
    for (const char* name : {"btnChallenge", "Panel_up"})
        if (sees(name)) return tap(name);
    if (isIn("Levelup")) return tap("btnClose");
    if (reads("点击任意处") || isIn("PropShow")) return tap(Vec2{540, 30});
    // Stories, battles and their results go on at a tap anywhere.
    if (isIn("story.") || isIn("ight") || isIn("hallenge") || isIn("SmallAssistant")) {
        idle = 0;
        return tap(Vec2{540, 430});
    }
    // Where nothing happens he doesn't stay.
    static constexpr const char* WAYS_OUT[] = {"btnClose", "btnBack", "Button_Back", "back"};
    // From the 31st idle call on, each call tries one name in turn: 31 % 4 is 3, "back", then 32
    // gives "btnClose".
    if (const char* way = WAYS_OUT[idle % 4]; idle > 30 && sees(way)) tap(way);
}
