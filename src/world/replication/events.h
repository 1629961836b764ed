#pragma once
#include "base/event.h"

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

struct ActivityTag;
struct ActivityVOList;

namespace Events {

inline constexpr EventOf<> BENYUNANTIME_UPDATE{"BENYUNANTIME_UPDATE"};
inline constexpr EventOf<> change_tequanlvl{"change_tequanlvl"};
inline constexpr EventOf<std::string> changeGuiShuName{"changeGuiShuName"};  // who gets the items of a boss: his name
inline constexpr EventOf<> guangzhi_shengji_chenggong{"guangzhi_shengji_chenggong"};
inline constexpr CommandOf<ActivityVOList()> houtaihuodong_duanxian{"houtaihuodong_duanxian", 101813};
inline constexpr EventOf<int32_t> mofangtype{"mofangtype"};  // the player has chosen this exit of the maze
inline constexpr EventOf<> player_bodycaheng{"player_bodycaheng"};
inline constexpr EventOf<int32_t> player_fightstate{"player_fightstate"};  // whom the player attacks, see UsData
inline constexpr EventOf<> playerhpmpchange{"playerhpmpchange"};
inline constexpr EventOf<> playervipchange{"playervipchange"};
inline constexpr EventOf<> r_chenghaocheng{"r_chenghaocheng"};
inline constexpr EventOf<> r_gongxun{"r_gongxun"};
inline constexpr EventOf<> renturnchangetranlvl{"renturnchangetranlvl"};
inline constexpr EventOf<> s_familychange{"s_familychange"};
inline constexpr EventOf<> s_rolechangename{"s_rolechangename"};
inline constexpr CommandOf<int32_t()> s_sendonlinetimenum{"s_sendonlinetimenum", 103504};
inline constexpr CommandOf<void(int64_t)> s_thing_init{"s_thing_init", 100010};
// Asks the server for the activities of a panel: the type of the panel, and the activities. Without a list it means all
// of them.
inline constexpr EventOf<std::optional<int32_t>, std::optional<std::vector<ActivityTag>>> send_xinhuodonglist{
    "send_xinhuodonglist"};
inline constexpr CommandOf<void(int32_t)> SHALUTRANSPORT{"SHALUTRANSPORT", 102215};
inline constexpr EventOf<> up_nchangetranlvl{"up_nchangetranlvl"};
inline constexpr EventOf<> updabaodata_tequanlvl{"updabaodata_tequanlvl"};
inline constexpr EventOf<int32_t> updataCurrShield{"updataCurrShield"};        // the player's inner force (内功)
inline constexpr EventOf<int64_t> updataCurrShieldExp{"updataCurrShieldExp"};  // the experience of his inner force
inline constexpr EventOf<> updataVitalityValue{"updataVitalityValue"};
inline constexpr EventOf<> updatexingchen{"updatexingchen"};
inline constexpr EventOf<> updatexingchenjifen{"updatexingchenjifen"};
inline constexpr EventOf<> upnewtianfujifen{"upnewtianfujifen"};
inline constexpr EventOf<> upshengwangshowtishi{"upshengwangshowtishi"};
// The player has gained this prestige in the sea of stars (星辰).
inline constexpr EventOf<int32_t> XINGCHENXILIPAODIAN_PRESTIGE{"XINGCHENXILIPAODIAN_PRESTIGE"};
inline constexpr EventOf<> zuoshangvip1{"zuoshangvip1"};
inline constexpr EventOf<> team_userInfoUpdate{"team_userInfoUpdate"};
inline constexpr EventOf<> team_userupdate{"team_userupdate"};

// For scripts: they hear the first event, and raise the second one to let the player into this scene.
inline constexpr EventOf<> playernamechange{"playernamechange"};
inline constexpr EventOf<int32_t> s_honour_gomap{"s_honour_gomap"};

}  // namespace Events
