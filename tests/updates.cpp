// Who has played an earlier version has as much with today's server. The folder "played" has an evening of four players
// for each that was published, called by its commit. `tools/evening` plays the next one.
#include "attack/belongings.h"
#include "clone.h"
#include "features/activities/frame/messages.h"
#include "features/bosses/messages.h"
#include "features/dungeons/messages.h"
#include "LocalServer.h"

namespace {

enum InRecord { ingots = 24, coins = 29, left = 30 };  // the places of his money, and of the second when he has left

// With what could be claimed. What still can is counted as it is now: some prizes are drawn anew each time, and rewards
// may have become more.
Things withDue(Things things, const Value& due, const Value& now) {
    for (const Value& one : due.items()) {
        auto isSame = [&](const Value& other) { return one[0].s() == other[0].s() && one[1].i() == other[1].i(); };
        auto still = std::ranges::find_if(now.items(), isSame);
        for (const Value& item : (still == now.items().end() ? one : *still)[4].items())
            addThing(things, item[0], item[1]);
    }
    return things;
}

struct PackageUpdate : LocalServer {
    // As its last player has left it.
    Value open(const std::string& version) {
        std::string kept = *readFile(inSources("tests/played/" + version));
        Value accounts = (*parseJson(kept))["accounts"];
        int32_t evening = 0;
        for (const Value::Field& account : accounts.fields())
            for (const Value& role : account.value["roles"].items())
                evening = std::max(evening, role["record"][left].i());
        server.reset();
        writeFile(root + "/" + version, kept);
        server = std::make_unique<demo::Server>(
            Value::object({{"time", evening}, {"accounts", root + "/" + version}, {"files", inBuild("package")}}));
        return accounts;
    }
};

TEST_F(PackageUpdate, BringsAndTakesNothing) {
    std::vector<std::string> versions = listFolder(inSources("tests/played"));
    ASSERT_FALSE(versions.empty());
    for (const std::string& version : versions) {
        Value accounts = open(version);
        for (const Value::Field& account : accounts.fields()) {
            const Value &kept = account.value["roles"][0], &record = kept["record"], &states = kept["states"];
            Client client;
            client.hear({800501});  // of letters
            play(client, std::string(account.name())), ask(client, 100009);
            demo::Role& role = *server->accounts.findRole(client.read<PlayerRecord>(500004).id);
            Value today = role.states.rows();
            Things before = thingsOf(states, record[ingots].d(), record[coins].d()),
                   now = thingsOf(today, role.record.yb, role.record.gift);
            const Value& due = today["due"][0];
            EXPECT_EQ(changed(withDue(before, states["due"][0], due), withDue(now, due, due)), "")
                << account.name() << " of " << version;
        }
    }
}

// A machine's clock was ahead on one evening, and is right on the next ones.
struct PackageClock : LocalServer {
    static constexpr int32_t hour = 3600, day = 24 * hour, ahead = 30 * day;

    PackageClock() { options.set("files", inBuild("package")), options.set("accounts", root + "/world"); }
    void begin(int32_t time) {
        client.reset(), server.reset();
        options.set("time", time);
        server = std::make_unique<demo::Server>(options);
        client = std::make_unique<Client>();
        client->hear({500194, 501700, 502311, 502312, 502315});
        play(*client);
    }
    int32_t special(int32_t key) {
        ask(*client, 103501, ActivityAsk{});
        for (const XinHuoDong::Row& row : client->read<ActivityList>(503501).special)
            if (row.index == key) return row.value;
        return 0;
    }
    int32_t scrolls() {
        ask(*client, 100194, BossLives::World);
        return client->read<BossLives>(500194).itemnum;
    }
    int32_t freeBounties() {
        ask(*client, 101700);
        return client->read<int32_t>(501700);
    }

    std::unique_ptr<Client> client;
};

TEST_F(PackageClock, NothingWaitsForADayOnWhichTheClockWasAhead) {
    constexpr int32_t hireMiner = 102312, sendMiner = 102315, miner = 102311;
    begin(startTime + ahead);
    demo::Role& role = *server->accounts.findRole(client->read<PlayerRecord>(500004).id);
    role.record.lvl = 40, role.record.gift = 1'000'000;
    EXPECT_EQ(ask(*client, hireMiner, 0), 0);
    EXPECT_EQ(ask(*client, sendMiner, 0), 0);
    scrolls(), freeBounties(), special(XinHuoDongGanS::SignInDay);

    begin(startTime);
    EXPECT_EQ(server->day(), 6);
    EXPECT_EQ(special(XinHuoDongGanS::SignInDay), 1);
    EXPECT_LE(special(XinHuoDongGanS::MysteryShopEnd), startTime + 2 * hour);
    EXPECT_GE(freeBounties(), 0);
    int32_t held = scrolls();
    ask(*client, miner, 0);
    server->advance(hour * 1000);
    EXPECT_GT(scrolls(), held);
    ask(*client, miner, 0);
    EXPECT_FALSE(client->read<Miner>(502311).goods.empty());

    for (int32_t evening : {1, 2}) {
        begin(startTime + evening * day);
        EXPECT_EQ(special(XinHuoDongGanS::SignInDay), evening);
    }
    client.reset();
}

}  // namespace
