#pragma once

#include "engine/widgets/button.h"
#include "game/stage/base_scene.h"
#include "game/town/chat_line.h"
#include "game/town/island.h"
#include "game/town/role_info.h"
#include "game/town/task_prompt.h"
#include "game/town/town_bars.h"

// The town: the island whose buildings lead to the game's features, the bars around it, and everything that
// tells the player where something waits. It stays through battles and ends with the session.
class MainScene : public BaseScene {
public:
    static constexpr const char* moduleName = "game.scenes.MainScene";
    explicit MainScene(Value config = {});

    // Turns the island towards a building and calls back.
    void turntoNpc(int slot, const std::function<void()>& callback);
    Node* guideTarget(std::string_view name) override;

protected:
    void onEnter() override;
    void onCleanup() override;

private:
    Island* makeIsland();
    void placeGroups();
    void bindButtons(const Node& below);
    void listenToNews();

    void onSettled();
    void startAmbience();
    void showChat();

    void openBuilding(Building& building);
    void onModuleGoto(const Value& request);
    void refreshBuildings(bool celebrate);

    void refreshRedPoints();
    // Points at the dungeon, where a girl's wish is fulfilled.
    void showCopyFiger();

    Island* island;
    TownBars bars;
    RoleInfo roleInfo;
    ChatLine chatLine;
    TaskPrompt taskPrompt;
    // What appears around the island when it has settled.
    std::vector<Node*> groups;
    bool hasEntered = false;
};
