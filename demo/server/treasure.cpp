// The treasure hunt (寻宝): the player draws treasures, which wait in his treasury. Each draw gives points, for which
// he gets rewards, turns of a secret wheel, and items in exchange.
#include "Bag.h"
#include "base/calendar.h"
#include "base/lists.h"
#include "Deeds.h"
#include "features/welfare/treasure/events.h"
#include "features/welfare/treasure/messages.h"
#include "gamedata/Definitions.h"
#include "Lots.h"
#include "Mailbox.h"
#include "OnActivity.h"
#include "OnCommand.h"
#include "screens/texts.h"
#include "Server.h"
#include "world/notices/events.h"

namespace treasure {

using namespace demo;

enum Refusal { tooFewPoints = 10137, noTurnLeft = 215414, treasuryFull = -2226 };
constexpr int32_t token = 210200113;  // the price of a draw
constexpr int32_t pill = 210200114;   // gives experience
constexpr int32_t treasury = SequenceUtil::sbaozang;
constexpr int32_t pointsPerDraw = 10;
constexpr size_t mostNews = 30;

// The treasure hunt of one player. A week is counted from the opening of the server.
struct Hunt {
    static constexpr const char* saved = "treasure";
    template <class S> void body(S& s) { s(points, day, free, week, drawn, turns, won, claimed, finds, exchanged); }
    // The points that the player has reached this week, including those that he has exchanged for items.
    int32_t reached() const { return points + exchanged; }

    int32_t points = 0;
    int32_t day = 0, free = 0;     // the number of free draws that are left on the day `day`
    int32_t week = 0, drawn = 0;   // the number of draws in the week `week`
    int32_t turns = 0;             // how often the player has turned the secret wheel this week
    std::vector<int32_t> won;      // items that the secret wheel has brought this week
    std::vector<int32_t> claimed;  // the points of the rewards that were claimed this week
    std::vector<ItemCount> finds;  // the latest treasures
    // The points that were exchanged for items this week, minus the points that the player still had from earlier
    // weeks. So `points` plus this number are the points that he has reached this week, see reached().
    int32_t exchanged = 0;
    bool listens = false;  // the client shows the news of all treasure hunters
};
// The latest treasures of all players, the newest first.
struct News {
    static constexpr const char* saved = "treasurenews";
    std::vector<TreasureFinder> finders;
};

// The player's treasure hunt. On a new day he has a free draw again, and in a new week the counts begin at 0.
Hunt& huntOf(Role& role) {
    auto& hunt = role.get<Hunt>();
    if (role.server.updateDay(hunt.day)) hunt.free = 1;
    int32_t week = (role.server.day() - 1) / 7;
    if (hunt.week != week) {
        hunt.week = week;
        hunt.drawn = hunt.turns = 0;
        hunt.exchanged = -hunt.points;
        hunt.won.clear();
        hunt.claimed.clear();
    }
    return hunt;
}

// The row with the treasures that can be found on this day of the server.
const Value& rowOfToday(const Server& server) {
    for (const Value::Field& row : table("random").fields())
        if (row.value["kaifu"][0].i() <= server.day() && server.day() <= row.value["kaifu"][1].i()) return row.value;
    return table("random")[1];
}

// Draws one of the treasures of a row. A treasure with the double "rate" is drawn twice as often.
ItemCount drawFrom(const Value& row) {
    const Value& rates = row["rate"];
    int32_t sum = 0, place = 0;
    for (const Value& rate : rates.items()) sum += rate.i();
    int32_t remainder = pick(static_cast<size_t>(sum));
    while (remainder >= rates[place].i()) {
        remainder -= rates[place].i();
        ++place;
    }
    return {row["show"][place].i(), row["num"][place].i()};
}

// Adds the treasures to the news, and sends them to all players who show the news.
void announce(Role& role, const std::vector<ItemCount>& items) {
    TreasureFinder finder{role.record.id, role.record.nickname, items};
    auto& finders = role.server.get<News>().finders;
    finders.insert(finders.begin(), finder);
    if (finders.size() > mostNews) finders.pop_back();
    role.server.accounts.eachRole([&](Role& other) {
        if (other.gate && other.get<Hunt>().listens) other.send(treasureFound, finder);
    });
}

// Takes the price of 1, 10 or 50 draws. A player with a privilege has free draws.
void payDraws(Role& role, Hunt& hunt, int32_t count) {
    if (count <= hunt.free && role.record.tequanLvl > 0) {
        hunt.free -= count;
        return;
    }
    const Value& prices = table("random")[1]["item_num"];
    int32_t tokens = 1;
    if (count == 10) tokens = prices[1].i();
    if (count == 50) tokens = prices[2].i();
    useUp(role, token, tokens);
}

// The activity that rewards many draws in a week.
constexpr int32_t weeklyRewardsId = 2042;
bool hasDrawnEnough(const Role& role, int32_t, const Value& row) {
    return role.get<Hunt>().drawn >= row.i("get_condition1");
}
void beginDay(Role& role) { huntOf(role); }
const OnActivity weeklyRewards(weeklyRewardsId, {.isDue = hasDrawnEnough, .isWeekly = true, .begin = beginDay});
const OnSpecial hunts(XinHuoDongGanS::TreasureHunts, [](Role& role) { return huntOf(role).drawn; });

// The table "jifen_random" has rewards ("award") and the secret wheel ("info"), each in several versions for different
// days of the server. Returns the version for today.
const Value& tierOf(const Server& server, const char* part) {
    const Value& tiers = table("jifen_random")[part];
    for (const Value::Field& tier : tiers.fields()) {
        const Value& days = tier.value[0]["kaifu_day"];
        if (days[0].i() <= server.day() && server.day() <= days[1].i()) return tier.value;
    }
    return tiers[1];
}

// Returns true if the player can claim the reward for `count` points. There are rewards for certain numbers of points
// that a player has reached in a week.
bool isDue(const Hunt& hunt, int32_t count) { return hunt.reached() >= count && !has(hunt.claimed, count); }
void listDue(const Role& role, DueList& due) {
    const auto& hunt = role.get<Hunt>();
    for (const Value& row : tierOf(role.server, "award").items())
        if (int32_t count = row.i("count"); isDue(hunt, count))
            due.add(count, hunt.week, row["award_item"], row["award_num"]);
}
const OnDue milestones("秘宝奖励", {.list = listDue, .begin = beginDay});
// The client offers a reward only as long as the player still has as many points. If he has exchanged them before he
// claimed the reward, it is sent by mail.
void sendUnlisted(Role& role) {
    Hunt& hunt = huntOf(role);
    for (const Value& row : tierOf(role.server, "award").items()) {
        int32_t count = row.i("count");
        if (!isDue(hunt, count) || hunt.points >= count) continue;
        takeDue(role, [&] { book(hunt.claimed, count); });
        role.get<Mailbox>().reward("秘宝奖励", "寻宝积分已经达到，这是你的奖励。", row["award_item"], row["award_num"]);
    }
}

// Draws treasures into the treasury, and returns them with equal items put together.
std::vector<ItemCount> drawIntoTreasury(Role& role, int32_t count) {
    std::vector<ItemCount> found;
    for (int32_t i = 0; i < count; ++i) {
        ItemCount item = drawFrom(rowOfToday(role.server));
        role.get<Bag>().give(item.cid, item.count, Came::Silent, treasury);
        auto known = std::ranges::find(found, item.cid, &ItemCount::cid);
        if (known == found.end()) found.push_back(item);
        else known->count += item.count;
    }
    return found;
}
// The first item of the best quality.
int32_t bestOf(const std::vector<ItemCount>& items) {
    auto qualityOf = [](const ItemCount& item) { return table("item")[item.cid].i("color"); };
    return std::ranges::max_element(items, {}, qualityOf)->cid;
}
// Draws 1, 10 or 50 treasures. The answer contains the best of them, which the client shows.
const OnCommand draw(drawTreasures, [](Role& role, int32_t, int32_t count) {
    auto& hunt = huntOf(role);
    if (count != 1 && count != 10 && count != 50) throw Refused{Texts::conditionsNotMet};
    auto treasures = static_cast<int32_t>(role.get<Bag>().list(treasury).items.size());
    if (treasures + count > Bag::treasuryLength) throw Refused{treasuryFull};
    payDraws(role, hunt, count);
    std::vector<ItemCount> found = drawIntoTreasury(role, count);
    hunt.points += pointsPerDraw * count;
    hunt.drawn += count;
    sendUnlisted(role);
    hunt.finds.insert(hunt.finds.begin(), found.begin(), found.end());
    hunt.finds.resize(std::min(hunt.finds.size(), mostNews));
    role.send(gotTreasures, found);
    announce(role, found);
    if (hunt.listens) role.send(ownTreasureLog, hunt.finds);
    tellActivity(role, weeklyRewardsId);
    did(role, Deed::Dug, 0, count);
    return TreasureDrawn{bestOf(found), hunt.points};
});

const OnCommand counts(Events::s_tabaojifen, [](Role& role) {
    const auto& hunt = huntOf(role);
    return TreasureCounts{role.record.tequanLvl > 0 ? hunt.free : 0, hunt.drawn};
});

// The client begins to show the latest treasures of all players. They are sent to it until it sends closebaozang.
const OnCommand listen(followTreasures, [](Role& role) {
    auto& hunt = role.get<Hunt>();
    hunt.listens = true;
    role.send(treasureLog, role.server.get<News>().finders);
    role.send(ownTreasureLog, hunt.finds);
    return NoAnswer{};
});
// Stops sending the treasures of other players when the player enters the game, because his client doesn't show them
// yet.
const OnDeed returned([](Role& role, Deed deed, int32_t, int32_t) {
    if (deed == Deed::Returned) role.get<Hunt>().listens = false;
});
const OnCommand silence(Events::closebaozang, [](Role& role) {
    role.get<Hunt>().listens = false;
    return NoAnswer{};
});

// Moves a treasure from the treasury into the bag. With the slot 0 all treasures are moved, as far as the bag has room.
const OnCommand take(fetchTreasure, [](Role& role, OwnSlot wanted) {
    int32_t seq = wanted.told;
    auto& bag = role.get<Bag>();
    if (seq && SequenceUtil::GetType(seq) != treasury) throw Refused{Texts::conditionsNotMet};
    if (seq) return bag.move(seq, bag.at(seq).counts, SequenceUtil::sBag);
    forEach(bag.list(treasury).items,
            [&](const ItemRecord& item) { bag.move(item.seq, item.counts, SequenceUtil::sBag); });
});

// A pill that gives experience.
const OnUse learn("add_exp", OnUse::always, [](Role& role, const Value& effect, int32_t count) {
    gainExp(role, effect.i("value") * int64_t{count});
});
// Uses all pills that lie in the treasury, without moving them into the bag.
const OnCommand takePills(takeTreasurePills, [](Role& role) {
    auto& bag = role.get<Bag>();
    for (const ItemRecord& item : bag.list(treasury).items) {
        if (item.cid != pill) continue;
        bag.take(item.seq, item.counts, Went::Used);
        gainExp(role, table("prop")[pill]["effect"].i("value") * int64_t{item.counts});
    }
});

// The day on which the server opened, as 20270103.
int32_t openingDate(const Server& server) {
    Calendar opened(server.now() - (server.day() - 1) * 86400000LL);
    return opened.year * 10000 + opened.month * 100 + opened.day;
}

// Returns how many turns of the secret wheel the player gets for these points. There are at most as many turns as
// prizes, because each prize can be won once.
int32_t turnsFor(const Server& server, int32_t points) {
    const Value& prizes = tierOf(server, "info");
    int32_t pointsPerTurn = std::max(prizes[0].i("sub_point"), 1);
    return std::min(points / pointsPerTurn, static_cast<int32_t>(prizes.size()));
}
// The number of used turns as it is sent to the client. The client computes the remaining turns from the points that
// the player has now, without the points that he has exchanged for items. So that it gets the right result, the turns
// for the exchanged points are subtracted here. The number can therefore be negative.
int32_t turnsTold(const Server& server, const Hunt& hunt) {
    bool isOver = hunt.turns >= static_cast<int32_t>(tierOf(server, "info").size());
    if (isOver) return hunt.turns;
    int32_t turnsOfExchanged = turnsFor(server, hunt.reached()) - turnsFor(server, hunt.points);
    return hunt.turns - turnsOfExchanged;
}

// Returns the state of the secret wheel and of the rewards for the client. The client offers all rewards for which the
// player has enough points. But points of earlier weeks don't count: the rewards that he could only claim with them are
// sent as negative numbers, so that the client doesn't offer them.
MiBaoVo secretOf(Role& role) {
    const auto& hunt = huntOf(role);
    MiBaoVo secret{hunt.points, turnsTold(role.server, hunt), hunt.won, hunt.claimed, openingDate(role.server), {}};
    for (const Value& row : tierOf(role.server, "award").items()) {
        int32_t points = row.i("count");
        bool isOfEarlierWeeks = hunt.reached() < points && points <= hunt.points;
        if (isOfEarlierWeeks) secret.xunbaorr.push_back(-points);
    }
    for (const Value& item : tierOf(role.server, "info")[0]["items"].items())
        secret.swItemArr.push_back({item[0].i(), item[1].i()});
    return secret;
}
const OnCommand secret(Events::send_baozangmibao_info, [](Role& role) { return secretOf(role); });

// Exchanges points for an item. Some items also cost another item.
const OnCommand exchange(exchangeTreasure, [](Role& role, int32_t page, int32_t cid) {
    auto& hunt = huntOf(role);
    auto& bag = role.get<Bag>();
    const Value& row = table("exchange")[page][cid];
    int32_t price = row.i("jifen"), neededItem = row.i("item_id");
    bool canBuy = !row.isNull() && hunt.points >= price && hasReached(role, row.i("show_lvl"));
    if (!canBuy) throw Refused{tooFewPoints};
    bag.checkRoom(std::vector<Value>{cid}, {});
    if (neededItem) useUp(role, neededItem, 1);
    hunt.points -= price;
    hunt.exchanged += price;
    sendUnlisted(role);
    bag.give(cid, 1, Came::Reward);
});

// Draws a prize of the secret wheel that the player hasn't won yet.
ItemCount nextPrize(const Server& server, const std::vector<int32_t>& won) {
    std::vector<ItemCount> remaining;
    for (const Value& prize : tierOf(server, "info")[0]["items"].items()) {
        int32_t item = prize[0].i(), count = prize[1].i();
        if (!has(won, item)) remaining.push_back({item, count});
    }
    return remaining.at(static_cast<size_t>(pick(remaining.size())));
}
const OnCommand spin(Events::send_mibaoaward_info, [](Role& role) {
    auto& hunt = huntOf(role);
    if (hunt.turns >= turnsFor(role.server, hunt.reached())) throw Refused{noTurnLeft};
    if (!role.get<Bag>().hasRoom()) throw Refused{Texts::bagFull};
    ItemCount prize = nextPrize(role.server, hunt.won);
    takeDue(role, [&] {
        ++hunt.turns;
        hunt.won.push_back(prize.cid);
    });
    role.get<Bag>().give(prize.cid, prize.count, Came::Found);
    return TreasureWon{prize.cid, turnsTold(role.server, hunt)};
});
// Lists a prize for each turn that the player hasn't used.
void listTurns(const Role& role, DueList& due) {
    const auto& hunt = role.get<Hunt>();
    std::vector<int32_t> won = hunt.won;
    int32_t turnsInAll = turnsFor(role.server, hunt.reached());
    for (int32_t turn = hunt.turns; turn < turnsInAll; ++turn) {
        ItemCount prize = nextPrize(role.server, won);
        due.add(turn, hunt.week, {prize});
        won.push_back(prize.cid);
    }
}
const OnDue turns("秘宝转盘", {.list = listTurns, .begin = beginDay});

// Claims the reward for a number of points.
const OnCommand milestone(Events::send_mibaoxunaward_info, [](Role& role, int32_t count) {
    auto& hunt = huntOf(role);
    for (const Value& row : tierOf(role.server, "award").items()) {
        if (row.i("count") != count) continue;
        if (hunt.reached() < count) throw Refused{Texts::conditionsNotMet};
        return role.get<Bag>().claim(hunt.claimed, count, row["award_item"], row["award_num"]);
    }
    throw Refused{Texts::conditionsNotMet};
});

}  // namespace treasure
