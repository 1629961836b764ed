#pragma once
#include "gamedata/playerOf.h"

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
struct CityData {  // 500956
    int32_t lvl = 0, money = 0;
    CityOfficer lord;
    std::vector<CityOfficer> item;  // vice lords
    std::vector<CityMember> list;
};

struct CityMaster {  // 500965: who rules over all cities
    int64_t chenzhuid = 0;
    std::string chengzhuname;
    int32_t chengzhufun = 0, chengzhusex = 0;
    std::vector<WornPiece> worn;
};

struct CityBought {
    int32_t index = 0, count = 0;
};
struct CityShop {                            // 500955
    int32_t longbi = 0, money = 0, lvl = 0;  // dragon coins, today's funds, and the highest layer that is open
    std::vector<CityBought> bought;
    int64_t chenzhuid = 0;
};

struct CityGranary {  // 500963
    int32_t fabuid = 0, fabuTime = 0, jishanum = 0;
};
struct CityBricks {                      // 500960
    int32_t num = 0, lvl = 0, time = 0;  // handed in; quality of the one that he carries; when he got it
};
