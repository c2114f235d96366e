/*
 * A second client without a screen, speaking to the local server over a real socket. The
 * constructor makes account and role, connects, then logs in with 1.1 before entering with 2.2.
 * Whatever arrives is filed under its service name, so a later answer replaces an earlier one.
 */
#include "tests/support/other_player.h"

#include "engine/base/error.h"
#include "engine/net/amf3.h"
#include "engine/net/deflate.h"
#include "game/link/service_helper.h"

#include <thread>

static constexpr size_t LARGEST = 1 << 24;

OtherPlayer::OtherPlayer(LocalServer& server, const std::string& name, const Value& given)
    : server(server), name(name) {
    Value role = Record{{"name", name}, {"guideString", "99:1"}, {"needGuide", 0}};
    role.merge(given);
    server.centre.addAccount(name, "1");
    // A role that is already there stays as it is, and the given fields go unused.
    if (!server.hasRole(name)) server.addRole(name, role);
    line.connect("127.0.0.1", server.getGamePort());
    while (line.poll() == TcpClient::State::Connecting) std::this_thread::yield();
    ask("1.1", Record{{"sessionId", server.centre.ticketFor(name)["uniqueKey"]},
                      {"accname", name},
                      {"serverKey", 1},
                      {"fcm", 0}});
    ask("2.2", Record{{"roleId", id()}});
}

void OtherPlayer::listen() {
    server.settle();
    line.poll();
    // The received bytes are taken out, so the next call doesn't add them twice.
    frames.add(std::exchange(line.received, {}));
    while (auto body = frames.next()) {
        const auto answer = ServiceHelper::parseOut(Amf3::decode(inflated(*body, LARGEST)));
        answers.set(answer.service.name, answer.data);
    }
}

Value OtherPlayer::ask(const std::string& service, const Value& fields) {
    constexpr int LONGEST_WAIT = 5000;
    // What has already arrived is filed first and then cleared, lest an older answer end the wait
    // below.
    listen();
    answers.set(service, {});
    line.send(frame(Amf3::encode(ServiceHelper::makeIn(ServiceHelper::getMeta(service), fields))));
    for (int waited = 0; !answers.has(service); waited++) {
        if (waited > LONGEST_WAIT) throw Error(name + " got no answer to " + service);
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
        listen();
    }
    return answers[service];
}

Value OtherPlayer::heard(const std::string& service) {
    listen();
    return answers[service];
}
