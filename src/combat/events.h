#pragma once
#include "base/event.h"

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

struct AnData;
struct Revived;
struct SkillLevel;
struct SkillVO;
struct StateVO;

namespace Events {

inline constexpr EventOf<StateVO> addbuf{"addbuf"};
inline constexpr EventOf<int32_t> clearMobileSelectskill{"clearMobileSelectskill"};  // skill
inline constexpr EventOf<> clearSuoding{"clearSuoding"};
// Whom the player has chosen, or nobody; again when his life changes.
inline constexpr EventOf<const AnData*> Click_Boss{"Click_Boss"};
inline constexpr EventOf<const AnData*> Click_other{"Click_other"};
inline constexpr EventOf<> hejiSkillChange{"hejiSkillChange"};
inline constexpr EventOf<bool> mobileskill_visible{"mobileskill_visible"};  // on
inline constexpr CommandOf<Revived(int32_t choice)> player_fuhuo{"player_fuhuo", 100107};
inline constexpr EventOf<int32_t> playerBUFFValue{"playerBUFFValue"};  // count
inline constexpr EventOf<> r_bagListdata{"r_bagListdata"};
inline constexpr EventOf<int32_t> removebuf{"removebuf"};  // id
inline constexpr EventOf<> showpktishi{"showpktishi"};
inline constexpr CommandOf<std::vector<SkillLevel>()> skill_info_sendjichu{"skill_info_sendjichu", 100207};
inline constexpr EventOf<> skill_isuplevel{"skill_isuplevel"};
inline constexpr EventOf<> skill_isuplevelshow{"skill_isuplevelshow"};
inline constexpr EventOf<int32_t> skill_yeman{"skill_yeman"};                          // direction
inline constexpr EventOf<int32_t, std::optional<int32_t>> Start3DCool{"Start3DCool"};  // skill, more
inline constexpr CommandOf<void(int32_t)> upgrade_skilllevel{"upgrade_skilllevel", 100208};
inline constexpr EventOf<int32_t, bool> upzhukong_singered{"upzhukong_singered"};  // way, on
inline constexpr EventOf<> zhanshenDie{"zhanshenDie"};

// For scripts.
inline constexpr EventOf<int32_t, int32_t> add_hotkey{"add_hotkey"};              // place, cid
inline constexpr EventOf<int64_t, std::string> CHIBAOREN_INFO{"CHIBAOREN_INFO"};  // id, name
inline constexpr EventOf<> Hotkeyinit{"Hotkeyinit"};
inline constexpr EventOf<std::shared_ptr<SkillVO>> skill_change{"skill_change"};
inline constexpr EventOf<> upskillshibai_lvl{"upskillshibai_lvl"};

}  // namespace Events
