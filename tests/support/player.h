#pragma once

#include "engine/engine.h"
#include "engine/widgets/widget.h"
#include "game/session/config.h"
#include "game/start/app.h"
#include "localserver/local_server.h"

#include <functional>
#include <memory>
#include <string>

class Input;

// Makes a folder for what nobody needs later. Where TMPDIR names none, it lies in /tmp.
std::string newFolder();

// Somebody who plays: a client that draws into memory, with the local server beside it. The player taps
// widgets by name, reads what they show, and lets time pass; a wait of ten seconds costs nothing. What is
// asked of the server is answered before the clock moves on, as it would be on a good connection.
//
// Every player begins on the same Monday morning in China, at ten. Who is about another hour or day lets the
// time go on until then.
//
//     Player player;
//     player.start();
//     player.write("inputAccount", "小满");
//     player.tap("btnLogin");
//     EXPECT_TRUE(player.sees("btnEnterGame"));
class Player {
    // Stands first: the server asks for the time as soon as it is there.
    struct Morning {
        Morning();
    } morning;

public:
    // Where the client runs ("android" reaches what only a phone does), and how large its screen is.
    explicit Player(std::string platform = "linux", Size screen = {1080, 720});
    ~Player();

    LocalServer server;

    // Starts the game as a fresh start of the program does.
    void start();
    // Only the app, with those rooms and none of the start's steps.
    void startWith(Rooms rooms);

    // From a fresh start through login and loading to the standing town, with a role that has played before.
    // Its fields are those of the answer to 2.2; what the record leaves out is as for a new player, but the
    // tutorial waits for {"needGuide", 1}.
    void enterTown(const Value& role = Record{{"guideString", "99:1"}, {"needGuide", 0}});
    // In place of such a record: a role that has played for long, with every module open and something of
    // everything.
    static constexpr const char* VETERAN = "veteran";
    // The same road up to the chosen server, where btnEnterGame waits.
    void chooseServer(const Value& role = Record{{"guideString", "99:1"}, {"needGuide", 0}});
    // From a fresh start into the server: with the role that it has for the player, or to where he creates
    // one.
    void enterServer();
    // Closes the program and starts it anew, up to the town, with the role that the server has for him.
    void comeBack();
    // The account that enters the town.
    static constexpr const char *ACCOUNT = "小满", *PASSWORD = "1";

    // Lets that many seconds pass.
    void pass(double seconds);
    // Lets the day go on until that hour, today's or tomorrow's: some things have theirs.
    void passUntilHour(int hour);
    // Lets time pass until something has come about; fails when that takes more than two minutes of the
    // game's time.
    void passUntil(const std::string& what, const std::function<bool()>& happened);

    // The topmost widget of that name that is in sight, or the text that reads so: tap("主题: 初入江湖")
    // finds its cell in a list. Fails when there is none. `sees` asks whether there is a widget of that name.
    Node& look(const std::string& name) const;
    bool sees(const std::string& name) const { return find(name) != nullptr; }
    // Whether that text stands anywhere in sight.
    bool reads(const std::string& text) const;
    // The text that a widget shows.
    std::string read(const std::string& name) const;

    // Touches the middle of a widget, as a finger would: whatever lies above it gets the touch. Fails when a
    // list has scrolled it away. The same one may be tapped twice at once; before another that has come to
    // lie on that spot the player looks, as everybody does who doesn't tap twice by mistake.
    void tap(const std::string& name);
    void tap(Vec2 point);
    void drag(Vec2 from, Vec2 to, double seconds = 0.2);
    // Taps an input and types into it, in place of what it held. `confirm` ends it with Return.
    void write(const std::string& name, const std::string& text);
    void confirm(const std::string& name, const std::string& text);

    // Saves a picture of the screen.
    void save(const std::string& path);

private:
    void login();
    void reachTown();
    Input& type(const std::string& name, const std::string& text);
    Node* find(const std::string& name) const;
    void frame();

    std::string folder;
    // What was tapped last, and where.
    std::string tapped;
    Vec2 tappedAt;
    std::unique_ptr<Engine> engine;
    std::unique_ptr<App> app;
};
