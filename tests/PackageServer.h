#pragma once
#include "Bag.h"
#include "clone.h"
#include "config/GlobalConfig.h"
#include "LocalServer.h"
#include "login/messages.h"
#include "world/replication/messages.h"

// The server with all tables of the demo world, and somebody who plays.
struct PackageServer : LocalServer {
    Client b;

    PackageServer() {
        server.reset();
        options.set("files", inBuild("package"));
        options.set("day", 9);
        server = std::make_unique<demo::Server>(options);
        for (auto [first, end] : {std::pair(500100, 504000), std::pair(800000, 802300)})
            for (int32_t id = first; id < end; ++id) {
                a.hear({Incoming(id)});
                b.hear({Incoming(id)});
            }
        play(a);
    }
    demo::Role& role(Client& client) { return *server->accounts.findRole(client.read<PlayerRecord>(ownRecordCame).id); }
    int32_t slotOf(int32_t cid) {
        for (const ItemRecord& item : role(a).get<demo::Bag>().list(SequenceUtil::sBag).items)
            if (item.cid == cid) return item.seq;
        return 0;
    }
    // The server begins anew, and its clock is so many seconds ahead of what it was.
    void restart(Client& client, int32_t ahead) {
        client.gate->close();
        options.set("time", server->seconds() + ahead);
        server.reset();
        server = std::make_unique<demo::Server>(options);
        client.came.clear();
        play(client);
        ask(client, beReady);
    }
    // A second after a change the server tells all what time it is.
    void hear() {
        server->advance(1000);
        EXPECT_TRUE(until([&] { return GlobalConfig::cipherTime() == server->seconds(); }));
    }
};
