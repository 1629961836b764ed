#pragma once
#include "base/Rows.h"
#include "Excursion.h"
#include "gamedata/Battlefield.h"
#include "Server.h"
#include "world/notices/messages.h"

namespace demo {

// How a battle stands. That is kept: it goes on when the server has begun anew.
struct BattleState {
    struct Fighter {
        int64_t role = 0;
        int32_t camp = 0, kills = 0, points = 0;
        bool isOut = false;       // until the next battle
        bool isRewarded = false;  // which counts once, whatever it brings him
    };
    int32_t begins = 0, ends = 0;   // in seconds
    std::vector<Fighter> fighters;  // the best first
    int64_t holder = 0;             // of what it is fought for, where there is such a thing: a role, or a camp
    bool isDecided = true;
};

// A battle for points on a field of its own. Whoever comes first within the hours of its activity finds it prepared:
// for some seconds nobody is hurt, and in the end everybody is rewarded by his place. The table "battle" has its terms.
// Each one stands in a file of its own, with what is special about it:
//   const OnBattle slaughter({.scene = 30800, .last = 30804, .activity = 43, .end = tellPlaces});
class Battle : public BattleState {
public:
    struct Rules {
        int32_t scene, last = 0;  // more fields, up to that one
        int32_t activity;
        bool isOpenAlways = false;                            // one may also come while nothing is fought
        int32_t (*campOf)(Battle&, Role&) = nullptr;          // from 1 on; those of one camp get nothing for each other
        int32_t (*worthOf)(Role&, int32_t points) = nullptr;  // what he gets for an enemy that usually brings so much
        void (*begin)(Battle&) = nullptr;
        void (*second)(Battle&) = nullptr;  // once in each, while it is fought
        void (*end)(Battle&) = nullptr;
        void (*look)(Battle&, Role&, Battlefield::Phase&, BattleRanks&) = nullptr;  // what else somebody is told
    };

    Battle(Server& server, const Rules& rules) : server(server), rules(rules) {}

    // Of this scene, or of the one that he is in; nothing where none is ever fought.
    static Maybe<Battle> in(Server& server, int32_t scene);
    static Maybe<Battle> of(Role& role) { return in(role.server, role.record.sceneId); }

    bool isFought() const { return server.seconds() >= begins && server.seconds() < ends; }
    bool isEarly() const { return server.seconds() < begins; }
    Fighter& fighter(Role& role);
    int32_t placeOf(int64_t role) const;  // 0 without points
    int32_t pointsOf(int32_t camp) const;
    const Value& terms() const;

    // While it is fought.
    void score(Role& role, int32_t points);
    void fell(Role& role, int32_t points);  // the same for an enemy
    void tell(Role& role);
    void finish();
    // How it has ended for who is there, once more when he comes back to the field over a new line.
    template <class... T> void tellEnd(Role& role, const T&... result) {
        Writer writer;
        (writer.put(result), ...);
        if (of(role) != this) return;
        if (role.gate) role.gate->send(Message{{battleIsOver.id}, writer.bytes});
        results_[role.record.id] = std::move(writer.bytes);
    }
    void forgetEnd(const Role& role) { results_.erase(role.record.id); }
    void welcome(Role& role);  // he stands there
    // Sends what one has won, as often a day as the terms say: in "rewards", where they say it.
    void reward(Role& role, const Value& items, const Value& counts, const std::string& text);
    int32_t rewardsLeft(Role& role) const;  // below 0 for whom this battle brings nothing any more
    void rewardPlaces();
    void clear();  // of monsters

    // Whoever is there. Who fights there and has lost his line is one of them.
    template <class F> void each(F f) {
        server.accounts.eachRole([&](Role& role) {
            if (of(role) == this && (role.gate || std::ranges::count(fighters, role.record.id, &Fighter::role)))
                f(role);
        });
    }

    // Whoever has something to get: points count, wherever he is by now.
    template <class F> void eachWinner(F f) {
        std::set<Role*> all;
        each([&](Role& role) { all.insert(&role); });
        for (const Fighter& one : fighters)
            if (auto role = one.points ? server.accounts.findRole(one.role) : nullptr) all.insert(role);
        for (Role* role : all) f(*role);
    }

    void admit(const Role& role) const;
    void begin();  // within its hours, unless it is fought already
    void watch();
    void await();  // where one may wait for it, it begins by the clock

    Server& server;
    const Rules rules;

private:
    void tellAll();
    void leadOut();

    std::map<int64_t, std::string> results_;  // by role
};

// How often a role was rewarded for each battle today, by the battle's scene.
struct BattleRewards : DayRuns<int32_t> {
    static constexpr const char* saved = "battlerewards";
    using DayRuns::DayRuns;
    template <class S> void body(S& s) { s(day, today, yesterday); }
    // A battle belongs to the day on which it has begun.
    int32_t& in(const Battle& battle) {
        int32_t& now = of(battle.rules.scene);
        return battle.begins < Server::startOf(day) ? yesterday[battle.rules.scene] : now;
    }
};

struct OnBattle : ManyRows<OnBattle, Battle::Rules> {
    explicit OnBattle(const Battle::Rules& rules, std::source_location at = std::source_location::current());
};

}  // namespace demo
