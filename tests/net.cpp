#include "base/clock.h"
#include "base/timers.h"
#include "config/GlobalConfig.h"
#include "config/Setting.h"
#include "log.h"
#include "login/messages.h"
#include "net/BaseControl.h"
#include "net/NetConfig.h"
#include "patiently.h"

#include <gtest/gtest.h>

#include <list>
#include <thread>

namespace {

// Numbers of messages. An answer has the number of its command plus 400,000.
constexpr int32_t commandId = 100304, answerId = 500304, pushId = 800006, enterSceneId = 100018;
constexpr int32_t heartbeatId = 999999, heartbeatAnswerId = 999998;

// The bytes that a text of hexadecimal digits stands for.
std::string bytes(std::string_view hex) {
    std::string text;
    for (size_t i = 0; i < hex.size(); i += 2)
        text += static_cast<char>(std::stoi(std::string(hex.substr(i, 2)), nullptr, 16));
    return text;
}

// The body of a message with these values.
template <class... T> std::string body(const T&... values) {
    Writer writer;
    (writer.put(values), ...);
    return writer.bytes;
}

// The frames in this list were encrypted by another program, so they prove that the encryption is the one that servers
// use. The client must read `message` from each of them, and also from the frame that it writes for this message
// itself.
TEST(Frames, AreAsDescribed) {
    struct {
        const char* name;
        const char* frame;
        Message message;
    } cases[] = {
        {"a head alone", "2400fc98372600a2deae3028664fff0108ed3ceb72a4766f10d8d204000000105e5f2f2f0d0a", {{999999}}},
        {"a refusal",
         "2400b336844baf8f3ffbbf9934c4c32b34c4b8cf471d4027c5320000000000105e5f2f2f0d0a",
         {{500002, 0, 1, 0, 0, -1103}}},
        {"four numbers",
         "40001433797025098743279efb12211cffca14c2145a3a2a2e3cd204000000105e5f08f45ba1c43d6c0fbd43e53af1b90faa14dae4abf"
         "f"
         "ff000000105e5f2f2f0d0a",
         {{commandId}, std::string_view("\7\0\0\0\1\0\0\0\0\0\0\0\xff\xff\xff\xff", 16)}},
        {"a list, filled up to whole words",
         "4800527b20af5235df76e3184248103077c84b3cbe6d46ec7aeb00000000010000000e32267b2a7b8c14ae3a8ffcfb91bc0f5a7b4ca43"
         "5"
         "4fac55b36cf47b00000000010000002f2f0d0a",
         {{500001}, std::string_view("\1\0\0\0\xfe\xff\xff\xff\xff\xff\xff\xff\x09\0云中鹤\0", 24)}},
    };
    for (const auto& [name, hex, expected] : cases) {
        SCOPED_TRACE(name);
        std::string theirs = bytes(hex), ours;
        ASSERT_TRUE(writeFrame(ours, expected, 1600000000));
        EXPECT_EQ(ours.size(), theirs.size());
        EXPECT_EQ(ours.substr(0, 2), theirs.substr(0, 2));
        EXPECT_EQ(ours.substr(30, 4), bytes("00105e5f")) << "the time isn't encrypted";
        for (std::string_view arrived : {std::string_view(theirs), std::string_view(ours)}) {
            FrameReader reader;
            Message message;
            ASSERT_TRUE(reader.next(arrived, message));
            EXPECT_TRUE(std::ranges::equal(message.head, expected.head));
            EXPECT_EQ(message.body, expected.body);
            EXPECT_TRUE(arrived.empty());
        }
    }
}

// Damaged frames lie between the valid ones. The reader skips them and finds all valid frames, in whatever pieces the
// bytes arrive.
TEST(Frames, OnlySoundOnesCountAndNoneIsLost) {
    std::string good, other, stream;
    writeFrame(good, {{answerId}, "body"}, 0);
    writeFrame(other, {{500305}}, 0);
    std::string damaged = good;
    damaged[40] ^= 1;  // a valid body begins with the message's id, and this one no longer does
    stream = good + bytes("0000") + bytes("0300aabbcc") + damaged + std::string(1, '\x24') + '\0' +
             std::string(36, 'x') + other + good;
    for (size_t pieceSize : {size_t{1}, size_t{7}, stream.size()}) {
        FrameReader reader;
        std::vector<int32_t> ids;
        std::string arrived;
        for (size_t position = 0; position < stream.size(); position += pieceSize) {
            arrived += stream.substr(position, pieceSize);
            std::string_view unread = arrived;
            for (Message message; reader.next(unread, message);) ids.push_back(message.id());
            arrived = unread;
        }
        // A damaged frame without a body can't be recognised, so it may arrive as a message with a random id.
        std::erase_if(ids, [](int32_t id) { return id != answerId && id != 500305; });
        EXPECT_EQ(ids, (std::vector<int32_t>{answerId, 500305, answerId})) << "in pieces of " << pieceSize << " bytes";
        EXPECT_TRUE(arrived.empty());
    }
}

TEST(Frames, HaveALargestBody) {
    std::string frame;
    EXPECT_FALSE(writeFrame(frame, {{1}, std::string(65485, 'x')}, 0));
    EXPECT_TRUE(frame.empty());
    EXPECT_TRUE(writeFrame(frame, {{1}, std::string(65484, 'x')}, 0));
    EXPECT_EQ(frame.size(), 65534u);
}

// The messages of the login have the lengths and bytes that other implementations of the protocol give them.
TEST(Frames, CarryTheLoginAsDeclared) {
    const LoginRequest account{"test1", std::string(32, 'k'), "1600000000", 1, 0};
    const RoleVO role{1, "云中鹤", 1, 1, 0, 10100, 20, 20, 0, 1};
    struct {
        const char* name;
        std::string body;
        int length;
    } cases[] = {
        {"login", body(account), 112},
        {"no roles", body(std::vector<RoleVO>()), 52},
        {"a role", body(std::vector<RoleVO>{role}), 100},
        {"settings", body(SettingsReply{}), 100},
        {"created", body(CreatedRole{}), 64},
        {"an index", body(int32_t{0}), 52},
        {"a line", body(std::vector<Line>{{1, 2}}), 60},
    };
    for (const auto& [name, body, length] : cases) {
        std::string frame;
        writeFrame(frame, {{100000}, body}, 0);
        EXPECT_EQ(frame.size(), length + 2u) << name;
    }

    const std::string sample = bytes(
        "01000000000000000900e4ba91e4b8ade9b9a401000000010000000000000000000000010000000000000064000000000000"
        "0064000000000000003200000032000000000000000000000000000000000000000000000000000000000000000000000000"
        "000000742700001400140004000000000000000000000000000000000000000000000000000000000000000000105e5f0000"
        "0000000000000000000000000000000000000000000000000000000000000000000000000000000000000000000000000000"
        "000000000000000000105e5f00000000010000000100000000000000");
    Reader reader(sample);
    auto record = reader.get<PlayerRecord>();
    EXPECT_FALSE(reader.ranOut());
    EXPECT_EQ(reader.left(), 0u);
    EXPECT_EQ(record.nickname, "云中鹤");
    EXPECT_EQ(record.sceneId, 10100);
    EXPECT_EQ(record.px, 20);
    EXPECT_EQ(record.serverTime, 1600000000);
    EXPECT_EQ(record.funArr, std::vector<int32_t>{1});
    EXPECT_EQ(body(record), sample);
}

// The server's end of a connection. It records the messages that arrive.
struct Peer {
    Socket socket;
    FrameReader reader;
    std::vector<std::pair<int32_t, std::string>> got;
    // The number of heartbeats that have arrived.
    auto heartbeats() const {
        return std::ranges::count(got, heartbeatId, [](const auto& m) { return m.first; });
    }

    void poll() {
        socket.poll();
        for (Message message; reader.next(socket, message);) got.emplace_back(message.id(), message.body);
    }
    void send(const Message& message) {
        std::string frame;
        writeFrame(frame, message, 0);
        socket.send(frame);
    }
    bool has(int32_t id) const {
        return std::ranges::any_of(got, [&](const auto& message) { return message.first == id; });
    }
};

// An owner of listeners that records their calls as texts.
struct Heard : Owner {
    std::vector<std::string> said;
    void add(const std::string& what) { said.push_back(what); }
    void number(int32_t n) { said.push_back(std::to_string(n)); }
    void text(const std::string& t, int32_t n) { said.push_back(t + std::to_string(n)); }
    void nothing() { said.emplace_back("-"); }
    // Returns the recorded texts, separated by spaces, and forgets them.
    std::string takeAll() {
        std::string text;
        for (const std::string& call : std::exchange(said, {})) text += (text.empty() ? "" : " ") + call;
        return text;
    }
};

// The connection `gate` to a server on this machine, whose ends are the `peers`.
struct Link : testing::Test {
    ServerSocket listener{0};
    std::list<Peer> peers;
    std::shared_ptr<MainConnection> gate = make<MainConnection>();
    Heard heard;

    Link() {
        gate->connected.add(heard.then([h = &heard] { h->add("connected"); }));
        gate->connectError.add(heard.then([h = &heard](int32_t code) { h->add("lost " + std::to_string(code)); }));
    }
    ~Link() override {
        gate->close();
        gate.reset();
        buryDead();
        GlobalConfig::serverTime(0);
        TimerManager::dispose();
    }
    // Runs one frame of the client and of the server, `milliseconds` after the last frame.
    void frame(int milliseconds = 0) {
        CacheTimer::stamp(CacheTimer::time + milliseconds);
        TimerManager::pass();
        if (Socket came = listener.accept(); came.state() == Socket::Connected)
            peers.emplace_back().socket = std::move(came);
        for (Peer& peer : peers) peer.poll();
    }
    // Runs frames until the condition holds. The game's clock stands still meanwhile.
    template <class F> bool until(F holds) {
        return patiently(holds, [this] { frame(); });
    }
    // Runs frames until a listener has recorded this text.
    bool waitFor(const std::string& what) {
        return until([&] { return std::ranges::count(heard.said, what) > 0; });
    }
    // Connects the gate and returns the server's end of the new connection.
    Peer& connect() {
        gate->connect("localhost", listener.port());
        EXPECT_TRUE(waitFor("connected") && until([&] { return !peers.empty(); }));
        heard.said.clear();
        return peers.back();
    }
};

// With an `outputFun` the connection logs what it sends. reconnect() connects to the last address again.
TEST_F(Link, MayBeTracedAndOpenedAnew) {
    gate->reconnect();  // does nothing: there is no last address yet
    gate->connect("localhost", listener.port());
    gate->reconnect();
    EXPECT_TRUE(waitFor("connected") && until([&] { return !peers.empty(); }));
    std::string trace;
    NetConfig::outputFun = [&](const std::string& text) { trace += text + ";"; };
    gate->Send(Command<void(int32_t)>{100103}, 10);
    gate->Send(Message{{commandId}});
    ASSERT_TRUE(until([&] { return peers.back().has(commandId); }));
    NetConfig::outputFun = nullptr;
    EXPECT_EQ(trace, "Send Head:;Rec Head;Rec Body:(4 B) 0A 00 00 00;");
}

// The server sends three messages and then closes the connection. The client gets all three before `connectError`.
TEST_F(Link, DeliversWhatArrivedBeforeItTellsOfTheEnd) {
    Peer& server = connect();
    EXPECT_FALSE(gate->connect("localhost", listener.port())) << "the connection exists already";
    gate->addEventListener(answerId, MessageListener::to(heard, &Heard::number));
    gate->Send(Command<void(int32_t, std::string)>{commandId}, 7, "x");
    ASSERT_TRUE(until([&] { return server.has(commandId); }));
    EXPECT_EQ(server.got[0].second.substr(0, 7), body(int32_t{7}, std::string("x")));
    expectLog("连接错误");
    for (int32_t i = 1; i < 4; ++i) server.send({{answerId}, body(i)});
    server.socket.finish();
    ASSERT_TRUE(waitFor("lost 0"));
    EXPECT_EQ(heard.takeAll(), "1 2 3 lost 0");
    gate->Send(Message{{commandId}});
    EXPECT_FALSE(gate->IsConnect());
}

TEST_F(Link, TellsOfAnAddressThatNobodyAnswersAt) {
    expectLog("连接错误,127.0.0.1_");
    expectLog("连接错误,no such host_");
    int port = ServerSocket(0).port();
    EXPECT_TRUE(gate->connect("127.0.0.1", port));
    ASSERT_TRUE(waitFor("lost 0"));
    heard.said.clear();
    gate->connect("no such host", port);
    EXPECT_TRUE(waitFor("lost 0"));
}

// The first of two messages closes the connection, so the second one isn't delivered.
TEST_F(Link, AListenerMayCloseTheConnectionThatCallsIt) {
    Peer& server = connect();
    gate->addEventListener(answerId, MessageListener::to(heard, [this] {
                               heard.add("closed");
                               gate->close();
                           }));
    for (int i = 0; i < 2; ++i) server.send({{answerId}});
    ASSERT_TRUE(waitFor("closed"));
    frame();
    EXPECT_EQ(heard.takeAll(), "closed") << "after close() no more messages arrive, and no event is raised";
    Peer& again = connect();
    again.send({{answerId}});
    EXPECT_TRUE(waitFor("closed")) << "the listeners are kept for the next connection";
}

// Behind each answer the server sends a push with the changes, such as the item that was used up. Both are handled in
// the same frame: else the player would see for a frame that he still has the item. Of many answers only some are
// handled in one frame.
TEST_F(Link, WhatTheServerSaysBehindAnAnswerComesWithItAndOtherAnswersMayWait) {
    constexpr int questions = 50;
    constexpr int32_t itemGoneId = 800122;
    Peer& server = connect();
    gate->addEventListener(answerId, MessageListener::to(heard, [this] { heard.add("used"); }));
    gate->addEventListener(itemGoneId, MessageListener::to(heard, [this] { heard.add("gone"); }));
    for (int i = 0; i < questions; ++i) gate->Send(Message{{commandId}});
    ASSERT_TRUE(until([&] { return server.got.size() == questions; }));
    server.send({{itemGoneId}});
    for (int i = 0; i < questions; ++i) {
        server.send({{answerId}});
        server.send({{itemGoneId}});
    }
    ASSERT_TRUE(waitFor("gone"));
    std::string handledInOneFrame = heard.takeAll();
    EXPECT_LT(handledInOneFrame.size(), questions * std::string_view("used gone ").size());
    EXPECT_TRUE(handledInOneFrame.ends_with("gone"));
}

// The client sends a heartbeat every three seconds, but only after the last one was answered. The answer brings the
// server's time. Without an answer for some 600 frames the connection is closed.
TEST_F(Link, HeartbeatsBringTheServersClockAndTheirSilenceEndsTheLink) {
    Peer& server = connect();
    server.send({{heartbeatAnswerId, 0, 1500000000}});
    EXPECT_TRUE(until([] { return GlobalConfig::cipherTime() == 1500000000; }))
        << "the server may also send its time unasked";
    gate->sendHeart();
    gate->sendHeart();
    for (int i = 0; i < 700; ++i) frame();
    EXPECT_EQ(server.heartbeats(), 1) << "one heartbeat at a time, and many quick frames don't count as a timeout";
    gate->connectping.add(heard.then(&Heard::number));
    frame(40);
    server.send({{heartbeatAnswerId, 0, 1600000000}});
    ASSERT_TRUE(waitFor("40"));
    EXPECT_EQ(GlobalConfig::cipherTime(), 1600000000);
    frame(2999);
    EXPECT_EQ(server.heartbeats(), 1);
    frame(1);
    ASSERT_TRUE(until([&] { return server.heartbeats() == 2; }));
    frame(20000);
    EXPECT_EQ(heard.takeAll(), "40") << "one slow frame doesn't count as a timeout";
    for (int i = 0; i < 601; ++i) frame();
    EXPECT_EQ(heard.takeAll(), "lost -1555");
}

// A setting that the player changes is sent with Save(). If the connection is lost before the server has answered a
// later heartbeat, the server may not have received the setting, and sendSaved() sends it again on the next connection.
TEST_F(Link, WhatIsSetCountsOnceTheServerIsKnownToHaveHeard) {
    constexpr Command<void(int32_t)> settings{100007};
    gate->connectping.add(heard.then(&Heard::number));
    connect();
    gate->Save(settings, 2);
    for (bool comesAgain : {true, false}) {
        gate->close();
        Peer& server = connect();
        gate->sendSaved();
        frame(1);
        gate->sendHeart();
        ASSERT_TRUE(until([&] { return server.heartbeats() == 1; }));
        EXPECT_EQ(server.has(settings.id), comesAgain);
        heard.said.clear();
        server.send({{heartbeatAnswerId}});
        ASSERT_TRUE(waitFor("0"));
    }

    gate->Save(settings, 3);
    gate->close();
    Peer& server = connect();
    gate->Save(settings, 4);
    frame(1);
    gate->sendHeart();
    ASSERT_TRUE(until([&] { return server.heartbeats() == 1; }));
    heard.said.clear();
    server.send({{heartbeatAnswerId}});
    ASSERT_TRUE(waitFor("0"));
    gate->sendSaved();
    until([&] { return server.got.size() == 4; });
    EXPECT_EQ(server.got.back().second, Writer().put(int32_t{4}).bytes)
        << "of two values of a setting the newer one is sent last";
}

// A player has two connections: one to the gate server and one to the server of his scene. Messages of the scene server
// reach the listeners of the gate, and if the connection to the scene server is lost, both are closed.
TEST_F(Link, TheSceneSpeaksThroughTheGate) {
    connect();
    gate->roleId = -2;
    gate->mConnected.add(heard.then([h = &heard] { h->add("scene"); }));
    gate->addEventListener(pushId, MessageListener::to(heard, &Heard::nothing));
    EXPECT_TRUE(gate->mConnect("127.0.0.1", listener.port()));
    ASSERT_TRUE(waitFor("scene") && until([&] { return peers.size() == 2 && peers.back().has(enterSceneId); }));
    EXPECT_EQ(peers.back().got[0].second, body(int64_t{-2}));
    EXPECT_FALSE(gate->mConnect("127.0.0.1", listener.port()));
    peers.back().send({{pushId}});
    ASSERT_TRUE(waitFor("-"));

    ServerSocket next(0);
    EXPECT_TRUE(gate->mConnect("127.0.0.1", next.port()));
    ASSERT_TRUE(until([&] { return std::ranges::count(heard.said, "scene") == 2; }));
    EXPECT_TRUE(until([&] { return peers.back().socket.state() == Socket::Closed; }));
    EXPECT_EQ(heard.takeAll(), "scene - scene") << "a change of the scene server isn't reported as a lost connection";
    expectLog("连接错误");
    next.accept();
    ASSERT_TRUE(waitFor("lost 0"));
    EXPECT_TRUE(until([&] { return peers.front().socket.state() == Socket::Closed; }))
        << "the connection to the gate is closed with the one to the scene";
}

// The scene server answers a heartbeat, but the gate server may have failed. So a setting that was sent to the gate
// isn't taken for received, and is sent again on the next connection.
TEST_F(Link, WhatTheSceneAnswersSaysNothingOfWhatTheGateHasHeard) {
    constexpr Command<void(int32_t)> settings{100007};
    connect();
    gate->mConnected.add(heard.then([] {}));
    gate->connectping.add(heard.then(&Heard::number));
    gate->mConnect("127.0.0.1", listener.port());
    ASSERT_TRUE(until([&] { return peers.size() == 2 && peers.back().has(enterSceneId); }));
    gate->Save(settings, 2);
    frame(3000);
    ASSERT_TRUE(until([&] { return peers.back().heartbeats() == 1; }));
    frame(5);
    peers.back().send({{heartbeatAnswerId}});
    ASSERT_TRUE(waitFor("5"));
    gate->close();
    Peer& server = connect();
    gate->sendSaved();
    EXPECT_TRUE(until([&] { return server.has(settings.id); }));
}

// Two heartbeats are on their way. The first answer belongs to the first heartbeat, so it has taken 3500 milliseconds.
TEST_F(Link, AnAnswerThatTakesLongIsSlowAndNotTheNextOneQuick) {
    connect();
    gate->mConnected.add(heard.then([] {}));
    gate->mConnect("127.0.0.1", listener.port());
    ASSERT_TRUE(until([&] { return peers.size() == 2 && peers.back().has(enterSceneId); }));
    Peer& scene = peers.back();
    frame(3000);
    frame(3000);
    ASSERT_TRUE(until([&] { return scene.heartbeats() == 2; }));
    gate->connectping.add(heard.then(&Heard::number));
    frame(500);
    scene.send({{heartbeatAnswerId}});
    EXPECT_TRUE(waitFor("3500"));
}

// The messages of a small mail window, for the tests of controllers.
struct Mail {
    int32_t id = 0;
    std::string title;
};
struct Entity {
    static constexpr bool strict = true;
    int64_t id = 0;
    int16_t x = 0;
};
const Refusal silent(Silent, {Incoming(501202)}), always(Never, {Incoming(501203)}), byCode(ByCode, {Incoming(501204)});

struct HearingWindow : Heard {
    void mails(const std::vector<Mail>& mails) {
        for (const Mail& mail : mails) add(mail.title + std::to_string(mail.id));
    }
};

constexpr EventOf<> list{"list"};
constexpr EventOf<int32_t, std::string> answer{"rename"};

// A controller: it sends commands on events of the window, and passes the server's answers to the window. All rows are
// registered twice, which must have the same effect as once.
struct MailControl : BaseControl {
    MailControl(Connection& con, HearingWindow& window) : BaseControl(con) {
        for (int twice = 0; twice < 2; ++twice) {
            addEvent(list, [to = &con] { to->Send(Message{{101201}}); });
            addEvent(answer, [to = &con](int32_t id, const std::string& name) {
                to->Send(Command<void(int32_t, std::string)>{101206}, id, name);
            });
            reply(Incoming(501201), window, &HearingWindow::mails);
        }
        reply(Incoming(501202), [w = &window](int32_t) { w->add("silent"); });
        reply(Incoming(501203), [w = &window](int32_t n) { w->number(n); });
        reply(Incoming(501204), [w = &window] { w->add("by code"); });
        refused(Incoming(501205), [w = &window](int32_t code) { w->add("again " + std::to_string(code)); });
        refused(Incoming(501205), [w = &window](int32_t, const std::string& who) { w->add("for " + who); });
        reply(Incoming(501205), window, &HearingWindow::nothing);
        reply(Incoming(800003), [w = &window](const Entity& entity) { w->number(entity.x); });
        reply(Incoming(901001), [w = &window](const Message& message) { w->number(message.head[4]); });
    }
};

// Which parameters a listener of a message may have: the answer or its fields, and then values of the command that was
// sent (Asked). Other listeners don't compile.
constexpr Command<Mail(int32_t id, int64_t role)> readLetter{101202};
constexpr Push<void(int32_t id, std::string title)> newLetter{800501};
template <const auto& message, class... A> constexpr bool hears = bodies::isHeardBy<decltype(message)>(Types<A...>{});
static_assert(hears<readLetter> && hears<readLetter, const Message&> && hears<readLetter, const Mail&>);
static_assert(hears<readLetter, int32_t, const std::string&>, "the fields of a small struct, one by one");
static_assert(hears<readLetter, Mail, Asked<int32_t>, Asked<int64_t>> && hears<newLetter, int32_t, std::string>);
static_assert(hears<readLetter, Asked<int32_t>, Asked<int64_t>, Asked<std::string>>, "an Aside stands behind");
static_assert(!hears<readLetter, int32_t> && !hears<readLetter, int64_t, std::string> && !hears<newLetter, Mail, int>);
static_assert(!hears<readLetter, Mail, Asked<int32_t>> && !hears<newLetter, Asked<int32_t>>, "all that was asked");

TEST(Messages, ACommandGoesOutAsItIsDeclared) {
    constexpr Command<void(int64_t id, std::string name)> rename{400001};
    Outgoing sent(rename, 5, "li", Aside{7});
    EXPECT_EQ(sent.message().body, Writer().put(int64_t{5}).put(std::string("li")).bytes);
    EXPECT_EQ(sent.aside(), Writer().put(7).bytes);
    EXPECT_EQ(Incoming(rename).id, 900001) << "answers of the chat are numbered from 900001";
}

TEST_F(Link, AControllerIsAListOfRows) {
    Peer& server = connect();
    HearingWindow window;
    MailControl control(*gate, window);
    // Events of the window become commands.
    SendEvent(list);
    SendEvent(answer, 5, "x");
    ASSERT_TRUE(until([&] { return server.has(101206); }));
    EXPECT_EQ(server.got,
              (std::vector<std::pair<int32_t, std::string>>{{101201, ""}, {101206, bytes("05000000010078") + '\0'}}));

    // Each of these messages is sent by the server. `said` is what the window records, `logged` the expected error.
    for (int times = 0; times < 2; ++times) gate->Send(Message{{101206}});
    gate->refused.add(window.then([w = &window](int32_t code) { w->add("toast " + std::to_string(code)); }));
    std::string mails = body(std::vector<Mail>{{1, "a"}, {2, "b"}}), entity = body(int64_t{1}, int16_t{7}),
                longer = entity + "more", name = body(std::string("ann"));
    struct {
        Message message;
        const char* said;
        const char* logged = nullptr;
    } cases[] = {
        {{{501201}, mails}, "a1 b2"},
        {{{501201}}, ""},
        {{{501201}, std::string_view(mails).substr(0, 8)}, "1", "501201,is shorter than declared"},
        {{{501201}, std::string_view("\0\0\0\0more", 8)}, "", "501201,is longer than declared"},
        {{{501201, 0, 1, 0, 0, -2221}}, "toast -2221"},
        {{{501202, 0, 1, 0, 0, -2221}}, ""},
        {{{501203, 0, 1}, entity}, "1", "501203,is longer than declared"},
        {{{501204, 0, 1}}, "by code"},
        {{{501204, 0, 0, 0, 0, -5}}, "toast -5"},
        {{{501205, 0, 1, 0, 0, -5}, name}, "toast -5 again -5 for ann"},
        {{{501205}}, "-"},
        {{{800003}, entity}, "7"},
        {{{800003}, longer}, "7", "800003,is longer than declared"},
        {{{800003}, std::string_view(entity).substr(0, 8)}, "", "800003,is shorter than declared"},
        {{{901001, 0, 99, 0, 30}}, "30"},
        // An answer that only says whether the command was carried out needs no listener.
        {{{501206}}, ""},
        {{{501206, 0, 1, 0, 0, -7}}, "toast -7"},
        {{{501206}, name}, "", "网络消息,501206,没有被处理"},
        {{{501207}}, "", "网络消息,501207,没有被处理"},  // there was no such command
    };
    gate->addEventListener(pushId, MessageListener::to(window, [w = &window] { w->add("end"); }));
    for (const auto& [message, said, logged] : cases) {
        SCOPED_TRACE(std::to_string(message.id()) + " " + said);
        if (logged) expectLog(logged);
        server.send(message);
        server.send({{pushId}});
        ASSERT_TRUE(until([&] { return !window.said.empty() && window.said.back() == "end"; }));
        window.said.pop_back();
        EXPECT_EQ(window.takeAll(), said);
    }
}

// The player raises the level of a piece of equipment with `count` stones. The answer is the new level.
struct Raise {
    int32_t piece = 0, count = 0;
};
constexpr Command<int32_t(Raise)> raise{100353};

// A listener gets the answer together with the command that it belongs to: here the piece that was raised. Commands
// that are lost with the connection are reported to the listeners of unknown().
TEST_F(Link, AnAnswerKnowsItsQuestion) {
    struct Raising : BaseControl {
        Raising(Connection& con, Heard& heard) : BaseControl(con) {
            reply(Incoming(500353), [to = &heard](int32_t level, const Asked<Raise>& asked) {
                to->add(std::to_string(asked->piece) + ":" + std::to_string(level));
            });
            reply(Incoming(500353), [to = &heard](Asked<int32_t> piece, Asked<int32_t> count) {
                to->add("(" + std::to_string(piece) + "," + std::to_string(count) + ")");
            });
            refused(Incoming(500353), [to = &heard](int32_t, const Asked<Raise>& asked) {
                to->add("not " + std::to_string(asked->piece));
            });
            unknown(Incoming(500353),
                    [to = &heard](const Asked<Raise>& asked) { to->add("lost " + std::to_string(asked->piece)); });
        }
    };
    Raising control(*gate, heard);
    std::string level = body(int32_t{9});
    auto answer = [&](Peer& server, const Message& message) {
        size_t before = heard.said.size();
        server.send(message);
        until([&] { return heard.said.size() > before; });
    };

    Peer& server = connect();
    for (int32_t piece : {1, 2, 3}) gate->Send(raise, Raise{piece, 10 * piece});
    answer(server, {{500353}, level});
    answer(server, {{500353, 0, 1, 0, 0, -1}});
    answer(server, {{500353}, level});
    EXPECT_EQ(heard.takeAll(), "1:9 (1,10) not 2 3:9 (3,30)");
    gate->dispatch({{500353}, level});
    EXPECT_EQ(heard.takeAll(), "") << "there was no command";

    // The connection is lost while one command waits for its answer, and another one is sent without a connection. An
    // answer on the next connection belongs to neither of them.
    gate->Send(raise, Raise{4, 0});
    expectLog("连接错误");
    server.socket.finish();
    ASSERT_TRUE(waitFor("lost 0"));
    gate->Send(raise, Raise{5, 0});
    Peer& next = connect();
    gate->dispatch({{500353}, level});
    EXPECT_EQ(heard.takeAll(), "") << "there was no command on this connection";
    gate->Send(raise, Raise{6, 0});
    gate->tellLost();
    answer(next, {{500353}, level});
    EXPECT_EQ(heard.takeAll(), "lost 4 lost 5 6:9 (6,0)");
}

// A window that is being closed waits for the answers to its own commands (hearsAnswers), but no longer hears answers
// to later commands.
TEST_F(Link, WhoLeavesHearsOnlyWhatHeHasAskedFor) {
    gate->addEventListener(500353,
                           MessageListener::to(heard, [h = &heard](int32_t level) { h->add(std::to_string(level)); }));
    gate->Send(raise, Raise{1, 0});
    heard.hearsAnswers();
    frame(16);
    gate->Send(raise, Raise{2, 0});  // sent by another window
    for (int32_t level : {1, 2, 3}) gate->dispatch({{500353}, body(level)});
    EXPECT_EQ(heard.takeAll(), "1");
}

// A script's listener is called instead of the others, or with `false` before them, as long as its owner exists.
TEST_F(Link, AHandlerTakesAMessageOverFromTheOthers) {
    Peer& server = connect();
    gate->addEventListener(800001, MessageListener::to(heard, [h = &heard] { h->add("ordinary"); }));
    auto script = make<Heard>();
    Connection::addScriptEventListerer(800001, MessageListener::to(*script, [h = &heard] { h->add("instead"); }));
    server.send({{800001}});
    ASSERT_TRUE(waitFor("instead"));
    Connection::addScriptEventListerer(800001, MessageListener::to(*script, [h = &heard] { h->add("before"); }), false);
    server.send({{800001}});
    ASSERT_TRUE(waitFor("ordinary"));
    script.reset();
    server.send({{800001}});
    ASSERT_TRUE(until([&] { return heard.said.size() == 4; }));
    EXPECT_EQ(heard.takeAll(), "instead before ordinary ordinary") << "the script's listener is removed with its owner";
}

}  // namespace
