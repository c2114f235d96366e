#pragma once

#include "game/link/model.h"
#include "game/link/socket_controller.h"
#include "game/session/config.h"

// The road from the login centre to the chosen game server, and back there after a lost connection. What the
// server tells then is ModelUser's.
class ModelLogin : public Model {
public:
    // Raised when the player is back at the login: the game server couldn't be reached, didn't let him in, or
    // said nothing. He has been told why and may try again.
    static constexpr News LOGIN_FAILED{"LOGIN_FAILED"};
    // Raised with the account's roles whenever the game server has told them.
    static constexpr News ROLES_TOLD{"ROLES_TOLD"};

    ModelLogin();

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

    // --- The game server

    // Connects to a server of the list, logs in and enters the game, or raises LOGIN_FAILED.
    void loginGameServer(const Value& server);
    // Logs in on the connection that stands, and enters with the role: after connecting, and again when a
    // lost connection is back.
    void doReconnectRequest();
    // Creates a role and enters the game with it. ROLES_TOLD follows: without any, it wasn't allowed.
    void createRole(const std::string& name, int sex);
    // Enters the game with the first of the account's roles; without any, the player creates one.
    void setRoleList(const Value& roles);
    // Says why it isn't going on, and lets the player log in once more.
    void offerAnotherTry(const std::string& reason = SocketController::NO_ANSWER);

    // Sends an error report to the log service.
    void log(std::string_view text);

private:
    void findRoles();
    void forgetTicket();
    void renewTicket(const Value& server);
    void connect(const Value& server);
    void refused(const Value& code);
    void startAnew(const std::string& why);

    Value _serverList = List();
    // Whom list and ticket belong to.
    Value listedAccount, listedToken;
    // Where this session has logged in. What its rooms know belongs to that account there, and to its role:
    // whoever goes on as another one begins a session of his own.
    Value serverKey, role;
    // Number the questions, so that only the newest is answered.
    int lastListing = 0, lastRegistration = 0;
    // With whom the last registration without an answer was: account and password.
    std::string unheard;
};
