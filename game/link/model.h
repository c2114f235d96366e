#pragma once

#include "engine/base/events.h"
#include "game/link/messager_center.h"
#include "game/link/socket_controller.h"
#include "game/start/session.h"

// The base of every feature's model: the state as the server tells it. It sends the feature's requests, hears
// its pushes and tells others what changed. Every callback ends with the model.
//
//     class ModelCompetitionRoom : public Model { ... };
//
//     void ModelCompetitionRoom::getListMatchs_REQ() {
//         send("12.1", {}, [this](const Value& answer) {
//             if (!succeeded(answer)) return;
//             entry.set("matchs", answer["matchs"]);
//             raise("UPDATE_MATCH_LIST", entry);
//         });
//     }
class Model {
public:
    Model();
    virtual ~Model() = default;
    Model(const Model&) = delete;

    // The model's own named events.
    Events events;
    // A model lives as long as its session, and so do its callbacks.
    const Lifetime& lifetime() const { return home.lifetime(); }

protected:
    // Asks the server. `answered` hears the answer, also a refusal; `unanswered` hears instead that there
    // will be none.
    void send(std::string_view service, const Value& fields = {}, GameSocket::Answered answered = {},
              GameSocket::Unanswered unanswered = {});
    // The same for logging in, before everything that waits: see GameSocket::sendFirst.
    void sendFirst(std::string_view service, const Value& fields, GameSocket::Answered answered,
                   GameSocket::Unanswered unanswered = {});
    // The server did what was asked.
    static bool succeeded(const Value& answer) { return answer["message"] == 1; }

    // Hears what others tell through the hub: listen(Event::FIGHT_END, [this](const Value& end) { ... }).
    void listen(Event event, MessagerCenter::Callback callback);
    void listen(Event event, std::function<void()> callback);
    // Tells everybody through the hub, or those who bound that name on this model.
    void raise(Event event, const Value& payload = {});
    void raise(std::string_view event, const Value& payload = {}) { events.trigger(event, payload); }

    // Calls once after that many seconds, or again and again.
    Timers::Id after(double seconds, std::function<void()> callback);
    Timers::Id every(double seconds, std::function<void()> callback);
    void cancel(Timers::Id timer) { home.timers.cancel(timer); }

    // The session this model belongs to, also while another has begun.
    Session& home;
};
