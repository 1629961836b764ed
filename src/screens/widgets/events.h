#pragma once
#include "base/order.h"

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

struct ShopVo;

namespace Events {

inline constexpr EventOf<bool> MObileHideRightUp{"MObileHideRightUp"};    // the rows of activities are unfolded
inline constexpr EventOf<int32_t, int32_t> buySaijiShop{"buySaijiShop"};  // item, count
inline constexpr EventOf<int64_t> change_duizhang{"change_duizhang"};
inline constexpr EventOf<int64_t> s_addblack{"s_addblack"};
inline constexpr EventOf<std::vector<int64_t>> s_addfriend{"s_addfriend"};
inline constexpr EventOf<Order> drawAgreed{"drawAgreed"};  // the light on the screen runs, and then it goes out
inline constexpr EventOf<ShopVo> s_buy_shangcheng{"s_buy_shangcheng"};
inline constexpr EventOf<ShopVo> s_buyh_shop{"s_buyh_shop"};
inline constexpr EventOf<ShopVo, std::optional<int32_t>> s_buynpcshop{"s_buynpcshop"};  // shop, temporary
inline constexpr EventOf<int32_t, int32_t, int32_t> S_buyPro{"S_buyPro"};               // id, count, takesBack
inline constexpr EventOf<int64_t, int32_t> s_delblack{"s_delblack"};
inline constexpr EventOf<int64_t> s_delfriend{"s_delfriend"};
inline constexpr EventOf<int64_t, int32_t> s_fuhuizhang{"s_fuhuizhang"};
inline constexpr EventOf<int64_t> s_jiaoyi{"s_jiaoyi"};
inline constexpr EventOf<int64_t> s_lookotherhero{"s_lookotherhero"};  // role
// id, and the screen that wants to show him: else it is a window of his own
inline constexpr EventOf<int64_t, std::optional<std::string>> s_lookother{"s_lookother"};
inline constexpr EventOf<int64_t> s_out_user{"s_out_user"};
inline constexpr EventOf<int64_t> s_shenq_team{"s_shenq_team"};
inline constexpr EventOf<int64_t> s_stexit_team{"s_stexit_team"};
inline constexpr EventOf<int64_t> s_yaoq_team{"s_yaoq_team"};
inline constexpr EventOf<int64_t> s_zhuangrang{"s_zhuangrang"};
inline constexpr EventOf<int32_t> up_qiling_level_myself{"up_qiling_level_myself"};  // of his set

}  // namespace Events
