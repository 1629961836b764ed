#pragma once
#include "Bag.h"
#include "clone.h"
#include "config/GlobalConfig.h"
#include "englishNames.h"
#include "features/guild/messages.h"
#include "LocalServer.h"
#include "login/messages.h"
#include "Mailbox.h"
#include "world/replication/messages.h"

// A local game server with all tables of the demo world. Client `a` has entered the game already.
struct PackageServer : LocalServer {
    static constexpr int32_t ingots = 1, coins = 4;   // money has ids of items, too
    static constexpr int64_t dayLength = 86'400'000;  // in milliseconds

    Client b;  // of a second player; not connected yet

    PackageServer() {
        server.reset();
        options.set("files", inBuild("package"));
        options.set("day", 9);
        server = std::make_unique<demo::Server>(options);
        // The clients store every message of the game. The numbers of the messages lie in these two ranges.
        for (auto [first, end] : {std::pair(500100, 504000), std::pair(800000, 802300)})
            for (int32_t id = first; id < end; ++id) {
                a.hear({Incoming(id)});
                b.hear({Incoming(id)});
            }
        play(a);
    }
    // The first letter with this title in the role's mailbox, or null.
    static const demo::Mailbox::Letter* findLetter(demo::Role& role, const std::string& title) {
        for (const auto& letter : role.get<demo::Mailbox>().letters)
            if (letter.title == title) return &letter;
        return nullptr;
    }
    // Puts the server's clock forward.
    void pass(int64_t milliseconds) {
        server->advance(milliseconds);
        frame();
    }
    // How many milliseconds are left until the server's midnight.
    int64_t untilMidnight() const {
        return (demo::Server::startOf(server->date() + 1) - server->seconds()) * int64_t{1000};
    }
    // Commands that many tests send. The functions return the error code of the answer, or 0 if there was no error.
    int32_t createGuild(Client& client, const std::string& name = "guild") { return ask(client, foundGuild, name, 0); }
    int32_t applyToGuild(Client& client, const std::string& name = "guild") {
        return ask(client, orders::joinGuild, name, 0);
    }
    int32_t deleteFirstRole(Client& client) { return ask(client, removeRole, 0); }
    int32_t handIn(Client& client, int32_t task) { return ask(client, handInTask, task, 0); }
    // The leader creates a team, and accepts the application of the other player.
    void formTeam(Client& leader, Client& member) {
        constexpr int32_t anyAim = 0, anyPower = 0, application = 1;
        ask(leader, orders::createTeam, anyAim, anyPower);
        ask(member, orders::applyForTeam, role(leader).record.id);
        ask(leader, orders::acceptForTeam, role(member).record.id, application);
    }
    // The server's own record of the client's role.
    demo::Role& role(Client& client) { return *server->accounts.findRole(client.read<PlayerRecord>(ownRecordCame).id); }
    // The slot of the first item of this kind in the bag of client `a`, or 0 if there is none.
    int32_t slotOf(int32_t cid) {
        for (const ItemRecord& item : role(a).get<demo::Bag>().list(SequenceUtil::sBag).items)
            if (item.cid == cid) return item.seq;
        return 0;
    }
    // Ends the server and starts it again, with its clock put forward by so many seconds. The client logs in again.
    void restart(Client& client, int32_t secondsLater) {
        client.gate->close();
        options.set("time", server->seconds() + secondsLater);
        server.reset();
        server = std::make_unique<demo::Server>(options);
        client.came.clear();
        play(client);
        ask(client, beReady);
    }
    // Puts the server's clock forward by a second and waits until the client has learned the new time. Everything that
    // the server sent earlier has then arrived too.
    void hear() {
        server->advance(1000);
        EXPECT_TRUE(until([&] { return GlobalConfig::cipherTime() == server->seconds(); }));
    }
};
