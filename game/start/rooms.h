#pragma once

#include "engine/base/value.h"
#include "engine/scene/stage.h"
#include "game/start/def_modules.h"

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

// A feature that the player reaches: how it opens, and what of the town leads to it. What a module doesn't
// have is left out.
struct Module {
    // Its number, shared with the server and the data tables.
    int number = 0;
    // Opens it: from its building or button, or when somebody asks for the module by number.
    std::function<void()> open;
    // The building on the town's island, 1 to 17.
    int building = 0;
    // Its place in the bottom bar, 1 to 9, and in the row of buttons at the top, 1 to 7.
    int bottomEntry = 0;
    int topEntry = 0;
    // The widget of the town that shows that something waits there; a building has its own mark.
    std::string redPoint;
    // The branch guide that starts when the module opens.
    int guide = 0;
};

// What each room of the game hands over at the start. The town, the push dispatcher and the guide go through
// this and never list features themselves, so a room is added without opening another:
//
//     void installShops(Rooms& rooms) {
//         rooms.onPush("16.100", [](const Value& push) { model<ModelMall>().restock(push); });
//         rooms.onEnterGame(140, [] { model<ModelShopGuild>().reqShopData(); });
//         rooms.add({.number = MODULE_SHOP, .open = [] { popup<RefreshShopView>(); }, .building = 4});
//     }
class Rooms {
public:
    // A scene that can be entered by name.
    using SceneMaker = std::function<std::shared_ptr<Scene>(const Value& config)>;
    void addScene(std::string name, SceneMaker maker) { scenes[std::move(name)] = std::move(maker); }
    template <class S>
    void addScene(std::string name) {
        addScene(std::move(name), [](const Value& config) { return std::make_shared<S>(config); });
    }

    // Hears a push of the server, by its service ("2.101").
    void onPush(std::string service, std::function<void(const Value&)> handler) {
        pushes.emplace_back(std::move(service), std::move(handler));
    }
    // Asks for the room's data when the player enters the game, and on every new day. They go out in the
    // order of their places; the list of partners is the last.
    void onEnterGame(int place, std::function<void()> request) {
        firstRequests.emplace(place, std::move(request));
    }
    // Works out anew whether something waits for the player, from the data at hand.
    void onRefreshRedPoints(int place, std::function<void()> refresh) {
        redPoints.emplace(place, std::move(refresh));
    }

    void add(Module module) { modules[module.number] = std::move(module); }
    // The module of that number, or nothing.
    const Module* find(int number) const;

    // Which elements of the town's two bars stay in sight while a module is on top. Without a rule both bars
    // hide.
    struct BarRule {
        std::vector<int> resource, bottomEntry;
    };
    void showBars(std::string moduleName, BarRule rule) { bars[std::move(moduleName)] = std::move(rule); }

    // Sends an error report to the log service.
    std::function<void(const std::string& banner)> reportError;
    // The role that plays, as the channels want to know it: "id", "name", "level", "coins", "vipLv".
    std::function<Value()> describeRole;

    std::map<std::string, SceneMaker> scenes;
    std::vector<std::pair<std::string, std::function<void(const Value&)>>> pushes;
    std::multimap<int, std::function<void()>> firstRequests, redPoints;
    std::map<int, Module> modules;
    std::map<std::string, BarRule> bars;
};

// Lets every room hand over what it has, in the order of the house.
Rooms installRooms();
