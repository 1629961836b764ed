#pragma once
#include "base/event.h"
#include "gamedata/OwnSlot.h"

#include <optional>
#include <string>
#include <vector>

struct GuildPageRequest;
struct RedPacketOpened;

namespace Events {

// An item was put into the store of the guild, or was taken out of this slot of it. Slot 0 means the whole store.
inline constexpr EventOf<std::shared_ptr<PropsVO>> addchangku{"addchangku"};
inline constexpr EventOf<int32_t> delchangku{"delchangku"};
inline constexpr EventOf<> r_jionhc{"r_jionhc"};
inline constexpr EventOf<> s_creathanghui1{"s_creathanghui1"};
inline constexpr EventOf<std::shared_ptr<PropsVO>, int32_t> s_chaicangku{
    "s_chaicangku"};  // 1 to put it into the store, 2 to take it out
// Destroys items in the store of the guild: a number of items in one slot, or all equipment of the given levels. With
// slot 0, count 0 and no levels everything is destroyed.
inline constexpr EventOf<int32_t, int32_t, std::optional<std::vector<int32_t>>> s_cuihuicangku{"s_cuihuicangku"};
inline constexpr EventOf<> s_gethongbaojie{"s_gethongbaojie"};
inline constexpr EventOf<> s_h_money{"s_h_money"};
inline constexpr CommandOf<void(OwnSlot, int32_t)> s_juanxian{"s_juanxian", 100590};
inline constexpr EventOf<RedPacketOpened> s_lingquhongbao{"s_lingquhongbao"};
inline constexpr CommandOf<void(OwnSlot, int32_t)> s_tiqucangku{"s_tiqucangku", 100587};
inline constexpr EventOf<> s_tongyiaddtishi{"s_tongyiaddtishi"};
inline constexpr EventOf<std::vector<std::shared_ptr<PropsVO>>, int32_t> setCangkulist{"setCangkulist"};
inline constexpr EventOf<> updatetongmneglist{"updatetongmneglist"};

}  // namespace Events
