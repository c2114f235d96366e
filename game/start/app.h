#pragma once

#include "engine/scene/stage.h"
#include "game/session/rooms.h"
#include "game/session/session.h"

#include <functional>
#include <memory>
#include <string>

class ViewsManager;

// The running game: its scenes by name, and the session that a logout replaces.
class App {
public:
    explicit App(Rooms rooms);
    ~App();

    // What the rooms have handed over.
    const Rooms rooms;

    // Replaces the scene on stage by one that a room has ("LoginScene"), or covers it.
    void enterScene(const std::string& name, const Value& config = {}, Transition transition = {});
    void pushScene(const std::string& name, const Value& config = {}, Transition transition = {});

    // Starts the game proper: the login scene. Before this, updates are still running and there is nothing to
    // reset.
    void run();
    bool isRunning() const { return running; }

    // The door that closes over the change into a battle, and its end.
    void showLoading();
    void exitLoading();

    // Ends the session: its link, models, timers and requests. A new one begins at the channel's login. May
    // be called from anywhere, also from what it ends, and as often as one likes.
    void reset();
    void exit();

    Session& getSession() { return *session; }
    ViewsManager& getViewsManager() { return *views; }
    // Called every frame.
    void advance(double seconds);

    // What a reset goes on with, 0.2 s later: the channel's start.
    std::function<void()> onRestart;

private:
    void clearStage();
    void pollLink();
    void waitForLink(double seconds);
    std::shared_ptr<Scene> make(const std::string& name, const Value& config);

    std::unique_ptr<Session> session = std::make_unique<Session>();
    // Lives on until none of its callbacks can be running.
    std::unique_ptr<Session> ended;
    std::unique_ptr<ViewsManager> views;
    bool running = false;
    double lastFrame = 0;
    Timers::Id restart = 0;
};

App& app();
