#pragma once
#include "base/event.h"

#include <cstdint>
#include <optional>
#include <vector>

struct Bounty;
struct BountyBoard;
struct EliteMonster;
struct Escort;
struct OpenData;
struct RoadState;

namespace Events {

inline constexpr EventOf<int32_t, int32_t> boss_died{"boss_died"};  // the scene and the boss
inline constexpr EventOf<int32_t> charge_dart{"charge_dart"};  // asks for the player's escort of a cart; 0 is his own
inline constexpr EventOf<> clearmofang{"clearmofang"};         // a new day begins in the maze (魔方)
inline constexpr EventOf<std::vector<EliteMonster>> player_jymonster{"player_jymonster"};  // those of the scene
inline constexpr EventOf<Escort> r_charge_dart{"r_charge_dart"};
inline constexpr EventOf<std::vector<Bounty>> r_xuanshang{"r_xuanshang"};
// How often the player can still get new bounties for nothing, how often he has paid for new ones, and how many he has
// finished today.
inline constexpr EventOf<int32_t, int32_t, int32_t> r_xuanshangnum{"r_xuanshangnum"};
inline constexpr CommandOf<int32_t()> s_gongxunxinxi{"s_gongxunxinxi", 103206};  // asks for the rewards of the ranks
inline constexpr CommandOf<OpenData()> s_opendtimenums{"s_opendtimenums", 100639};
inline constexpr CommandOf<BountyBoard()> s_xuanshang{"s_xuanshang", 101700};
inline constexpr CommandOf<RoadState()> send_zhengfu_infos{"send_zhengfu_infos", 102501};
inline constexpr EventOf<> setshenmiaward{"setshenmiaward"};  // the mysterious chests are to be shown anew
// Asks for the elite monsters of a scene. Without one the player's own scene is meant.
inline constexpr EventOf<std::optional<int32_t>> sgetmosterfash{"sgetmosterfash"};
inline constexpr EventOf<std::vector<EliteMonster>> up_shenweiboss{"up_shenweiboss"};
inline constexpr EventOf<> upyoushangbtn{"upyoushangbtn"};  // the buttons of the activities may have changed
inline constexpr EventOf<> upyoushangrongyao{"upyoushangrongyao"};

// For scripts: the game itself sends these events, but only scripts listen to them.
inline constexpr EventOf<> entergame{"entergame"};  // all objects of the session are made
inline constexpr EventOf<> init_hdinfo_show{"init_hdinfo_show"};
inline constexpr EventOf<> mapinitcomplete{"mapinitcomplete"};
inline constexpr EventOf<> up_gongchengzhaoji_btn{"up_gongchengzhaoji_btn"};
inline constexpr EventOf<std::vector<EliteMonster>> up_mofengboss{"up_mofengboss"};
inline constexpr EventOf<std::vector<EliteMonster>> up_shourenboss{"up_shourenboss"};
inline constexpr EventOf<std::vector<EliteMonster>> up_xiuluoboss{"up_xiuluoboss"};
inline constexpr EventOf<int32_t, std::vector<EliteMonster>> uppelmarbossdata{"uppelmarbossdata"};

}  // namespace Events
