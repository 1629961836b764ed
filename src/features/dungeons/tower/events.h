/*
 * Declares the typed signals for sweeping the tower, its ranking and its scripts, so that senders
 * and listeners agree on the arguments.
 */
#pragma once
#include "base/event.h"

#include <cstdint>
#include <vector>

// Naming these as arguments needs no definition, but code that reads their fields must include
// one.
struct OwnRank;
struct Ranked;
struct RankingRequest;

namespace Events {

inline constexpr EventOf<> saodangchenggong{"saodangchenggong"};  // floors were swept
// Carries the highest cleared floor.
inline constexpr CommandOf<void(int32_t)> s_tongtiansaodang{"s_tongtiansaodang", 103111};
inline constexpr EventOf<std::vector<Ranked>, int32_t, RankingRequest> tongtiantalist{"tongtiantalist"};
inline constexpr EventOf<OwnRank> tongtiantamyvo{"tongtiantamyvo"};

// For scripts.
inline constexpr EventOf<> s_tongtiankejigeng{"s_tongtiankejigeng"};

}  // namespace Events
