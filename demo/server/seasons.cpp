// The season of a month: players sign up, fight for points, and the best of each division meet in a knockout.
#include "Asked.h"
#include "Bag.h"
#include "base/lists.h"
#include "base/maps.h"
#include "Battle.h"
#include "Deeds.h"
#include "Duels.h"
#include "Excursion.h"
#include "features/crossserver/season/messages.h"
#include "features/crossserver/season/SeasonCalendar.h"
#include "features/dungeons/team/messages.h"
#include "Fighter.h"
#include "gamedata/DateUtil.h"
#include "gamedata/Definitions.h"
#include "gamedata/Scenes.h"
#include "gamedata/Strength.h"
#include "Hours.h"
#include "Lots.h"
#include "Mailbox.h"
#include "OnBattleground.h"
#include "OnGate.h"
#include "world/replication/messages.h"

namespace demo {

namespace seasons {

constexpr int32_t flower = 210200150;
enum Refusal {
    notOpen = -3108,
    tooLate = -3523,
    tooPoor = -3518,
    tooMany = -3520,
    signedUp = -3521,
    notIn = -3522,
    notQualified = -3524,
    betsPaused = -3021
};
constexpr size_t divisions = 3, places = 16;

SeasonCalendar today(const Server& server) { return SeasonCalendar(server.now()); }
const Value& terms() { return SeasonCalendar::terms(); }

struct Bet {
    int32_t division = 0, money = 0, time = 0;
    int64_t on = 0;
    std::string name;
    int32_t won = 0;
};
struct Competitor {
    static constexpr const char* saved = "season";
    explicit Competitor(Role& role) : role(role), month(today(role.server).month) {}
    template <class S> void body(S& s) {
        s(money, month, division, points, wins, fights, day, tasks, bought, bets, isPaid, won);
    }
    // Another month is another season; money stays.
    void restart() {
        month = today(role.server).month;
        setDivision(-1);
        points = wins = fights = isPaid = won = 0;
        bought.clear();
        bets.clear();
        day = 0;
    }
    // Others see it beside his name.
    void setDivision(int32_t chosen) {
        constexpr int32_t badgeChanged = 22;  // what the push appearanceChanged is about
        division = chosen;
        role.record.bluelvl = chosen + 1;
        Player& player = role.get<Player>();
        player.tell(appearanceChanged, player.id, badgeChanged, role.record.bluelvl);
    }
    void update() {
        int32_t now = today(role.server).day;
        if (day != now) {
            day = now;
            tasks.clear();
        }
    }
    void gain(int32_t gain) {
        constexpr int32_t kind = 34;
        money += gain;
        role.send(valuesChanged, role.record.id, kind, int64_t{gain}, money);
    }
    Role& role;
    int32_t money = 0, month, division = -1, points = 0, wins = 0, fights = 0, day = 0, isPaid = 0;
    int32_t won = 0;      // rounds of the knockout
    int32_t awaited = 0;  // until when, in seconds
    std::vector<SeasonTask> tasks;
    std::map<int32_t, int32_t> bought;
    std::vector<Bet> bets;
};
struct Flowers {
    static constexpr const char* saved = "seasonflowers";
    std::map<int64_t, int32_t> all;
};
// Each step that they reach makes a finalist stronger by one per cent.
int32_t blessingOf(int32_t flowers) {
    return static_cast<int32_t>(
        std::ranges::count_if(terms()["rose_count"].items(), [=](const Value& step) { return flowers >= step.i(); }));
}

void closeLast(Server& server);
Competitor& competitor(Role& role) {
    closeLast(role.server);
    auto& own = role.get<Competitor>();
    own.update();
    return own;
}

void tellState(Role& role, int32_t id) {
    auto& own = competitor(role);
    BattlegroundState state{.id = id,
                            .awardnum = static_cast<int32_t>(own.tasks.size()),
                            .state = waitsForDuel(role, id),
                            .jifen = own.points,
                            .state3 = own.division >= 0};
    role.server.accounts.eachRole([&](Role& other) {
        if (int32_t division = competitor(other).division; division >= 0) ++state.numArr[static_cast<size_t>(division)];
    });
    role.send(askBattleground, state);
}

const OnCommand signUp(signUpForSeason, [](Role& role, int32_t, int32_t division) {
    auto& own = competitor(role);
    if (today(role.server).getState() > SeasonCalendar::Points || division < 0 || division > 2) throw Refused{tooLate};
    if (own.division >= 0) throw Refused{signedUp};
    own.setDivision(division);
    SeasonCounts counts;
    role.server.accounts.eachRole([&](Role& other) {
        if (int32_t his = competitor(other).division; his >= 0) ++counts.counts[static_cast<size_t>(his)];
    });
    return counts;
});

const OnGate camp(MAP_SEASON_CAMP, [](Role& role, int32_t) {
    if (competitor(role).division < 0) throw Refused{notIn};
});

void meetChallenger(Role& role);
const OnCommand enterCamp(enterSeasonCamp, [](Role& role) {
    role.server.world.scene(MAP_SEASON_CAMP)->admit(role);  // also who is there since the last season
    bool isThere = role.record.sceneId == MAP_SEASON_CAMP;
    role.get<Player>().travel(MAP_SEASON_CAMP, {29, 24});
    if (isThere) meetChallenger(role);
});

bool isKnockout(const Server& server) { return today(server).getState() == SeasonCalendar::Knockout; }
std::optional<BracketEntry> opponentOf(Role& role);
void challenge(Role& role, const std::string& opponent);

// In the knockout each has one opponent. Whoever plays now is called, and a fighter of the server stands in for others.
void match(Role& role, int32_t id, int32_t wish) {
    auto& own = competitor(role);
    if (own.division < 0) throw Refused{notIn};
    auto opponent = isKnockout(role.server) ? opponentOf(role) : std::nullopt;
    if (wish && isKnockout(role.server) && !opponent) throw Refused{notQualified};
    bool isFought = opponent || today(role.server).getState() == SeasonCalendar::Points;
    if (wish && !(isFought && today(role.server).isOpen())) throw Refused{notOpen};
    if (wish) own.awaited = 0;
    waitForDuel(role, id, wish, opponent ? opponent->id : 0);
    if (!waitsForDuel(role, id)) return;
    auto other = opponent ? role.server.accounts.findRole(opponent->id) : nullptr;
    if (other && other->gate && opponentOf(*other)) challenge(*other, role.record.nickname);
    else sendRival(role, id);
}
void meetChallenger(Role& role) {
    if (role.server.seconds() < competitor(role).awaited) match(role, Map_Saiji, 1);
}

// Whoever has won goes on, and the other one needn't wait. After a draw their points decide.
void decide(Role& role, const BracketEntry& opponent, Verdict verdict) {
    auto other = role.server.accounts.findRole(opponent.id);
    auto winner = verdict == Verdict::Won ? Maybe(&role) : verdict == Verdict::Lost ? other : nullptr;
    if (winner) winner->get<Competitor>().won = today(role.server).roundsOver() + 1;
    if (other && waitsForDuel(*other, Map_Saiji)) callOffDuel(*other);
}

BattleResult resultOf(Role& role, Verdict verdict, const std::string& foe) {
    constexpr int32_t forWin = 3, forDraw = 1, winMoney = 600, money = 200;  // a bet is 1000 at least
    auto& own = competitor(role);
    bool isWon = verdict == Verdict::Won, isDrawn = verdict == Verdict::Drawn;
    auto opponent = isKnockout(role.server) ? opponentOf(role) : std::nullopt;
    if (opponent) decide(role, *opponent, verdict);
    if (!isKnockout(role.server)) own.points += isWon ? forWin : isDrawn ? forDraw : 0;
    ++own.fights;
    own.wins += isWon;
    auto state = isWon ? SeasonTask::Won : isDrawn ? SeasonTask::Drawn : SeasonTask::Lost;
    own.tasks.push_back({opponent ? opponent->name : foe, state});
    bool hasFought = role.get<Excursion>().place() != nullptr;
    own.gain(isWon ? winMoney : hasFought ? money : 0);
    auto wins = static_cast<int32_t>(std::ranges::count(own.tasks, SeasonTask::Won, &SeasonTask::state));
    return {Map_Saiji, static_cast<int32_t>(verdict), wins, static_cast<int32_t>(own.tasks.size())};
}
const OnDuel finished(Map_Saiji, [](Role& role, Verdict verdict, const std::string& foe) {
    role.get<Excursion>().finish(battleEnded, resultOf(role, verdict, foe));
});

// Where few have signed up, fighters of other servers fill the places.
std::vector<BattleRanked> rankingOf(Server& server, int32_t division) {
    std::vector<BattleRanked> all;
    server.accounts.eachRole([&](Role& role) {
        if (auto& own = competitor(role); own.division == division)
            all.push_back({role.record.id, role.record.nickname, own.points, role.record.faction});
    });
    const Value& names = terms()["contenders"];
    auto count = static_cast<int32_t>(names.size());
    for (int32_t i = 0; i < count && all.size() < places; ++i) {
        int32_t server = 3 + (i * 5 + division) % 9;
        all.push_back({server * int64_t{100000} + division * 100 + i, names[(i + division * 5) % count].s(),
                       (count - i) * 2 + division, 1 + (i + division) % 3});
    }
    std::ranges::stable_sort(all, std::greater(), &BattleRanked::jifen);
    return all;
}
void ranking(Role& role, int32_t id, int32_t division) {
    if (division < 0 || division >= static_cast<int32_t>(divisions)) throw Refused{notOpen};
    tellRanking(role, {id, rankingOf(role.server, division), {competitor(role).points}});
}

const OnBattleground battleground(Map_Saiji, {tellState, match, enterDuel, leaveDuel, ranking, waitsForDuel});

const OnCommand tasks(listSeasonTasks, [](Role& role) { return competitor(role).tasks; });

// The season that runs, and the lots between fighters of other servers, by round: they are drawn when somebody looks
// for the first time after it.
struct LastClosed {
    static constexpr const char* saved = "lastseason";
    template <class S> void body(S& s) {
        int32_t lots = 0;  // one for all of them
        s(month, lots, drawn, best, gone);
    }
    int32_t month = 0;
    std::map<int32_t, std::map<int64_t, int32_t>> drawn;
    std::map<int32_t, std::vector<BattleRanked>> best;  // of each division, who have reached the knockout
    std::map<int64_t, int32_t> gone;  // who have deleted themselves, with the rounds that they had won
};
const OnDeed deleted([](Role& role, Deed deed, int32_t, int32_t) {
    if (deed != Deed::Deleted) return;
    auto& own = competitor(role);
    if (own.division >= 0) role.server.get<LastClosed>().gone[role.record.id] = own.won;
});
// The smaller one wins. In the final flowers help those of other servers as well.
int64_t lotOf(Server& server, const BracketEntry& fighter, int32_t round) {
    constexpr int32_t last = 3;
    int32_t lot = pick(INT32_MAX) / 100 * (100 - (round == last ? blessingOf(fighter.hua) : 0));
    return server.get<LastClosed>().drawn[round].try_emplace(fighter.id, lot).first->second;
}

// Once the points are counted nobody moves up, also when one of them is gone.
std::vector<BattleRanked> bestOf(Server& server, int32_t division) {
    auto& kept = server.get<LastClosed>().best;
    if (auto best = findIn(kept, division)) return *best;
    std::vector<BattleRanked> best = rankingOf(server, division);
    best.resize(std::min(best.size(), places));
    if (today(server).getState() > SeasonCalendar::Points) kept[division] = best;
    return best;
}

// Neighbours meet. A player goes on when he has won his match, and those of other servers by lot: nobody can bet on
// what he knows.
std::vector<BracketEntry> bracketOf(Server& server, int32_t division, int32_t rounds) {
    std::vector<BattleRanked> best = bestOf(server, division);
    std::vector<BracketEntry> all;
    constexpr size_t seeds[places] = {0, 15, 7, 8, 3, 12, 4, 11, 1, 14, 6, 9, 2, 13, 5, 10};
    for (size_t seed : seeds)
        if (seed < best.size())
            all.push_back(
                {best[seed].id, best[seed].name, server.get<Flowers>().all[best[seed].id], 0, best[seed].job});
    auto place = [&](const BracketEntry& entry, int32_t round) {
        auto role = server.accounts.findRole(entry.id);
        auto won = role ? &role->get<Competitor>().won : findIn(server.get<LastClosed>().gone, entry.id);
        if (!won) return std::pair<int64_t, int64_t>(1, lotOf(server, entry, round));
        int fared = *won > round ? 0 : 2;
        return std::pair<int64_t, int64_t>(fared, std::ranges::find(best, entry.id, &BattleRanked::id) - best.begin());
    };
    for (int32_t round = 0; round < rounds; ++round) {
        std::vector<BracketEntry*> left;
        for (BracketEntry& entry : all)
            if (entry.pos == round) left.push_back(&entry);
        for (size_t i = 0; i + 1 < left.size(); i += 2)
            ++(place(*left[i], round) < place(*left[i + 1], round) ? left[i] : left[i + 1])->pos;
    }
    return all;
}
std::vector<BracketEntry> bracketOf(Server& server, int32_t division) {
    return bracketOf(server, division, today(server).roundsOver());
}
std::vector<BracketEntry> withRounds(Server& server, int32_t division, int32_t rounds) {
    std::vector<BracketEntry> all = bracketOf(server, division);
    drop(all, [&](const BracketEntry& entry) { return entry.pos < rounds; });
    return all;
}

// Whom he meets this evening; nobody when he is out, or when it is decided who of them goes on.
std::optional<BracketEntry> opponentOf(Role& role) {
    auto& own = competitor(role);
    if (own.division < 0 || !own.tasks.empty()) return {};
    int32_t rounds = today(role.server).roundsOver();
    auto isThrough = [&](int64_t id) {
        auto one = role.server.accounts.findRole(id);
        return one && one->get<Competitor>().won > rounds;
    };
    std::vector<BracketEntry> left = withRounds(role.server, own.division, rounds);
    for (size_t i = 0; i < left.size(); ++i)
        if (left[i].id == role.record.id && (i ^ 1) < left.size() && !isThrough(left[i].id) &&
            !isThrough(left[i ^ 1].id))
            return left[i ^ 1];
    return {};
}

// By the rounds that he has won. Whoever bet on a champion gets the double.
void pay(Competitor& own) {
    constexpr int32_t rounds = 4;
    if (std::exchange(own.isPaid, 1)) return;
    for (Bet& bet : own.bets)
        for (const BracketEntry& entry : bracketOf(own.role.server, bet.division, rounds))
            if (entry.id == bet.on && entry.pos == rounds) {
                bet.won = bet.money * 2;
                own.gain(bet.won);
            }
    if (own.division < 0) return;
    const Value& awards = terms()["last_award"];
    for (const BracketEntry& entry : bracketOf(own.role.server, own.division, rounds)) {
        constexpr int32_t third = 2;  // the fourth gets the same, in a row of his own
        int32_t row = rounds - entry.pos + (rounds - entry.pos > third);
        if (entry.id != own.role.record.id) continue;
        Value items = awards["award_item"][row], counts = awards["award_num"][row];
        for (const Value& item : terms()["show_item"][row][own.division].items())
            if (isFor(own.role, item.i())) {
                items.push(item);
                counts.push(1);
            }
        own.role.get<Mailbox>().reward("巅峰赛季奖励", "感谢你为本赛季带来的精彩对决。", items, counts);
    }
}
const OnDeed returns([](Role& role, Deed deed, int32_t, int32_t) {
    if (deed == Deed::Entered && today(role.server).isOver()) pay(competitor(role));
});

void tellChallenge(const Competitor& own, const std::string& opponent) {
    own.role.send(newSeasonNotice, SeasonNotice{own.division, opponent, own.awaited});
}
// Somebody waits for him until then: they meet when he comes to the camp.
void await(Role& role, const std::string& opponent, int32_t until) {
    auto& own = competitor(role);
    own.awaited = until;
    tellChallenge(own, opponent);
}
// Whoever plays hasn't the whole evening. If the other one doesn't come he has lost.
void challenge(Role& role, const std::string& opponent) {
    constexpr int32_t patience = 60;
    int32_t now = role.server.seconds();
    if (now < competitor(role).awaited) return;
    await(role, opponent, now + patience);
    role.server.after(patience * 1000, role, now + patience, [](Role& role, int32_t until) {
        auto& own = competitor(role);
        auto opponent = own.awaited == until ? opponentOf(role) : std::nullopt;
        if (!opponent) return;
        auto other = role.server.accounts.findRole(opponent->id);
        if (other) other->send(battleEnded, resultOf(*other, Verdict::Won, role.record.nickname));
        own.tasks.push_back({opponent->name});
        ++own.fights;
    });
}
// On the evenings of the knockout fighters of other servers wait for each competitor, and players when they wish.
bool isEvening(const Server& server) { return isKnockout(server) && today(server).isOpen(); }
void invite(Role& role) {
    auto opponent = opponentOf(role);
    if (!opponent || !mayBeCalled(role)) return;
    auto other = role.server.accounts.findRole(opponent->id);
    int32_t closes = DateUtil::getTimeMint(terms().i("close")) * 60;
    if (!other) await(role, opponent->name, Server::startOf(role.server.date()) + closes);
    else if (waitsForDuel(*other, Map_Saiji)) challenge(role, opponent->name);
}
void inviteAll(Server& server) {
    server.accounts.eachRole([](Role& role) {
        if (role.gate && isEvening(role.server)) invite(role);
    });
}
const OnDeed challenges([](Role& role, Deed deed, int32_t scene, int32_t) {
    constexpr int32_t day = 86400;
    if (deed != Deed::Entered && deed != Deed::Returned && deed != Deed::Travelled) return;
    int32_t opens = secondsUntil(role.server, terms().i("open"));
    role.server.after((opens > 0 ? opens : opens + day) * int64_t{1000}, inviteAll);
    if (!isEvening(role.server)) return;
    auto& own = competitor(role);
    bool isAwaited = role.server.seconds() < own.awaited;
    if (!isAwaited && deed == Deed::Entered) return invite(role);
    auto opponent = isAwaited ? opponentOf(role) : std::nullopt;
    if (!opponent) return;
    if (deed == Deed::Returned) tellChallenge(own, opponent->name);
    else if (deed == Deed::Travelled && scene == MAP_SEASON_CAMP) meetChallenger(role);
});

// Whoever wasn't there when it ended still has his letter.
void closeLast(Server& server) {
    int32_t now = today(server).month;
    if (server.get<LastClosed>().month == now) return;
    server.get<LastClosed>().month = now;
    std::vector<Competitor*> all;
    server.accounts.eachRole([&](Role& role) {
        if (auto& own = role.get<Competitor>(); own.month != now) all.push_back(&own);
    });
    for (Competitor* own : all) pay(*own);
    for (Competitor* own : all) own->restart();
    server.get<Flowers>().all.clear();
    auto& last = server.get<LastClosed>();
    last.drawn.clear();
    last.best.clear();
    last.gone.clear();
}

const OnCommand bracket(askBracket, [](Role& role) {
    std::vector<std::vector<BracketEntry>> all;
    for (int32_t division = 0; division < static_cast<int32_t>(divisions); ++division)
        all.push_back(bracketOf(role.server, division));
    return all;
});

PlayerCard cardOf(Server& server, const BracketEntry& entry) {
    constexpr int32_t weapons[] = {101100002, 101200002, 101300002}, clothes[] = {102100001, 102200001, 102300001};
    auto job = static_cast<size_t>(std::clamp(entry.job, 1, 3) - 1);
    int32_t gender = 1, weapon = weapons[job], dress = clothes[job];
    if (auto role = server.accounts.findRole(entry.id)) {
        gender = role->record.gender;
        weapon = role->record.weapon;
        dress = role->record.clothes;
    }
    return {entry.id,
            entry.name,
            entry.job,
            gender,
            {{SequenceUtil::getBodySeq(1), weapon}, {SequenceUtil::getBodySeq(2), dress}},
            entry.hua};
}
const OnCommand champions(listChampions, [](Role& role) {
    if (today(role.server).isOver()) pay(competitor(role));
    std::vector<PlayerCard> all(divisions);
    for (size_t i = 0; i < divisions; ++i)
        if (auto best = withRounds(role.server, static_cast<int32_t>(i), 4); !best.empty())
            all[i] = cardOf(role.server, best[0]);
    return all;
});
const OnCommand finalists(listFinalists, [](Role& role) {
    std::vector<Finalist> all;
    for (int32_t i = 0; i < static_cast<int32_t>(divisions); ++i)
        for (const BracketEntry& entry : withRounds(role.server, i, 3)) all.push_back({i, cardOf(role.server, entry)});
    return all;
});

// In the final all that he was sent makes him stronger: the more, the further the step that it has reached.
const OnDeed blessed([](Role& role, Deed deed, int32_t scene, int32_t) {
    constexpr int lasts = 240;  // seconds, which is longer than they fight
    if (deed != Deed::Entered) return;
    Player& player = role.get<Player>();
    int32_t reached = blessingOf(valueIn(role.server.get<Flowers>().all, role.record.id));
    for (const Value& blessing : terms()["buff"].items()) endState(player, blessing.i());
    if (scene == Map_Saiji && reached && today(role.server).isJueSai())
        affect(player, terms()["buff"][reached - 1].i(), reached, lasts, player);
});
const OnProperty stronger([](Role& role) {
    std::vector<Value> property(Strength::count, 0);
    for (const Value& blessing : terms()["buff"].items())
        if (auto held = findIn(role.get<Player>().states, blessing.i()))
            property[Strength::MoreDamage] = held->value * 100;
    return Value(property);
});

const OnCommand send(giveSeasonFlowers, [](Role& role, int64_t id, Count count) {
    bool isInBracket = false;
    for (int32_t i = 0; i < static_cast<int32_t>(divisions); ++i)
        isInBracket |= any(bracketOf(role.server, i), [id](const BracketEntry& entry) { return entry.id == id; });
    if (!isInBracket) throw Refused{notOpen};
    role.get<Bag>().spend(flower, count);
    role.server.get<Flowers>().all[id] += count;
    return FlowersGiven{id};
});

const OnCommand bet(betOnSeason, [](Role& role, int64_t id, int32_t amount) {
    auto& own = competitor(role);
    if (!today(role.server).isJueSai()) throw Refused{notOpen};
    if (today(role.server).isOpen()) throw Refused{betsPaused};
    if (amount <= 0 || own.money < amount) throw Refused{tooPoor};
    for (int32_t i = 0; i < static_cast<int32_t>(divisions); ++i)
        for (const BracketEntry& entry : withRounds(role.server, i, 3))
            if (entry.id == id) {
                own.gain(-amount);
                own.bets.push_back({i, amount, role.server.seconds(), id, entry.name});
                return;
            }
    throw Refused{notOpen};
});
const OnCommand bets(listBets, [](Role& role) {
    auto& own = competitor(role);
    if (today(role.server).isOver()) pay(own);
    std::vector<DivisionBets> all;
    for (const Bet& bet : own.bets) all.push_back({bet.division, {{bet.name, bet.money, bet.won, bet.time}}});
    return all;
});

const OnCommand shop(useSeasonShop, [](Role& role, int32_t item, int32_t wanted) {
    auto& own = competitor(role);
    for (const Value& ware : table("kf_config")["new_shop"].items()) {
        if (!item || ware.i("item_id") != item) continue;
        Count count = wanted;  // whoever only looks buys nothing
        if (count > ware.i("limit_num") - own.bought[item]) throw Refused{tooMany};
        if (own.money < ware.i("sub_num") * count) throw Refused{tooPoor};
        role.get<Bag>().pack(item, ware.i("item_num") * count);
        own.bought[item] += count;
        own.gain(static_cast<int32_t>(-ware.i("sub_num") * count));
    }
    SeasonShop state{own.money, {}};
    for (const auto& [id, times] : own.bought) state.bought.push_back({id, times});
    return state;
});

}  // namespace seasons

}  // namespace demo
