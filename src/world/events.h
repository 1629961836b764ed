#pragma once
#include "base/event.h"

#include <cstdint>
#include <optional>

namespace Events {

// The events that are raised when the player changes to another scene, in this order. The number is the id of the new
// scene.
inline constexpr EventOf<int32_t> mapChange{"mapChange"};  // the player leaves; MapUtil::here() is still the old scene
inline constexpr EventOf<int32_t> sceneenter{"sceneenter"};          // the new scene is loaded
inline constexpr EventOf<int32_t> minmapChangeid{"minmapChangeid"};  // the player is in it; not after a lost connection
inline constexpr EventOf<> changemapmoster{"changemapmoster"};  // the player is in it, also after a lost connection

// The battle for the guild city has a new phase.
inline constexpr EventOf<> longchengzhanchenginfo{"longchengzhanchenginfo"};
// The finger with this number touches the joystick's area.
inline constexpr EventOf<int32_t> MoblieMouseDown{"MoblieMouseDown"};
inline constexpr EventOf<std::optional<int32_t>> OPENXIULUOCHEST{"OPENXIULUOCHEST"};  // opens a chest of this kind
inline constexpr EventOf<> playerprochange{"playerprochange"};    // the player's attributes have changed
inline constexpr EventOf<> playersendmaxmap{"playersendmaxmap"};  // the player is on another cell
// The player rides this mount now. 0 means that he has dismounted.
inline constexpr EventOf<int32_t> r_addmounts{"r_addmounts"};
inline constexpr EventOf<> s_addmounts{"s_addmounts"};  // asks the server to let the player mount or dismount

}  // namespace Events
