#pragma once
#include "base/event.h"

#include <cstdint>
#include <vector>

struct OwnRank;
struct Ranked;

namespace Events {

inline constexpr EventOf<> s_tongtiankejigeng{"s_tongtiankejigeng"};
inline constexpr EventOf<> saodangchenggong{"saodangchenggong"};  // floors were swept
inline constexpr EventOf<int32_t> s_tongtiansaodang{"s_tongtiansaodang"};
inline constexpr EventOf<std::vector<Ranked>, int32_t> tongtiantalist{"tongtiantalist"};  // rows, total
inline constexpr EventOf<OwnRank> tongtiantamyvo{"tongtiantamyvo"};

}  // namespace Events
