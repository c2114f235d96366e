/*
 * Plays whole updates against a login centre that the tests fill: packs are written as zip files
 * into a folder, the centre offers them, the client asks with its version, and the player
 * confirms. The tests then look at the windows, the files on the device, the version keys in the
 * user defaults and the version named in the next question. player.start begins a new launch,
 * app().reset a logout within the same one. Some tests call UpdatePack directly, and the last two
 * follow the loading views.
 */
#include "engine/base/error.h"
#include "engine/base/json.h"
#include "engine/base/log.h"
#include "engine/widgets/bar.h"
#include "game/activities/carnival/carnival.h"
#include "game/battle/model_fight.h"
#include "game/data/table_meta_helper.h"
#include "game/guide/guide_step.h"
#include "game/session/user_default_util.h"
#include "game/stage/loading_enter_view.h"
#include "game/stage/loading_view.h"
#include "game/start/update_pack.h"
#include "game/text/forbidden_word.h"
#include "tests/support/faults.h"
#include "tests/support/player.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <httplib.h>
#include <thread>
#include <zip.h>

namespace fs = std::filesystem;

using FileList = std::vector<std::pair<std::string, std::string>>;

// Writes an archive with libzip. The sources point into the texts of files without copying them,
// and libzip reads them in zip_close, so files has to outlive that call. ZIP_TRUNCATE drops an
// older archive at the path, which lets a test offer the same name twice.
static void makePack(const std::string& path, const FileList& files) {
    zip_t* archive = zip_open(path.c_str(), ZIP_CREATE | ZIP_TRUNCATE, nullptr);
    for (auto& [name, text] : files) {
        auto* source = zip_source_buffer(archive, text.data(), text.size(), 0);
        auto index = static_cast<zip_uint64_t>(zip_file_add(archive, name.c_str(), source, ZIP_FL_OVERWRITE));
        // Links and plain files differ by their mode only.
        const zip_uint32_t mode = name.find("link") != name.npos ? 0120777 : 0100644;
        // The Unix mode belongs in the upper 16 bits of the attributes. An entry with link in its
        // name becomes a symbolic link this way, and its text is where the link leads.
        zip_file_set_external_attributes(archive, index, 0, ZIP_OPSYS_UNIX, mode << 16);
    }
    // The archive reaches the disk here. A failed assertion leaves this function, while the test
    // that called it runs on.
    ASSERT_EQ(zip_close(archive), 0) << zip_strerror(archive);
}

class UpdateTest : public testing::Test {
protected:
    UpdateTest() {
        fs::create_directories(folder + "offered");
        player.server.centre.setPacks(folder + "offered");
    }
    ~UpdateTest() override { fs::remove_all(folder); }
    void offer(const std::string& name, const FileList& files) {
        makePack(folder + "offered/" + name, files);
    }
    // Which version the client named at its last question.
    std::string asked() const {
        // A later question overwrites an earlier one; without any question the result is empty.
        std::string version;
        for (auto& request : player.server.centre.received())
            if (request.path.ends_with("versions.do")) version = request.fields["cver"].text();
        return version;
    }

    // The empty part at the end gives the path its closing slash, as names are appended to it with
    // +.
    const std::string folder = fs::temp_directory_path() / "packs" / "";
    Player player;
};

static std::string hint(const std::string& text) {
    return writeJson(Record{{"1", Record{{"id", 1}, {"content", text}}}});
}

// Version 10014 breaks off in the first try while 10013 is kept, so the second question names
// 10013 and 10014 alone is left to fetch. Afterwards the packs lie over each other: 116.json comes
// from 10014, which is newer, and alert.json from 10013, as 10014 has none.
TEST_F(UpdateTest, TwoPacksAreFetchedInTwoTriesAndUsedAtOnce) {
    Value sheet = readJson(engine().files.require("res/plist/common.json"), "the sheet");
    sheet["frames"].set("common/newest.png", Record{{"rect", List{0, 0, 7, 9}}});
    offer("10014.zip", {{"res/data/116.json", hint("新的")}, {"res/plist/common.json", writeJson(sheet)}});
    Value box = readJson(engine().files.require("res/ui/alert.json"), "the box");
    box.set("size", List{3, 4});
    // A picture on it has become a text.
    std::string bar = engine().files.require("res/ui/update.json");
    bar.replace(bar.find("picture"), 7, "text");
    offer("10013.zip", {{"res/data/116.json", hint("旧的")},
                        {"res/ui/alert.json", writeJson(box)},
                        {"res/ui/update.json", bar}});
    player.server.centre.breakPack("10014.zip");

    player.start();
    EXPECT_EQ(asked(), "10012");
    EXPECT_TRUE(player.reads("有新的资源更新,大小为"));
    // Reads the table before the update, so that the later check proves that new rows are used
    // without a new launch.
    TableMetaHelper::getLoadingContent();
    app().reset();
    player.tap("btnConfirm");

    EXPECT_TRUE(player.reads("连接失败,请确保网络畅通,\n按确定按钮继续..."));
    EXPECT_EQ(player.read("labelProcess"), "更新进度 75%");
    EXPECT_EQ(UserDefaultUtil::getStringForKey("version-paths"), "10013");
    player.pass(0.5);
    player.tap("btnConfirm");
    EXPECT_EQ(asked(), "10013");
    player.pass(0.5);
    player.tap("btnConfirm");

    EXPECT_TRUE(app().isRunning());
    EXPECT_TRUE(player.sees("btnLogin"));
    EXPECT_EQ(UserDefaultUtil::getStringForKey("version-paths"), "10013,10014");
    EXPECT_EQ(UserDefaultUtil::getStringForKey("version-current"), "10014");
    EXPECT_EQ(TableMetaHelper::getLoadingContent(), "新的");
    EXPECT_EQ(engine().pictures.find("#common/newest.png").rect.height, 9);
    EXPECT_EQ(engine().layouts.get("alert")["size"][1].number(), 4);
    EXPECT_EQ(writeJson(engine().layouts.get("update")), writeJson(readJson(bar, "the bar")));

    // A later package stands above everything that was fetched, and a logout asks again.
    config().APP_VERSION = 10015;
    app().reset();
    player.pass(0.5);
    EXPECT_EQ(asked(), "10015");
    EXPECT_NE(TableMetaHelper::getLoadingContent(), "新的");
}

TEST_F(UpdateTest, DamagedFilesOfAnUpdateNeverKeepTheGameFromStarting) {
    offer("10013.zip",
          {{"res/plist/common.json", "{"}, {"res/ui/styles.json", ""}, {"res/data/116.json", "[1"}});
    player.start();
    takeLog();
    player.tap("btnConfirm");
    // The first round looks at the launch that fetched the pack, the second at one that finds the
    // damaged files already on the device.
    for (int launch = 1; launch <= 2; launch++, player.start()) {
        EXPECT_TRUE(player.sees("btnLogin")) << launch;
        EXPECT_TRUE(engine().pictures.find("#common/strip.png").texture) << launch;
        EXPECT_FALSE(TableMetaHelper::getLoadingContent().empty()) << launch;
    }
    EXPECT_NE(takeLog().find("10013/res/plist/common.json, line 1"), std::string::npos);
}

// The first pack replaces the very windows that announce and fetch updates. The second must still
// be announced, confirmed and unpacked with them.
TEST_F(UpdateTest, WhateverAnUpdateHasBroughtTheNextOneCanBeFetched) {
    // Written for a newer program, whose windows have other widgets, or by mistake.
    const std::string unknown = R"({"size": [620, 150], "glow": 3})", empty = R"({"size": [1080, 720]})";
    offer("10013.zip",
          {{"res/ui/update.json", unknown},
           {"res/ui/alert.json", unknown},
           {"res/ui/styles.json", R"({"gold": {"kind": "button", "glow": 3}})"},
           {"res/ui/login_2.json", empty},
           {"res/ui/login_account.json", empty},
           {"res/ui/login_servers.json", "[]"},
           {"res/ui/Loading_enter.json", R"({"children": [{"name": "ProgressBar", "text": ""}]})"},
           {"res/ui/mainScene.json", "7"},
           {"res/ui/login0.png", "no picture"},
           {"res/animations/common/jiazai1/jiazai1.json",
            R"({"movements": {"jiazai1": {"fps": 1e300, "frames": ["jiazai1/00.png"]}}})"},
           {"res/data/100.json", R"({"1": "a text"})"},
           {"res/data/116.json", "[]"}});
    player.start();
    player.tap("btnConfirm");
    player.enterTown();

    offer("10014.zip", {{"res/first.json", "1"}});
    app().reset();
    player.pass(0.5);
    EXPECT_TRUE(player.reads("有新的资源更新,大小为"));
    player.start();
    player.tap("btnConfirm");
    player.pass(0.5);
    EXPECT_TRUE(app().isRunning());
    EXPECT_TRUE(engine().files.exists("res/first.json"));
    // Only a sign that turns is missing.
    expectFault("jiazai1.json: movement jiazai1 needs frames and a speed");
}

TEST_F(UpdateTest, WhoHasNoRoomForAnUpdateReadsSo) {
    offer("10013.zip", {{"res/first.json", "1"}});
    // The download is written to this path first, so both obstacles stand here: through the link a
    // write meets a full device, and a directory can't be opened for writing. fs::remove takes
    // away the link itself, not what it leads to.
    const fs::path part = engine().files.getWritablePath() + "10013.zip.part";
    // A device that is full, and a folder into which nobody may write.
    const std::function<void()> obstacles[] = {[&] { fs::create_symlink("/dev/full", part); },
                                               [&] { fs::create_directory(part); }};
    for (auto& obstacle : obstacles) {
        obstacle();
        player.start();
        player.pass(0.5);
        player.tap("btnConfirm");
        EXPECT_TRUE(player.reads("存储空间不足，无法保存更新，"));
        fs::remove(part);
    }
    player.pass(0.5);
    player.tap("btnConfirm");
    player.pass(0.5);
    player.tap("btnConfirm");
    EXPECT_TRUE(app().isRunning());
    EXPECT_TRUE(engine().files.exists("res/first.json"));
}

TEST_F(UpdateTest, WhatIsGoneFromTheDeviceIsFetchedAnew) {
    for (const char* version : {"10013", "10014", "10015"})
        offer(version + std::string(".zip"), {{"res/newest.json", version}});
    player.start();
    player.tap("btnConfirm");
    // Leaves a gap in the middle: 10015 is still there, yet the client names 10013, the last
    // version before the gap, and has all three again after the update.
    fs::remove_all(engine().files.getWritablePath() + "10014");
    player.start();
    EXPECT_EQ(asked(), "10013");
    player.pass(0.5);
    player.tap("btnConfirm");
    EXPECT_EQ(UserDefaultUtil::getStringForKey("version-paths"), "10013,10014,10015");
    EXPECT_EQ(engine().files.require("res/newest.json"), "10015");

    // One that brings nothing for this program is there all the same.
    offer("10016.zip", {{"src/main.lua", "1"}});
    player.start();
    player.pass(0.5);
    player.tap("btnConfirm");
    player.start();
    EXPECT_EQ(asked(), "10016");
}

TEST_F(UpdateTest, ALaterLoginGoesByWhatItsUpdateHasBrought) {
    player.start();
    // These reads come before the update, so whatever they leave in memory must give way to the
    // new files after the reset.
    EXPECT_EQ(ForbiddenWord("平常话"), "平常话");
    EXPECT_FALSE(Carnival::getGroups(1).empty());
    EXPECT_FALSE(GuideStep::all(false).empty());
    model<ModelFight>().fightSpeedStep = 3;

    // The carnival begins on its second day, and all guides are branches. Whoever wrote the words did so on
    // Windows.
    offer("10013.zip",
          {{"res/text/forbidden_words.txt", "\xef\xbb\xbf平常\r\n"},
           {"res/data/" + std::to_string(DIC_CARNIVAL) + ".json", R"({"1": {"id": 1, "beginDays": 2}})"},
           {"res/data/" + std::to_string(DIC_GUIDE) + ".json", R"({"1": {"id": 1, "guideType": 1}})"}});
    app().reset();
    player.pass(0.5);
    player.tap("btnConfirm");
    EXPECT_TRUE(player.sees("btnLogin"));
    // Matches only if the byte order mark before the word and the carriage return behind it were
    // dropped when the list was read.
    EXPECT_EQ(ForbiddenWord("平常话"), "***话");
    EXPECT_TRUE(Carnival::getGroups(1).empty());
    EXPECT_TRUE(GuideStep::all(false).empty());
    EXPECT_EQ(model<ModelFight>().fightSpeedStep, 1);
}

// The parts a and b make up one version. As long as b is missing 10013 isn't recorded, although a
// has come through.
TEST_F(UpdateTest, AVersionOfTwoPacksIsThereWhenBothAre) {
    offer("10013.a.zip", {{"res/first.json", "1"}});
    offer("10013.b.zip", {{"res/second.json", "2"}});
    player.server.centre.breakPack("10013.b.zip");
    player.start();
    player.tap("btnConfirm");
    EXPECT_EQ(UserDefaultUtil::getStringForKey("version-paths"), "");
    player.pass(0.5);
    player.tap("btnConfirm");
    player.pass(0.5);
    // Another window is still at it, and comes to an end.
    auto other = std::make_unique<FileLock>(engine().files.getWritablePath() + "update.lock");
    player.tap("btnConfirm");
    // The tap has found the lock taken. The client waits and says so, then goes on within a second
    // after other lets go.
    player.pass(2);
    EXPECT_FALSE(app().isRunning());
    EXPECT_TRUE(player.reads("另一个窗口正在更新，请稍候~"));
    other.reset();
    player.pass(1);
    EXPECT_TRUE(app().isRunning());
    EXPECT_EQ(UserDefaultUtil::getStringForKey("version-paths"), "10013");
    EXPECT_TRUE(engine().files.exists("res/first.json") && engine().files.exists("res/second.json"));
}

TEST_F(UpdateTest, WithoutALockItUpdatesAllTheSame) {
    offer("10013.zip", {{"res/first.json", "1"}});
    // A directory in the lock's place can't be opened as a file, so no lock can be had here.
    std::filesystem::create_directory(engine().files.getWritablePath() + "update.lock");
    player.start();
    player.tap("btnConfirm");
    player.pass(0.5);
    EXPECT_TRUE(app().isRunning());
    EXPECT_TRUE(engine().files.exists("res/first.json"));
}

TEST_F(UpdateTest, ADamagedPackAndWhatACrashLeftAreFetchedAnew) {
    const std::string home = engine().files.getWritablePath();
    // A folder as a crash would leave it: it holds a file, but no version key speaks of it. Its
    // file isn't found at the next launch, and it is gone once the good pack has been unpacked
    // into the same folder.
    ASSERT_TRUE(writeFile(home + "10013/res/half.json", "{"));
    ASSERT_TRUE(writeFile(folder + "offered/10013.zip", "this is no archive"));
    player.start();
    EXPECT_FALSE(engine().files.exists("res/half.json"));
    player.tap("btnConfirm");
    EXPECT_TRUE(player.reads("连接失败,"));

    offer("10013.zip", {{"res/whole.json", "{}"}});
    player.pass(0.5);
    player.tap("btnConfirm");
    player.pass(0.5);
    player.tap("btnConfirm");
    EXPECT_TRUE(app().isRunning());
    EXPECT_TRUE(engine().files.exists("res/whole.json"));
    EXPECT_FALSE(engine().files.exists("res/half.json"));
    EXPECT_FALSE(fs::exists(home + "10013.zip"));
}

TEST_F(UpdateTest, WhatTheLoginCentreAnswersIsTakenWithCare) {
    std::string page;
    httplib::Server centre;
    // The server closes a connection after one answer, so none is left open when it stops.
    centre.set_keep_alive_max_count(1);
    centre.Post("/versions.do", [&](const httplib::Request&, httplib::Response& response) {
        response.set_content(page, "text/plain");
    });
    config().HTTP_LOGIN_SERIVCE =
        "http://127.0.0.1:" + std::to_string(centre.bind_to_any_port("127.0.0.1")) + "/";
    std::thread serving([&] { centre.listen_after_bind(); });

    const auto files = [](const std::string& list) {
        return "<b>{\"message\": \"success\", \"directory\": \"http://127.0.0.1:1\", \"files\": [" + list +
               "]}<\\/b>\n";
    };
    // Each answer stands beside words the player must read; empty words mean that the game starts
    // without an offer. Sizes may be numbers or strings and are added up: 524288 twice is 1024kb,
    // while 1572864 reads 1.5M. The names that don't count have a path, a letter or a sign around
    // the number, no number at all, or the client's own version 10012.
    const struct {
        std::string page, says;
    } answers[] = {
        {"no page", "连接失败，请确保网络畅通,\n按确定按钮继续..."},
        {R"({"message": "fail"})", "连接失败，"},
        {files(R"(["10013.zip", "524288"])"), "大小为512kb"},
        {files(R"(["10013.zip", 524288], ["10014.zip", "524288"])"), "大小为1024kb"},
        {files(R"(["10013.zip", 1572864])"), "大小为1.5M"},
        // None of these is an update, so the game just starts.
        {files(""), ""},
        {files(R"(["../10013.zip", 9], ["10013x.zip", 9], ["-10013.zip", 9], ["10012.zip", 9], [".zip", 9])"),
         ""},
    };
    for (auto& [answer, says] : answers) {
        page = answer;
        player.start();
        EXPECT_EQ(app().isRunning(), says.empty()) << answer;
        EXPECT_TRUE(says.empty() || player.reads(says)) << answer;
    }
    // stop lets listen_after_bind return; without join the thread's destructor would end the
    // program.
    centre.stop();
    serving.join();
}

TEST_F(UpdateTest, DevelopersAndWindowsStartAtOnce) {
    config().SDK_NAME = "nosdk";
    player.start();
    EXPECT_TRUE(app().isRunning());
    EXPECT_EQ(asked(), "");
}

TEST_F(UpdateTest, APackStaysInItsOwnFolderAndBringsNoPrograms) {
    const std::string pack = folder + "10013.zip", target = folder + "in/10013/";
    makePack(pack, {{"res/good.json", "{}"},
                    {"../up.json", "1"},
                    {"res/../../../up.json", "1"},
                    {folder + "root.json", "1"},
                    {"src/main.lua", "1"},
                    {"res/shader/plain.fsh", "1"},
                    {"res/link.json", "/etc/passwd"}});
    EXPECT_TRUE(UpdatePack(pack, target).unpack(10));
    std::vector<std::string> found;
    // Walks the whole test folder rather than the target, so that a file which got out is found as
    // well.
    for (auto& entry : fs::recursive_directory_iterator(folder)) {
        EXPECT_FALSE(entry.is_symlink());
        if (entry.is_regular_file()) found.push_back(entry.path().string().substr(folder.size()));
    }
    std::ranges::sort(found);
    EXPECT_EQ(found,
              (std::vector<std::string>{"10013.zip", "in/10013/res/good.json", "in/10013/res/link.json"}));
}

TEST_F(UpdateTest, ADamagedOrHugePackFails) {
    const std::string pack = folder + "10013.zip";
    makePack(pack, {{"res/text.json", "0123456789"}});
    std::string bytes = Files().require(pack);
    // So short a text is stored uncompressed, which is why it can be found in the bytes. With one
    // digit changed it no longer fits its checksum.
    bytes[bytes.find("0123456789")] = 'x';
    ASSERT_TRUE(writeFile(pack, bytes));
    EXPECT_THROW(UpdatePack(pack, folder + "a/").unpack(10), Error);
    // 65 MiB of zeros pack down to very little, so it is the size after unpacking that is refused.
    makePack(pack, {{"res/text.json", std::string(65 << 20, '0')}});
    EXPECT_THROW(UpdatePack(pack, folder + "a/").unpack(10), Error);
}

// --- Loading views

static float percentOf(const Player& player) {
    return dynamic_cast<Bar&>(player.look("ProgressBar")).getPercent();
}

TEST_F(UpdateTest, TheDoorToABattleClosesAndOpens) {
    player.start();
    app().showLoading();
    player.pass(0.5);
    EXPECT_FALSE(player.read("faqLabel").empty());
    EXPECT_NEAR(percentOf(player), 15, 1);
    app().showLoading();
    player.pass(1);
    EXPECT_NEAR(percentOf(player), 30, 1) << "it runs once";
    // However long the loading takes, the bar waits at 99 until exitLoading.
    player.pass(9);
    EXPECT_EQ(percentOf(player), 99);
    app().exitLoading();
    app().exitLoading();
    EXPECT_FALSE(player.sees("left"));

    auto door = LoadingView::getInstance(Record{{"noHint", true}});
    engine().stage.getScene()->addChild(door);
    bool opened = false;
    // hide calls back when the door has opened, between 0.5 and 1.1 s later, and the next
    // getInstance gives another view.
    door->hide([&] { opened = true; });
    player.pass(0.5);
    EXPECT_FALSE(player.sees("faqLabel"));
    EXPECT_FALSE(opened);
    player.pass(0.6);
    EXPECT_TRUE(opened);
    EXPECT_FALSE(player.sees("left"));
    EXPECT_NE(LoadingView::getInstance(), door);
}

TEST_F(UpdateTest, EnteringTheGameWaitsForPicturesAndData) {
    player.start();
    auto* view = popup<LoadingEnterView>();
    player.pass(10 / 30.);
    // Even 100 percent from this event brings the bar to 50 only, and the view isn't done until
    // both states below are set.
    raise(Event::FIGHT_PROCESS, Record{{"percent", 100}});
    player.pass(1);
    EXPECT_NEAR(percentOf(player), 50, 0.1);
    view->setResMainState(true);
    EXPECT_FALSE(view->isDone());
    view->setGameDataCacheState(true);
    EXPECT_TRUE(view->isDone());
}
