/*
 * Declares the events and numbered commands for the stairs of prizes and the boards with covered
 * cells, with their payload types only forward-declared, so code that uses a payload's fields
 * needs messages.h too.
 */
#pragma once
#include "base/event.h"

#include <cstdint>

struct Climbed;
struct RiseState;
struct SeekAction;

namespace Events {

inline constexpr EventOf<int32_t> send_choseitem_xunzhao{"send_choseitem_xunzhao"};  // cell
inline constexpr CommandOf<Climbed()> send_gaosheng_award{"send_gaosheng_award", 103009};
inline constexpr CommandOf<RiseState()> send_gaosheng_info{"send_gaosheng_info", 103008};
inline constexpr CommandOf<void(SeekAction)> send_xunzhao_award{"send_xunzhao_award", 103011};
inline constexpr EventOf<> updata_gaosheng{"updata_gaosheng"};
inline constexpr EventOf<> updata_xunzhao{"updata_xunzhao"};

}  // namespace Events
