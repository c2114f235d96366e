/*
 * Brings the game up to date in a chain of steps: checkUpdate asks the login centre, offer sorts
 * the packs it names, fetch downloads the front one, open and unpack bring it into its folder, and
 * install records it and returns to fetch. Once no pack is left, complete sets the search paths
 * and starts the game. The steps share the queue, whose front is the pack at work, and the lock
 * that keeps other windows waiting. A failure gives the lock back and, when the player confirms,
 * begins again at checkUpdate.
 */
#include "game/start/versions.h"

#include "engine/base/error.h"
#include "engine/base/files.h"
#include "engine/base/log.h"
#include "engine/engine.h"
#include "engine/net/http.h"
#include "engine/scene/color_layer.h"
#include "engine/scene/sprite.h"
#include "engine/widgets/text.h"
#include "game/session/config.h"
#include "game/session/user_default_util.h"
#include "game/stage/loading_bar.h"
#include "game/stage/update_alert.h"
#include "game/start/app.h"
#include "game/start/native_bridge.h"
#include "game/start/page_answer.h"
#include "game/start/start_up.h"
#include "game/start/update_pack.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <filesystem>
#include <sstream>

namespace fs = std::filesystem;

static constexpr const char* CURRENT = "version-current";
// Version numbers with commas between them, in the order of their installation.
static constexpr const char* INSTALLED = "version-paths";

static constexpr double QUERY_TIME = 5;
// How often a window looks whether the other one has finished updating.
static constexpr double BETWEEN_TRIES = 0.5;
// How much of a frame unpacking may take, in seconds.
static constexpr double FRAME_SHARE = 0.02;

Versions::Versions() {
    const Size screen = getSize();
    add<ColorLayer>(Color{255, 255, 255, 255}, screen);
    auto* painted = add<Sprite>("scene/start.jpg");
    const Size size = painted->getSize();
    painted->setPosition(screen.width / 2, screen.height / 2);
    // Covers the screen and never shrinks: a picture of 960 by 640 on a screen of 1920 by 1080 is
    // scaled by 2, and its height overhangs.
    painted->setScale(std::max({1.f, screen.width / size.width, screen.height / size.height}));
    progress = add<Layout>("update");
    progress->setPosition(screen.width / 2, screen.height / 6);
    progress->setVisible(false);
}

// Defined here because the header only declares UpdatePack and FileLock, and unique_ptr needs the
// whole types to delete them.
Versions::~Versions() = default;

void Versions::run() {
    if (NativeBridge::isPlatform("windows") || config().SDK_NAME == "nosdk") return complete();
    checkUpdate();
}

void Versions::complete() {
    turn.reset();
    // The new folders must be in the search paths before the game starts to read its data.
    searchIn(installedVersions());
    app().run();
}

void Versions::ask(const std::string& text, std::function<void()> confirmed) {
    auto box = UpdateAlert::alert(text);
    box->events.bind(UpdateAlert::ALERT_EVENT_CONFIRM, std::move(confirmed));
    addChild(box);
}

// --- What there is

// The number that a text is, or 0 when it is none.
static int versionOf(std::string_view text) {
    int version = 0;
    auto read = std::from_chars(text.data(), text.data() + text.size(), version);
    // The number has to fill the whole text: "105" gives 105, while "105a", an empty text and a
    // number too large for an int give 0.
    return read.ec == std::errc() && read.ptr == text.data() + text.size() ? version : 0;
}

// Entries no newer than the package are passed over: with APP_VERSION 120, the list "118,121"
// gives only 121.
std::vector<int> installedVersions() {
    std::vector<int> versions;
    std::istringstream texts(UserDefaultUtil::getStringForKey(INSTALLED));
    for (std::string text; std::getline(texts, text, ',');)
        if (int version = versionOf(text); version > config().APP_VERSION) versions.push_back(version);
    return versions;
}

// A download's size as players read it: "512kb", "1.5M".
static std::string sizeText(double bytes) {
    // 1048576 bytes still read as "1024kb", and 1572864 as "1.5M".
    const double kilobytes = bytes / 1024;
    if (kilobytes <= 1024) return numberToString(std::floor(kilobytes)) + "kb";
    char text[32];
    std::snprintf(text, sizeof text, "%.1fM", kilobytes / 1024);
    return text;
}

// Has to name the same folder as searchIn does, or an installed update would not be found.
static std::string folderOf(int version) {
    return engine().files.getWritablePath() + std::to_string(version) + "/";
}

// Somebody has tidied up the device. An update whose folder is gone is fetched anew, and with it those that
// came after and lie over it. True when there was one.
static bool forgetLost() {
    std::string left;
    for (int version : installedVersions()) {
        if (std::error_code ignored; !fs::is_directory(folderOf(version), ignored)) {
            // With "101,102,103" and no folder for 102, the list becomes "101", and 103 is fetched
            // again as well.
            UserDefaultUtil::setStringForKey(INSTALLED, left);
            return true;
        }
        left += (left.empty() ? "" : ",") + std::to_string(version);
    }
    return false;
}

void Versions::checkUpdate() {
    engine().settings.reread(INSTALLED);
    // After a loss the stored number is too high. It counts as 0 then, and the package and the
    // shortened list decide what the login centre is told.
    const int known = forgetLost() ? 0 : versionOf(UserDefaultUtil::getStringForKey(CURRENT));
    int current = std::max(known, config().APP_VERSION);
    // It is written after the list, so a crash may have kept it behind.
    for (int version : installedVersions()) current = std::max(current, version);
    UserDefaultUtil::setStringForKey(CURRENT, std::to_string(current));
    config().CUR_VERSION = current;
    engine().http->post(
        config().HTTP_LOGIN_SERIVCE + "versions.do?cver=" + std::to_string(current), lifetime(),
        [this](const HttpAnswer& answer) { offer(readPage(answer)); }, QUERY_TIME);
}

void Versions::offer(const Value& answer) {
    progress->setVisible(false);
    if (answer["message"].text() != "success")
        return ask("连接失败，请确保网络畅通,\n按确定按钮继续...", [this] { checkUpdate(); });

    directory = answer["directory"].text();
    packs.clear();
    finished = 0;
    double size = 0;
    for (const Value& file : answer["files"].items()) {
        const std::string name = file[0].text();
        // What stands before the first dot is the version: "105.zip" and "105.2.zip" both belong
        // to 105.
        const int version = versionOf(name.substr(0, name.find('.')));
        if (version > config().CUR_VERSION)
            packs.push_back({version, name, file[1].number()});
        else
            logInfo("no update for this version: " + name);
    }
    // Stable, so packs of one version keep the order of the answer; they are unpacked into the
    // same folder one over the other.
    std::ranges::stable_sort(packs, {}, &Pack::version);
    for (size_t i = 0; i < packs.size(); i++) {
        size += packs[i].size;
        // Only the first pack of a version may clear the folder. For versions 104, 105 and 105 the
        // archives are 104.zip, 105.zip and 105-2.zip, where 2 is the place in the queue.
        packs[i].goesOn = i > 0 && packs[i].version == packs[i - 1].version;
        packs[i].archive = engine().files.getWritablePath() + std::to_string(packs[i].version) +
                           (packs[i].goesOn ? "-" + std::to_string(i) : "") + ".zip";
    }
    if (packs.empty()) return complete();
    ask("有新的资源更新,大小为" + sizeText(size) + ",\n建议在wifi环境下更新", [this] { fetch(); });
}

// --- One pack after the other

void Versions::showProgress(double percentOfPack) {
    // Each pack has the same share, whatever its size. With one of four done and the second at 50,
    // it is 150 / 4, shown as 37%.
    const double all = static_cast<double>(finished + packs.size());
    const double done = static_cast<double>(finished) * 100 + std::clamp(percentOfPack, 0., 100.);
    const double percent = std::floor(done / all);
    progress->setVisible(true);
    progress->find<Text>("labelProcess")->setText("更新进度 " + numberToString(percent) + "%");
    fillTo(*progress->find<Bar>("ProgressBar"), static_cast<float>(percent));
}

// Another window may have been faster, and plays from these folders.
void Versions::leaveOutInstalled() {
    engine().settings.reread(INSTALLED);
    const std::vector<int> installed = installedVersions();
    // The packs of a version leave together, so goesOn still holds for those that stay.
    std::erase_if(packs, [&](const Pack& pack) { return std::ranges::count(installed, pack.version); });
}

void Versions::fetch() {
    // install comes back here for the next pack with the lock still held, so the comparison with
    // other windows is made once, right after the lock is taken.
    if (!turn) {
        auto lock = std::make_unique<FileLock>(engine().files.getWritablePath() + "update.lock",
                                               FileLock::Busy::GiveUp);
        if (lock->isTaken()) {
            showProgress(0);
            progress->find<Text>("labelProcess")->setText("另一个窗口正在更新，请稍候~");
            after(BETWEEN_TRIES, [this] { fetch(); });
            return;
        }
        turn = std::move(lock);
        leaveOutInstalled();
        if (packs.empty()) return complete();
    }
    showProgress(0);
    const Pack& pack = packs.front();
    // There was no room to unpack it.
    std::error_code ignored;
    // An archive of exactly the announced size needs no download. For a missing file file_size
    // gives the largest uintmax_t, which is no pack's size.
    if (static_cast<double>(fs::file_size(pack.archive, ignored)) == pack.size) return open();
    engine().http->download(
        directory + "/" + pack.name, pack.archive, pack.size, lifetime(),
        [this](double received, double) { showProgress(received / packs.front().size * 100); },
        [this](const HttpAnswer& answer) {
            if (answer.ok()) return open();
            fail(answer.status ? "status " + std::to_string(answer.status) : answer.error, answer.isFull);
        });
}

void Versions::open() {
    const Pack& pack = packs.front();
    try {
        std::error_code error;
        const auto size = fs::file_size(pack.archive, error);
        // Checked before UpdatePack is made, since its constructor may clear the folder. The throw
        // ends in the catch below, like a damaged archive.
        if (error || static_cast<double>(size) != pack.size)
            throw Error("it has " + std::to_string(size) + " bytes");
        archive = std::make_unique<UpdatePack>(pack.archive, folderOf(pack.version), pack.goesOn);
    } catch (const Error& error) {
        return fail(error.what());
    }
    unpack();
}

void Versions::unpack() {
    try {
        // UpdatePack remembers its place, so each call goes on where the last one stopped, and the
        // screen can be drawn in between.
        if (!archive->unpack(FRAME_SHARE)) {
            after(0, [this] { unpack(); });
            return;
        }
    } catch (const CantWrite& error) {
        // Has to be caught before Error, its base class, or a good archive would be deleted as
        // damaged.
        return fail(error.what(), true);
    } catch (const Error& error) {
        return fail(error.what());
    }
    install();
}

void Versions::install() {
    archive.reset();
    // A copy, because pop_front destroys the one in the queue while its version is still needed.
    const Pack pack = packs.front();
    std::error_code ignored;
    fs::remove(pack.archive, ignored);

    showProgress(100);
    packs.pop_front();
    finished++;
    // A version is there when all its packs are.
    if (packs.empty() || packs.front().version != pack.version) {
        const std::string version = std::to_string(pack.version);
        const std::string installed = UserDefaultUtil::getStringForKey(INSTALLED);
        // The list goes first: checkUpdate makes up for a number that lags behind it, but a number
        // ahead of the list would hide the update from the next query.
        UserDefaultUtil::setStringForKey(INSTALLED, installed + (installed.empty() ? "" : ",") + version);
        UserDefaultUtil::setStringForKey(CURRENT, version);
    }
    if (packs.empty()) return complete();
    fetch();
}

void Versions::fail(const std::string& why, bool isFull) {
    logError("update " + packs.front().name + ": " + why);
    archive.reset();
    // Half of an archive waits under another name for the next try, and a whole one until there is room.
    std::error_code ignored;
    // Without this, fetch would take a damaged archive of the right size again on every try.
    if (!isFull) fs::remove(packs.front().archive, ignored);
    // Other windows may update while the player reads the message. The next try takes the lock
    // anew and builds a new queue.
    turn.reset();
    ask(isFull ? "存储空间不足，无法保存更新，\n请清理后按确定按钮继续..."
               : "连接失败,请确保网络畅通,\n按确定按钮继续...",
        [this] { checkUpdate(); });
}
