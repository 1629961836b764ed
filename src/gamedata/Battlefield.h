#pragma once
#include "base/lists.h"
#include "base/owner.h"
#include "config/GlobalConfig.h"
#include "gamedata/UserData.h"

#include <cstdint>

struct BattleRank {
    int64_t id = 0;
    std::string name;
    int32_t jifen = 0, zhenying = 0;  // points and camp
    int32_t num = 0;                  // the index in the list. It isn't sent, but set when the list is read
    template <class Stream> void body(Stream& s) { s(id, name, jifen, zhenying); }
    bool operator==(const BattleRank&) const = default;
};

// The ranking of the players in a battle, and the results of its sides.
struct BattleRanks {
    struct Side {
        int32_t points = 0, contribution = 0;
    };
    Side sides[8] = {};
    std::vector<BattleRank> ranks;
    int32_t own = 0;  // the player's own place
    template <class Stream> void body(Stream& s) {
        s(sides, ranks, own);
        for (size_t i = 0; i < ranks.size(); ++i) ranks[i].num = static_cast<int32_t>(i);
    }
};

// The state of the battle in which the player is now.
class Battlefield : public Owner {
public:
    // The message 801105, which the server sends whenever one of these values changes.
    struct Phase {
        int32_t sha = 0, jifen = 0;  // the player's kills and points
        int32_t type = 1;            // 0 while the battle is on; other values mean that it hasn't begun yet
        int32_t time = 0;            // the seconds until the phase ends
        int32_t boosdied = 0;        // 1 when the boss is dead
        int32_t zhanling = 0;        // the side that holds the dragon pearl in the siege; 0 for none
        int32_t unrewarded = 0;      // 1 when the player has already got all of today's rewards for this battle
    };
    Phase phase;
    std::vector<BattleRank> ranks;
    int32_t place = 0;  // the player's place from 1; 0 if he has none. Players with equal points share one
    std::vector<int32_t> contributions;  // the results of the sides in the siege
    int32_t bossHp = 0;                  // the remaining life of the boss in the demons' invasion
    int32_t shaluIntegral = 0;           // the player's points in the battle of slaughter. They open its next level
    // The waves of attacking monsters.
    struct Waves {
        int32_t bo = 0, maxbo = 0;  // the number of the present wave and of the last one
        int32_t time = 0;           // when the next wave comes, in seconds of the server's time
    };
    Waves waves;

    void enter(const Phase& now) {
        phase = now;
        ends_ = GlobalConfig::secondsAfter(now.time);
    }
    void forget() {
        phase = {};
        ends_ = 0;
        ranks.clear();
        place = 0;
        contributions.clear();
        waves = {};
        bossHp = 0;
    }
    bool isTold() const { return ends_; }                  // the server has sent the phase
    bool isEarly() const { return phase.type && left(); }  // the battle hasn't begun yet
    // Whether the player would lose a reward by leaving the battle now. If he has points, he gets the reward by mail in
    // any case. Before the server has sent the phase the result is true, because the client doesn't know yet.
    bool isAtStake() const { return !isTold() || (left() && !phase.jifen && !phase.unrewarded); }
    // Returns the row in which the player stands in the ranking. The first row is 1, and 0 means that he isn't in it.
    int32_t rowOfOwn() const { return indexOf(ranks, myself().id, &BattleRank::id) + 1; }
    // The seconds until the phase ends.
    int32_t left() const { return std::max(GlobalConfig::daojishi(ends_), 0); }

private:
    int32_t ends_ = 0;  // when the phase ends, in seconds of the server's time; 0 before the server has sent the phase
};
