#pragma once
#include "net/Message.h"

#include <cstdint>
#include <string>
#include <vector>

// When bosses come back. A time that is over means that one lives there.
struct BossLife {
    struct Place {
        int32_t mapID = 0, lasttime = 0;  // in seconds of the server
    };
    int32_t id = 0;
    std::vector<Place> arr;
};
// World bosses live in groups, and each scene says how many of them are there.
struct WorldBosses {
    struct Place {
        int32_t scenId = 0, num = 0;
    };
    int32_t type = 0;
    std::vector<Place> data;
};
struct BossLives {
    enum Kind : int32_t { Ordinary = 1, World, Island = 17500, Foreign = 31300 };
    int32_t kind = 0;
    std::vector<BossLife> bosses;
    std::vector<WorldBosses> groups;
    int32_t itemnum = 0, timenum = 0;  // scrolls, and when the next one comes; below 0 when none does

    template <class Stream> void body(Stream& s) {
        s(kind);
        if (kind == World) s(groups, itemnum, timenum);
        else s(bosses);
    }
};
inline constexpr Command<BossLives(int32_t kind)> listBossLives{100194};

struct BossStars {  // how strong the boss of a scene has become
    int32_t mapid = 0, monsid = 0, xinglvl = 0;
};
struct PersonalBoss {  // times that it was beaten today
    int32_t id = 0, finishNum = 0;
};
struct RareDrop {
    std::string _roleName;
    int64_t _roleId = 0;
    int32_t _mapId = 0, _mostId = 0, _itemId = 0, _timer = 0;
};

inline constexpr Command<std::vector<int32_t>(int32_t boss, int32_t on)> remindOfBoss{100133};
inline constexpr Command<int32_t(int32_t id)> raiseBossSuit{101116};
