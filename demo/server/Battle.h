#pragma once
#include "base/Rows.h"
#include "Excursion.h"
#include "gamedata/Battlefield.h"
#include "Server.h"
#include "world/notices/messages.h"

namespace demo {

// The saved data of a battle. If the server ends during a battle, it goes on after the next start.
struct BattleState {
    struct Fighter {
        int64_t role = 0;
        int32_t camp = 0, kills = 0, points = 0;
        bool isOut = false;       // the player was defeated and can't come back before the next battle
        bool isRewarded = false;  // this battle is counted among his rewards of today. It is only counted once
    };
    int32_t begins = 0, ends = 0;   // seconds of the server's time
    std::vector<Fighter> fighters;  // sorted by points, the best first
    // The role that holds the treasure or has killed the boss, or the camp that holds the pillar. 0 if there is none.
    // Battles without a treasure, boss or pillar don't use this.
    int64_t holder = 0;
    bool isDecided = true;  // the battle is over
};

// A battle in which the players collect points, in a scene of its own. It takes place during the hours of an activity,
// and begins when the first player comes. In the first seconds nobody can be hurt. In the end the players are rewarded
// by their places. The table "battle" has the durations and the rewards. Each kind of battle is registered in a file of
// its own, with the functions in which it differs from the others:
//   const OnBattle slaughter({.scene = 30800, .last = 30804, .activity = 43, .end = tellPlaces});
class Battle : public BattleState {
public:
    struct Rules {
        int32_t scene, last = 0;    // the scenes of the battle. `last` is 0 if there is only one
        int32_t activity;           // the row in the table "activity"
        bool isOpenAlways = false;  // players may enter the scene at any time, also between two battles
        // The camp of a player, from 1. Players of the same camp get no points for each other.
        int32_t (*campOf)(Battle&, Role&) = nullptr;
        // The points that a player gets for an enemy. `points` is the usual number.
        int32_t (*worthOf)(Role&, int32_t points) = nullptr;
        void (*begin)(Battle&) = nullptr;
        void (*second)(Battle&) = nullptr;  // called once a second during the fight
        void (*end)(Battle&) = nullptr;
        // Adds data of this kind of battle to what a player's client shows.
        void (*look)(Battle&, Role&, Battlefield::Phase&, BattleRanks&) = nullptr;
    };

    Battle(Server& server, const Rules& rules) : server(server), rules(rules) {}

    // The battle for which this scene is made, or the scene of this player. Null if it isn't made for a battle.
    static Maybe<Battle> in(Server& server, int32_t scene);
    static Maybe<Battle> of(Role& role) { return in(role.server, role.record.sceneId); }

    bool isFought() const { return server.seconds() >= begins && server.seconds() < ends; }
    // The players are already there, but the fight hasn't begun.
    bool isEarly() const { return server.seconds() < begins; }
    // The data of this player. He is added to the list if he isn't there yet.
    Fighter& fighter(Role& role);
    int32_t placeOf(int64_t role) const;  // the place in the ranking, from 1. 0 for a player without points
    int32_t pointsOf(int32_t camp) const;
    const Value& terms() const;  // the row in the table "battle"

    // Gives a player points. Nothing happens before and after the fight.
    void score(Role& role, int32_t points);
    // Gives a player points for a defeated enemy. In some battles their number is changed by `worthOf`.
    void fell(Role& role, int32_t points);
    // Sends the state of the battle and the ranking to a player.
    void tell(Role& role);
    void finish();
    // Sends the result of the battle to a player in its scene. It is stored and sent again if he loses his connection
    // and comes back.
    template <class... T> void tellEnd(Role& role, const T&... result) {
        Writer writer;
        (writer.put(result), ...);
        if (of(role) != this) return;
        if (role.gate) role.gate->send(Message{{battleIsOver.id}, writer.bytes});
        results_[role.record.id] = std::move(writer.bytes);
    }
    void forgetEnd(const Role& role) { results_.erase(role.record.id); }
    // Is called when a player's client has loaded the scene. A player who may not stay is sent home.
    void welcome(Role& role);
    // Sends a reward by mail, unless the player has already got today's rewards for this battle. The column "rewards"
    // says how many he can get each day. 0 means any number.
    void reward(Role& role, const Value& items, const Value& counts, const std::string& text);
    // Returns how many more battles are rewarded today. The number is below 0 if this battle isn't rewarded any more.
    int32_t rewardsLeft(Role& role) const;
    void rewardPlaces();  // rewards all players by their places in the ranking
    void clear();         // removes the monsters from the scene

    // Calls `f` for all players in the scene. A fighter who has lost his connection is still one of them.
    template <class F> void each(F f) {
        server.accounts.eachRole([&](Role& role) {
            if (of(role) == this && (role.gate || std::ranges::count(fighters, role.record.id, &Fighter::role)))
                f(role);
        });
    }

    // Calls `f` for all players who may be rewarded: those in the scene, and those with points who have left it.
    template <class F> void eachWinner(F f) {
        std::set<Role*> winners;
        each([&](Role& role) { winners.insert(&role); });
        for (const Fighter& fighter : fighters)
            if (auto role = fighter.points ? server.accounts.findRole(fighter.role) : nullptr) winners.insert(role);
        for (Role* role : winners) f(*role);
    }

    // Throws Refused{} if the player may not enter the scene now.
    void admit(const Role& role) const;
    // Starts a battle if its activity is on and no battle is running.
    void begin();
    // Runs once a second during a battle, and ends it when its time is over.
    void watch();
    // Starts the next battle when its activity begins, also if no player comes. For scenes with `isOpenAlways`.
    void await();

    Server& server;
    const Rules rules;

private:
    Battlefield::Phase phaseFor(Role& role);
    BattleRanks ranksFor(const Role& role) const;
    void tellRewardsLeft(Role& role);
    void tellAll();
    void leadOut();

    std::map<int64_t, std::string> results_;  // the bodies of the messages with the results, by the role's id
};

// Counts the battles for which a character was rewarded today, by the scene of the battle.
struct BattleRewards : DayRuns<int32_t> {
    static constexpr const char* saved = "battlerewards";
    using DayRuns::DayRuns;
    template <class S> void body(S& s) { s(day, today, yesterday); }
    // A battle that has begun before midnight counts for the previous day.
    int32_t& in(const Battle& battle) {
        int32_t& countOfToday = of(battle.rules.scene);
        bool hasBegunYesterday = battle.begins < Server::startOf(day);
        return hasBegunYesterday ? yesterday[battle.rules.scene] : countOfToday;
    }
};

// Registers a kind of battle, and the rules for entering its scenes.
struct OnBattle : ManyRows<OnBattle, Battle::Rules> {
    explicit OnBattle(const Battle::Rules& rules, std::source_location at = std::source_location::current());
};

}  // namespace demo
