#pragma once
#include "gamedata/playerOf.h"
#include "net/Message.h"

#include <array>
#include <cstdint>
#include <string>
#include <vector>

struct SeasonCounts {  // the number of players in each division
    std::array<int32_t, 3> counts{};
};
inline constexpr Command<SeasonCounts(int32_t, int32_t division)> signUpForSeason{102261};

// A champion or finalist, with his looks. A division without a champion has the id 0, and the rest is missing.
struct PlayerCard {
    int64_t id = 0;
    std::string chengzhuname;
    int32_t chengzhufun = 0, chengzhusex = 0;  // his class and gender
    std::vector<WornPiece> worn;
    int32_t hua = 0;  // how many flowers a finalist has got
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
    int32_t hua = 0;  // flowers
    int32_t pos = 0;  // how many rounds he has won. The champion has won 4
    int32_t job = 0;  // his class
};
inline constexpr Command<std::vector<std::vector<BracketEntry>>()> askBracket{102263};

struct SeasonTask {  // one of the player's matches today
    enum State : int32_t { Won = 1, Lost, Drawn };
    std::string name;
    int32_t state = Lost;
};
inline constexpr Command<std::vector<SeasonTask>()> listSeasonTasks{102260};

// An opponent is waiting for the player.
struct SeasonNotice {
    int32_t division = 0;
    std::string name;
    int32_t deadline = 0;  // until when the player can enter the match, in seconds since 1970
};
inline constexpr Push<void(SeasonNotice)> newSeasonNotice{801126};

struct SeasonBet {
    std::string name;     // of the finalist
    int32_t money = 0;    // the amount of the bet
    int32_t mymoney = 0;  // what the player has won with it
    int32_t time = 0;     // in seconds since 1970
};
struct DivisionBets {
    int32_t division = 0;
    std::vector<SeasonBet> bets;
};
inline constexpr Command<std::vector<DivisionBets>()> listBets{102268};

struct SeasonBetRecord {
    std::string name;
    int32_t money = 0, mymoney = 0, time = 0;  // as in SeasonBet
    int32_t index = 0;                         // the division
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
    int64_t id = 0;  // the finalist who has got them
    int32_t unused = 0;
};
inline constexpr Command<FlowersGiven(int64_t id, int32_t count)> giveSeasonFlowers{102264};

inline constexpr Command<void(int64_t id, int32_t amount)> betOnSeason{102266};
inline constexpr Command<void()> enterSeasonCamp{102267};
inline constexpr Push<void(int32_t battleground, int32_t unused)> matchFound{801110};
