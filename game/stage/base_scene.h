#pragma once

#include "engine/scene/stage.h"
#include "game/stage/guide_manager.h"
#include "game/stage/layout_owner.h"

// The base of every scene: a layout centred on the screen, and the layers of the view stack above it.
class BaseScene : public Scene, public LayoutOwner, public Guided {
public:
    // The name by which the scene is entered ("LoginScene") and its module ("game.scenes.LoginScene").
    BaseScene(std::string sceneName, std::string moduleName, Value config = {});

    using LayoutOwner::setVisible;
    using Node::setVisible;

    const std::string sceneName;
    const std::string currentModuleName;
    Value config;

    Node* guideTarget(std::string_view name) override { return find(name); }
    Value guideField(std::string_view path) const override {
        return fieldAt(Record{{"config", config}}, path);
    }

protected:
    void onEnter() override;
    void onExit() override;
    void onCleanup() override;
};
