#pragma once
#include "base/event.h"

#include <cstdint>
#include <string>
#include <vector>

struct FriendVO;

namespace Events {

// The players who have asked the player to be their friend. The command s_friendsend requests them.
inline constexpr EventOf<std::vector<FriendVO>> friendsenddaata{"friendsenddaata"};
inline constexpr EventOf<> friendupdate{"friendupdate"};  // a list of friends, enemies or blocked players has changed
inline constexpr CommandOf<void(std::string)> s_addfriend_name{"s_addfriend_name", 100709};
// Answers a request: 0 accepts it and 1 refuses it. With the id 0 the answer is for all requests.
inline constexpr CommandOf<void(int32_t, int64_t)> s_friendaddinfo{"s_friendaddinfo", 100717};
inline constexpr EventOf<> s_friendsAll{"s_friendsAll"};
inline constexpr CommandOf<std::vector<FriendVO>()> s_friendsend{"s_friendsend", 100708};

}  // namespace Events
