#pragma once

#include "engine/base/value.h"
#include "engine/scene/stage.h"
#include "game/session/def_modules.h"
#include "game/session/def_turns.h"
#include "game/session/event.h"
#include "game/session/type_key.h"

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

// A feature that the player reaches: how it opens, and what of the town leads to it. What a module doesn't
// have is left out.
struct Module {
    // Its number, shared with the server and the data tables: the server opens it for the player. A feature
    // without one is always open.
    int number = 0;
    // Opens it: from its building or button, or when somebody asks for the module by number.
    std::function<void()> open;
    // The building on the town's island, 1 to 17, and the button in its bars: "btnTask".
    int building = 0;
    std::string button;
    // What in the town shows that something waits there: "btnTaskRed", or "hao_9" over building 9. Modules
    // may share one. The room says so by SHOW_RED_CIRCLE, or the town asks `waits` whenever such news comes.
    std::string redPoint;
    std::function<bool()> waits;
    // Whether its button is there at all, for those that come and go; asked at the same moments.
    std::function<bool()> offered;
};

// What each room of the game hands over at the start. The town, the push dispatcher and the guide go through
// this and never list features themselves, so a room is added without opening another:
//
//     void installMail(Rooms& rooms) {
//         rooms.onPush("3.102", [](const Value& push) { model<ModelEmail>().addNewEmail(push); });
//         rooms.onEnterGame(DataTurn::Mail, [] { model<ModelEmail>().requestInbox(); });
//         rooms.add({.number = MODULE_EMAIL, .open = [] { popup<EmailMainView>(); }, .button = "btnMail"});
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
    // Asks for the room's data when the player enters the game, on every new day, and after the line was
    // lost. With a module it waits until that is open, also when it opens during play. Without an answer it
    // goes out once more; a room that was refused asks again when the player opens it.
    void onEnterGame(DataTurn turn, std::function<void()> request) {
        onEnterGame(turn, 0, std::move(request));
    }
    void onEnterGame(DataTurn turn, int module, std::function<void()> request) {
        firstRequests.emplace(turn, FirstRequest{module, std::move(request)});
    }
    // Works out anew whether something waits for the player, from the data at hand.
    void onRefreshRedPoints(RedPointTurn turn, std::function<void()> refresh) {
        redPoints.emplace(turn, std::move(refresh));
    }

    void add(Module module) { modules.push_back(std::move(module)); }
    // The module of that number, in that building or behind that button; nothing when there is none.
    const Module* find(int number) const;
    const Module* in(int building) const;
    const Module* behind(std::string_view button) const;

    // Hears an event of the game as long as there is a town.
    void listenInTown(Event event, std::function<void(const Value&)> handler) {
        inTown.emplace_back(event, std::move(handler));
    }

    // Which elements of the town's two bars stay in sight while a module is on top. Without a rule both bars
    // hide.
    struct BarRule {
        std::vector<int> resource, bottomEntry;
    };
    void showBars(std::string moduleName, BarRule rule) { bars[std::move(moduleName)] = std::move(rule); }

    // Hands over something that only some rooms know of. Its type stands with whoever asks for it: the town
    // has `struct WorldMessages`, the chat offers one, and neither stands here.
    template <class T>
    void offer(T thing) {
        offers.emplace_back(typeKey<T>(), std::make_shared<T>(std::move(thing)));
    }
    // What was offered last of that kind, or nothing.
    template <class T>
    const T* offered() const {
        return offered<T>([](const T&) { return true; });
    }
    // The last one that passes a test.
    template <class T, class Test>
    const T* offered(Test test) const {
        for (size_t i = offers.size(); i-- > 0;)
            if (offers[i].first == typeKey<T>())
                if (auto* thing = static_cast<const T*>(offers[i].second.get()); test(*thing)) return thing;
        return nullptr;
    }

    std::map<std::string, SceneMaker> scenes;
    std::vector<std::pair<std::string, std::function<void(const Value&)>>> pushes;
    struct FirstRequest {
        int module;
        std::function<void()> ask;
    };
    std::multimap<DataTurn, FirstRequest> firstRequests;
    std::multimap<RedPointTurn, std::function<void()>> redPoints;
    std::vector<std::pair<Event, std::function<void(const Value&)>>> inTown;
    std::vector<Module> modules;
    std::map<std::string, BarRule> bars;

private:
    std::vector<std::pair<TypeKey, std::shared_ptr<void>>> offers;
};

// Lets every room hand over what it has, in the order of the house.
Rooms installRooms();
