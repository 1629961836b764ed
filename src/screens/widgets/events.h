#pragma once
#include "base/order.h"

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

struct FriendVO;
struct LookedAtHero;
struct ShopVo;
struct TradePartner;

namespace Events {

inline constexpr EventOf<bool> MObileHideRightUp{"MObileHideRightUp"};  // whether the activities' buttons are unfolded
inline constexpr EventOf<int32_t, int32_t> buySaijiShop{"buySaijiShop"};  // item, count
inline constexpr CommandOf<void(int64_t)> change_duizhang{"change_duizhang", 100505};
inline constexpr CommandOf<FriendVO(int64_t)> s_addblack{"s_addblack", 100705};
inline constexpr CommandOf<void(std::vector<int64_t>)> s_addfriend{"s_addfriend", 100704};
// The player has agreed to pay for a draw. The window runs its animation and then carries out the order.
inline constexpr EventOf<Order> drawAgreed{"drawAgreed"};
inline constexpr EventOf<ShopVo> s_buy_shangcheng{"s_buy_shangcheng"};
inline constexpr EventOf<ShopVo> s_buyh_shop{"s_buyh_shop"};
inline constexpr EventOf<ShopVo, std::optional<int32_t>> s_buynpcshop{"s_buynpcshop"};  // shop, temporary
inline constexpr EventOf<int32_t, int32_t, int32_t> S_buyPro{"S_buyPro"};               // id, count, takesBack
// Removes a player from a list. The second argument is 1 for the blacklist, and 0 for the list of enemies.
inline constexpr CommandOf<void(int64_t, int32_t)> s_delblack{"s_delblack", 100707};
inline constexpr CommandOf<void(int64_t)> s_delfriend{"s_delfriend", 100706};
inline constexpr CommandOf<void(int64_t, int32_t)> s_fuhuizhang{"s_fuhuizhang", 100558};
inline constexpr CommandOf<TradePartner(int64_t)> s_jiaoyi{"s_jiaoyi", 100408};
inline constexpr CommandOf<LookedAtHero(int64_t role)> s_lookotherhero{"s_lookotherhero", 100259};
// the id of the player to look at, and the key of the panel that shows him; without a key a new window opens
inline constexpr EventOf<int64_t, std::optional<std::string>> s_lookother{"s_lookother"};
inline constexpr CommandOf<void(int64_t)> s_out_user{"s_out_user", 100556};
inline constexpr CommandOf<void(int64_t)> s_shenq_team{"s_shenq_team", 100507};
inline constexpr CommandOf<void(int64_t)> s_stexit_team{"s_stexit_team", 100504};
inline constexpr CommandOf<void(int64_t)> s_yaoq_team{"s_yaoq_team", 100506};
inline constexpr CommandOf<void(int64_t)> s_zhuangrang{"s_zhuangrang", 100563};
inline constexpr EventOf<int32_t> up_qiling_level_myself{
    "up_qiling_level_myself"};  // the new level of the awakened set

}  // namespace Events
