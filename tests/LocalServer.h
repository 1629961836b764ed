#pragma once
#include "BareClient.h"
#include "base/amf.h"
#include "base/clock.h"
#include "base/compress.h"
#include "base/timers.h"
#include "folders.h"
#include "login/messages.h"
#include "patiently.h"
#include "Server.h"
#include "world/map/Grid.h"

#include <gtest/gtest.h>

constexpr int32_t startTime = 1600000000;  // of the server's clock, in seconds since 1970

// A local game server in the test's own process, with two small scenes: a meadow with a wolf, and an empty wood. Server
// and clients share one thread, so a test calls until() to let the messages arrive.
struct LocalServer : OwnFolders {
    static constexpr int32_t meadow = 10100, wood = 10110;  // ids of the scenes
    static constexpr int32_t wolf = 500000001;              // kind of the monster

    Value options = Value::object({{"time", startTime}, {"accounts", root + "/accounts"}, {"files", root}});
    bool hasTables = writeTables();  // before the server, which reads them
    std::unique_ptr<demo::Server> server = std::make_unique<demo::Server>(options);
    Client a;  // of the first player; not connected yet

    ~LocalServer() override { TimerManager::dispose(); }
    // Writes the tables that the server reads at its start: the scenes with their exits and maps, and the wolf.
    bool writeTables() {
        auto at = [](int x, int y, const Value& fields = Value::object()) {
            Value place = fields;
            place.set("posX", x);
            place.set("posY", y);
            return place;
        };
        auto exitTo = [&](int32_t scene, int x, int y) {
            return std::vector<Value>{at(x, y, Value::object({{"id", scene}}))};
        };
        Value tables = Value::object();

        Value monsters = Value::object({{std::to_string(wolf), at(30, 20)}});
        Value meadowRow = Value::object({{"monster", monsters}, {"exits", exitTo(wood, 50, 20)}});
        Value woodRow = Value::object({{"exits", exitTo(meadow, 2, 20)}});
        tables.set("scene", Value::object({{std::to_string(meadow), meadowRow}, {std::to_string(wood), woodRow}}));

        Value wolfRow = Value::object({{"property", std::vector<Value>{60}}});  // its health
        tables.set("robot", Value::object({{std::to_string(wolf), wolfRow}}));
        std::vector<Value> health{std::vector<Value>{100, 100, 100}};  // of each class at level 1
        tables.set("title", Value::object({{"level", Value::object({{"1", Value::object({{"property", health}})}})}}));

        Grid grid{60, 40, 3600, 1600, std::string(60 * 40, Grid::FLAG_WALK)};
        grid.flags[grid.index({25, 20})] = Grid::FLAG_CLOSE;
        tables.set("mmp", Value::object({{"s10100.mmp", Value::bytes(grid.write())},
                                         {"s10110.mmp", Value::bytes(grid.write())}}));
        return writeFile(root + "/assets/config/res.dat", deflate(writeAmf(tables), Deflate::Raw));
    }
    // Lets the clients and the server handle what has arrived.
    void frame() {
        CacheTimer::stamp(CacheTimer::time);
        TimerManager::pass();
        server->step();
    }
    // Runs frames until the condition holds. False if it still doesn't after a minute.
    template <class F> bool until(F holds) {
        return patiently(holds, [this] { frame(); });
    }
    void connect(Connection& connection, demo::Door door) {
        connection.connect("localhost", server->port(door));
        ASSERT_TRUE(until([&] { return connection.IsConnect(); }));
    }
    // Sends a command and waits for its answer. Returns the error code of the answer, or 0 if there was no error.
    template <class Command, class... T> int32_t ask(Client& client, const Command& command, const T&... body) {
        Incoming answer(command);
        client.came.erase(answer);
        Connection& connection = client.gate->IsConnect() ? *client.gate : *client.login;
        connection.Send(command, body...);
        EXPECT_TRUE(until([&] { return client.came.count(answer); })) << answer.id << " doesn't come";
        return client.came[answer].first.ErrorCode();
    }
    // Connects the client to the game server and logs in with the account.
    void enter(Client& client, const std::string& user = "li") {
        connect(*client.gate, demo::Door::Gate);
        constexpr int32_t android = 2;
        LoginRequest account{.user = user, .key = std::string(32, 'k'), .time = "1600000000", .isp = 2};
        ASSERT_EQ(ask(client, enterGate, EnterRequest{account, android, "", "94"}), 0);
    }
    // Logs in and enters the game with the first role of the account. An account without a role gets one.
    void play(Client& client, const std::string& user = "li", const std::string& nickname = "云中鹤") {
        constexpr int32_t firstRole = 0, firstLine = 1;  // a line is a copy of the game's world
        enter(client, user);
        bool hasRole = !client.read<std::vector<RoleVO>>(enterGate).empty();
        if (!hasRole) ask(client, makeRole, NewRole{.nickname = nickname, .gender = 1, .faction = 1});
        ask(client, chooseRole, firstRole);
        ask(client, chooseLine, firstLine);
        ASSERT_TRUE(until([&] { return client.came.count(ownRecordCame); }));
    }
};
