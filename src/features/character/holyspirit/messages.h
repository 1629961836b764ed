#pragma once
#include "features/character/infusion/messages.h"
#include "gamedata/OwnSlot.h"
#include "net/Message.h"

struct RaisedSpirit {
    int32_t place = 0, level = 0;
};
inline constexpr Command<RaisedSpirit(int32_t place)> raiseHolySpirit{101147};

// Removes the stone from its place.
inline constexpr Command<void(int32_t seq)> takeOutInfusion{100256};
// Moves an entry from one stone to another. The answer is 0 if this has failed.
inline constexpr Command<int32_t(EntryTransfer)> transferInfusion{100257};
// Merges two stones.
inline constexpr Command<void(OwnSlot slot, OwnSlot second)> composeInfusion{100258};

inline constexpr Command<std::vector<int32_t>()> listHolySpirits{101146};  // the level of each place
inline constexpr Push<void(Infused)> newInfusion{800110};
