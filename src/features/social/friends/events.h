#pragma once
#include "base/event.h"

#include <cstdint>
#include <string>
#include <vector>

struct FriendVO;

namespace Events {

inline constexpr EventOf<std::vector<FriendVO>> friendsenddaata{"friendsenddaata"};
inline constexpr EventOf<> friendupdate{"friendupdate"};
inline constexpr CommandOf<void(std::string)> s_addfriend_name{"s_addfriend_name", 100709};
inline constexpr CommandOf<void(int32_t, int64_t)> s_friendaddinfo{"s_friendaddinfo", 100717};
inline constexpr EventOf<> s_friendsAll{"s_friendsAll"};
inline constexpr CommandOf<std::vector<FriendVO>()> s_friendsend{"s_friendsend", 100708};

}  // namespace Events
