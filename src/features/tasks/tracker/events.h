#pragma once
#include "base/event.h"

#include <cstdint>
#include <optional>

struct TaskTrackItemVO;

namespace Events {

inline constexpr EventOf<int32_t> duobeixuanshang{"duobeixuanshang"};
inline constexpr EventOf<int32_t> lingquloop{"lingquloop"};
inline constexpr EventOf<int32_t> s_accpet{"s_accpet"};                    // task
inline constexpr EventOf<int32_t> s_changetaskpanel{"s_changetaskpanel"};  // tab
inline constexpr EventOf<int32_t> S_get_Loop{"S_get_Loop"};
inline constexpr EventOf<int32_t> S_quitPrestigeTask{"S_quitPrestigeTask"};
inline constexpr EventOf<int32_t, std::optional<int32_t>> s_task_complete{"s_task_complete"};  // task, part
inline constexpr EventOf<int32_t> yijianxuanshang{"yijianxuanshang"};

// For scripts.
inline constexpr EventOf<> isShowSpecialRingReceive{"isShowSpecialRingReceive"};
inline constexpr EventOf<int32_t> tejie_coolcd{"tejie_coolcd"};  // skill
inline constexpr EventOf<TaskTrackItemVO> upandiantaskdata{"upandiantaskdata"};
inline constexpr EventOf<int32_t> updateSpecialRingCD{"updateSpecialRingCD"};  // seconds left
inline constexpr EventOf<int32_t> r_getrichang_award{"r_getrichang_award"};    // experience
inline constexpr EventOf<TaskTrackItemVO> taskZhuxianupdate{"taskZhuxianupdate"};

}  // namespace Events
