/*
 * Accepts the clients' connections, turns their frames into requests by name and sends back packed
 * answers. One round of serve() takes in new connections, reads and answers what has arrived, then
 * drops closed lines and lets time and saving go on; it is driven by the server's thread or by
 * settle(). News that a handler causes for the client being answered is gathered in `behind` and
 * leaves right after the answer. Delays and stalls go through a queue on each connection, which
 * keeps the order of what is sent. One recursive lock guards the shared state.
 */
#include "localserver/local_server.h"

#include "engine/base/clock.h"
#include "engine/base/error.h"
#include "engine/net/amf3.h"
#include "engine/net/deflate.h"
#include "game/link/result_codes.h"
#include "game/link/service_helper.h"
#include "game/session/rooms.h"

#include <algorithm>
#include <arpa/inet.h>
#include <cmath>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

// Fewer than the files that a program may have open.
static constexpr size_t MOST_CONNECTIONS = 200;
static constexpr size_t MOST_REMEMBERED = 1000;
static constexpr int NO_ROLE = 9, MAINTAINED = 13;

double LocalServer::realNow() {
    return std::floor(wallClock() * 1000);
}

// An answer as the client reads it: the values in the order of the service's fields.
static Value inOrder(const Value& record, const std::vector<AnswerField>& outs) {
    // The client knows the values by position alone, so a field that the record lacks still adds
    // an empty value; skipping it would shift those behind it. Elements of a list are ordered the
    // same way by the field's own meta.
    Value values = List();
    for (const AnswerField& field : outs) {
        Value value = record[field.key.view()];
        if (field.isList && !value.isNothing()) {
            Value elements = List();
            for (const Value& element : value.items()) elements.add(inOrder(element, field.meta));
            value = elements;
        }
        values.add(value);
    }
    return values;
}

// A field that the service doesn't have never reaches the client: the room's file or field list is wrong.
static void reportStrangers(std::string_view service, const Value& record,
                            const std::vector<AnswerField>& outs) {
    for (const Value::Entry& field : record.fields()) {
        auto known = std::ranges::find(outs, field.key, &AnswerField::key);
        if (known == outs.end())
            reportMissing("localserver/answers: " + std::string(service) + " has no field " +
                          std::string(field.name()));
        else if (known->isList)
            for (const Value& element : field.value.items()) reportStrangers(service, element, known->meta);
    }
}

std::string LocalServer::packed(const Service& service, const Value& record) const {
    // The record may be one that a role or a room keeps. Merging it into a fresh one keeps the
    // added "message" and "systemTime" out of it, where a stored time would go stale.
    Value answer = Record();
    answer.merge(record);
    if (!answer.has("message")) answer.set("message", DONE);
    if (!answer.has("systemTime")) answer.set("systemTime", now());
    // The wording comes after the defaults, so that it sees them too, and before inOrder(), while
    // the fields still have names.
    if (wording) answer = wording(service, answer);
    return frame(deflated(Amf3::encode(List{service.service, service.event, inOrder(answer, service.outs)})));
}

LocalServer::LocalServer() {
    installRooms();
    answers = readAnswers();
    // Names with a dot are services and must be known; those without one may stand for something
    // else and are let through.
    for (const Value::Entry& answer : answers.fields()) {
        const Service* service = ServiceMeta::find(answer.name());
        if (service)
            reportStrangers(answer.name(), answer.value, service->outs);
        else if (answer.name().find('.') != std::string_view::npos)
            reportMissing("localserver/answers: no room has a service " + answer.key.text());
    }
    serveRoles();
    serveRooms(*this);
}

void LocalServer::start(int httpPort, int gamePort) {
    std::lock_guard guard(lock);
    // Port 0 means the port of the last start. Before the first start that is 0 as well, and the
    // system picks a free one, which getsockname() reads back below.
    if (gamePort == 0) gamePort = port;
    if (httpPort == 0) httpPort = centre.getPort();
    listener = ::socket(AF_INET, SOCK_STREAM, 0);
    int yes = 1;
    // Without this, bind() could fail after a stop while old connections on the same port are
    // still winding down.
    setsockopt(listener, SOL_SOCKET, SO_REUSEADDR, &yes, sizeof yes);
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_port = htons(static_cast<uint16_t>(gamePort));
    // Only this machine: there is no protection for more.
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    socklen_t size = sizeof address;
    if (bind(listener, reinterpret_cast<sockaddr*>(&address), size) != 0 || listen(listener, 16) != 0) {
        ::close(std::exchange(listener, -1));
        throw Error("port " + std::to_string(gamePort) + " is taken by another program; end that one first");
    }
    getsockname(listener, reinterpret_cast<sockaddr*>(&address), &size);
    port = ntohs(address.sin_port);
    // The login centre is told the game port, so it can only start once that is known.
    centre.start(httpPort, port);
    // Set before the thread begins, since its loop would otherwise end at once.
    running = true;
    if (!hasThread) return;
    thread = std::thread([this] {
        while (running) {
            wait();
            serve();
        }
    });
}

void LocalServer::stop() {
    running = false;
    // The lock must not be held here: the thread takes it in serve(), and waiting for it with the
    // lock in hand would never end.
    if (thread.joinable()) thread.join();
    centre.stop();
    cut();
    if (listener >= 0) ::close(std::exchange(listener, -1));
    std::lock_guard guard(lock);
    // Saved last, when neither the thread nor a connection can change anything more.
    save();
}

void LocalServer::wait() {
    std::vector<pollfd> lines;
    {
        // The lock covers only the gathering of descriptors. It is free during the poll, so other
        // threads can call the server meanwhile.
        std::lock_guard guard(lock);
        lines.push_back({listener, POLLIN, 0});
        for (Connection& connection : connections) {
            // Asked for only while bytes are waiting: a socket can nearly always be written to,
            // and poll() would return at once each time.
            short unsent = connection.tcp.hasUnsent() ? POLLOUT : 0;
            lines.push_back({connection.tcp.descriptor(), static_cast<short>(POLLIN | unsent), 0});
        }
    }
    // Short, so that what a test changes meanwhile is noticed soon.
    ::poll(lines.data(), lines.size(), 20);
}

// Returns whether something came in during this round; settle() goes on until a round brings
// nothing.
bool LocalServer::serve() {
    std::lock_guard guard(lock);
    bool busy = false;
    pollfd line{listener, POLLIN, 0};
    // The timeout of 0 keeps accept() from blocking when nobody is calling.
    while (::poll(&line, 1, 0) > 0 && line.revents == POLLIN) {
        const int accepted = ::accept(listener, nullptr, nullptr);
        if (accepted < 0) break;
        connections.emplace_back().tcp = TcpClient(accepted);
        if (connections.size() > MOST_CONNECTIONS) makeRoom();
        busy = true;
    }
    for (Connection& connection : connections) {
        // During a stall nothing is read, and what clients send waits in the sockets until it is
        // over.
        if (now() < stalledUntil) break;
        connection.tcp.poll();
        if (connection.isLost) connection.tcp.received.clear();
        // This has to be asked before read(), which takes the bytes away.
        busy |= !connection.tcp.received.empty();
        guarded("request to the local server", [&] { read(connection); });
    }
    // Held requests point into the list of connections, so those of closed lines must go before
    // the connections do.
    std::erase_if(held, [](const Held& one) { return one.connection->tcp.descriptor() < 0; });
    connections.remove_if([](const Connection& one) { return one.tcp.descriptor() < 0; });
    liveOn();
    saveInTime();
    return busy;
}

// The newest are served: whoever has waited longest without a login goes.
void LocalServer::makeRoom() {
    // New connections are added at the end, so the first match has been here longest. Closing
    // leaves it in the list until serve() sweeps; the look at the descriptor keeps it from being
    // chosen again in the same round.
    auto leaving = std::ranges::find_if(
        connections, [](const Connection& one) { return one.account.empty() && one.tcp.descriptor() >= 0; });
    (leaving == connections.end() ? connections.front() : *leaving).tcp.close();
}

void LocalServer::settle() {
    while (serve()) {
    }
}

void LocalServer::read(Connection& connection) {
    // A frame may arrive in pieces. The reader keeps the unfinished rest until later bytes
    // complete it.
    connection.frames.add(std::exchange(connection.tcp.received, {}));
    const auto next = [&] {
        try {
            return connection.frames.next();
        } catch (const Error&) {
            // Nothing behind a wrong length can be read.
            connection.tcp.close();
            throw;
        }
    };
    // A body is a list of service, event and the values of the fields. The values come by position
    // and get their names from service.ins, the reverse of what inOrder() does for answers.
    while (auto body = next()) {
        const Value list = Amf3::decode(*body);
        const Service& service = ServiceHelper::getMeta(list[0].text() + "." + list[1].text());
        Request request{service.name, Record()};
        for (size_t i = 0; i < service.ins.size(); i++)
            request.fields.set(service.ins[i], list[2][static_cast<int>(i)]);
        // Remembered before anything decides about the answer, so received() also shows requests
        // that are held or met with silence.
        requests.push_back(request);
        if (requests.size() > MOST_REMEMBERED) requests.pop_front();
        // Such a request is gone for good, unlike a held one, which release() answers later.
        if (quiet) continue;
        if (holding.contains(service.name))
            held.push_back({&connection, request});
        else
            reply(connection, request);
    }
}

// How often a request does what it asks for: ten draws at once are ten.
static double timesOf(const Value& fields) {
    // The first of these names that the request has decides, and one without them counts once.
    for (const char* count : {"count", "selectCount", "buyNnum", "buyCount"})
        if (fields.has(count)) return fields[count].number();
    return 1;
}

void LocalServer::reply(Connection& connection, const Request& request) {
    isChanged |= request.service != "1.3";
    // An empty entry opens the queue for this answer; sendBytes() then appends to it. With a
    // slowness of 0.5 it is due 500 milliseconds from now.
    if (slowness && request.service != "1.3") connection.late.push_back({now() + slowness() * 1000, ""});
    // From here on send() gathers news for this connection instead of sending it, so that the
    // client reads the answer first.
    answering = &connection;
    Value answer;
    guarded("answer to " + request.service, [&] {
        try {
            answer = answerTo(connection, request);
        } catch (const Refusal& refusal) {
            answer = Record{{"message", refusal.code}};
        }
    });
    // Reached when working out the answer failed, or when there was none: the client still gets a
    // reply.
    if (answer.isNothing()) answer = Record{{"message", FAILED}};
    // Refused requests don't count. An answer without a "message" is a success here, just as
    // packed() fills in DONE.
    if (Role* role = roleOf(connection.account); role && answer["message"].integer(DONE) == DONE) {
        const Service& service = ServiceHelper::getMeta(request.service);
        // Service and event make one number: "3.4" is counted as 3004.
        role->count(REQUESTS, Value(service.service).integer() * 1000 + Value(service.event).integer(),
                    timesOf(request.fields));
    }
    answering = nullptr;
    const std::string bytes = packed(ServiceHelper::getMeta(request.service), answer);
    // Answer and news leave as one piece, and `behind` is emptied so that the next answer doesn't
    // repeat them.
    sendBytes(connection, bytes + std::exchange(behind, {}));
    if (request.service != "2.2") return;
    // Set only after the answer to 2.2 has been handed over.
    connection.plays = true;
    // Where nothing can be saved, he hasn't read that yet.
    warnedAt = 0;
}

void LocalServer::send(Connection& connection, const std::string& service, const Value& record) {
    const std::string bytes = packed(ServiceHelper::getMeta(service), record);
    if (&connection == answering)
        behind += bytes;
    else
        sendBytes(connection, bytes);
}

void LocalServer::sendBytes(Connection& connection, const std::string& bytes) {
    if (connection.isLost) return;
    // The stall may have begun after the answer was queued, so a new entry due at its end is
    // added.
    if (now() < stalledUntil) connection.late.push_back({stalledUntil, ""});
    // Once something waits, later bytes must join the last entry; sent directly they would
    // overtake it.
    if (connection.late.empty())
        connection.tcp.send(bytes);
    else
        connection.late.back().bytes += bytes;
}

void LocalServer::slowDown(std::function<double()> seconds) {
    std::lock_guard guard(lock);
    slowness = std::move(seconds);
}

void LocalServer::sendLate() {
    if (now() < stalledUntil) return;
    // Stops at the first entry that isn't due, even if one behind it is, because the bytes have to
    // keep their order.
    for (Connection& connection : connections)
        for (; !connection.late.empty() && connection.late.front().at <= now(); connection.late.pop_front())
            connection.tcp.send(connection.late.front().bytes);
}

Value LocalServer::answerTo(Connection& connection, const Request& request) {
    const std::string& service = request.service;
    // The order of these steps decides who answers: a replacement comes before everything, even
    // before the login check; then heartbeat and login; then a handler, the role's own record and
    // at last the rooms' files.
    if (Value answer = replaced[service]; !answer.isNothing()) return answer;
    if (service == "1.3") return Record{{"serverTime", now()}};
    if (service == "1.0" || service == "1.1" || service == "1.2") return login(connection, request.fields);
    if (connection.account.empty()) return Record{{"message", NOT_LOGGED_IN}};
    // Handlers that want a role find it by this account, so it must be set before they are called.
    asking = connection.account;
    if (auto handler = handlers.find(service); handler != handlers.end())
        return handler->second(request.fields);
    Role* role = roleOf(connection.account);
    if (role && role->record.has(service)) return role->record[service];
    const Value answer = answers[service];
    if (answer.isNothing()) reportMissing("localserver/answers has no answer to " + service);
    return answer;
}

// The account is played in another window now: this one hears of it, and then its line ends.
void LocalServer::takeOver(Connection& connection) {
    constexpr int PLAYED_ELSEWHERE = 8;
    // Without an account the old window's further requests are answered with NOT_LOGGED_IN, and it
    // is no longer found as a player of this account.
    connection.account.clear();
    connection.plays = false;
    // What was still waiting for the old window is dropped, so the notice doesn't queue up behind
    // it.
    connection.late.clear();
    send(connection, "1.100", Record{{"type", PLAYED_ELSEWHERE}});
    ::shutdown(connection.tcp.descriptor(), SHUT_WR);
}

Value LocalServer::login(Connection& connection, const Value& fields) {
    // The ticket comes as "sessionId" or as "key". The account is the one that the centre knows
    // for it; a name sent along has to agree with it.
    const Value ticket = fields.has("sessionId") ? fields["sessionId"] : fields["key"];
    const std::string account = centre.accountOf(ticket.view());
    if (account.empty() || (fields.has("accname") && !(fields["accname"] == account)))
        return Record{{"message", WRONG_TICKET}};
    if (LoginCentre::isMaintained(fields["serverKey"])) return Record{{"message", MAINTAINED}};
    // Earlier connections of the account are taken over before this one gets it, so that one
    // connection at most has it.
    for (Connection& other : connections)
        if (&other != &connection && other.account == account) takeOver(other);
    connection.account = player = account;
    Value answer = Record{{"vipLv", 0}, {"vipExp", 0}, {"payCount", 0}, {"payMoney", 0}};
    // The new ticket is stored and compared with the one before. Coming back with the same ticket
    // is not a new login, so what is owed isn't sent again; the first login of an account finds an
    // empty entry and counts as new.
    const bool isAnew = std::exchange(tickets[account], ticket.text()) != ticket.text();
    if (Role* role = roleOf(account)) {
        if (isAnew) role->sendOwed();
        answer.merge(role->own("1.1"));
    }
    // Merged last, so that these fields win over what the role's own answer to 1.1 holds.
    answer.merge(Record{{"sessionId", ticket},
                        {"account", account},
                        {"serverKey", fields["serverKey"]},
                        {"isAdult", 1},
                        {"roleList", roleList(account)}});
    return answer;
}

void LocalServer::on(const std::string& service, std::function<Value(const Value&)> handler) {
    std::lock_guard guard(lock);
    // One handler for each service: a later call replaces the earlier one.
    handlers[service] = std::move(handler);
}

void LocalServer::on(const std::string& service, Handler handler) {
    on(service, [this, handler = std::move(handler)](const Value& fields) -> Value {
        // The role is looked up at each request, not when the handler is added, as the same
        // handler serves every account.
        Role* role = roleOf(asking);
        return role ? handler(*role, fields) : Record{{"message", NO_ROLE}};
    });
}

void LocalServer::answer(const std::string& service, Value record) {
    std::lock_guard guard(lock);
    // A copy, so that what the caller does to his record afterwards doesn't change the answer.
    replaced.set(service, record.copy());
}

std::vector<LocalServer::Request> LocalServer::received(std::string_view service) const {
    std::lock_guard guard(lock);
    std::vector<Request> wanted;
    // With an empty name the heartbeat is left out, as it would drown the rest.
    for (const Request& request : requests)
        if (service.empty() ? request.service != "1.3" : request.service == service)
            wanted.push_back(request);
    return wanted;
}

void LocalServer::push(const std::string& service, const Value& record) {
    // The lock is recursive, so a handler may call this while serve() already holds it. The news
    // goes to every connection, logged in or not.
    std::lock_guard guard(lock);
    for (Connection& connection : connections) send(connection, service, record);
}

void LocalServer::hold(const std::string& service) {
    std::lock_guard guard(lock);
    holding.insert(service);
}

void LocalServer::release(const std::string& service) {
    std::lock_guard guard(lock);
    // Taken off first, so that requests arriving from now on are answered at once. Those already
    // held are answered in the sweep below and leave the list with it; other services' stay.
    holding.erase(service);
    std::erase_if(held, [&](const Held& one) {
        if (one.request.service != service) return false;
        reply(*one.connection, one.request);
        return true;
    });
}

void LocalServer::setQuiet(bool isQuiet) {
    std::lock_guard guard(lock);
    // Turning it off answers only what arrives afterwards; requests read in the meantime stay
    // unanswered.
    quiet = isQuiet;
}

void LocalServer::cut() {
    std::lock_guard guard(lock);
    for (Connection& connection : connections) {
        // The server's thread may be waiting on the line, which would keep it open a moment longer.
        ::shutdown(connection.tcp.descriptor(), SHUT_RDWR);
        // The connection stays in the list until the next serve() removes it together with its
        // held requests.
        connection.tcp.close();
    }
}

void LocalServer::stall(double seconds) {
    std::lock_guard guard(lock);
    // A stall of 2.5 seconds at 10000 lasts until 12500 on the server's clock. serve() stops
    // reading until then, and sendBytes() queues what would go out.
    stalledUntil = now() + seconds * 1000;
}

void LocalServer::loseLines() {
    std::lock_guard guard(lock);
    for (Connection& connection : connections) {
        // The socket stays open, so the client sees no end of the line. serve() throws away what
        // it sends, and sendBytes() drops what is meant for it.
        connection.isLost = true;
        connection.late.clear();
    }
}

void LocalServer::sendRaw(std::string_view bytes) {
    std::lock_guard guard(lock);
    // The bytes go out as they are, without a frame and past the queue, so they may arrive before
    // answers that are still waiting there.
    for (Connection& connection : connections) connection.tcp.send(bytes);
}
