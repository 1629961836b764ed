// Who has played an earlier version has the same with today's server. The folder "played" has an evening of some
// players for each that was published, called by its commit. `tools/evening` plays the next one.
#include "attack/belongings.h"
#include "clone.h"
#include "features/activities/frame/messages.h"
#include "features/bosses/messages.h"
#include "features/dungeons/messages.h"
#include "features/social/mail/messages.h"
#include "LocalServer.h"
#include "login/messages.h"
#include "session/events.h"
#include "world/replication/messages.h"

#include <regex>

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

// What may differ after a login, by its place in the file: clocks, life, where somebody is, and what he can claim.
const std::regex passing(R"(.*\.(record\.(7|8|9|10|20|21|22|23|30)|played|(due|excursion|seen|activities\.5)(\..*)?))");
const std::regex strength(R"(.*\.record\.(39|41))");  // behind the name and level of a guild, where there is one

// Lists what is lost or has another value. A newer version may add fields behind the others.
std::string changesIn(const Value& before, const Value& now, const std::string& place) {
    std::string changes;
    for (const Value::Field& field : before.fields())
        changes += changesIn(field.value, now[field.name()], place + "." + std::string(field.name()));
    for (int64_t i = 0; i < std::ssize(before.items()); ++i)
        changes += changesIn(before[i], now[i], place + "." + std::to_string(i));
    bool isRow = before.kind() == Value::List || before.kind() == Value::Object;
    bool isSame = isRow ? now.kind() == before.kind() : now == before;
    if (isSame || std::regex_match(place, passing)) return changes;
    if (std::regex_match(place, strength) && now.d() > before.d()) return changes;
    return changes + "\n" + place + " was " + toJson(before) + " and is " + toJson(now);
}

// A state that no struct reads any more is still copied from file to file, but its player has lost it.
std::string unknownOf(const Value& states) {
    std::string known = "\n" + *readFile(inSources("tests/saved.txt")), unknown;
    for (const Value::Field& state : states.fields()) {
        std::string name = "\n" + std::string(state.name());
        if (known.find(name + ":") == known.npos && known.find(name + "@") == known.npos) unknown += name;
    }
    return unknown;
}

struct PackageUpdate : LocalServer {
    // The whole file, as its last player has left it.
    Value open(const std::string& version) {
        std::string text = *readFile(inSources("tests/played/" + version));
        Value kept = *parseJson(text);
        int32_t evening = 0;
        for (const Value::Field& account : kept["accounts"].fields())
            for (const Value& role : account.value["roles"].items())
                evening = std::max(evening, role["record"][left].i());
        server.reset();
        writeFile(root + "/" + version, text);
        server = std::make_unique<demo::Server>(
            Value::object({{"time", evening}, {"accounts", root + "/" + version}, {"files", inBuild("package")}}));
        return kept;
    }
};

TEST_F(PackageUpdate, BringsAndTakesNothing) {
    std::vector<std::string> versions = listFolder(inSources("tests/played"));
    ASSERT_FALSE(versions.empty());
    for (const std::string& version : versions) {
        Value file = open(version);
        EXPECT_EQ(unknownOf(file["states"]), "") << "states of " << version;
        for (const Value::Field& account : file["accounts"].fields()) {
            const Value &kept = account.value["roles"][0], &record = kept["record"], &states = kept["states"];
            Client client;
            client.hear({newMail});
            play(client, std::string(account.name()));
            ask(client, beReady);
            demo::Role& role = *server->accounts.findRole(client.read<PlayerRecord>(ownRecordCame).id);
            Value today = role.states.rows();
            Things before = thingsOf(states, record[ingots].d(), record[coins].d()),
                   now = thingsOf(today, role.record.yb, role.record.gift);
            const Value& due = today["due"][0];
            EXPECT_EQ(changed(withDue(before, states["due"][0], due), withDue(now, due, due)), "")
                << account.name() << " of " << version;
            EXPECT_EQ(unknownOf(states), "") << "states of " << account.name() << " of " << version;
        }
        server->accounts.save();
        EXPECT_EQ(changesIn(file, *parseJson(*readFile(root + "/" + version)), version), "");
    }
}

// A machine's clock was ahead on one evening, and is right on the next ones.
struct PackageClock : LocalServer {
    static constexpr int32_t hour = 3600, day = 24 * hour, ahead = 30 * day;

    PackageClock() {
        options.set("files", inBuild("package"));
        options.set("accounts", root + "/world");
    }
    void begin(int32_t time) {
        client.reset();
        server.reset();
        options.set("time", time);
        server = std::make_unique<demo::Server>(options);
        client = std::make_unique<Client>();
        client->hear({listBossLives, Events::s_xuanshang, askMine, hireMiner, dispatchMiner});
        play(*client);
    }
    int32_t special(int32_t key) {
        ask(*client, listActivities, ActivityAsk{});
        for (const XinHuoDong::Row& row : client->read<ActivityList>(listActivities).special)
            if (row.index == key) return row.value;
        return 0;
    }
    int32_t scrolls() {
        ask(*client, listBossLives, BossLives::World);
        return client->read<BossLives>(listBossLives).itemnum;
    }
    int32_t freeBounties() {
        ask(*client, Events::s_xuanshang);
        return client->read<int32_t>(Events::s_xuanshang);
    }

    std::unique_ptr<Client> client;
};

TEST_F(PackageClock, NothingWaitsForADayOnWhichTheClockWasAhead) {
    begin(startTime + ahead);
    demo::Role& role = *server->accounts.findRole(client->read<PlayerRecord>(ownRecordCame).id);
    role.record.lvl = 40;
    role.record.gift = 1'000'000;
    EXPECT_EQ(ask(*client, hireMiner, 0), 0);
    EXPECT_EQ(ask(*client, dispatchMiner, 0), 0);
    scrolls();
    freeBounties();
    special(XinHuoDongGanS::SignInDay);

    begin(startTime);
    EXPECT_EQ(server->day(), 6);
    EXPECT_EQ(special(XinHuoDongGanS::SignInDay), 1);
    EXPECT_LE(special(XinHuoDongGanS::MysteryShopEnd), startTime + 2 * hour);
    EXPECT_GE(freeBounties(), 0);
    int32_t held = scrolls();
    ask(*client, askMine, 0);
    server->advance(hour * 1000);
    EXPECT_GT(scrolls(), held);
    ask(*client, askMine, 0);
    EXPECT_FALSE(client->read<Miner>(askMine).goods.empty());

    for (int32_t evening : {1, 2}) {
        begin(startTime + evening * day);
        EXPECT_EQ(special(XinHuoDongGanS::SignInDay), evening);
    }
    client.reset();
}

}  // namespace
