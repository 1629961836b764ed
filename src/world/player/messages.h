#pragma once
#include "net/Message.h"

inline constexpr Command<void(int64_t id)> pickUpItem{100191};
inline constexpr Command<void(std::vector<int32_t>)> saveAssist{101301};  // the list of FuzhuDatacontrol
