#pragma once
#include "net/Message.h"

#include <array>
#include <cstdint>
#include <string>
#include <vector>

// The guild that holds a castle, with its leader, two deputies and two elders. The id of a missing guild or officer is
// 0.
struct GuoZhanTVKVO {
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
inline constexpr Command<GuoZhanTVKVO()> askCastleLord{102270};  // the local server has no answer

struct CastleRecord {
    GuoZhanTVKVO owner;
    int32_t isReceive = 0;   // 1 if the player has claimed the reward for holding the castle
    int32_t applyTimer = 0;  // until when a guild may apply for a siege
};
inline constexpr Command<CastleRecord()> askCastle{100547};

struct SiegeState {
    int32_t state = 0, timer = 0;  // seconds that are left
};
inline constexpr Push<void(SiegeState)> siegeStateChanged{500530};

struct SiegeRanked {
    std::string name;
    int32_t jifen = 0;
};
struct SiegeRanking {
    std::vector<SiegeRanked> rows;
    int32_t place = 0, jifen = 0;  // of the player
};
inline constexpr Push<void(SiegeRanking)> newSiegeRanking{801123};
inline constexpr Push<void(SiegeRanking)> siegeRankingChanged{801125};

// The rewards of the throne. A guild gets one after a certain number of won sieges.
struct ThroneGrade {
    enum State : int32_t { NotYet, Claimable, Taken };
    int32_t num = 0;  // how many sieges the guild has to win for it
    int32_t state = 0;
};
struct ThroneRecord {
    int32_t count = 0;  // sieges that the guild has won
    std::vector<ThroneGrade> grades;
};
inline constexpr Command<ThroneRecord()> askThrone{101821};

struct LeagueTime {
    int32_t openTime = 0, unused = 0;
    std::vector<int32_t> servers;
};
inline constexpr Push<void(LeagueTime)> leagueTimeChanged{502271};

struct LeagueLevel {
    int32_t id = 0, lvl = 0, exp = 0;
};
inline constexpr Command<std::vector<LeagueLevel>()> askCastleEntries{102272};  // the local server has no answer

inline constexpr Command<void()> leaveCastle{100529};  // the local server has no answer
inline constexpr Command<void()> claimCastleReward{100633};
// The commands of the league's shop have the same numbers as those of the city's shop, but other bodies.
inline constexpr Command<void()> refreshLeagueShop{100957};
inline constexpr Command<void(int32_t offer)> buyInLeagueShop{100955};
inline constexpr Push<void(int32_t)> castleSiegeNews{801124};
inline constexpr Push<void(std::string name, int64_t guild)> castleTaken{801307};
