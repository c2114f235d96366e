/*
 * Checks the base layer piece by piece: the loosely typed Value, JSON, settings and files, events
 * and timers. The tests call each piece directly, without a running game. They are not wholly
 * apart, though: some write to fixed names in the temp directory, one changes environment
 * variables for the whole process, and all file writing in this program goes through the fsync
 * defined here, whose outcome a test can steer through a shared hook.
 */
#include "engine/base/error.h"
#include "engine/base/events.h"
#include "engine/base/files.h"
#include "engine/base/json.h"
#include "engine/base/settings.h"
#include "engine/base/timers.h"
#include "tests/support/faults.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <filesystem>
#include <functional>

TEST(Value, ReadsAndWritesFields) {
    Value row = Record{{"id", 7}, {"name", "青石"}, {"price", "12"}};
    // Numbers and digit texts convert both ways, and comparison is just as loose: the number 7
    // equals the text "7".
    EXPECT_EQ(row["price"].number(), 12);
    EXPECT_EQ(row["id"].text(), "7");
    EXPECT_EQ(row["id"], Value("7"));
    EXPECT_TRUE(row["star"].isNothing());

    // A plain copy is a second handle on the same record, while copy() makes a separate one.
    // Setting id to 8 through row therefore shows in same, but other keeps 7.
    Value same = row, other = row.copy();
    EXPECT_EQ(row, other);
    row.set("id", 8);
    EXPECT_EQ(row, same);
    EXPECT_FALSE(row == other);
    EXPECT_EQ(same["id"].number(), 8);
    EXPECT_EQ(other["id"].number(), 7);
    // Setting a field to nothing removes it, so the size drops from 3 to 2. Unlike number(), add()
    // doesn't convert: the text "12" makes it throw.
    row.set("name", Value());
    EXPECT_EQ(row.size(), 2u);
    EXPECT_THROW(row["price"].add(1), Error);
}

TEST(Value, SortsAndSearchesLists) {
    Value mails = List{Record{{"id", "7"}, {"date", 20}}, Record{{"id", 8}, {"date", "100"}}}, same = mails;
    // Dates have to be compared as numbers. As texts, "20" would come before "100" in descending
    // order and the wrong mail would lead.
    std::ranges::sort(mails.list(), std::greater(), [](const Value& mail) { return mail["date"].number(); });
    EXPECT_EQ(same[0]["id"], 8);

    Value found = same.find("id", 7);
    // find returns a handle on the record in the list, not a copy, so the mark shows up in mails
    // too.
    found.set("haveread", 1);
    EXPECT_EQ(mails[1]["haveread"], 1);
    EXPECT_TRUE(same.find("id", 9).isNothing());
}

TEST(Value, FindsFieldsOfBigRecordsAlsoAfterRemovals) {
    Value big;
    for (int i = 0; i < 100; i++) big.set(std::to_string(i), i);
    big.set("40", Value());
    EXPECT_TRUE(big["40"].isNothing());
    EXPECT_EQ(big["99"].number(), 99);
    EXPECT_EQ(big.size(), 99u);
}

TEST(Value, WritesNumbersAsTheGameDoes) {
    // The double 0.1 * 3 is slightly more than 0.3, and text() rounds that away. It also turns to
    // an exponent at 1e15, whereas numberToString, key() and comparison with a text keep every
    // digit.
    EXPECT_EQ(Value(0.1 * 3).text(), "0.3");
    EXPECT_EQ(Value(1e15).text(), "1e+15");
    EXPECT_EQ(numberToString(1e15), "1000000000000000");
    EXPECT_EQ(numberToString(12345678901234568.0), "12345678901234568");
    EXPECT_EQ(Value(12345678901234568.0).key(), "12345678901234568");
    EXPECT_EQ(Value(12345678901234568.0), "12345678901234568");
    EXPECT_EQ(Value(2.5), "2.5");
    EXPECT_GT(Value(2147483647.0).integer() + 1, 2e9) << "who counts on stays within the whole numbers";
    EXPECT_GT(Value(3e9).integer(), 2e9) << "more than that is no less";
}

// A server counts its players with 64 bits.
TEST(Value, AnIdGoesBackWithAllItsDigits) {
    // The first id needs more than the 53 bits a double holds exactly, so id() must not pass it
    // through one.
    for (const Value& told : {Value("1234567890123456789"), Value(20011), Value("20011")})
        EXPECT_EQ(Value(told.id()), told);
    EXPECT_TRUE(Value(Value("20011").id()).isNumber());
    EXPECT_EQ(Value().id(7), 7);
}

TEST(Json, KeepsWhatItReads) {
    std::string text = R"({"a":[1,-2.5,true,"汉\u000a\"",{}],"b":{"c":12345678901234568}})";
    EXPECT_EQ(writeJson(readJson(text, "test")), text);
    EXPECT_EQ(readJson(R"("\ud83d\ude00")", "test").text(), "😀");
    EXPECT_EQ(readJson("14634000000123456789", "test").text(), "14634000000123456789");
}

// Two windows of the game remember their settings in one file.
TEST(Settings, KeepWhatAnotherWindowHasWritten) {
    const std::string path = std::filesystem::temp_directory_path() / "settings.json";
    Settings one(path), other(path);
    one.set("account", "小满");
    other.set("music", "off");
    // The object called one was opened before other wrote music. Saving its whole memory would
    // wipe that out, so each set has to keep the keys it finds in the file.
    one.set("sound", "off");
    const Settings next(path);
    EXPECT_EQ(next.get("account") + next.get("music") + next.get("sound"), "小满offoff");

    // Each has a player of its own.
    other.set("account", "阿呆");
    one.set("server", "2");
    EXPECT_EQ(one.get("account") + other.get("account"), "小满阿呆");
    EXPECT_EQ(Settings(path).get("account"), "阿呆");
    // This object still holds the same account, but the file has the other one by now. A shortcut
    // that skips unchanged values would fail here.
    one.set("account", "小满");
    EXPECT_EQ(Settings(path).get("account"), "小满") << "whoever sets last is remembered";
}

TEST(Settings, HoldWhereNothingCanBeWritten) {
    const std::string path = std::filesystem::temp_directory_path() / "full.json", blocked = path + ".new";
    Settings settings(path);
    settings.set("music", "on");
    // Writing goes through path + ".new", and a folder of that name makes it fail. The values must
    // live on in memory, and the next write that succeeds has to bring the missed ones along.
    std::filesystem::create_directory(blocked);
    settings.set("music", "off");
    settings.set("sound", "off");
    EXPECT_EQ(settings.get("music") + settings.get("sound"), "offoff");
    std::filesystem::remove(blocked);
    settings.set("name", "小满");
    const Settings next(path);
    EXPECT_EQ(next.get("music") + next.get("sound") + next.get("name"), "offoff小满");
}

// The system's own, as writeFile calls it here: only what was there at that moment outlives a power cut.
static std::function<bool()> isOnDisk;
// Defined in the program itself, this takes the place of the C library's function. Without a hook
// it reports success at once; a hook that returns false makes it fail with -1.
extern "C" int fsync(int) {
    return isOnDisk && !isOnDisk() ? -1 : 0;
}

TEST(Files, APowerCutLeavesTheOldOneOrTheNewOne) {
    const std::string path = std::filesystem::temp_directory_path() / "players.json";
    ASSERT_TRUE(writeFile(path, "old"));
    std::string before, next;
    bool isFull = true;
    isOnDisk = [&] {
        before = Files().read(path).value_or("");
        next = Files().read(path + ".new").value_or("");
        return !isFull;
    };
    EXPECT_FALSE(writeFile(path, "new"));
    EXPECT_EQ(Files().read(path), "old");
    isFull = false;
    EXPECT_TRUE(writeFile(path, "new"));
    // At the moment of the sync the old file was untouched and the new text stood complete beside
    // it, so the replacing comes only afterwards.
    EXPECT_EQ(before + next, "oldnew");
    EXPECT_EQ(Files().read(path), "new");
    // The hook refers to locals of this test and would dangle at the next write.
    isOnDisk = {};
}

TEST(Files, AFolderThatIsSetToNothingIsNone) {
    setenv("HOME", "/home/a", 1);
    for (auto [given, folder] : {std::pair("/data", "/data/"), std::pair("", "/home/a/.local/share/")}) {
        setenv("XDG_DATA_HOME", given, 1);
        EXPECT_EQ(userFolder(), folder);
    }
}

TEST(Json, SaysWhereAFileIsDamaged) {
    try {
        readJson("{\"a\": 1,\n\"b\": }", "res/data/7.json");
        FAIL();
    } catch (const Error& error) {
        EXPECT_NE(std::string(error.what()).find("res/data/7.json, line 2"), std::string::npos)
            << error.what();
    }
    for (const char* bad : {"", "{", "[1,]", "{\"a\"}", "\"open", "01x", "nul", "[1] 2", "1e999"})
        EXPECT_TRUE(readJsonOrNothing(bad).isNothing()) << bad;
    // A parser that recurses without a limit on depth would run out of stack on this many open
    // brackets.
    EXPECT_TRUE(readJsonOrNothing(std::string(100000, '[')).isNothing());
}

TEST(Events, CallInOrderAndStopWhenToldTo) {
    Events events;
    std::string calls;
    events.bind("a b", [&] { calls += "1"; });
    events.one("a", [&] { calls += "2"; });
    auto third =
        events.bind("a", [&](const Value& payload) { return calls += payload.text(), Events::Go::Stop; });
    events.bind("a", [&] { calls += "never"; });
    events.bind("c", [] { return Events::Go::Stop; });
    EXPECT_FALSE(events.trigger("c"));

    EXPECT_FALSE(events.trigger("a", "3"));
    EXPECT_EQ(calls, "123");
    // A handle removes one binding, a name removes all under that name. The first handler was
    // bound to "a b" and so still answers to b.
    events.unbind(third);
    events.unbind("a");
    EXPECT_FALSE(events.trigger("a"));
    EXPECT_TRUE(events.trigger("b"));
    EXPECT_EQ(calls, "1231");
}

TEST(Events, EndWithWhoeverListens) {
    Events speaker;
    int heard = 0;
    auto listener = std::make_unique<Events>();
    listener->listenTo(speaker, "x", [&] { heard++; });
    // The listener dies while y is still being delivered. Its own handler for y is next in line
    // and must be skipped, or heard would grow by 100.
    speaker.bind("y", [&] { listener.reset(); });
    listener->listenTo(speaker, "y", [&] { heard += 100; });
    speaker.trigger("x");
    speaker.trigger("y");
    speaker.trigger("x");
    EXPECT_EQ(heard, 1);
}

TEST(Timers, CallWhatIsDueInOrder) {
    Timers timers;
    std::string calls;
    timers.after(2, [&] { calls += "b"; });
    timers.after(1, [&] {
        calls += "a";
        // Even with no delay, a timer set during advance waits for the next call. So the first two
        // seconds give a at 1, the dot at 1.5 and b at 2, and c follows later.
        timers.after(0, [&] { calls += "c"; });
    });
    auto beat = timers.every(1.5, [&] { calls += "."; });
    timers.advance(2);
    EXPECT_EQ(calls, "a.b");
    timers.advance(0.1);
    EXPECT_EQ(calls, "a.bc");
    timers.cancel(beat);
    timers.advance(10);
    EXPECT_EQ(calls, "a.bc");
}

TEST(Value, AMisspeltFieldIsAFault) {
    const Value mail = Record{{"fromName", "云飞"}};
    EXPECT_EQ(mail["fromName"], "云飞");
    EXPECT_TRUE(mail["fromNmae"].isNothing());
    expectFault("fromNm");
}
