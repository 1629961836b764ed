#pragma once
#include "base/event.h"

#include <cstdint>
#include <vector>

struct LimitedOffer;
struct ShopVo;

namespace Events {

inline constexpr EventOf<int32_t> FASHION_MALL_CHANGE_DATA{"FASHION_MALL_CHANGE_DATA"};  // category
inline constexpr EventOf<int32_t, int32_t> s_buxianshi{"s_buxianshi"};
inline constexpr EventOf<> S_HeiShiShangRen{"S_HeiShiShangRen"};
inline constexpr EventOf<> s_shenmilist_5{"s_shenmilist_5"};
inline constexpr EventOf<> s_smshopdate{"s_smshopdate"};
inline constexpr EventOf<> s_zhuangbeijifen{"s_zhuangbeijifen"};
inline constexpr EventOf<std::vector<LimitedOffer>, int32_t> up_xianshishopdata{"up_xianshishopdata"};  // store

// For scripts.
inline constexpr EventOf<ShopVo> BangYuanShopReturn{"BangYuanShopReturn"};
inline constexpr EventOf<ShopVo> shenmibuyreutrn{"shenmibuyreutrn"};
inline constexpr EventOf<> UPDATE_FUBENJUANZHOU_COUNT{"UPDATE_FUBENJUANZHOU_COUNT"};

}  // namespace Events
