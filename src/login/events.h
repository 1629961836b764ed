#pragma once
#include "base/event.h"

#include <cstdint>
#include <optional>
#include <string>

struct ChatObjVO;

namespace Events {

// Adds a line to the chat. `addallchat` has its text with formatting tags, and `addchat` the line with all its details.
inline constexpr EventOf<std::string> addallchat{"addallchat"};
inline constexpr EventOf<ChatObjVO> addchat{"addchat"};
inline constexpr EventOf<int32_t> GamePING{"GamePING"};     // the milliseconds between a heartbeat and its answer
inline constexpr EventOf<> gonggaoreturn{"gonggaoreturn"};  // the operator's notices have been loaded
inline constexpr EventOf<> restGame{"restGame"};            // the game returns to the login
// Tells the server whether the channel knows the player's real name (see ServerConfig::cm). The second value is 1 if he
// takes the reward for it. With a third value `true` he sees how long he may still play.
inline constexpr EventOf<int32_t, int32_t, std::optional<bool>> s_wallow{"s_wallow"};
inline constexpr EventOf<> UpDateClient{"UpDateClient"};  // the channel's customer service or "super VIP" has changed
// Sent when the channel has told whether it knows the player's real name, or when the server has told whether the
// player has taken the reward for his name. In the second case the value is 1.
inline constexpr EventOf<std::optional<int32_t>> updatecm{"updatecm"};

// For scripts: this event makes the game log in again, as after a lost connection.
inline constexpr EventOf<> enterline{"enterline"};

}  // namespace Events
