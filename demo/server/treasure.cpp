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

enum Refusal { tooFewPoints = 10137, noTurn = 215414, treasuryFull = -2226, notYet = -2222 };
constexpr int32_t token = 210200113, pill = 210200114, treasury = SequenceUtil::sbaozang;
constexpr int32_t pointsPerDraw = 10;
constexpr size_t newsKept = 30;

// How somebody hunts for treasures.
struct Hunt {
    static constexpr const char* saved = "treasure";
    template <class S> void body(S& s) { s(points, day, free, week, drawn, turns, won, claimed, finds, exchanged); }
    int32_t reached() const { return points + exchanged; }

    int32_t points = 0;
    int32_t day = 0, free = 0;    // one draw a day costs nothing
    int32_t week = 0, drawn = 0;  // and what was drawn in this week of the server
    int32_t turns = 0;            // of the secret wheel
    std::vector<int32_t> won, claimed;
    std::vector<ItemCount> finds;
    int32_t exchanged = 0;  // points of this week: what they have brought him stays his; below 0 those of earlier ones
    bool listens = false;
};
// What everybody found of late, the newest in front.
struct News {
    static constexpr const char* saved = "treasurenews";
    std::vector<TreasureFinder> finders;
};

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

const Value& rowOfToday(const Server& server) {
    for (const Value::Field& row : table("random").fields())
        if (row.value["kaifu"][0].i() <= server.day() && server.day() <= row.value["kaifu"][1].i()) return row.value;
    return table("random")[1];
}

// One of those that the window shows.
ItemCount drawFrom(const Value& row) {
    int32_t sum = 0, place = 0;
    for (const Value& rate : row["rate"].items()) sum += rate.i();
    for (int32_t left = pick(static_cast<size_t>(sum)); left >= row["rate"][place].i(); ++place)
        left -= row["rate"][place].i();
    return {row["show"][place].i(), row["num"][place].i()};
}

void tell(Role& role, const std::vector<ItemCount>& items) {
    TreasureFinder finder{role.record.id, role.record.nickname, items};
    auto& finders = role.server.get<News>().finders;
    finders.insert(finders.begin(), finder);
    if (finders.size() > newsKept) finders.pop_back();
    role.server.accounts.eachRole([&](Role& other) {
        if (other.gate && other.get<Hunt>().listens) other.send(treasureFound, finder);
    });
}

void pay(Role& role, Hunt& hunt, int32_t count) {
    if (count <= hunt.free && role.record.tequanLvl > 0) {
        hunt.free -= count;
        return;
    }
    const Value& prices = table("random")[1]["item_num"];
    useUp(role, token, count == 1 ? 1 : prices[count == 10 ? 1 : 2].i());
}

// Who hunts often in a week gets something more.
constexpr int32_t rewards = 2042;
const OnActivity often(rewards,
                       {.isDue = [](const Role& role, int32_t,
                                    const Value& row) { return role.get<Hunt>().drawn >= row.i("get_condition1"); },
                        .isWeekly = true,
                        .begin = [](Role& role) { huntOf(role); }});
const OnSpecial hunts(XinHuoDongGanS::TreasureHunts, [](Role& role) { return huntOf(role).drawn; });

const Value& tierOf(const Server& server, const char* part) {
    const Value& tiers = table("jifen_random")[part];
    for (const Value::Field& tier : tiers.fields())
        if (tier.value[0]["kaifu_day"][0].i() <= server.day() && server.day() <= tier.value[0]["kaifu_day"][1].i())
            return tier.value;
    return tiers[1];
}

// Rewards for so many points. They are listed as long as he has that many; behind that they come by letter.
bool isDue(const Hunt& hunt, int32_t count) { return hunt.reached() >= count && !has(hunt.claimed, count); }
void listDue(const Role& role, DueList& due) {
    const auto& hunt = role.get<Hunt>();
    for (const Value& row : tierOf(role.server, "award").items())
        if (int32_t count = row.i("count"); isDue(hunt, count))
            due.add(count, hunt.week, row["award_item"], row["award_num"]);
}
const OnDue milestones("秘宝奖励", {.list = listDue, .begin = [](Role& role) { huntOf(role); }});
void sendUnlisted(Role& role) {
    Hunt& hunt = huntOf(role);
    for (const Value& row : tierOf(role.server, "award").items()) {
        int32_t count = row.i("count");
        if (!isDue(hunt, count) || hunt.points >= count) continue;
        takeDue(role, [&] { book(hunt.claimed, count); });
        role.get<Mailbox>().reward("秘宝奖励", "寻宝积分已经达到，这是你的奖励。", row["award_item"], row["award_num"]);
    }
}

const OnCommand draw(drawTreasures, [](Role& role, int32_t, int32_t count) {
    auto& hunt = huntOf(role);
    auto& bag = role.get<Bag>();
    if (count != 1 && count != 10 && count != 50) throw Refused{notYet};
    if (static_cast<int32_t>(bag.list(treasury).items.size()) + count > Bag::treasuryLength)
        throw Refused{treasuryFull};
    pay(role, hunt, count);
    std::vector<ItemCount> found;
    int32_t best = 0;
    for (int32_t i = 0; i < count; ++i) {
        ItemCount item = drawFrom(rowOfToday(role.server));
        bag.give(item.cid, item.count, Came::Silent, treasury);
        auto known = std::ranges::find(found, item.cid, &ItemCount::cid);
        if (known == found.end()) found.push_back(item);
        else known->count += item.count;
        if (!best || table("item")[item.cid].i("color") > table("item")[best].i("color")) best = item.cid;
    }
    hunt.points += pointsPerDraw * count;
    hunt.drawn += count;
    sendUnlisted(role);
    hunt.finds.insert(hunt.finds.begin(), found.begin(), found.end());
    hunt.finds.resize(std::min(hunt.finds.size(), newsKept));
    role.send(gotTreasures, found);
    tell(role, found);
    if (hunt.listens) role.send(ownTreasureLog, hunt.finds);
    tellActivity(role, rewards);
    did(role, Deed::Dug, 0, count);
    return TreasureDrawn{best, hunt.points};
});

const OnCommand counts(Events::s_tabaojifen, [](Role& role) {
    const auto& hunt = huntOf(role);
    return TreasureCounts{role.record.tequanLvl > 0 ? hunt.free : 0, hunt.drawn};
});

const OnCommand listen(followTreasures, [](Role& role) {
    auto& hunt = role.get<Hunt>();
    hunt.listens = true;
    role.send(treasureLog, role.server.get<News>().finders);
    role.send(ownTreasureLog, hunt.finds);
    return NoAnswer{};
});
// A new client listens to nobody yet.
const OnDeed returned([](Role& role, Deed deed, int32_t, int32_t) {
    if (deed == Deed::Returned) role.get<Hunt>().listens = false;
});
const OnCommand silence(Events::closebaozang, [](Role& role) {
    role.get<Hunt>().listens = false;
    return NoAnswer{};
});

// One, or all for which there is room.
const OnCommand take(fetchTreasure, [](Role& role, OwnSlot wanted) {
    int32_t seq = wanted.told;
    auto& bag = role.get<Bag>();
    if (seq && SequenceUtil::GetType(seq) != treasury) throw Refused{notYet};
    if (seq) return bag.move(seq, bag.at(seq).counts, SequenceUtil::sBag);
    forEach(bag.list(treasury).items,
            [&](const ItemRecord& item) { bag.move(item.seq, item.counts, SequenceUtil::sBag); });
});

const OnUse learn("add_exp", OnUse::always, [](Role& role, const Value& effect, int32_t count) {
    gainExp(role, effect.i("value") * int64_t{count});
});
const OnCommand takePills(takeTreasurePills, [](Role& role) {
    auto& bag = role.get<Bag>();
    for (const ItemRecord& item : bag.list(treasury).items) {
        if (item.cid != pill) continue;
        bag.take(item.seq, item.counts, Went::Used);
        gainExp(role, table("prop")[pill]["effect"].i("value") * int64_t{item.counts});
    }
});

int32_t firstDay(const Server& server) {
    Calendar opened(server.now() - (server.day() - 1) * 86400000LL);
    return opened.year * 10000 + opened.month * 100 + opened.day;
}

// The wheel has a turn for so many points, and wins each thing once.
int32_t turnsFor(const Server& server, int32_t points) {
    const Value& rows = tierOf(server, "info");
    return std::min(points / std::max(rows[0].i("sub_point"), 1), static_cast<int32_t>(rows.size()));
}
// As the client counts them, from the points that he still has. Below 0 there are more.
int32_t turnsTold(const Server& server, const Hunt& hunt) {
    bool isOver = hunt.turns >= static_cast<int32_t>(tierOf(server, "info").size());
    return isOver ? hunt.turns : hunt.turns - turnsFor(server, hunt.reached()) + turnsFor(server, hunt.points);
}

MiBaoVo secretOf(Role& role) {
    const auto& hunt = huntOf(role);
    MiBaoVo secret{hunt.points, turnsTold(role.server, hunt), hunt.won, hunt.claimed, firstDay(role.server), {}};
    for (const Value& row : tierOf(role.server, "award").items())
        if (int32_t count = row.i("count"); hunt.reached() < count && count <= hunt.points)
            secret.xunbaorr.push_back(-count);
    for (const Value& item : tierOf(role.server, "info")[0]["items"].items())
        secret.swItemArr.push_back({item[0].i(), item[1].i()});
    return secret;
}
const OnCommand secret(Events::send_baozangmibao_info, [](Role& role) { return secretOf(role); });

const OnCommand exchange(exchangeTreasure, [](Role& role, int32_t page, int32_t cid) {
    auto& hunt = huntOf(role);
    auto& bag = role.get<Bag>();
    const Value& row = table("exchange")[page][cid];
    if (row.isNull() || hunt.points < row.i("jifen") || !hasReached(role, row.i("show_lvl")))
        throw Refused{tooFewPoints};
    bag.checkRoom(std::vector<Value>{cid}, {});
    if (int32_t needed = row.i("item_id")) useUp(role, needed, 1);
    hunt.points -= row.i("jifen");
    hunt.exchanged += row.i("jifen");
    sendUnlisted(role);
    bag.give(cid, 1, Came::Reward);
});

ItemCount nextPrize(const Server& server, const std::vector<int32_t>& won) {
    std::vector<ItemCount> left;
    for (const Value& item : tierOf(server, "info")[0]["items"].items())
        if (!has(won, item[0].i())) left.push_back({item[0].i(), item[1].i()});
    return left.at(static_cast<size_t>(pick(left.size())));
}
const OnCommand spin(Events::send_mibaoaward_info, [](Role& role) {
    auto& hunt = huntOf(role);
    if (turnsFor(role.server, hunt.reached()) <= hunt.turns) throw Refused{noTurn};
    if (!role.get<Bag>().hasRoom()) throw Refused{Texts::bagFull};
    ItemCount prize = nextPrize(role.server, hunt.won);
    takeDue(role, [&] {
        ++hunt.turns;
        hunt.won.push_back(prize.cid);
    });
    role.get<Bag>().give(prize.cid, prize.count, Came::Found);
    return TreasureWon{prize.cid, turnsTold(role.server, hunt)};
});
const OnDue turns("秘宝转盘", {.list =
                                   [](const Role& role, DueList& due) {
                                       const auto& hunt = role.get<Hunt>();
                                       std::vector<int32_t> won = hunt.won;
                                       int32_t all = turnsFor(role.server, hunt.reached());
                                       for (int32_t turn = hunt.turns; turn < all; ++turn) {
                                           due.add(turn, hunt.week, {nextPrize(role.server, won)});
                                           won.push_back(due.all.back().items[0].cid);
                                       }
                                   },
                               .begin = [](Role& role) { huntOf(role); }});

const OnCommand milestone(Events::send_mibaoxunaward_info, [](Role& role, int32_t count) {
    auto& hunt = huntOf(role);
    for (const Value& row : tierOf(role.server, "award").items()) {
        if (row.i("count") != count) continue;
        if (hunt.reached() < count) throw Refused{notYet};
        return role.get<Bag>().claim(hunt.claimed, count, row["award_item"], row["award_num"]);
    }
    throw Refused{notYet};
});

}  // namespace treasure
