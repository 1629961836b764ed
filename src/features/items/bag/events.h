#pragma once
#include "base/event.h"
#include "base/value.h"
#include "gamedata/OwnSlot.h"

#include <cstdint>
#include <memory>
#include <optional>
#include <vector>

struct EquipVO;
struct ItemUpdateVO;
struct SlotCount;

namespace Events {

// Takes an offered item back, by its slot in the trade.
inline constexpr EventOf<int32_t> deleteTradingItem{"deleteTradingItem"};
inline constexpr EventOf<Value, Value> gained{"gained"};  // shows a reward: a list of ids, and a list of their counts
inline constexpr CommandOf<void(OwnSlot, int32_t)> depositItem{"depositItem", 100318};  // item, count
inline constexpr EventOf<> refresh_bag{"refresh_bag"};  // draws the cells of the bag again
inline constexpr EventOf<std::shared_ptr<EquipVO>, std::optional<int32_t>> s_addequip{"s_addequip"};  // puts it on
inline constexpr EventOf<SlotCount> s_chaifen{"s_chaifen"};                                           // splits a stack
// Takes off a piece of equipment. The values are its part and its slot. Without the slot it is the piece that the
// player wears on this part with his present class.
inline constexpr EventOf<int32_t, std::optional<int32_t>> s_deletequip{"s_deletequip"};
inline constexpr EventOf<int32_t> s_deletnyequip{"s_deletnyequip"};  // takes equipment off the hero; the part
inline constexpr EventOf<OwnSlot> s_diuqi{"s_diuqi"};                // throws an item away
// Uses an item. The values are the item, the count, an unused number, 1 if the items that it brings may go into the
// temporary bag, and the index of the reward that the player has chosen.
inline constexpr EventOf<OwnSlot, std::optional<int32_t>, std::optional<int32_t>, std::optional<int32_t>,
                         std::optional<int32_t>>
    s_useitem{"s_useitem"};
inline constexpr EventOf<std::vector<std::shared_ptr<PropsVO>>> setWareHouse{"setWareHouse"};  // the warehouse has come
inline constexpr CommandOf<void(OwnSlot, int32_t)> takeItem{"takeItem", 100317};               // item, count
// Uses many items at once. The list has a slot and a count for each, one after the other.
inline constexpr EventOf<std::vector<int32_t>> usebagall{"usebagall"};

// For scripts.
inline constexpr EventOf<ItemUpdateVO> addzhanshenequ{"addzhanshenequ"};
inline constexpr CommandOf<void()> baggetziTime{"baggetziTime", 100328};   // asks when the next slots are unlocked
inline constexpr EventOf<int32_t> deletezhanshenequ{"deletezhanshenequ"};  // the part from which a treasure was taken
inline constexpr EventOf<> r_wakuangci{"r_wakuangci"};
inline constexpr CommandOf<void(int32_t)> s_opnebag{"s_opnebag", 100316};  // buys this number of slots for the bag
inline constexpr EventOf<int32_t, int32_t> s_tihuan{"s_tihuan"};           // swaps the items of two slots
inline constexpr EventOf<> setCangkubag{"setCangkubag"};
inline constexpr EventOf<> UPDATE_ZHUANSHENG_BOOK{"UPDATE_ZHUANSHENG_BOOK"};
inline constexpr EventOf<> updateLudraBook{"updateLudraBook"};
inline constexpr EventOf<> upskillbooks{"upskillbooks"};
inline constexpr EventOf<> wareHouse{"wareHouse"};

}  // namespace Events
