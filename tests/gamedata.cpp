#include "base/amf.h"
#include "base/bytes.h"
#include "base/clock.h"
#include "base/compress.h"
#include "config/GlobalConfig.h"
#include "gamedata/Definitions.h"
#include "gamedata/ErrorUtil.h"
#include "gamedata/FilterText.h"
#include "gamedata/GZIPBytesEncoder.h"
#include "gamedata/speakWord.h"
#include "log.h"

#include <gtest/gtest.h>

namespace {

// The server sends its time now and then, and the client's clock continues from there.
TEST(ServerClock, GoesOnFromTheLatestStampAndShowsTheTimeOfTheServers) {
    GlobalConfig::serverTime(1'700'000'000'000);
    CacheTimer::stamp(CacheTimer::time + 2500);
    EXPECT_EQ(GlobalConfig::serverTime(), 1'700'000'002'500);
    EXPECT_EQ(GlobalConfig::cipherTime(), 1'700'000'000) << "the time that was received last, in seconds";
    GlobalConfig::serverTime(1'700'000'001'000);
    EXPECT_EQ(GlobalConfig::serverTime(), 1'700'000'002'500) << "a time that arrives late doesn't turn the clock back";
    EXPECT_EQ(GlobalConfig::daojishi(1'700'000'092), 90) << "seconds until then";

    // In UTC it is 22:13:22 on the 14th of November 2023. The servers are eight hours ahead.
    Calendar now = GlobalConfig::getDate();
    EXPECT_EQ(now.month, 11);
    EXPECT_EQ(now.day, 15);
    EXPECT_EQ(now.hours, 6);
    EXPECT_EQ(now.minutes, 13);
    EXPECT_EQ(now.seconds, 22);
    EXPECT_EQ(now.weekDay, 3);
    EXPECT_EQ(dayStart(20231115), 1'699'977'600'000);

    GlobalConfig::restTime();  // when the connection is lost
    EXPECT_EQ(GlobalConfig::cipherTime(), 0);
    EXPECT_EQ(GlobalConfig::serverTime(), 1'700'000'002'500) << "the clock itself continues";
}

// The tables of the game come in files, compressed or not. A later file can add tables, and replace single rows.
TEST(Tables, ComeFromPackedAndPlainFilesAndLaterRowsReplaceEarlierOnes) {
    Value rows = Value::object({{"7", Value::object({{"name", "seven"}})}, {"8", Value::object({{"name", "eight"}})}});
    Value file = Value::object({{"timeStamp", 1'700'000'000'000.0}, {"_name", "abc"}, {"t_test", rows}});
    ASSERT_TRUE(Definitions::onResCompleteHandlerOBJ(deflate(writeAmf(file), Deflate::Raw)));
    EXPECT_EQ(Definitions::v, "2023-11-15 6:13:20 abc");
    EXPECT_EQ(table("t_test")[7].s("name"), "seven");

    Value secondFile = Value::object({{"t_test", Value::object({{"8", Value::object({{"name", "new"}})}})},
                                      {"t_list", std::vector<Value>{"first", "second"}},
                                      {"t_empty", Value::object()}});
    ASSERT_TRUE(Definitions::onResCompleteHandlerOBJ(writeAmf(secondFile)));
    EXPECT_EQ(table("t_test")["7"].s("name"), "seven");
    EXPECT_EQ(table("t_test")["8"].s("name"), "new");
    EXPECT_EQ(table("t_list")[1].s(), "second");
    EXPECT_TRUE(table("t_empty").isNull());
    EXPECT_TRUE(table("no such table")[1]["field"].isNull());

    for (const char* damaged : {"", "\x0A\x0B\x01\x01", "<html>"})
        EXPECT_FALSE(Definitions::onResCompleteHandlerOBJ(damaged)) << damaged;
}

// The table "robot" has the sentences of monsters and NPCs. They are said in turn.
TEST(Tables, SentencesOfANpcComeInTurn) {
    Value npc = Value::object({{"words", "one|two"}});
    ASSERT_TRUE(
        Definitions::onResCompleteHandlerOBJ(writeAmf(Value::object({{"robot", Value::object({{"9", npc}})}}))));
    for (const char* sentence : {"one", "two", "one"}) EXPECT_EQ(getSpeakWord("9", false), sentence);
    EXPECT_EQ(getSpeakWord("9", true), "") << "the NPC has no sentences for a fight";
}

// Rows are sorted by their ids, whatever their order in the file is. Columns of a row keep their order.
TEST(Tables, RowsStandByTheirIdsHoweverTheFileHasThem) {
    auto tableAfter = [](std::string_view json) {
        EXPECT_TRUE(Definitions::onResCompleteHandlerOBJ(writeAmf(*parseJson(json))));
        return toJson(table("t_order"));
    };
    EXPECT_EQ(tableAfter(R"({"t_order":{"b":1,"10":{"3":1,"2":1},"a":1,"9":{"name":1,"id":9}}})"),
              R"({"9":{"name":1,"id":9},"10":{"2":1,"3":1},"b":1,"a":1})");
    EXPECT_EQ(tableAfter(R"({"t_order":{"4":4,"10":5}})"), R"({"4":4,"9":{"name":1,"id":9},"10":5,"b":1,"a":1})");
}

// A file of texts has lines such as "90001=text". Code gets a text by its id, which can be a word as well.
TEST(Language, TextsAreFoundByNumbersAndWords) {
    ASSERT_TRUE(
        ErrorUtil::init("\xEF\xBB\xBF# a heading\r\n 90001 =  a=b\\nc\\d \r\n\n-90002=no\n尾 = x\n90003=\n"
                        "90004={1} of {0}, {2}"));
    EXPECT_EQ(language(90001), "a=b\nc\\d");
    EXPECT_EQ(language(-90002), "no");
    EXPECT_EQ(language("尾"), "x");
    expectLog("there is no text,90003");
    expectLog("there is no text,90009");
    EXPECT_EQ(language(90003), "90003") << "an empty text is shown as its id";
    EXPECT_EQ(language(90009), "90009") << "a missing text is shown as its id";
    EXPECT_EQ(language(90004, "{1}", 3), "3 of {1}, {2}")
        << "the value \"{1}\" itself isn't replaced by the next value";
    EXPECT_FALSE(ErrorUtil::init("<html>"));
    // A file in UTF-16.
    EXPECT_TRUE(
        ErrorUtil::init(std::string("\xFF\xFE"
                                    "9\0"
                                    "=\0"
                                    "\x29\x59",
                                    8)));
    EXPECT_EQ(language(9), "天");
    ErrorUtil::langs = {};
    ErrorUtil::isLoaded = false;
}

// Makes a file of banned words in the form in which the client downloads it: a name, and the compressed words.
std::string wordFile(const std::string& words, const std::string& name = "data.xml") {
    std::string record = GZIPBytesEncoder::compressToByteArray(words);
    return bigEndian(name.size(), 2) + name + bigEndian(record.size()) + record;
}

// The file has a banned word or a regular expression in each line. Two of the expressions are invalid and are logged.
// Without being in the file, numbers of mobile phones and names of accounts are banned, too.
TEST(WordFilter, PutsStarsInPlaceOfWhatPlayersMayNotShow) {
    expectLog("no pattern: (");
    expectLog("no pattern: 加++");
    ASSERT_TRUE(FilterText::init(
        wordFile("坏词\r\nzqx\n\n(\nq.q9\n坏蛋 \nno way\n  \nwww.*com\n加++\n[GM]\n...\n\\d[\\u4e00-\\u4e03]号\n")));
    // The text that a player writes, and the filtered text that other players read. The filter also removes blanks.
    const std::pair<const char*, const char*> cases[] = {
        {"", ""},
        {"你 好\t吗", "你好吗"},
        {"大坏 蛋，坏词！坏", "大**，**！坏"},
        {"ZQX and zQx", "***and***"},  // capital letters don't matter
        {"QxQ9", "****"},
        {"No way!", "*****!"},
        {"加油GM", "加油GM"},  // "[GM]" is only searched for in texts with a bracket
        {"[gm]", "[**]"},
        {"第1七号", "第***"},
        {"abc def", "******"},  // could be the name of an account: six letters or digits
        {"a1234", "a1234"},     // too short for the name of an account
        {"打13812345678", "打***********"},
        {"看wwwtaobao8·com吧", "看**************吧"},
        {"12812345678", "12812345678"},  // no phone number begins with 12
    };
    for (const auto& [text, shown] : cases) {
        EXPECT_EQ(FilterText::getFilterStr(text), shown);
        bool isBanned = std::string(shown).find('*') != std::string::npos;
        EXPECT_EQ(FilterText::validate(text), isBanned) << text;
    }
}

// A second file gives points to words. Scripts ask for the sum of a text, for example to find advertisements.
TEST(WordFilter, AddsUpThePointsOfAText) {
    ASSERT_TRUE(
        FilterText::init(wordFile("<l><i><r>gold</r><p>3</p></i><i><r>sell.*</r><p>0.5</p></i></l>", "bus.xml")));
    EXPECT_EQ(FilterText::getPoint("who SELLS gold"), 3 + 0.5);
}

TEST(WordFilter, RefusesDamagedFiles) {
    EXPECT_FALSE(FilterText::init(wordFile("<l", "bus.xml")));
    std::string file = wordFile("zqx");
    EXPECT_FALSE(FilterText::init(""));
    EXPECT_FALSE(FilterText::init(file.substr(0, file.size() - 9)));
    EXPECT_FALSE(GZIPBytesEncoder::uncompressToByteArray("\x1F\x8B\x08\x00 a gzip file"));
}

}  // namespace
