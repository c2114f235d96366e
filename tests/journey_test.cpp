/*
 * Lets a random player act for an hour of played time on a bad connection, then compares what the
 * client believes with what the server holds. Each turn acts and then passes time in small steps;
 * after every step the log is read for requests and answers, and the signs that cover the screen
 * are timed. The texts on view before a tap are kept with the request it causes, and each payment
 * the server notes is held against them. The first problem ends the journey, and the seed and the
 * last events are printed with it.
 */
#include "engine/base/json.h"
#include "engine/base/log.h"
#include "engine/scene/label.h"
#include "engine/scene/rich_text.h"
#include "engine/widgets/text.h"
#include "game/account/model_user.h"
#include "game/common/go_to_module.h"
#include "game/dungeons/model_copy.h"
#include "game/items/model_prop.h"
#include "game/link/socket_controller.h"
#include "game/mail/model_email.h"
#include "game/partners/model_role.h"
#include "game/session/def_modules.h"
#include "game/session/def_resource.h"
#include "game/stage/connect_state_view.h"
#include "game/stage/loading_enter_view.h"
#include "game/stage/views_manager.h"
#include "game/story/story_view.h"
#include "game/text/texts.h"
#include "tests/support/bad_line.h"
#include "tests/support/newcomer.h"

#include <dlfcn.h>
#include <gtest/gtest.h>

#include <algorithm>
#include <cstdlib>
#include <mutex>

// How long a sign may cover everything, in seconds: three tries, and the pauses between them.
static constexpr double LONGEST_SIGN = 80;
// Logins in a minute, with a player who tries again whenever he is asked.
static constexpr size_t MOST_LOGINS = 7;

// Rooms that take diamonds.
static const std::vector<int> WHERE_ONE_PAYS = {
    MODULE_CARD,  MODULE_ARENA, MODULE_XUNLIAN, MODULE_HIDDENFAMILY, MODULE_CHANG_MONEY, MODULE_CHANG_POWER,
    MODULE_DAILY, MODULE_SHOP,  MODULE_EXPLORE, MODULE_SHOP_ARENA,   MODULE_ACTIVITY,    MODULE_COPY};

// Somebody plays on a train, over midnight; at times the device sleeps, or the program is closed between two
// steps. One seed gives one journey.
class Journey {
public:
    // The clock, the account and the listener have to be in place before the player starts, since
    // logging in already talks to the server.
    Journey(unsigned seed, bool isNew) : isNew(isNew), random(seed), line(player.server, seed) {
        // What he asks for is read there, when he taps.
        config().DEBUG_NET = true;
        // Both kinds of player have an account, but only the veteran has a role from the outset.
        player.server.centre.addAccount(Player::ACCOUNT, Player::PASSWORD);
        if (!isNew) player.server.addVeteran(Player::ACCOUNT);
        // Used for listening only: each record goes on unchanged.
        player.server.sayOtherwise([this](const Service& service, const Value& record) {
            notePayment(service);
            return record;
        });
        player.passUntilHour(24);
        // Sets the server back by 1 to 20 minutes, so that midnight falls early in the journey.
        // With 5 drawn it begins at 23:55, and the day changes after 300 seconds.
        player.server.pass(-60 * number(1, 20));
        player.start();
    }

    // Until something has happened that must not.
    void play(double minutes) {
        while (clock < minutes * 60 && problem.empty()) {
            act();
            // One pause in ten lasts 1 to 12 seconds; the others, under a second, let him tap
            // while answers are still under way.
            pass(chance(10) ? number(1, 12) : 0.1 * number(1, 9));
            if (number(1, 500) == 1) sleep();
            // The closing is decided while the log is read, in the midst of passing time, and
            // carried out only here between two turns. The exchange clears the wish, so one
            // request closes the program once.
            if (std::exchange(isClosing, false)) startAnew();
        }
    }
    // The train has arrived: everything is answered, and the client knows what the server knows.
    void arrive() {
        line.clear();
        // From here on no new trouble comes, neither with time nor with a request.
        hasArrived = true;
        constexpr int TIME_TO_SETTLE = 60, LONGEST_FIGHT = 300;
        int fought = 0;
        // Counts down seconds of quiet. A battle sets it back to 60, but for no more than 300
        // rounds in all, so a fight that never ends can't keep the loop alive.
        for (int left = TIME_TO_SETTLE; left > 0 && problem.empty(); left--) {
            // Who reads or fights goes on; nothing new is begun.
            if (player.sees("btnConfirm") || isAtLogin()) act();
            // What a battle has brought is known when its result has been closed.
            if (viewsManager().getCurrentSceneName() == "FightScene" && fought++ < LONGEST_FIGHT) {
                player.tap(Vec2{540, 10});
                left = TIME_TO_SETTLE;
            }
            pass(1);
        }
        if (session().get<SocketController>().socket.isAwaited()) fail("something is still awaited");
        // Everything below needs a role on both sides, so it ends here without one.
        if (!player.server.hasRole(Player::ACCOUNT) || !model<ModelUser>().isRole())
            return fail("he never got in");
        Role& role = player.server.role();
        for (int resource : {RESOURCE_CHONG_ZHI_BI, RESOURCE_YOU_XI_BI, RESOURCE_TI_LI})
            if (model<ModelUser>().getRoleResource(resource) != role.amount(resource))
                fail("the server knows another amount of resource " + std::to_string(resource));
        for (const char* field : {"buyTimes", "createDays", "sevenDays", "storyIndex"})
            if (writeJson(model<ModelUser>().getRoleValue(field)) != writeJson(role[field]))
                fail(std::string("the server has another ") + field);
        // A thing may lie in several stacks, so the totals are compared: stacks of 3 and 5 must be
        // known as 8.
        for (const Value& stack : role.own("11.0")["objects"].items())
            if (const int item = splitText(stack, ':')[1].integer();
                model<ModelProp>().getPropNum(item) != role.itemCount(item))
                fail("the server knows another number of the thing " + std::to_string(item));
        for (const Value& told : role.own("2.4")["partners"].items()) {
            // Null if the client doesn't know the partner, which is a failure too and has to be
            // tested before the fields are read.
            const Partner* partner = model<ModelRole>().getCharacter(told["id"].number());
            if (!partner || !(told["level"] == partner->level) || !(told["exps"] == partner->exps))
                fail("the server knows another partner " + told["id"].text());
        }
        if (model<ModelEmail>().getInbox().size() != role.own("3.4")["inboxs"].size())
            fail("the server has other letters");
        // A chest behind the last fight is passed with it.
        const Dungeon& dungeon = model<ModelCopy>().get(DungeonKind::Normal);
        // With the last fight at 12 and the last point at 13, the server may stand at 12 or 13,
        // but not at 11 or 14.
        if (const int last = role["duplicateIndex"].integer();
            last < dungeon.lastFight() || last > dungeon.lastPoint)
            fail("the server is at another point of the dungeon");
    }

    std::string story() const {
        std::string lines = problem + "\n";
        for (const std::string& event : events) lines += event + "\n";
        return lines;
    }

    // Declared before the line, which is built on this player's server.
    Newcomer player;
    std::string problem;

private:
    // Both ends are included. The choices here come from one generator, so a draw added or left
    // out anywhere shifts all that follow and gives the seed another journey.
    int number(int least, int most) { return std::uniform_int_distribution(least, most)(random); }
    bool chance(int percent) { return number(1, 100) <= percent; }
    template <class T>
    const T& oneOf(const std::vector<T>& all) {
        // The list must not be empty, or the range would run from 0 to -1.
        return all[static_cast<size_t>(number(0, static_cast<int>(all.size()) - 1))];
    }
    void note(const std::string& event) {
        constexpr size_t REMEMBERED = 60;
        // Each event gets the played second; the oldest goes when there are more than 60.
        events.push_back(std::to_string(static_cast<int>(clock)) + " " + event);
        if (events.size() > REMEMBERED) events.erase(events.begin());
    }
    void fail(const std::string& what) {
        // Keeps the first problem, as later ones may merely follow from it.
        if (problem.empty()) problem = what;
    }

    void pass(double seconds) {
        constexpr double STEP = 0.1;
        for (double left = seconds; left > 0; left -= STEP) {
            player.pass(STEP);
            clock += STEP;
            // Short steps keep the times that are noted within about a tenth of a second, and a
            // long pause is watched all the way through.
            if (!hasArrived)
                if (const std::string trouble = line.pass(STEP); !trouble.empty()) note("== " + trouble);
            hear();
            watch();
        }
    }
    void sleep() {
        note("== the device sleeps");
        if (chance(50)) player.server.loseLines();
        // Up to five hours go by for the server alone. The journey's own clock stands still, so a
        // sign isn't taken for endless because of the sleep.
        player.server.pass(60 * number(1, 300));
        session().get<SocketController>().socket.wakeUp();
    }

    void startAnew() {
        note("== the program is closed and started anew");
        if (chance(20)) player.server.pass(60 * number(1, 300));
        // The new program starts with a full allowance of logins.
        logins.clear();
        player.start();
    }

    // --- What must not be

    void watch() {
        // Keeps the logins of the last 60 seconds; the eighth within them is a flood.
        std::erase_if(logins, [this](double at) { return clock - at > 60; });
        if (logins.size() > MOST_LOGINS) fail("a flood of logins");
        const bool isAsked = player.sees("btnConfirm");
        // Moves along with the clock while no sign is open or he is being asked, so the difference
        // is how long the sign has stood without a break.
        if (isAsked || !viewsManager().isOpen(ConnectStateView::moduleName)) signSince = clock;
        // Much has to be told there, and each answer brings it on.
        if (isAsked || !viewsManager().isOpen(LoadingEnterView::moduleName)) heardAt = clock;
        if (clock - signSince > LONGEST_SIGN) fail("an endless sign");
        if (clock - heardAt > LONGEST_SIGN) fail("an endless loading screen");
    }

    // What was asked for and answered since, and what he had read when he tapped.
    void hear() {
        // These lines are there because the constructor switched the network's log on.
        const std::string log = takeLog();
        for (size_t at = 0, end; (end = log.find('\n', at)) != std::string::npos; at = end + 1) {
            const std::string text = log.substr(at, end - at);
            if (!text.starts_with("socket ")) continue;
            note(text.substr(0, 110));
            if (text.starts_with("socket received:")) heardAt = clock;
            if (text.starts_with("socket send:1.1,")) logins.push_back(clock);
            // Only a request made with no repeats left counts as new. It grants him 8 repeated
            // taps and may bring trouble or the end of the program, while the requests from those
            // taps do neither until they are used up.
            if (text.starts_with("socket send:") && !impatience) {
                impatience = 8;
                // Trouble comes when it hurts.
                if (!hasArrived && chance(15)) note("== " + line.strike());
                isClosing = chance(3);
            }
            // Builds the key from what stands before the comma and after the first space behind
            // it: "socket send:11.3,7 {...}" becomes "11.3{...}". The payments spell theirs the
            // same way, and the two have to agree for a price to be found.
            constexpr size_t NAME = std::string_view("socket send:").size();
            if (text.starts_with("socket send:"))
                read[text.substr(NAME, text.find(',') - NAME) + text.substr(text.find(' ', NAME) + 1)] = seen;
        }
        std::lock_guard guard(lock);
        // Comes after the log, so a request from this same step already has its texts. One that
        // was never logged gets an empty list here and fails.
        for (const Payment& one : std::exchange(payments, {})) {
            const std::string amount = numberToString(one.diamonds);
            auto names = [&](const std::string& text) { return text.find(amount) != std::string::npos; };
            if (std::ranges::none_of(read[one.request], names))
                fail(one.request + " took " + amount + " diamonds, and he hadn't read it");
        }
    }

    // Called with each push and answer. Pushes tell what was taken; the answer behind them says for what.
    void notePayment(const Service& service) {
        if (!player.server.hasRole(Player::ACCOUNT)) return;
        const double now = player.server.role(Player::ACCOUNT).amount(RESOURCE_CHONG_ZHI_BI);
        // Holds the most he has had since the last payment. Suppose it is 500 and a push brings
        // 450: nobody asked for that push, so it returns below and 500 stays. The answer behind it
        // then notes 50 for its own request, and 450 is the new mark.
        diamonds = std::max(diamonds, now);
        const std::vector<LocalServer::Request> asked = player.server.received(service.name);
        if (asked.empty() || now == diamonds) return;
        Value fields;
        // Empty fields are left out, and without any field the value stays nothing, so that the
        // text equals the client's.
        for (const Value::Entry& field : asked.back().fields.fields())
            if (!field.value.isNothing()) {
                if (fields.isNothing()) fields = Record();
                fields.set(field.name(), field.value);
            }
        // Guards the list alone, as the mark is used only in this method.
        std::lock_guard guard(lock);
        payments.push_back({service.name + writeJson(fields), std::exchange(diamonds, now) - now});
    }

    static void collect(Node& node, std::vector<Node*>& touchable, std::vector<std::string>& texts) {
        // An invisible node hides all below it. Parents are listed before their children and
        // siblings in order, so what lies on top comes last.
        if (!node.isVisible()) return;
        if (!node.getTouchListeners().empty()) touchable.push_back(&node);
        if (auto* text = dynamic_cast<Text*>(&node)) texts.push_back(text->getText());
        if (auto* label = dynamic_cast<Label*>(&node)) texts.push_back(label->getText());
        if (auto* rich = dynamic_cast<RichText*>(&node)) texts.push_back(rich->getText());
        for (auto& child : node.getChildren()) collect(*child, touchable, texts);
    }

    // --- The player

    static bool isAtLogin() { return viewsManager().getCurrentSceneName() == "LoginScene"; }

    void tap(const char* name) {
        note(std::string("tap ") + name);
        player.tap(Newcomer::middleOf(player.look(name)));
    }

    void act() {
        // The node pointers hold only for the scene as it is now, so they are gathered afresh each
        // turn. The texts are taken before the tap, since they must be what he had read by then.
        touchable.clear();
        seen.clear();
        collect(*engine().stage.getScene(), touchable, seen);
        if (viewsManager().isOpen(ConnectStateView::moduleName)) return;
        if (isAtLogin()) return logIn();
        // In the other 15 of 100 cases he passes the question over and does one of the things
        // below.
        if (player.sees("btnConfirm") && chance(85)) return tap("btnConfirm");
        if (player.sees("btnEnter") && !viewsManager().isOpen(StoryView::moduleName)) return tap("btnEnter");
        if (player.isPointing() || (isNew && Newcomer::progress() != Newcomer::END_OF_TUTORIAL))
            return player.goOn();
        if (viewsManager().isOpen(StoryView::moduleName)) return player.tap(Vec2{540, 430});
        wander();
    }

    void logIn() {
        if (player.sees("inputAccount")) player.write("inputAccount", Player::ACCOUNT);
        if (player.sees("inputPwd")) player.write("inputPwd", Player::PASSWORD);
        // The first name that is seen wins, so a question is confirmed before the login button
        // beneath it is tried.
        for (const char* name : {"btnConfirm", "btnLogin", "btnClose", "btnEnterGame"})
            if (player.sees(name)) return tap(name);
    }

    // Goes into a room, taps on what lies on top for a while, and leaves it.
    void wander() {
        // One turn in ten he stays and taps about in the main scene instead.
        if (Newcomer::isIn("MainScene") && chance(90)) {
            std::vector<int> rooms;
            for (const Module& module : app().rooms.modules) rooms.push_back(module.number);
            const int room = chance(30) ? oneOf(rooms) : oneOf(WHERE_ONE_PAYS);
            note("go to " + std::to_string(room));
            stays = number(5, 50);
            return goToModule(room, [] {});
        }
        // Each turn takes one off, and it stays below zero until another room is chosen, so he
        // goes on trying to leave until he is back in the main scene.
        if (stays-- < 0) return leave();
        // What he has asked for and not seen yet he asks for again.
        if (impatience > 0 && chance(70)) {
            impatience--;
            // The same spot, whatever lies there by now.
            return player.tap(touched);
        }
        constexpr long ON_TOP = 25;
        // Takes the last 25, or all if there are fewer; of 40 nodes these are the ones from index
        // 15 on.
        std::vector<Node*> near(touchable.end() - std::min(ON_TOP, std::ssize(touchable)), touchable.end());
        if (chance(70)) std::erase_if(near, [](Node* node) { return !node->getName().starts_with("btn"); });
        if (near.empty()) return;
        const Node& node = *oneOf(near);
        note("touch " + node.getName() + " in " + Newcomer::top());
        // A fresh touch ends the repeats, so that its request counts as new when the log is read.
        impatience = 0;
        touched = Newcomer::middleOf(node);
        player.tap(touched);
    }
    void leave() {
        static const std::vector<const char*> WAYS = {
            "btnClose",  "btnBack", "Button_Back", "back",    "btn_back", "btnExit",  "btnBatchCancel",
            "btnCancel", "btnSkip", "btnOk",       "btnSure", "Button_3", "Button_5", "Panel_close"};
        const char* way = oneOf(WAYS);
        // The way is drawn without looking. If it isn't on view he taps near the bottom instead,
        // and draws again next turn.
        player.sees(way) ? tap(way) : player.tap(Vec2{540, 30});
    }

    struct Payment {
        // Its service and fields, as the client writes them.
        std::string request;
        double diamonds;
    };
    const bool isNew;
    std::mt19937 random;
    BadLine line;
    double clock = 0, signSince = 0, heardAt = 0, diamonds = 0;
    bool hasArrived = false, isClosing = false;
    int stays = 0, impatience = 0;
    Vec2 touched;
    // What can be touched and read right now.
    std::vector<Node*> touchable;
    std::vector<std::string> seen, events;
    // What he had read when he asked for that.
    std::map<std::string, std::vector<std::string>> read;
    // The server's thread adds to them.
    std::mutex lock;
    std::vector<Payment> payments;
    std::vector<double> logins;
};

// The default applies only if the variable isn't set; text that isn't a number gives 0.
static int setting(const char* name, int usual) {
    const char* given = std::getenv(name);
    return given ? std::atoi(given) : usual;
}

// ZQ_JOURNEYS is how many there are, ZQ_JOURNEY_SEED the first one.
static void travel(bool isNew, double minutes) {
    muteLog(true);
    // SDL would load it anew for each player, and every time it takes one of the 1,024 thread keys for good.
    dlopen("libEGL.so.1", RTLD_NOW | RTLD_NODELETE);
    // Without settings this is the seed 10 alone; with three journeys it is 10, 11 and 12.
    const int first = setting("ZQ_JOURNEY_SEED", 10), end = first + setting("ZQ_JOURNEYS", 1);
    for (int seed = first; seed < end; seed++) {
        Journey journey(static_cast<unsigned>(seed), isNew);
        journey.play(minutes);
        if (journey.problem.empty()) journey.arrive();
        // Ends the whole run at the first journey that fails, so later seeds aren't tried.
        ASSERT_EQ(journey.problem, "") << "ZQ_JOURNEY_SEED=" << seed << "\n" << journey.story();
        // What follows is asked of newcomers only: an hour must be enough to finish the tutorial
        // and to place two partners.
        if (!isNew) continue;
        EXPECT_EQ(Newcomer::progress(), Newcomer::END_OF_TUTORIAL) << "ZQ_JOURNEY_SEED=" << seed;
        EXPECT_EQ(model<ModelRole>().getPlacedCharacters().size(), 2u) << "ZQ_JOURNEY_SEED=" << seed;
    }
}

TEST(Journey, ANewcomerLosesNothing) {
    travel(true, 60);
}

TEST(Journey, AVeteranPaysWhatHeHasRead) {
    travel(false, 60);
}
