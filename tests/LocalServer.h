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

constexpr int32_t startTime = 1600000000;

// The server with two scenes: a meadow with a wolf, and a wood without anybody.
struct LocalServer : OwnFolders {
    static constexpr int32_t meadow = 10100, wood = 10110, wolf = 500000001;

    Value options = Value::object({{"time", startTime}, {"accounts", root + "/accounts"}, {"files", root}});
    bool hasTables = writeTables();
    std::unique_ptr<demo::Server> server = std::make_unique<demo::Server>(options);
    Client a;

    ~LocalServer() override { TimerManager::dispose(); }
    bool writeTables() {
        auto at = [](int x, int y, const Value& more = Value::object()) {
            Value place = more;
            place.set("posX", x);
            place.set("posY", y);
            return place;
        };
        auto exit = [&](int32_t to, int x, int y) { return std::vector<Value>{at(x, y, Value::object({{"id", to}}))}; };
        Grid grid{60, 40, 3600, 1600, std::string(60 * 40, Grid::FLAG_WALK)};
        grid.flags[grid.index({25, 20})] = Grid::FLAG_CLOSE;
        Value tables = Value::object();
        Value monsters = Value::object({{std::to_string(wolf), at(30, 20)}});
        tables.set("scene", Value::object({{std::to_string(meadow),
                                            Value::object({{"monster", monsters}, {"exits", exit(wood, 50, 20)}})},
                                           {std::to_string(wood), Value::object({{"exits", exit(meadow, 2, 20)}})}}));
        tables.set("robot",
                   Value::object({{std::to_string(wolf), Value::object({{"property", std::vector<Value>{60}}})}}));
        std::vector<Value> life{std::vector<Value>{100, 100, 100}};
        tables.set("title", Value::object({{"level", Value::object({{"1", Value::object({{"property", life}})}})}}));
        tables.set("mmp", Value::object({{"s10100.mmp", Value::bytes(grid.write())},
                                         {"s10110.mmp", Value::bytes(grid.write())}}));
        return writeFile(root + "/assets/config/res.dat", deflate(writeAmf(tables), Deflate::Raw));
    }
    void frame() {
        CacheTimer::stamp(CacheTimer::time);
        TimerManager::pass();
        server->step();
    }
    template <class F> bool until(F holds) {
        return patiently(holds, [this] { frame(); });
    }
    void connect(Connection& connection, demo::Door door) {
        connection.connect("localhost", server->port(door));
        ASSERT_TRUE(until([&] { return connection.IsConnect(); }));
    }
    // The error code of the answer.
    template <class Command, class... T> int32_t ask(Client& client, const Command& command, const T&... body) {
        Incoming answer(command);
        client.came.erase(answer);
        (client.gate->IsConnect() ? *client.gate : *client.login).Send(command, body...);
        EXPECT_TRUE(until([&] { return client.came.count(answer); })) << answer.id << " doesn't come";
        return client.came[answer].first.ErrorCode();
    }
    void enter(Client& client, const std::string& user = "li") {
        connect(*client.gate, demo::Door::Gate);
        LoginRequest account{user, std::string(32, 'k'), "1600000000", 2, 0};
        ASSERT_EQ(ask(client, enterGate, EnterRequest{account, 2, "", "94"}), 0);
    }
    void play(Client& client, const std::string& user = "li", const std::string& nickname = "云中鹤") {
        enter(client, user);
        if (client.read<std::vector<RoleVO>>(enterGate).empty()) ask(client, makeRole, NewRole{nickname, 1, 1});
        ask(client, chooseRole, 0);
        ask(client, chooseLine, 1);
        ASSERT_TRUE(until([&] { return client.came.count(ownRecordCame); }));
    }
};
