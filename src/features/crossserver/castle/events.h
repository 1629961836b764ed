#pragma once
#include "base/event.h"

#include <cstdint>
#include <memory>
#include <string>

struct SiegeRanking;
struct UsData;

namespace Events {

inline constexpr EventOf<> applytolvekgongcheng{"applytolvekgongcheng"};
inline constexpr EventOf<int32_t> RECEIVE_WANGZUO_AWARD{"RECEIVE_WANGZUO_AWARD"};
inline constexpr EventOf<std::string, std::string> castleWon{"castleWon"};  // leader, guild
inline constexpr EventOf<> return_tolvekname{"return_tolvekname"};
inline constexpr EventOf<SiegeRanking> TOLVEK_RANK{"TOLVEK_RANK"};
inline constexpr EventOf<std::shared_ptr<UsData>> up_tolveka{"up_tolveka"};
inline constexpr EventOf<int32_t> WANGCHENG_CHANGE_VIEW{"WANGCHENG_CHANGE_VIEW"};  // view

// For scripts.
inline constexpr EventOf<bool> GONGCHENG_GAN{"GONGCHENG_GAN"};  // a reward waits

}  // namespace Events
