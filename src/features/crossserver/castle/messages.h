#pragma once
#include <array>
#include <cstdint>
#include <string>
#include <vector>

// Who holds a castle: a guild with its leader, two deputies and two elders. Nobody is 0.
struct GuoZhanTVKVO {  // 502270
    int64_t gonghuiID = 0;
    std::string gonghuiName;
    int64_t huizhangID = 0;
    std::string huizhangName;
    int64_t fuhuizhang1ID = 0, fuhuizhang2ID = 0, zhanglao1ID = 0, zhanglao2ID = 0;

    std::array<int64_t, 5> getIdArr() const {
        return {huizhangID, fuhuizhang1ID, fuhuizhang2ID, zhanglao1ID, zhanglao2ID};
    }
    template <class Stream> void body(Stream& s) {
        s(gonghuiID, gonghuiName, huizhangID, huizhangName, fuhuizhang1ID, fuhuizhang2ID, zhanglao1ID, zhanglao2ID);
    }
};
struct CastleRecord {  // 500547
    GuoZhanTVKVO owner;
    int32_t isReceive = 0;  // he has had his reward for holding it
    int32_t applyTimer = 0;
};

struct SiegeState {                // 500530
    int32_t state = 0, timer = 0;  // seconds that are left
};
struct SiegeRanked {
    std::string name;
    int32_t jifen = 0;
};
struct SiegeRanking {  // 801125
    std::vector<SiegeRanked> rows;
    int32_t place = 0, jifen = 0;  // of the player
};

// The rewards of the throne, which guilds get for holding the castle again and again.
struct ThroneGrade {
    enum State : int32_t { NotYet, Claimable, Taken };
    int32_t num = 0, state = 0;
};
struct ThroneRecord {   // 501821, asked for with 101821; 101820 claims a grade
    int32_t count = 0;  // sieges that the guild has won
    std::vector<ThroneGrade> grades;
};
