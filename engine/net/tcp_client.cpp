/*
 * Keeps one non-blocking TCP connection that poll() carries forward. connect() turns the host into
 * a list of addresses, digits at once and names on a thread of their own; checkConnecting() takes
 * the list over and tryNextAddress() works through it until one answers or none is left. Once
 * connected, flush() and read() move bytes between the socket and the strings `unsent` and
 * `received`.
 */
#include "engine/net/tcp_client.h"

#include <algorithm>
#include <atomic>
#include <cerrno>
#include <chrono>
#include <cmath>
#include <fcntl.h>
#include <netdb.h>
#include <netinet/in.h>
#include <netinet/tcp.h>
#include <poll.h>
#include <sys/socket.h>
#include <thread>
#include <unistd.h>
#include <utility>

// How long one address may take to answer, in seconds.
static constexpr double CONNECT_TIME = 5;
// How much is read in one frame, so that a flood of bytes can't hold the game up.
static constexpr size_t MOST_A_FRAME = 4 << 20;

// Written by the thread that looks the name up, read by the game once it is done.
struct TcpClient::Lookup {
    std::atomic<bool> done = false;
    std::vector<Address> addresses;

    void run(const std::string& host, int port, int flags) {
        addrinfo wanted{}, *found = nullptr;
        wanted.ai_socktype = SOCK_STREAM;
        wanted.ai_flags = flags | AI_NUMERICSERV;
        if (getaddrinfo(host.c_str(), std::to_string(port).c_str(), &wanted, &found) == 0) {
            for (addrinfo* one = found; one; one = one->ai_next)
                addresses.push_back(
                    {one->ai_family, std::string(reinterpret_cast<char*>(one->ai_addr), one->ai_addrlen)});
            freeaddrinfo(found);
        }
        // Set last, also after a failed lookup: whoever sees true finds the list complete, and an
        // empty list ends in Failed.
        done = true;
    }
};

static double now() {
    return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count();
}

static void prepare(int socket) {
    fcntl(socket, F_SETFL, fcntl(socket, F_GETFL) | O_NONBLOCK);
    fcntl(socket, F_SETFD, FD_CLOEXEC);
    int yes = 1;
    setsockopt(socket, IPPROTO_TCP, TCP_NODELAY, &yes, sizeof yes);
#ifdef SO_NOSIGPIPE
    setsockopt(socket, SOL_SOCKET, SO_NOSIGPIPE, &yes, sizeof yes);
#endif
}

TcpClient::TcpClient(int accepted) : state(State::Connected), socket(accepted) {
    prepare(socket);
}

// Swaps everything, so the old connection of the target lives on in `other` until that is closed
// or destroyed.
TcpClient& TcpClient::operator=(TcpClient&& other) noexcept {
    std::swap(received, other.received);
    std::swap(state, other.state);
    std::swap(socket, other.socket);
    std::swap(lookup, other.lookup);
    std::swap(addresses, other.addresses);
    std::swap(deadline, other.deadline);
    std::swap(unsent, other.unsent);
    return *this;
}

void TcpClient::connect(const std::string& host, int port) {
    close();
    received.clear();
    state = State::Connecting;
    lookup = std::make_shared<Lookup>();
    // An address in digits needs no name server and is there at once.
    lookup->run(host, port, AI_NUMERICHOST);
    if (!lookup->addresses.empty()) return;
    // The first run set this; left true, poll() would take the empty list for a failed lookup.
    lookup->done = false;
    // The thread holds its own share of the Lookup, so close() or a new connect() needn't wait for
    // it; a late result is then read by nobody.
    std::thread([lookup = lookup, host, port] { lookup->run(host, port, 0); }).detach();
}

void TcpClient::close() {
    if (socket >= 0) ::close(socket);
    socket = -1;
    state = State::Closed;
    lookup.reset();
    addresses.clear();
    unsent.clear();
}

void TcpClient::send(std::string_view bytes) {
    if (state != State::Connected) return;
    unsent += bytes;
    flush();
}

TcpClient::State TcpClient::poll() {
    if (state == State::Connecting) {
        checkConnecting();
    } else if (state == State::Connected) {
        // Before read(), which may close the connection and empty `unsent`.
        flush();
        read();
    }
    return state;
}

void TcpClient::wait(double seconds) const {
    // The end of a connection attempt shows as writability, so it is waited for like unsent bytes.
    // Asking for POLLOUT with nothing to send would mostly return at once.
    const bool sends = state == State::Connecting || hasUnsent();
    // Without a connection only the time passes.
    pollfd line{socket, static_cast<short>(sends ? POLLIN | POLLOUT : POLLIN), 0};
    ::poll(&line, 1, static_cast<int>(std::ceil(seconds * 1000)));
}

void TcpClient::checkConnecting() {
    if (lookup) {
        if (!lookup->done) return;
        addresses = std::move(lookup->addresses);
        lookup.reset();
        return tryNextAddress();
    }
    pollfd wait{socket, POLLOUT, 0};
    // Writable means the attempt is over, not that it worked; SO_ERROR tells which.
    if (::poll(&wait, 1, 0) > 0) {
        int error = 0;
        socklen_t size = sizeof error;
        getsockopt(socket, SOL_SOCKET, SO_ERROR, &error, &size);
        if (error == 0)
            state = State::Connected;
        else
            tryNextAddress();
    } else if (now() > deadline) {
        tryNextAddress();
    }
}

// Leaves the state at Connecting even if connect() succeeds at once; the next poll() finds the
// socket writable and makes it Connected.
void TcpClient::tryNextAddress() {
    while (true) {
        if (socket >= 0) ::close(std::exchange(socket, -1));
        if (addresses.empty()) {
            state = State::Failed;
            return;
        }
        Address address = std::move(addresses.front());
        addresses.erase(addresses.begin());
        socket = ::socket(address.family, SOCK_STREAM, 0);
        if (socket < 0) continue;
        prepare(socket);
        // Each address has its own time: two that stay silent cost about 10 seconds before the
        // third is tried.
        deadline = now() + CONNECT_TIME;
        if (::connect(socket, reinterpret_cast<const sockaddr*>(address.bytes.data()),
                      static_cast<socklen_t>(address.bytes.size())) == 0 ||
            errno == EINPROGRESS)
            return;
    }
}

void TcpClient::flush() {
#ifdef MSG_NOSIGNAL
    constexpr int flags = MSG_NOSIGNAL;
#else
    constexpr int flags = 0;
#endif
    size_t done = 0;
    while (done < unsent.size()) {
        ssize_t sent = ::send(socket, unsent.data() + done, unsent.size() - done, flags);
        // A broken line shows when reading; until then what came before the break can still be read.
        if (sent <= 0) break;
        done += static_cast<size_t>(sent);
    }
    // Of 10 bytes with 6 taken, the last 4 stay for the next poll().
    unsent.erase(0, done);
}

void TcpClient::read() {
    char bytes[64 * 1024];
    for (size_t total = 0; total < MOST_A_FRAME;) {
        ssize_t got = ::recv(socket, bytes, sizeof bytes, 0);
        if (got > 0) {
            received.append(bytes, static_cast<size_t>(got));
            total += static_cast<size_t>(got);
        } else if (got < 0 && errno == EINTR) {
            continue;
        } else {
            // Nothing more has come for now, and the connection stands; 0 bytes, the other side's
            // end, or another error closes it.
            if (got < 0 && (errno == EAGAIN || errno == EWOULDBLOCK)) return;
            return close();
        }
    }
}
