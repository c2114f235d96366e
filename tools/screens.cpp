#include "engine/base/error.h"
#include "engine/base/files.h"
#include "engine/base/log.h"
#include "engine/base/random.h"
#include "engine/widgets/button.h"
#include "game/session/rooms.h"
#include "tests/support/field_names.h"
#include "tests/support/player.h"
#include "tests/support/reading.h"
#include "tools/words.h"

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <fstream>
#include <iostream>
#include <map>
#include <optional>
#include <set>
#include <sys/wait.h>
#include <thread>
#include <unistd.h>

// What players read on each screen stands in tests/screens.txt, so that a window that loses something is
// noticed.
//
//     screens            looks at all of them again, and fails where something else stands there now
//     screens --write    writes the file anew, and tells the same
//
// Each paragraph of the file begins with the way to its screen, "== veteran > 8000 > 8-6 > btnSweep": who
// plays, which module he opens, and what he taps then: a widget's name, a text, or a place, "540,400". "touch
// x3" is three taps, and after "30s" half a minute has passed. For a new screen write its way, and nothing
// below it. New modules come by themselves, and so do the tabs of a window.
//
// Then all are looked at with tables whose rows stand in another order, where nothing may change, and with
// tables that hold no more than they must (tools/tables/other_tables.py). What players read differently with
// those stands in tests/screens_other_tables.txt, which is written by the same --write.
static const std::string LIST = SOURCE_FOLDER "tests/screens.txt", NOW = BUILD_FOLDER "screens.txt";
static const std::string OTHER_LIST = SOURCE_FOLDER "tests/screens_other_tables.txt",
                         OTHER_NOW = BUILD_FOLDER "screens_other_tables.txt";
static constexpr std::string_view WAY = "== ", TAB = "-- ", NEXT = " > ";

static constexpr double OPENS = 3, ANSWERS = 1.5;

static std::vector<std::string> stepsOf(std::string way) {
    std::vector<std::string> steps;
    for (size_t end; (end = way.find(NEXT)) != way.npos; way.erase(0, end + NEXT.size()))
        steps.push_back(way.substr(0, end));
    steps.push_back(way);
    return steps;
}

// The tabs that aren't chosen: what each says, and where it is tapped.
static void findTabs(const Node& node, std::vector<std::pair<std::string, Vec2>>& tabs) {
    if (!node.isVisible()) return;
    for (auto& child : node.getChildren()) {
        auto* button = dynamic_cast<Button*>(child.get());
        const Node* look = button ? button->find<Button>("chosen") : nullptr;
        const Vec2 middle = child->toScreen()({child->getSize().width / 2, child->getSize().height / 2});
        if (!look)
            findTabs(*child, tabs);
        else if (button->isVisible() && button->isTouchEnabled() && button->isPointVisible(middle))
            tabs.emplace_back(button->getTitle().getText(), middle);
    }
}

static void take(Player& player, const std::string& step) {
    const size_t times = step.rfind(" x");
    if (times != step.npos) {
        for (int i = std::atoi(&step[times + 2]); i > 0; i--) {
            take(player, step.substr(0, times));
            player.pass(ANSWERS);
        }
        return;
    }
    Vec2 place;
    double seconds = 0;
    char unit = 0;
    if (std::sscanf(step.c_str(), "%f,%f", &place.x, &place.y) == 2)
        player.tap(place);
    else if (std::sscanf(step.c_str(), "%lf%c", &seconds, &unit) == 2 && unit == 's')
        player.pass(seconds);
    else
        player.tap(step);
}

static std::string lookAt(const std::string& way) {
    repeatRandom(1);
    Player player;
    const std::vector<std::string> steps = stepsOf(way);
    steps[0] == Player::VETERAN ? player.enterTown(Player::VETERAN) : player.enterTown();
    const Node* before = nullptr;
    for (size_t i = 1; i < steps.size(); i++) {
        repeatRandom(1);
        before = &topView();
        const Module* module = i == 1 ? app().rooms.find(Value(steps[i]).integer()) : nullptr;
        module ? module->open() : take(player, steps[i]);
        player.pass(module ? OPENS : ANSWERS);
    }
    std::vector<std::string> lines = readScreen();
    std::vector<std::pair<std::string, Vec2>> tabs;
    // Where the last step has only changed something in the window, its tabs are known already.
    if (before != &topView()) findTabs(topView(), tabs);
    std::set<std::string> known(lines.begin(), lines.end());
    for (const auto& [words, place] : tabs) {
        player.tap(place);
        player.pass(ANSWERS);
        // Most of the window stays as it was.
        std::vector<std::string> page = readScreen();
        std::erase_if(page, [&](const std::string& line) { return !known.insert(line).second; });
        if (!page.empty()) lines.push_back(std::string(TAB) + words);
        lines.insert(lines.end(), page.begin(), page.end());
    }
    std::string text;
    for (const std::string& line : lines) text += line + "\n";
    return text;
}

// What stands on a screen, and what went wrong on the way there.
struct Look {
    std::string text;
    std::vector<std::string> faults;
};

// Texts go through a pipe with a zero behind each.
static void send(FILE* out, const std::string& text) {
    std::fwrite(text.c_str(), 1, text.size() + 1, out);
}

// A process that looks, and what it tells.
struct Worker {
    pid_t process;
    FILE* in;
    // Why it tells no more.
    std::string end;
};

static std::string receive(Worker& worker) {
    std::string text;
    for (int c; (c = std::getc(worker.in)) > 0;) text += static_cast<char>(c);
    if (!std::feof(worker.in)) return text;
    int status = 0;
    if (worker.process > 0 && waitpid(worker.process, &status, 0) > 0 && WIFSIGNALED(status))
        worker.end += std::string(": ") + strsignal(WTERMSIG(status));
    throw Error(worker.end);
}

// Several processes look at once, each at every so many-th screen.
static std::vector<Look> lookAtAll(const std::vector<std::string>& ways) {
    // ./test says how many the machine has memory for.
    const char* allowed = std::getenv("CTEST_PARALLEL_LEVEL");
    const int wanted = allowed ? std::atoi(allowed) : static_cast<int>(std::thread::hardware_concurrency());
    const size_t count = std::clamp<size_t>(std::max(wanted, 1), 1, ways.size());
    std::vector<Worker> workers;
    for (size_t first = 0; first < count; first++) {
        int ends[2];
        if (pipe(ends) != 0) throw Error("no pipe could be made");
        const pid_t process = fork();
        const std::string end = process < 0 ? std::string("the program can't be started: ") + strerror(errno)
                                            : "the program has crashed";
        if (process == 0) {
            FILE* out = fdopen(ends[1], "w");
            // What goes wrong is told at the end, once for all screens.
            muteLog(true);
            for (size_t i = first; i < ways.size(); i += count) {
                std::string text;
                guarded("on the way", [&] { text = lookAt(ways[i]); });
                send(out, text);
                for (const std::string& fault : takeFaults()) send(out, fault);
                send(out, "");
                std::fflush(out);
            }
            _exit(0);
        }
        close(ends[1]);
        workers.push_back({process, fdopen(ends[0], "r"), end});
    }
    std::vector<Look> looks(ways.size());
    for (size_t i = 0; i < ways.size(); i++) {
        auto& [text, faults] = looks[i];
        try {
            text = receive(workers[i % count]);
            for (std::string fault; !(fault = receive(workers[i % count])).empty();) faults.push_back(fault);
        } catch (const Error& error) {
            faults.push_back(error.what());
        }
    }
    return looks;
}

// The ways that the file names, and those to modules that have come since.
static std::vector<std::string> readWays() {
    std::vector<std::string> ways;
    std::ifstream in(LIST);
    for (std::string line; std::getline(in, line);)
        if (line.starts_with(WAY)) ways.push_back(line.substr(WAY.size()));
    for (const Module& module : installRooms().modules) {
        const std::string way = Player::VETERAN + std::string(NEXT) + std::to_string(module.number);
        if (module.number && std::ranges::find(ways, way) == ways.end()) ways.push_back(way);
    }
    return ways;
}

// Each fault once, however many screens it meets.
static bool tellFaults(const std::vector<std::string>& ways, const std::vector<Look>& looks) {
    std::map<std::string, std::vector<std::string>> met;
    for (size_t i = 0; i < ways.size(); i++)
        for (const std::string& fault : looks[i].faults) met[fault].push_back(ways[i]);
    for (const auto& [fault, where] : met) {
        std::cout << WAY << where[0];
        if (where.size() > 1) std::cout << "  and " << where.size() - 1 << " more";
        std::cout << "\n" << fault << "\n";
    }
    return !met.empty();
}

// What players read on all screens with these tables ("" for the game's own), as one text. Nothing when
// something went wrong on the way.
static std::optional<std::string> readAll(const std::vector<std::string>& ways, const char* tables) {
    *tables ? setenv("ZQ_OTHER_TABLES", tables, 1) : unsetenv("ZQ_OTHER_TABLES");
    const std::vector<Look> looks = lookAtAll(ways);
    if (tellFaults(ways, looks)) {
        if (*tables) std::cout << "That was with other tables, ZQ_OTHER_TABLES=" << tables << ".\n";
        std::cout << "Something went wrong on the way. Mend that first: the list is compared after it.\n";
        return std::nullopt;
    }
    std::string whole;
    for (size_t i = 0; i < ways.size(); i++) {
        // Several modules may lead to one screen.
        const size_t first = std::ranges::find(looks, looks[i].text, &Look::text) - looks.begin();
        whole.append(i ? "\n" : "").append(WAY).append(ways[i]).append("\n");
        whole.append(first < i ? "as " + ways[first] + "\n" : looks[i].text);
    }
    return whole;
}

// The lines in which two such files differ, each below the way to its screen.
static std::string changes(const std::string& from, const std::string& to) {
    FILE* out = popen(("diff -N -U99999 \"" + from + "\" \"" + to + R"(" | awk '
        /^.== / { way = gap substr($0, 2) "\n"; next }
        NR > 3 && /^[-+]./ { print way $0; way = ""; gap = "\n" }')")
                          .c_str(),
                      "r");
    if (!out) throw Error("diff can't be run");
    std::string text;
    for (int c; (c = std::getc(out)) != EOF;) text += static_cast<char>(c);
    pclose(out);
    return text;
}

int main(int count, char** given) {
    constexpr const char* USAGE = "screens [--write]";
    const bool writes = !readWords(count, given, USAGE, 0, 1, "--write").empty();
    watchFieldNames();
    const std::vector<std::string> ways = readWays();
    const auto own = readAll(ways, ""), turned = readAll(ways, "order"), other = readAll(ways, "1");
    if (!own || !turned || !other) return 1;

    auto differs = [&](const std::string& text) {
        if (!writeFile(NOW, *own) || !writeFile(OTHER_NOW, text)) throw Error("the lists can't be written");
        return changes(NOW, OTHER_NOW);
    };
    if (const std::string moved = differs(*turned); !moved.empty()) {
        std::cout << moved << "\nThis depends on the order of rows in a table, which has none. Sort them.\n";
        return 1;
    }
    const std::string others = differs(*other);
    if (Files().read(LIST) == own && Files().read(OTHER_LIST) == others) return 0;

    if (!writeFile(OTHER_NOW, others)) return 1;
    std::cout << changes(LIST, NOW);
    if (const std::string further = changes(OTHER_LIST, OTHER_NOW); !further.empty())
        std::cout << "\nWith other tables (ZQ_OTHER_TABLES=1):\n\n" << further;
    if (writes) return writeFile(LIST, *own) && writeFile(OTHER_LIST, others) ? 0 : 1;
    std::cout << "\nPlayers read something else now. If that is meant, write the list anew:  build/screens "
                 "--write\n";
    return 1;
}
