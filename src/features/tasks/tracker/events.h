#pragma once
#include "base/event.h"

#include <cstdint>
#include <optional>

struct LoopDone;
struct TaskTrackItemVO;

namespace Events {

inline constexpr CommandOf<void(int32_t)> duobeixuanshang{"duobeixuanshang", 101701};  // claims a bounty's reward again
inline constexpr CommandOf<void(int32_t)> lingquloop{"lingquloop", 100922};   // claims the bonus of a loop task
inline constexpr CommandOf<void(int32_t task)> s_accpet{"s_accpet", 100907};  // accepts a task
// The tab that is shown at the left edge of the main screen: 0 for the guide, 1 for the tasks, 2 for the team. With -1
// all of them are hidden.
inline constexpr EventOf<int32_t> s_changetaskpanel{"s_changetaskpanel"};
inline constexpr CommandOf<LoopDone(int32_t)> S_get_Loop{"S_get_Loop", 100921};  // pays to finish the task of this NPC
inline constexpr CommandOf<void(int32_t)> S_quitPrestigeTask{"S_quitPrestigeTask", 100908};  // gives up a task
// Hands in a task. The second value is sent to the server as it is; the game always passes 0.
inline constexpr EventOf<int32_t, std::optional<int32_t>> s_task_complete{"s_task_complete"};
inline constexpr CommandOf<void(int32_t)> yijianxuanshang{"yijianxuanshang", 101603};  // finishes a bounty at once

// For scripts.
inline constexpr EventOf<> isShowSpecialRingReceive{"isShowSpecialRingReceive"};  // the special rings have changed
inline constexpr EventOf<int32_t> tejie_coolcd{"tejie_coolcd"};  // the player has used this skill of his rings
inline constexpr EventOf<TaskTrackItemVO> upandiantaskdata{"upandiantaskdata"};  // leads the player to the dark hall
// The seconds until the player can use the skill of his rings again.
inline constexpr EventOf<int32_t> updateSpecialRingCD{"updateSpecialRingCD"};
inline constexpr EventOf<int32_t> r_getrichang_award{"r_getrichang_award"};        // the experience for a daily task
inline constexpr EventOf<TaskTrackItemVO> taskZhuxianupdate{"taskZhuxianupdate"};  // a task has changed

}  // namespace Events
