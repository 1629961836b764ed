#pragma once
#include "gamedata/playerOf.h"
#include "net/Message.h"

#include <string>

struct CityOfficer {
    int64_t id = 0;  // 0: the post is vacant
    std::string name;
    int32_t fun = 0, sex = 0;
};
struct CityMember {
    int64_t id = 0;
    std::string name;
};
struct CityData {
    int32_t lvl = 0, money = 0;
    CityOfficer lord;
    std::vector<CityOfficer> item;  // vice lords
    std::vector<CityMember> list;
};
inline constexpr Command<CityData()> askCity{100956};

struct CityMaster {  // who rules over all cities
    int64_t chenzhuid = 0;
    std::string chengzhuname;
    int32_t chengzhufun = 0, chengzhusex = 0;
    std::vector<WornPiece> worn;
};
inline constexpr Command<CityMaster()> askCityMaster{100965};

struct CityBought {
    int32_t index = 0, count = 0;
};
struct CityShop {
    int32_t longbi = 0, money = 0, lvl = 0;  // dragon coins, today's funds, and the highest layer that is open
    std::vector<CityBought> bought;
    int64_t chenzhuid = 0;
};
inline constexpr Command<CityShop()> askCityShop{100955};

struct CityGranary {
    int32_t fabuid = 0, fabuTime = 0, jishanum = 0;
};
inline constexpr Command<CityGranary()> askGranary{100963};

struct CityBricks {
    int32_t num = 0, lvl = 0, time = 0;  // handed in; quality of the one that he carries; when he got it
};
inline constexpr Command<CityBricks()> askCityBricks{100960};

struct Grown {
    int32_t lvl = 0, money = 0;
};
inline constexpr Command<Grown()> raiseCity{100953};

inline constexpr Command<void(int32_t what, int64_t id)> appointInCity{100954};
inline constexpr Command<void(int32_t layer, int32_t index, int32_t count)> buyInCity{100957};
inline constexpr Command<void()> claimCitySalary{100958};
inline constexpr Command<void(int32_t changes)> fetchBrick{100961};
inline constexpr Command<void()> deliverBrick{100962};
inline constexpr Command<void(int32_t id)> publishCityTask{100964};
inline constexpr Command<void()> occupyCity{102201};
