// The season (巅峰赛季), which lasts a month: players sign up for one of three divisions and fight for points. The best
// sixteen of each division then meet in a knockout of four rounds.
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

constexpr int32_t flower = 210200150;  // an item that players give to finalists
enum Refusal {
    notOpenNow = -3108,
    signUpIsOver = -3523,
    tooPoor = -3518,
    aboveLimit = -3520,
    alreadySignedUp = -3521,
    notSignedUp = -3522,
    notQualified = -3524,
    betsArePaused = -3021
};
constexpr size_t divisions = 3;
constexpr size_t places = 16;         // in the knockout of a division
constexpr int32_t rounds = 4;         // of the knockout
constexpr int32_t roundsToFinal = 3;  // how many rounds a finalist has won

SeasonCalendar today(const Server& server) { return SeasonCalendar(server.now()); }
const Value& terms() { return SeasonCalendar::terms(); }

struct PlacedBet {
    int32_t division = 0, money = 0;
    int32_t time = 0;  // when it was placed, in seconds
    int64_t on = 0;    // the finalist
    std::string name;
    int32_t won = 0;  // the money that it has brought
};
// A player's season: his division, his points and his bets.
struct Competitor {
    static constexpr const char* saved = "season";
    explicit Competitor(Role& role) : role(role), month(today(role.server).month) {}
    template <class S> void body(S& s) {
        s(money, month, division, points, wins, fights, day, tasks, bought, bets, isPaid, won);
    }
    // Begins a new season. The season coins are kept.
    void restart() {
        month = today(role.server).month;
        setDivision(-1);
        points = wins = fights = isPaid = won = 0;
        bought.clear();
        bets.clear();
        day = 0;
    }
    // Chooses the division, whose badge other players see beside his name; -1 for none.
    void setDivision(int32_t chosen) {
        constexpr int32_t badgeChanged = 22;  // the message appearanceChanged reports this kind of change
        division = chosen;
        role.record.bluelvl = chosen + 1;
        Player& player = role.get<Player>();
        player.tell(appearanceChanged, player.id, badgeChanged, role.record.bluelvl);
    }
    // Forgets the matches of the last day.
    void update() {
        int32_t currentDay = today(role.server).day;
        if (day == currentDay) return;
        day = currentDay;
        tasks.clear();
    }
    // Adds season coins, or takes some if the number is negative.
    void gain(int32_t coins) {
        constexpr int32_t seasonCoinsChanged = 34;  // the message valuesChanged reports this kind of change
        money += coins;
        role.send(valuesChanged, role.record.id, seasonCoinsChanged, int64_t{coins}, money);
    }
    Role& role;
    int32_t money = 0;  // season coins
    int32_t month;
    int32_t division = -1;  // from 0; -1 until the player signs up
    int32_t points = 0, wins = 0, fights = 0;
    int32_t day = 0;                    // the day of `tasks`
    int32_t isPaid = 0;                 // 1 once the rewards of the season were sent
    int32_t won = 0;                    // how many rounds of the knockout the player has won
    int32_t awaited = 0;                // the second until which an opponent waits for him
    std::vector<SeasonTask> tasks;      // the results of today's matches
    std::map<int32_t, int32_t> bought;  // from the season's shop, by item
    std::vector<PlacedBet> bets;
};
// The flowers that each finalist was given.
struct Flowers {
    static constexpr const char* saved = "seasonflowers";
    std::map<int64_t, int32_t> all;
};
// Returns by how many per cent the flowers that a finalist was given make him stronger. The table "rose_count" lists
// how many flowers each per cent needs.
int32_t blessingOf(int32_t flowers) {
    return static_cast<int32_t>(
        std::ranges::count_if(terms()["rose_count"].items(), [=](const Value& step) { return flowers >= step.i(); }));
}

void closeLastSeason(Server& server);
Competitor& competitorOf(Role& role) {
    closeLastSeason(role.server);
    auto& competitor = role.get<Competitor>();
    competitor.update();
    return competitor;
}

SeasonCounts competitorsOfDivisions(Server& server) {
    SeasonCounts result;
    server.accounts.eachRole([&](Role& role) {
        int32_t division = competitorOf(role).division;
        if (division >= 0) ++result.counts[static_cast<size_t>(division)];
    });
    return result;
}

void tellState(Role& role, int32_t id) {
    auto& competitor = competitorOf(role);
    BattlegroundState state{.id = id,
                            .awardnum = static_cast<int32_t>(competitor.tasks.size()),
                            .state = waitsForDuel(role, id),
                            .jifen = competitor.points,
                            .state3 = competitor.division >= 0,
                            .numArr = competitorsOfDivisions(role.server).counts};
    role.send(askBattleground, state);
}

// Signs the player up for a division, which is possible until the matches for points are over.
const OnCommand signUp(signUpForSeason, [](Role& role, int32_t, int32_t division) {
    auto& competitor = competitorOf(role);
    bool isDivision = division >= 0 && division < static_cast<int32_t>(divisions);
    if (today(role.server).getState() > SeasonCalendar::Points || !isDivision) throw Refused{signUpIsOver};
    if (competitor.division >= 0) throw Refused{alreadySignedUp};
    competitor.setDivision(division);
    return competitorsOfDivisions(role.server);
});

const OnGate camp(MAP_SEASON_CAMP, [](Role& role, int32_t) {
    if (competitorOf(role).division < 0) throw Refused{notSignedUp};
});

void meetChallenger(Role& role);
// Takes the player to the camp of the season, where his opponents wait for him.
const OnCommand enterCamp(enterSeasonCamp, [](Role& role) {
    constexpr Cell entrance{29, 24};
    role.server.world.scene(MAP_SEASON_CAMP)->admit(role);  // also refuses a player who stayed there since last season
    bool isThere = role.record.sceneId == MAP_SEASON_CAMP;
    role.get<Player>().travel(MAP_SEASON_CAMP, entrance);
    if (isThere) meetChallenger(role);
});

bool isKnockout(const Server& server) { return today(server).getState() == SeasonCalendar::Knockout; }
std::optional<BracketEntry> opponentOf(Role& role);
void challenge(Role& role, const std::string& opponent);

// Signs the player up for a match, or off if `wish` is 0. In the knockout he has one certain opponent. If this opponent
// is online he is called, otherwise a fighter of the server replaces him.
void match(Role& role, int32_t id, int32_t wish) {
    auto& competitor = competitorOf(role);
    if (competitor.division < 0) throw Refused{notSignedUp};
    auto opponent = isKnockout(role.server) ? opponentOf(role) : std::nullopt;
    if (wish) {
        if (isKnockout(role.server) && !opponent) throw Refused{notQualified};
        bool hasMatches = opponent || today(role.server).getState() == SeasonCalendar::Points;
        if (!hasMatches || !today(role.server).isOpen()) throw Refused{notOpenNow};
        competitor.awaited = 0;
    }
    waitForDuel(role, id, wish, opponent ? opponent->id : 0);
    bool hasNoOpponentYet = waitsForDuel(role, id);
    if (!hasNoOpponentYet) return;
    auto other = opponent ? role.server.accounts.findRole(opponent->id) : nullptr;
    bool canBeCalled = other && other->gate && opponentOf(*other);
    if (canBeCalled) challenge(*other, role.record.nickname);
    else sendRival(role, id);
}
// Begins the match with an opponent who still waits for the player.
void meetChallenger(Role& role) {
    if (role.server.seconds() < competitorOf(role).awaited) match(role, Map_Saiji, 1);
}

// Stores who has won a round of the knockout. After a draw neither player is stored as the winner, and the points
// decide who goes on. If the opponent was still waiting for this match, he is signed off.
void storeWinner(Role& role, const BracketEntry& opponent, Verdict verdict) {
    auto other = role.server.accounts.findRole(opponent.id);
    Maybe<Role> winner = nullptr;
    if (verdict == Verdict::Won) winner = &role;
    if (verdict == Verdict::Lost) winner = other;
    if (winner) winner->get<Competitor>().won = today(role.server).roundsOver() + 1;
    if (other && waitsForDuel(*other, Map_Saiji)) callOffDuel(*other);
}

// Counts a match for the player and pays him season coins for it. Returns what his client shows at the end.
BattleResult resultOf(Role& role, Verdict verdict, const std::string& foe) {
    constexpr int32_t pointsForWin = 3, pointsForDraw = 1;
    constexpr int32_t coinsForWin = 600, coinsForFight = 200;  // a bet is 1000 at least
    auto& competitor = competitorOf(role);
    bool isWon = verdict == Verdict::Won, isDrawn = verdict == Verdict::Drawn;
    auto opponent = isKnockout(role.server) ? opponentOf(role) : std::nullopt;
    if (opponent) storeWinner(role, *opponent, verdict);
    if (!isKnockout(role.server)) {
        if (isWon) competitor.points += pointsForWin;
        if (isDrawn) competitor.points += pointsForDraw;
    }
    ++competitor.fights;
    if (isWon) ++competitor.wins;
    auto state = isWon ? SeasonTask::Won : isDrawn ? SeasonTask::Drawn : SeasonTask::Lost;
    competitor.tasks.push_back({opponent ? opponent->name : foe, state});
    bool hasFought = role.get<Excursion>().place() != nullptr;  // false if one of the two players didn't come
    competitor.gain(isWon ? coinsForWin : hasFought ? coinsForFight : 0);
    auto winsToday = static_cast<int32_t>(std::ranges::count(competitor.tasks, SeasonTask::Won, &SeasonTask::state));
    return {Map_Saiji, static_cast<int32_t>(verdict), winsToday, static_cast<int32_t>(competitor.tasks.size())};
}
const OnDuel finished(Map_Saiji, [](Role& role, Verdict verdict, const std::string& foe) {
    role.get<Excursion>().finish(battleEnded, resultOf(role, verdict, foe));
});

// Adds fighters of other servers until the division has sixteen. This server invents them: their names come from a
// list, and their other values are computed so that a division always gets the same fighters.
void addContenders(std::vector<BattleRanked>& ranking, int32_t division) {
    const Value& names = terms()["contenders"];
    auto count = static_cast<int32_t>(names.size());
    for (int32_t i = 0; i < count && ranking.size() < places; ++i) {
        int32_t server = 3 + (i * 5 + division) % 9;
        int64_t id = server * Account::idsOfServer + division * 100 + i;
        int32_t points = (count - i) * 2 + division, job = 1 + (i + division) % 3;
        ranking.push_back({id, names[(i + division * 5) % count].s(), points, job});
    }
}
// All competitors of a division, the best first.
std::vector<BattleRanked> rankingOf(Server& server, int32_t division) {
    std::vector<BattleRanked> ranking;
    server.accounts.eachRole([&](Role& role) {
        auto& competitor = competitorOf(role);
        if (competitor.division == division)
            ranking.push_back({role.record.id, role.record.nickname, competitor.points, role.record.faction});
    });
    addContenders(ranking, division);
    std::ranges::stable_sort(ranking, std::greater(), &BattleRanked::jifen);
    return ranking;
}
void ranking(Role& role, int32_t id, int32_t division) {
    if (division < 0 || division >= static_cast<int32_t>(divisions)) throw Refused{notOpenNow};
    tellRanking(role, {id, rankingOf(role.server, division), {competitorOf(role).points}});
}

const OnBattleground battleground(Map_Saiji, {tellState, match, enterDuel, leaveDuel, ranking, waitsForDuel});

const OnCommand tasks(listSeasonTasks, [](Role& role) { return competitorOf(role).tasks; });

// The data that the server saves about the present season. The results between fighters of other servers are drawn by
// lot as soon as they are needed, and saved so that they don't change later.
struct SeasonRecord {
    static constexpr const char* saved = "lastseason";
    template <class S> void body(S& s) {
        int32_t unused = 0;  // older versions have saved a number here
        s(month, unused, drawn, best, gone);
    }
    int32_t month = 0;
    std::map<int32_t, std::map<int64_t, int32_t>> drawn;  // the lots, by round and fighter
    std::map<int32_t, std::vector<BattleRanked>> best;    // by division: who takes part in the knockout
    std::map<int64_t, int32_t> gone;                      // by deleted character: how many rounds it had won
};
const OnDeed deleted([](Role& role, Deed deed, int32_t, int32_t) {
    if (deed != Deed::Deleted) return;
    auto& competitor = competitorOf(role);
    if (competitor.division >= 0) role.server.get<SeasonRecord>().gone[role.record.id] = competitor.won;
});
// The lot of a fighter of another server in a round, which is drawn when it is needed for the first time. Of two such
// fighters the one with the smaller lot wins. In the final the flowers that a fighter was given make his lot smaller.
int32_t drawnLot(Server& server, const BracketEntry& fighter, int32_t round) {
    constexpr int32_t finalRound = 3;
    int32_t blessing = round == finalRound ? blessingOf(fighter.hua) : 0;
    int32_t lot = pick(INT32_MAX) / 100 * (100 - blessing);
    return server.get<SeasonRecord>().drawn[round].try_emplace(fighter.id, lot).first->second;
}

// The sixteen competitors of a division who take part in the knockout. They are saved when the matches for points are
// over. So nobody moves up if one of them deletes his character.
std::vector<BattleRanked> qualifiedOf(Server& server, int32_t division) {
    auto& saved = server.get<SeasonRecord>().best;
    if (auto qualified = findIn(saved, division)) return *qualified;
    std::vector<BattleRanked> qualified = rankingOf(server, division);
    qualified.resize(std::min(qualified.size(), places));
    if (today(server).getState() > SeasonCalendar::Points) saved[division] = qualified;
    return qualified;
}

// The competitors of the knockout before the first round. Neighbours in this list meet, and the best are far apart.
std::vector<BracketEntry> firstRoundOf(Server& server, const std::vector<BattleRanked>& qualified) {
    constexpr size_t seeds[places] = {0, 15, 7, 8, 3, 12, 4, 11, 1, 14, 6, 9, 2, 13, 5, 10};
    std::vector<BracketEntry> bracket;
    for (size_t seed : seeds) {
        if (seed >= qualified.size()) continue;
        const BattleRanked& fighter = qualified[seed];
        int32_t flowers = server.get<Flowers>().all[fighter.id];
        bracket.push_back({fighter.id, fighter.name, flowers, 0, fighter.job});
    }
    return bracket;
}
// Returns the result of a fighter in a round, for comparing him with his opponent: the fighter with the smaller value
// reaches the next round. A player who has won his match comes first, then a fighter of another server, then a player
// who hasn't won. Two players who haven't won are compared by their place in the ranking, and two fighters of other
// servers by lot.
std::pair<int32_t, int64_t> outcomeOf(Server& server, const std::vector<BattleRanked>& qualified,
                                      const BracketEntry& fighter, int32_t round) {
    enum { HasWon, IsOfOtherServer, HasNotWon };
    auto role = server.accounts.findRole(fighter.id);
    auto roundsWon = role ? &role->get<Competitor>().won : findIn(server.get<SeasonRecord>().gone, fighter.id);
    if (!roundsWon) return {IsOfOtherServer, drawnLot(server, fighter, round)};
    int64_t place = std::ranges::find(qualified, fighter.id, &BattleRanked::id) - qualified.begin();
    return {*roundsWon > round ? HasWon : HasNotWon, place};
}
// The knockout of a division after some rounds. `pos` of each fighter is the number of rounds that he has won.
std::vector<BracketEntry> bracketOf(Server& server, int32_t division, int32_t roundsOver) {
    std::vector<BattleRanked> qualified = qualifiedOf(server, division);
    std::vector<BracketEntry> bracket = firstRoundOf(server, qualified);
    for (int32_t round = 0; round < roundsOver; ++round) {
        std::vector<BracketEntry*> remaining;
        for (BracketEntry& entry : bracket)
            if (entry.pos == round) remaining.push_back(&entry);
        for (size_t i = 0; i + 1 < remaining.size(); i += 2) {
            BracketEntry &first = *remaining[i], &second = *remaining[i + 1];
            bool isFirst = outcomeOf(server, qualified, first, round) < outcomeOf(server, qualified, second, round);
            BracketEntry& winner = isFirst ? first : second;
            ++winner.pos;
        }
    }
    return bracket;
}
std::vector<BracketEntry> bracketOf(Server& server, int32_t division) {
    return bracketOf(server, division, today(server).roundsOver());
}
// The fighters of a division who have won at least so many rounds.
std::vector<BracketEntry> withRounds(Server& server, int32_t division, int32_t roundsWon) {
    std::vector<BracketEntry> bracket = bracketOf(server, division);
    drop(bracket, [&](const BracketEntry& entry) { return entry.pos < roundsWon; });
    return bracket;
}

// The player's opponent in this evening's round of the knockout. There is none if the player is out, has already fought
// today, or if one of the two has already won this round.
std::optional<BracketEntry> opponentOf(Role& role) {
    auto& competitor = competitorOf(role);
    if (competitor.division < 0 || !competitor.tasks.empty()) return {};
    int32_t roundsOver = today(role.server).roundsOver();
    auto hasWonRound = [&](const BracketEntry& entry) {
        auto fighter = role.server.accounts.findRole(entry.id);
        return fighter && fighter->get<Competitor>().won > roundsOver;
    };
    std::vector<BracketEntry> remaining = withRounds(role.server, competitor.division, roundsOver);
    for (size_t i = 0; i < remaining.size(); ++i) {
        if (remaining[i].id != role.record.id) continue;
        size_t neighbour = i % 2 ? i - 1 : i + 1;
        if (neighbour >= remaining.size()) return {};
        if (hasWonRound(remaining[i]) || hasWonRound(remaining[neighbour])) return {};
        return remaining[neighbour];
    }
    return {};
}

// A bet on a champion brings the double.
void payBets(Competitor& competitor) {
    for (PlacedBet& bet : competitor.bets)
        for (const BracketEntry& entry : bracketOf(competitor.role.server, bet.division, rounds)) {
            bool isChampion = entry.pos == rounds;
            if (entry.id != bet.on || !isChampion) continue;
            bet.won = bet.money * 2;
            competitor.gain(bet.won);
        }
}
// Sends the reward for the rounds that the player has won in the knockout.
void sendAward(Competitor& competitor, const BracketEntry& entry) {
    constexpr int32_t thirdPlace = 2;
    const Value& awards = terms()["last_award"];
    int32_t row = rounds - entry.pos;
    if (row > thirdPlace) ++row;  // row 3 isn't used: both losers of the semi-finals get the row of the third place
    Value items = awards["award_item"][row], counts = awards["award_num"][row];
    for (const Value& item : terms()["show_item"][row][competitor.division].items())
        if (isFor(competitor.role, item.i())) {
            items.push(item);
            counts.push(1);
        }
    competitor.role.get<Mailbox>().reward("巅峰赛季奖励", "感谢你为本赛季带来的精彩对决。", items, counts);
}
// Pays a player's bets and rewards when the season is over. He gets them once.
void payRewards(Competitor& competitor) {
    if (competitor.isPaid) return;
    competitor.isPaid = 1;
    payBets(competitor);
    if (competitor.division < 0) return;
    for (const BracketEntry& entry : bracketOf(competitor.role.server, competitor.division, rounds))
        if (entry.id == competitor.role.record.id) sendAward(competitor, entry);
}
const OnDeed returns([](Role& role, Deed deed, int32_t, int32_t) {
    if (deed == Deed::Entered && today(role.server).isOver()) payRewards(competitorOf(role));
});

void tellChallenge(const Competitor& competitor, const std::string& opponent) {
    competitor.role.send(newSeasonNotice, SeasonNotice{competitor.division, opponent, competitor.awaited});
}
// Notes until when an opponent waits for the player. They meet when the player comes to the camp.
void awaitUntil(Role& role, const std::string& opponent, int32_t until) {
    auto& competitor = competitorOf(role);
    competitor.awaited = until;
    tellChallenge(competitor, opponent);
}
// Runs when the time is over in which the player had to come to his match. If he hasn't come, his opponent has won.
void forfeit(Role& role, int32_t until) {
    auto& competitor = competitorOf(role);
    bool isStillAwaited = competitor.awaited == until;
    auto opponent = isStillAwaited ? opponentOf(role) : std::nullopt;  // none if they have fought
    if (!opponent) return;
    auto other = role.server.accounts.findRole(opponent->id);
    if (other) other->send(battleEnded, resultOf(*other, Verdict::Won, role.record.nickname));
    competitor.tasks.push_back({opponent->name});
    ++competitor.fights;
}
// Calls the player to his match in the knockout. If he doesn't come within a minute he has lost, so that his opponent
// needn't wait all evening.
void challenge(Role& role, const std::string& opponent) {
    constexpr int32_t timeToCome = 60;
    int32_t now = role.server.seconds();
    if (now < competitorOf(role).awaited) return;
    awaitUntil(role, opponent, now + timeToCome);
    role.server.after(timeToCome * 1000, role, now + timeToCome, forfeit);
}
// On the evenings of the knockout each competitor is called to his match. A fighter of another server waits for him all
// evening, and another player only if he has signed up for the match.
bool isEvening(const Server& server) { return isKnockout(server) && today(server).isOpen(); }
void inviteToCamp(Role& role) {
    auto opponent = opponentOf(role);
    if (!opponent || !mayBeCalled(role)) return;
    auto other = role.server.accounts.findRole(opponent->id);
    int32_t closes = DateUtil::getTimeMint(terms().i("close")) * 60;
    if (!other) awaitUntil(role, opponent->name, Server::startOf(role.server.date()) + closes);
    else if (waitsForDuel(*other, Map_Saiji)) challenge(role, opponent->name);
}
void inviteAll(Server& server) {
    server.accounts.eachRole([](Role& role) {
        if (role.gate && isEvening(role.server)) inviteToCamp(role);
    });
}
// Sets the timer that calls all competitors at the hour at which the matches of an evening begin.
void inviteAtOpening(Server& server) {
    constexpr int32_t secondsOfDay = 86400;
    int32_t untilOpening = secondsUntil(server, terms().i("open"));
    if (untilOpening <= 0) untilOpening += secondsOfDay;
    server.after(untilOpening * int64_t{1000}, inviteAll);  // replaces the timer if it was set before
}
// Calls a player who enters a scene on an evening of the knockout. If an opponent already waits for him, he is reminded
// when he enters the game, and meets the opponent when he comes to the camp.
const OnDeed challenges([](Role& role, Deed deed, int32_t scene, int32_t) {
    if (deed != Deed::Entered && deed != Deed::Returned && deed != Deed::Travelled) return;
    inviteAtOpening(role.server);
    if (!isEvening(role.server)) return;
    bool isAwaited = role.server.seconds() < competitorOf(role).awaited;
    if (!isAwaited) {
        if (deed == Deed::Entered) inviteToCamp(role);
        return;
    }
    auto opponent = opponentOf(role);
    if (!opponent) return;
    if (deed == Deed::Returned) tellChallenge(competitorOf(role), opponent->name);
    else if (deed == Deed::Travelled && scene == MAP_SEASON_CAMP) meetChallenger(role);
});

// Ends the season of the last month when a new month has begun. All players get their rewards, also those who were
// offline at the end of the season.
void closeLastSeason(Server& server) {
    int32_t month = today(server).month;
    auto& season = server.get<SeasonRecord>();
    if (season.month == month) return;
    season.month = month;
    std::vector<Competitor*> competitors;
    server.accounts.eachRole([&](Role& role) {
        auto& competitor = role.get<Competitor>();
        if (competitor.month != month) competitors.push_back(&competitor);
    });
    // All players are paid before the results of any player are reset, because the rewards depend on those of the
    // others.
    for (Competitor* competitor : competitors) payRewards(*competitor);
    for (Competitor* competitor : competitors) competitor->restart();
    server.get<Flowers>().all.clear();
    season.drawn.clear();
    season.best.clear();
    season.gone.clear();
}

const OnCommand bracket(askBracket, [](Role& role) {
    std::vector<std::vector<BracketEntry>> brackets;
    for (int32_t division = 0; division < static_cast<int32_t>(divisions); ++division)
        brackets.push_back(bracketOf(role.server, division));
    return brackets;
});

// Returns the data with which the client shows a finalist. A fighter of another server wears the usual equipment of his
// class.
PlayerCard cardOf(Server& server, const BracketEntry& entry) {
    constexpr int32_t weapons[] = {101100002, 101200002, 101300002}, clothes[] = {102100001, 102200001, 102300001};
    constexpr int32_t weaponPart = 1, clothesPart = 2;
    auto job = static_cast<size_t>(std::clamp(entry.job, 1, 3) - 1);
    int32_t gender = 1, weapon = weapons[job], dress = clothes[job];
    if (auto role = server.accounts.findRole(entry.id)) {
        gender = role->record.gender;
        weapon = role->record.weapon;
        dress = role->record.clothes;
    }
    std::vector<WornPiece> worn{{SequenceUtil::getBodySeq(weaponPart), weapon},
                                {SequenceUtil::getBodySeq(clothesPart), dress}};
    return {entry.id, entry.name, entry.job, gender, worn, entry.hua};
}
// The champion of each division. The card is empty until there is one.
const OnCommand champions(listChampions, [](Role& role) {
    if (today(role.server).isOver()) payRewards(competitorOf(role));
    std::vector<PlayerCard> cards(divisions);
    for (size_t division = 0; division < divisions; ++division) {
        auto champion = withRounds(role.server, static_cast<int32_t>(division), rounds);
        if (!champion.empty()) cards[division] = cardOf(role.server, champion[0]);
    }
    return cards;
});
const OnCommand finalists(listFinalists, [](Role& role) {
    std::vector<Finalist> cards;
    for (int32_t division = 0; division < static_cast<int32_t>(divisions); ++division)
        for (const BracketEntry& entry : withRounds(role.server, division, roundsToFinal))
            cards.push_back({division, cardOf(role.server, entry)});
    return cards;
});

// Makes a player stronger in the final by the flowers that he was given. He gets a state (buff) when he enters the
// scene of the match. There is a state for each per cent of additional damage.
const OnDeed blessed([](Role& role, Deed deed, int32_t scene, int32_t) {
    constexpr int secondsOfBlessing = 240;  // longer than a match
    if (deed != Deed::Entered) return;
    Player& player = role.get<Player>();
    const Value& blessings = terms()["buff"];
    for (const Value& blessing : blessings.items()) endState(player, blessing.i());
    int32_t percent = blessingOf(valueIn(role.server.get<Flowers>().all, role.record.id));
    bool isFinal = scene == Map_Saiji && today(role.server).isJueSai();
    if (isFinal && percent) affect(player, blessings[percent - 1].i(), percent, secondsOfBlessing, player);
});
// A finalist with the state for his flowers does more damage. The value of the state is in per cent, and the attribute
// in hundredths of a per cent.
const OnProperty stronger([](Role& role) {
    std::vector<Value> property(Strength::count, 0);
    for (const Value& blessing : terms()["buff"].items())
        if (auto held = findIn(role.get<Player>().states, blessing.i()))
            property[Strength::MoreDamage] = held->value * 100;
    return Value(property);
});

bool isInKnockout(Server& server, int64_t id) {
    for (int32_t division = 0; division < static_cast<int32_t>(divisions); ++division)
        if (any(bracketOf(server, division), [id](const BracketEntry& entry) { return entry.id == id; })) return true;
    return false;
}
// Gives flowers to a competitor of the knockout.
const OnCommand send(giveSeasonFlowers, [](Role& role, int64_t id, Count count) {
    if (!isInKnockout(role.server, id)) throw Refused{notOpenNow};
    role.get<Bag>().spend(flower, count);
    role.server.get<Flowers>().all[id] += count;
    return FlowersGiven{id};
});

// Bets season coins on a finalist. Bets are accepted on the day of the final, until it begins.
const OnCommand bet(betOnSeason, [](Role& role, int64_t id, int32_t amount) {
    auto& competitor = competitorOf(role);
    if (!today(role.server).isJueSai()) throw Refused{notOpenNow};
    if (today(role.server).isOpen()) throw Refused{betsArePaused};
    if (amount <= 0 || competitor.money < amount) throw Refused{tooPoor};
    for (int32_t division = 0; division < static_cast<int32_t>(divisions); ++division)
        for (const BracketEntry& finalist : withRounds(role.server, division, roundsToFinal)) {
            if (finalist.id != id) continue;
            competitor.gain(-amount);
            competitor.bets.push_back({division, amount, role.server.seconds(), id, finalist.name});
            return;
        }
    throw Refused{notOpenNow};
});
const OnCommand bets(listBets, [](Role& role) {
    auto& competitor = competitorOf(role);
    if (today(role.server).isOver()) payRewards(competitor);
    std::vector<DivisionBets> rows;
    for (const PlacedBet& bet : competitor.bets)
        rows.push_back({bet.division, {{bet.name, bet.money, bet.won, bet.time}}});
    return rows;
});

void buy(Role& role, const Value& ware, Count count) {
    auto& competitor = competitorOf(role);
    int32_t item = ware.i("item_id");
    int64_t price = ware.i("sub_num") * count;
    if (count > ware.i("limit_num") - competitor.bought[item]) throw Refused{aboveLimit};
    if (competitor.money < price) throw Refused{tooPoor};
    role.get<Bag>().pack(item, ware.i("item_num") * count);
    competitor.bought[item] += count;
    competitor.gain(static_cast<int32_t>(-price));
}
// Buys an item for season coins. With an item of 0 the client only asks for the state of the shop.
const OnCommand shop(useSeasonShop, [](Role& role, int32_t item, int32_t count) {
    for (const Value& ware : table("kf_config")["new_shop"].items())
        if (item && ware.i("item_id") == item) buy(role, ware, count);
    auto& competitor = competitorOf(role);
    SeasonShop state{competitor.money, {}};
    for (const auto& [id, times] : competitor.bought) state.bought.push_back({id, times});
    return state;
});

}  // namespace seasons

}  // namespace demo
