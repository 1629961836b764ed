#pragma once
#include "base/lists.h"
#include "base/value.h"
#include "net/Message.h"

#include <cstdint>
#include <vector>

struct BossRow {
    int32_t index = 0, value = 0;
};
inline int32_t valueOf(const std::vector<BossRow>& rows, int32_t index) {
    return fieldOf(rows, index, &BossRow::index, &BossRow::value);
}
// How many bosses the player, or all players of the server, have killed.
struct BossProgress {
    int32_t dangwei = 1;
    std::vector<BossRow> taken, kills;  // by the row of the table "back_boss"

    // As scripts know it.
    struct Taken {
        int32_t index, state;
    };
    struct Killed {
        int32_t index, wcnum;
    };
    struct Told {
        int32_t dangwei;
        std::vector<Taken> list1;
        std::vector<Killed> list2;
    };
    Told make() const {
        Told told{dangwei, {}, {}};
        for (auto [row, state] : taken) told.list1.push_back({row, state});
        for (auto [row, count] : kills) told.list2.push_back({row, count});
        return told;
    }
};

// Points for what was handed in, the chests by how many they take, and how often each reward was had.
struct XinBosslieVo {
    int32_t allnum = 0;
    std::vector<BossRow> boxes, exchanged;
    int32_t tier = 0;

    Value make() const;  // as scripts know it
};
inline constexpr Command<XinBosslieVo()> askBossHunt{103003};

inline constexpr Command<void(int32_t item)> handInForHunt{103004};
inline constexpr Command<void(int32_t threshold)> openHuntChest{103005};
inline constexpr Command<void(int32_t row)> claimOwnBossReward{103016};
inline constexpr Command<void(int32_t row)> claimSharedBossReward{103018};
