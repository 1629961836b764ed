// Who has played an earlier version has as much with today's server. The folder "played" has an evening of four players
// for each that was published, called by its commit. `tools/evening` plays the next one.
#include "attack/belongings.h"
#include "clone.h"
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

}  // namespace
