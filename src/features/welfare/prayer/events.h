/*
 * Carries prayers and their counts between the page, its control and the server.
 */
#pragma once
#include "base/event.h"

enum class Prayer : int32_t;

struct PrayerCounts;

namespace Events {

inline constexpr CommandOf<PrayerCounts()> qifu_sendalldata{"qifu_sendalldata", 101800};
// True after an accepted prayer, false after a refused one; both redraw the page.
inline constexpr EventOf<bool> returnraydataup{"returnraydataup"};
inline constexpr EventOf<> send_getpraydate{"send_getpraydate"};
inline constexpr CommandOf<void(Prayer)> senpraydataup{"senpraydataup", 101801};

}  // namespace Events
