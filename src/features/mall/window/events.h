#pragma once
#include "base/event.h"

#include <cstdint>
#include <vector>

struct BlackMarket;
struct LimitedList;
struct LimitedOffer;
struct ShopVo;

namespace Events {

inline constexpr EventOf<int32_t> FASHION_MALL_CHANGE_DATA{"FASHION_MALL_CHANGE_DATA"};  // shows a category of outfits
inline constexpr CommandOf<void(int32_t, int32_t)> s_buxianshi{"s_buxianshi", 101826};
inline constexpr CommandOf<BlackMarket()> S_HeiShiShangRen{"S_HeiShiShangRen", 100641};
inline constexpr CommandOf<void()> s_shenmilist_5{"s_shenmilist_5", 102905};
inline constexpr CommandOf<LimitedList()> s_smshopdate{"s_smshopdate", 101825};
inline constexpr CommandOf<int32_t()> s_zhuangbeijifen{"s_zhuangbeijifen", 102920};
// The server has sent the mall's changing offers (限时). The second value is the number of the group to which they
// belong.
inline constexpr EventOf<std::vector<LimitedOffer>, int32_t> up_xianshishopdata{"up_xianshishopdata"};

// For scripts.
inline constexpr EventOf<ShopVo> BangYuanShopReturn{"BangYuanShopReturn"};
inline constexpr EventOf<ShopVo> shenmibuyreutrn{"shenmibuyreutrn"};
inline constexpr EventOf<> UPDATE_FUBENJUANZHOU_COUNT{"UPDATE_FUBENJUANZHOU_COUNT"};

}  // namespace Events
