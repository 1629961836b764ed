#pragma once
#include "base/event.h"

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

struct SiegeRanked;
struct UsData;

namespace Events {

inline constexpr CommandOf<void()> applytolvekgongcheng{"applytolvekgongcheng", 100635};
inline constexpr EventOf<int32_t> mayApply{"mayApply"};  // for a siege, until when
inline constexpr CommandOf<void(int32_t)> RECEIVE_WANGZUO_AWARD{"RECEIVE_WANGZUO_AWARD", 101820};
inline constexpr EventOf<std::string, std::string> castleWon{"castleWon"};  // leader, guild
inline constexpr EventOf<> return_tolvekname{"return_tolvekname"};
inline constexpr EventOf<std::vector<SiegeRanked>, int32_t, int32_t> TOLVEK_RANK{"TOLVEK_RANK"};  // own place, points
inline constexpr EventOf<std::shared_ptr<UsData>> up_tolveka{"up_tolveka"};
inline constexpr EventOf<int32_t> WANGCHENG_CHANGE_VIEW{"WANGCHENG_CHANGE_VIEW"};  // view

// For scripts.
inline constexpr EventOf<bool> GONGCHENG_GAN{"GONGCHENG_GAN"};  // a reward waits

}  // namespace Events
