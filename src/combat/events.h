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

// Downloaded scripts listen to these events by their names, so the names must not change.
namespace Events {

// A state of the own role begins; `removebuf` tells its end.
inline constexpr EventOf<StateVO> addbuf{"addbuf"};
// The skill that waits until the player taps a place on the ground has changed, 0 for none.
inline constexpr EventOf<int32_t> clearMobileSelectskill{"clearMobileSelectskill"};
inline constexpr EventOf<> clearSuoding{"clearSuoding"};  // the selection is no longer locked to a player
// The selected boss and the selected player, null for none. Both events are sent again when the target's life changes.
inline constexpr EventOf<const AnData*> Click_Boss{"Click_Boss"};
inline constexpr EventOf<const AnData*> Click_other{"Click_other"};
inline constexpr EventOf<> hejiSkillChange{"hejiSkillChange"};  // the combined skills of player and hero
inline constexpr EventOf<bool> mobileskill_visible{"mobileskill_visible"};
inline constexpr CommandOf<Revived(int32_t choice)> player_fuhuo{"player_fuhuo", 100107};  // asks to revive the role
inline constexpr EventOf<int32_t> playerBUFFValue{"playerBUFFValue"};  // how many states the role has
inline constexpr EventOf<> r_bagListdata{"r_bagListdata"};
inline constexpr EventOf<int32_t> removebuf{"removebuf"};  // the id of the state
inline constexpr EventOf<> showpktishi{"showpktishi"};     // shows the arrow at the fight mode (PK mode)
inline constexpr CommandOf<std::vector<SkillLevel>()> skill_info_sendjichu{"skill_info_sendjichu", 100207};
inline constexpr EventOf<> skill_isuplevel{"skill_isuplevel"};          // a skill has got better
inline constexpr EventOf<> skill_isuplevelshow{"skill_isuplevelshow"};  // windows with skills are to be redrawn
inline constexpr EventOf<int32_t> skill_yeman{"skill_yeman"};           // the direction of a charge, from 1 to 8
// A cooldown is to be shown. It begins now if the second value is given, which is added to the skill's own time.
inline constexpr EventOf<int32_t, std::optional<int32_t>> Start3DCool{"Start3DCool"};
inline constexpr CommandOf<void(int32_t)> upgrade_skilllevel{"upgrade_skilllevel", 100208};
// A feature offers a way to become stronger, or doesn't any more. The first value is the number of the way.
inline constexpr EventOf<int32_t, bool> upzhukong_singered{"upzhukong_singered"};
inline constexpr EventOf<> zhanshenDie{"zhanshenDie"};  // the own role has died

// For scripts: the game itself sends these events, but only scripts listen to them.
inline constexpr EventOf<int32_t, int32_t> add_hotkey{"add_hotkey"};              // the place and the skill or item
inline constexpr EventOf<int64_t, std::string> CHIBAOREN_INFO{"CHIBAOREN_INFO"};  // who carries the treasure
inline constexpr EventOf<> Hotkeyinit{"Hotkeyinit"};
inline constexpr EventOf<std::shared_ptr<SkillVO>> skill_change{"skill_change"};
inline constexpr EventOf<> upskillshibai_lvl{"upskillshibai_lvl"};  // the server has refused to upgrade a skill

}  // namespace Events
