#pragma once
#include "base/event.h"

#include <cstdint>
#include <memory>
#include <optional>

struct PropsVO;

namespace Events {

inline constexpr EventOf<> r_baoshishanguan{"r_baoshishanguan"};
inline constexpr EventOf<std::shared_ptr<PropsVO>> s_baoshichange{"s_baoshichange"};
inline constexpr EventOf<int32_t, int32_t, int32_t, std::optional<int32_t>> s_hunshiadd{"s_hunshiadd"};
inline constexpr EventOf<int32_t> s_hunshiup{"s_hunshiup"};
inline constexpr EventOf<int32_t> s_hunshixiexia{"s_hunshixiexia"};
inline constexpr EventOf<bool> s_qianghuang{"s_qianghuang"};  // on
inline constexpr EventOf<> SHOW_UP_EFF_FOR_HUNSHI{"SHOW_UP_EFF_FOR_HUNSHI"};

}  // namespace Events
