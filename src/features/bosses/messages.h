#pragma once
#include "net/Message.h"

#include <cstdint>
#include <string>
#include <vector>

// Where a boss lives, and when it comes back to each of these scenes.
struct BossLife {
    struct Place {
        int32_t mapID = 0;
        int32_t lasttime = 0;  // in seconds since 1970. The boss is there when this time is over
    };
    int32_t id = 0;
    std::vector<Place> arr;
};
// World bosses live in groups. For each scene of a group the server sends how many of its bosses are alive there.
struct WorldBosses {
    struct Place {
        int32_t scenId = 0, num = 0;
    };
    int32_t type = 0;  // the group
    std::vector<Place> data;
};
struct BossLives {
    // The kinds of bosses, with the server's numbers for them. Foreign bosses are hunted by players of all servers.
    enum Kind : int32_t { Ordinary = 1, World, Island = 17500, Foreign = 31300 };
    int32_t kind = 0;
    std::vector<BossLife> bosses;
    std::vector<WorldBosses> groups;
    int32_t itemnum = 0;  // the player's scrolls, with which he enters the scenes of world bosses
    int32_t timenum = 0;  // when he gets the next scroll, in seconds since 1970; below 0 if he gets none

    template <class Stream> void body(Stream& s) {
        s(kind);
        if (kind == World) s(groups, itemnum, timenum);
        else s(bosses);
    }
};
inline constexpr Command<BossLives(int32_t kind)> listBossLives{100194};

struct BossStars {
    int32_t mapid = 0, monsid = 0;
    int32_t xinglvl = 0;  // how strong the boss has become in this scene, from 0 to 5
};
struct PersonalBoss {
    int32_t id = 0;         // of the boss's dungeon
    int32_t finishNum = 0;  // how often the player has beaten the boss today
};
// A rare item that a player has got from a boss.
struct RareDrop {
    std::string _roleName;
    int64_t _roleId = 0;
    int32_t _mapId = 0, _mostId = 0, _itemId = 0;  // the scene, the boss and the item
    int32_t _timer = 0;                            // in seconds since 1970
};

inline constexpr Command<std::vector<int32_t>(int32_t boss, int32_t on)> remindOfBoss{100133};
inline constexpr Command<int32_t(int32_t id)> raiseBossSuit{101116};
