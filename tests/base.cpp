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

// A listener for the events above, and for timers.
struct Counter : Owner {
    int calls = 0, sum = 0;
    std::string lastName;
    void count() { ++calls; }
    void add(int n) {
        ++calls;
        sum += n;
    }
    void rename(const std::string& name, std::optional<int> n) { lastName = name + std::to_string(n.value_or(-1)); }
};

// For tests of timers, and of events that any code can send and listen to. Removes them all after each test.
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

TEST_F(Bus, AListenerIsCalledOnceUntilItsOwnerIsReleased) {
    Counter a;
    auto b = make<Counter>();
    a.addEvent(changed, &Counter::count);
    a.addEvent(changed, &Counter::count);  // the same listener again
    b->addEvent(changed, &Counter::count);
    SendEvent(changed);
    EXPECT_EQ(a.calls, 1);
    EXPECT_EQ(b->calls, 1);
    Counter* released = b.get();  // a released owner is deleted at the end of the frame
    b.reset();
    SendEvent(changed);
    EXPECT_EQ(released->calls, 1);
    EXPECT_EQ(a.calls, 2);
}

// The arguments of an event are converted to the types in its declaration. Optional arguments may be missing.
TEST_F(Bus, ArgumentsConvertAndMayBeLeftOut) {
    Counter a;
    a.addEvent(moved, &Counter::add);
    a.addEvent(renamed, &Counter::rename);
    SendEvent(moved, 2.0);
    SendEvent(moved, 'a');
    EXPECT_EQ(a.sum, 2 + 'a');
    SendEvent(renamed, "x", 5);
    EXPECT_EQ(a.lastName, "x5");
    SendEvent(renamed, std::string("y"));
    EXPECT_EQ(a.lastName, "y-1");
    a.addEvent(renamed, &Counter::count);  // a listener may ignore the arguments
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
    EXPECT_EQ(a.calls, 1) << "a listener that was added during the event is still called, also after the clearing";
    SendEvent(changed);
    EXPECT_EQ(a.calls, 1);
}

// A listener that removes itself and adds itself again during an event isn't called a second time for this event.
TEST_F(Bus, AListenerThatLeavesAndComesAgainHearsOnce) {
    struct Readding : Counter {
        Listeners listeners;
        void listen() {
            count();
            listeners.remove(then(&Readding::listen));
            if (calls < 9) listeners.add(then(&Readding::listen));
        }
    } a;
    a.listeners.add(a.then(&Readding::listen));
    for (int events : {1, 2}) {
        a.listeners.send("event");
        EXPECT_EQ(a.calls, events);
    }
}

// An owner has one timer for each of its functions. Starting another one for the same function replaces it.
TEST_F(Bus, AFunctionHasOneTimer) {
    Counter a;
    a.doLoop(1000, &Counter::count);
    a.doLoop(500, &Counter::count);
    EXPECT_EQ(TimerManager::count(), 1);
    passTime(500);
    EXPECT_EQ(a.calls, 1);
    // The new timer counts frames instead of milliseconds: it calls the function in the second frame from now.
    a.doFrameOnce(2, &Counter::count);
    passTime(5000);
    EXPECT_EQ(a.calls, 1);
    passTime(1);
    EXPECT_EQ(a.calls, 2);
    a.doOnce(0, &Counter::count);  // a time of 0 calls the function at once
    EXPECT_EQ(a.calls, 3);
    EXPECT_EQ(TimerManager::count(), 0);
}

// A timer that is late is called once for each period that has passed, but not for the time in which the game was in
// the background.
TEST_F(Bus, ALateLoopCatchesUpAndAnActivatedOneDoesNot) {
    Counter a;
    a.doLoop(100, &Counter::count);
    passTime(450);
    EXPECT_EQ(a.calls, 4);
    // The game comes back after a second in the background.
    CacheTimer::stamp(CacheTimer::time + 1000);
    TimerManager::activate();
    TimerManager::pass();
    EXPECT_EQ(a.calls, 5) << "one call instead of ten";
    passTime(99);
    EXPECT_EQ(a.calls, 5);
}

// The callback of a timer can remove another timer that is due in the same moment. An exception in a callback
// doesn't stop the others.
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

// The functions s(), i(), d() and b() read a field as text, whole number, real number or truth value. A missing
// field has the given default, or else an empty value.
TEST(Value, ReadsWithDefaults) {
    // Numbers and truth values may be stored as text.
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

// Copies share their memory until one of them is changed.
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

// Numbers that are too large, a division by 0 and texts that aren't numbers have a defined result, such as 0 or a given
// default.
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
    EXPECT_EQ(numberText(2.5e19), "25000000000000000000");
    EXPECT_EQ(numberText(1e15), "1000000000000000");
    EXPECT_EQ(numberText(0.00001), "0.00001");

    // Ids have 64 bits, more than a double can hold exactly.
    for (int64_t id : {int64_t{0}, int64_t{35}, int64_t{9007199254740993}, std::numeric_limits<int64_t>::min()})
        EXPECT_EQ(idFromText(idText(id)), id);
    EXPECT_NE(idText(9007199254740993), idText(9007199254740992));
}

// characters() splits a text in UTF-8 into its characters. Each invalid byte becomes the character U+FFFD.
TEST(Text, BrokenBytesDoNotStopAWalk) {
    EXPECT_EQ(characters("a剑😀\xff\xe5z"), U"a剑😀\uFFFD\uFFFDz");
    EXPECT_EQ(characters("\xc0\x80\xed\xa0\x80").find(U'\0'), std::u32string::npos) << "invalid codes of 0 and D800";
    EXPECT_EQ(unitLength("剑😀"), 3u) << "in UTF-16, where the second character takes two units";
    std::string copy;
    for (char32_t c : characters("a剑😀é")) appendCharacter(copy, c);
    EXPECT_EQ(copy, "a剑😀é");
    EXPECT_EQ(split("a,,b", ',').size(), 3u);
    EXPECT_EQ(replaceAll("a{0}b{0}", "{0}", "{0}x"), "a{0}xb{0}x");
}

struct Files : testing::Test {
    std::string root = newFolder("files");
    ~Files() override { removeTree(root); }
};

// safeJoin() refuses every path that could lead out of the folder.
TEST_F(Files, NoPathLeadsOutside) {
    EXPECT_EQ(safeJoin("/r", "assets/a.txt"), "/r/assets/a.txt");
    const std::string_view refusedPaths[] = {
        "", "/etc/passwd", "..", "a/../../b", "./a", "a//b", "a/", "a\\..\\b", std::string_view("a\0b", 3)};
    for (std::string_view path : refusedPaths) EXPECT_FALSE(safeJoin("/r", path)) << path;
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

// Two records as the server sends them. The function body() lists the fields for reading and for writing.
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

// A std::vector is sent with the number of its elements, a std::array without it, because both sides know its size.
TEST(Bytes, ArraysHaveNoCount) {
    struct Points {
        int32_t all = 0;
        std::array<int16_t, 3> parts{};
    };
    Writer writer;
    writer.put(Points{7, {1, 2, 3}});
    EXPECT_EQ(writer.bytes.size(), 4u + 3 * 2u);
    Reader reader(writer.bytes);
    EXPECT_EQ(reader.get<Points>().parts, (std::array<int16_t, 3>{1, 2, 3}));
}

// The function body() of a record lists its fields. Reader and Writer both use it.
TEST(Bytes, OneDeclarationReadsAndWrites) {
    Record record{-2, 300, {{1, "剑"}, {2, ""}}, {7, 8}, true, "帮"};
    Writer writer;
    writer.put(record);
    const std::string idBytes("\xfe\xff\xff\xff\xff\xff\xff\xff", 8), xBytes("\x2c\x01", 2),
        countBytes("\x02\0\0\0", 4);
    EXPECT_EQ(writer.bytes.substr(0, 14), idBytes + xBytes + countBytes);
    Reader reader(writer.bytes);
    auto copy = reader.get<Record>();
    EXPECT_EQ(copy.items, record.items);
    EXPECT_EQ(copy.flags, record.flags);
    EXPECT_EQ(copy.guild, "帮");
    EXPECT_EQ(reader.left(), 0u);
    EXPECT_FALSE(reader.ranOut());

    Reader truncated(std::string_view(writer.bytes).substr(0, 20));
    EXPECT_EQ(truncated.get<Record>().guild, "");
    EXPECT_TRUE(truncated.ranOut());
    Reader hugeCount(std::string_view("\xff\xff\xff\x7f", 4));
    EXPECT_TRUE(hugeCount.get<std::vector<Item>>().empty()) << "the bytes announce two billion items, but have none";
}

std::string lastLine;

struct Bag {
    static constexpr int openLine = __LINE__ + 1;
    void open() { Log::warn("lost", 3, true, 1.5); }
};

// A line of the log has the time, the file, the line and the function of the call, and the values that were passed.
TEST(Log, ALineTellsWhereItComesFrom) {
    auto* sendBefore = std::exchange(Log::send, [](Log::Severity, const std::string& line) { lastLine = line; });
    Bag().open();
    Log::send = sendBefore;
    constexpr size_t timeLength = 10;
    EXPECT_EQ(lastLine.substr(timeLength), "[Bag:" + std::to_string(Bag::openLine) + "][open]lost,3,true,1.5");

    int levelBefore = std::exchange(Log::level, 0);
    testing::internal::CaptureStdout();
    Log::log("not written at level 0");
    Log::level = levelBefore;
    Log::log("written");
    EXPECT_NE(testing::internal::GetCapturedStdout().find("]written\n"), std::string::npos);
}

}  // namespace
