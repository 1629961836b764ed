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

TEST(ServerClock, GoesOnFromTheLatestStampAndShowsTheTimeOfTheServers) {
    GlobalConfig::serverTime(1'700'000'000'000);
    CacheTimer::stamp(CacheTimer::time + 2500);
    EXPECT_EQ(GlobalConfig::serverTime(), 1'700'000'002'500);
    EXPECT_EQ(GlobalConfig::cipherTime(), 1'700'000'000);
    GlobalConfig::serverTime(1'700'000'001'000);
    EXPECT_EQ(GlobalConfig::serverTime(), 1'700'000'002'500) << "a stamp from a slow line doesn't turn it back";
    EXPECT_EQ(GlobalConfig::daojishi(1'700'000'092), 90);
    Calendar now = GlobalConfig::getDate();  // 2023-11-14 22:13:22 in Greenwich
    EXPECT_EQ(now.month * 100 + now.day, 1115);
    EXPECT_EQ(now.hours * 10000 + now.minutes * 100 + now.seconds, 61322);
    EXPECT_EQ(now.weekDay, 3);
    EXPECT_EQ(dayStart(20231115), 1'699'977'600'000);
    GlobalConfig::restTime();
    EXPECT_EQ(GlobalConfig::cipherTime(), 0);
    EXPECT_EQ(GlobalConfig::serverTime(), 1'700'000'002'500) << "the link is lost, and no time";
}

TEST(Tables, ComeFromPackedAndPlainFilesAndLaterRowsReplaceEarlierOnes) {
    Value rows = Value::object({{"7", Value::object({{"name", "seven"}})}, {"8", Value::object({{"name", "eight"}})}});
    Value file = Value::object({{"timeStamp", 1'700'000'000'000.0}, {"_name", "abc"}, {"t_test", rows}});
    ASSERT_TRUE(Definitions::onResCompleteHandlerOBJ(deflate(writeAmf(file), Deflate::Raw)));
    EXPECT_EQ(Definitions::v, "2023-11-15 6:13:20 abc");
    EXPECT_EQ(table("t_test")[7].s("name"), "seven");
    Value second = Value::object({{"t_test", Value::object({{"8", Value::object({{"name", "new"}})}})},
                                  {"t_list", std::vector<Value>{"first", "second"}},
                                  {"t_empty", Value::object()}});
    ASSERT_TRUE(Definitions::onResCompleteHandlerOBJ(writeAmf(second)));
    EXPECT_EQ(table("t_test")["7"].s("name") + table("t_test")["8"].s("name"), "sevennew");
    EXPECT_EQ(table("t_list")[1].s(), "second");
    EXPECT_TRUE(table("t_empty").isNull() && table("no such table")[1]["field"].isNull());
    Value speaker = Value::object({{"words", "one|two"}});
    ASSERT_TRUE(
        Definitions::onResCompleteHandlerOBJ(writeAmf(Value::object({{"robot", Value::object({{"9", speaker}})}}))));
    std::string said;
    for (int i = 0; i < 3; ++i) said += getSpeakWord("9", false);
    EXPECT_EQ(said + getSpeakWord("9", true), "onetwoone");
    for (const char* damaged : {"", "\x0A\x0B\x01\x01", "<html>"})
        EXPECT_FALSE(Definitions::onResCompleteHandlerOBJ(damaged)) << damaged;
}

TEST(Tables, RowsStandByTheirIdsHoweverTheFileHasThem) {
    auto read = [](std::string_view json) {
        EXPECT_TRUE(Definitions::onResCompleteHandlerOBJ(writeAmf(*parseJson(json))));
        return toJson(table("t_order"));
    };
    EXPECT_EQ(read(R"({"t_order":{"b":1,"10":{"3":1,"2":1},"a":1,"9":{"name":1,"id":9}}})"),
              R"({"9":{"name":1,"id":9},"10":{"2":1,"3":1},"b":1,"a":1})");
    EXPECT_EQ(read(R"({"t_order":{"4":4,"10":5}})"), R"({"4":4,"9":{"name":1,"id":9},"10":5,"b":1,"a":1})");
}

TEST(Language, TextsAreFoundByNumbersAndWords) {
    ASSERT_TRUE(
        ErrorUtil::init("\xEF\xBB\xBF# a heading\r\n 90001 =  a=b\\nc\\d \r\n\n-90002=no\n尾 = x\n90003=\n"
                        "90004={1} of {0}, {2}"));
    EXPECT_EQ(language(90001), "a=b\nc\\d");
    EXPECT_EQ(language(-90002) + language("尾"), "nox");
    expectLog("there is no text,90003");
    expectLog("there is no text,90009");
    EXPECT_EQ(language(90003) + language(90009), "9000390009") << "a missing text shows as its id";
    EXPECT_EQ(language(90004, "{1}", 3), "3 of {1}, {2}") << "names of players may look like places";
    EXPECT_FALSE(ErrorUtil::init("<html>"));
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

// A file of the banned words as the client gets it.
std::string wordFile(const std::string& words, const std::string& name = "data.xml") {
    std::string record = GZIPBytesEncoder::compressToByteArray(words);
    return bigEndian(name.size(), 2) + name + bigEndian(record.size()) + record;
}

TEST(WordFilter, PutsStarsInPlaceOfWhatPlayersMayNotShow) {
    expectLog("no pattern: (");
    expectLog("no pattern: 加++");
    ASSERT_TRUE(FilterText::init(
        wordFile("坏词\r\nzqx\n\n(\nq.q9\n坏蛋 \nno way\n  \nwww.*com\n加++\n[GM]\n...\n\\d[\\u4e00-\\u4e03]号\n")));
    const std::pair<const char*, const char*> cases[] = {
        {"", ""},
        {"你 好\t吗", "你好吗"},
        {"大坏 蛋，坏词！坏", "大**，**！坏"},
        {"ZQX and zQx", "***and***"},
        {"QxQ9", "****"},
        {"No way!", "*****!"},
        {"加油GM", "加油GM"},
        {"[gm]", "[**]"},
        {"第1七号", "第***"},
        {"abc def", "******"},
        {"a1234", "a1234"},
        {"打13812345678", "打***********"},
        {"看wwwtaobao8·com吧", "看**************吧"},
        {"12812345678", "12812345678"},
    };
    for (const auto& [text, shown] : cases) {
        EXPECT_EQ(FilterText::getFilterStr(text), shown);
        EXPECT_EQ(FilterText::validate(text), std::string(shown).find('*') != std::string::npos) << text;
    }
    ASSERT_TRUE(
        FilterText::init(wordFile("<l><i><r>gold</r><p>3</p></i><i><r>sell.*</r><p>0.5</p></i></l>", "bus.xml")));
    EXPECT_EQ(FilterText::getPoint("who SELLS gold"), 3.5);
    EXPECT_FALSE(FilterText::init(wordFile("<l", "bus.xml")));
    std::string file = wordFile("zqx");
    EXPECT_FALSE(FilterText::init("")) << "a missing file is no empty one";
    EXPECT_FALSE(FilterText::init(file.substr(0, file.size() - 9)));
    EXPECT_FALSE(GZIPBytesEncoder::uncompressToByteArray("\x1F\x8B\x08\x00 a gzip file"));
}

}  // namespace
