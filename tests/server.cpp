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

const LoginRequest li{"li", std::string(32, 'k'), "1600000000", 2, 0};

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
    EXPECT_EQ(ask(a, makeRole, NewRole{"云中鹤", 1, 1}), -1103) << "names are taken once";
    EXPECT_EQ(ask(a, makeRole, NewRole{"b", 1, 1}), 0);
    EXPECT_EQ(ask(a, makeRole, NewRole{"c", 1, 1}), -1102) << "two roles at most";
    ask(a, removeRole, 1);
    EXPECT_NE(ask(a, chooseRole, 1), 0);
    EXPECT_EQ(ask(a, chooseRole, 0), 0);
    EXPECT_EQ(a.read<std::vector<Line>>(chooseRole).size(), 1u);
    EXPECT_NE(ask(a, beReady), 0) << "he is chosen, and not in the game yet";
    ask(a, chooseLine, 1);
    ASSERT_TRUE(until([&] { return a.came.count(ownRecordCame); }));
    auto record = a.read<PlayerRecord>(ownRecordCame);
    EXPECT_EQ(record.id, created.id);
    EXPECT_EQ(record.nickname, "云中鹤");
    EXPECT_EQ(record.serverTime, startTime);
    EXPECT_EQ(record.sceneId, scene.scene);
    a.came.erase(ownRecordCame);
    ask(a, chooseLine, 1);
    EXPECT_FALSE(a.came.count(ownRecordCame)) << "it comes once, however often it is asked for";

    a.gate->roleId = record.id;
    a.gate->mConnect("localhost", scene.port);
    auto role = server->accounts.findRole(record.id);
    EXPECT_TRUE(until([&] { return role->scene; }));
    EXPECT_EQ(ask(a, beReady), 0);
    role->scene->send(listLines, std::vector<Line>{{7, 7}});
    EXPECT_TRUE(until([&] { return a.came.count(listLines); }));
}

struct Chest {
    static constexpr const char* saved = "chest";
    explicit Chest(demo::Role&) {}
    template <class Stream> void body(Stream& s) { s(things, counts); }

    std::vector<Line> things;
    std::map<int32_t, std::string> counts;
    bool isOpen = false;
};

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
    auto& kept = server->accounts.findRole(id)->get<Chest>();
    ASSERT_EQ(kept.things.size(), 2u);
    EXPECT_EQ(kept.things[1].num, 4);
    EXPECT_EQ(kept.counts[7], "七");
    EXPECT_FALSE(kept.isOpen);
    const PlayerRecord& again = server->accounts.findRole(id)->record;
    EXPECT_EQ(std::tuple(again.vip, again.familyName, again.tilte[0], again.dartState), std::tuple(3, "青云阁", 5, 0));
    EXPECT_THROW(demo::Server{options}, std::runtime_error) << "another server would write over it";
    ask(a, askSettings);
    EXPECT_EQ(a.read<SettingsReply>(askSettings).musicVolume, 7);
}

// The others' doings reach him as well.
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

// Both use a scene in which he doesn't stand.
constexpr auto sceneOf = [](demo::Role& role) { return role.get<demo::Player>().scene->id; };
constexpr Command<int32_t()> askFaulty{399999};
const demo::OnCommand faulty(askFaulty, sceneOf);
const demo::OnDeed stumbles([](demo::Role& role, demo::Deed deed, int32_t, int32_t) {
    if (deed == demo::Deed::Lost && role.record.nickname == "令狐") sceneOf(role);
});

TEST_F(LocalServer, KeepsAccountsWhereALinkLeads) {
    std::string file = root + "/elsewhere/accounts", link = root + "/link";
    std::filesystem::create_symlink("elsewhere/accounts", link);  // where nothing is yet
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

// What is to happen later is done once, however often it is asked for, and not to who is gone.
TEST_F(LocalServer, DoesLaterWhatCanStillBeDone) {
    static std::vector<int32_t> done;
    done.clear();
    auto scene = std::make_shared<demo::Scene>(*server, meadow), gone = std::make_shared<demo::Scene>(*server, wood);
    auto note = +[](demo::Scene& scene, int32_t what) { done.push_back(scene.id + what); };
    for (int times = 0; times < 3; ++times) {
        server->after(1000, *scene, 1, note);
        server->after(500, *scene, 2, note);
    }
    server->after(1000, *gone, 3, note);
    server->after(100, [](demo::Server& server) { done.push_back(server.day()); });
    gone.reset();
    server->advance(2000);
    server->step();
    EXPECT_EQ(done, (std::vector{server->day(), meadow + 2, meadow + 1}));
}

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
    EXPECT_FALSE(a.came.count(listLines)) << "the chat's link knows nobody who plays";
    server->advance(61'000);
    EXPECT_TRUE(until([&] { return !a.login->IsConnect(); }));
    EXPECT_EQ(ask(b, listLines), 0);
}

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

TEST_F(LocalServer, WhoLogsInLastPlaysOn) {
    play(a);
    Client b;
    expectLog("连接错误");
    play(b);
    ASSERT_TRUE(until([&] { return !a.lost.empty(); }));
    EXPECT_EQ(a.came[gateClosed].first.ErrorCode(), -9902);
    EXPECT_TRUE(b.gate->IsConnect());
}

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
    EXPECT_EQ(play(), 2) << "who is new is of the latest";
    server->advance(60'000);
    EXPECT_TRUE(enterThrough(1).empty());
    ask(a, makeRole, NewRole{"风清扬", 1, 1});
    EXPECT_EQ(play(), 1) << "by it others know him where servers meet";
    for (auto [isp, name] : {std::pair(0, "风清扬"), {2, "云中鹤"}}) {
        auto roles = enterThrough(isp);
        ASSERT_EQ(roles.size(), 1u);
        EXPECT_EQ(roles[0].nickname, name);
    }
    EXPECT_EQ(ask(a, removeRole, 0), 0) << "the one whom he sees";
    EXPECT_TRUE(enterThrough(2).empty());
    EXPECT_EQ(enterThrough(1).size(), 1u);
}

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

// The program itself, as tests of the whole game start it.
TEST_F(LocalServer, RunsAsAProgramThatObeys) {
    std::string ports = root + "/ports", program = inBuild("demo/server/game-server");
    pid_t process = fork();
    if (!process) {
        execl(program.c_str(), program.c_str(), "parent=1", "time=1600000000", ("ports=" + ports).c_str(), nullptr);
        _exit(1);
    }
    ASSERT_TRUE(until([&] { return fileExists(ports); }));
    Value open = *parseJson(*readFile(ports));
    Socket control;
    control.connect("127.0.0.1", open.i("control"), std::chrono::seconds(5));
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

    a.gate->connect("127.0.0.1", open.i("gate"));
    ASSERT_TRUE(until([&] { return a.gate->IsConnect(); }));
    a.gate->sendHeart();
    EXPECT_TRUE(until([&] { return GlobalConfig::cipherTime() == startTime + 5; }));
    a.gate->close();
    kill(process, SIGTERM);
    int status = -1;
    waitpid(process, &status, 0);
    EXPECT_EQ(status, 0);
}

// A folder where the file is written first keeps it from being written, as a full disk does.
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

    pid_t process = fork();
    if (!process) {
        int log[2];
        if (pipe(log)) _exit(2);
        close(log[0]);
        dup2(log[1], STDERR_FILENO);  // nobody reads it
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
