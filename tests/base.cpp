#include "base/bytes.h"
#include "base/clock.h"
#include "base/files.h"
#include "base/listeners.h"
#include "base/Log.h"
#include "base/number.h"
#include "base/owner.h"
#include "base/text.h"
#include "base/timers.h"
#include "base/value.h"
#include "folders.h"
#include "log.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <limits>

namespace {

constexpr EventOf<> changed{"changed"};
constexpr EventOf<int> moved{"moved"};
constexpr EventOf<std::string, std::optional<int>> renamed{"renamed"};

struct Counter : Owner {
    int calls = 0, sum = 0;
    std::string last;
    void count() { ++calls; }
    void add(int n) {
        ++calls;
        sum += n;
    }
    void name(const std::string& text, std::optional<int> n) { last = text + std::to_string(n.value_or(-1)); }
};

struct Bus : testing::Test {
    ~Bus() override {
        removeAllEvents();
        TimerManager::dispose();
        buryDead();
    }
    static void passTime(int milliseconds) {
        CacheTimer::stamp(CacheTimer::time + milliseconds);
        TimerManager::pass();
    }
};

TEST_F(Bus, ListenersHearOnceInOrderAndFallSilentWithTheirOwner) {
    Counter a;
    auto b = make<Counter>();
    a.addEvent(changed, &Counter::count);
    a.addEvent(changed, &Counter::count);
    b->addEvent(changed, &Counter::count);
    SendEvent(changed);
    EXPECT_EQ(a.calls, 1);
    EXPECT_EQ(b->calls, 1);
    Counter* gone = b.get();
    b.reset();
    SendEvent(changed);
    EXPECT_EQ(gone->calls, 1) << "it lives until the frame ends, and hears nothing any more";
    EXPECT_EQ(a.calls, 2);
}

TEST_F(Bus, ArgumentsConvertAndMayBeLeftOut) {
    Counter a;
    a.addEvent(moved, &Counter::add);
    a.addEvent(renamed, &Counter::name);
    SendEvent(moved, 2.0);
    SendEvent(moved, 'a');
    EXPECT_EQ(a.sum, 99);
    SendEvent(renamed, "x", 5);
    EXPECT_EQ(a.last, "x5");
    SendEvent(renamed, std::string("y"));
    EXPECT_EQ(a.last, "y-1");
    a.addEvent(renamed, &Counter::count);  // needn't know what it carries
    SendEvent(renamed, "z", 1);
    EXPECT_EQ(a.calls, 3);
}

TEST_F(Bus, OneFailingListenerDoesNotStopTheNext) {
    Counter a;
    expectLog("changed: expected");
    a.addEvent(changed, [] { throw std::runtime_error("expected"); });
    a.addEvent(changed, &Counter::count);
    SendEvent(changed);
    EXPECT_EQ(a.calls, 1);
}

TEST_F(Bus, AListenerMayAddOthersOrClearTheBusThatCallsIt) {
    Counter a;
    a.addEvent(changed, [a = &a] { a->addEvent(changed, &Counter::count); });
    a.addEvent(changed, [] { removeAllEvents(); });
    SendEvent(changed);
    EXPECT_EQ(a.calls, 1) << "it came while they ran, so it is called, also after the clearing";
    SendEvent(changed);
    EXPECT_EQ(a.calls, 1);
}

TEST_F(Bus, AListenerThatLeavesAndComesAgainHearsOnce) {
    struct Restless : Counter {
        Listeners steps;
        void follow() {
            count();
            steps.remove(then(&Restless::follow));
            if (calls < 9) steps.add(then(&Restless::follow));
        }
    } follower;
    follower.steps.add(follower.then(&Restless::follow));
    for (int times : {1, 2}) {
        follower.steps.send("step");
        EXPECT_EQ(follower.calls, times);
    }
}

TEST_F(Bus, ATimerGoesByItsCode) {
    Counter a;
    a.doLoop(1000, &Counter::count);
    a.doLoop(500, &Counter::count);
    EXPECT_EQ(TimerManager::count(), 1);
    passTime(500);
    EXPECT_EQ(a.calls, 1);
    a.doFrameOnce(2, &Counter::count);
    passTime(5000);
    EXPECT_EQ(a.calls, 1);
    passTime(1);
    EXPECT_EQ(a.calls, 2);
    a.doOnce(0, &Counter::count);
    EXPECT_EQ(a.calls, 3);
    EXPECT_EQ(TimerManager::count(), 0);
}

TEST_F(Bus, ALateLoopCatchesUpAndAnActivatedOneDoesNot) {
    Counter a;
    a.doLoop(100, &Counter::count);
    passTime(450);
    EXPECT_EQ(a.calls, 4);
    CacheTimer::stamp(CacheTimer::time + 1000);
    TimerManager::activate();
    TimerManager::pass();
    EXPECT_EQ(a.calls, 5);
    passTime(99);
    EXPECT_EQ(a.calls, 5);
}

TEST_F(Bus, ATimerMayEndItselfOrAnother) {
    expectLog("timer: expected");
    Counter a, b;
    a.doLoop(10, [a = &a] {
        a->clearTimer(&Counter::count);
        ++a->calls;
    });
    a.doOnce(10, &Counter::count);
    b.doOnce(10, [] { throw std::runtime_error("expected"); });
    b.doOnce(10, &Counter::count);
    passTime(10);
    EXPECT_EQ(a.calls, 1);
    EXPECT_EQ(b.calls, 1);
}

TEST(Value, ReadsWithDefaults) {
    Value row =
        Value::object({{"name", "剑"}, {"lvl", "30"}, {"open", "false"}, {"parts", std::vector<Value>{1, 2.5}}});
    EXPECT_EQ(row.s("name"), "剑");
    EXPECT_EQ(row.i("lvl"), 30);
    EXPECT_FALSE(row.b("open", true));
    EXPECT_FALSE(row.b("none"));
    EXPECT_EQ(row["parts"][1].d(), 2.5);
    EXPECT_EQ(row["parts"].i("x", 7), 7);
    EXPECT_TRUE(row["parts"][9]["deeper"].isNull());
    EXPECT_EQ(row.s("none", "-"), "-");
}

TEST(Value, CopiesAreIndependent) {
    Value a = Value::object();
    for (int i = 0; i < 1000; ++i) a.set(std::to_string(i), i);
    Value b = a;
    b.set("5", "changed");
    b.erase("6");
    EXPECT_EQ(a.i("5"), 5);
    EXPECT_EQ(a[6].i(), 6);
    EXPECT_EQ(b.s("5"), "changed");
    EXPECT_EQ(b[999].i(), 999);
    EXPECT_EQ(b.size(), 999u);
    EXPECT_EQ(b.fields()[6].name(), "7") << "the order stays";
}

TEST(Value, JsonRoundTripAndRefusals) {
    std::string text = R"({"port":20100,"res":"http://a/","list":[1,2.5,true,null],"名":"值"})";
    auto value = parseJson("\xEF\xBB\xBF" + text);
    ASSERT_TRUE(value);
    EXPECT_EQ(toJson(*value), text);
    EXPECT_EQ(toJson(1e300), "1e+300") << "too large for a whole number";
    for (const char* bad : {"", "{", "[1,]", "{\"a\":\"\xff\"}"}) EXPECT_FALSE(parseJson(bad)) << bad;
    EXPECT_FALSE(parseJson(std::string(100000, '[')));
}

TEST(Number, CutsWithoutSurprises) {
    EXPECT_EQ(toInt(std::nan("")), 0);
    EXPECT_EQ(toInt(1e300), std::numeric_limits<int32_t>::max());
    EXPECT_EQ(toInt(-2.9), -2);
    EXPECT_EQ(divide(5, 0), 0);
    EXPECT_EQ(divide(std::numeric_limits<int32_t>::min(), -1), std::numeric_limits<int32_t>::min());
    EXPECT_EQ(toNumber("0xFFC617"), 0xFFC617);
    EXPECT_EQ(toNumber(" -12.5px"), -12.5);
    EXPECT_EQ(toNumber("px", 3), 3);
    for (const char* word : {"info", "nan", "-", "--5"}) EXPECT_EQ(toNumber(word, 3), 3) << word;
    EXPECT_EQ(numberText(0.1), "0.1");
    EXPECT_EQ(numberText(-3e9), "-3000000000");
    EXPECT_EQ(numberText(2.5e19) + numberText(1e15), "250000000000000000001000000000000000");
    EXPECT_EQ(numberText(0.00001), "0.00001");
    for (int64_t id : {int64_t{0}, int64_t{35}, int64_t{9007199254740993}, std::numeric_limits<int64_t>::min()})
        EXPECT_EQ(idFromText(idText(id)), id);
    EXPECT_NE(idText(9007199254740993), idText(9007199254740992));
}

TEST(Text, BrokenBytesDoNotStopAWalk) {
    EXPECT_EQ(characters("a剑😀\xff\xe5z"), U"a剑😀\uFFFD\uFFFDz");
    EXPECT_EQ(characters("\xc0\x80\xed\xa0\x80").find(U'\0'), std::u32string::npos);
    EXPECT_EQ(unitLength("剑😀"), 3u);
    std::string back;
    for (char32_t c : characters("a剑😀é")) appendCharacter(back, c);
    EXPECT_EQ(back, "a剑😀é");
    EXPECT_EQ(split("a,,b", ',').size(), 3u);
    EXPECT_EQ(replaceAll("a{0}b{0}", "{0}", "{0}x"), "a{0}xb{0}x");
}

struct Files : testing::Test {
    std::string root = newFolder("files");
    ~Files() override { removeTree(root); }
};

TEST_F(Files, NoPathLeadsOutside) {
    EXPECT_EQ(safeJoin("/r", "assets/a.txt"), "/r/assets/a.txt");
    for (std::string_view bad : std::vector<std::string_view>{"", "/etc/passwd", "..", "a/../../b", "./a", "a//b", "a/",
                                                              "a\\..\\b", std::string_view("a\0b", 3)})
        EXPECT_FALSE(safeJoin("/r", bad)) << bad;
    writeFile(root + "/inside/file", "x");
    std::filesystem::create_symlink("/etc", root + "/link");
    EXPECT_FALSE(safeJoin(root, "link/passwd"));
    EXPECT_FALSE(isPlainName("a/b"));
    EXPECT_TRUE(isPlainName("s1.game-2_x"));
}

TEST_F(Files, WritingReplacesWholeFilesOnly) {
    std::string path = root + "/a/b/c.txt";
    EXPECT_TRUE(writeFile(path, "first"));
    EXPECT_TRUE(writeFile(path, std::string(100000, 'x')));
    EXPECT_EQ(readFile(path)->size(), 100000u);
    EXPECT_EQ(listFolder(root + "/a/b"), std::vector<std::string>{"c.txt"});
    EXPECT_FALSE(writeFile(path + "/below-a-file", "x"));
    EXPECT_FALSE(readFile(root + "/a"));
    EXPECT_FALSE(readFile(root + "/none"));
}

struct Item {
    int32_t id = 0;
    std::string name;
    bool operator==(const Item&) const = default;
};
struct Record {
    int64_t id = 0;
    int16_t x = 0;
    std::vector<Item> items;
    ShortList<uint8_t> flags;
    bool hasGuild = false;
    std::string guild;
    template <class Stream> void body(Stream& s) {
        s(id, x, items, flags, hasGuild);
        if (hasGuild) s(guild);
    }
};

TEST(Bytes, ArraysHaveNoCount) {
    struct Points {
        int32_t all = 0;
        std::array<int16_t, 3> parts{};
    };
    Writer writer;
    writer.put(Points{7, {1, 2, 3}});
    EXPECT_EQ(writer.bytes.size(), 10u);
    Reader reader(writer.bytes);
    EXPECT_EQ(reader.get<Points>().parts, (std::array<int16_t, 3>{1, 2, 3}));
}

TEST(Bytes, OneDeclarationReadsAndWrites) {
    Record record{-2, 300, {{1, "剑"}, {2, ""}}, {7, 8}, true, "帮"};
    Writer writer;
    writer.put(record);
    EXPECT_EQ(writer.bytes.substr(0, 14), std::string("\xfe\xff\xff\xff\xff\xff\xff\xff\x2c\x01\x02\0\0\0", 14));
    Reader reader(writer.bytes);
    auto back = reader.get<Record>();
    EXPECT_EQ(back.items, record.items);
    EXPECT_EQ(back.flags, record.flags);
    EXPECT_EQ(back.guild, "帮");
    EXPECT_EQ(reader.left(), 0u);
    EXPECT_FALSE(reader.ranOut());

    Reader cut(std::string_view(writer.bytes).substr(0, 20));
    EXPECT_EQ(cut.get<Record>().guild, "");
    EXPECT_TRUE(cut.ranOut());
    Reader lie(std::string_view("\xff\xff\xff\x7f", 4));
    EXPECT_TRUE(lie.get<std::vector<Item>>().empty());
}

std::string lastLine;

struct Bag {
    void open() { Log::warn("lost", 3, true, 1.5); }
};

TEST(Log, ALineTellsWhereItComesFrom) {
    auto* before = std::exchange(Log::send, [](Log::Severity, const std::string& line) { lastLine = line; });
    Bag().open();
    Log::send = before;
    EXPECT_EQ(lastLine.substr(10), "[Bag:" + std::to_string(__LINE__ - 7) + "][open]lost,3,true,1.5");
    int level = std::exchange(Log::level, 0);
    testing::internal::CaptureStdout();
    Log::log("quiet");
    Log::level = level;
    Log::log("loud");
    EXPECT_NE(testing::internal::GetCapturedStdout().find("]loud\n"), std::string::npos);
}

}  // namespace
