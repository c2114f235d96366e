/*
 * Shows the girl's face while there is a wish for the player and his level is high enough. refresh
 * decides this anew each time and takes the wish's list of faces from the table. The girl herself
 * is built when first needed and kept, and a timer on her plays a random face from the latest
 * list.
 */
#include "game/town/task_prompt.h"

#include "engine/base/random.h"
#include "engine/scene/mask_node.h"
#include "game/account/model_user.h"
#include "game/data/table_meta_helper.h"
#include "game/stage/skeleton_manager.h"
#include "game/start/app.h"
#include "game/text/texts.h"

static constexpr int LEAST_LEVEL = 6;
static constexpr const char *GIRL = "harem_tellaro", *IDLE = "anim_1";
static constexpr const char *SHY = "skin_haixiu", *CALM = "skin_zhengchang";
// Only her face shows, in a round window.
static constexpr Vec2 PLACE{59, -128};
static constexpr float SCALE = 0.4f, SPEED = 0.5f;
static constexpr double FACE_EVERY = 10;

TaskPrompt::TaskPrompt(BaseScene& scene, std::function<void()> go)
    : scene(scene), paper(scene.getWidget("taskImg")), layer(scene.getWidget("layerTask")) {
    scene.setHandle("layerTask", [go = std::move(go)] {
        // The wish is asked for at the tap, so the prompt itself keeps none.
        if (auto* wish = app().rooms.offered<Wish>()) wish->show(go);
    });
    setVisible(false);
}

void TaskPrompt::setVisible(bool visible) {
    paper.setVisible(visible);
    layer.setVisible(visible);
}

void TaskPrompt::refresh() {
    auto* offered = app().rooms.offered<Wish>();
    // With no one to offer wishes the value is nothing, and the prompt hides just as it does
    // without a wish.
    const Value wish = offered ? offered->get() : Value();
    const bool isShown = !wish.isNothing() && model<ModelUser>().getLevel() >= LEAST_LEVEL;
    setVisible(isShown);
    if (!isShown) return;
    const Value row =
        TableMetaHelper::getRow(DIC_HAREMTASK, wish["beautyKey"], "baseBeauty", wish["taskKey"], "taskKey");
    // The list is replaced while the girl stays, so her next change of face already follows the
    // new wish. Empty pieces between the colons are dropped, as they name no animation.
    faces.clear();
    for (const Value& face : splitText(row["mathAnim"], ':').items())
        if (!face.view().empty()) faces.push_back(face.text());
    if (!girl) addGirl();
}

void TaskPrompt::addGirl() {
    const Size size = layer.getSize();
    auto shape = std::make_shared<Sprite>("#mainScene/head_back.png");
    shape->setSize(size);
    shape->setPosition(size.width / 2, size.height / 2);
    auto* window = layer.add<MaskNode>(std::move(shape));
    girl = static_cast<Skeleton*>(window->addChild(SkeletonManager::getSkeletonByName(GIRL)));
    girl->setPosition(PLACE);
    girl->setScale(SCALE);
    girl->setTimeScale(SPEED);
    girl->setSkin(SHY);
    girl->play(IDLE, true);
    // She starts with the shy skin and takes the calm one once any animation other than the idle
    // one has completed.
    girl->onComplete = [this](const std::string& played) {
        if (played != IDLE) girl->setSkin(CALM);
    };
    girl->every(FACE_EVERY, [this] { changeFace(); });
}

void TaskPrompt::changeFace() {
    if (faces.empty()) return;
    // The draw starts at 1 and the list at 0: with three faces, 1 to 3 becomes 0 to 2. The idle
    // animation is queued behind the face so that she returns to it.
    girl->play(faces[static_cast<size_t>(randomWhole(1, static_cast<int>(faces.size()))) - 1], true);
    girl->queue(IDLE, true);
}
