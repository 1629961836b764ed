// Players of an earlier version must have the same things and progress with today's server. The folder "played" has the
// file of an evening with several players for each published version, named by its commit. `tools/evening` makes the
// next file.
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

// The places of the player's money in his record, and of the second at which he has logged out.
enum InRecord { ingots = 24, coins = 29, loggedOut = 30 };

// Adds to the player's things the rewards that he can claim (`due`). If he can still claim them today, their present
// contents count: some rewards are drawn at random each time, and a newer version may give more.
Things withDue(Things things, const Value& due, const Value& dueToday) {
    for (const Value& reward : due.items()) {
        auto isSame = [&](const Value& other) {
            return reward[0].s() == other[0].s() && reward[1].i() == other[1].i();
        };
        auto sameToday = std::ranges::find_if(dueToday.items(), isSame);
        for (const Value& item : (sameToday == dueToday.items().end() ? reward : *sameToday)[4].items())
            addThing(things, item[0], item[1]);
    }
    return things;
}

// Values that may differ after a login, by their place in the file: times, life, the player's position and what he can
// claim.
const std::regex passing(R"(.*\.(record\.(7|8|9|10|20|21|22|23|30)|played|(due|excursion|seen|activities\.5)(\..*)?))");
const std::regex strength(R"(.*\.record\.(39|41))");  // a newer version may only make players stronger

// Lists the values that are missing or different now. A newer version may add fields behind the others.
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

// Lists the parts of a player's file that no struct reads any more. They are still copied to the new file, but the
// player has lost them.
std::string unknownOf(const Value& states) {
    std::string known = "\n" + *readFile(inSources("tests/saved.txt")), unknown;
    for (const Value::Field& state : states.fields()) {
        std::string name = "\n" + std::string(state.name());
        if (known.find(name + ":") == known.npos && known.find(name + "@") == known.npos) unknown += name;
    }
    return unknown;
}

struct PackageUpdate : LocalServer {
    // Starts the server with the file of this version, at the time when the last player has logged out. Returns the
    // file.
    Value open(const std::string& version) {
        std::string text = *readFile(inSources("tests/played/" + version));
        Value kept = *parseJson(text);
        int32_t lastLogout = 0;
        for (const Value::Field& account : kept["accounts"].fields())
            for (const Value& role : account.value["roles"].items())
                lastLogout = std::max(lastLogout, role["record"][loggedOut].i());
        server.reset();
        writeFile(root + "/" + version, text);
        server = std::make_unique<demo::Server>(
            Value::object({{"time", lastLogout}, {"accounts", root + "/" + version}, {"files", inBuild("package")}}));
        return kept;
    }
};

// Each player of each version logs in. He must have the same things as before, and his file the same values.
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

// The clock of the server's machine was 30 days ahead on the first evening, and is right on the next ones.
struct PackageClock : LocalServer {
    static constexpr int32_t hour = 3600, day = 24 * hour, ahead = 30 * day;

    PackageClock() {
        options.set("files", inBuild("package"));
        options.set("accounts", root + "/world");
    }
    // Starts the server at this time, and logs the player in.
    void begin(int32_t time) {
        client.reset();
        server.reset();
        options.set("time", time);
        server = std::make_unique<demo::Server>(options);
        client = std::make_unique<Client>();
        client->hear({listBossLives, Events::s_xuanshang, askMine, hireMiner, dispatchMiner});
        play(*client);
    }
    // A value in the server's list of activities, by its number. 0 if it isn't in the list.
    int32_t activityValue(int32_t key) {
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

// The server has saved times that lie 30 days in the future. After its clock was corrected, everything that happens
// daily or hourly must go on at once, and not only in 30 days.
TEST_F(PackageClock, NothingWaitsForADayOnWhichTheClockWasAhead) {
    // While the clock is 30 days ahead, the player sends out a miner and uses everything that is limited per day.
    begin(startTime + ahead);
    demo::Role& role = *server->accounts.findRole(client->read<PlayerRecord>(ownRecordCame).id);
    role.record.lvl = 40;
    role.record.gift = 1'000'000;
    EXPECT_EQ(ask(*client, hireMiner, 0), 0);
    EXPECT_EQ(ask(*client, dispatchMiner, 0), 0);
    scrolls();
    freeBounties();
    activityValue(XinHuoDongGanS::SignInDay);

    // The server restarts with the correct time. The daily rewards are at their first day again, and after an hour the
    // player has more scrolls and the miner has found something.
    begin(startTime);
    EXPECT_EQ(server->day(), 6);
    EXPECT_EQ(activityValue(XinHuoDongGanS::SignInDay), 1);
    EXPECT_LE(activityValue(XinHuoDongGanS::MysteryShopEnd), startTime + 2 * hour);
    EXPECT_GE(freeBounties(), 0);
    int32_t held = scrolls();
    ask(*client, askMine, 0);
    server->advance(hour * 1000);
    EXPECT_GT(scrolls(), held);
    ask(*client, askMine, 0);
    EXPECT_FALSE(client->read<Miner>(askMine).goods.empty());

    // The list of daily rewards goes on with each evening.
    for (int32_t evening : {1, 2}) {
        begin(startTime + evening * day);
        EXPECT_EQ(activityValue(XinHuoDongGanS::SignInDay), evening);
    }
    client.reset();
}

}  // namespace
