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
    int32_t num = 0;                  // where it stands in the list, from 0; nobody sends it
    template <class Stream> void body(Stream& s) { s(id, name, jifen, zhenying); }
    bool operator==(const BattleRank&) const = default;
};

struct BattleRanks {
    struct Side {
        int32_t points = 0, contribution = 0;
    };
    Side sides[8] = {};
    std::vector<BattleRank> ranks;
    int32_t own = 0;
    template <class Stream> void body(Stream& s) {
        s(sides, ranks, own);
        for (size_t i = 0; i < ranks.size(); ++i) ranks[i].num = static_cast<int32_t>(i);
    }
};

// How the battle stands that the player is in.
class Battlefield : public Owner {
public:
    struct Phase {
        int32_t sha = 0, jifen = 0;  // kills and points
        int32_t type = 1;            // 0 while it is fought, others before
        int32_t time = 0;            // seconds that were left when it came
        int32_t boosdied = 0, zhanling = 0;
        int32_t unrewarded = 0;  // 1 when the player has had all rewards that this battle brings in a day
    };
    Phase phase;
    std::vector<BattleRank> ranks;
    int32_t place = 0;                   // of the player, from 1: equal ones share it; 0 when he has none
    std::vector<int32_t> contributions;  // of the siege's sides
    int32_t bossHp = 0;                  // of the demons' lord
    int32_t shaluIntegral = 0;           // points of the slaughter, which open its next level
    struct Waves {
        int32_t bo = 0, maxbo = 0;  // the one that is there, and the last one
        int32_t time = 0;           // when the next one comes, in seconds of the server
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
    bool isTold() const { return ends_; }  // the server has said how it stands
    bool isEarly() const { return phase.type && left(); }
    // What he would lose by leaving: points stay his, and are paid by letter.
    bool isAtStake() const { return !isTold() || (left() && !phase.jifen && !phase.unrewarded); }
    int32_t rowOfOwn() const { return indexOf(ranks, myself().id, &BattleRank::id) + 1; }  // 0 when he isn't among them
    int32_t left() const { return std::max(GlobalConfig::daojishi(ends_), 0); }            // seconds of the phase

private:
    int32_t ends_ = 0;
};
