/*
 * Pins down the text helpers by tables of input and expected output: award strings, measuring and
 * cutting of mixed Chinese and Latin text, line breaks, templates, masked words, colours and
 * times. The tests call the functions directly, without an engine or a server. The last one sets
 * the time zone first, since its results depend on local midnight.
 */
#include "game/text/forbidden_word.h"
#include "game/text/game_color.h"
#include "game/text/texts.h"
#include "game/text/time_util.h"

#include <gtest/gtest.h>

#include <cstdlib>
#include <set>

// Writes a comma after each field and a bar between entries, so that empty fields stay visible:
// "1:2:3#" split and joined gives "1,2,3, | ,", where the last comma is the empty entry behind the
// #.
static std::string join(const Value& entries) {
    std::string text;
    for (const Value& entry : entries.items()) {
        text += text.empty() ? "" : " | ";
        for (const Value& field : entry.items()) text += field.text() + ",";
    }
    return text;
}

TEST(Texts, AwardsSplitIntoFieldsAndKeepTheFirstOfAKind) {
    struct {
        const char *text, *entries;
    } cases[] = {{"1:2:100#1:2:200", "1,2,100,"},
                 {"1:2:3#", "1,2,3, | ,"},
                 {"2:6101:1:1750#1:14:5", "2,6101,1,1750, | 1,14,5,"},
                 {"5#5#5:1", "5, | 5,1,"}};
    for (auto& [text, entries] : cases) EXPECT_EQ(join(awardSplit(text)), entries) << text;
    EXPECT_EQ(join(listAwards("1:2:100#1:2:200")), "1,2,100, | 1,2,200,");
    // sumAwards adds what listAwards keeps apart: 5 and 6 of 1:2 make 11. An entry without an
    // amount stays as it is, and the empty one after the last # is dropped.
    EXPECT_EQ(join(sumAwards("2:7001#1:2:5#1:2:6#")), "2,7001, | 1,2,11,");
    EXPECT_TRUE(awardSplit("").isNothing());
    EXPECT_TRUE(awardSplit({}).isNothing());

    // Of alternatives any may be picked, but the same one wherever the text is shown.
    std::set<int> picked;
    for (int i = 0; i < 200; i++) {
        // A new count makes a new text and so gives another pick a chance; two hundred of them
        // have to bring up 6, 7 and 8.
        const std::string count = std::to_string(i),
                          text = "2:6:" + count + "$2:7:" + count + "$2:8:" + count;
        picked.insert(awardSplit(text)[0][1].integer());
        EXPECT_EQ(join(awardSplit(text)), join(awardSplit(text)));
        EXPECT_EQ(join(sumAwards(text)), join(awardSplit(text)));
    }
    EXPECT_EQ(picked, (std::set{6, 7, 8}));
}

TEST(Texts, AreMeasuredAndCutByWholeCharacters) {
    EXPECT_EQ(findStrLen("汉字ab"), 3);
    EXPECT_EQ(findStrLen("é😀𠮷"), 3);
    EXPECT_EQ(findStrLen({}), 0);
    // What a name box allows: six Chinese characters, or nine letters but not ten.
    EXPECT_LE(findStrLen("abcdefghi", 2.0 / 3), 6);
    EXPECT_GT(findStrLen("abcdefghij", 2.0 / 3), 6);
    EXPECT_EQ(findStrLen("天下第一abc", 2.0 / 3), 6);

    // Positions count from 1 and both ends belong to the piece, so 2 to 3 gives two characters. A
    // character is still taken if it begins before the end: after five Chinese characters b begins
    // at 5.67 and stays, while in the run of letters j begins at 6 and goes.
    struct {
        const char* text;
        double start, end, narrow;
        const char* piece;
    } cases[] = {{"我是中国人", 0, 3, 0.5, "我是中"},
                 {"我是中国人", 2, 3, 0.5, "是中"},
                 {"我是中国人", 4, 99, 0.5, "国人"},
                 {"我是中国人", 9, 99, 0.5, ""},
                 {"我是中国人", 4, 2, 0.5, ""},
                 {"一二三四五ab", 0, 6, 2.0 / 3, "一二三四五ab"},
                 {"abcdefghijk", 0, 6, 2.0 / 3, "abcdefghi"},
                 {"😀𠮷人", 0, 2, 0.5, "😀𠮷"}};
    for (auto& [text, start, end, narrow, piece] : cases)
        EXPECT_EQ(subChina(text, start, end, narrow), piece) << text << " " << start << " " << end;

    EXPECT_EQ(insertWord("今天去打少林寺吗", 4, " \n"), "今天去打 \n少林寺吗");
    EXPECT_EQ(insertWord("ab", 15, " \n"), "ab");
}

TEST(Texts, BreakIntoLines) {
    // A line ends with the character that takes it past the width. The cases fit a width of 1 for
    // a letter and 3 for a Chinese character: six make 18, which is not yet past it, and the
    // seventh closes the line at 21.
    struct {
        const char* text;
        int width;
        const char* lines;
    } cases[] = {{"一二三四五六七八九十甲乙丙丁", 18, "一二三四五六七\n八九十甲乙丙丁"},
                 {"abcdefghijklmnopqrstuvwxyzabcd", 10, "abcdefghijk\nlmnopqrstuv\nwxyzabcd"},
                 {"😀😀😀", 5, "😀😀\n😀"},
                 {"", 10, ""}};
    for (auto& [text, width, lines] : cases) EXPECT_EQ(formatStringFixWidth(text, width), lines);
}

TEST(Texts, TemplatesAndCounts) {
    EXPECT_EQ(formatWithParamsEx("{0}级{1}，{0}", 3, "甲"), "3级甲，3");
    EXPECT_EQ(formatWithParamsEx("{0}/{1}", 5), "5/{1}");
    // As a double 0.1 * 3 is 0.30000000000000004, and it has to read 0.3. An empty value ends the
    // filling, so {2} stays although 1 was given for it.
    EXPECT_EQ(formatWithParamsEx("{0}{1}{2}", 0.1 * 3, Value(), 1), "0.3{1}{2}");
    EXPECT_EQ(formatWithParamsEx("{0}", "{0}"), "{0}");
    EXPECT_EQ(formatWithParamsEx({}), "");

    EXPECT_EQ(numStringFormat(100000), "10万");
    EXPECT_EQ(numStringFormat(199999), "19万");
    EXPECT_EQ(numStringFormat("99999"), "99999");
    EXPECT_EQ(numStringFormat("15000", 10000), "1万");
}

TEST(Texts, BadWordsAreMaskedInOrder) {
    // Words are masked in list order, and later ones see the stars of earlier ones. AB goes before
    // ABC, which then finds nothing. In AAB坏 the word AB gives A***坏, and *坏 then matches the last
    // star, which makes five stars.
    std::vector<std::string> words{"AB", "ABC", "坏人", "*坏", "人"};
    struct {
        const char *text, *masked;
    } cases[] = {
        {"ABC", "***C"}, {"坏人和坏人", "***和***"}, {"坏 人", "坏 ***"}, {"ab", "ab"}, {"AAB坏", "A*****"}};
    for (auto& [text, masked] : cases) EXPECT_EQ(maskWords(text, words), masked) << text;
}

TEST(Texts, Colours) {
    EXPECT_EQ(HEX2RGB(color::_e5d996), (Color{229, 217, 150}));
    EXPECT_EQ(HEX2RGB("#E5D996"), (Color{229, 217, 150}));
    EXPECT_EQ(HEX2RGB("#666"), (Color{102, 102, 102}));
    for (const char* bad : {"", "#", "#12", "#12345g", "#12345678"}) EXPECT_EQ(HEX2RGB(bad), Color()) << bad;
}

TEST(TimeUtil, Durations) {
    constexpr double HOUR = 3600, DAY = 24 * HOUR;
    struct {
        double seconds;
        const char *time, *hours, *words, *shortWords;
    } cases[] = {{0, "00:00", "00:00:00", "0秒", "0秒"},
                 {59.9, "00:59", "00:00:59", "59秒", "59秒"},
                 {60, "01:00", "00:01:00", "1分0秒", "1分"},
                 {HOUR, "00:00", "01:00:00", "1小时0分0秒", "1小时"},
                 {2 * HOUR - 1, "59:59", "01:59:59", "1小时59分59秒", "1小时"},
                 {DAY + HOUR + 61, "01:01", "25:01:01", "1天1小时1分1秒", "1天"},
                 {30 * DAY - 1, "59:59", "719:59:59", "29天23小时59分59秒", "29天"},
                 {30 * DAY, "00:00", "720:00:00", "30天0小时0分0秒", "一个月以上"}};
    for (auto& [seconds, time, hours, words, shortWords] : cases) {
        EXPECT_EQ(TimeUtil::formatTime(seconds), time);
        EXPECT_EQ(TimeUtil::formatHourTime(seconds), hours);
        EXPECT_EQ(TimeUtil::formatWordTime(seconds), words);
        EXPECT_EQ(TimeUtil::formatWordShortTime(seconds), shortWords);
    }
    // Whole hours are dropped, so five seconds below zero read like five seconds before a full
    // hour.
    EXPECT_EQ(TimeUtil::formatTime(-5), "59:55");
    EXPECT_EQ(TimeUtil::formatAgo(3 * 3600), "3小时前");
    EXPECT_EQ(TimeUtil::formatAgo(-55), "0秒前");
    EXPECT_EQ(TimeUtil::formatAgo(40 * DAY), "一个月以上");
}

TEST(TimeUtil, DaysAreThoseOfTheDevice) {
    // POSIX writes the offset with the sign reversed: CST-8 lies eight hours east of Greenwich.
    // tzset makes the C library take it over.
    setenv("TZ", "CST-8", 1);
    tzset();
    constexpr double EVENING = 1441875054, DAY = 86400;
    EXPECT_EQ(TimeUtil::getComNameTime(EVENING), "2015年09月10日 16:50:54");
    EXPECT_EQ(TimeUtil::getSecTime(16, EVENING), (EVENING - 50 * 60 - 54) * 1000);
    EXPECT_EQ(TimeUtil::getSecTime(24, EVENING), TimeUtil::getSecTime(0, EVENING) + DAY * 1000);

    constexpr double NEW_YEAR_2016 = 1451577600;
    // Midnights are counted, not spans of 24 hours: seven hours from 16:50 cross none, two minutes
    // around New Year cross one, and backwards it is -1. Milliseconds are recognised, even when
    // the other time is in seconds.
    struct {
        double begin, end;
        int days;
    } cases[] = {{EVENING, EVENING + 7 * 3600, 0},
                 {NEW_YEAR_2016 - 60, NEW_YEAR_2016 + 60, 1},
                 {NEW_YEAR_2016 + 60, NEW_YEAR_2016 - 60, -1},
                 {NEW_YEAR_2016, NEW_YEAR_2016 + 365 * DAY, 365},
                 {NEW_YEAR_2016 + 365 * DAY, NEW_YEAR_2016 + 366 * DAY, 1},
                 {NEW_YEAR_2016 * 1000, (NEW_YEAR_2016 + DAY) * 1000, 1},
                 {NEW_YEAR_2016, (NEW_YEAR_2016 + 2 * DAY) * 1000, 2}};
    for (auto& [begin, end, days] : cases) EXPECT_EQ(TimeUtil::getDaysPassed(begin, end), days) << begin;
}
