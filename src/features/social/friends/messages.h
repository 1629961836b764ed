#pragma once
#include "gamedata/FriendVO.h"
#include "net/Message.h"

inline constexpr Command<std::vector<FriendVO>()> listFriends{100701};
inline constexpr Command<std::vector<FriendVO>()> listBlocked{100702};  // returns the blacklist
inline constexpr Command<std::vector<FriendVO>()> listFoes{100703};  // returns the enemies
// Another player has accepted (0) or refused (1) the player's request to be his friend.
inline constexpr Push<void(int32_t kind, std::string name)> friendAsked{801803};
inline constexpr Push<void()> friendsChanged{801804};  // there is a new request
