#include "tests/support/player.h"

#include "engine/base/clock.h"
#include "engine/base/error.h"
#include "engine/draw/picture_loader.h"
#include "engine/draw/texture.h"
#include "engine/host/credentials.h"
#include "engine/host/recording_host.h"
#include "engine/net/http.h"
#include "engine/scene/label.h"
#include "engine/scene/rich_text.h"
#include "engine/widgets/input.h"
#include "engine/widgets/text.h"
#include "game/link/socket_controller.h"
#include "game/stage/texture_loader.h"
#include "game/start/start_up.h"
#include "game/start/versions.h"
#include "game/text/time_util.h"
#include "tests/support/other_wording.h"

#include <chrono>
#include <cstdlib>
#include <ctime>
#include <filesystem>
#include <thread>

static constexpr double FRAME = 1.0 / 30;
// Longer than any battle.
static constexpr double LONGEST_WAIT = 120;
// How long somebody looks at what has come to lie where he has tapped, and how large that spot is.
static constexpr double LOOKS = 0.4;
static constexpr float SPOT = 40;
// How often a frame looks for an answer from outside, each time after a blink: two seconds, or more on a busy
// machine.
static constexpr int MOST_LOOKS = 10'000;

std::string newFolder() {
    std::error_code failed;
    const std::filesystem::path all = std::filesystem::temp_directory_path(failed);
    std::string name = (failed ? "/tmp" : all) / "zq-XXXXXX";
    if (!mkdtemp(name.data())) throw Error("no folder could be made like " + name);
    return name;
}

// The player moves the time. The machine's has a day and a zone of its own, and runs ahead of him when the
// machine is busy.
Player::Morning::Morning() {
    constexpr double MONDAY_AT_TEN = 1'900'029'600;
    setenv("TZ", "CST-8", 1);
    tzset();
    stopClocks(MONDAY_AT_TEN);
}

Player::Player(std::string platform, Size screen) {
    setenv("SDL_AUDIODRIVER", "dummy", 1);
    keepPictures(256 << 20);
    writeInHaste();
    folder = newFolder() + "/";
    if (std::getenv("ZQ_OTHER_SERVER")) server.sayOtherwise(sayOtherwise);
    server.hasThread = false;
    server.start();

    config() = {};
    config().HTTP_LOGIN_SERIVCE = config().HTTP_LOG_SERIVCE = server.centre.getAddress() + "zq_center/";
    config().HTTP_REGIST_SERIVCE = config().HTTP_LOGIN_SERIVCE + "reg.do";
    config().HTTP_NOTICE_URL = server.centre.getAddress() + "plus/list.php?tid=6";

    std::vector<std::string> resources{SOURCE_FOLDER, BUILD_FOLDER "art/"};
    // Tables as others may write them, "order" or "1", see tools/tables/other_tables.py. The server keeps its
    // own.
    if (const char* tables = std::getenv("ZQ_OTHER_TABLES"))
        resources.insert(resources.begin(), BUILD_FOLDER "other_tables/" + std::string(tables) + "/");
    engine = std::make_unique<Engine>(StartOptions{.resources = std::move(resources),
                                                   .writable = folder,
                                                   .platform = std::move(platform),
                                                   .window = screen,
                                                   .visible = false});
    engine->http->patience = 12;
    engine->credentials = std::make_unique<MemoryCredentials>();
    engine->host = std::make_unique<RecordingHost>();
}

Player::~Player() {
    app.reset();
    engine.reset();
    std::error_code ignored;
    std::filesystem::remove_all(folder, ignored);
}

void Player::start() {
    startWith(installRooms());
    startUp();
    pass(FRAME);
}

void Player::startWith(Rooms rooms) {
    app.reset();
    app = std::make_unique<App>(std::move(rooms));
}

void Player::login() {
    server.centre.addAccount(ACCOUNT, PASSWORD);
    start();
    write("inputAccount", ACCOUNT);
    write("inputPwd", PASSWORD);
    tap("btnLogin");
    tap("btnClose");
}

void Player::enterServer() {
    login();
    tap("btnEnterGame");
}

void Player::chooseServer(const Value& role) {
    if (role == VETERAN)
        server.addVeteran(ACCOUNT);
    else
        server.addRole(ACCOUNT, role);
    // A hand that points would keep everything else out of reach.
    if (!role["needGuide"].isYes()) server.role(ACCOUNT).set("needGuide", 0);
    login();
}

void Player::enterTown(const Value& role) {
    chooseServer(role);
    reachTown();
}

void Player::comeBack() {
    // The device remembers who he is.
    start();
    passUntil("he is logged in", [this] { return sees("btnClose"); });
    tap("btnClose");
    reachTown();
}

void Player::reachTown() {
    tap("btnEnterGame");
    passUntil("the town stands", [this] { return sees("layerRoleInfo"); });
    pass(0.5);
}

// --- Time

void Player::frame() {
    int looks = 0;
    auto waits = [&] {
        auto* update = dynamic_cast<Versions*>(engine->stage.getScene());
        auto* link = app ? app->getSession().peek<SocketController>() : nullptr;
        auto* pictures = app ? app->getSession().peek<TextureLoader>() : nullptr;
        return (pictures && pictures->isLoading()) || (update && update->isUnpacking()) ||
               (looks++ < MOST_LOOKS && ((engine->http->busy() && !server.centre.isHolding()) ||
                                         (link && link->socket.isConnecting())));
    };
    // Real time passes only for what is on its way through a socket, for an update that is unpacked, and for
    // pictures that a loading screen waits for.
    while (waits()) {
        std::this_thread::sleep_for(std::chrono::microseconds(200));
        engine->advance(0);
    }
    server.pass(FRAME);
    server.settle();
    engine->advance(FRAME);
    // Nobody draws, which would do it.
    Texture::freeDropped();
}

void Player::passUntilHour(int hour) {
    const double now = server.now() / 1000, today = TimeUtil::getSecTime(hour, now) / 1000;
    server.pass(today - now + (today > now ? 0 : 24 * 3600));
}

void Player::pass(double seconds) {
    for (double passed = 0; passed < seconds - 1e-6; passed += FRAME) frame();
}

void Player::passUntil(const std::string& what, const std::function<bool()>& happened) {
    for (double passed = 0; !happened(); passed += FRAME) {
        if (passed > LONGEST_WAIT) throw Error("waited in vain until " + what);
        frame();
    }
}

// --- Eyes

// Calls back for every node in sight, the topmost first, until one call says that it was the right one.
static Node* search(Node& node, const std::function<bool(Node&)>& isWanted) {
    if (!node.isVisible() || node.getOpacity() < 1) return nullptr;
    auto children = node.getChildren();
    size_t i = children.size();
    for (; i > 0 && children[i - 1]->getOrder() >= 0; i--)
        if (Node* found = search(*children[i - 1], isWanted)) return found;
    if (isWanted(node)) return &node;
    for (; i > 0; i--)
        if (Node* found = search(*children[i - 1], isWanted)) return found;
    return nullptr;
}

static std::string textOf(const Node& node) {
    if (auto* text = dynamic_cast<const Text*>(&node)) return text->getText();
    if (auto* label = dynamic_cast<const Label*>(&node)) return label->getText();
    if (auto* input = dynamic_cast<const Input*>(&node)) return input->getText();
    if (auto* rich = dynamic_cast<const RichText*>(&node)) return rich->getText();
    return {};
}

Node* Player::find(const std::string& name) const {
    Scene* scene = engine->stage.getScene();
    return scene ? search(*scene, [&](Node& node) { return node.getName() == name; }) : nullptr;
}

// The topmost node in sight that shows this text.
static Node* findText(Scene* scene, const std::string& text) {
    return scene ? search(*scene, [&](Node& node) { return textOf(node).find(text) != std::string::npos; })
                 : nullptr;
}

Node& Player::look(const std::string& name) const {
    if (Node* found = find(name)) return *found;
    if (Node* written = findText(engine->stage.getScene(), name)) return *written;
    throw Error("the player doesn't see " + name);
}

bool Player::reads(const std::string& text) const {
    return findText(engine->stage.getScene(), text);
}

std::string Player::read(const std::string& name) const {
    Node* written = search(look(name), [](Node& node) { return !textOf(node).empty(); });
    return written ? textOf(*written) : "";
}

// --- Hands

void Player::tap(const std::string& name) {
    auto middleOf = [&](Node& node) {
        const Size size = node.getSize();
        const Vec2 middle = node.toScreen()({size.width / 2, size.height / 2});
        if (!node.isPointVisible(middle)) throw Error(name + " is scrolled out of the player's sight");
        return middle;
    };
    Vec2 middle = middleOf(look(name));
    if (std::exchange(tapped, name) != name && (middle - tappedAt).length() < SPOT) {
        pass(LOOKS);
        // It may have moved, or gone.
        if (sees(name)) middle = middleOf(look(name));
    }
    tap(middle);
}

void Player::tap(Vec2 point) {
    tappedAt = point;
    engine->stage.touchBegan(point);
    frame();
    engine->stage.touchEnded(point);
    frame();
}

void Player::drag(Vec2 from, Vec2 to, double seconds) {
    engine->stage.touchBegan(from);
    for (double passed = FRAME; passed < seconds; passed += FRAME) {
        engine->stage.touchMoved(from + (to - from) * static_cast<float>(passed / seconds));
        frame();
    }
    engine->stage.touchMoved(to);
    engine->stage.touchEnded(to);
    frame();
}

Input& Player::type(const std::string& name, const std::string& text) {
    auto& input = dynamic_cast<Input&>(look(name));
    tap(name);
    input.setText("");
    input.typed(text);
    return input;
}

void Player::write(const std::string& name, const std::string& text) {
    constexpr Vec2 ELSEWHERE{-1, -1};
    type(name, text).touched(ELSEWHERE);
    frame();
}

void Player::confirm(const std::string& name, const std::string& text) {
    type(name, text).keyPressed("Return");
    frame();
}

void Player::save(const std::string& path) {
    // Faces and figures are read in the background, which takes real time.
    while (engine->pictures.isLoading()) {
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
        engine->advance(0);
    }
    engine->draw();
    if (!engine->renderer.save(path)) throw Error("no picture could be written to " + path);
}
