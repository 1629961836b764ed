/*
 * Declares the events and numbered commands of the money tree, the goddess's blessing and the
 * otherworld's treasure. A command's signature has the answer as its return type and the request's
 * arguments as its parameters.
 */
#pragma once
#include "base/event.h"

#include <cstdint>
#include <vector>

// Declarations suffice, since the commands merely name these types in signatures; code that
// handles an answer needs the full definitions.
struct ItemCount;
struct NvShengVo;
struct Otherworld;

namespace Events {

inline constexpr EventOf<int32_t> return_god_money_info{"return_god_money_info"};  // Tree or Goddess
inline constexpr EventOf<int32_t, int32_t, bool> return_nvshengdata{"return_nvshengdata"};
inline constexpr CommandOf<std::vector<ItemCount>(int32_t, int32_t)> send_god_money_chou{"send_god_money_chou", 102615};
inline constexpr CommandOf<void(int32_t, int32_t)> send_god_money_dui{"send_god_money_dui", 102617};
inline constexpr CommandOf<NvShengVo(int32_t)> send_nvsheng_yaoqianshu_info{"send_nvsheng_yaoqianshu_info", 102616};
inline constexpr CommandOf<Otherworld()> send_yijiebaozang_info{"send_yijiebaozang_info", 103012};
inline constexpr CommandOf<void(int32_t)> send_yijiebaoznag_award{"send_yijiebaoznag_award", 103013};
inline constexpr CommandOf<void(int32_t)> send_yijiebaoznag_dui{"send_yijiebaoznag_dui", 103014};
inline constexpr EventOf<> up_yijiebaozanginfo{"up_yijiebaozanginfo"};

}  // namespace Events
