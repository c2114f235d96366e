#pragma once

#include "game/link/model.h"
#include "game/start/config.h"

// The player's account: the road from the login centre to the chosen game server, and back there after a lost
// connection.
class ModelUser : public Model {
public:
    // Raised when the game server let the player in, with the account's roles: a list, maybe an empty one.
    static constexpr const char* LOGGED_IN = "LOGGED_IN";
    // Raised when it didn't, or said nothing. The player has been told why and may try again.
    static constexpr const char* LOGIN_FAILED = "LOGIN_FAILED";

    ModelUser();

    // --- The login centre

    // What became of a question: refused means that the account isn't welcome, not reached that another try
    // is worth it.
    enum class Outcome { Success, Refused, NotReached };
    using Listed = std::function<void(Outcome outcome, const Value& serverList)>;
    // Asks for the servers, and with them for the ticket to one. A new question takes the place of a pending
    // one. The account that is remembered on this device gets the list at hand at once.
    void getServerList(Listed callback, Value account = config().USER_ID, Value token = config().TOKEN);
    // The list received last; empty without a login.
    const Value& getServers() const { return _serverList; }

    // Registers with the login centre, which the player is told of when it refuses.
    void registAccount(const std::string& account, const std::string& password,
                       std::function<void(bool failed)> callback);

    // The channel has logged the player in.
    bool isLogined = false;
    // Leaves the game server and forgets list and ticket. A late answer of the login centre reaches nobody.
    void logout();

    // --- The game server

    // Connects to a server of the list and logs in. The callback hears once whether it could be reached; how
    // the login ends is raised.
    void loginGameServer(const Value& server, std::function<void(bool connected)> callback);
    // Logs in again on a connection that was lost and is back.
    void doReconnectRequest();

    // Sends an error report to the log service.
    void log(std::string_view text);

private:
    void forgetTicket();
    void renewTicket(const Value& server);
    void connect(const Value& server);
    void answerConnect(bool connected);
    void requestLogin();
    void refused();
    void unanswered();

    Value _serverList = List();
    // Whom list and ticket belong to.
    Value listedAccount, listedToken;
    // Number the questions, so that only the newest is answered.
    int lastListing = 0, lastRegistration = 0;
    std::function<void(bool)> onConnect;
    // The game server's answer to the login.
    Value userValues = Record();
};
