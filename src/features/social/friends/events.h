#pragma once
#include "base/event.h"

#include <cstdint>
#include <string>
#include <vector>

struct FriendVO;

namespace Events {

inline constexpr EventOf<std::vector<FriendVO>> friendsenddaata{"friendsenddaata"};
inline constexpr EventOf<> friendupdate{"friendupdate"};
inline constexpr EventOf<std::string> s_addfriend_name{"s_addfriend_name"};
inline constexpr EventOf<int32_t, int64_t> s_friendaddinfo{"s_friendaddinfo"};
inline constexpr EventOf<> s_friendsAll{"s_friendsAll"};
inline constexpr EventOf<> s_friendsend{"s_friendsend"};

}  // namespace Events
