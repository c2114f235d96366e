#pragma once

#include "engine/base/events.h"
#include "game/link/answered.h"
#include "game/session/messager_center.h"
#include "game/session/session.h"

#include <initializer_list>
#include <set>

// The questions that `ask` sends are the client's own, and so are those that follow from their answers: all
// that the player does goes first.
void byTheWay(const std::function<void()>& ask);
// Nobody is told why the questions that `ask` sends were refused: they only look again.
void quietly(const std::function<void()>& ask);

// The base of every feature's model: the state as the server tells it. It sends the feature's requests, hears
// its pushes and tells others what changed. Every callback ends with the model.
//
//     class ModelEmail : public Model { ... };
//
//     void ModelEmail::requestInbox() {
//         send("3.4", {}, [this](const Value& answer) {
//             if (!succeeded(answer)) return;
//             inbox = readMails(answer["inboxs"]);
//             raise(INBOX_CHANGED);
//         });
//     }
//
//     void ModelEmail::deleteEamil_REQ(int64_t id) {
//         ask("3.8", Record{{"emailKey", id}}, [this, id](const Value&) { forget(id); });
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

    // Hears once how a request went; without an answer it hasn't succeeded.
    using Done = std::function<void(bool succeeded)>;

    // Raised when a change has been asked for, and when it has been answered: buttons follow, see
    // LayoutOwner::restWhile.
    static constexpr News UNDER_WAY{"UNDER_WAY"};

protected:
    // Asks the server what there is. `answered` hears the answer, also a refusal, and however late it comes;
    // `unanswered` hears that none is to be expected. When the line breaks, the question goes out again on
    // the next one.
    void send(std::string_view service, const Value& fields = {}, Answered answered = {},
              Unanswered unanswered = {});
    // The same for what changes something: when the line breaks meanwhile, nobody knows what became of it. It
    // isn't repeated, for that might be paid twice, and counts as unanswered.
    void sendOnce(std::string_view service, const Value& fields, Answered answered, Unanswered unanswered);
    // Asks it to change something. `succeeds` hears the answer when the server has agreed, `done` hears
    // afterwards how it went. While the same is under way it isn't sent twice: the second one fails at once.
    // When the answer is lost it stays under way, and its button rests, until the room knows how things
    // stand: who tries again has read what it costs by then.
    void ask(std::string_view service, const Value& fields, Answered succeeds, Done done = {});
    // The same where a refusal says more than no: `answered` hears it, too. Without an answer it gets {}.
    void askFor(std::string_view service, const Value& fields, Answered answered);
    // The same for what may be wanted again before the answer is there, like a second pill. Only a lost
    // answer leaves it under way.
    void askEach(std::string_view service, const Value& fields, Answered succeeds, Done done = {});
    // Whether such a change was asked for and isn't answered yet. A model gives it a name: isGiving(friend).
    bool isUnderWay(std::string_view service, const Value& fields = {}) const;
    // Asks for the room's data, which isn't what it seemed: a change was refused.
    virtual void catchUp() {}
    // The same after a lost answer, when nobody knows whether the server has done it: for what only the
    // role's own record tells (ModelUser::lookAgain).
    virtual void findOut() { catchUp(); }
    // Finds out how things stand, again and again until the server has told.
    void findOutThen(const std::function<void()>& known);
    // Now, or as soon as there is a line again.
    void whenConnected(std::function<void()> ask);
    // For logging in, before everything that waits: see GameSocket::sendFirst.
    void sendFirst(std::string_view service, const Value& fields, Answered answered);

    // Hears what others tell through the hub, or another model by itself:
    //
    //     listen(Event::FIGHT_END, [this](const Value& end) { ... });
    //     listen(home.get<ModelGuild>(), ModelGuild::GONE, [this] { forget(); });
    void listen(Event event, MessagerCenter::Callback callback);
    void listen(Event event, std::function<void()> callback);
    void listen(std::initializer_list<Event> events, const std::function<void()>& callback) {
        for (Event event : events) listen(event, callback);
    }
    void listen(Model& other, News news, const std::function<void()>& callback) {
        other.events.bind(news, lifetime(), callback);
    }
    void listen(Model& other, std::initializer_list<News> news, const std::function<void()>& callback) {
        for (News one : news) listen(other, one, callback);
    }
    // Tells everybody through the hub, or those who bound that name on this model. What only this room's
    // views hear is an event of the model's own.
    void raise(Event event, const Value& payload = {});
    void raise(News event, const Value& payload = {}) { events.trigger(event, payload); }

    // Calls once after that many seconds, or again and again.
    Timers::Id after(double seconds, std::function<void()> callback);
    Timers::Id every(double seconds, std::function<void()> callback);
    void cancel(Timers::Id timer) { home.timers.cancel(timer); }

    // The session this model belongs to, also while another has begun.
    Session& home;

private:
    void sendChange(std::string_view service, const Value& fields, Answered answered);
    // Finds out by itself: the player isn't told why that was refused.
    void look();

    // The changes that were asked for and not yet answered.
    std::set<std::string> underWay;
};
