#pragma once
#include "base/event.h"

#include <cstdint>
#include <optional>
#include <vector>

struct BattleRanked;
struct BracketEntry;
struct OwnPlace;
struct PlayerCard;
struct SeasonBetRecord;
struct SeasonTask;

namespace Events {

inline constexpr EventOf<int32_t> MobileKuaFuMateState{"MobileKuaFuMateState"};
inline constexpr EventOf<std::vector<std::vector<BracketEntry>>> r_duizhentu{"r_duizhentu"};
inline constexpr EventOf<std::vector<std::vector<PlayerCard>>> r_juesaidata{"r_juesaidata"};  // by their divisions
inline constexpr EventOf<std::vector<PlayerCard>> r_saijidiyilist{"r_saijidiyilist"};
// The ranking of a division. The values are the player's own place, the rows, and the division.
inline constexpr EventOf<OwnPlace, std::vector<BattleRanked>, std::optional<int32_t>> r_saijipaihang{"r_saijipaihang"};
inline constexpr EventOf<int64_t, int32_t> r_sendhua{"r_sendhua"};  // the id of a finalist, and how many flowers he has
inline constexpr EventOf<std::vector<SeasonTask>> r_SJtaskList{"r_SJtaskList"};
inline constexpr EventOf<std::vector<SeasonBetRecord>> r_xiazhujilu{"r_xiazhujilu"};
inline constexpr EventOf<> upDateSaijiMoney{"upDateSaijiMoney"};

}  // namespace Events
