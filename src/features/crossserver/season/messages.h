#pragma once
#include "gamedata/playerOf.h"
#include "net/Message.h"

#include <array>
#include <cstdint>
#include <string>
#include <vector>

struct SeasonCounts {  // who takes part in each division
    std::array<int32_t, 3> counts{};
};
inline constexpr Command<SeasonCounts(int32_t, int32_t division)> signUpForSeason{102261};

struct PlayerCard {  // the champion of a division
    int64_t id = 0;  // 0: nobody yet, and nothing else follows
    std::string chengzhuname;
    int32_t chengzhufun = 0, chengzhusex = 0;
    std::vector<WornPiece> worn;
    int32_t hua = 0;  // flowers, of a finalist
    template <class Stream> void body(Stream& s) {
        s(id);
        if (id) s(chengzhuname, chengzhufun, chengzhusex, worn);
    }
};
inline constexpr Command<std::vector<PlayerCard>()> listChampions{102259};

struct Finalist {
    int32_t division = 0;
    PlayerCard card;
    template <class Stream> void body(Stream& s) {
        s(division, card);
        if (card.id) s(card.hua);
    }
};
inline constexpr Command<std::vector<Finalist>()> listFinalists{102269};

struct BracketEntry {
    int64_t id = 0;
    std::string name;
    int32_t hua = 0, pos = 0, job = 0;  // `pos` rounds won; 4 makes the champion
};
inline constexpr Command<std::vector<std::vector<BracketEntry>>()> askBracket{102263};

struct SeasonTask {  // today's matches
    enum State : int32_t { Won = 1, Lost, Drawn };
    std::string name;
    int32_t state = Lost;
};
inline constexpr Command<std::vector<SeasonTask>()> listSeasonTasks{102260};

struct SeasonNotice {  // an opponent waits
    int32_t division = 0;
    std::string name;
    int32_t deadline = 0;
};
inline constexpr Push<void(SeasonNotice)> newSeasonNotice{801126};

struct SeasonBet {
    std::string name;
    int32_t money = 0, mymoney = 0, time = 0;  // what was put on him, and what it brought
};
struct DivisionBets {
    int32_t division = 0;
    std::vector<SeasonBet> bets;
};
inline constexpr Command<std::vector<DivisionBets>()> listBets{102268};

struct SeasonBetRecord {
    std::string name;
    int32_t money = 0, mymoney = 0, time = 0, index = 0;  // the last is the division
};

struct SeasonBought {
    int32_t item = 0, count = 0;
};
struct SeasonShop {
    int32_t money = 0;
    std::vector<SeasonBought> bought;
};
inline constexpr Command<SeasonShop(int32_t item, int32_t wanted)> useSeasonShop{102610};

struct FlowersGiven {
    int64_t id = 0;  // whom the player has given them to
    int32_t unused = 0;
};
inline constexpr Command<FlowersGiven(int64_t id, int32_t count)> giveSeasonFlowers{102264};

inline constexpr Command<void(int64_t id, int32_t amount)> betOnSeason{102266};
inline constexpr Command<void()> enterSeasonCamp{102267};
inline constexpr Push<void(int32_t battleground, int32_t unused)> matchFound{801110};
