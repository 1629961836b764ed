#pragma once
#include "gamedata/playerOf.h"

#include <array>
#include <cstdint>
#include <string>
#include <vector>

struct SeasonCounts {  // 502261: who takes part in each division
    std::array<int32_t, 3> counts{};
};

struct PlayerCard {  // 502259 lists the champions of the divisions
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
struct Finalist {  // 502269
    int32_t division = 0;
    PlayerCard card;
    template <class Stream> void body(Stream& s) {
        s(division, card);
        if (card.id) s(card.hua);
    }
};
struct BracketEntry {  // 502263 lists them by divisions
    int64_t id = 0;
    std::string name;
    int32_t hua = 0, pos = 0, job = 0;  // `pos` rounds won; 4 makes the champion
};

struct SeasonTask {  // 502260: today's matches
    enum State : int32_t { Won = 1, Lost, Drawn };
    std::string name;
    int32_t state = Lost;
};
struct SeasonNotice {  // 801126: an opponent waits
    int32_t division = 0;
    std::string name;
    int32_t deadline = 0;
};

struct SeasonBet {
    std::string name;
    int32_t money = 0, mymoney = 0, time = 0;  // what was put on him, and what it brought
};
struct DivisionBets {  // 502268
    int32_t division = 0;
    std::vector<SeasonBet> bets;
};
struct SeasonBetRecord {
    std::string name;
    int32_t money = 0, mymoney = 0, time = 0, index = 0;  // the last is the division
};

struct SeasonBought {
    int32_t item = 0, count = 0;
};
struct SeasonShop {  // 502610
    int32_t money = 0;
    std::vector<SeasonBought> bought;
};
