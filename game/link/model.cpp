#include "game/link/model.h"

#include "engine/base/json.h"
#include "game/link/socket_controller.h"

Model::Model() : home(session()) {}

template <class F>
static F guardedBy(const Lifetime& life, F callback) {
    return callback ? F(life.guard(std::move(callback))) : F();
}

void Model::send(std::string_view service, const Value& fields, Answered answered, Unanswered unanswered) {
    home.get<SocketController>().socket.send(service, fields, guardedBy(lifetime(), std::move(answered)),
                                             guardedBy(lifetime(), std::move(unanswered)));
}

void Model::sendOnce(std::string_view service, const Value& fields, Answered answered,
                     Unanswered unanswered) {
    home.get<SocketController>().socket.sendOnce(service, fields, guardedBy(lifetime(), std::move(answered)),
                                                 guardedBy(lifetime(), std::move(unanswered)));
}

void Model::ask(std::string_view service, const Value& fields, Answered succeeds, Done done) {
    const std::string asked = std::string(service) + writeJson(fields);
    if (!underWay.insert(asked).second) return done ? done(false) : void();
    askAgain(service, fields, std::move(succeeds), [this, asked, done = std::move(done)](bool hasSucceeded) {
        underWay.erase(asked);
        if (done) done(hasSucceeded);
    });
}

void Model::askAgain(std::string_view service, const Value& fields, Answered succeeds, Done done) {
    if (!done) done = [](bool) {};
    sendOnce(
        service, fields,
        [succeeds = std::move(succeeds), done](const Value& answer) {
            if (succeeded(answer) && succeeds) succeeds(answer);
            done(succeeded(answer));
        },
        [this, done] {
            done(false);
            catchUp();
        });
}

void Model::sendFirst(std::string_view service, const Value& fields, Answered answered,
                      Unanswered unanswered) {
    home.get<SocketController>().socket.sendFirst(service, fields, guardedBy(lifetime(), std::move(answered)),
                                                  guardedBy(lifetime(), std::move(unanswered)));
}

void Model::listen(Event event, MessagerCenter::Callback callback) {
    home.get<MessagerCenter>().listen(event, lifetime(), std::move(callback));
}

void Model::listen(Event event, std::function<void()> callback) {
    listen(event, [callback = std::move(callback)](const Value&) { callback(); });
}

void Model::raise(Event event, const Value& payload) {
    home.get<MessagerCenter>().send(event, payload);
}

Timers::Id Model::after(double seconds, std::function<void()> callback) {
    return home.timers.after(seconds, lifetime().guard(std::move(callback)));
}

Timers::Id Model::every(double seconds, std::function<void()> callback) {
    return home.timers.every(seconds, lifetime().guard(std::move(callback)));
}
