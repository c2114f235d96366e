#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

// One TCP connection that never makes the game wait. Nothing happens inside its calls: poll() moves bytes in
// and out and says how the connection stands. Dropping or replacing it ends the connection in silence.
class TcpClient {
public:
    enum class State { Closed, Connecting, Connected, Failed };

    TcpClient() = default;
    // The server's end of a connection that was accepted.
    explicit TcpClient(int accepted);
    ~TcpClient() { close(); }
    TcpClient(TcpClient&& other) noexcept { *this = std::move(other); }
    TcpClient& operator=(TcpClient&& other) noexcept;

    // Starts to connect; the outcome shows in poll(). The name is looked up in the background.
    void connect(const std::string& host, int port);
    void close();
    // Sends as soon as the line takes it. Without a connection the bytes are dropped.
    void send(std::string_view bytes);

    // Called once a frame. Failed: no connection came about. Closed: it is over; what came before the end
    // still waits in `received`.
    State poll();
    State getState() const { return state; }
    // Waits until poll() has something to do, or so many seconds.
    void wait(double seconds) const;

    // The bytes that came and that nobody has taken yet.
    std::string received;
    // For waiting on several connections at once; -1 without one.
    int descriptor() const { return socket; }
    bool hasUnsent() const { return !unsent.empty(); }

private:
    struct Address {
        int family;
        std::string bytes;
    };
    struct Lookup;

    void tryNextAddress();
    void checkConnecting();
    void flush();
    void read();

    State state = State::Closed;
    int socket = -1;
    std::shared_ptr<Lookup> lookup;
    std::vector<Address> addresses;
    double deadline = 0;
    std::string unsent;
};
