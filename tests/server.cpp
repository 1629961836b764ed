#include "LocalServer.h"
#include "login/messages.h"
#include "screens/messages.h"
#include "world/replication/messages.h"

#include "clone.h"
#include "config/GlobalConfig.h"
#include "Deeds.h"
#include "log.h"
#include "Mailbox.h"
#include "OnCommand.h"
#include "platform/Http.h"

#include <sys/wait.h>

#include <csignal>
#include <filesystem>

namespace {

// The login of the account "li", which all tests use that need no second player.
const LoginRequest li{"li", std::string(32, 'k'), "1600000000", 2, 0};

// The whole way into the game: log in, create and delete roles, choose a role, connect to the server of the scene.
TEST_F(LocalServer, LeadsFromTheLoginIntoTheScene) {
    connect(*a.login, demo::Door::Login);
    EXPECT_EQ(ask(a, askForGate, li), 0);
    EXPECT_EQ(a.read<GateAddress>(askForGate).port, server->port(demo::Door::Gate));
    enter(a);
    EXPECT_TRUE(a.read<std::vector<RoleVO>>(enterGate).empty());
    ask(a, listSceneServers);
    SceneLineVO scene = a.read<std::vector<SceneLineVO>>(listSceneServers).at(0);
    ask(a, askSettings);
    EXPECT_EQ(a.read<SettingsReply>(askSettings).musicVolume, 50);

    EXPECT_EQ(ask(a, makeRole, NewRole{"云中鹤", 2, 3}), 0);
    auto created = a.read<CreatedRole>(makeRole);
    EXPECT_EQ(ask(a, makeRole, NewRole{"云中鹤", 1, 1}), -1103) << "two roles can't have the same name";
    EXPECT_EQ(ask(a, makeRole, NewRole{"b", 1, 1}), 0);
    EXPECT_EQ(ask(a, makeRole, NewRole{"c", 1, 1}), -1102) << "an account has two roles at most";
    ask(a, removeRole, 1);
    EXPECT_NE(ask(a, chooseRole, 1), 0);
    EXPECT_EQ(ask(a, chooseRole, 0), 0);
    EXPECT_EQ(a.read<std::vector<Line>>(chooseRole).size(), 1u);
    EXPECT_NE(ask(a, beReady), 0) << "the role is chosen, but hasn't entered the game yet";
    ask(a, chooseLine, 1);
    ASSERT_TRUE(until([&] { return a.came.count(ownRecordCame); }));
    auto record = a.read<PlayerRecord>(ownRecordCame);
    EXPECT_EQ(record.id, created.id);
    EXPECT_EQ(record.nickname, "云中鹤");
    EXPECT_EQ(record.serverTime, startTime);
    EXPECT_EQ(record.sceneId, scene.scene);
    a.came.erase(ownRecordCame);
    ask(a, chooseLine, 1);
    EXPECT_FALSE(a.came.count(ownRecordCame)) << "the record is sent only once";

    a.gate->roleId = record.id;
    a.gate->mConnect("localhost", scene.port);
    auto role = server->accounts.findRole(record.id);
    EXPECT_TRUE(until([&] { return role->scene; }));
    EXPECT_EQ(ask(a, beReady), 0);
    role->scene->send(listLines, std::vector<Line>{{7, 7}});
    EXPECT_TRUE(until([&] { return a.came.count(listLines); }));
}

// A part of a player's file that only these tests use. `isOpen` isn't saved.
struct Chest {
    static constexpr const char* saved = "chest";
    explicit Chest(demo::Role&) {}
    template <class Stream> void body(Stream& s) { s(things, counts); }

    std::vector<Line> things;
    std::map<int32_t, std::string> counts;
    bool isOpen = false;
};

// The server is restarted: the role, its record and its settings must be the same as before. Fields that hold only
// until the player logs out, such as `dartState`, must not be saved.
TEST_F(LocalServer, KeepsCharactersAndSettings) {
    play(a);
    auto& chest = server->accounts.findRole(a.read<PlayerRecord>(ownRecordCame).id)->get<Chest>();
    chest.things = {{1, 2}, {3, 4}};
    chest.counts = {{7, "七"}};
    chest.isOpen = true;
    auto& record = server->accounts.findRole(a.read<PlayerRecord>(ownRecordCame).id)->record;
    record.vip = 3;
    record.familyId = 7;
    record.familyName = "青云阁";
    record.tilte = {5};
    record.dartState = 1;
    a.gate->Send(saveSettings, SettingsUpdate{1, 2, 0, 0, 1, 7, 8, 1, 1, 1, 0});
    int64_t id = a.read<PlayerRecord>(ownRecordCame).id;
    ask(a, askSettings);
    a.gate->close();
    server->setDay(9);
    server.reset();
    server = std::make_unique<demo::Server>(options);
    EXPECT_EQ(server->day(), 9);
    enter(a);
    auto roles = a.read<std::vector<RoleVO>>(enterGate);
    ASSERT_EQ(roles.size(), 1u);
    EXPECT_EQ(roles[0].id, id);
    EXPECT_EQ(roles[0].nickname, "云中鹤");
    EXPECT_EQ(roles[0].lastLoginTime, startTime);
    auto& savedChest = server->accounts.findRole(id)->get<Chest>();
    ASSERT_EQ(savedChest.things.size(), 2u);
    EXPECT_EQ(savedChest.things[1].num, 4);
    EXPECT_EQ(savedChest.counts[7], "七");
    EXPECT_FALSE(savedChest.isOpen);
    const PlayerRecord& savedRecord = server->accounts.findRole(id)->record;
    EXPECT_EQ(std::tuple(savedRecord.vip, savedRecord.familyName, savedRecord.tilte[0], savedRecord.dartState),
              std::tuple(3, "青云阁", 5, 0));
    EXPECT_THROW(demo::Server{options}, std::runtime_error) << "a second server must not open the same file";
    ask(a, askSettings);
    EXPECT_EQ(a.read<SettingsReply>(askSettings).musicVolume, 7);
}

// Other players can change a role whose player is logged out, for example by a letter. Such changes are saved, too.
TEST_F(LocalServer, KeepsWhatIsNewForWhoIsAway) {
    play(a);
    int64_t id = a.read<PlayerRecord>(ownRecordCame).id;
    auto role = server->accounts.findRole(id);
    role->get<Chest>().things = {{1, 2}};
    a.gate->close();
    ASSERT_TRUE(until([&] { return !role->gate; }));
    for (size_t count : {1, 2, 3}) {
        server->accounts.save();
        EXPECT_EQ(role->states.rows()["chest"][0].size(), count);
        role->get<Chest>().things.push_back({3, 4});
    }
    server.reset();
    server = std::make_unique<demo::Server>(options);
    EXPECT_EQ(server->accounts.findRole(id)->get<Chest>().things.size(), 4u);
}

// A command and a deed with a fault: both need the scene of a role that is in no scene, so sceneOf() throws.
constexpr auto sceneOf = [](demo::Role& role) { return role.get<demo::Player>().scene->id; };
constexpr Command<int32_t()> askFaulty{399999};
const demo::OnCommand faulty(askFaulty, sceneOf);
const demo::OnDeed stumbles([](demo::Role& role, demo::Deed deed, int32_t, int32_t) {
    if (deed == demo::Deed::Lost && role.record.nickname == "令狐") sceneOf(role);
});

// The file of the accounts may be a symbolic link, also to a file that doesn't exist yet. The link is kept.
TEST_F(LocalServer, KeepsAccountsWhereALinkLeads) {
    std::string file = root + "/elsewhere/accounts", link = root + "/link";
    std::filesystem::create_symlink("elsewhere/accounts", link);
    options.set("accounts", link);
    server = std::make_unique<demo::Server>(options);
    server->accounts.save();
    EXPECT_TRUE(std::filesystem::is_symlink(link));
    EXPECT_TRUE(fileExists(file));
    for (const std::string& other : {file, file + "/below-a-file"}) {
        options.set("accounts", other);
        EXPECT_THROW(demo::Server{options}, std::exception) << other;
    }
}

// server.after() calls a function later. An order that is given several times is carried out once, and an order for a
// deleted scene never.
TEST_F(LocalServer, DoesLaterWhatCanStillBeDone) {
    static std::vector<int32_t> done;
    done.clear();
    auto scene = std::make_shared<demo::Scene>(*server, meadow), deleted = std::make_shared<demo::Scene>(*server, wood);
    auto note = +[](demo::Scene& scene, int32_t order) { done.push_back(scene.id + order); };
    for (int times = 0; times < 3; ++times) {
        server->after(1000, *scene, 1, note);
        server->after(500, *scene, 2, note);
    }
    server->after(1000, *deleted, 3, note);
    server->after(100, [](demo::Server& server) { done.push_back(server.day()); });
    deleted.reset();
    server->advance(2000);
    server->step();
    EXPECT_EQ(done, (std::vector{server->day(), meadow + 2, meadow + 1}));
}

// An error in a command ends only the connection of its sender. A connection without heartbeats is closed after a
// minute. The other player goes on in both cases.
TEST_F(LocalServer, AFaultOrASilentLinkConcernsNobodyElse) {
    play(a, "li", "令狐");
    Client b;
    play(b, "wang", "风清扬");
    expectLog("command 399999: no Scene is there");
    expectLog("a deed: no Scene is there");
    expectLog("连接错误");
    expectLog("connectError");
    a.gate->Send(askFaulty);
    EXPECT_TRUE(until([&] { return !a.lost.empty(); }));
    EXPECT_EQ(ask(b, listLines), 0);

    connect(*a.login, demo::Door::Chat);
    a.login->Send(listLines);
    ask(b, listLines);
    EXPECT_FALSE(a.came.count(listLines)) << "the connection of the chat doesn't answer commands of the game";
    server->advance(61'000);
    EXPECT_TRUE(until([&] { return !a.login->IsConnect(); }));
    EXPECT_EQ(ask(b, listLines), 0);
}

// A player without a verified identity is told after each hour how long he has played, also after he has logged in
// again.
TEST_F(LocalServer, CountsTheHoursOfEachPlay) {
    const WallowReport unnamed{.antiAddiction = 1};
    expectLog("连接错误");
    for (size_t times = 1; times <= 2; ++times) {
        play(a);
        ask(a, reportRealName, unnamed);
        ask(a, reportRealName, unnamed);
        server->advance(3600 * 1000);
        EXPECT_TRUE(until([&] { return a.came.count(hoursPlayed); }));
        server->drop(demo::Door::Gate);
        ASSERT_TRUE(until([&] { return a.lost.size() == times; }));
        a.came.clear();
    }
}

// If an account logs in a second time, the first connection is closed.
TEST_F(LocalServer, WhoLogsInLastPlaysOn) {
    play(a);
    Client b;
    expectLog("连接错误");
    play(b);
    ASSERT_TRUE(until([&] { return !a.lost.empty(); }));
    EXPECT_EQ(a.came[gateClosed].first.ErrorCode(), -9902);
    EXPECT_TRUE(b.gate->IsConnect());
}

// The login names one of several servers (`isp`), each with roles of its own. With 0 it names none, and the player gets
// the server on which he played last.
TEST_F(LocalServer, WhoNamesNoServerFindsWhomHeHasPlayedLast) {
    auto enterThrough = [&](int32_t isp) {
        if (a.gate->IsConnect()) a.gate->close();
        connect(*a.gate, demo::Door::Gate);
        LoginRequest account = li;
        account.isp = isp;
        ask(a, enterGate, EnterRequest{account, 2, "", "94"});
        return a.read<std::vector<RoleVO>>(enterGate);
    };
    auto play = [&] {
        a.came.erase(ownRecordCame);
        ask(a, chooseRole, 0);
        ask(a, chooseLine, 1);
        EXPECT_TRUE(until([&] { return a.came.count(ownRecordCame); }));
        return a.read<PlayerRecord>(ownRecordCame).worldLevel;
    };
    EXPECT_TRUE(enterThrough(0).empty());
    ask(a, makeRole, NewRole{"云中鹤", 1, 1});
    EXPECT_EQ(play(), 2) << "a new player begins on the latest server";
    server->advance(60'000);
    EXPECT_TRUE(enterThrough(1).empty());
    ask(a, makeRole, NewRole{"风清扬", 1, 1});
    EXPECT_EQ(play(), 1) << "players of other servers see this number beside his name";
    for (auto [isp, name] : {std::pair(0, "风清扬"), {2, "云中鹤"}}) {
        auto roles = enterThrough(isp);
        ASSERT_EQ(roles.size(), 1u);
        EXPECT_EQ(roles[0].nickname, name);
    }
    EXPECT_EQ(ask(a, removeRole, 0), 0) << "the role on the server that the player has named";
    EXPECT_TRUE(enterThrough(2).empty());
    EXPECT_EQ(enterThrough(1).size(), 1u);
}

// For tests of the client the server can refuse a command, delay answers, send damaged messages and close or drop
// connections.
TEST_F(LocalServer, GoesWrongOnPurpose) {
    play(a);
    server->refused[chooseRole] = -5;
    EXPECT_EQ(ask(a, chooseRole, 0), -5);
    server->held.insert(beReady);
    server->sendBroken(demo::Door::Gate);
    a.gate->Send(beReady);
    ask(a, listLines);
    EXPECT_FALSE(a.came.count(beReady));
    expectLog("连接错误");
    server->close(-1007);
    ASSERT_TRUE(until([&] { return !a.lost.empty(); }));
    EXPECT_EQ(a.came[gateClosed].first.ErrorCode(), -1007);
    play(a);
    server->drop(demo::Door::Gate);
    EXPECT_TRUE(until([&] { return a.lost.size() == 2; }));
}

// The web server delivers the files of the package and the list of game servers, but no files outside.
TEST_F(LocalServer, ShowsPagesAndFiles) {
    struct Asker : Owner {
        std::optional<HttpAnswer> answer;
        void take(const HttpAnswer& came) { answer = came; }
    } asker;
    auto get = [&](const std::string& path) {
        asker.answer.reset();
        Http::send({.url = "http://127.0.0.1:" + server->ports().s("web") + path}, asker.then(&Asker::take));
        until([&] {
            Http::poll();
            return asker.answer.has_value();
        });
        return asker.answer.value_or(HttpAnswer{});
    };
    writeFile(root + "/assets/a b.txt", "text");
    EXPECT_EQ(get("/assets/a%20b.txt?v=1").body, "text");
    EXPECT_EQ(get("/assets/%2e%2e/%2e%2e/etc/passwd").status, 404);
    auto list = parseJson(get("/phonetool/GetServerList.aspx?agentName=9").body);
    ASSERT_TRUE(list);
    EXPECT_EQ((*list)[0].i("port"), server->port(demo::Door::Login));
}

// Starts the server as a program of its own, as tests of the whole game do, and controls it through a connection.
TEST_F(LocalServer, RunsAsAProgramThatObeys) {
    std::string ports = root + "/ports", program = inBuild("demo/server/game-server");
    pid_t process = fork();
    if (!process) {
        execl(program.c_str(), program.c_str(), "parent=1", "time=1600000000", ("ports=" + ports).c_str(), nullptr);
        _exit(1);
    }
    ASSERT_TRUE(until([&] { return fileExists(ports); }));
    Value portOf = *parseJson(*readFile(ports));
    Socket control;
    control.connect("127.0.0.1", portOf.i("control"), std::chrono::seconds(5));
    ASSERT_TRUE(until([&] {
        control.poll();
        return control.state() == Socket::Connected;
    }));
    control.send("advance 5000\ndance\n");
    ASSERT_TRUE(until([&] {
        control.poll();
        return control.received().ends_with("dance\n");
    }));
    EXPECT_EQ(control.received(), "ok\nno order is called dance\n");

    a.gate->connect("127.0.0.1", portOf.i("gate"));
    ASSERT_TRUE(until([&] { return a.gate->IsConnect(); }));
    a.gate->sendHeart();
    EXPECT_TRUE(until([&] { return GlobalConfig::cipherTime() == startTime + 5; }));
    a.gate->close();
    kill(process, SIGTERM);
    int status = -1;
    waitpid(process, &status, 0);
    EXPECT_EQ(status, 0);
}

// If the accounts can't be saved, players get a letter about it once, and the program ends with the exit code 1. The
// server writes to "accounts.new" first: a folder with this name makes that fail, as a full disk would.
TEST_F(LocalServer, TellsWhenNothingCanBeSaved) {
    std::string ports = root + "/ports", accounts = root + "/full", program = inBuild("demo/server/game-server");
    std::filesystem::create_directories(accounts + ".new");
    options.set("accounts", accounts);
    server = std::make_unique<demo::Server>(options);
    play(a);
    auto& letters = server->accounts.findRole(a.read<PlayerRecord>(ownRecordCame).id)->get<demo::Mailbox>().letters;
    size_t before = letters.size();
    expectLog("can't write");
    EXPECT_FALSE(server->accounts.save() || server->accounts.save());
    EXPECT_EQ(letters.size(), before + 1);
    std::filesystem::remove(accounts + ".new");
    EXPECT_TRUE(server->accounts.save());
    std::filesystem::create_directories(accounts + ".new");
    a.gate->close();
    server.reset();

    // The program's log goes into a pipe without a reader, which must not end the program either.
    pid_t process = fork();
    if (!process) {
        int log[2];
        if (pipe(log)) _exit(2);
        close(log[0]);
        dup2(log[1], STDERR_FILENO);
        execl(program.c_str(), program.c_str(), "parent=1", ("accounts=" + accounts).c_str(),
              ("ports=" + ports).c_str(), nullptr);
        _exit(2);
    }
    ASSERT_TRUE(patiently([&] { return fileExists(ports); }, [] {}));
    kill(process, SIGTERM);
    int status = 0;
    waitpid(process, &status, 0);
    EXPECT_TRUE(WIFEXITED(status) && WEXITSTATUS(status) == 1) << status;
}

}  // namespace
