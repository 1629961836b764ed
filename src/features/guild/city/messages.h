#pragma once
#include "gamedata/playerOf.h"
#include "net/Message.h"

#include <string>

// The dragon city (龙城) consists of eight cities, one for each side. Players belong to a side by their server. Each
// city has a lord (领主) and up to two vice lords (副领主), and one lord of all rules over the whole dragon city
// (城主).

struct CityOfficer {
    int64_t id = 0;  // 0: the post is vacant
    std::string name;
    int32_t fun = 0, sex = 0;  // the player's class and gender
};
struct CityMember {
    int64_t id = 0;
    std::string name;
};
struct CityData {
    int32_t lvl = 0, money = 0;  // the level of the city, and its funds
    CityOfficer lord;
    std::vector<CityOfficer> item;  // the vice lords
    std::vector<CityMember> list;   // all players of this side
};
inline constexpr Command<CityData()> askCity{100956};

// The ruler of the dragon city, and what he wears.
struct CityMaster {
    int64_t chenzhuid = 0;  // 0: nobody rules over it
    std::string chengzhuname;
    int32_t chengzhufun = 0, chengzhusex = 0;  // his class and gender
    std::vector<WornPiece> worn;
};
inline constexpr Command<CityMaster()> askCityMaster{100965};

// How often the player has bought an item in the shop of the city today. `index` is that of CityWare.
struct CityBought {
    int32_t index = 0, count = 0;
};
struct CityShop {
    int32_t longbi = 0;  // the player's dragon coins
    int32_t money = 0;   // the funds of the day from which he can still claim his salary; 0 after he has done so
    int32_t lvl = 0;     // the highest layer of the shop that is open
    std::vector<CityBought> bought;
    int64_t chenzhuid = 0;  // the ruler of the dragon city
};
inline constexpr Command<CityShop()> askCityShop{100955};

// The task for the granary (粮仓) that a lord has published for all players of the city.
struct CityGranary {
    int32_t fabuid = 0;    // its row in the table `guojia_liangcang`; 0 if there has been none yet
    int32_t fabuTime = 0;  // the second in which it was published
    int32_t jishanum = 0;  // how many monsters were killed for it
};
inline constexpr Command<CityGranary()> askGranary{100963};

// The player's work on the city wall: he takes bricks from the walls of other sides and brings them to his own.
struct CityBricks {
    int32_t num = 0;   // how many bricks he has delivered today
    int32_t lvl = 0;   // the quality of the brick that he carries; 0 if he carries none
    int32_t time = 0;  // the second in which he got it
};
inline constexpr Command<CityBricks()> askCityBricks{100960};

struct Grown {
    int32_t lvl = 0, money = 0;  // the new level of the city, and its remaining funds
};
inline constexpr Command<Grown()> raiseCity{100953};

// `what` is an Appointment of LongChengControl, and `id` is that of the other player.
inline constexpr Command<void(int32_t what, int64_t id)> appointInCity{100954};
inline constexpr Command<void(int32_t layer, int32_t index, int32_t count)> buyInCity{100957};
inline constexpr Command<void()> claimCitySalary{100958};
// With `changes` 1 the player changes the brick that he carries for a better one. With 0 he takes a first one.
inline constexpr Command<void(int32_t changes)> fetchBrick{100961};
inline constexpr Command<void()> deliverBrick{100962};
inline constexpr Command<void(int32_t id)> publishCityTask{100964};
inline constexpr Command<void()> occupyCity{102201};  // takes the dragon pillar in the war for the dragon city
