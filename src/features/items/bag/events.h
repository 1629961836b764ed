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

inline constexpr EventOf<int32_t> deleteTradingItem{"deleteTradingItem"};
inline constexpr EventOf<Value, Value> gained{"gained"};  // lists of ids and of how many: shown all together
inline constexpr CommandOf<void(OwnSlot, int32_t)> depositItem{"depositItem", 100318};
inline constexpr EventOf<> refresh_bag{"refresh_bag"};
inline constexpr EventOf<std::shared_ptr<EquipVO>, std::optional<int32_t>> s_addequip{"s_addequip"};  // equip, kind
inline constexpr EventOf<SlotCount> s_chaifen{"s_chaifen"};
inline constexpr EventOf<int32_t, std::optional<int32_t>> s_deletequip{"s_deletequip"};  // part, seq
inline constexpr EventOf<int32_t> s_deletnyequip{"s_deletnyequip"};                      // part of the hero
inline constexpr EventOf<OwnSlot> s_diuqi{"s_diuqi"};
inline constexpr EventOf<OwnSlot, std::optional<int32_t>, std::optional<int32_t>, std::optional<int32_t>,
                         std::optional<int32_t>>
    s_useitem{"s_useitem"};
inline constexpr EventOf<std::vector<std::shared_ptr<PropsVO>>> setWareHouse{"setWareHouse"};
inline constexpr CommandOf<void(OwnSlot, int32_t)> takeItem{"takeItem", 100317};
inline constexpr EventOf<std::vector<int32_t>> usebagall{"usebagall"};  // each slot, and how many of it

// For scripts.
inline constexpr EventOf<ItemUpdateVO> addzhanshenequ{"addzhanshenequ"};
inline constexpr CommandOf<void()> baggetziTime{"baggetziTime", 100328};   // asks when the next slots open
inline constexpr EventOf<int32_t> deletezhanshenequ{"deletezhanshenequ"};  // place
inline constexpr EventOf<> r_wakuangci{"r_wakuangci"};
inline constexpr CommandOf<void(int32_t)> s_opnebag{"s_opnebag", 100316};  // so many slots more
inline constexpr EventOf<int32_t, int32_t> s_tihuan{"s_tihuan"};           // two places of the bag change their things
inline constexpr EventOf<> setCangkubag{"setCangkubag"};
inline constexpr EventOf<> UPDATE_ZHUANSHENG_BOOK{"UPDATE_ZHUANSHENG_BOOK"};
inline constexpr EventOf<> updateLudraBook{"updateLudraBook"};
inline constexpr EventOf<> upskillbooks{"upskillbooks"};
inline constexpr EventOf<> wareHouse{"wareHouse"};

}  // namespace Events
