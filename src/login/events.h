#pragma once
#include "base/event.h"

#include <cstdint>
#include <optional>
#include <string>

struct ChatObjVO;

namespace Events {

inline constexpr EventOf<std::string> addallchat{"addallchat"};  // markup
inline constexpr EventOf<ChatObjVO> addchat{"addchat"};
inline constexpr EventOf<int32_t> GamePING{"GamePING"};  // milliseconds
inline constexpr EventOf<> gonggaoreturn{"gonggaoreturn"};
inline constexpr EventOf<> restGame{"restGame"};
inline constexpr EventOf<int32_t, int32_t, std::optional<bool>> s_wallow{"s_wallow"};  // type, award, shows
inline constexpr EventOf<> UpDateClient{"UpDateClient"};
inline constexpr EventOf<std::optional<int32_t>> updatecm{"updatecm"};  // afterAward

// For scripts.
inline constexpr EventOf<> enterline{"enterline"};  // logs in again, as after a lost link

}  // namespace Events
