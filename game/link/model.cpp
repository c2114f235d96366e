/*
 * Carries a model's requests to the session's socket, and its events and timers to the hub and the
 * session, with callbacks tied to the model's lifetime. A change passes from ask through askFor,
 * or from askEach directly, to sendChange, which hands it to the socket's sendOnce. The set
 * underWay holds the changes whose outcome is open: askFor enters them before sending, sendChange
 * enters them when the answer is lost, and the first outcome that is told removes them. After a
 * loss, findOutThen repeats the model's questions until they are answered, and then the asker
 * hears an empty answer.
 */
#include "game/link/model.h"

#include "engine/base/json.h"
#include "game/link/socket_controller.h"
#include "game/stage/alert_view.h"

void byTheWay(const std::function<void()>& ask) {
    session().get<SocketController>().socket.byTheWay(ask);
}

void quietly(const std::function<void()>& ask) {
    session().get<SocketController>().socket.quietly(ask);
}

Model::Model() : home(session()) {}

template <class F>
static F guardedBy(const Lifetime& life, F callback) {
    // An empty callback stays empty instead of becoming a guard around nothing.
    return callback ? F(life.guard(std::move(callback))) : F();
}

void Model::send(std::string_view service, const Value& fields, Answered answered, Unanswered unanswered) {
    home.get<SocketController>().socket.send(service, fields, guardedBy(lifetime(), std::move(answered)),
                                             guardedBy(lifetime(), std::move(unanswered)));
}

void Model::sendOnce(std::string_view service, const Value& fields, Answered answered,
                     Unanswered unanswered) {
    // Shared by both callbacks, because an answer can still arrive after the request was given up.
    // It is then not passed on, since the caller has already acted on `unanswered`; the model
    // looks again instead.
    auto isGivenUp = std::make_shared<bool>();
    home.get<SocketController>().socket.sendOnce(
        service, fields,
        lifetime().guard([this, isGivenUp, answered = std::move(answered)](const Value& answer) {
            // Everybody has gone on without it.
            if (*isGivenUp) return look();
            if (answered) answered(answer);
        }),
        lifetime().guard([isGivenUp, unanswered = std::move(unanswered)] {
            *isGivenUp = true;
            if (unanswered) unanswered();
        }));
}

// The fields are part of the name, so deleting mail 5 and deleting mail 6 are two changes that can
// be under way side by side.
static std::string nameOf(std::string_view service, const Value& fields) {
    return std::string(service) + writeJson(fields);
}

void Model::sendChange(std::string_view service, const Value& fields, Answered answered) {
    const std::string asked = nameOf(service, fields);
    // Set by whichever outcome comes first, so that `answered` is called once: by the answer, or
    // by {} after a loss.
    auto isTold = std::make_shared<bool>();
    auto tell = [this, asked, isTold, answered = std::move(answered)](const Value& answer) {
        *isTold = true;
        // Removed before `answered` runs, so that the callback may ask for the same again. A
        // change from askEach that wasn't lost has no entry, and then nothing is raised.
        if (underWay.erase(asked)) raise(UNDER_WAY);
        answered(answer);
    };
    // An answer that comes after the loss, but before the questions of findOutThen are answered,
    // is still told as the real one. Later than that it only makes the model look again.
    auto heard = lifetime().guard([this, isTold, tell](const Value& answer) {
        // Everybody has gone on without it.
        if (*isTold) return look();
        tell(answer);
        // The server knows better what there is: somebody else was faster, or an earlier try came through.
        if (!succeeded(answer)) whenConnected([this] { quietly([this] { catchUp(); }); });
    });
    auto lost = lifetime().guard([this, asked, isTold, tell] {
        // A change from askFor is in the set already, so nothing is raised a second time. One from
        // askEach enters here, which blocks its repetition until the outcome is told.
        if (underWay.insert(asked).second) raise(UNDER_WAY);
        // The late answer may have been told while the questions were out, hence the second look
        // at isTold.
        findOutThen([isTold, tell] {
            if (!*isTold) tell({});
        });
    });
    home.get<SocketController>().socket.sendOnce(service, fields, std::move(heard), std::move(lost));
}

void Model::findOutThen(const std::function<void()>& known) {
    whenConnected([this, known] {
        // One unanswered question is enough to start over with the whole round, which waits for a
        // connection first if there is none.
        auto heard =
            lifetime().guard([this, known](bool areAnswered) { areAnswered ? known() : findOutThen(known); });
        home.get<SocketController>().socket.askAll([this] { look(); }, heard);
    });
}

void Model::look() {
    quietly([this] { findOut(); });
}

void Model::whenConnected(std::function<void()> ask) {
    GameSocket& socket = home.get<SocketController>().socket;
    // With a connection `ask` runs before this returns, so the caller's state must be ready by
    // then.
    if (socket.isConnected()) return ask();
    socket.events.one(GameSocket::EVENT_CONNECTED,
                      lifetime().guard([ask = std::move(ask)](const Value&) { ask(); }));
}

bool Model::isUnderWay(std::string_view service, const Value& fields) const {
    return underWay.contains(nameOf(service, fields));
}

void Model::askFor(std::string_view service, const Value& fields, Answered answered) {
    // The insertion tests and marks in one step. A repetition hears {} at once, and nothing is
    // raised, as the set hasn't changed.
    if (!underWay.insert(nameOf(service, fields)).second) return answered({});
    sendChange(service, fields, std::move(answered));
    // By now the set holds the change, so a listener that checks isUnderWay sees it.
    raise(UNDER_WAY);
}

// `succeeds` runs before `done`, so whoever hears `done` finds the model already brought up to
// date. The empty answer after a loss counts as a failure.
static Answered tellBoth(Answered succeeds, Model::Done done) {
    return [succeeds = std::move(succeeds), done = std::move(done)](const Value& answer) {
        const bool hasSucceeded = succeeded(answer);
        if (hasSucceeded && succeeds) succeeds(answer);
        if (done) done(hasSucceeded);
    };
}

void Model::ask(std::string_view service, const Value& fields, Answered succeeds, Done done) {
    // A window that was opened meanwhile has buttons that don't rest.
    if (done && isUnderWay(service, fields)) AlertView::showMessage("上一次操作还在处理，请稍候~");
    // A repetition is turned away in askFor, which leads to done(false); the message above only
    // tells the player why.
    askFor(service, fields, tellBoth(std::move(succeeds), std::move(done)));
}

void Model::askEach(std::string_view service, const Value& fields, Answered succeeds, Done done) {
    // An earlier one that simply waits for its answer isn't in the set, so a second pill goes out
    // as well.
    if (isUnderWay(service, fields)) return done ? done(false) : void();
    sendChange(service, fields, tellBoth(std::move(succeeds), std::move(done)));
}

void Model::sendFirst(std::string_view service, const Value& fields, Answered answered) {
    home.get<SocketController>().socket.sendFirst(service, fields,
                                                  guardedBy(lifetime(), std::move(answered)));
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
    // The timer belongs to the session, so the guard is what ties the callback to the lifetime.
    return home.timers.after(seconds, lifetime().guard(std::move(callback)));
}

Timers::Id Model::every(double seconds, std::function<void()> callback) {
    return home.timers.every(seconds, lifetime().guard(std::move(callback)));
}
