#pragma once
#include "base/lists.h"
#include "base/value.h"
#include "net/Message.h"

#include <cstdint>
#include <vector>

// A number that belongs to a row of a table.
struct BossRow {
    int32_t index = 0, value = 0;
};
inline int32_t valueOf(const std::vector<BossRow>& rows, int32_t index) {
    return fieldOf(rows, index, &BossRow::index, &BossRow::value);
}
// How many bosses the player has killed, or all players of the server together, and which rewards he has claimed for
// that.
struct BossProgress {
    int32_t dangwei = 1;                // the tier of the table "back_boss"
    std::vector<BossRow> taken, kills;  // by the row in this tier

    // The records for scripts.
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
        Told record{dangwei, {}, {}};
        for (auto [row, state] : taken) record.list1.push_back({row, state});
        for (auto [row, count] : kills) record.list2.push_back({row, count});
        return record;
    }
};

// The state of the boss hunt, in which the player exchanges the trophies of bosses for rewards and points.
struct XinBosslieVo {
    int32_t allnum = 0;              // the player's points
    std::vector<BossRow> boxes;      // the chests that he has opened, by the points that they need
    std::vector<BossRow> exchanged;  // how often he has got each reward today, by its item id
    int32_t tier = 0;                // the row of the table "exchange_award"

    Value make() const;  // the record for scripts
};
inline constexpr Command<XinBosslieVo()> askBossHunt{103003};

inline constexpr Command<void(int32_t item)> handInForHunt{103004};
inline constexpr Command<void(int32_t threshold)> openHuntChest{103005};
inline constexpr Command<void(int32_t row)> claimOwnBossReward{103016};
inline constexpr Command<void(int32_t row)> claimSharedBossReward{103018};
