#pragma once
#include "gamedata/FriendVO.h"
#include "net/Message.h"

inline constexpr Command<std::vector<FriendVO>()> listFriends{100701};
inline constexpr Command<std::vector<FriendVO>()> listFoes{100702};
inline constexpr Command<std::vector<FriendVO>()> listBlocked{100703};
inline constexpr Push<void(int32_t kind, std::string name)> friendAsked{801803};
inline constexpr Push<void()> friendsChanged{801804};
