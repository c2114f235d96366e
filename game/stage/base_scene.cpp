/*
 * Announces a scene to the view stack and then to the guide when it enters, and takes it from the
 * guide when it exits. Its sheets stay loaded until cleanup.
 */
#include "game/stage/base_scene.h"

#include "game/stage/guide_manager.h"
#include "game/stage/views_manager.h"

// A missing config becomes an empty record, so fields can be looked up.
BaseScene::BaseScene(std::string sceneName, std::string moduleName, Value given)
    : LayoutOwner(static_cast<Node&>(*this)),
      sceneName(std::move(sceneName)),
      currentModuleName(std::move(moduleName)),
      config(given.isNothing() ? Record() : std::move(given)) {}

void BaseScene::onEnter() {
    viewsManager().changeScene(sceneName, this);
    raise(Event::GUIDE_ROOT_VIEW_IN, Record{{"root", currentModuleName}});
    session().get<GuideManager>().addInstance(currentModuleName, *this);
}

void BaseScene::onExit() {
    session().get<GuideManager>().removeInstance(currentModuleName, *this);
}

void BaseScene::onCleanup() {
    unloadSheets();
}
